#include "platform/atspi/readers.h"

#include "platform/accessibility/window_object.h"
#include "platform/atspi/node.h"
#include "platform/user/window_internal.h"

#include <atk-bridge.h>
#include <atspi/atspi.h>
#include <dbus/dbus.h>
#include <xkbcommon/xkbcommon.h>

#include <algorithm>
#include <atomic>
#include <chrono>
#include <cstring>
#include <deque>
#include <optional>
#include <utility>
#include <vector>

namespace platform {
namespace {

std::deque<std::function<void()>>& GetDeeds()
{
    static auto& deeds = *new std::deque<std::function<void()>>;
    return deeds;
}

LRESULT RunDeed(HWND window, UINT message, WPARAM wParam, LPARAM lParam)
{
    if (message != WM_APP)
        return DefWindowProcW(window, message, wParam, lParam);
    auto const deed = std::move(GetDeeds().front());
    GetDeeds().pop_front();
    deed();
    return 0;
}

HWND OpenReceiver()
{
    WNDCLASSW type = {};
    type.lpszClassName = L"ScreenReaders";
    type.lpfnWndProc = RunDeed;
    RegisterClassW(&type);
    return CreateWindowExW(
        0, type.lpszClassName, nullptr, 0, 0, 0, 0, 0, HWND_MESSAGE, nullptr, nullptr, nullptr);
}

// What hears of all keys first
struct KeyListener {
    AtkKeySnoopFunc function = nullptr;
    gpointer data = nullptr;
    bool isNew = false; // and has not heard yet where the keys are
} keyListener;

// Where questions come in, to be answered on the main thread. A host may run GLib's default one on
// another.
GMainContext* GetContext()
{
    static auto* const context = g_main_context_new();
    return context;
}

std::atomic<bool> isOpen{false};

// The bridge begins in the default context, so it is opened by whoever runs that.
gboolean OpenBridge(void*)
{
    if (atk_bridge_adaptor_init(nullptr, nullptr) == 0) {
        atk_bridge_set_event_context(GetContext());
        isOpen = true;
        g_main_context_wakeup(GetContext());
    }
    return G_SOURCE_REMOVE;
}

constexpr char const* kApplication = "org.a11y.atspi.Application";

// Those that can be set are numbers.
bool SetsPropertyToOtherType(DBusMessage* question)
{
    if (!dbus_message_has_signature(question, "ssv"))
        return true;
    char const* interface;
    DBusMessageIter argument, value;
    dbus_message_iter_init(question, &argument);
    dbus_message_iter_get_basic(&argument, &interface);
    dbus_message_iter_next(&argument);
    dbus_message_iter_next(&argument);
    dbus_message_iter_recurse(&argument, &value);
    bool const isWhole = std::strcmp(interface, kApplication) == 0;
    return dbus_message_iter_get_arg_type(&value) != (isWhole ? DBUS_TYPE_INT32 : DBUS_TYPE_DOUBLE);
}

// The bridge ends the program over a piece of text of a kind that it does not know, over a property
// set to another type than its own, and over the place of an object that somebody claims to have in
// a window of theirs. It never answers who searches in an unknown order, nor who calls the
// application itself. Among many objects its search takes minutes, or all of the stack.
// Readers of ordinary users would come past this by a socket of the program's own, so they don't
// learn its address and ask by the bus.
bool IsBeyondTheBridge(DBusMessage* question)
{
    auto const asks = [&](char const* interface, char const* name) {
        return dbus_message_is_method_call(question, interface, name);
    };
    auto const getKind = [&](int place) { // among the arguments
        DBusMessageIter argument;
        dbus_message_iter_init(question, &argument);
        for (int i = 0; i < place; ++i)
            dbus_message_iter_next(&argument);
        dbus_uint32_t kind = 0;
        if (dbus_message_iter_get_arg_type(&argument) == DBUS_TYPE_UINT32)
            dbus_message_iter_get_basic(&argument, &kind);
        return kind;
    };
    if (dbus_message_has_interface(question, kApplication)
        || dbus_message_has_interface(question, "org.a11y.atspi.Socket"))
        return true;
    if (asks(DBUS_INTERFACE_PROPERTIES, "Set"))
        return SetsPropertyToOtherType(question);
    if (asks("org.a11y.atspi.Text", "GetStringAtOffset"))
        return getKind(1) > ATSPI_TEXT_GRANULARITY_PARAGRAPH;
    constexpr std::size_t kMany = 30'000;
    constexpr char const* kCollection = "org.a11y.atspi.Collection";
    if (asks(kCollection, "GetMatchesFrom") || asks(kCollection, "GetMatchesTo"))
        return getKind(3) > ATSPI_Collection_TREE_INORDER || Node::HasMoreThan(kMany);
    return asks(kCollection, "GetMatches") && Node::HasMoreThan(kMany);
}

DBusHandlerResult Refuse(DBusConnection* bus, DBusMessage* question, void*)
{
    if (!IsBeyondTheBridge(question))
        return DBUS_HANDLER_RESULT_NOT_YET_HANDLED;
    auto* const answer = dbus_message_new_error(question, DBUS_ERROR_NOT_SUPPORTED, nullptr);
    dbus_connection_send(bus, answer, nullptr);
    dbus_message_unref(answer);
    return DBUS_HANDLER_RESULT_HANDLED;
}

class Readers : public ScreenReaders {
public:
    Readers()
    {
        dbus_connection_add_filter(atspi_get_a11y_bus(), Refuse, nullptr, nullptr);
        SetWinEventListener([this](DWORD event, HWND window, LONG object, LONG child) {
            if (event == EVENT_OBJECT_FOCUS && IsWindow(window))
                mFocused.push_back({window, object, child});
            if (mFocused.size() > kMostFocused)
                mFocused.pop_front();
            bool const isSelection =
                event == EVENT_OBJECT_SELECTION || event == EVENT_OBJECT_SELECTIONWITHIN;
            if (isSelection && IsWindow(window) && IsListening())
                mSelected = {window, object, child};
        });
    }

    void Serve() override
    {
        g_main_context_iteration(nullptr, /*may_block=*/false); // unless the host runs it
        if (!isOpen || !g_main_context_pending(GetContext()))
            return;
        Compare(/*isNew=*/false);
        g_main_context_iteration(GetContext(), /*may_block=*/false);
        Node::TellDifferences();
    }

    bool HandleKey(Key const& key) override
    {
        if (!keyListener.function)
            return false;
        char name[64];
        bool const isCharacter = g_unichar_isgraph(xkb_keysym_to_utf32(key.symbol));
        (isCharacter ? xkb_keysym_to_utf8 : xkb_keysym_get_name)(key.symbol, name, sizeof name);
        AtkKeyEventStruct event = {key.isDown ? ATK_KEY_EVENT_PRESS : ATK_KEY_EVENT_RELEASE,
            key.modifiers, key.symbol, static_cast<int>(std::strlen(name)), name,
            static_cast<guint16>(key.code), key.time};
        return keyListener.function(&event, keyListener.data);
    }

    // Who begins to listen names one kind of event after the other.
    void TellChanges() override
    {
        bool const isBeginning = keyListener.isNew && g_main_context_pending(GetContext());
        if (IsListening() && !isBeginning)
            Compare(std::exchange(keyListener.isNew, false));
    }

    int Wait(pollfd* sources, std::size_t count, int milliseconds) override
    {
        std::vector<pollfd> all(sources, sources + count);
        auto const limit = [&](int longest) {
            if (longest >= 0 && (milliseconds < 0 || milliseconds > longest))
                milliseconds = longest;
        };
        std::vector<GMainContext*> held; // until then other threads wake them
        for (auto* const context : {GetContext(), g_main_context_default()}) {
            if (!g_main_context_acquire(context))
                continue;
            held.push_back(context);
            int priority;
            int patience;
            g_main_context_prepare(context, &priority);
            auto const start = all.size();
            auto const needed = g_main_context_query(context, priority, &patience, nullptr, 0);
            all.resize(start + static_cast<std::size_t>(needed));
            g_main_context_query(context, priority, &patience,
                reinterpret_cast<GPollFD*>(all.data() + start), needed);
            limit(patience);
        }
        if (!Node::IsRoundOver() && IsListening())
            limit(static_cast<int>(kPause.count()));
        int const ready = poll(all.data(), all.size(), milliseconds);
        std::for_each(held.begin(), held.end(), g_main_context_release);
        std::copy_n(all.begin(), count, sources);
        return ready;
    }

private:
    using Clock = std::chrono::steady_clock;

    // Between comparisons of many objects, for the program itself
    static constexpr std::chrono::milliseconds kPause{20};

    // A list may play for a day in the background before somebody asks.
    static constexpr std::size_t kMostFocused = 100;

    struct Focus {
        HWND window;
        LONG object, child;
        Ref<Node> node = nullptr;
        HWND top = GetTopLevel(*FindWindow(window)).handle;
    };

    // They listen for keys, too. Others only ask now and then, or have gone.
    static bool IsListening() { return keyListener.function; }

    void Compare(bool isNew) // who listens
    {
        if (isNew)
            mActive = nullptr;
        // While the program only waits, nothing changes but what readers ask for.
        bool const hasGoneOn = std::exchange(mTurn, CountTurns()) != CountTurns();
        if (hasGoneOn || isNew) {
            Node::BeginRound();
            Node::GetProgram()->Compare(); // its windows
            FollowActivation();
            FollowFocus(isNew);
            if (auto const selected = std::exchange(mSelected, std::nullopt))
                TellSelection(*selected);
        }
        // A reader that goes through a long list wakes the program for each row.
        if (Node::IsRoundOver() || Clock::now() < mCompared + kPause)
            return;
        Node::CompareSome();
        mCompared = Clock::now();
    }

    void FollowActivation()
    {
        auto* const active = GetActiveWindow();
        if (active == mActive)
            return;
        auto const tell = [](HWND window, char const* signal) {
            auto const node = IsWindow(window) ? Node::Find(window, OBJID_CLIENT) : nullptr;
            if (!node)
                return;
            node->Compare();
            g_signal_emit_by_name(node->GetAtk(), signal);
        };
        tell(std::exchange(mActive, active), "deactivate");
        tell(active, "activate");
    }

    void FollowFocus(bool isNew)
    {
        auto const focused = FindFocused();
        auto const before = std::exchange(Node::focused, focused);
        if (before && before != focused)
            before->Compare();
        if (focused)
            focused->Compare();
        if (focused && focused == before && isNew)
            atk_object_notify_state_change(focused->GetAtk(), ATK_STATE_FOCUSED, TRUE);
    }

    static void TellSelection(Focus const& selected)
    {
        if (auto const node = Node::Find(selected.window, selected.object, selected.child))
            node->TellSelection();
    }

    // Lists also tell of a row that the program selects while people are elsewhere. An open menu
    // has the keys, though its window is never active.
    Ref<Node> FindFocused()
    {
        if (!mActive)
            return nullptr;
        std::vector<Focus> last; // of each window
        for (auto each = mFocused.rbegin(); each != mFocused.rend(); ++each) {
            bool const isKnown = std::any_of(last.begin(), last.end(), [&](Focus const& later) {
                return later.top == each->top
                    && (later.object == OBJID_MENU) == (each->object == OBJID_MENU);
            });
            if (!each->node || !each->node->IsAlive())
                each->node = Node::FindWithKeys(each->window, each->object, each->child);
            if (!isKnown && each->node && each->node->HasKeys())
                last.push_back(*each);
        }
        mFocused.assign(last.rbegin(), last.rend());
        for (auto const& each : last) {
            auto const top = FindWindow(each.top);
            if (top && (each.top == mActive || top->IsEx(WS_EX_NOACTIVATE)))
                return each.node;
        }
        return Node::FindFocused();
    }

    std::deque<Focus> mFocused; // as events told, the last one last
    std::optional<Focus> mSelected; // the last row, or list, that told of another selection
    HWND mActive = nullptr;
    unsigned mTurn = CountTurns() - 1; // of the program, behind which all was compared last
    Clock::time_point mCompared; // the last time
};

} // namespace

void Post(std::function<void()> deed)
{
    static auto* const receiver = OpenReceiver();
    GetDeeds().push_back(std::move(deed));
    PostMessageW(receiver, WM_APP, 0, 0);
}

bool ConnectToScreenReaders()
{
    return atspi_get_a11y_bus(); // which keeps the connection
}

ScreenReaders* OpenScreenReaders()
{
    auto* const util = ATK_UTIL_CLASS(g_type_class_ref(ATK_TYPE_UTIL));
    static auto* const program = Node::GetProgram()->GetAtk();
    util->get_root = [] { return program; };
    util->add_key_event_listener = [](AtkKeySnoopFunc function, gpointer data) {
        keyListener = {function, data, /*isNew=*/true};
        return 1u;
    };
    util->remove_key_event_listener = [](guint) { keyListener = {}; };
    util->get_toolkit_name = [] { return "zylui"; };
    util->get_toolkit_version = [] { return "1"; };
    auto* const readers = new Readers;
    g_main_context_invoke(nullptr, OpenBridge, nullptr);
    return readers;
}

} // namespace platform
