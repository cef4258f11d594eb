#include "panels/ColorWindow.h"

#include "panels/KeptColors.h"
#include "zylui/controls/UI_TextButton.h"
#include "zylui/utility/WinConversions.h"

#include <cmath>

namespace zylui::sharedui {

using controls::UI_Swatch;
using platform::GetText;

namespace {

constexpr PointT<float> kWindowSize{500, 340};

class KeptColor : public UI_Swatch {
public:
    bool Acc_GetName(UTF16String& name) const override
    {
        name = GetText("$$$/platform/dialogs/FreePlace=Free");
        if (!GetValue())
            return true;
        COLORREF const color =
            utility::ZYLtoWIN(GetValue()->Convert(drawbot::ColorDestinationProfile()));
        name = std::to_wstring(color & 0xFF) + L", " + std::to_wstring(color >> 8 & 0xFF) + L", "
            + std::to_wstring(color >> 16 & 0xFF);
        return true;
    }
};

} // namespace

ColorWindow::ColorWindow(platform::ColourRequest& request)
    : SystemWindow(GetText("$$$/platform/dialogs/Color=Color"), kWindowSize, /*resizable=*/false,
        request.owner)
    , mRequest(request)
    , mPanel(Add(new UI_ColorPickerControlsContainer(utility::WINtoZYL(request.colour),
                     kColorPickerHue, /*pixelScale=*/255, /*hdrSupported=*/false,
                     /*customControl=*/false),
          {8, 8, 388, 272}))
{
    constexpr float kTop = 284, kColumns = 8;
    constexpr PointT<float> kPitch{28, 24};

    SetOkButton(AddButton("$$$/platform/dialogs/OK=OK", {400, 12, 90, 22}));
    SetCancelButton(AddButton("$$$/platform/dialogs/Cancel=Cancel", {400, 42, 90, 22}));
    SetInitialFocus(mPanel->GetContentView()->UI_ChildGetFromID("radio_group")->ChildGet(0));
    if (!mRequest.kept)
        return;
    auto const keep = AddButton("$$$/platform/dialogs/KeepColor=Keep Color", {250, kTop, 110, 22});
    keep->NotifyWhenChanged(mHeard.Add([this] { Keep(); }));
    auto const follow = [this, keep = keep.get()] { keep->SetDisabled(GetColor() == kFreePlace); };
    mPanel->InstallColorChangedFunction(mHeard.Add(follow));
    follow();
    for (int i = 0; i < kKeptColors; ++i) {
        auto const place = static_cast<float>(i);
        float const row = std::floor(place / kColumns);
        auto const swatch = Add<UI_Swatch>(new KeptColor,
            {12 + kPitch.x * (place - row * kColumns), kTop + kPitch.y * row, kPitch.x - 4,
                kPitch.y - 4});
        swatch->SetDisplayBorder(true);
        swatch->NotifyWhenChanged(mHeard.Add([this, swatch = swatch.get()] {
            if (swatch->GetValue())
                mPanel->SetColor(swatch->GetValue()->Convert(drawbot::ColorDestinationProfile()));
        }));
        mKept.push_back(swatch);
    }
    ShowKept();
}

COLORREF ColorWindow::GetColor() const
{
    return utility::ZYLtoWIN(mPanel->GetConstModel().GetColorRGB());
}

// The oldest one makes room.
void ColorWindow::Keep()
{
    COLORREF* place = FindPlaceToKeep(mRequest.kept, GetColor());
    if (!place) {
        place = mRequest.kept + kKeptColors - 1;
        std::copy(mRequest.kept + 1, place + 1, mRequest.kept);
    }
    *place = GetColor();
    ShowKept();
}

void ColorWindow::ShowKept()
{
    for (std::size_t i = 0; i < mKept.size(); ++i) {
        COLORREF const color = mRequest.kept[i];
        mKept[i]->SetValue(color ? new drawbot::UnManagedRGBA(utility::WINtoZYL(color)) : nullptr);
        mKept[i]->SetDisplayInset(color != 0);
        mKept[i]->SetWantsKeyboardFocus(color != 0);
    }
}

bool ColorWindow::Choose()
{
    if (mRequest.opened)
        mRequest.opened(GetPlatformWindow());
    Run();
    if (GetResponse() != ui::UI_DialogViewContainer::kResponseOK)
        return false;
    mRequest.colour = GetColor();
    return true;
}

bool ChooseColor(platform::ColourRequest& request)
{
    if (!ui::UI_NodeManager::GetConst())
        return false;
    boost::intrusive_ptr<ColorWindow> const window(new ColorWindow(request));
    return window->Choose();
}

} // namespace zylui::sharedui
