// Shows every control of the library. This file is a whole host: start-up, a window with controls,
// the message loop and the end.

#include "Pages.h"
#include "zylui/controls/UI_TextButton.h"
#include "zylui/platform/testing/testdesk.h"
#include "zylui/utility/WinConversions.h"

#include <algorithm>
#include <cstdio>
#include <cstdlib>
#include <cstring>
#include <iterator>
#include <optional>

namespace {

using namespace zylui;

// One over the other, by the colours that are multiplied by alpha already
std::uint32_t Blend(std::uint32_t above, std::uint32_t below)
{
    // The part of the lower colour that shows through. With 0x80000000 above 0xFFFFFFFF it is 127,
    // and the result is 0xFF7F7F7F.
    std::uint32_t const rest = 255 - (above >> 24);
    std::uint32_t blended = above;
    // No channel can run over into the next: a multiplied colour is at most its alpha, and what is
    // added is at most 255 less that alpha.
    for (int const shift : {0, 8, 16, 24})
        blended += ((below >> shift & 0xFF) * rest / 255) << shift;
    return blended;
}

// The window with the menus and dialogs that are open over it
platform::Screenshot GetPicture(platform::TestDesk& desk, HWND window)
{
    // The window must be a top-level one, since the walk below ends only when it meets it.
    platform::Screenshot picture = desk.GetScreenshot(window);
    RECT frame = {};
    GetWindowRect(window, &frame);
    std::vector<HWND> above;
    // The walk goes from the topmost window down. Inserting at the front turns the order round, so
    // that painting starts with the lowest and ends with the topmost.
    for (HWND other = GetTopWindow(nullptr); other != window; other = GetWindow(other, GW_HWNDNEXT))
        above.insert(above.begin(), other);
    for (HWND const other : above) {
        if (!IsWindowVisible(other))
            continue;
        RECT place = {};
        GetWindowRect(other, &place);
        platform::Screenshot const shown = desk.GetScreenshot(other);
        // Only the overlap of both frames is painted; what a menu or dialog has outside the window
        // is cut off.
        for (int y = std::max(place.top, frame.top); y < std::min(place.bottom, frame.bottom); ++y)
            for (int x = std::max(place.left, frame.left); x < std::min(place.right, frame.right);
                 ++x) {
                // Screen coordinates become places in each picture by taking off the corner of its
                // own window.
                auto& pixel =
                    picture.pixels[std::size_t((y - frame.top) * picture.width + x - frame.left)];
                pixel = Blend(shown.At(x - place.left, y - place.top), pixel);
            }
    }
    return picture;
}

// A page as it opens, or with one of its dialogs: "Dialogs, Name"
struct Picture {
    // The name people give on the command line and see in the list. An empty button means the page
    // alone.
    std::wstring name;
    std::size_t page;
    std::wstring button;
};

std::vector<Picture> GetPictures()
{
    std::vector<Picture> pictures;
    for (std::size_t i = 0; i < std::size(gallery::kPages); ++i) {
        // Entries without a fill function have no page to show. The index still counts them, as it
        // is used on kPages itself.
        if (!gallery::kPages[i].fill)
            continue;
        std::wstring const name = gallery::kPages[i].name;
        pictures.push_back({name, i, L""});
        for (std::wstring const button : gallery::kPages[i].dialogs)
            pictures.push_back({name + L", " + button, i, button});
    }
    return pictures;
}

// Goes depth first through all that lies inside the parent and returns the first button with
// exactly this text, or null if there is none.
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

constexpr char kUsage[] = R"(gallery                                     opens the window
gallery --picture FILE [PAGE SCALE [dark]]  paints a page into a PNG, without a display
gallery --pages                             lists the names of the pages
)";

constexpr int kHeldMilliseconds = 400; // some open their menu only then

// The point is in the node's own coordinates. The button is held while the desk's clock moves on,
// and released only then.
void Click(platform::TestDesk& desk, ui::UI_Node const& node, PointT<float> const& point)
{
    desk.MoveTo(
        utility::ZYLtoWIN(zylcore::geom::PointToWholePixels(node.UI_LocalToGlobalF(point))));
    desk.Hold(VK_LBUTTON);
    desk.Advance(kHeldMilliseconds);
    desk.Release(VK_LBUTTON);
}

// The click may return only when the dialog is closed, but timers tick also while it is open.
platform::Screenshot GetPictureWithDialog(
    platform::TestDesk& desk, host::Window& window, std::wstring const& buttonText)
{
    // This makes 0.8 seconds. Click uses up 0.4 before the release, so the timer is due when the
    // dialog is already open.
    constexpr float kSeconds = 2 * kHeldMilliseconds / 1000.f; // the release opens the dialog

    // Some dialogs open in the middle of the screen.
    RectT<Long32> frame = window.UI_GetGlobalStructureRect();
    // Moves the centre of the window there, so that a dialog in the middle lies over it;
    // GetPicture would cut off what lies beside it.
    frame.Offset(PointT<Long32>(960, 540) - frame.GetCenter());
    window.UI_SetGlobalStructureRect(frame);

    platform::Screenshot picture;
    // The first tick takes the picture, and later ones leave it alone. Each tick posts a quit,
    // because a dialog with its own loop may use up one and the loop below needs another.
    window.UI_InstallTimerNotifyFunction(Callback([&](Long32) {
        if (picture.pixels.empty())
            picture = GetPicture(desk, window.GetPlatformWindow());
        PostQuitMessage(0); // ends dialogs, too
        return true;
    }));
    window.UI_InstallTimer(kSeconds, ui::UI_NodeManager::Get()->GetUniqueTimerID());
    // The result is not tested, so the text must be that of a button on the open page. It comes
    // from the list of dialogs in kPages.
    Click(desk, *FindButton(window.GetContent(), buttonText), {10, 10});
    host::RunMessageLoop();
    return picture;
}

} // namespace

int main(int count, char** arguments)
{
    std::string const option = count > 1 ? arguments[1] : "";
    // Without a file name this is false, and the usage is printed with exit code 1.
    bool const wantsPicture = option == "--picture" && count > 2;
    bool const wantsNames = option == "--pages";
    if (!option.empty() && !wantsPicture && !wantsNames) {
        std::fputs(kUsage, stdout);
        return option == "--help" ? 0 : 1;
    }
    auto const pictures = GetPictures();
    std::string const name = count > 3 ? arguments[3] : "Buttons";
    // The name is widened letter by letter, which is enough for plain ASCII names.
    auto const wanted = std::find_if(pictures.begin(), pictures.end(),
        [&](Picture const& p) { return p.name == std::wstring(name.begin(), name.end()); });
    // An unknown name prints the same list as --pages but returns 1. Either way no window has been
    // made yet.
    if (wantsNames || wanted == pictures.end()) {
        for (Picture const& p : pictures)
            std::printf("%ls\n", p.name.c_str());
        return wantsNames ? 0 : 1;
    }
    // Declared before program and window, so it is there when they start and is destroyed after
    // them.
    std::optional<platform::TestDesk> desk;
    if (wantsPicture)
        desk.emplace();

    host::Program program;
    ui::UI_NodeManager& manager = program.GetManager();
    ui::CustomSettingsManager& settings = *manager.GetCustomSettingsManager();
    settings.SetCustomSetting(ui::SET_GRAY_COLOR_FOR_CENTERTICK, true); // ticks that suit the theme
    settings.SetCustomSetting(ui::SET_CENTERTICK_SIZE_TICK_HEIGHT, 6);
    // Look and scale are set before the window is made and the page is filled.
    host::SetDarkLook(count > 5 && std::strcmp(arguments[5], "dark") == 0);
    if (count > 4)
        host::SetScale(std::strtof(arguments[4], nullptr));
    boost::intrusive_ptr<host::Window> const window(new host::Window(L"zylui gallery", {760, 560}));
    window->UI_SetNodeID("Gallery"); // by which recorded scripts find it
    gallery::Place<gallery::Gallery>(window->GetContent(), gallery::Gallery::kDesignFrame)
        .OpenPage(wanted->page);
    window->UI_Show(true);
    if (!wantsPicture) {
        window->UI_Activate(); // or it would get no keys before the first click
        return host::RunMessageLoop();
    }
    // A point of 0, 0 means that the page needs no click. Others are given without scale, so they
    // are scaled before use.
    if (PointT<float> click = gallery::kPages[wanted->page].pictureClick;
        click != PointT<float>()) {
        manager.GetScaleMatrix().Transform(click);
        Click(*desk, *window, click);
    }
    // The timer and the message loop are needed only for a dialog; a page alone is taken directly.
    platform::Screenshot const picture = wanted->button.empty()
        ? GetPicture(*desk, window->GetPlatformWindow())
        : GetPictureWithDialog(*desk, *window, wanted->button);
    if (picture.SavePng(arguments[2]))
        return 0;
    std::fprintf(stderr, "%s cannot be written.\n", arguments[2]);
    return 1;
}
