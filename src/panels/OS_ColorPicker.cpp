#include "zylui/panels/OS_ColorPicker.h"

#include "dialogs/NativeModal.h"
#include "panels/KeptColors.h"
#include "zylui/utility/WinConversions.h"

namespace zylui::sharedui {
namespace {

COLORREF customColors[kKeptColors]; // for as long as the program runs

UINT_PTR CALLBACK PlaceColorDialog(HWND window, UINT message, WPARAM, LPARAM lParam)
{
    if (message != WM_INITDIALOG)
        return 0;
    auto const& position = *reinterpret_cast<PointT<Long32> const*>(
        reinterpret_cast<CHOOSECOLORW const*>(lParam)->lCustData);
    RECT place = {};
    GetWindowRect(window, &place);
    Long32 const width = place.right - place.left;
    Long32 const height = place.bottom - place.top;
    PointT<Long32> const corner = position != OS_ColorPicker::kCentered
        ? position
        : PointT<Long32>((GetSystemMetrics(SM_CXSCREEN) - width) / 2,
            (GetSystemMetrics(SM_CYSCREEN) - height) / 2);
    MoveWindow(window, corner.x, corner.y, width, height, FALSE);
    return 0;
}

} // namespace

OS_ColorPicker::OS_ColorPicker(PointT<Long32> const& position,
    drawbot::ColorRGBA const& initialColor, drawbot::ColorRGBA const& chosenColor,
    ui::UI_Node* parent)
    : mInitialColor(initialColor)
    , mChosenColor(chosenColor)
    , mParent(parent)
    , mPosition(position)
{
}

void OS_ColorPicker::RunModal()
{
    mChosenColor = mInitialColor;
    mResponse = kResponseCancel;
    dialogs::ScNativeModal const modal(mParent);

    PointT<Long32> position = mPosition;
    CHOOSECOLORW dialog = {};
    dialog.lStructSize = sizeof dialog;
    dialog.hwndOwner = modal.GetOwner();
    dialog.rgbResult = utility::ZYLtoWIN(mInitialColor);
    dialog.lpCustColors = customColors;
    dialog.Flags = CC_RGBINIT | CC_FULLOPEN | CC_ENABLEHOOK;
    dialog.lCustData = reinterpret_cast<LPARAM>(&position);
    dialog.lpfnHook = PlaceColorDialog;
    if (COLORREF* const place = FindPlaceToKeep(customColors, dialog.rgbResult))
        *place = dialog.rgbResult;
    bool const isChosen = ChooseColorW(&dialog) != FALSE;
    dialogs::TellOfAnswer({}); // a colour can't be typed there
    if (!isChosen)
        return;
    mChosenColor = utility::WINtoZYL(dialog.rgbResult);
    mResponse = kResponseOK;
}

} // namespace zylui::sharedui
