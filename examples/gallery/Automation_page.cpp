/*
 * Records what people do, plays it back, and shows both the steps and the control under the
 * pointer. Record, Stop and Play share one script for the whole program: Stop reads the recorded
 * file into its steps, and Play wraps each of these in a MarkedStep that notes its index when its
 * turn comes. Display does not get told of changes; a timer of the page lets it compare the script
 * and the pointer with what it showed last. The Describe functions turn steps and nodes into words
 * for it.
 */
#include "Gallery.h"
#include "zylcore/files/NativeFile.h"
#include "zylcore/files/Paths.h"
#include "zylcore/text/Convert.h"
#include "zylui/automation/ActionPlayer.h"
#include "zylui/automation/ActionRecorder.h"
#include "zylui/automation/ActionSerializer.h"
#include "zylui/automation/MenuAction.h"
#include "zylui/automation/MouseAction.h"
#include "zylui/automation/NodeAdapterManager.h"
#include "zylui/controls/UI_Checkbox.h"
#include "zylui/controls/UI_StaticText.h"
#include "zylui/controls/UI_TextButton.h"
#include "zylui/entry/UI_TextEdit.h"
#include "zylui/lists/UI_ListBox.h"
#include "zylui/sliders/UI_Slider.h"
#include "zylui/ui/KeyState.h"
#include "zylui/ui/NativeMenus.h"
#include "zylui/utility/WinConversions.h"

#include <filesystem>
#include <sstream>

namespace gallery {

using namespace zylui;
using namespace zylui::automateui;
using namespace zylui::controls;
using zylcore::proplist::PropList;
using zylcore::utility::UTF8to16;

namespace {

// The largest index there is, so a test against the size of a list rules it out as well.
constexpr std::size_t kNoStep = std::size_t(-1);

// Of this program alone, since several may run
UTF16String GetPath()
{
    std::error_code error; // without a folder for such files, it goes to the one of the start
    auto const folder = std::filesystem::temp_directory_path(error);
    return zylcore::filesupport::FromNative(folder / "zylui-gallery-")
        + std::to_wstring(GetCurrentProcessId()) + L".xml";
}

// The last recording. It outlives the page, since people record and play on all pages.
struct Script {
    // Fixed when the program starts, so that recording, reading and removing mean the same file.
    UTF16String const path = GetPath();
    ActionSerializer::Actions steps;
    // Keeps its last value when playing ends, so readers have to ask the player first whether it
    // is still playing.
    std::size_t playedStep = kNoStep;
} script;

// A step that says when it plays
class MarkedStep : public Action {
public:
    // The index must lie within script.steps. The step is held by its own pointer, so a new
    // recording cannot take it away from steps that are still to be played.
    explicit MarkedStep(std::size_t index)
        : mIndex(index)
        , mStep(script.steps[index])
    {
        // The wrapper is an action of its own with its own timestamp. Without the copy, the timing
        // of the recorded step would not show on it.
        SetTimestamp(mStep->GetTimestamp());
    }

    bool Play() override
    {
        // Noted before the step plays, so that whatever looks at the script meanwhile finds the
        // current step.
        script.playedStep = mIndex;
        return mStep->Play();
    }
    bool Serialize(PropList& event) const override { return mStep->Serialize(event); }
    bool Deserialize(PropList const& event) override { return mStep->Deserialize(event); }

private:
    std::size_t mIndex;
    boost::intrusive_ptr<Action> mStep;
};

void Record()
{
    ActionRecorder::GetInstance().StartRecording(script.path);
}

void Stop()
{
    if (ActionRecorder::IsRecording()) {
        // Has to come before the file is read. The recording is kept, not discarded, as the next
        // line needs it.
        ActionRecorder::GetInstance().EndRecording(/*discard=*/false);
        ActionSerializer().Deserialize(script.path, script.steps);
        zylcore::filesupport::RemoveFile(script.path); // a host would keep it
    }
    if (ActionPlayer::IsPlaying())
        ActionPlayer::GetInstance().EndPlaying();
}

// A host that marks no steps loads the file with the player itself.
void Play()
{
    // Ends a running recording first, whose steps then become the ones to play, and also ends an
    // earlier playback before new steps are added.
    Stop();
    ActionPlayer::Actions steps;
    for (std::size_t i = 0; i < script.steps.size(); ++i)
        steps.push_back(new MarkedStep(i));
    ActionPlayer& player = ActionPlayer::GetInstance();
    player.AppendActions(steps);
    player.StartPlaying();
}

// In words

std::wstring Describe(MouseAction const& step)
{
    // Indexed by the type of the action, so the order has to follow the values of that
    // enumeration. The same holds for the names in the keyboard version.
    constexpr wchar_t const* kNames[] = {
        L"Nothing", L"Press", L"Release", L"Move", L"Turn the wheel", L"Click"};
    std::wstring text = kNames[step.GetActionType()];
    // Two clicks with the right button read "Click 2 times right"; a single left one reads just
    // "Click".
    if (step.GetNumClicks() > 1)
        text += L" " + std::to_wstring(step.GetNumClicks()) + L" times";
    return step.GetButton() == MouseAction::kRightButton ? text + L" right" : text;
}

// Shortcuts have no name for keys that are held for another one, nor for some on the keypad.
std::wstring GetKeyName(short osCode)
{
    constexpr std::pair<int, wchar_t const*> kOthers[] = {
        {VK_SHIFT, L"Shift"}, {VK_CONTROL, L"Ctrl"}, {VK_MENU, L"Alt"}, {VK_APPS, L"Menu"}};
    for (auto const& [key, name] : kOthers) {
        // The sign of the code makes no difference to the name: with VK_SHIFT at 16, both 16 and
        // -16 give "Shift".
        if (std::abs(osCode) == key)
            return name;
    }
    ui::KeyboardCode const code = utility::OSCodeToKeyboardCode(osCode);
    auto const name = ui::KeyboardEvent::GetShortcutString(code, Flags<unsigned char>());
    // An empty name leads to a second try without the keypad bit, which names the key as if it
    // stood on the main block.
    return name.empty() ? ui::KeyboardEvent::GetShortcutString(
               code.GetValue(/*withKeypadBit=*/false), Flags<unsigned char>())
                        : name;
}

std::wstring Describe(KeyboardAction const& step)
{
    constexpr wchar_t const* kNames[] = {L"No key ", L"Hold ", L"Let go of ", L"Type ", L"Press "};
    // A typed character speaks for itself, so this case uses the character and the others look up
    // the name of the key.
    if (step.GetActionType() == KeyboardAction::kTypeChar)
        return kNames[KeyboardAction::kTypeChar] + std::wstring(1, step.GetKeyboardChar());
    return kNames[step.GetActionType()] + GetKeyName(step.GetKeyboardCode());
}

std::wstring Describe(MenuAction const& step)
{
    auto const& items = step.GetMenuIdentifier().GetMenuItemIdList();
    // A menu step without items means that the menu was closed with nothing chosen. Items "File"
    // and "Open" read "Choose File Open".
    std::wstring text = items.empty() ? L"Close" : L"Choose";
    // The cast is not checked, so every item in the list must be identified by a string.
    for (auto const& item : items)
        text += L" " + static_cast<MenuItemStringId const&>(*item).GetValue();
    return text;
}

std::wstring Describe(Action const& step)
{
    std::wstring text;
    // The kind is known only at run time, and the overloads are chosen at compile time, hence the
    // casts. A step of another kind keeps an empty text, to which the node may still be added.
    if (auto const* const mouse = dynamic_cast<MouseAction const*>(&step))
        text = Describe(*mouse);
    else if (auto const* const keyboard = dynamic_cast<KeyboardAction const*>(&step))
        text = Describe(*keyboard);
    else if (auto const* const menu = dynamic_cast<MenuAction const*>(&step))
        text = Describe(*menu);
    auto const& way = step.GetNodeIdentifier();
    // The identifiers lead down to the node, so the last one is the node itself.
    return way.IsEmpty() ? text : text + L" on " + UTF8to16(way.GetIdentifiers().back().GetID());
}

// The properties as FuzzyPropertyManager("/") finds them
void WriteProperties(std::wostream& text, PropList const& properties, std::wstring const& way = {})
{
    for (auto const& [key, value] : properties.GetValues()) {
        if (key[0] == '.')
            continue; // says how the list is archived
        std::wstring const name = way + UTF8to16(key);
        // Lists are entered with their name in front: "size" within "font" becomes "font/size =
        // 12". Values of a type without a branch are left out. The key gets a second name because
        // it is a structured binding, which a lambda cannot capture directly before C++20.
        std::visit(
            [&, &property = key](auto const& held) {
                using Held = std::decay_t<decltype(held)>;
                if constexpr (std::is_same_v<Held, std::vector<PropList>>)
                    WriteProperties(text, *properties.GetSubList(property), name + L"/");
                else if constexpr (std::is_same_v<Held, UTF8String>)
                    text << name << L" = " << UTF8to16(held) << L'\n';
                else if constexpr (std::is_same_v<Held, UTF16String> || std::is_arithmetic_v<Held>)
                    text << name << L" = " << held << L'\n';
            },
            value);
    }
}

std::wstring Describe(ui::UI_Node& node)
{
    std::wostringstream text;
    // Writes switches as "true" and "false" and not as 1 and 0. The setting stays with the stream,
    // so it reaches WriteProperties too.
    text << std::boolalpha;
    ParentToChildIdContainer const way(&node, nullptr);
    for (auto const& step : way.GetIdentifiers()) {
        text << UTF8to16(step.GetID());
        // The index is written when it is above 0, which tells apart siblings with the same ID.
        if (step.GetIdIndex() > 0)
            text << L", " << step.GetIdIndex();
        text << L'\n';
    }
    text << L'\n';
    // Several adapters can fit one node, and each adds its properties to the text in turn.
    auto const adapters = NodeAdapterManager().GetAdaptersForNodeType(&node);
    for (auto const& adapter : *adapters) {
        PropList properties;
        adapter.second->GetProperties(&node, properties, /*omitEnumItems=*/false);
        WriteProperties(text, properties);
    }
    return text.str();
}

ui::UI_Node* FindNodeUnderPointer()
{
    POINT position;
    GetCursorPos(&position);
    PointT<Long32> place = utility::WINtoZYL(position);
    ui::OS_Window* const window = ui::OS_Window::GetWindowFromMouse(place);
    if (!window)
        return nullptr;
    // The pointer is given in screen coordinates, while the search for the child needs those of
    // the window.
    PointT<float> point = window->UI_GlobalToLocalF(PointT<float>(place));
    auto const [isHit, child] =
        window->GetChildHit(/*recursive=*/true, /*skipNativeChildren=*/false, &point);
    // The child may be used only after a hit. The result is a plain pointer that keeps nothing
    // alive, so it is good for immediate use and not for storing.
    return isHit ? child->get() : nullptr;
}

// The page

// Offers some volumes on a click of the right button.
class VolumeSlider : public UI_Slider {
public:
    VolumeSlider()
        : UI_Slider(kSliderPointsDown, /*hasBorder=*/true)
    {
        // The range comes before the value, so that 50 is set within 0 to 100.
        SetExtent({0, 100});
        SetValue(50);
        SetWantsKeyboardFocus(true);
        UI_SetToolTip(L"Volume");
    }

    bool UI_DoMouseEvent(ui::UI_Node* target, ui::MouseEvent const& event) override
    {
        if (!event.IsContextMenuClick())
            return UI_Slider::UI_DoMouseEvent(target, event);
        auto const menu = utility::CreateOSMenu();
        menu->AppendItem(L"Quiet", 20, nullptr);
        menu->AppendItem(L"Normal", 50, nullptr);
        menu->AppendItem(L"Loud", 90, nullptr);
        // The number of each item is the volume itself. 0 stands for no choice and leaves the
        // slider as it is, so an item for silence could not use its own volume as number.
        if (ULong32 const volume = ui::UI_DoContextMenu(*menu, *this, event.GetPosition()))
            SetValue(volume);
        // The click counts as handled even if nothing was chosen, and the slider does not see it.
        return true;
    }
};

void AddButton(Rows& rows, char const* id, void (*press)())
{
    // The label and the node ID come from the same word, so the ID in a recorded step matches what
    // people read on the button.
    auto& button = AddButton(rows, UTF8to16(id).c_str(), [press](auto&) { press(); }, {72, 22});
    button.UI_SetNodeID(id);
}

// Looks ten times a second what there is to show.
class Display {
public:
    explicit Display(ui::UI_SubView& page, UI_StaticText& state)
        : mState(state)
        , mSteps(Place<UI_ListBox>(page, {24, 164, 240, 340}, /*horizontal=*/false,
              /*showCheckbox=*/false, /*trackHighlight=*/false, /*wrap=*/false))
        , mNode(Place<UI_TextEdit>(page, {276, 164, 300, 340},
              Flags<ULong32>(kEditTextFlag_Multiline | kEditTextFlag_ReadOnly
                  | kEditTextFlag_VerticalScrollBar)))
    {
        mSteps.Init();
        mSteps.UI_SetLayoutBinding(Flags<unsigned char>(mSteps.kBindBottomEdge));
        mNode.UI_SetLayoutBinding(
            Flags<unsigned char>(mNode.kBindRightEdge | mNode.kBindBottomEdge));
        mNode.UI_SetNodeID("Node");
        mNode.SetValue(L"Let the pointer rest on a control to see the IDs that lead to it, and its "
                       L"properties. The slider above has a context menu.");
    }

    void Update()
    {
        ShowSteps();
        ShowNode();
    }

private:
    void ShowSteps()
    {
        mState.SetValue(ActionRecorder::IsRecording() ? L"Recording"
                : ActionPlayer::IsPlaying()           ? L"Playing"
                                                      : L"");
        // Filling the list box anew on every tick would lose its selection, so it happens only
        // when the recording has changed. This has to precede the marking below, which counts on
        // the new items.
        if (mShownSteps != script.steps) {
            mShownSteps = script.steps;
            mSteps.ClearItems();
            for (auto const& step : mShownSteps)
                mSteps.AppendItem(Describe(*step));
        }
        std::size_t const played = ActionPlayer::IsPlaying() ? script.playedStep : kNoStep;
        // Selects just when the step changes, which leaves people's own selection alone in
        // between. The test of the size also covers kNoStep.
        if (played != mMarkedStep && played < mShownSteps.size())
            mSteps.SelectItem(played, /*replace=*/true, /*select=*/true);
        // Stored even when nothing was selected. After a pause it is kNoStep, so playing again
        // marks the first step even if it was the last one marked.
        mMarkedStep = played;
    }

    void ShowNode()
    {
        constexpr int kRest = 5;

        ui::UI_Node* const node = FindNodeUnderPointer();
        // The first sight of a node counts as 0, so it is described on the fifth tick after that,
        // about half a second later.
        mRest = node == mPointedNode ? mRest + 1 : 0;
        mPointedNode = node;
        // Tests for equality, so that a resting pointer describes its node once and not on each
        // further tick.
        if (mRest == kRest && node && !node->UI_IsChildOf(mNode)) // people copy from there
            mNode.SetValue(Describe(*node));
    }

    UI_StaticText& mState;
    UI_ListBox& mSteps;
    UI_TextEdit& mNode;
    ActionSerializer::Actions mShownSteps;
    std::size_t mMarkedStep = kNoStep;
    // Never followed, only compared with the node that was found just now.
    ui::UI_Node const* mPointedNode = nullptr; // to compare, it may be gone
    int mRest = 0;
};

} // namespace

void FillAutomationPage(ui::UI_SubView& page)
{
    Rows rows(page);
    rows.StartGroup(L"Record what you do here, or on other pages");
    rows.StartRow(L"Some controls");
    auto& loop = rows.Add<UI_Checkbox>({60, 14});
    // Nodes are given IDs because recorded steps and the display name controls by them.
    loop.UI_SetNodeID("Loop");
    loop.SetText(L"Loop");
    loop.SetValue(kCheckboxOff);
    auto& name = rows.Add<UI_TextEdit>({120, 20});
    name.UI_SetNodeID("Name");
    name.SetValue(L"Take 1");
    rows.Add<VolumeSlider>({180, 20}).UI_SetNodeID("Volume");

    rows.StartRow(L"");
    AddButton(rows, "Record", Record);
    AddButton(rows, "Stop", Stop);
    AddButton(rows, "Play", Play);
    auto& state = rows.Add<UI_StaticText>({120, 16});
    rows.StartGroup(L"What was recorded, and what is under the pointer");

    // The callback below shares ownership, so the display lives on with the timer function of the
    // page after this function returns.
    auto const display = std::make_shared<Display>(page, state);
    // Fills the display at once; otherwise it would stay empty until the timer first fires.
    display->Update();
    page.UI_InstallTimerNotifyFunction(Callback([display](Long32) {
        display->Update();
        return true;
    }));
    page.UI_InstallTimer(0.1f, ui::UI_NodeManager::Get()->GetUniqueTimerID());
}

} // namespace gallery
