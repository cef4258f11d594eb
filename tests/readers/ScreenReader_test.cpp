#include "desktop/RealDeskTest.h"
#include "support/ControlTest.h"
#include "zylcore/text/Convert.h"
#include "zylcore/threads/Threads.h"
#include "zylui/containers/UI_SplitterView.h"
#include "zylui/containers/UI_TabContainer.h"
#include "zylui/containers/UI_TabView.h"
#include "zylui/containers/UI_TabWell.h"
#include "zylui/controls/UI_Checkbox.h"
#include "zylui/controls/UI_DisclosureTriangleButton.h"
#include "zylui/controls/UI_RadioGroup.h"
#include "zylui/controls/UI_StaticText.h"
#include "zylui/controls/UI_Swatch.h"
#include "zylui/controls/UI_TextButton.h"
#include "zylui/entry/UI_TextEdit.h"
#include "zylui/lists/UI_ListBox.h"
#include "zylui/lists/UI_MultiColumnTree.h"
#include "zylui/meters/UI_ProgressBar.h"
#include "zylui/numbers/UI_HotTextNumber.h"
#include "zylui/popups/UI_Popup.h"
#include "zylui/sliders/UI_Slider.h"
#include "zylui/toolbars/UI_ButtonBar.h"

#include <atk/atk.h>
#include <atspi/atspi.h>
#include <gio/gio.h>
#include <sys/syscall.h>

#include <atomic>
#include <cmath>
#include <ctime>
#include <set>
#include <stdexcept>
#include <thread>

std::atomic<int> secondsAhead{0}; // that tests have let pass

// Takes the place of the system's.
extern "C" int clock_gettime(clockid_t clock, timespec* time) noexcept
{
    auto const failed = static_cast<int>(syscall(SYS_clock_gettime, clock, time));
    if (!failed && clock == CLOCK_MONOTONIC)
        time->tv_sec += secondsAhead;
    return failed;
}

namespace zylui::controls {
namespace {

using testing::Contains;
using zylcore::threads::AsyncCallFromMainThread;
using zylcore::threads::CurrentThreadIsMainThread;

struct DeleteVariant {
    void operator()(GVariant* value) const { g_variant_unref(value); }
};
using Value = std::unique_ptr<GVariant, DeleteVariant>;

// Null after an error, which ends the test alone
GVariant* Check(Value const& answer)
{
    if (!answer)
        throw std::runtime_error("A call was refused.");
    return answer.get();
}

Value GetPart(Value const& answer, std::size_t index)
{
    Value part(g_variant_get_child_value(Check(answer), index));
    bool const isPacked = g_variant_is_of_type(part.get(), G_VARIANT_TYPE_VARIANT);
    return isPacked ? Value(g_variant_get_variant(part.get())) : std::move(part);
}

std::string GetText(Value const& answer, std::size_t index = 0)
{
    auto const part = GetPart(answer, index);
    bool const isText = g_variant_is_of_type(part.get(), G_VARIANT_TYPE_STRING)
        || g_variant_is_of_type(part.get(), G_VARIANT_TYPE_OBJECT_PATH);
    return isText ? g_variant_get_string(part.get(), nullptr) : "";
}

std::string Print(Value const& value)
{
    std::unique_ptr<char, void (*)(void*)> const text(
        g_variant_print(Check(value), /*type_annotate=*/FALSE), g_free);
    return text.get();
}

// Newer versions of AT-SPI call it otherwise.
std::string const kButton =
    std::unique_ptr<char, void (*)(void*)>(atspi_role_get_name(ATSPI_ROLE_PUSH_BUTTON), g_free)
        .get();

// A message bus of its own, whose address is known before the program first waits
class Session {
public:
    Session()
    {
        setenv("XDG_RUNTIME_DIR", mFolder.path.c_str(), /*overwrite=*/true);
        auto const socket = mFolder.path / "session";
        std::unique_ptr<char, void (*)(void*)> const path(
            g_dbus_address_escape_value(socket.c_str()), g_free);
        auto const address = std::string("unix:path=") + path.get();
        setenv("DBUS_SESSION_BUS_ADDRESS", address.c_str(), /*overwrite=*/true);
        setenv(
            "GSETTINGS_BACKEND", "memory", /*overwrite=*/true); // the user's own stay as they are
        mBus.emplace(std::vector<std::string>{"bash", "-c",
            "exec dbus-daemon --session --nofork --address='" + address + "' 2>/dev/null"});
        EXPECT_TRUE(WaitFor([&] { return fs::exists(socket); }));
    }

private:
    TemporaryFolder mFolder;
    std::optional<Program> mBus;
};

// Hosts may run it on a thread of its own. What comes there is handed on to the main thread.
class LoopOfGLib {
public:
    ~LoopOfGLib()
    {
        auto const quit = [](void* loop) -> gboolean {
            g_main_loop_quit(static_cast<GMainLoop*>(loop));
            return G_SOURCE_REMOVE;
        };
        g_idle_add(quit, mLoop); // so it has begun
        mThread.join();
        g_main_loop_unref(mLoop);
    }

private:
    GMainLoop* const mLoop = g_main_loop_new(nullptr, /*is_running=*/FALSE);
    std::thread mThread{g_main_loop_run, mLoop};
};

// What the bridge between them asks for, and holds

struct LetGo {
    void operator()(AtkObject* object) const { g_object_unref(object); }
};
using Held = std::unique_ptr<AtkObject, LetGo>;

Held GetChild(Held const& object, int index)
{
    return Held(atk_object_ref_accessible_child(object.get(), index));
}

Held FindInside(AtkObject* object, AtkRole role)
{
    Held found(ATK_OBJECT(g_object_ref(object)));
    if (atk_object_get_role(object) == role)
        return found;
    for (int i = 0; i < atk_object_get_n_accessible_children(object); ++i)
        if (auto inside = FindInside(GetChild(found, i).get(), role))
            return inside;
    return nullptr;
}

// Plays a screen reader, which asks the program over the bus while that goes on as ever.
class ScreenReaderTest : public RealDeskTest {
protected:
    struct Object {
        std::string program, path;
    };

    ScreenReaderTest()
    {
        static Session const session;
        window.ChildPushBack(content);
        content->UI_SetLocalRectF({0, 0, 400, 300});
        content->UI_Show(true);
        SetWindowTextW(window.GetPlatformWindow(), L"Shots");
    }
    ~ScreenReaderTest() override
    {
        mLoop.reset();
        if (mHearing != 0)
            g_dbus_connection_signal_unsubscribe(mBus, mHearing);
        g_clear_object(&mBus);
    }

    template <class Control>
    boost::intrusive_ptr<Control> Show(Control* control, RectT<float> const& frame)
    {
        boost::intrusive_ptr<Control> const shown(control);
        control->UI_SetLocalRectF(frame);
        control->UI_Show(true);
        content->ChildPushBack(shown);
        return shown;
    }

    // People switch their screen reader on while the program runs.
    void Begin(bool listens = true)
    {
        window.UI_Show(true);
        window.UI_Activate();

        Connect(std::getenv("DBUS_SESSION_BUS_ADDRESS"));
        Object const status = {"org.a11y.Bus", "/org/a11y/bus"};
        AskOther(status, "org.freedesktop.DBus.Properties", "Set",
            g_variant_new("(ssv)", "org.a11y.Status", "IsEnabled", g_variant_new_boolean(TRUE)));
        Connect(GetText(AskOther(status, "org.a11y.Bus", "GetAddress")));
        for (auto const* const events : {"object:", "window:"}) {
            if (listens)
                AskOther({kRegistry, "/org/a11y/atspi/registry"}, kRegistry, "RegisterEvent",
                    g_variant_new("(sass)", events, nullptr, ""));
        }
        mHearing = g_dbus_connection_signal_subscribe(mBus, nullptr, nullptr, nullptr, nullptr,
            nullptr, G_DBUS_SIGNAL_FLAGS_NONE, Hear, this, nullptr);

        EXPECT_TRUE(RealDeskTest::Await([&] {
            auto const programs = ToObjects(AskOther(
                {kRegistry, "/org/a11y/atspi/accessible/root"}, kAccessible, "GetChildren"));
            if (!programs.empty())
                program = programs[0];
            return !programs.empty();
        }));
    }

    // Sleeps until something comes, as programs do.
    bool Await(std::function<bool()> const& condition)
    {
        constexpr UINT kPatience = 20'000;
        constexpr UINT_PTR kClock = 1;
        auto* const owner = window.GetPlatformWindow();
        SetTimer(owner, kClock, kPatience, nullptr);
        MSG message = {};
        while (!condition() && !(message.hwnd == owner && message.message == WM_TIMER)) {
            GetMessageW(&message, nullptr, 0, 0);
            TranslateMessage(&message);
            DispatchMessageW(&message);
        }
        return condition();
    }

    Value Ask(Object const& object, char const* interface, char const* question,
        GVariant* arguments = nullptr)
    {
        struct Call {
            Value answer;
            bool hasEnded = false;
        } call;
        auto const end = [](GObject* bus, GAsyncResult* result, gpointer data) {
            auto* const answer =
                g_dbus_connection_call_finish(G_DBUS_CONNECTION(bus), result, nullptr);
            AsyncCallFromMainThread([answer, &ended = *static_cast<Call*>(data)] {
                ended.answer.reset(answer);
                ended.hasEnded = true;
            });
        };
        g_dbus_connection_call(mBus, object.program.c_str(), object.path.c_str(), interface,
            question, arguments, nullptr, G_DBUS_CALL_FLAGS_NONE, G_MAXINT, nullptr, end, &call);
        EXPECT_TRUE(Await([&] { return call.hasEnded; })) << question;
        return std::move(call.answer);
    }

    // With its role, name, content and states, as far as these matter here
    std::string Read(Object const& object)
    {
        auto const name = GetProperty(object, kAccessible, "Name");
        auto text = GetText(Ask(object, kAccessible, "GetRoleName")) + " '" + GetText(name) + "'";
        auto const attributes = GetPart(Ask(object, kAccessible, "GetAttributes"), 0);
        auto const interfaces = Print(Ask(object, kAccessible, "GetInterfaces"));
        char const* value;
        if (g_variant_lookup(attributes.get(), "valuetext", "&s", &value))
            text += std::string(" = ") + value;
        if (interfaces.find("atspi.Text") != std::string::npos)
            text += " = "
                + GetText(
                    Ask(object, "org.a11y.atspi.Text", "GetText", g_variant_new("(ii)", 0, -1)));
        for (auto const& [state, word] :
            {std::pair(ATSPI_STATE_CHECKED, " checked"), {ATSPI_STATE_INDETERMINATE, " mixed"},
                {ATSPI_STATE_PRESSED, " pressed"}, {ATSPI_STATE_EXPANDED, " open"},
                {ATSPI_STATE_SELECTED, " selected"}, {ATSPI_STATE_FOCUSED, " focused"}})
            if (HasState(object, state))
                text += word;
        return text;
    }

    // Others than the program under test, or that from another thread
    Value AskOther(Object const& object, char const* interface, char const* question,
        GVariant* arguments = nullptr)
    {
        return Value(g_dbus_connection_call_sync(mBus, object.program.c_str(), object.path.c_str(),
            interface, question, arguments, nullptr, G_DBUS_CALL_FLAGS_NONE, G_MAXINT, nullptr,
            nullptr));
    }

    Value GetProperty(Object const& object, char const* interface, char const* name)
    {
        return Ask(object, "org.freedesktop.DBus.Properties", "Get",
            g_variant_new("(ss)", interface, name));
    }

    // Waits for no answer.
    void Call(Object const& object, char const* interface, char const* question,
        GVariant* arguments = nullptr)
    {
        g_dbus_connection_call(mBus, object.program.c_str(), object.path.c_str(), interface,
            question, arguments, nullptr, G_DBUS_CALL_FLAGS_NONE, G_MAXINT, nullptr, nullptr,
            nullptr);
    }
    void Act(Object const& object)
    {
        Call(object, "org.a11y.atspi.Action", "DoAction", g_variant_new("(i)", 0));
    }

    LRESULT Answer(HWND handle, UINT message, WPARAM wParam, LPARAM lParam) override
    {
        if (message == WM_APP && whileOpen)
            whileOpen();
        return RealDeskTest::Answer(handle, message, wParam, lParam);
    }

    std::vector<Object> GetChildren(Object const& object)
    {
        auto const count = GetProperty(object, kAccessible, "ChildCount");
        std::vector<Object> children;
        for (int i = 0; i < g_variant_get_int32(GetPart(count, 0).get()); ++i) {
            auto const child =
                GetPart(Ask(object, kAccessible, "GetChildAtIndex", g_variant_new("(i)", i)), 0);
            children.push_back({GetText(child, 0), GetText(child, 1)});
        }
        return children;
    }

    std::string ReadAll(Object const& object, std::string const& indent = "")
    {
        auto text = indent + Read(object) + "\n";
        for (auto const& child : GetChildren(object))
            text += ReadAll(child, indent + "  ");
        return text;
    }

    // The first whose text begins so
    Object Find(std::string const& text, Object const& above)
    {
        if (Read(above).rfind(text, 0) == 0)
            return above;
        for (auto const& child : GetChildren(above))
            if (auto const found = Find(text, child); !found.path.empty())
                return found;
        return {};
    }
    Object Find(std::string const& text) { return Find(text, program); }

    bool Hears(Object const& object, std::string const& event)
    {
        return Await([&] {
            return std::find(heard.begin(), heard.end(), object.path + ' ' + event) != heard.end();
        });
    }

    bool HasState(Object const& object, int state)
    {
        guint32 bits;
        auto const states = GetPart(Ask(object, kAccessible, "GetState"), 0);
        g_variant_get_child(states.get(), static_cast<std::size_t>(state / 32), "u", &bits);
        return bits >> state % 32 & 1;
    }

    static constexpr char const* kAccessible = "org.a11y.atspi.Accessible";
    static constexpr char const* kCollection = "org.a11y.atspi.Collection";
    static constexpr char const* kSelection = "org.a11y.atspi.Selection";
    static constexpr char const* kValue = "org.a11y.atspi.Value";

    utility::StartupShutdownGdiPlus const gdiplus;
    ui::TestNodeManager manager;
    ui::TestWindow window{{100, 100, 400, 300}};
    boost::intrusive_ptr<ui::OS_TopLevelViewContainer> const content{new TestContent};
    Object program;
    std::vector<std::string> heard;
    std::function<void()> whileOpen;

private:
    static constexpr char const* kRegistry = "org.a11y.atspi.Registry";

    static std::vector<Object> ToObjects(Value const& answer)
    {
        std::vector<Object> objects;
        auto const list = answer ? GetPart(answer, 0) : nullptr;
        for (std::size_t i = 0; list && i < g_variant_n_children(list.get()); ++i) {
            auto const each = GetPart(list, i);
            objects.push_back({GetText(each, 0), GetText(each, 1)});
        }
        return objects;
    }

    static void Hear(GDBusConnection*, char const*, char const* path, char const*,
        char const* event, GVariant* details, gpointer test)
    {
        if (!g_variant_is_of_type(details, G_VARIANT_TYPE("(siiva{sv})")))
            return;
        Value const all(g_variant_ref(details));
        AsyncCallFromMainThread(
            [test = static_cast<ScreenReaderTest*>(test),
                text = std::string(path) + ' ' + event + ' ' + GetText(all, 0) + ' '
                    + std::to_string(g_variant_get_int32(GetPart(all, 1).get())) + ' '
                    + GetText(all, 3)] { test->heard.push_back(text); });
    }

    void Connect(std::string const& address)
    {
        g_clear_object(&mBus);
        mBus = g_dbus_connection_new_for_address_sync(address.c_str(),
            GDBusConnectionFlags(G_DBUS_CONNECTION_FLAGS_AUTHENTICATION_CLIENT
                | G_DBUS_CONNECTION_FLAGS_MESSAGE_BUS_CONNECTION),
            nullptr, nullptr, nullptr);
        EXPECT_TRUE(mBus) << address;
    }

    std::optional<LoopOfGLib> mLoop{std::in_place};
    GDBusConnection* mBus = nullptr;
    guint mHearing = 0;
};

TEST_F(ScreenReaderTest, ReadsWhatIsInAWindow)
{
    Show(new UI_StaticText, {10, 10, 80, 20})->SetValue(L"Title");
    Show(new UI_TextEdit, {100, 10, 200, 20})->SetValue(L"Opening");
    Show(new UI_TextEdit(Flags<ULong32>(kEditTextFlag_Password)), {100, 40, 200, 20})
        ->SetValue(L"secret");
    auto const box = Show(new UI_Checkbox, {10, 40, 80, 20});
    box->SetLabelText(L"Loop");
    box->SetValue(kCheckboxOn);
    Show(new UI_Slider(kSliderPointsDown), {10, 70, 100, 20})->SetValue(40);
    auto const list = Show(new UI_ListBox(false, false, false, false), {10, 100, 100, 80});
    list->Init();
    list->AppendItem(L"Take 1");
    list->AppendItem(L"Take 2");
    Begin();
    list->SelectItem(1, /*replace=*/true, /*select=*/true); // the keys stay where they are
    EXPECT_EQ(ReadAll(Find("window 'Shots'")),
        "window 'Shots' focused\n"
        "  panel ''\n"
        "    label 'Title'\n"
        "    entry 'Title' = Opening\n"
        "    password text '' = \n"
        "    check box 'Loop' checked\n"
        "    slider '' = 40\n"
        "      level bar ''\n"
        "    list box ''\n"
        "      list item 'Take 1'\n"
        "        label 'Take 1'\n"
        "      list item 'Take 2' selected\n"
        "        label 'Take 2'\n");
}

TEST_F(ScreenReaderTest, SaysHowControlsStand)
{
    auto const box = Show(new UI_Checkbox, {10, 10, 80, 20});
    box->SetLabelText(L"Layers");
    box->SetTriState(true);
    box->SetValue(kCheckboxMixed);
    auto const loop = Show(new UI_TextButton, {10, 40, 80, 20});
    loop->SetLabelText(L"Loop");
    loop->SetSpringLoaded(false);
    auto const section = Show(new UI_DisclosureTriangleButton, {10, 70, 80, 20});
    section->SetText(L"Motion");
    auto const list =
        Show(new UI_ListBox(false, /*showCheckbox=*/true, false, false), {10, 100, 100, 80});
    list->Init();
    list->AppendItem(L"Markers");
    Show(new UI_ProgressBar, {10, 200, 100, 20})->SetProgress(2, 5);
    Show(new UI_Slider(kSliderPointsDown), {10, 230, 100, 20})->SetValue(40);
    Begin();
    EXPECT_EQ(Read(Find("check box")), "check box 'Layers' mixed");
    EXPECT_EQ(Read(Find("toggle button")), "toggle button 'Loop'");
    loop->SetValue(kButtonOn);
    section->SetValue(kButtonOn);
    EXPECT_EQ(Read(Find("toggle button")), "toggle button 'Loop' pressed");
    EXPECT_EQ(Read(Find(kButton)), kButton + " 'Motion' open");
    EXPECT_EQ(Read(GetChildren(Find("list box")).at(0)), "check box 'Markers'");
    EXPECT_EQ(Print(GetProperty(Find("progress bar"), kValue, "MaximumValue")), "(<100.0>,)");
    EXPECT_FALSE(GetProperty(Find("level bar"), kValue, "CurrentValue")) << "the slider has it";
}

TEST_F(ScreenReaderTest, SetsFractionsInThePunctuationOfTheUser)
{
    auto const slider = Show(new UI_Slider(kSliderPointsDown), {10, 10, 100, 20});
    slider->SetExtent({0, 1});
    slider->SetLineSize(0.01);
    Begin();
    Ask(Find("slider"), "org.freedesktop.DBus.Properties", "Set",
        g_variant_new("(ssv)", kValue, "CurrentValue", g_variant_new_double(0.5)));
    EXPECT_TRUE(Await([&] { return slider->GetValue() == 0.5; }));
}

TEST_F(ScreenReaderTest, ChangesWhatPeopleAskItToChange)
{
    auto const slider = Show(new UI_Slider(kSliderPointsDown), {10, 10, 100, 20});
    slider->SetExtent({0, 100});
    slider->SetValue(40);
    Show(new UI_HotTextNumber, {10, 40, 60, 20})->SetValue(40);
    auto const list = Show(new UI_ListBox(false, false, false, false), {10, 70, 100, 80});
    list->Init();
    list->SetSupportMultipleSelections(true);
    for (auto const* const name : {L"Apple", L"Banana"})
        list->AppendItem(name);
    auto const tabs = Show(new UI_TabContainer, {120, 70, 200, 100});
    for (auto const* const name : {L"Colour", L"Sound"}) {
        boost::intrusive_ptr<UI_TabView> const page(new UI_TabView);
        page->SetName(name);
        tabs->AddTab(page); // and it comes to the front
    }
    auto const splitter = Show(new UI_SplitterView, {330, 10, 60, 100});
    splitter->SetTopLeftView(new ui::UI_SubView);
    splitter->SetBottomRightView(new ui::UI_SubView);
    splitter->SetBarWantsKeyboardFocus(true);
    Begin();
    for (auto const& [role, result] : {std::pair("slider", "slider '' = 60"),
             {"spin button", "spin button '' = 60"}, {"separator", "separator 'Divider' = 60%"}}) {
        auto const control = Find(role);
        Ask(control, "org.freedesktop.DBus.Properties", "Set",
            g_variant_new("(ssv)", kValue, "CurrentValue", g_variant_new_double(60)));
        EXPECT_TRUE(Await([&] { return Read(control) == result; })) << Read(control);
    }
    for (auto const& [object, index, result] :
        {std::tuple(Find("list box"), 0, "list item 'Apple' selected"),
            {Find("list box"), 1, "list item 'Banana' selected"},
            {Find("page tab list"), 0, "page tab 'Colour' selected"}}) {
        Ask(object, kSelection, "SelectChild", g_variant_new("(i)", index));
        EXPECT_TRUE(Await([&] { return !Find(result, object).path.empty(); })) << result;
    }
    EXPECT_EQ(Print(GetProperty(Find("list box"), kSelection, "NSelectedChildren")), "(<2>,)");
}

TEST_F(ScreenReaderTest, HearsWhatArrowsChooseInABarOfButtons)
{
    auto const bar = Show(new UI_ButtonBar, {10, 30, 220, 22});
    for (auto const* const text : {L"Left", L"Right"})
        bar->AddTextButton(text, static_cast<double>(bar->ChildSize()));
    bar->SetWantsKeyboardFocus(true);
    Begin();
    bar->UI_GainKeyboardFocus(ui::kFocusAdvance);
    auto const left = GetChildren(Find("grouping")).at(0);
    Run("xdotool key Right");
    EXPECT_TRUE(Hears(left, "StateChanged focused 1 "));
}

TEST_F(ScreenReaderTest, HearsHowManyRowsAreChosen)
{
    auto const tree = Show(new UI_MultiColumnTree(1), {10, 10, 200, 100});
    tree->Init(Flags<ULong32>());
    tree->SetSupportMultipleSelections(true);
    tree->SetWantsKeyboardFocus(true);
    auto const folder = tree->CreateAndAppendRow(nullptr, /*noLayout=*/false, /*isOpen=*/true);
    tree->CreateAndAppendRow(folder, /*noLayout=*/false, /*isOpen=*/true);
    Begin();
    auto const seen = Find("tree");
    tree->UI_GainKeyboardFocus(ui::kFocusAdvance);
    Run("xdotool key ctrl+a");
    EXPECT_TRUE(Hears(seen, "SelectionChanged  0 "));
    EXPECT_EQ(Print(GetProperty(seen, kSelection, "NSelectedChildren")), "(<2>,)");
    auto const row = GetPart(Ask(seen, kSelection, "GetSelectedChild", g_variant_new("(i)", 1)), 0);
    EXPECT_EQ(Print(Ask({GetText(row, 0), GetText(row, 1)}, kAccessible, "GetAttributes")),
        "({'level': '2'},)");
}

// The owner fills all anew while people are at a row.
TEST_F(ScreenReaderTest, HearsTheRowOnceWhereThatIsThereAgain)
{
    static constexpr char const* kFocused = "StateChanged focused 1 ";
    auto const list = Show(new UI_ListBox(false, false, false, false), {10, 10, 100, 80});
    list->Init();
    auto const fillList = [&](ULong32 selected) {
        list->ClearItems();
        for (wchar_t const letter : {L'A', L'B', L'C'})
            list->AppendItem({letter});
        list->SelectItem(selected, /*replace=*/true, /*select=*/true);
    };

    auto const tree = Show(new UI_MultiColumnTree(1), {150, 10, 100, 80});
    tree->Init(Flags<ULong32>());
    tree->SetWantsKeyboardFocus(true);
    std::map<UI_MultiColumnTreeRow const*, UTF16String> names;
    tree->SetAccessibleCellDataFunction(
        Callback([&](TreeRowP const& row, ULong32) { return names[row.get()]; }));
    auto const fillTree = [&](ULong32 selected) {
        tree->RemoveAllRows(/*silent=*/true);
        for (wchar_t const letter : {L'A', L'B', L'C'})
            names[tree->CreateAndAppendRow(nullptr, /*noLayout=*/true, false).get()] = {letter};
        tree->LayoutAfterInsertRow(nullptr, /*noSort=*/true);
        tree->SelectRow(tree->GetRow(selected), /*exclusive=*/true, /*silent=*/false, true);
    };

    fillList(0);
    fillTree(0);
    Begin();
    std::tuple<ui::UI_Node*, char const*, std::function<void(ULong32)>> const views[] = {
        {list.get(), "list", fillList}, {tree.get(), "tree", fillTree}};
    for (auto const& [view, role, fill] : views) {
        SCOPED_TRACE(role);
        auto const seen = Find(role);
        view->UI_GainKeyboardFocus(ui::kFocusAdvance);
        Run("xdotool key Down");
        EXPECT_TRUE(Hears(GetChildren(seen).at(1), kFocused));
        heard.clear();
        fill(1);
        Run("xdotool key Down");
        EXPECT_TRUE(Hears(GetChildren(seen).at(2), kFocused));
        EXPECT_EQ(std::count_if(heard.begin(), heard.end(),
                      [](auto const& event) { return event.find(kFocused) < event.size(); }),
            1);
    }
}

// Rather than only that they are in a list
TEST_F(ScreenReaderTest, HearsTheRowWherePeopleAreWhenTheyComeBackFromADialog)
{
    auto const list = Show(new UI_ListBox(false, false, false, false), {10, 10, 100, 80});
    list->Init();
    auto const tree = Show(new UI_MultiColumnTree(1), {150, 10, 100, 80});
    tree->Init(Flags<ULong32>());
    tree->SetWantsKeyboardFocus(true);
    for (wchar_t const letter : {L'A', L'B'}) {
        list->AppendItem({letter});
        tree->CreateAndAppendRow(nullptr, /*noLayout=*/false, /*isOpen=*/true);
    }
    Begin();
    std::pair<ui::UI_Node*, char const*> const views[] = {
        {list.get(), "list"}, {tree.get(), "tree"}};
    for (auto const& [view, role] : views) {
        SCOPED_TRACE(role);
        view->UI_GainKeyboardFocus(ui::kFocusAdvance);
        Run("xdotool key Down");
        auto const row = GetChildren(Find(role)).at(0);
        EXPECT_TRUE(Hears(row, "StateChanged focused 1 "));
        {
            ui::TestWindow dialog({150, 150, 100, 100});
            dialog.UI_Show(true);
            dialog.UI_Activate();
            EXPECT_TRUE(Await([&] { return !HasState(row, ATSPI_STATE_FOCUSED); }));
            heard.clear();
        }
        window.UI_Activate();
        EXPECT_TRUE(Hears(row, "StateChanged focused 1 "));
    }
}

// It holds what it has read, and comes back to it.
TEST_F(ScreenReaderTest, HearsNothingOfThingsThatTheirOwnerMakesAnew)
{
    auto const well = Show(new UI_TabWell(nullptr, /*showFlyout=*/false), {10, 10, 300, 27});
    auto const group = Show(new UI_RadioGroup(/*drawBorder=*/false), {10, 50, 100, 90});
    auto const list = Show(new UI_ListBox(false, false, false, false), {150, 50, 100, 80});
    list->Init();
    auto const box = Show(new UI_Checkbox, {10, 150, 80, 20});
    box->SetValue(kCheckboxOff);
    auto const fill = [&] {
        while (well->GetTabsContainer()->ChildSize() > 0)
            well->RemoveTab(0);
        while (group->ChildSize() > 0)
            group->ChildRemove(group->ChildGet(0));
        list->ClearItems();
        for (int i = 0; i < 3; ++i) {
            UTF16String const name(1, static_cast<wchar_t>(L'A' + i));
            well->AddTab(static_cast<std::size_t>(i), name.c_str(), /*canClose=*/true,
                /*showGripper=*/false, /*tabless=*/false);
            boost::intrusive_ptr<UI_RadioButton> const button(new UI_RadioButton);
            button->UI_SetLocalRectF({0, 30.f * i, 100, 20});
            button->UI_Show(true);
            button->SetLabelText(name);
            button->SetWantsKeyboardFocus(true);
            group->ChildPushBack(button);
            list->AppendItem(name);
        }
        well->SetFrontmost(1);
        group->SetIndex(1);
    };
    fill();
    Begin();
    box->SetWantsKeyboardFocus(true);
    box->UI_GainKeyboardFocus(ui::kFocusAdvance);
    auto const seenBox = Find("check box");
    std::vector<std::pair<Object, std::string>> known;
    for (auto const& control : GetChildren(Find("panel")))
        for (auto const& each : GetChildren(control))
            known.emplace_back(each, Read(each));
    heard.clear();

    fill();
    box->SetValue(kCheckboxOn);

    EXPECT_TRUE(Hears(seenBox, "StateChanged checked 1 "));
    for (auto const& [object, text] : known)
        EXPECT_EQ(Read(object), text);
    EXPECT_THAT(heard, testing::SizeIs(1));
}

// The owner fills all anew at an arrow key, and when people delete a row.
TEST_F(ScreenReaderTest, HearsTheNextRowOfTheSameName)
{
    static constexpr char const* kFocused = "StateChanged focused 1 ";
    auto const list = Show(new UI_ListBox(false, false, false, false), {10, 10, 100, 80});
    list->Init();
    auto const fill = [&](int count, ULong32 selected) {
        list->ClearItems();
        for (int i = 0; i < count; ++i)
            list->AppendItem(L"Untitled");
        list->SelectItem(selected, /*replace=*/true, /*select=*/true);
    };
    fill(3, 0);
    Begin();
    auto const seen = Find("list");
    list->UI_GainKeyboardFocus(ui::kFocusAdvance);
    Run("xdotool key Down");
    EXPECT_TRUE(Hears(GetChildren(seen).at(1), kFocused));
    for (auto const& [count, selected] : {std::pair(3, 2), std::pair(3, 1), std::pair(2, 1)}) {
        heard.clear();
        fill(count, static_cast<ULong32>(selected));
        EXPECT_TRUE(Hears(GetChildren(seen).at(static_cast<std::size_t>(selected)), kFocused));
    }
}

TEST_F(ScreenReaderTest, HearsTheColourOfASwatch)
{
    auto const swatch = Show(new UI_Swatch, {10, 10, 40, 20});
    swatch->SetWantsKeyboardFocus(true);
    Begin();
    auto const seen = Find(kButton);
    swatch->SetValue(new drawbot::UnManagedRGBA({1, 0, 0, 1}));
    EXPECT_TRUE(Hears(seen, "PropertyChange accessible-description 0 FF0000"));
}

// It begins to listen after the program has noticed it.
TEST_F(ScreenReaderTest, HearsWhereTheKeysAreBeforePeopleDoAnything)
{
    Begin();
    auto const shots = Find("window 'Shots'");
    EXPECT_TRUE(Hears(shots, "Activate  0 Shots"));
    EXPECT_TRUE(Hears(shots, "StateChanged focused 1 "));
}

TEST_F(ScreenReaderTest, KnowsThePlaceOfAnItemInALongListAndThenInAShortOne)
{
    std::vector<boost::intrusive_ptr<UI_ListBox>> lists;
    for (int const count : {30, 2}) {
        lists.push_back(
            Show(new UI_ListBox(false, false, false, false), {10, 10.0f + 3 * count, 100, 80}));
        lists.back()->Init();
        for (int i = 0; i < count; ++i)
            lists.back()->AppendItem(L"Take");
    }
    Begin();
    auto const seen = GetChildren(Find("panel"));
    for (auto const& [list, place] : {std::pair(seen.at(0), 29), {seen.at(1), 0}}) {
        auto const item = GetChildren(list).at(static_cast<std::size_t>(place));
        EXPECT_EQ(
            Print(Ask(item, kAccessible, "GetIndexInParent")), "(" + std::to_string(place) + ",)");
    }
}

// A reader asks for all of a row at once, before the program has done anything more.
TEST_F(ScreenReaderTest, ReadsAllColumnsOfARowThatItJustFound)
{
    auto const tree = Show(new UI_MultiColumnTree(2), {10, 10, 200, 100});
    tree->Init(Flags<ULong32>());
    tree->SetAccessibleCellDataFunction(Callback(
        [](TreeRowP const&, ULong32 column) { return UTF16String(column ? L"12 KB" : L"Take"); }));
    tree->CreateAndAppendRow(nullptr, /*noLayout=*/false, /*isOpen=*/true);
    Begin(/*listens=*/false);
    auto const seen = Find("tree");
    std::string description;
    std::atomic<bool> hasRead{false};
    std::thread reader([&, owner = window.GetPlatformWindow()] {
        auto const row =
            GetPart(AskOther(seen, kAccessible, "GetChildAtIndex", g_variant_new("(i)", 0)), 0);
        description =
            GetText(AskOther({GetText(row, 0), GetText(row, 1)}, "org.freedesktop.DBus.Properties",
                "Get", g_variant_new("(ss)", kAccessible, "Description")));
        hasRead = true;
        PostMessageW(owner, WM_NULL, 0, 0);
    });
    Await([&] { return hasRead.load(); });
    reader.join();
    EXPECT_EQ(description, "12 KB");
}

TEST_F(ScreenReaderTest, AnswersWithWhatIsTrueNowAlsoWhereNobodyListens)
{
    auto const box = Show(new UI_Checkbox, {10, 40, 80, 20});
    box->SetLabelText(L"Loop");
    Begin(/*listens=*/false);
    auto const loop = Find("check box 'Loop'");
    box->SetLabelText(L"Snap");
    box->SetValue(kCheckboxOn);
    EXPECT_EQ(Read(loop), "check box 'Snap' checked");
}

// Another thread runs GLib's default context.
TEST_F(ScreenReaderTest, AsksNodesOnTheMainThread)
{
    struct Button : UI_TextButton {
        bool Acc_GetName(UTF16String& name) const override
        {
            name = CurrentThreadIsMainThread() ? L"Here" : L"Elsewhere";
            return true;
        }
    };
    Show(new Button, {10, 10, 100, 20});
    Begin();
    EXPECT_EQ(Read(Find(kButton)), kButton + " 'Here'");
}

TEST_F(ScreenReaderTest, PressesAndHearsWhatHappens)
{
    int presses = 0;
    auto const button = Show(new UI_TextButton, {10, 10, 100, 20});
    button->SetLabelText(L"Count");
    button->NotifyWhenChanged(Callback([&] { ++presses; }));
    auto const box = Show(new UI_Checkbox, {10, 40, 100, 20});
    box->SetLabelText(L"Loop");
    box->SetWantsKeyboardFocus(true);
    Begin();

    auto const count = Find(kButton + " 'Count'");
    Act(count);
    EXPECT_TRUE(Await([&] { return presses == 1; }));
    button->SetLabelText(L"Again");
    EXPECT_TRUE(Hears(count, "PropertyChange accessible-name 0 Again"));

    auto const loop = Find("check box 'Loop'");
    Ask(loop, "org.a11y.atspi.Component", "GrabFocus");
    EXPECT_TRUE(Hears(loop, "StateChanged focused 1 "));
    Run("xdotool key space");
    EXPECT_TRUE(Hears(loop, "StateChanged checked 1 "));
    EXPECT_EQ(Read(loop), "check box 'Loop' checked focused");
}

// It may have the keys itself, as a panel does from which people choose what to press.
TEST_F(ScreenReaderTest, OpensAMenuFromAProgramInFront)
{
    bool isOpen = false;
    auto const button = Show(new UI_TextButton, {10, 10, 100, 20});
    button->SetLabelText(L"More");
    button->NotifyWhenChanged(Callback([&] {
        auto* const menu = CreatePopupMenu();
        MENUITEMINFOW item = {};
        item.cbSize = sizeof item;
        item.fMask = MIIM_STRING;
        item.dwTypeData = const_cast<wchar_t*>(L"Save");
        InsertMenuItemW(menu, 0, TRUE, &item);
        auto* const owner = window.GetPlatformWindow();
        AsyncCallFromMainThread([&] {
            isOpen = GetCapture() != nullptr;
            EndMenu();
        });
        TrackPopupMenu(menu, TPM_RETURNCMD, 600, 300, 0, owner, nullptr);
        DestroyMenu(menu);
    }));
    Begin();
    auto const more = Find(kButton + " 'More'");
    Program const other({GetHost("plain")});
    Activate("zylui on the platform layer");
    ASSERT_TRUE(Await([] { return !GetActiveWindow(); }));
    Act(more);
    EXPECT_TRUE(Await([&] { return isOpen; }));
}

TEST_F(ScreenReaderTest, ChangesNothingBehindAModalDialog)
{
    int presses = 0;
    auto const button = Show(new UI_TextButton, {10, 10, 100, 20});
    button->SetLabelText(L"Count");
    button->NotifyWhenChanged(Callback([&] { ++presses; }));
    Begin();
    auto const count = Find(kButton + " 'Count'");
    heard.clear();
    for (auto const& [isOpen, expected] : {std::pair(false, 1), {true, 1}, {false, 2}}) {
        window.UI_SetSuspended(isOpen);
        Act(count);
        Ask(count, kAccessible, "GetRole"); // and the press is over
        EXPECT_EQ(presses, expected);
    }
    button->SetLabelText(L"Again");
    EXPECT_TRUE(Hears(count, "PropertyChange accessible-name 0 Again"));
    // Nor are readers told that all in there is disabled.
    EXPECT_THAT(heard, Not(Contains(testing::HasSubstr("sensitive"))));
}

TEST_F(ScreenReaderTest, HearsWhatPeopleTypeExceptPasswords)
{
    struct {
        char const* role;
        ULong32 flags;
        char const* typed;
        char const* read;
    } const cases[] = {
        {"entry", 0, "TextChanged insert 0 n", "entry 'Name' = no focused"},
        {"password text", kEditTextFlag_Password, "TextChanged insert 0 \u2022",
            "password text 'Name' = \u2022\u2022 focused"},
    };
    Show(new UI_StaticText, {10, 10, 80, 20})->SetValue(L"Name");
    Begin();
    for (auto const& each : cases) {
        SCOPED_TRACE(each.role);
        auto const field = Show(new UI_TextEdit(Flags<ULong32>(each.flags)), {100, 10, 200, 20});
        field->UI_GainKeyboardFocus(ui::kFocusMouse);
        Object entry;
        EXPECT_TRUE(Await([&] { return !(entry = Find(each.role)).path.empty(); }));
        Run("xdotool key n");
        EXPECT_TRUE(Hears(entry, each.typed));
        Run("xdotool key o");
        EXPECT_TRUE(Hears(entry, "TextCaretMoved  2 "));
        EXPECT_EQ(Read(entry), each.read);
        Run("xdotool key shift+Left");
        EXPECT_TRUE(Hears(entry, "TextSelectionChanged  0 "));
        auto const selected =
            Ask(entry, "org.a11y.atspi.Text", "GetSelection", g_variant_new("(i)", 0));
        EXPECT_EQ(Print(selected), "(1, 2)");
        content->ChildRemove(field);
    }
}

// Its children are the items.
TEST_F(ScreenReaderTest, HearsWhatPeopleTypeIntoAPopup)
{
    auto const popup = Show(new UI_Popup(kPopupType_AllowCustom), {10, 10, 100, 20});
    popup->SetItems({L"Small", L"Large"});
    popup->SetValue(0);
    popup->SetWantsKeyboardFocus(true);
    Begin();
    auto const size = Find("combo box");
    popup->UI_GainKeyboardFocus(ui::kFocusAdvance);
    EXPECT_TRUE(Hears(size, "StateChanged focused 1 "));
    Run("xdotool key x");
    EXPECT_TRUE(Hears(size, "TextChanged insert 0 x"));
    EXPECT_EQ(
        ReadAll(size), "combo box '' = x focused\n  list item 'Small'\n  list item 'Large'\n");
}

TEST_F(ScreenReaderTest, ChangesAndFindsLettersWherePeopleType)
{
    auto const field =
        Show(new UI_TextEdit(Flags<ULong32>(kEditTextFlag_Password)), {10, 10, 200, 20});
    field->SetValue(L"secret");
    Begin();
    auto const entry = Find("password text");
    field->UI_GainKeyboardFocus(ui::kFocusAdvance);
    EXPECT_TRUE(Hears(entry, "StateChanged focused 1 "));
    Ask(entry, "org.a11y.atspi.EditableText", "InsertText", g_variant_new("(isi)", 6, "s", 1));
    EXPECT_TRUE(Await([&] { return field->GetValue() == L"secrets"; }));
    gint32 last = 110; // the left edge of the field on the screen
    for (int const letter : {0, 3, 6}) {
        auto const place = Ask(entry, "org.a11y.atspi.Text", "GetCharacterExtents",
            g_variant_new("(iu)", letter, ATSPI_COORD_TYPE_SCREEN));
        gint32 const x = g_variant_get_int32(GetPart(place, 0).get());
        EXPECT_GT(x, last);
        last = x;
    }
}

TEST_F(ScreenReaderTest, ReadsATextInPieces)
{
    struct {
        AtspiTextGranularity kind;
        int place;
        char const* piece;
    } const cases[] = {
        {ATSPI_TEXT_GRANULARITY_CHAR, 1, "('u', 1, 2)"},
        {ATSPI_TEXT_GRANULARITY_WORD, 0, "('Cut ', 0, 4)"},
        {ATSPI_TEXT_GRANULARITY_WORD, 9, "('. ', 8, 10)"},
        {ATSPI_TEXT_GRANULARITY_SENTENCE, 5, "('Cut here. ', 0, 10)"},
        {ATSPI_TEXT_GRANULARITY_SENTENCE, 12, "('Fade\\r\\n', 10, 16)"},
        {ATSPI_TEXT_GRANULARITY_LINE, 12, "('Cut here. Fade\\r\\n', 0, 16)"},
        {ATSPI_TEXT_GRANULARITY_LINE, 19, "('out', 16, 19)"}, // where people type on
    };
    Show(new UI_TextEdit(Flags<ULong32>(kEditTextFlag_Multiline)), {10, 10, 200, 60})
        ->SetValue(L"Cut here. Fade\r\nout");
    Begin();
    auto const entry = Find("entry");
    for (auto const& c : cases) {
        SCOPED_TRACE(c.piece);
        EXPECT_EQ(Print(Ask(entry, "org.a11y.atspi.Text", "GetStringAtOffset",
                      g_variant_new("(iu)", c.place, c.kind))),
            c.piece);
    }
}

TEST_F(ScreenReaderTest, ReadsSignsAsPeopleSeeThem)
{
    Show(new UI_TextEdit, {10, 10, 200, 20})->SetValue(L"\U0001F3AC e\u0301");
    Begin();
    auto const entry = Find("entry");
    for (auto const& [place, sign] :
        {std::pair(0, "('\U0001F3AC', 0, 1)"), {2, "('e\u0301', 2, 4)"}})
        EXPECT_EQ(Print(Ask(entry, "org.a11y.atspi.Text", "GetStringAtOffset",
                      g_variant_new("(iu)", place, ATSPI_TEXT_GRANULARITY_CHAR))),
            sign);
}

TEST_F(ScreenReaderTest, HearsWhichEndOfASelectionMoves)
{
    auto const field = Show(new UI_TextEdit, {10, 10, 200, 20});
    field->SetValue(L"Opening");
    Begin();
    auto const entry = Find("entry");
    field->UI_GainKeyboardFocus(ui::kFocusAdvance);
    Run("xdotool key Home Right Right");
    EXPECT_TRUE(Hears(entry, "TextCaretMoved  2 "));
    Run("xdotool key shift+End");
    EXPECT_TRUE(Hears(entry, "TextCaretMoved  7 "));
    heard.clear();
    Run("xdotool key shift+Home"); // over the place where the selection began
    EXPECT_TRUE(Hears(entry, "TextCaretMoved  0 "));
}

TEST_F(ScreenReaderTest, AnswersOddQuestions)
{
    constexpr guint32 kNoKind = 0x7FFFFFFF;
    Show(new UI_TextEdit, {10, 10, 200, 20})->SetValue(L"Cut");
    Begin();
    // Or they would come by a way on which nothing is refused.
    EXPECT_FALSE(Ask(program, "org.a11y.atspi.Application", "GetApplicationBusAddress"));
    Ask(program, "org.a11y.atspi.Application", "GetLocale", g_variant_new("(u)", 0));
    for (auto const* const number : {"<'one'>", "<(1, 2)>", "1"}) {
        auto const property = "('org.a11y.atspi.Application', 'Id', " + std::string(number) + ")";
        EXPECT_FALSE(Ask(program, "org.freedesktop.DBus.Properties", "Set",
            g_variant_new_parsed(property.c_str())))
            << number;
    }
    auto const entry = Find("entry");
    for (int const place : {-1, 1})
        Ask(entry, "org.a11y.atspi.Text", "GetStringAtOffset",
            g_variant_new("(iu)", place, kNoKind));
    Ask(entry, "org.a11y.atspi.Socket", "Embedded", g_variant_new("(s)", "nowhere"));
    Ask(entry, "org.a11y.atspi.Component", "GetExtents",
        g_variant_new("(u)", ATSPI_COORD_TYPE_SCREEN));
    Ask(entry, kCollection, "GetMatchesFrom",
        g_variant_new_parsed("(%o, (@ai [], 0, @a{ss} {}, 0, @ai [], 0, @as [], 0, false), "
                             "@u 1, %u, 0, true)",
            entry.path.c_str(), kNoKind));
    std::string text = "entry '' = Cut";
    for (int const length : {-1, 1'000'000'000}) { // of what is inserted
        SCOPED_TRACE(length);
        Ask(entry, "org.a11y.atspi.EditableText", "InsertText",
            g_variant_new("(isi)", -1, " it", length));
        text += " it";
        EXPECT_TRUE(Await([&] { return Read(entry) == text; }));
    }
}

TEST_F(ScreenReaderTest, KnowsInWhatAControlIsNow)
{
    auto const here = Show(new UI_ControlView, {0, 0, 200, 100});
    auto const there = Show(new UI_ControlView, {200, 0, 200, 100});
    auto const getParent = [&](Object const& object) {
        return GetText(GetPart(GetProperty(object, kAccessible, "Parent"), 0), 1);
    };
    boost::intrusive_ptr<UI_TextButton> const button(new UI_TextButton);
    button->UI_SetLocalRectF({10, 10, 100, 20});
    button->UI_Show(true);
    here->ChildPushBack(button);
    Begin();
    auto const views = GetChildren(Find("panel"));
    auto const seen = GetChildren(views.at(0)).at(0);
    EXPECT_EQ(getParent(seen), views[0].path);
    here->ChildRemove(button);
    there->ChildPushBack(new UI_Checkbox);
    there->ChildPushBack(button);
    EXPECT_EQ(getParent(seen), views[1].path);
    EXPECT_EQ(Print(Ask(seen, kAccessible, "GetIndexInParent")), "(1,)");
}

// It need not have asked for the row around it.
TEST_F(ScreenReaderTest, KnowsThePlaceOfWhatIsUnderThePointer)
{
    auto const list = Show(new UI_ListBox(false, false, false, false), {10, 10, 100, 80});
    list->Init();
    list->AppendItem(L"Take");
    Begin();
    auto const found =
        GetPart(Ask(Find("window 'Shots'"), "org.a11y.atspi.Component", "GetAccessibleAtPoint",
                    g_variant_new("(iiu)", 120, 118, ATSPI_COORD_TYPE_SCREEN)),
            0);
    Object const label = {GetText(found, 0), GetText(found, 1)};
    EXPECT_EQ(Print(Ask(label, kAccessible, "GetIndexInParent")), "(0,)");
    EXPECT_EQ(Read(label), "label 'Take'");
}

// Also where somebody holds the rows for ever, such as another version of the bridge.
TEST_F(ScreenReaderTest, ForgetsWhatIsInLongListsAfterASearch)
{
    constexpr int kRows = 100;
    constexpr int kInView = 10; // at most
    auto const box = Show(new UI_Checkbox, {10, 10, 80, 20});
    auto const list = Show(new UI_ListBox(false, false, false, false), {10, 40, 100, 80});
    list->Init();
    for (int i = 0; i < kRows; ++i)
        list->AppendItem(L"Take");
    Begin();
    auto const seen = Find("check box");
    auto const rows = FindInside(atk_get_root(), ATK_ROLE_LIST_BOX);
    std::vector<Held> held;
    static std::map<AtkRole, int> known;
    known.clear();
    auto const count = [](AtkRole role, Held const& object) {
        auto const forget = [](void* number, GObject*) { --*static_cast<int*>(number); };
        g_object_weak_ref(G_OBJECT(object.get()), forget, &++known[role]);
    };
    for (int i = 0; i < kRows; ++i) {
        held.push_back(GetChild(rows, i));
        auto const label = GetChild(held.back(), 0);
        EXPECT_STREQ(atk_object_get_name(label.get()), "Take");
        count(ATK_ROLE_LIST_ITEM, held.back());
        count(ATK_ROLE_LABEL, label);
    }

    secondsAhead += 10;
    box->SetValue(kCheckboxOn);
    EXPECT_TRUE(Hears(seen, "StateChanged checked 1 "));
    EXPECT_EQ(known[ATK_ROLE_LABEL], kRows) << "The reader may come back to them.";
    secondsAhead += 10;
    EXPECT_TRUE(RealDeskTest::Await([] { return known[ATK_ROLE_LABEL] <= kInView; }));
    EXPECT_EQ(known[ATK_ROLE_LIST_ITEM], kRows);
    EXPECT_STREQ(atk_object_get_name(GetChild(held.back(), 0).get()), "Take");
    held.clear();
    EXPECT_LE(known[ATK_ROLE_LIST_ITEM], kInView);
}

// Whoever has things read aloud that lie under the pointer never asks a row for what is in it.
TEST_F(ScreenReaderTest, ForgetsWhatPeoplePointedAtInALongList)
{
    constexpr int kRows = 100;
    constexpr int kInView = 10; // at most
    auto const list = Show(new UI_ListBox(false, false, false, false), {10, 40, 100, 80});
    list->Init();
    for (int i = 0; i < kRows; ++i)
        list->AppendItem(L"Take");
    Begin();
    Find("list box");
    auto const shots = GetChild(Held(ATK_OBJECT(g_object_ref(atk_get_root()))), 0);
    static std::set<GObject*> known;
    for (int i = 0; i < kRows; ++i) {
        list->SelectItem(i, /*replace=*/true, /*select=*/true); // which scrolls
        Held const label(atk_component_ref_accessible_at_point(
            ATK_COMPONENT(shots.get()), 30, 80, ATK_XY_WINDOW));
        EXPECT_STREQ(atk_object_get_name(label.get()), "Take");
        auto const forget = [](void*, GObject* object) { known.erase(object); };
        if (known.insert(G_OBJECT(label.get())).second)
            g_object_weak_ref(G_OBJECT(label.get()), forget, nullptr);
    }
    EXPECT_GT(known.size(), kRows / 2);
    secondsAhead += 20;
    EXPECT_TRUE(RealDeskTest::Await([] { return known.size() <= kInView; })) << known.size();
}

TEST_F(ScreenReaderTest, HearsOfTheNextControlThoughSomebodyHeldTheLast)
{
    Begin();
    auto old = Show(new UI_Checkbox, {10, 10, 80, 20});
    auto held = FindInside(atk_get_root(), ATK_ROLE_CHECK_BOX);
    auto const gone = Find("check box");
    content->ChildRemove(old);
    old.reset();
    EXPECT_TRUE(Hears(gone, "StateChanged defunct 1 "));
    auto const box = Show(new UI_Checkbox, {10, 10, 80, 20});
    auto const seen = Find("check box");
    held.reset();
    box->SetValue(kCheckboxOn);
    EXPECT_TRUE(Hears(seen, "StateChanged checked 1 "));
}

// Some ask for all rows of a long list to read a few.
TEST_F(ScreenReaderTest, ReadsNoRowBeforeSomebodyAsksWhatItSays)
{
    auto const tree = Show(new UI_MultiColumnTree(1), {10, 10, 200, 100});
    tree->Init(Flags<ULong32>());
    tree->SetWantsKeyboardFocus(true);
    int reads = 0;
    tree->SetAccessibleCellDataFunction(Callback([&](TreeRowP const&, ULong32) {
        ++reads;
        return UTF16String(L"Take");
    }));
    for (int i = 0; i < 3; ++i)
        tree->CreateAndAppendRow(nullptr, /*noLayout=*/false, /*isOpen=*/true);
    Begin();
    auto const seen = Find("tree");
    auto const rows = GetChildren(seen);
    Ask(seen, kAccessible, "GetChildren");
    EXPECT_EQ(reads, 0);
    EXPECT_EQ(Read(rows.at(0)), "tree item 'Take'");
    tree->UI_GainKeyboardFocus(ui::kFocusAdvance);
    Run("xdotool key Down Down");
    EXPECT_TRUE(Hears(rows.at(1), "StateChanged focused 1 "));
}

// A playlist goes from one to the next, and somebody asks in the evening.
TEST_F(ScreenReaderTest, AsksForFewOfTheRowsThatHadTheKeysSinceTheLastQuestion)
{
    struct List : UI_ListBox {
        List()
            : UI_ListBox(false, false, false, false)
        {
        }
        bool Acc_GetChildCount(ULong32& count) const override
        {
            ++questions;
            return UI_ListBox::Acc_GetChildCount(count);
        }
        mutable int questions = 0;
    };
    auto const list = Show(new List, {10, 10, 100, 80});
    list->Init();
    list->SetWantsKeyboardFocus(true);
    for (int i = 0; i < 100; ++i)
        list->AppendItem(L"Take");
    Begin(/*listens=*/false);
    list->UI_GainKeyboardFocus(ui::kFocusAdvance);
    for (int i = 0; i < 10'000; ++i)
        list->SelectItem(i % 100, /*replace=*/true, /*select=*/true);
    list->questions = 0;
    Ask(program, kAccessible, "GetRoleName");
    EXPECT_LT(list->questions, 1000);
}

TEST_F(ScreenReaderTest, GivesAllItemsOfALongPopupAtOnce)
{
    constexpr int kItems = 60'000; // AT-SPI may give no more than 65,536
    std::vector<PopupItemDescriptor> items = {L"First", L""};
    for (int i = 1; i < kItems; ++i)
        items.emplace_back(L"Take " + std::to_wstring(i));
    auto const popup = Show(new UI_Popup, {10, 10, 100, 20});
    popup->SetItems(items);
    popup->SetValue(kItems);
    Begin();
    auto const seen = Find("combo box");
    auto const children = GetPart(Ask(seen, kAccessible, "GetChildren"), 0);
    EXPECT_EQ(g_variant_n_children(children.get()), std::size_t{kItems});
    EXPECT_EQ(Print(GetProperty(seen, kSelection, "NSelectedChildren")), "(<1>,)");
    auto const item =
        GetPart(Ask(seen, kSelection, "GetSelectedChild", g_variant_new("(i)", 0)), 0);
    EXPECT_EQ(Read({GetText(item, 0), GetText(item, 1)}), "list item 'Take 59999' selected");
}

// Nobody but the search has these items.
TEST_F(ScreenReaderTest, FindsItemsInASearch)
{
    auto const popup = Show(new UI_Popup, {10, 10, 100, 20});
    popup->SetItems({L"Play", L"Pause", L"Stop"});
    Begin(/*listens=*/false);
    auto const found = GetPart(Ask(Find("combo box"), kCollection, "GetMatches",
                                   g_variant_new_parsed("((@ai [], 1, @a{ss} {}, 1, @ai [], 1, "
                                                        "@as [], 1, false), @u 1, 0, true)")),
        0);
    std::vector<std::string> items;
    for (std::size_t i = 0; i < g_variant_n_children(found.get()); ++i) {
        auto const each = GetPart(found, i);
        items.push_back(Read({GetText(each, 0), GetText(each, 1)}));
    }
    EXPECT_THAT(
        items, testing::ElementsAre("list item 'Play'", "list item 'Pause'", "list item 'Stop'"));
}

TEST_F(ScreenReaderTest, OutlivesASearchThroughAHundredThousandRows)
{
    constexpr int kRows = 5'000; // in each tree
    for (int i = 0; i < 20; ++i) {
        auto const tree = Show(new UI_MultiColumnTree(1), {10, 10, 200, 100});
        tree->Init(Flags<ULong32>());
        for (int row = 0; row < kRows; ++row)
            tree->CreateAndAppendRow(nullptr, /*noLayout=*/true, /*isOpen=*/false);
        tree->LayoutAfterInsertRow(nullptr, /*noSort=*/true);
    }
    Begin(/*listens=*/false);
    EXPECT_FALSE(Ask(program, kCollection, "GetMatches", // also when nobody has asked for the tree
        g_variant_new_parsed("((@ai [], 0, @a{ss} {}, 0, @ai [], 0, @as [], 0, false), "
                             "@u 1, 0, true)")));
    auto const seen = Find("panel");
    auto const rows = GetChildren(seen).back();
    auto const last =
        GetPart(Ask(rows, kAccessible, "GetChildAtIndex", g_variant_new("(i)", kRows - 1)), 0);
    Ask(program, kCollection, "GetMatchesTo",
        g_variant_new_parsed("(%o, (@ai [], 0, @a{ss} {}, 0, @ai [], 0, @as [], 0, false), "
                             "@u 1, @u 2, false, 0, true)",
            GetText(last, 1).c_str()));
    EXPECT_EQ(Print(Ask(seen, kAccessible, "GetRoleName")), "('panel',)");
}

TEST_F(ScreenReaderTest, AnswersAnyNumberAtOnce)
{
    constexpr char const* kAction = "org.a11y.atspi.Action";
    constexpr char const* kComponent = "org.a11y.atspi.Component";
    constexpr char const* kEditableText = "org.a11y.atspi.EditableText";
    constexpr char const* kText = "org.a11y.atspi.Text";
    struct {
        char const *interface, *question, *arguments;
    } const questions[] = {
        {kAccessible, "GetChildAtIndex", "i"},
        {kAction, "GetName", "i"},
        {kAction, "GetKeyBinding", "i"},
        {kComponent, "Contains", "iiu"},
        {kComponent, "GetAccessibleAtPoint", "iiu"},
        {kSelection, "GetSelectedChild", "i"},
        {kSelection, "IsChildSelected", "i"},
        {kSelection, "SelectChild", "i"},
        {kSelection, "DeselectSelectedChild", "i"},
        {kSelection, "DeselectChild", "i"},
        {kText, "GetText", "ii"},
        {kText, "GetCharacterAtOffset", "i"},
        {kText, "GetTextBeforeOffset", "iu"},
        {kText, "GetTextAtOffset", "iu"},
        {kText, "GetTextAfterOffset", "iu"},
        {kText, "GetStringAtOffset", "iu"},
        {kText, "GetAttributeRun", "ib"},
        {kText, "GetCharacterExtents", "iu"},
        {kText, "GetRangeExtents", "0iu"},
        {kText, "GetBoundedRanges", "00iiuuu"},
        {kText, "GetOffsetAtPoint", "iiu"},
        {kText, "GetSelection", "i"},
        {kText, "SetSelection", "iii"},
        {kText, "AddSelection", "ii"},
        {kText, "SetCaretOffset", "i"},
        {kEditableText, "InsertText", "isi"},
        {kEditableText, "DeleteText", "ii"},
    };
    auto const fill = [](char kind, gint32 number) {
        return kind == 'i' ? g_variant_new_int32(number)
            : kind == '0'  ? g_variant_new_int32(0)
            : kind == 'u'  ? g_variant_new_uint32(0)
            : kind == 'b'  ? g_variant_new_boolean(TRUE)
                           : g_variant_new_string(" ");
    };
    auto const field = Show(new UI_TextEdit, {10, 10, 200, 20});
    field->SetValue(UTF16String(50'000, L' ') + UTF16String(50'000, L'a')); // no piece ends soon
    Show(new UI_Slider(kSliderPointsDown), {10, 40, 100, 20})->SetExtent({0, 100});
    auto const popup = Show(new UI_Popup, {120, 40, 100, 20});
    popup->SetItems({L"Play", L"Stop"});
    auto const list = Show(new UI_ListBox(false, false, false, false), {10, 70, 100, 80});
    list->Init();
    list->AppendItem(L"Take");
    Begin();
    field->UI_GainKeyboardFocus(ui::kFocusAdvance);
    for (auto const* const role : {"window", "entry", "slider", "combo box", "list box"}) {
        auto const object = Find(role);
        auto const interfaces = Print(Ask(object, kAccessible, "GetInterfaces"));
        auto const has = [&](char const* interface) {
            return interfaces.find(interface) != std::string::npos;
        };
        for (auto const& [interface, question, arguments] : questions)
            for (gint32 const number : {G_MININT32, -1, 5, G_MAXINT32}) {
                if (!has(interface))
                    continue;
                std::vector<GVariant*> values;
                for (char const kind : std::string(arguments))
                    values.push_back(fill(kind, number));
                Ask(object, interface, question, g_variant_new_tuple(values.data(), values.size()));
                if (HasFailure())
                    FAIL() << role << ' ' << number;
            }
        for (double const number : {-1e308, 1e308, std::nan(""), HUGE_VAL})
            if (has(kValue))
                Ask(object, "org.freedesktop.DBus.Properties", "Set",
                    g_variant_new("(ssv)", kValue, "CurrentValue", g_variant_new_double(number)));
    }
    EXPECT_EQ(Read(Find("slider")), "slider '' = 100");
}

// It asks for the list of all objects first of all, and goes on asking, so that what opened is gone
// before it gets into that list.
TEST_F(ScreenReaderTest, HearsOfAllObjectsAlsoWhenSomeHaveClosed)
{
    constexpr int kTexts = 700; // more than are compared at once
    for (int i = 0; i < kTexts; ++i)
        Show(new UI_StaticText, {10.f * (i % 30), 10.f * (i / 30), 10, 10})->SetValue(L"x");
    Begin();
    auto const panel = Find("panel");
    auto const count = [&] {
        auto const all =
            Ask({program.program, "/org/a11y/atspi/cache"}, "org.a11y.atspi.Cache", "GetItems");
        return static_cast<int>(g_variant_n_children(GetPart(all, 0).get()));
    };
    for (int round = 0; round < 10; ++round) {
        auto field = Show(new UI_TextEdit, {100, 10, 200, 20});
        Ask(panel, kAccessible, "GetChildren");
        for (int i = 0; i < 10; ++i)
            Call(panel, kAccessible, "GetState");
        Ask(panel, kAccessible, "GetState");
        content->ChildRemove(field);
        field.reset();
        EXPECT_GE(count(), kTexts);
    }
}

// A reader goes on asking for what it knew.
TEST_F(ScreenReaderTest, AsksForWhatIsGone)
{
    auto const panel = Show(new ui::UI_SubView, {0, 0, 400, 200});
    std::vector<std::string> names;
    for (int i = 0; i < 10; ++i) {
        boost::intrusive_ptr<UI_TextButton> const button(new UI_TextButton);
        button->UI_SetLocalRectF({10, 20.0f * i, 100, 18});
        button->UI_Show(true);
        button->SetLabelText(L"Close");
        button->NotifyWhenChanged(Callback([&] { panel->DeleteChildren(); }));
        panel->ChildPushBack(button);
    }
    Begin();
    auto const parent = Find("panel");
    auto const buttons = GetChildren(parent);
    EXPECT_EQ(buttons.size(), 10u);
    Act(buttons[3]);
    EXPECT_TRUE(Hears(buttons[9], "StateChanged defunct 1 "));
    for (auto const& button : buttons)
        for (auto const* const question : {"GetRoleName", "GetState", "GetChildren"})
            Ask(button, kAccessible, question);
    EXPECT_THAT(GetChildren(parent), testing::IsEmpty());
}

TEST_F(ScreenReaderTest, HearsThatAFieldGaveUpTheKeys)
{
    auto const field = Show(new UI_TextEdit, {100, 10, 200, 20});
    Begin();
    field->UI_GainKeyboardFocus(ui::kFocusAdvance);
    auto const entry = Find("entry");
    Run("xdotool key a");
    EXPECT_TRUE(Hears(entry, "TextCaretMoved  1 "));
    Run("xdotool key Return");
    EXPECT_TRUE(Hears(entry, "StateChanged focused 0 "));
    EXPECT_EQ(Read(entry), "entry '' = a");
    field->SetValue(L""); // and the caret stood behind the letter
    EXPECT_TRUE(Await([&] { return Read(entry) == "entry '' = "; }));
    auto const selected =
        Ask(entry, "org.a11y.atspi.Text", "GetSelection", g_variant_new("(i)", 0));
    EXPECT_EQ(Print(selected), "(0, 0)");
}

TEST_F(ScreenReaderTest, HearsTheItemsOfADrawnMenu)
{
    auto const popup = Show(new UI_Popup, {100, 10, 120, 22});
    popup->SetItems({L"Play", L"Pause", L"", L"Stop"});
    popup->SetValue(0);
    popup->SetWantsKeyboardFocus(true);
    popup->SetShouldUseCustomDrawnMenu(true);
    Begin();
    popup->UI_GainKeyboardFocus(ui::kFocusAdvance);
    Run("xdotool key space");
    Object pause;
    EXPECT_TRUE(Await([&] { return !(pause = Find("menu item 'Pause'")).path.empty(); }));
    Run("xdotool key Down Down");
    EXPECT_TRUE(Hears(pause, "StateChanged focused 1 "));
    EXPECT_EQ(ReadAll(Find("menu")),
        "menu ''\n"
        "  check menu item 'Play' checked\n"
        "  menu item 'Pause' focused\n"
        "  separator ''\n"
        "  menu item 'Stop'\n");
    Act(Find("menu item 'Stop'"));
    EXPECT_TRUE(Await([&] { return popup->GetValue() == 3; }));
}

TEST_F(ScreenReaderTest, ReadsAMenuWhileItIsOpen)
{
    constexpr UINT kSave = 7;
    Begin();
    auto* const menu = CreatePopupMenu();
    for (auto const& [command, text] : {std::pair(UINT{5}, L"&Open"), {kSave, L"&Save\tCtrl+S"}}) {
        MENUITEMINFOW item = {};
        item.cbSize = sizeof item;
        item.fMask = MIIM_ID | MIIM_STRING;
        item.wID = command;
        item.dwTypeData = const_cast<wchar_t*>(text);
        InsertMenuItemW(menu, UINT(-1), TRUE, &item);
    }
    CheckMenuItem(menu, kSave, MF_CHECKED);
    auto* const owner = Make(L"owner", WS_POPUP, {600, 100, 700, 200});
    std::vector<std::string> read;
    whileOpen = [&] {
        read.push_back(ReadAll(Find("menu")));
        if (read.size() == 2)
            return Act(Find("check menu item 'Save'"));
        PostMessageW(owner, WM_KEYDOWN, VK_DOWN, 0);
        PostMessageW(owner, WM_APP, 0, 0);
    };
    PostMessageW(owner, WM_APP, 0, 0);
    EXPECT_EQ(TrackPopupMenu(menu, TPM_RETURNCMD, 600, 300, 0, owner, nullptr), BOOL{kSave});
    EXPECT_THAT(read,
        testing::ElementsAre(
            "menu '' focused\n  menu item 'Open'\n  check menu item 'Save' checked\n",
            "menu ''\n  menu item 'Open' focused\n  check menu item 'Save' checked\n"));
    DestroyMenu(menu);
}

// It takes connections yet.
TEST_F(ScreenReaderTest, ABusThatHangsLeavesWindowsAlive)
{
    Begin(/*listens=*/false);
    auto const answer =
        AskOther({"org.freedesktop.DBus", "/org/freedesktop/DBus"}, "org.freedesktop.DBus",
            "GetConnectionUnixProcessID", g_variant_new("(s)", "org.freedesktop.DBus"));
    auto const bus = static_cast<pid_t>(g_variant_get_uint32(GetPart(answer, 0).get()));
    kill(bus, SIGSTOP);
    Program host({GetHost("plain")});
    Run("xdotool search --sync --onlyvisible --name 'platform layer'; sleep 1;"
        " wmctrl -c 'platform layer'");
    EXPECT_TRUE(RealDeskTest::Await([&] { return host.HasEnded(); }));
    kill(bus, SIGCONT);
}

} // namespace
} // namespace zylui::controls
