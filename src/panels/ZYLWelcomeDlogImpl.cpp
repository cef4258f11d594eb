/*
 * Builds the window of the welcome screen and works out where its parts go. The constructor
 * creates the fixed parts as children of the view container, and the version decides which exist:
 * the rows look adds headings, a divider and more button areas. AddCheckbox and AddRecentFile lay
 * out their own group at once, while UpdateLayout measures the pictures and button areas, sizes
 * the window if asked and places the fixed parts, so it must run again when those sizes change.
 * Keys aimed at the window are offered to a handler set from outside.
 */
#include "ZYLWelcomeDlogImpl.h"

#include "ui/AddShown.h"
#include "zylui/layout/ControlLayouts.h"
#include "zylui/themes/Theme.h"
#include "zylui/ui/OS_MonitorInfo.h"

#include <cmath>

namespace zylui::sharedui {
namespace {

constexpr float kTextWidth = 400;
constexpr float kTextHeight = 22;
constexpr float kExtraHeight = 70;
constexpr PointT<float> kSizeBeforeLayout{300, 300}; // not smaller than a frame

} // namespace

ZYLWelcomeDlogImpl::ZYLWelcomeDlogImpl(utility::ResourceManager const* resources,
    ui::OS_Window* parent, Texts const& texts, WelcomeDlgVersion version, float brightness)
    : UI_Dialog(parent->UI_GetDrawSupplier(), texts.title, {0, 0}, kSizeBeforeLayout,
        /*resizable=*/false, parent, /*center=*/true, /*frameless=*/false,
        /*themedBackground=*/true,
        /*doubleBuffered=*/true, 0, Flags<ULong32>(1))
    , mPictures(boost::make_shared<ResourcePictures>(resources))
    , mVersion(version)
    , mKeyboardFilter(ui::UI_NodeManager::Get(), this) // before that of the container
{
    UI_SetNodeID("ZYLWelcomeDlogImpl");

    // In the order of Tab
    mHeader = Place(new PNGDrawingBackground(texts.topImage, mPictures));
    mTiles = PlaceArea();
    mFooter = Place(new PNGDrawingBackground(texts.bottomImage, mPictures));
    // Without a text, or outside the rows look, the heading and its area stay null, and the layout
    // tests for that.
    if (!texts.extraHeading.empty() && version == kWelcomeRows) {
        mExtraHeading = PlaceHeading(texts.extraHeading);
        mAreas[kWelcomeExtra] = PlaceArea();
    }
    mFirstHeading = PlaceHeading(texts.recentHeading);
    if (version == kWelcomeRows) {
        mAreas[kWelcomeLeft] = PlaceArea();
        mDivider = Place(new controls::UI_Divider);
        mRightTopHeading = PlaceHeading(texts.rightTopHeading);
        mAreas[kWelcomeRightTop] = PlaceArea();
        mRightBottomHeading = PlaceHeading(texts.rightBottomHeading);
        mAreas[kWelcomeRightBottom] = PlaceArea();
    }
    mCheckboxes = Place(new ui::UI_SubView);
    mCheckboxes->UI_SetNodeID("CheckboxArea"); // recorded scripts know it by this name
    if (version == kWelcomeRows)
        mAreas[kWelcomeBesideCheckboxes] = PlaceArea(ButtonArea::kNone);
    mExitButton = Place(new controls::UI_TextButton);
    mExitButton->SetText(texts.exitButton);
    mExitButton->SetWantsKeyboardFocus(true);
    mExitButton->UI_Show(false);
    // A value outside 0 to 1, such as -1, keeps the program's own theme.
    if (brightness >= 0 && brightness <= 1)
        UseBrightness(brightness);
}

template <class Node> boost::intrusive_ptr<Node> ZYLWelcomeDlogImpl::Place(Node* node)
{
    return ui::AddShown(*GetViewContainer(), node);
}

ZYLWelcomeDlogImpl::Heading ZYLWelcomeDlogImpl::PlaceHeading(UTF16String const& text)
{
    constexpr float kSizeAboveRows = 14;

    Heading heading = Place(new controls::UI_StaticText);
    heading->SetValue(text);
    heading->SetFontStyleName(L"Bold");
    if (mVersion == kWelcomeRows)
        heading->SetCustomFontSize(kSizeAboveRows);
    return heading;
}

ZYLWelcomeDlogImpl::Area ZYLWelcomeDlogImpl::PlaceArea(ButtonArea::Background background)
{
    return Place(new ButtonArea(background, mPictures, mVersion));
}

// In a theme of its own, which follows the program's. That one stays as it is.
void ZYLWelcomeDlogImpl::UseBrightness(float brightness)
{
    auto const getTheme = [this, brightness] {
        ui::Theme& programs = ui::Theme::Get();
        // A clone is kept until the count moves: one made at count 7 serves each call until the
        // count is 8, and is then made anew at the same brightness.
        if (!mTheme || mThemeChangeCount != programs.GetThemeChangeCount()) {
            mThemeChangeCount = programs.GetThemeChangeCount();
            mTheme = programs.CloneAt_(brightness);
        }
        return mTheme;
    };
    GetViewContainer()->UI_SetThemeSupplier(mHeard.Add(getTheme));
}

// Parts

ButtonArea* ZYLWelcomeDlogImpl::GetButtonArea(WelcomeDlgBtnPlace place) const
{
    // Tiles have a single area, so the place is ignored.
    if (mVersion != kWelcomeRows)
        return mTiles.get();
    // Numbers out of range are pulled to the left or the extra place, so the index stays within
    // mAreas.
    return mAreas[std::clamp<int>(place, kWelcomeLeft, kWelcomeExtra)].get();
}

boost::intrusive_ptr<controls::UI_Checkbox> ZYLWelcomeDlogImpl::AddCheckbox(
    UTF16String const& label, bool checked, UTF16String const& toolTip)
{
    auto const box = ui::AddShown(*mCheckboxes, new controls::UI_Checkbox);
    box->SetText(label);
    box->SetChecked(checked);
    box->SetWantsKeyboardFocus(true);
    box->UI_SetToolTip(toolTip);
    LayOutCheckboxes();
    return box;
}

boost::intrusive_ptr<controls::UI_HotTextButton> ZYLWelcomeDlogImpl::AddRecentFile(
    UTF16String const& text, UTF16String const& toolTip, drawbot::TextTruncation truncation)
{
    auto const file = ui::AddShown(*mHeader, new controls::UI_HotTextButton);
    file->UI_SetNodeID("MRUHotTextBtn"); // also for scripts
    file->SetText(text.c_str());
    file->SetTextTruncation(truncation);
    file->SetWantsKeyboardFocus(true);
    file->UI_SetToolTip(toolTip);
    LayOutRecentFiles();
    return file;
}

// Layout

void ZYLWelcomeDlogImpl::UpdateLayout(bool positionWindow)
{
    PointT<float> const header(mHeader->GetImageSize());
    PointT<float> const footer(mFooter->GetImageSize());
    PointT<float> const tiles = mTiles->GetSize();
    // Header 600 by 300, footer 600 by 50 and tiles 600 by 80 give width 600, bottom 380 and a
    // content height of 430.
    float const width = std::max({header.x, footer.x, tiles.x}); // pictures may be missing
    float const bottom = header.y + tiles.y; // where the footer begins
    if (positionWindow) {
        SetContentSize({width, bottom + footer.y});
        Center();
        LeaveRoomAbove();
    }
    mHeader->UI_SetLocalRectF({{0, 0}, header});
    mTiles->UI_SetLocalRectF({0, header.y, width, tiles.y});
    mFooter->UI_SetLocalRectF({{0, bottom}, footer});
    mFirstHeading->UI_SetLocalRectF({47, 105, kTextWidth, kTextHeight});
    mExitButton->UI_SetLocalRectF({width - 100, bottom + 15, 75, 17});

    // At width 600 the exit button spans 500 to 575, so the check boxes above a footer of that
    // width stop at 500. A hidden button leaves them the full width.
    float const besideCheckboxes = mExitButton->UI_IsShown() ? 100 : 0;
    mCheckboxes->UI_SetLocalRectF({0, bottom, footer.x - besideCheckboxes, footer.y});
    // Comes last because LayOutRows moves mFirstHeading again and narrows the check boxes from the
    // rectangle just set.
    if (mVersion == kWelcomeRows)
        LayOutRows(width, bottom);
}

// For the program's menu bar, which people use meanwhile
void ZYLWelcomeDlogImpl::LeaveRoomAbove()
{
    constexpr Long32 kRoom = 30;

    RectT<Long32> rect = UI_GetGlobalStructureRect();
    RectT<Long32> const monitor =
        utility::OS_MonitorInfo(/*useFullMonitorArea=*/true).GetMonitorRectFromRect(rect);
    // Monitor top 0 and window top 10 give 20, so the window moves down to 30. A window top of 200
    // gives -170 and it stays.
    Long32 const missing = monitor.Top() + kRoom - rect.Top();
    if (missing > 0)
        UI_SetGlobalStructureRect(rect.Offset(0, missing));
}

void ZYLWelcomeDlogImpl::LayOutRecentFiles()
{
    constexpr float kHeight = 20;
    constexpr float kStep = 22;

    PointT<float> place(47, mExtraHeading ? 125 + kExtraHeight : 125);
    // Each child of the header is taken for a recent file, so nothing else may be added to it.
    // Their tops are 125, 147, 169 and so on, or 70 lower with an extra heading.
    for (std::size_t i = 0; i < mHeader->ChildSize(); ++i) {
        auto* const file = mHeader->ChildGetAs<controls::UI_HotTextButton>(i, false);
        float const width = file->UI_GetRecommendedSize(UI_GetDrawSupplier()).x;
        // No more can be hit.
        file->UI_SetLocalRectF({place, {std::min(std::ceil(width), kTextWidth), kHeight}});
        place.y += kStep;
    }
}

void ZYLWelcomeDlogImpl::LayOutCheckboxes()
{
    constexpr float kHeight = 19;
    constexpr float kGap = 10;

    PointT<float> place(20, 16);
    // Boxes 80 and 100 wide stand at x 20 and 110, and the next one at 220.
    for (std::size_t i = 0; i < mCheckboxes->ChildSize(); ++i) {
        auto* const box = mCheckboxes->ChildGetAs<controls::UI_Checkbox>(i, false);
        boost::intrusive_ptr<layout::SmartLayout> const layout(
            new layout::UI_CheckboxLayout(box, {0, kHeight}, UI_GetDrawSupplier()));
        box->UI_SetLocalRectF({place, {layout->GetInitialSize().x, kHeight}});
        place.x += layout->GetInitialSize().x + kGap;
    }
}

// Texts have another width then.
void ZYLWelcomeDlogImpl::UI_NodeChanged(NodeChange change)
{
    UI_Dialog::UI_NodeChanged(change);
    if (change != kNodeChangeTransform)
        return;
    LayOutRecentFiles();
    LayOutCheckboxes();
}

void ZYLWelcomeDlogImpl::LayOutRows(float width, float bottom)
{
    constexpr float kHeadings = 120;
    constexpr float kRows = 24; // below their heading
    constexpr float kLeft = 22;

    float const middle = std::floor(width / 2);
    // With width 600 and bottom 380, middle is 300 and height 240. The left area starts at 144 and
    // is 220 high, the lower right one starts at 264 and is 100 high, so both columns end at 364.
    float const height = bottom - 140;
    float const extra = mExtraHeading ? kExtraHeight : 0;
    auto const place = [](Heading const& heading, ButtonArea& area, float x, float y, float most) {
        heading->UI_SetLocalRectF({x, y, kTextWidth, kTextHeight});
        // With low pictures most can turn negative, so it is cut to 0.
        area.UI_SetLocalRectF({x, y + kRows, area.GetSize().x, std::max(0.f, most)});
    };
    if (mExtraHeading)
        place(mExtraHeading, *mAreas[kWelcomeExtra], kLeft, kHeadings, extra - 20);
    place(mFirstHeading, *mAreas[kWelcomeLeft], kLeft, kHeadings + extra, height - 20 - extra);
    place(
        mRightTopHeading, *mAreas[kWelcomeRightTop], kLeft + middle, kHeadings, (height - 40) / 2);
    place(mRightBottomHeading, *mAreas[kWelcomeRightBottom], kLeft + middle, kHeadings + height / 2,
        (height - 40) / 2);
    mDivider->UI_SetLocalRectF({middle, kHeadings, 2, height});

    // Small buttons at the end of the check boxes
    RectT<float> boxes = mCheckboxes->UI_GetLocalRectF(true);
    ButtonArea& beside = *mAreas[kWelcomeBesideCheckboxes];
    PointT<float> const size = beside.GetSize();
    // Read before the boxes shrink. If they span 0 to 500 and the buttons are 60 wide, the boxes
    // now end at 430 and the area runs from 435 to 500, 5 wider than its buttons.
    float const right = boxes.Right();
    boxes.SetWidth(boxes.Width() - size.x - 10);
    float const top = boxes.Top() + std::round((boxes.Height() - size.y) / 2);
    beside.UI_SetLocalRectF(
        {boxes.Right() + 5, top, right - boxes.Right() - 5, boxes.Bottom() - top});
    mCheckboxes->UI_SetLocalRectF(boxes);
}

// Keys

bool ZYLWelcomeDlogImpl::UI_DoPreKeyboardEvent(ui::UI_Node* target, ui::KeyboardEvent const& event)
{
    // Keys aimed at nodes outside this window are left alone, so a shortcut typed elsewhere does
    // not end the screen.
    bool const isOurs = target == this || target->UI_IsChildOf(*this);
    return isOurs && CallFunction(mKeyHandler, event);
}

// The button with the focus, when it is one of those that leave the key to their dialog
void ZYLWelcomeDlogImpl::OnReturnKey()
{
    // The reference keeps the button alive while its action runs. With no focus the casts give
    // null and the base class handles the key.
    boost::intrusive_ptr<ui::UI_Node> const focused(UI_GetKeyboardFocusLeafNode());
    auto* const button = dynamic_cast<controls::UI_Button*>(focused.get());
    bool const isAction =
        dynamic_cast<CmdButton*>(button) || dynamic_cast<controls::UI_HotTextButton*>(button);
    if (isAction && button->UI_IsChildOf(*this))
        button->PerformAction(true, Flags<unsigned char>(), /*interactive=*/false);
    else
        UI_Dialog::OnReturnKey();
}

// Empty so that the base class does not act on Escape. A key command for Escape can still end the
// screen.
void ZYLWelcomeDlogImpl::OnEscapeKey() { }

} // namespace zylui::sharedui
