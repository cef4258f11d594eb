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

    Question const* Ask(Atom target, Patience const& patience);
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

    std::map<Atom, ::Window> mAsked; // the other owner, by what it was asked for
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
    // Some take the clipboard over while pieces are still on their way.
    WaitUntil(mDisplay.get(), kPatienceAtTheEnd, [&] {
        Serve();
        auto const* const question = mReader.Find(window);
        return (!question || question->IsOver()) && !mGiver.IsGiving();
    });
    mReader.Drop(window);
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
    auto const* const question = Ask(name, patience);
    if (!question)
        return {};
    std::optional<std::string> data;
    if (question->state == Question::kAnswered)
        data = name == mAtoms[kLatin1Text] ? FromLatin1(question->answer) : question->answer;
    mReader.Drop(mAsked[name]);
    return data;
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
    mAsked.clear();
    mReader.DropAll();
}

// What the other owner says, or null when it doesn't in time. One that hangs is not waited for
// again and again, though what it says later counts.
Question const* ServedClipboard::Ask(Atom target, Patience const& patience)
{
    auto& known = mAsked[target];
    if (!mReader.Find(known))
        known = mReader.Ask(mAtoms[kClipboard], target, ReadClock(mDisplay.get(), mWindow));
    auto const window = known; // the owner may change meanwhile
    auto const* question = mReader.Find(window);
    auto const waited = std::chrono::duration_cast<milliseconds>(Clock::now() - question->asked);
    WaitUntil(mDisplay.get(), {patience.withoutSign - waited, patience.inAll - waited}, [&] {
        Serve();
        question = mReader.Find(window);
        return !question || question->IsOver();
    });
    return question && question->IsOver() ? question : nullptr;
}

// The best one under which the owner offers that form, or none
Atom ServedClipboard::FindName(Form wanted, Patience const& patience)
{
    auto offered = mOffered;
    if (!IsOurs()) {
        auto const* const question = Ask(mAtoms[kTargets], patience);
        offered = question ? ReadNumbers(question->answer) : std::vector<Atom>();
        if (question && !mOwnerChanged) // it may copy something else
            mReader.Drop(mAsked[mAtoms[kTargets]]);
    }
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
