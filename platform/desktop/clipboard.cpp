// The clipboard of an X server. Whoever wants the data asks the owner for it, under one of the
// names that the owner lists, and finds it on a window of his own.

#include "platform/desktop/clipboard.h"

#include "platform/base/text.h"
#include "platform/desktop/selection.h"
#include "platform/desktop/x11.h"

#include <X11/Xatom.h>
#include <X11/extensions/Xfixes.h>

#include <algorithm>
#include <array>
#include <chrono>
#include <cstdlib>

namespace platform {
namespace {

using Clock = std::chrono::steady_clock;
using Milliseconds = std::chrono::milliseconds;

// How long this program stands still for another one that is busy or hangs.
constexpr Milliseconds kPatience{500}; // without a sign of life
constexpr Milliseconds kLongestWait{3000}; // for all pieces

enum Name {
    kTargets,
    kTimestamp,
    kUtf8String, // the names of a text, the best first
    kUtf8Text,
    kLatin1Text,
    kTextNamesEnd,
    kClipboard = kTextNamesEnd,
    kManager,
    kSaveAll,
    kNames
};
constexpr std::array<char const*, kNames> kNameTexts = {"TARGETS", "TIMESTAMP", "UTF8_STRING",
    "text/plain;charset=utf-8", "STRING", "CLIPBOARD", "CLIPBOARD_MANAGER", "SAVE_TARGETS"};

std::string ToLatin1(std::wstring const& text)
{
    std::string result(text.size(), '?');
    std::transform(text.begin(), text.end(), result.begin(),
        [](wchar_t unit) { return unit < 0x100 ? static_cast<char>(unit) : '?'; });
    return result;
}

std::wstring FromLatin1(std::string const& text)
{
    auto const* const units = reinterpret_cast<unsigned char const*>(text.data());
    return {units, units + text.size()};
}

class ServedClipboard : public XClipboard {
public:
    explicit ServedClipboard(Display* display);

    void Offer(TextSource text) override;
    bool IsOurs() override;
    bool HasText() override;
    std::optional<std::wstring> GetText() override;

    int GetConnection() const override { return ConnectionNumber(mDisplay.get()); }
    void Serve() override;
    void HandOver() override;

private:
    Time GetTime();
    void CatchUp();
    void SetOwner(::Window owner);

    ::Window Ask(Atom target);
    Question const* WaitForAnswer(::Window window);
    Atom FindTextName();

    OwnDisplay const mDisplay;
    std::array<Atom, kNames> const mAtoms;
    SelectionReader mReader;
    SelectionGiver mGiver;
    int mOwnerChanged = 0; // the number of that event
    ::Window const mWindow; // the owner when the clipboard is ours
    ::Window mOwner;
    TextSource mText; // as offered last
    Clock::duration mDistance{0}; // of the server: how long it takes to answer

    ::Window mNamesQuestion = 0; // what the other owner offers, once that was of interest
};

ServedClipboard::ServedClipboard(Display* display)
    : mDisplay(display)
    , mAtoms(GetAtoms(display, kNameTexts))
    , mReader(display)
    , mGiver(display)
    , mWindow(mReader.MakeWindow())
{
    int unused;
    XFixesQueryExtension(display, &mOwnerChanged, &unused);
    mOwnerChanged += XFixesSelectionNotify;
    XFixesSelectSelectionInput(display, mWindow, mAtoms[kClipboard],
        XFixesSetSelectionOwnerNotifyMask | XFixesSelectionWindowDestroyNotifyMask
            | XFixesSelectionClientCloseNotifyMask);
    mOwner = XGetSelectionOwner(display, mAtoms[kClipboard]);
}

// The server settles by its own clock who copied last.
Time ServedClipboard::GetTime()
{
    auto const asked = Clock::now();
    XChangeProperty(
        mDisplay.get(), mWindow, mAtoms[kTimestamp], XA_INTEGER, 32, PropModeAppend, nullptr, 0);
    XEvent event;
    XWindowEvent(mDisplay.get(), mWindow, PropertyChangeMask, &event);
    mDistance = Clock::now() - asked;
    return event.xproperty.time;
}

void ServedClipboard::Offer(TextSource text)
{
    // Registered this late, it is called before what the text is made of ends.
    static ServedClipboard* last = nullptr;
    last = this;
    [[maybe_unused]] static int const failed = std::atexit([] { last->HandOver(); });

    mText = std::move(text);
    std::vector<Atom> names;
    if (mText)
        names.assign(mAtoms.begin() + kUtf8String, mAtoms.begin() + kTextNamesEnd);
    auto const give = [text = mText, latin1 = mAtoms[kLatin1Text]](
                          Atom name) { return name == latin1 ? ToLatin1(text()) : ToUtf8(text()); };
    auto const now = GetTime();
    mGiver.Offer(names, give, now);
    XSetSelectionOwner(mDisplay.get(), mAtoms[kClipboard], mWindow, now);
    CatchUp();
}

// A clipboard manager keeps it, where there is one.
void ServedClipboard::HandOver()
{
    if (!IsOurs() || !mText || !XGetSelectionOwner(mDisplay.get(), mAtoms[kManager]))
        return;
    auto const window = mReader.Ask(mAtoms[kManager], mAtoms[kSaveAll], GetTime());
    WaitForAnswer(window);
    mReader.Drop(window);
}

bool ServedClipboard::IsOurs()
{
    CatchUp();
    return mOwner == mWindow;
}

bool ServedClipboard::HasText()
{
    return IsOurs() ? mText != nullptr : FindTextName() != 0;
}

std::optional<std::wstring> ServedClipboard::GetText()
{
    if (!HasText())
        return {};
    if (mOwner == mWindow)
        return TextSource(mText)(); // a copy, since it may offer something else
    auto const name = FindTextName();
    auto const window = Ask(name);
    std::optional<std::wstring> text;
    if (auto const* const question = WaitForAnswer(window))
        text =
            name == mAtoms[kLatin1Text] ? FromLatin1(question->answer) : FromUtf8(question->answer);
    mReader.Drop(window);
    return text;
}

void ServedClipboard::CatchUp()
{
    XSync(mDisplay.get(), /*discard=*/False);
    Serve();
}

void ServedClipboard::Serve()
{
    while (XPending(mDisplay.get())) {
        XEvent event;
        XNextEvent(mDisplay.get(), &event);
        mReader.Take(event);
        mGiver.Take(event);
        if (event.type == mOwnerChanged) {
            auto const& change = reinterpret_cast<XFixesSelectionNotifyEvent const&>(event);
            SetOwner(change.subtype == XFixesSetSelectionOwnerNotify ? change.owner : None);
        }
    }
}

void ServedClipboard::SetOwner(::Window owner)
{
    mOwner = owner;
    mNamesQuestion = 0;
    mReader.DropAll();
}

::Window ServedClipboard::Ask(Atom target)
{
    return mReader.Ask(mAtoms[kClipboard], target, GetTime());
}

// Null when there is none.
Question const* ServedClipboard::WaitForAnswer(::Window window)
{
    auto const distance = kWaysOfAnAnswer * mDistance;
    auto const end = Clock::now() + kLongestWait + distance;
    for (;;) {
        Serve();
        auto const* const question = mReader.Find(window);
        if (!question)
            return nullptr; // the owner has changed
        if (question->state == Question::kAnswered)
            return question;
        if (question->state == Question::kRefused
            || !AwaitEvents(
                mDisplay.get(), std::min(end, question->lastSign + kPatience + distance)))
            return nullptr;
    }
}

// The best one under which the owner offers a text, 0 for none. As long as one that hangs has not
// told, nobody waits for it again.
Atom ServedClipboard::FindTextName()
{
    if (!mNamesQuestion) {
        mNamesQuestion = Ask(mAtoms[kTargets]);
        WaitForAnswer(mNamesQuestion);
    }
    auto const* const question = mReader.Find(mNamesQuestion);
    if (!question)
        return 0;
    auto const offered = ReadNumbers(question->answer);
    auto const* const best = mAtoms.data() + kUtf8String;
    auto const* const noName = mAtoms.data() + kTextNamesEnd;
    auto const* const name = std::find_first_of(best, noName, offered.begin(), offered.end());
    return name == noName ? 0 : *name;
}

} // namespace

std::unique_ptr<XClipboard> OpenXClipboard(char const* name)
{
    auto* const display = OpenDisplay(name);
    return display ? std::make_unique<ServedClipboard>(display) : nullptr;
}

} // namespace platform
