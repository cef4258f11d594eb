#pragma once

#include "zylui/controls/UI_TextButton.h"
#include "zylui/drawbot/ImageInterface.h"
#include "zylui/popups/UI_PopupWindow.h"

#include <vector>

namespace zylui::drawbot {
class SupplierInterface;
}

namespace zylui::controls {

class UI_InteractiveControlChangedMessage;
class UI_PathBar;
class UI_PathEllipses;
class UI_PlacardView;
class UI_ScrollView;

enum PathBarAction : int {
    kPathBarActionAtomClicked = 0,
    kPathBarActionArrowClicked = 1, // the owner may open a popup there
};

// What the owner of a path bar hears of a press on an atom
class ZYLUI_API UI_PathBarAction {
public:
    UI_PathBarAction(PathBarAction action, UI_PathBar const* container,
        unsigned long long pathAtomIndex, void* data, RectT<float> const* popupRect)
        : mAction(action)
        , mContainer(container)
        , mPathAtomIndex(pathAtomIndex)
        , mData(data)
        , mPopupRect(popupRect)
    {
    }
    virtual ~UI_PathBarAction() = default;

    PathBarAction GetAction() const { return mAction; }
    UI_PathBar const* GetContainer() const { return mContainer; }
    unsigned long long GetPathAtomIndex() const { return mPathAtomIndex; }
    void* GetData() const { return mData; } // given with the atom

    // The pressed arrow on the screen, for the time of the call. Null for the atom itself.
    RectT<float> const* GetPopupRect() const { return mPopupRect; }

private:
    PathBarAction mAction;
    UI_PathBar const* mContainer;
    unsigned long long mPathAtomIndex;
    void* mData;
    RectT<float> const* mPopupRect;
};

// A path to click through: a strip of atoms with arrows between them. What does not fit is reached
// by dragging the strip, or with the dots at its ends, which open the whole path over the bar.
//
//     bar->SetActionFunc(function); // each atom takes it along
//     bar->SetDownstreamOnLeft(false); // the way into a folder leads to the right
//     UI_ScUpdatePathBar const update(bar);
//     for (Folder& folder : path)
//         bar->AddPathAtom(supplier, folder.name, &folder, nullptr, /*hasArrow=*/false,
//             /*depressed=*/&folder == &path.back());
//
// One atom may be the current one, the depressed one. Those downstream of it are dimmed.
class ZYLUI_API UI_PathBar : public ui::UI_SubView, public UI_PopupParent {
public:
    // Answers whether it used the click.
    using ActionFunction = boost::shared_ptr<boost::function<bool(UI_PathBarAction const&)>>;

    UI_PathBar();
    ~UI_PathBar() override;

    void SetActionFunc(ActionFunction function) { mActionFunc = function; }

    // The index of an atom counts the atoms and the arrows between them that were there before it:
    // 0, 1, 3, 5, or 0, 1, 2, 3 where each atom has an arrow of its own. Images do not show.
    boost::intrusive_ptr<UI_TextButton> AddPathAtom(drawbot::SupplierInterface const* supplier,
        UTF16String const& text, void* data, boost::intrusive_ptr<drawbot::ImageInterface> image,
        bool hasArrow, bool depressed);

    bool IsDepressed(UI_TextButton const* atom) const { return atom == mDepressed; }
    void SetDepressed(boost::intrusive_ptr<ui::UI_Node> atom); // null for none
    void ScrollDepressedIntoView();

    // Concerns the tips of the bar itself, which has none. Those of GetAtomToolTip() always show.
    bool GetAtomToolTips() const { return mAtomToolTips; }
    void SetAtomToolTips(bool show) { mAtomToolTips = show; }

    // These show from the next update on.
    void SetHasBottomDivider(bool has) { mHasBottomDivider = has; }
    void SetDownstreamOnLeft(bool onLeft) { mDownstreamOnLeft = onLeft; }
    void SetDownstreamDimmed(bool dimmed) { mDownstreamDimmed = dimmed; }

    void OpenWholePathPopup();
    boost::intrusive_ptr<UI_PlacardView> GetPlacard() const; // which holds the atoms

    // The atom whose arrow has the owner's popup. Owners say when that closes.
    void SetPoppedUpControl(boost::intrusive_ptr<ui::UI_Node> atom);
    virtual void PopupWindowClosing() { SetPoppedUpControl(nullptr); }
    bool HasPoppedUpControl_() const { return mPoppedUpControl != nullptr; }
    virtual bool IsPopupUp(UI_ControlView const* atom) const { return atom == mPoppedUpControl; }

    // For owners to override
    virtual UTF16String GetAtomToolTip(
        unsigned long long /*atomIndex*/, bool /*overArrowPart*/) const
    {
        return {};
    }

    // UI_Node
    void UI_Draw(drawbot::Drawbot* drawbot) const override;
    PointT<float> UI_GetRecommendedSize(drawbot::Drawbot* drawbot) const override;

protected:
    // UI_Node
    void UI_SizeChanged(RectT<float> const& bounds) override;

    void Layout(RectT<float> const& bounds);
    void SyncEllipsesVisibility();
    void ResetDownstreamDimming();
    void ScrollBarChanged(UI_InteractiveControlChangedMessage* message);

private:
    friend class UI_ScUpdatePathBar;

    struct Seen_ {
        std::vector<UTF16String> path;
        int current = -1; // the place of that atom
        float left = 0; // where the view begins
    };

    void StartAdding();
    void FinishAdding();
    Seen_ GetSeen_() const;
    void PlaceParts_(RectT<float> const& bounds);
    void AddToPath_(boost::intrusive_ptr<UI_ControlView> const& control, float width);

    boost::intrusive_ptr<UI_PathEllipses> mLeftEllipses;
    boost::intrusive_ptr<UI_PathEllipses> mRightEllipses;
    ULong32 mUpdateCount = 0;
    bool mAtomToolTips = true;
    bool mHasBottomDivider = true;
    bool mDownstreamOnLeft = true;
    bool mDownstreamDimmed = true;
    boost::intrusive_ptr<UI_PlacardView> mPlacard; // where the owner may have more than the path
    std::vector<boost::intrusive_ptr<UI_ControlView>> mPath; // atoms and the arrows between them
    boost::intrusive_ptr<UI_ScrollView> mScrollView;
    Connections mHeard;
    boost::intrusive_ptr<ui::UI_Node> mDepressed;
    boost::intrusive_ptr<ui::UI_Node> mPoppedUpControl;
    Seen_ mBefore; // an update, whose owner may show the same again
    ActionFunction mActionFunc;
};

// Empties the bar for a new path, and arranges it when the scope ends.
class ZYLUI_API UI_ScUpdatePathBar {
public:
    explicit UI_ScUpdatePathBar(UI_PathBar* bar);
    virtual ~UI_ScUpdatePathBar();
    UI_ScUpdatePathBar(UI_ScUpdatePathBar const&) = delete;
    UI_ScUpdatePathBar& operator=(UI_ScUpdatePathBar const&) = delete;

private:
    UI_PathBar* mPathBar;
    boost::intrusive_ptr<UI_PathBar> mKeepAlive; // the owner may remove it meanwhile
};

} // namespace zylui::controls
