#pragma once

#include "zylui/controls/UI_ColorChangeSupport.h"
#include "zylui/controls/UI_TextControlBase.h"

namespace zylui::controls {

class UI_DisclosureTriangleButton;
class UI_InteractiveControlChangedMessage;

// A header with a triangle that shows and hides the content below. The section keeps its size: the
// owner gives it a new one in the function of AddOpenedStateChangedCallback().
class ZYLUI_API UI_SectionView : public ui::UI_SubView,
                                 public UI_TextControlBase,
                                 public UI_ColorChangeSupport {
public:
    enum DrawPolicy : unsigned char {
        kSectionDrawNoFrame = 1, // around the content, which then has no inset either
        kSectionDrawNoHeaderFill = 2, // and a light label on a dark theme
        kSectionDrawNoInset = 4,
    };
    using OpenedStateChangedFunction =
        boost::shared_ptr<boost::function<void(boost::intrusive_ptr<UI_SectionView>)>>;

    static constexpr float kDefaultHeaderHeight = 18;

    explicit UI_SectionView(UTF16String const& label = {}, bool opened = true);
    ~UI_SectionView() override;

    boost::intrusive_ptr<ui::UI_SubView> GetContentView() const { return mContentView; }
    PointT<float> GetSizeFromContentSize(PointT<float> const& size) const; // while it is open

    bool GetOpened() const { return mOpened; }
    void SetOpened(bool opened);
    void AddOpenedStateChangedCallback(OpenedStateChangedFunction const& function);

    // The triangle. Without one only the owner opens the section.
    bool GetUserOpenable() const { return mUserOpenable; }
    void SetUserOpenable(bool openable);
    void SetDisclosureTriangleWantsFocus(bool wants);
    void GiveKeyboardFocusToDisclosureTriangle(ui::FocusChangeReason reason);

    // The header. The custom view lies over the label.
    void GetLabel(UTF16String& label) const { label = mLabel; }
    void SetLabel(UTF16String const& label);
    float GetLabelOffsetX() const { return mLabelOffsetX; }
    void SetLabelOffsetX(float offset) { mLabelOffsetX = offset; }
    boost::intrusive_ptr<ui::UI_SubView> GetCustomLabelView() const { return mCustomLabelView; }
    bool IsCustomLabelViewShown() const { return mCustomLabelView->UI_IsViewVisible(); }
    void SetShowCustomLabelView(bool show) { mCustomLabelView->UI_Show(show); }
    float GetHeaderHeight() const { return mHeaderHeight; }
    // The content follows at the next size.
    void SetHeaderHeight(float height) { SetAndInvalidateIfChanged(*this, height, mHeaderHeight); }
    bool GetDrawGradientHeader() const { return mDrawGradientHeader; }
    void SetDrawGradientHeader(bool gradient);

    bool GetShowBorder() const;
    void SetShowBorder(bool show);
    Flags<unsigned char> GetDrawPolicy() const { return mDrawPolicy; }
    void SetDrawPolicy(Flags<unsigned char> policy); // DrawPolicy
    drawbot::ColorRGBA GetContentFillColor() const { return mContentFillColor; }
    void SetContentFillColor(drawbot::ColorRGBA color) { mContentFillColor = color; }

    // UI_TextControlBase
    void SetLabelText(UTF16String const& label) override { SetLabel(label); }
    UTF16String GetLabelText() const override { return mLabel; }
    RectT<float> GetLabelTextRect() const override;

    // UI_SubView
    void UI_SetLayoutsChildren(bool layoutsChildren) override;
    void UI_SetSubViewLayoutFlags(Flags<unsigned char> flags) override;

    // UI_Node
    void UI_Draw(drawbot::Drawbot* drawbot) const override;

protected:
    // UI_Node
    void UI_SizeChanged(RectT<float> const& bounds) override;

    virtual void DoSetOpened(bool opened);

    void DisclosureButtonChanged(UI_InteractiveControlChangedMessage* message);
    void SetOpenedFromUserChange(bool opened);
    void NotifyOfOpenedStateChanged();
    void UpdateSize(RectT<float> const& bounds);

private:
    void SetTriangle_(bool opened);
    float GetBorder_() const;
    float GetLabelStart_() const { return (mUserOpenable ? 24 : 4) + mLabelOffsetX; }
    RectT<float> GetHeaderRect_() const { return UI_GetLocalRectF(false).SetHeight(mHeaderHeight); }
    void DrawHeader_(drawbot::Drawbot* drawbot) const;
    void DrawLabel_(drawbot::Drawbot* drawbot) const;
    void DrawContentFrame_(drawbot::Drawbot* drawbot) const;
    drawbot::ColorRGBA const& GetMappedColor_(ui::UI_Color id) const;

    boost::intrusive_ptr<ui::UI_SubView> mContentView;
    boost::intrusive_ptr<ui::UI_SubView> mCustomLabelView;
    boost::intrusive_ptr<UI_DisclosureTriangleButton> mTriangle;
    RectT<float> mTrianglePlace; // that it has from here
    bool mOpened;
    bool mUserOpenable = true;
    UTF16String mLabel;
    float mHeaderHeight = kDefaultHeaderHeight;
    float mLabelOffsetX = 0;
    drawbot::ColorRGBA mContentFillColor{0.5f, 0};
    Flags<unsigned char> mDrawPolicy;
    zylcore::utility::SharedFunctions<OpenedStateChangedFunction> mOpenedFunctions;
    bool mDrawGradientHeader = false;
    Connections mHeard;
};

} // namespace zylui::controls
