// Shows every control of the library. This file is a whole host: start-up, a window with controls,
// the message loop and the end.
//
//     gallery                                     opens the window
//     gallery --picture FILE [PAGE SCALE [dark]]  paints a page into a PNG, without a display
//     gallery --pages                             lists the names of the pages

#include "Gallery.h"
#include "platform/testing/testdesk.h"
#include "zylui/controls/UI_TextButton.h"
#include "zylui/themes/DefaultTheme.h"
#include "zylui/ui/CustomSettings.h"
#include "zylui/ui/CustomSettingsManager.h"
#include "zylui/ui/OS_DropTarget.h"
#include "zylui/ui/OS_NodeManager.h"
#include "zylui/ui/OS_TopLevelViewContainer.h"
#include "zylui/utility/StartupShutdownGdiPlus.h"
#include "zylui/utility/WinConversions.h"

#include <algorithm>
#include <cstdio>
#include <cstdlib>
#include <cstring>
#include <iterator>
#include <optional>

namespace {

using namespace zylui;

class NodeManager : public ui::OS_NodeManager { };

// For copies and drags
class ScOle {
public:
    ScOle() { OleInitialize(nullptr); }
    ~ScOle() { OleUninitialize(); }
    ScOle(ScOle const&) = delete;
    ScOle& operator=(ScOle const&) = delete;
};

// All that the window shows, on the background of the theme
class Content : public ui::OS_TopLevelViewContainer {
public:
    Content()
        : OS_TopLevelViewContainer(/*doubleBuffered=*/false)
    {
    }

    void UI_SizeChanged(RectT<float> const& bounds) override
    {
        OS_TopLevelViewContainer::UI_SizeChanged(bounds);
        RectT<float> inUnits = bounds;
        UI_GetInverseScaleMatrix().Transform(inUnits);
        for (std::size_t i = 0; i < ChildSize(); ++i)
            ChildGet(i)->UI_SetLocalRectF(inUnits);
    }

    void UI_Draw(drawbot::Drawbot* drawbot) const override
    {
        UI_DispatchDrawFromRoot(ui::GetColor(277), drawbot, /*throughIntermediateSurface=*/true);
    }
};

class Window : public ui::OS_Window {
public:
    explicit Window(PointT<Long32> const& size)
        : mContent(new Content)
    {
        UI_CreateWindow(
            L"zylui gallery", nullptr, {160, 90, size.x, size.y}, WS_OVERLAPPEDWINDOW, 0);
        UI_SetNodeID("Gallery"); // by which recorded scripts find it
        ChildPushBack(mContent);
        mContent->UI_SetLocalRectF(UI_GetLocalRectF(false));
        mContent->UI_Show(true);
        mDropTarget.RegisterWithWindow(this);
    }

    ui::UI_Container& GetContent() { return *mContent; }

private:
    void UI_SizeChanged(RectT<float> const& bounds) override
    {
        OS_Window::UI_SizeChanged(bounds);
        mContent->UI_SetLocalRectF(bounds);
    }

    void UI_DuringClose() override
    {
        OS_Window::UI_DuringClose();
        mDropTarget.RevokeFromWindow();
        PostQuitMessage(0);
    }

    boost::intrusive_ptr<Content> mContent;
    datatransfer::OS_DropTarget mDropTarget;
};

int RunMessageLoop()
{
    MSG message;
    while (GetMessageW(&message, nullptr, 0, 0)) {
        TranslateMessage(&message);
        DispatchMessageW(&message);
    }
    return static_cast<int>(message.wParam);
}

// One over the other, by the colours that are multiplied by alpha already
std::uint32_t Blend(std::uint32_t above, std::uint32_t below)
{
    std::uint32_t const rest = 255 - (above >> 24);
    std::uint32_t blended = above;
    for (int const shift : {0, 8, 16, 24})
        blended += ((below >> shift & 0xFF) * rest / 255) << shift;
    return blended;
}

// The window with the menus and dialogs that are open over it
platform::Screenshot GetPicture(platform::TestDesk& desk, HWND window)
{
    platform::Screenshot picture = desk.GetScreenshot(window);
    RECT frame = {};
    GetWindowRect(window, &frame);
    std::vector<HWND> above;
    for (HWND other = GetTopWindow(nullptr); other != window; other = GetWindow(other, GW_HWNDNEXT))
        above.insert(above.begin(), other);
    for (HWND const other : above) {
        if (!IsWindowVisible(other))
            continue;
        RECT place = {};
        GetWindowRect(other, &place);
        platform::Screenshot const shown = desk.GetScreenshot(other);
        for (int y = std::max(place.top, frame.top); y < std::min(place.bottom, frame.bottom); ++y)
            for (int x = std::max(place.left, frame.left); x < std::min(place.right, frame.right);
                 ++x) {
                auto& pixel =
                    picture.pixels[std::size_t((y - frame.top) * picture.width + x - frame.left)];
                pixel = Blend(shown.At(x - place.left, y - place.top), pixel);
            }
    }
    return picture;
}

// A page as it opens, or with one of its dialogs: "Dialogs, Name"
struct Picture {
    std::wstring name;
    std::size_t page;
    std::wstring button;
};

std::vector<Picture> GetPictures()
{
    std::vector<Picture> pictures;
    for (std::size_t i = 0; i < std::size(gallery::kPages); ++i) {
        std::wstring const name = gallery::kPages[i].name;
        pictures.push_back({name, i, L""});
        for (std::wstring const button : gallery::kPages[i].dialogs)
            pictures.push_back({name + L", " + button, i, button});
    }
    return pictures;
}

controls::UI_TextButton* FindButton(ui::UI_Container& parent, std::wstring const& text)
{
    for (std::size_t i = 0; i < parent.ChildSize(); ++i) {
        auto const child = parent.ChildGet(i);
        auto* const button = dynamic_cast<controls::UI_TextButton*>(child.get());
        if (button && button->GetText() == text)
            return button;
        if (auto* const inside = FindButton(*child, text))
            return inside;
    }
    return nullptr;
}

void Click(platform::TestDesk& desk, ui::UI_Node const& node, PointT<float> const& point)
{
    desk.MoveTo(utility::ZYLtoWIN(zylcore::geom::PointToWholePixels(node.UI_LocalToGlobalF(point))));
    desk.Hold(VK_LBUTTON);
    desk.Advance(300); // some open their menu only then
    desk.Release(VK_LBUTTON);
}

// The click may return only when the dialog is closed, but timers tick also while it is open.
platform::Screenshot GetPictureWithDialog(
    platform::TestDesk& desk, Window& window, std::wstring const& buttonText)
{
    constexpr float kSeconds = 0.4f;

    // Some dialogs open in the middle of the screen.
    RectT<Long32> frame = window.UI_GetGlobalStructureRect();
    frame.Offset(PointT<Long32>(960, 540) - frame.GetCenter());
    window.UI_SetGlobalStructureRect(frame);

    platform::Screenshot picture;
    window.UI_InstallTimerNotifyFunction(
        boost::make_shared<boost::function<bool(Long32)>>([&](Long32) {
            if (picture.pixels.empty())
                picture = GetPicture(desk, window.GetPlatformWindow());
            PostQuitMessage(0); // ends dialogs, too
            return true;
        }));
    window.UI_InstallTimer(kSeconds, ui::UI_NodeManager::Get()->GetUniqueTimerID());
    Click(desk, *FindButton(window.GetContent(), buttonText), {10, 10});
    RunMessageLoop();
    return picture;
}

} // namespace

int main(int count, char** arguments)
{
    bool const wantsPicture = count > 2 && std::strcmp(arguments[1], "--picture") == 0;
    bool const wantsNames = count > 1 && std::strcmp(arguments[1], "--pages") == 0;
    auto const pictures = GetPictures();
    std::string const name = count > 3 ? arguments[3] : "Buttons";
    auto const wanted = std::find_if(pictures.begin(), pictures.end(),
        [&](Picture const& p) { return p.name == std::wstring(name.begin(), name.end()); });
    if (wantsNames || wanted == pictures.end()) {
        for (Picture const& p : pictures)
            std::printf("%ls\n", p.name.c_str());
        return wantsNames ? 0 : 1;
    }
    std::optional<platform::TestDesk> desk;
    if (wantsPicture)
        desk.emplace();

    ScOle const ole;
    utility::StartupShutdownGdiPlus const gdiplus;
    NodeManager manager;
    manager.EnableMnemonics();
    ui::CustomSettingsManager& settings = *manager.GetCustomSettingsManager();
    settings.SetCustomSetting(ui::LOAD_2X_IMAGES, true); // sharp icons
    settings.SetCustomSetting(ui::SET_GRAY_COLOR_FOR_CENTERTICK, true); // ticks that suit the theme
    settings.SetCustomSetting(ui::SET_CENTERTICK_SIZE_TICK_HEIGHT, 6);
    ui::OS_Window::UI_Initialize(nullptr);
    host::SetDarkLook(count > 5 && std::strcmp(arguments[5], "dark") == 0);
    float const scale = count > 4 ? std::strtof(arguments[4], nullptr) : 1;
    manager.SetScaleMatrix({{0, 0}, {scale, scale}});
    boost::intrusive_ptr<Window> const window(
        new Window(zylcore::geom::PointToWholePixels({760 * scale, 560 * scale})));
    gallery::Place<gallery::Gallery>(window->GetContent(), gallery::Gallery::kDesignFrame)
        .OpenPage(wanted->page);
    window->UI_Show(true);
    if (!wantsPicture) {
        window->UI_Activate(); // or it would get no keys before the first click
        return RunMessageLoop();
    }
    if (PointT<float> click = gallery::kPages[wanted->page].pictureClick;
        click != PointT<float>()) {
        manager.GetScaleMatrix().Transform(click);
        Click(*desk, *window, click);
    }
    platform::Screenshot const picture = wanted->button.empty()
        ? GetPicture(*desk, window->GetPlatformWindow())
        : GetPictureWithDialog(*desk, *window, wanted->button);
    if (picture.SavePng(arguments[2]))
        return 0;
    std::fprintf(stderr, "%s cannot be written.\n", arguments[2]);
    return 1;
}
