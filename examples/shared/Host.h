// What the programs here share. Hosts may copy it.
#pragma once

#include "zylui/containers/UI_ScrollView.h"
#include "zylui/controls/ControlMessages.h"
#include "zylui/entry/UI_TextEdit.h"
#include "zylui/platform/platform.h"
#include "zylui/resources/DrawbotImageResourceCache.h"
#include "zylui/resources/OS_ResourceManager.h"
#include "zylui/sliders/UI_ScrollBar.h"
#include "zylui/themes/DefaultTheme.h"
#include "zylui/themes/KeyframeThemeEditor.h"
#include "zylui/themes/KeyframeThemeParser.h"
#include "zylui/ui/CustomSettings.h"
#include "zylui/ui/CustomSettingsManager.h"
#include "zylui/ui/KeyboardEvent.h"
#include "zylui/ui/KeyboardFocus.h"
#include "zylui/ui/OS_DropTarget.h"
#include "zylui/ui/OS_MonitorInfo.h"
#include "zylui/ui/OS_NodeManager.h"
#include "zylui/ui/OS_TopLevelViewContainer.h"
#include "zylui/ui/PrefManager.h"
#include "zylui/ui/UI_RowsView.h"
#include "zylui/utility/StartupShutdownGdiPlus.h"
#include "zylui/utility/WinConversions.h"

#include <boost/make_shared.hpp>

#include <algorithm>
#include <cmath>
#include <cstdio>
#include <cstdlib>
#include <stdexcept>
#include <string>
#include <type_traits>
#include <utility>
#include <vector>

namespace zylui::controls {

class UI_ButtonBar;
class UI_ColorSwatchPair;
class UI_PinSelector;

} // namespace zylui::controls

namespace host {

template <class Control, class... Bases>
constexpr bool IsOneOf = (std::is_base_of_v<Bases, Control> || ...);

// What people work by keys, as they do in other programs. Texts look after that themselves.
template <class Control> constexpr bool TakesKeys()
{
    using namespace zylui::controls;
    constexpr bool hasParts = IsOneOf<Control, zylui::ui::UI_RowsView, UI_ButtonBar,
        UI_ColorSwatchPair, UI_PinSelector>; // such as rows
    constexpr bool isOther = IsOneOf<Control, UI_TextEdit, UI_ScrollView, UI_ScrollBar>;
    return hasParts || (std::is_base_of_v<UI_InteractiveControlView, Control> && !isOther);
}

// Puts a new control into the parent, which keeps it. Tab reaches it where people work it by keys,
// and a click gives them to it. The buttons of a tool bar leave them to the table, say, by
// SetWantsKeyboardFocus(false).
template <class Control, class... Arguments>
Control& Place(
    zylui::ui::UI_Container& parent, zylui::RectT<float> const& frame, Arguments&&... arguments)
{
    boost::intrusive_ptr<Control> const control(new Control(std::forward<Arguments>(arguments)...));
    control->UI_SetLocalRectF(frame);
    control->UI_Show(true);
    if constexpr (TakesKeys<Control>())
        control->SetWantsKeyboardFocus(true);
    parent.ChildPushBack(control);
    return *control;
}

// What a view does when its parent grows, whose first size it is placed for
constexpr int kGrowRight = zylui::ui::UI_SubView::kBindRightEdge;
constexpr int kGrowDown = zylui::ui::UI_SubView::kBindBottomEdge;
constexpr int kMoveRight = zylui::ui::UI_SubView::kBindLeftEdge | kGrowRight;
constexpr int kMoveDown = zylui::ui::UI_SubView::kBindTopEdge | kGrowDown;
inline void Follow(zylui::ui::UI_SubView& view, int edges)
{
    view.UI_SetLayoutBinding(zylui::Flags<unsigned char>(static_cast<unsigned char>(edges)));
    if (auto* const parent = dynamic_cast<zylui::ui::UI_SubView*>(view.UI_GetParentNode()))
        parent->UI_SetLayoutsChildren(true);
}

// The files that the build has put into the program, by zylui_embed()
inline zylui::utility::OS_ResourceManager const& GetFiles()
{
    static zylui::utility::OS_ResourceManager const files(GetModuleHandleW(nullptr));
    return files;
}

inline std::string GetEmbeddedFile(std::wstring const& name, std::wstring const& type)
{
    std::vector<char> bytes;
    GetFiles().GetBinary(name, type, &bytes);
    return {bytes.begin(), bytes.end()};
}

// One of the pictures of these files, or else of the library: Play.png for "Play". Where there are
// Play_AT_2X.png, for screens of twice the scale, and Play_D.png, for dark themes, these show
// there. So a tree paints an icon in a row:
//     drawbot->GetSurface()->DrawImage(
//         host::FindPicture("Play", *UI_GetCurrentTheme()), {x, y}, /*opacity=*/1);
inline zylui::drawbot::ImageInterface const& FindPicture(
    std::string const& name, zylui::ui::Theme const& theme)
{
    using namespace zylui;
    constexpr auto kType = drawbot::kImageFilePNG;
    auto const& manager = *ui::UI_NodeManager::Get();
    auto const& pictures = *manager.GetDrawbotImageResourceCache();
    utility::ResourceManager const* files = &GetFiles();
    if (!pictures.HasResourceImage(files, name, kType))
        files = manager.GetResourceManager();
    if (!pictures.HasResourceImage(files, name, kType))
        throw std::runtime_error("There is no picture " + name + ".png.");
    std::string const dark = name + "_D";
    bool const isDark = theme.GetIconType() == ui::kIconsForDarkTheme
        && pictures.HasResourceImage(files, dark, kType);
    return *pictures.GetImage(files, /*supplier=*/nullptr, isDark ? dark : name, kType);
}

// The same for controls that ask their owner for one
//     button.SetImageSupplyFunction(host::GetPicture("Play"));
inline zylui::ui::ConstMessageCallback GetPicture(std::string const& name)
{
    FindPicture(name, zylui::ui::Theme::Get()); // says at once that there is none
    return zylui::Callback([=](zylui::controls::UI_PictureSupplyMessage* message) {
        message->SetImage(&FindPicture(name, *message->GetControl()->UI_GetCurrentTheme()));
    });
}

// Makes the default theme dark or light, and shows it in all windows. Programs have its two files
// embedded, DarkLook.xml and LightLook.xml.
inline void SetDarkLook(bool dark)
{
    using namespace zylui::ui;
    boost::intrusive_ptr<KeyframeThemeEditor> const look(new KeyframeThemeEditor);
    zylcore::xml::GetParser(boost::make_shared<KeyframeThemeParser>(*look))
        ->Parse(GetEmbeddedFile(dark ? L"DarkLook" : L"LightLook", L"xml"));
    // The theme itself stays, since a copy at another brightness has its own colours: panels that
    // are always light, such as a welcome screen, take one.
    for (UI_Color id = 0; id < kThemeColorCount; ++id)
        Theme::Get().SetColor(id, look->GetColor(id));
    Theme::Get().NotifyThemeChanged();
    OS_Window::UI_EnumerateAllWindows([](OS_Window* window) {
        window->UI_ThemeUpdated(
            zylui::Flags<zylui::ULong32>(kThemeLookChanged | kThemeUpdateChildren));
        return true;
    });
}

// In which each program keeps its own, as a file or a folder
inline std::wstring GetSettingsFolder()
{
    wchar_t* path = nullptr;
    SHGetKnownFolderPath(FOLDERID_RoamingAppData, 0, nullptr, &path);
    std::wstring const folder = path ? path : L"";
    CoTaskMemFree(path);
    return folder;
}

// How many pixels a unit takes where texts are as large as in other programs: in steps of a
// quarter, at which lines and pictures are sharp.
inline float GetScreenScale()
{
    constexpr float kOrdinary = 96; // pixels in an inch
    HDC const screen = CreateCompatibleDC(nullptr);
    float const scale = float(GetDeviceCaps(screen, LOGPIXELSX)) / kOrdinary;
    DeleteDC(screen);
    return std::max(std::round(scale * 4) / 4, 1.0f);
}

inline void SetScale(float scale)
{
    zylui::ui::UI_NodeManager::Get()->SetScaleMatrix({{0, 0}, {scale, scale}});
}

// The beginning and the end of every program. Without a display it says so and ends there. Who
// wants windows in memory, as for a test or a picture, makes a platform::TestDesk before.
class Program {
public:
    Program()
    {
        using namespace zylui::ui;
        mManager.EnableMnemonics();
        mManager.GetCustomSettingsManager()->SetCustomSetting(LOAD_2X_IMAGES, true); // sharp icons
        OS_Window::UI_Initialize(nullptr);
        SetScale(GetScreenScale());
    }

    ~Program() { zylui::ui::PrefManager::Finalize(); } // writes where people left the dialogs

    zylui::ui::UI_NodeManager& GetManager() { return mManager; }

private:
    struct ScDisplay {
        ScDisplay()
        {
            if (platform::HasDisplay())
                return;
            std::fputs("There is no display for the program's windows.\n", stderr);
            std::exit(EXIT_FAILURE);
        }
    };
    struct ScOle { // for copies and drags
        ScOle() { OleInitialize(nullptr); }
        ~ScOle() { OleUninitialize(); }
    };
    class NodeManager : public zylui::ui::OS_NodeManager { };

    ScDisplay mDisplay;
    ScOle mOle;
    zylui::utility::StartupShutdownGdiPlus mGdiplus;
    NodeManager mManager;
};

// The owner of a field hears what people type when they leave it. A command that needs it now, such
// as Save, or that shows something else there, such as New, calls this first. They type on
// afterwards.
inline void EndEditing()
{
    zylui::utility::KeyFocusLock const goesOn;
    if (auto* const focused = zylui::ui::UI_Node::UI_GetKeyboardFocusLeafNode())
        focused->UI_LoseKeyboardFocus();
}

// A window of the program, which ends with the last of them. Hold it as long as it may be open.
// Sizes are those of the whole window, in units. What is put into its content fills it. When its
// controls call a subclass, the destructor of that begins with DeleteChildren(). Shortcuts come to
// its UI_DoKeyboardEvent(), and so do letters that people type: ask UI_TextEditControlHasFocus().
// Each command begins with EndEditing(). Shortcuts that are to work in palettes, too, need a
// filter, as UI_Dialog.h shows.
class Window : public zylui::ui::OS_Window {
public:
    Window(wchar_t const* title, zylui::PointT<float> size, zylui::PointT<float> leastSize = {})
        : mLeastSize(leastSize)
        , mContent(new Content)
    {
        constexpr zylui::PointT<zylui::Long32> kPlace(160, 90);
        constexpr float kStep = 32; // leaves the title of the last window in sight
        static int opened = 0;

        float const steps = kStep * float(opened++ % 8);
        UI_CreateWindow(title, nullptr,
            zylui::utility::MoveInto(
                {kPlace + ToPixels({steps, steps}), ToPixels(size)}, GetScreen()),
            WS_OVERLAPPEDWINDOW, 0);
        ChildPushBack(mContent);
        mContent->UI_SetLocalRectF(UI_GetLocalRectF(false));
        mContent->UI_Show(true);
        mDropTarget.RegisterWithWindow(this);
    }

    zylui::ui::UI_Container& GetContent() { return *mContent; }

    // Opens where people left it last time, which PrefManager::Initialize() lets it know. Call it
    // before UI_Show().
    void RememberPlace(zylui::UTF16String const& name)
    {
        mPlaceName = name;
        auto frame = UI_GetGlobalStructureRect();
        auto const* const places = zylui::ui::PrefManager::GetPrefManager();
        if (!places || !places->GetWindowPositionAndSize(name, frame))
            return;
        zylui::RectT<zylui::Long32> maximised;
        mOpensMaximised = places->GetWindowSize(name + kMaximised, maximised) && maximised.Width();
        // A monitor may have gone, and with it an end of the title.
        zylui::utility::OS_MonitorInfo const monitors(/*useFullMonitorArea=*/false);
        auto const title = zylcore::geom::InsetRect<zylui::Long32>(frame, 10);
        for (auto const x : {title.Left(), title.Right()}) {
            if (monitors.GetMonitorRectFromPoint({x, title.Top()}, /*onlyContaining=*/true)
                    .IsEmpty())
                frame = zylui::utility::MoveInto(frame, monitors.GetMonitorRectFromRect(frame));
        }
        UI_SetGlobalStructureRect(frame);
    }

    void UI_Show(bool show) override
    {
        OS_Window::UI_Show(show);
        if (show && std::exchange(mOpensMaximised, false))
            ShowWindow(GetPlatformWindow(), SW_SHOWMAXIMIZED);
    }

    // People begin at the first control that takes keys, unless the program gives them to another.
    bool UI_GainKeyboardFocus(zylui::ui::FocusChangeReason reason) override
    {
        bool const isFirst = !std::exchange(mHadFocus, true) && reason == zylui::ui::kFocusRestored;
        return (isFirst && zylui::ui::UI_AdvanceFocus(/*forward=*/true, -1, mContent.get()))
            || OS_Window::UI_GainKeyboardFocus(reason);
    }

protected:
    // People close the window. It stays open where a subclass says no, such as after "Save the
    // changes first?" and Cancel.
    virtual bool MayClose() { return true; }

    void UI_HandleOSEvent(zylui::ui::OS_Event* event) override
    {
        if (event->GetMsg() == WM_CLOSE && !MayClose())
            return;
        OS_Window::UI_HandleOSEvent(event);
        if (event->GetMsg() == WM_GETMINMAXINFO) {
            auto const least = ToPixels(mLeastSize);
            reinterpret_cast<MINMAXINFO*>(event->GetLParam())->ptMinTrackSize = {least.x, least.y};
        }
    }

    void UI_SizeChanged(zylui::RectT<float> const& bounds) override
    {
        OS_Window::UI_SizeChanged(bounds);
        mContent->UI_SetLocalRectF(bounds);
    }

    void UI_NodeChanged(NodeChange change) override
    {
        OS_Window::UI_NodeChanged(change);
        if (change != kNodeChangeTransform || IsZoomed(GetPlatformWindow()))
            return;
        auto frame = UI_GetGlobalStructureRect(); // which may be too small at this scale
        auto const least = ToPixels(mLeastSize);
        if (frame.Width() >= least.x && frame.Height() >= least.y)
            return;
        frame.SetWidth(std::max(frame.Width(), least.x));
        frame.SetHeight(std::max(frame.Height(), least.y));
        zylui::utility::OS_MonitorInfo const monitors(/*useFullMonitorArea=*/false);
        UI_SetGlobalStructureRect(
            zylui::utility::MoveInto(frame, monitors.GetMonitorRectFromRect(frame)));
    }

    void UI_DuringClose() override
    {
        OS_Window::UI_DuringClose();
        KeepPlace();
        mDropTarget.RevokeFromWindow();
        QuitWithoutWindows();
    }

    void UI_PostClose() override
    {
        OS_Window::UI_PostClose();
        QuitWithoutWindows(); // also when a subclass failed above, such as to save
    }

private:
    class Content : public zylui::ui::OS_TopLevelViewContainer {
    public:
        Content()
            : OS_TopLevelViewContainer(/*doubleBuffered=*/false)
        {
        }

        void UI_SizeChanged(zylui::RectT<float> const& bounds) override
        {
            OS_TopLevelViewContainer::UI_SizeChanged(bounds);
            LayOut();
        }

        void UI_NodeChanged(NodeChange change) override
        {
            OS_TopLevelViewContainer::UI_NodeChanged(change);
            if (change == kNodeChangeTransform || change == kNodeChangeVisibility)
                LayOut(); // at another scale, and when the window comes up
        }

        void LayOut()
        {
            zylui::RectT<float> inUnits = UI_GetLocalRectF(/*inParent=*/false);
            UI_GetInverseScaleMatrix().Transform(inUnits);
            for (std::size_t i = 0; i < ChildSize(); ++i)
                ChildGet(i)->UI_SetLocalRectF(inUnits);
        }

        void UI_Draw(zylui::drawbot::Drawbot* drawbot) const override
        {
            UI_DispatchDrawFromRoot(zylui::ui::GetColor(zylui::ui::kColorWindow), drawbot,
                /*throughIntermediateSurface=*/true);
        }
    };

    void KeepPlace() const
    {
        WINDOWPLACEMENT placement = {}; // from before it was maximised, minimised or a film
        placement.length = sizeof placement;
        auto* const places = zylui::ui::PrefManager::GetPrefManager();
        if (!places || mPlaceName.empty() || !GetWindowPlacement(GetPlatformWindow(), &placement))
            return;
        places->SetWindowPositionAndSize(
            mPlaceName, zylui::utility::WINtoZYL(placement.rcNormalPosition));
        bool const isMaximised = IsZoomed(GetPlatformWindow());
        places->SetWindowSize(mPlaceName + kMaximised, {0, 0, isMaximised, isMaximised});
    }

    void QuitWithoutWindows() const // but for this one
    {
        bool isLast = true;
        UI_EnumerateAllWindows([&](OS_Window* other) {
            isLast &= other == this || !dynamic_cast<Window*>(other) || !other->UI_IsShown();
            return true;
        });
        if (isLast)
            PostQuitMessage(0);
    }

    static zylui::RectT<zylui::Long32> GetScreen()
    {
        zylui::RectT<zylui::Long32> screen;
        zylui::utility::OS_MonitorInfo(/*useFullMonitorArea=*/false).GetMonitorRect(0, screen);
        return screen;
    }

    static zylui::PointT<zylui::Long32> ToPixels(zylui::PointT<float> size) // if there is room
    {
        zylui::ui::UI_NodeManager::GetConst()->GetScaleMatrix().Transform(size);
        auto const inPixels = zylcore::geom::PointToWholePixels(size);
        auto const screen = GetScreen();
        return {std::min(inPixels.x, screen.Width()), std::min(inPixels.y, screen.Height())};
    }

    static constexpr wchar_t kMaximised[] = L", maximised"; // a size of 1, or else of 0

    zylui::PointT<float> const mLeastSize;
    bool mOpensMaximised = false;
    bool mHadFocus = false;
    zylui::UTF16String mPlaceName; // empty where nobody remembers it
    boost::intrusive_ptr<Content> mContent;
    zylui::datatransfer::OS_DropTarget mDropTarget;
};

inline int RunMessageLoop()
{
    MSG message;
    while (GetMessageW(&message, nullptr, 0, 0)) {
        TranslateMessage(&message);
        DispatchMessageW(&message);
    }
    return static_cast<int>(message.wParam);
}

} // namespace host
