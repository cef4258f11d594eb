#pragma once

#include "zylui/dialogs/UI_ArchivedDialog.h"
#include "zylui/dialogs/UI_PageBase.h"

namespace zylui::controls {
class UI_ListBox;
class UI_ScrollView;
} // namespace zylui::controls

namespace zylui::dialogs {

// Preferences: a list of pages, the one chosen beside it, OK and Cancel.
//
//     dialog->AddPage(general);
//     dialog->AddPage(media);
//     dialog->UpdateDialogSizes(); // once all are there
//     dialog->SetActivePage(kGeneral);
//     dialog->RunModalAndProcessResponse(/*focusPageList=*/true);
class ZYLUI_API UI_PagedDialog : public ui::UI_ArchivedDialog {
public:
    using Page_ = boost::intrusive_ptr<UI_PageBase>;

    // Its frame may come from another archive with the same controls.
    UI_PagedDialog(drawbot::SupplierInterface const* supplier, UTF16String const& title,
        ui::DialogParent parent, utility::ResourceManager const* resources = nullptr,
        UTF8String const* resourceName = nullptr);
    ~UI_PagedDialog() override;

    void AddPage(Page_ page);
    void UpdateDialogSizes(); // for the longest name and the largest page

    void SetActivePage(Page_ page); // leaves the list as it is
    void SetActivePage(unsigned long pageID);
    unsigned long GetActivePageID() const { return mActivePage ? mActivePage->GetPageID() : 0; }

    void RunModalAndProcessResponse(bool focusPageList); // then tells all pages

private:
    void ShowSelectedPage_();
    float GetNeededListWidth_() const;
    void PlacePages_(PointT<float> size, bool scrolls);

    Connections mHeard; // somebody may hold the list a little longer
    boost::intrusive_ptr<controls::UI_ListBox> mList;
    boost::intrusive_ptr<ui::UI_SubView> mPageArea;
    boost::intrusive_ptr<controls::UI_ScrollView>
        mScrollView; // with pages too large for the screen
    std::vector<Page_> mPages; // as in the list
    Page_ mActivePage;
};

} // namespace zylui::dialogs
