// The clipboard of an X server. Whoever wants the data asks the owner for it, under one of the
// names that the owner lists, and finds it on a window of his own.

#include "platform/desktop/clipboard.h"

#include "platform/base/text.h"
#include "platform/desktop/selection.h"
#include "platform/desktop/x11.h"

#include <X11/extensions/Xfixes.h>

#include <algorithm>
#include <array>
#include <chrono>
#include <cstdlib>
#include <map>

namespace platform {
namespace {

using Clock = std::chrono::steady_clock;
using std::chrono::milliseconds;
using std::chrono::seconds;

// Menus look what there is. Whoever pastes a text has asked for it, which a remote desktop may have
// to fetch over a slow line, and many make the file of a picture only then.
constexpr Patience kPatienceForNames{seconds(1), seconds(3)};
constexpr Patience kPatienceForText{seconds(5), seconds(30)};
constexpr Patience kPatienceForPictures{seconds(10), seconds(30)};
constexpr Patience kPatienceAtTheEnd{milliseconds(500), seconds(30)};

enum Name {
    kTargets,
    kClipboard,
    kManager,
    kSaveAll,
    kUtf8String,
    kUtf8Text,
    kLatin1Text,
    kPngFile,
    kBitmapFile,
    kNames
};
constexpr std::array<char const*, kNames> kNameTexts = {"TARGETS", "CLIPBOARD", "CLIPBOARD_MANAGER",
    "SAVE_TARGETS", "UTF8_STRING", "text/plain;charset=utf-8", "STRING", "image/png", "image/bmp"};

// By what names others know a form, the best first
constexpr std::pair<Name, Clipboard::Form> kShared[] = {
    {kUtf8String, Clipboard::kText},
    {kUtf8Text, Clipboard::kText},
    {kLatin1Text, Clipboard::kText},
    {kPngFile, Clipboard::kPng},
    {kBitmapFile, Clipboard::kBitmap},
};

std::string ToLatin1(std::string const& text)
{
    auto const wide = FromUtf8(text);
    std::string result(wide.size(), '?');
    std::transform(wide.begin(), wide.end(), result.begin(),
        [](wchar_t unit) { return unit < 0x100 ? static_cast<char>(unit) : '?'; });
    return result;
}

std::string FromLatin1(std::string const& text)
{
    auto const* const units = reinterpret_cast<unsigned char const*>(text.data());
    return ToUtf8(std::wstring(units, units + text.size()));
}

class ServedClipboard : public XClipboard {
public:
    explicit ServedClipboard(Display* display);

    void Offer(std::vector<Form> const& forms, Source source) override;
    bool IsOurs() override;
    bool Has(Form form) override { return FindName(form, kPatienceForNames) != None; }
    std::optional<std::string> Get(Form form) override;

    int GetConnection() const override { return ConnectionNumber(mDisplay.get()); }
    void Serve() override;
    void HandOver() override;

private:
    void CatchUp();
    void SetOwner(::Window owner);

    std::optional<std::string> Ask(Atom target, Patience const& patience);
    Atom FindName(Form form, Patience const& patience);
    std::string Give(Atom name) const;

    OwnDisplay const mDisplay;
    std::array<Atom, kNames> const mAtoms;
    SelectionReader mReader;
    SelectionGiver mGiver;
    int mOwnerChanged = 0; // the number of that event, if the server tells
    ::Window const mWindow; // the owner when the clipboard is ours
    ::Window mOwner;
    std::vector<Atom> mOffered; // last
    Source mSource; // of that

    unsigned mCopies = 0; // that were noticed
    std::map<Atom, ::Window> mAsked; // of the last one, by what its owner was asked for
};

ServedClipboard::ServedClipboard(Display* display)
    : mDisplay(display)
    , mAtoms(GetAtoms(display, kNameTexts))
    , mReader(display)
    , mGiver(display)
    , mWindow(mReader.MakeWindow())
{
    int first, unused;
    if (XFixesQueryExtension(display, &first, &unused)) {
        mOwnerChanged = first + XFixesSelectionNotify;
        XFixesSelectSelectionInput(display, mWindow, mAtoms[kClipboard],
            XFixesSetSelectionOwnerNotifyMask | XFixesSelectionWindowDestroyNotifyMask
                | XFixesSelectionClientCloseNotifyMask);
    }
    mOwner = XGetSelectionOwner(display, mAtoms[kClipboard]);
}

void ServedClipboard::Offer(std::vector<Form> const& forms, Source source)
{
    // Registered this late, it is called before what the data are made of ends.
    static ServedClipboard* last = nullptr;
    last = this;
    [[maybe_unused]] static int const failed = std::atexit([] { last->HandOver(); });

    mSource = std::move(source);
    mOffered.clear();
    for (auto const& [name, form] : kShared) {
        if (std::count(forms.begin(), forms.end(), form))
            mOffered.push_back(mAtoms[name]);
    }
    auto const now = ReadClock(mDisplay.get(), mWindow);
    mGiver.Offer(
        mOffered, [this](Atom name) { return Give(name); }, now);
    XSetSelectionOwner(mDisplay.get(), mAtoms[kClipboard], mWindow, now);
    CatchUp();
}

std::string ServedClipboard::Give(Atom name) const
{
    auto const source = mSource; // a copy, since it may offer something else
    auto const shared = std::find_if(std::begin(kShared), std::end(kShared),
        [&](auto const& each) { return mAtoms[each.first] == name; });
    auto data = source(shared->second);
    return shared->first == kLatin1Text ? ToLatin1(data) : data;
}

// A clipboard manager keeps it, where there is one.
void ServedClipboard::HandOver()
{
    if (!IsOurs() || mOffered.empty() || !XGetSelectionOwner(mDisplay.get(), mAtoms[kManager]))
        return;
    auto const window =
        mReader.Ask(mAtoms[kManager], mAtoms[kSaveAll], ReadClock(mDisplay.get(), mWindow));
    // Xfce's takes the clipboard over while pieces are still on their way.
    WaitUntil(mDisplay.get(), kPatienceAtTheEnd, [&] {
        Serve();
        return (mOwner != mWindow || mReader.Find(window)->IsOver()) && !mGiver.IsGiving();
    });
    mReader.Discard(window);
}

bool ServedClipboard::IsOurs()
{
    CatchUp();
    return mOwner == mWindow;
}

std::optional<std::string> ServedClipboard::Get(Form form)
{
    auto const& patience = form == kText ? kPatienceForText : kPatienceForPictures;
    auto const name = FindName(form, patience);
    if (!name)
        return {};
    if (mOwner == mWindow)
        return Give(name);
    auto data = Ask(name, patience);
    return data && name == mAtoms[kLatin1Text] ? FromLatin1(*data) : data;
}

void ServedClipboard::CatchUp()
{
    XSync(mDisplay.get(), /*discard=*/False);
    Serve();
    if (!mOwnerChanged) {
        auto const owner = XGetSelectionOwner(mDisplay.get(), mAtoms[kClipboard]);
        if (owner != mOwner)
            SetOwner(owner);
    }
}

void ServedClipboard::Serve()
{
    while (XPending(mDisplay.get())) {
        XEvent event;
        XNextEvent(mDisplay.get(), &event);
        mReader.Handle(event);
        mGiver.Handle(event);
        if (event.type == mOwnerChanged) {
            auto const& change = reinterpret_cast<XFixesSelectionNotifyEvent const&>(event);
            SetOwner(change.subtype == XFixesSetSelectionOwnerNotify ? change.owner : None);
        }
    }
}

void ServedClipboard::SetOwner(::Window owner)
{
    mOwner = owner;
    ++mCopies;
    for (auto const& [target, window] : std::exchange(mAsked, {}))
        mReader.Discard(window);
}

// What the other owner says, or nothing when it refuses or doesn't answer in time. One that hangs
// is not waited for again and again, though what it says later counts. Others copy something else,
// or end, right after they have answered. Before that, the next owner is asked.
std::optional<std::string> ServedClipboard::Ask(Atom target, Patience const& patience)
{
    auto const start = Clock::now();
    for (;;) {
        auto window = std::exchange(mAsked[target], None);
        auto const* question = mReader.Find(window);
        // TightVNC 1.3 doesn't tell of each copy. Then a late answer may be of an older one.
        if (!question || (question->IsOver() && !mOwnerChanged)) {
            mReader.Discard(window);
            window = mReader.Ask(mAtoms[kClipboard], target, ReadClock(mDisplay.get(), mWindow));
            question = mReader.Find(window);
        }
        auto const copy = mCopies;
        auto const waited =
            std::chrono::duration_cast<milliseconds>(Clock::now() - question->asked);
        WaitUntil(mDisplay.get(), {patience.withoutSign - waited, patience.inAll - waited}, [&] {
            Serve();
            return question->IsOver() || (question->state == Question::kOpen && copy != mCopies);
        });

        std::optional<std::string> answer;
        if (question->state == Question::kAnswered)
            answer = question->answer;
        bool const isOver = question->IsOver(), isSame = copy == mCopies;
        bool const isLookedForOften = target == mAtoms[kTargets] && mOwnerChanged;
        if (isSame && (!isOver || isLookedForOften))
            mAsked[target] = window;
        else
            mReader.Discard(window);
        if (isOver || isSame || Clock::now() - start > patience.inAll)
            return answer;
    }
}

// The best one under which the owner offers that form, or none
Atom ServedClipboard::FindName(Form wanted, Patience const& patience)
{
    auto offered = mOffered;
    if (!IsOurs())
        offered = ReadNumbers(Ask(mAtoms[kTargets], patience).value_or(""));
    for (auto const& [name, form] : kShared) {
        if (form == wanted && std::count(offered.begin(), offered.end(), mAtoms[name]))
            return mAtoms[name];
    }
    return None;
}

} // namespace

std::unique_ptr<XClipboard> OpenXClipboard(char const* name)
{
    auto* const display = OpenDisplay(name);
    return display ? std::make_unique<ServedClipboard>(display) : nullptr;
}

} // namespace platform
