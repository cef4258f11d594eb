#pragma once

#include "zylui/controls/DrawTextButtonParameters.h"
#include "zylui/controls/UI_TextButton.h"
#include "zylui/specials/UI_PathBar.h"

namespace zylui::controls {

constexpr float kPathThickness = 18; // of the strip and of each row of the popup
constexpr float kPathArrowWidth = 12;

// Paints a button of a path bar, which is flat until it is pressed or the mouse is over it.
void DrawPathFace(DrawTextButtonParameters& params, bool isRaised, drawbot::Drawbot* drawbot);

// Null once it has another path
inline UI_PathBar* FindPathBar(ui::UI_Node const& part)
{
    return const_cast<UI_PathBar*>(ui::FindParentNodeOfType<UI_PathBar const>(&part, true));
}

// One element of a path. Its own arrow, if it has one, is a part of its right end. The popup with
// the whole path shows copies, which act for the atoms in the bar.
class UI_PathAtomButton : public UI_TextButton {
public:
    UI_PathAtomButton(UI_PathBar::ActionFunction actionFunc, unsigned long long atomIndex,
        UTF16String const& text, void* data, bool hasArrow, bool downstreamOnLeft);
    explicit UI_PathAtomButton(boost::intrusive_ptr<UI_PathAtomButton> source);

    bool HasArrow() const { return mHasArrow; }
    void SetDimmed(bool dimmed) { SetLook_(dimmed, mDimmed); }
    void SetIsLast(bool isLast) { SetLook_(isLast, mIsLast); }
    void ShortenText(float length); // leaves out that much of its end

    // UI_Node
    void UI_Draw(drawbot::Drawbot* drawbot) const override;
    bool UI_DoMouseEvent(ui::UI_Node* target, ui::MouseEvent const& event) override;
    bool UI_DoCursor(
        ui::UI_Node* target, PointT<float> const& point, Flags<unsigned char> modifiers) override;
    bool UI_DoKeyboardEvent(ui::UI_Node* target, ui::KeyboardEvent const& event) override;
    UTF16String UI_GetToolTip() override;
    PointT<float> UI_GetRecommendedSize(drawbot::Drawbot* drawbot) const override;

private:
    UI_PathBar* GetPathBar() const { return FindPathBar(mSourceAtom ? *mSourceAtom : *this); }
    RectT<float> GetArrowRect() const;
    bool Press();
    bool SendAction(UI_PathBar& bar);

    UI_PathBar::ActionFunction mActionFunc;
    bool mDimmed = false;
    bool mHasArrow;
    bool mIsLast = false;
    bool mOverArrow = false; // the mouse, when it was last here
    bool mDownstreamOnLeft;
    void* mData;
    unsigned long long mAtomIndex;
    boost::intrusive_ptr<UI_PathAtomButton> mSourceAtom; // of a copy
};

// Stands between atoms that have none of their own.
class UI_PathAtomArrow : public UI_ControlView {
public:
    explicit UI_PathAtomArrow(bool downstreamOnLeft)
        : mDownstreamOnLeft(downstreamOnLeft)
    {
    }
    UI_PathAtomArrow(UI_PathAtomArrow const& source);

    // UI_Node
    void UI_Draw(drawbot::Drawbot* drawbot) const override;

private:
    bool mDownstreamOnLeft;
};

} // namespace zylui::controls
