#pragma once

#include "zylui/progress/ProgressCategoryContainer.h"
#include "zylui/progress/ProgressCategoryViewController.h"

#include <list>

namespace zylui::utility {

// The panel with all jobs in the background, by category:
//
//     auto const panel = boost::make_shared<ProgressCategoryContainerViewController>(
//         UI_GetDrawSupplier(), L"");
//     panel->AttachProgressCategoryContainerTree(this);
//
// Keep it as long as it is to follow the jobs. With an information text it shows that while there
// are no jobs, else an empty panel. Each category has a list of its own, 164 high with its title or
// higher: a panel that has room for all of them needs no scroll bar around those of the lists.
class ZYLUI_API ProgressCategoryContainerViewController
    : public boost::enable_shared_from_this<ProgressCategoryContainerViewController> {
public:
    ProgressCategoryContainerViewController(
        drawbot::SupplierInterface const* supplier, UTF16String const& infoText);
    ~ProgressCategoryContainerViewController();

    void AttachProgressCategoryContainerTree(boost::intrusive_ptr<ui::UI_Node> const& parent);
    void AttachProgressCategoryContainerTree(ui::UI_Node* parent); // also in its constructor
    void UpdateSize(RectT<float> const& rect); // whenever the parent has another size

protected:
    using CategoryP_ = boost::intrusive_ptr<ProgressCategory>;
    using ItemP_ = boost::intrusive_ptr<ProgressItem>;
    using WeakSelf_ = boost::weak_ptr<ProgressCategoryContainerViewController>;

    void AttachProgressCategory(CategoryP_ const& category);
    void RecalcLayoutTree(); // shares the height among the categories

    // Of the tree
    void OnDrawCellOfRow(drawbot::Drawbot* drawbot,
        boost::intrusive_ptr<controls::UI_MultiColumnTreeRow> row, ULong32 column,
        RectT<float> cellRect);
    void OnRowVisibilityChanged(boost::intrusive_ptr<controls::UI_MultiColumnTreeRow> row);

    // Of the container of the categories
    void OnProgressCategoryAdded(CategoryP_ const& category);
    void OnProgressCategoryRemoved(CategoryP_ const& category);
    void OnProgressItemAdded(CategoryP_ const& category, ItemP_ const& item);
    void OnProgressItemRemoved(CategoryP_ const& category, ItemP_ const& item);
    static void WeakRefToStrongRef_OnProgressCategoryAdded(
        WeakSelf_ const& controller, CategoryP_ const& category)
    {
        if (auto const held = controller.lock())
            held->OnProgressCategoryAdded(category);
    }
    static void WeakRefToStrongRef_OnProgressCategoryRemoved(
        WeakSelf_ const& controller, CategoryP_ const& category)
    {
        if (auto const held = controller.lock())
            held->OnProgressCategoryRemoved(category);
    }
    static void WeakRefToStrongRef_OnProgressItemAdded(
        WeakSelf_ const& controller, CategoryP_ const& category, ItemP_ const& item)
    {
        if (auto const held = controller.lock())
            held->OnProgressItemAdded(category, item);
    }
    static void WeakRefToStrongRef_OnProgressItemRemoved(
        WeakSelf_ const& controller, CategoryP_ const& category, ItemP_ const& item)
    {
        if (auto const held = controller.lock())
            held->OnProgressItemRemoved(category, item);
    }

private:
    struct CategoryRowEntry {
        boost::intrusive_ptr<controls::UI_MultiColumnTreeRow> row;
        boost::shared_ptr<ProgressCategoryViewController> controller;
        CategoryP_ category;
    };
    class InfoTextView;

    template <class Part>
    std::list<CategoryRowEntry>::iterator FindEntry_(
        Part CategoryRowEntry::*part, Part const& wanted);
    UTF16String GetCellText_(
        boost::intrusive_ptr<controls::UI_MultiColumnTreeRow> const& row, ULong32 column);
    void SetSize_(RectT<float> const& rect);
    void ShowTreeOrText_();

    std::list<CategoryRowEntry> mCategoryEntries;
    boost::intrusive_ptr<InfoTextView> mInfoView; // around the tree
    boost::intrusive_ptr<StatusTree> mTree;
    drawbot::SupplierInterface const* mSupplier;
    Connections mHeard;
};

} // namespace zylui::utility
