#include "platform/desktop/input_method.h"

#include "platform/base/releaser.h"
#include "platform/base/text.h"

#include <poll.h>
#include <xcb-imdkit/encoding.h>
#include <xcb-imdkit/imclient.h>

#include <algorithm>
#include <cstdlib>
#include <utility>

namespace platform {
namespace {

template <typename T> using Freed = std::unique_ptr<T, Releaser<std::free>>;

constexpr std::chrono::milliseconds kPatience(100);

} // namespace

InputMethod::InputMethod(
    Display* display, Reports& reports, std::function<void(XKeyEvent const&)> giveBack)
    : mDisplay(display)
    , mReports(reports)
    , mGiveBack(std::move(giveBack))
    , mConnection(xcb_connect(DisplayString(display), /*screen=*/nullptr), xcb_disconnect)
    , mRelay(display, mConnection.get())
    , mServer(xcb_xim_create(mConnection.get(), DefaultScreen(display), /*name=*/nullptr),
          xcb_xim_destroy)
{
    xcb_compound_text_init();
    xcb_xim_set_use_utf8_string(mServer.get(), true);

    xcb_xim_im_callback calls = {};
    calls.set_event_mask = [](auto*, auto context, auto wished, auto, void* self) {
        if (auto* const method = Find(self, context))
            method->mWishedKeys = wished;
    };
    calls.forward_event = [](auto*, auto, auto* key, void* self) {
        auto& method = *static_cast<InputMethod*>(self);
        XKeyEvent event = {};
        event.type = key->response_type & 0x7F;
        event.display = method.mDisplay;
        event.time = key->time;
        event.keycode = key->detail;
        event.state = key->state;
        method.NoteAnswer();
        if (event.time == method.mAsked)
            method.mAsked = method.mUnanswered = 0;
        method.mGiveBack(event);
    };
    calls.commit_string = [](auto*, auto context, auto, char* text, auto size, auto*, auto,
                              void* self) {
        if (auto* const method = Find(self, context)) {
            method->NoteAnswer();
            method->mReports.PushText(method->Read(text, size));
        }
    };
    calls.preedit_draw = [](auto*, auto context, auto* change, void* self) {
        if (auto* const method = Find(self, context))
            method->ChangeDraft(*change);
    };
    calls.preedit_done = [](auto*, auto context, void* self) {
        if (auto* const method = Find(self, context))
            method->EndDraft();
    };
    calls.disconnected = [](auto*, void* self) { static_cast<InputMethod*>(self)->Lose(); };
    xcb_xim_set_im_callback(mServer.get(), &calls, this);

    auto const opened = [](auto*, void* self) { static_cast<InputMethod*>(self)->mIsOpen = true; };
    xcb_xim_open(mServer.get(), opened, /*auto_connect=*/true, this);
}

InputMethod* InputMethod::Find(void* self, Context context)
{
    auto* const method = static_cast<InputMethod*>(self);
    return context == method->mContext && !method->mIsSpent ? method : nullptr;
}

void InputMethod::BeginAnew()
{
    mIsSpent = mHasFocus; // an unused one serves the next window as well
    ReturnWaiting();
    EndDraft();
}

void InputMethod::SetWritingPlace(std::optional<POINT> place)
{
    if (!place)
        ReturnWaiting();
    else if (!mPlace || mPlace->x != place->x || mPlace->y != place->y)
        mIsPlaceTold = false;
    mPlace = place;
}

// Asks one question after another: the library may leave lying what comes before an answer.
void InputMethod::Proceed()
{
    if (!mIsOpen || mIsAsked)
        return;
    auto* const server = mServer.get();
    if (mContext && mIsSpent) {
        auto const ended = [](auto*, auto, void* self) {
            auto& method = *static_cast<InputMethod*>(self);
            method.mContext = 0;
            method.mIsAsked = false;
        };
        mIsAsked = xcb_xim_destroy_ic(server, mContext, ended, this);
    } else if (!mContext) {
        auto const made = [](auto*, auto context, void* self) {
            auto& method = *static_cast<InputMethod*>(self);
            method.mContext = context;
            method.mIsAsked = false;
            if (!context)
                method.Lose();
        };
        mIsSpent = false;
        mAsked = 0;
        mUnanswered = 0;
        mIsPlaceTold = false;
        mHasFocus = false;
        mWishedKeys = KeyPressMask | KeyReleaseMask; // until it says otherwise
        std::uint32_t const style = XCB_IM_PreeditCallbacks | XCB_IM_StatusNothing;
        auto const screen = static_cast<std::uint32_t>(DefaultRootWindow(mDisplay));
        mIsAsked = xcb_xim_create_ic(server, made, this, XCB_XIM_XNInputStyle, &style,
            XCB_XIM_XNClientWindow, &screen, XCB_XIM_XNFocusWindow, &screen, nullptr);
    } else if (mPlace && (mHasFocus || !mWaiting.empty())) {
        // Candidates are shown where a context tells that has the focus by then.
        if (!std::exchange(mHasFocus, true))
            xcb_xim_set_ic_focus(server, mContext);
        if (!std::exchange(mIsPlaceTold, true))
            return TellPlace(*mPlace);
        for (auto const& key : std::exchange(mWaiting, {}))
            Forward(key);
    }
}

void InputMethod::TellPlace(POINT place)
{
    xcb_point_t const spot = {
        static_cast<std::int16_t>(place.x), static_cast<std::int16_t>(place.y)};
    auto const attributes =
        xcb_xim_create_nested_list(mServer.get(), XCB_XIM_XNSpotLocation, &spot, nullptr);
    Freed<std::uint8_t> const data(attributes.data);
    auto const placed = [](auto*, auto, void* self) {
        static_cast<InputMethod*>(self)->mIsAsked = false;
    };
    mIsAsked = xcb_xim_set_ic_values(
        mServer.get(), mContext, placed, this, XCB_XIM_XNPreeditAttributes, &attributes, nullptr);
}

void InputMethod::Handle(XKeyEvent const& key)
{
    if (!mIsOpen || !mPlace) {
        mGiveBack(key);
        return;
    }
    mWaiting.push_back(key);
    Proceed();
}

void InputMethod::Forward(XKeyEvent const& key)
{
    if (!(mWishedKeys & (key.type == KeyPress ? KeyPressMask : KeyReleaseMask))) {
        mGiveBack(key);
        return;
    }
    mAsked = key.time;
    if (!mUnanswered++)
        mHeard = Clock::now();
    xcb_key_press_event_t event = {};
    event.response_type = static_cast<std::uint8_t>(key.type);
    event.detail = static_cast<xcb_keycode_t>(key.keycode);
    event.time = static_cast<xcb_timestamp_t>(key.time);
    event.root = event.event = static_cast<xcb_window_t>(key.root);
    event.state = static_cast<std::uint16_t>(key.state);
    event.same_screen = 1;
    xcb_xim_forward_event(mServer.get(), mContext, &event);
}

void InputMethod::ReturnWaiting()
{
    for (auto const& key : std::exchange(mWaiting, {}))
        mGiveBack(key);
}

int InputMethod::GetConnection() const
{
    return xcb_get_file_descriptor(mConnection.get());
}

void InputMethod::Listen()
{
    for (;;) {
        Proceed();
        xcb_flush(mConnection.get()); // which may read events, too
        Freed<xcb_generic_event_t> const event(xcb_poll_for_event(mConnection.get()));
        if (!event && !AwaitAnswer())
            return;
        if (event && !mRelay.Handle(*event))
            xcb_xim_filter_event(mServer.get(), event.get());
    }
}

void InputMethod::NoteAnswer()
{
    mHeard = Clock::now();
    mUnanswered = std::max(mUnanswered - 1, 0);
}

// Some keys have no answer, and some methods hang: neither is waited for again until something has
// come.
bool InputMethod::IsAnswering() const
{
    return mUnanswered && Clock::now() - mHeard < kPatience;
}

// A program that is never idle would come to one key for each picture that it paints.
bool InputMethod::AwaitAnswer() const
{
    auto const left =
        std::chrono::ceil<std::chrono::milliseconds>(mHeard + kPatience - Clock::now());
    pollfd source = {GetConnection(), POLLIN, 0};
    return IsAnswering() && poll(&source, 1, static_cast<int>(left.count())) > 0;
}

std::wstring InputMethod::Read(char const* text, std::size_t size) const
{
    bool const isUtf8 = xcb_xim_get_encoding(mServer.get()) == XCB_XIM_UTF8_STRING;
    Freed<char> const converted(isUtf8 ? nullptr : xcb_compound_text_to_utf8(text, size, nullptr));
    auto result = isUtf8 ? FromUtf8({text, size}) : FromUtf8(converted ? converted.get() : "");
    auto const isControl = [](wchar_t unit) { return unit < L' ' || unit == 0x7F; };
    result.erase(std::remove_if(result.begin(), result.end(), isControl), result.end());
    return result;
}

void InputMethod::ChangeDraft(xcb_im_preedit_draw_fr_t const& change)
{
    constexpr std::uint32_t kNoText = 1, kNoColours = 2;
    bool const hasText = !(change.status & kNoText);
    if (!hasText && !(change.status & kNoColours))
        return; // only the colours change
    NoteAnswer();
    auto const first = std::min<std::size_t>(change.chg_first, mDraft.size());
    auto const* const text = reinterpret_cast<char const*>(change.preedit_string);
    mDraft.replace(first, change.chg_length,
        hasText ? Read(text, change.length_of_preedit_string) : std::wstring());
    mReports.Push(Reports::Event::Type::Draft).text = mDraft;
}

void InputMethod::EndDraft()
{
    if (!std::exchange(mDraft, {}).empty())
        mReports.Push(Reports::Event::Type::Draft);
}

// The next server will be heard of. What people have begun to write stays.
void InputMethod::Lose()
{
    mIsOpen = false;
    mIsAsked = false;
    mContext = 0;
    if (!std::exchange(mDraft, {}).empty())
        mReports.Push(Reports::Event::Type::DraftEnd);
    ReturnWaiting();
}

} // namespace platform
