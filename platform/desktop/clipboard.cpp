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

namespace platform {
namespace {

using std::chrono::milliseconds;
using std::chrono::seconds;

constexpr Patience kUsualPatience{milliseconds(500), seconds(3)};
// Many make the file of a picture only when somebody wants it.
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
    bool Has(Form form) override { return FindName(form) != None; }
    std::optional<std::string> Get(Form form) override;

    int GetConnection() const override { return ConnectionNumber(mDisplay.get()); }
    void Serve() override;
    void HandOver() override;

private:
    void CatchUp();
    void SetOwner(::Window owner);

    ::Window Ask(Atom target);
    Question const* WaitForAnswer(::Window window, Patience const& patience = kUsualPatience);
    Atom FindName(Form form);
    std::string Give(Atom name) const;

    OwnDisplay const mDisplay;
    std::array<Atom, kNames> const mAtoms;
    SelectionReader mReader;
    SelectionGiver mGiver;
    int mOwnerChanged = 0; // the number of that event
    ::Window const mWindow; // the owner when the clipboard is ours
    ::Window mOwner;
    std::vector<Atom> mOffered; // last
    Source mSource; // of that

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
    auto const name = FindName(form);
    if (!name)
        return {};
    if (mOwner == mWindow)
        return Give(name);
    auto const window = Ask(name);
    auto const& patience = form == kText ? kUsualPatience : kPatienceForPictures;
    std::optional<std::string> data;
    if (auto const* const question = WaitForAnswer(window, patience))
        data = name == mAtoms[kLatin1Text] ? FromLatin1(question->answer) : question->answer;
    mReader.Drop(window);
    return data;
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
    return mReader.Ask(mAtoms[kClipboard], target, ReadClock(mDisplay.get(), mWindow));
}

// Null when there is none.
Question const* ServedClipboard::WaitForAnswer(::Window window, Patience const& patience)
{
    Question const* question;
    WaitUntil(mDisplay.get(), patience, [&] {
        Serve();
        question = mReader.Find(window);
        return !question || question->IsOver(); // or the owner has changed
    });
    return question && question->state == Question::kAnswered ? question : nullptr;
}

// The best one under which the owner offers that form, or none. As long as one that hangs has not
// told, nobody waits for it again.
Atom ServedClipboard::FindName(Form wanted)
{
    bool const isOurs = IsOurs();
    if (!isOurs && !mNamesQuestion) {
        mNamesQuestion = Ask(mAtoms[kTargets]);
        WaitForAnswer(mNamesQuestion);
    }
    auto const* const question = mReader.Find(mNamesQuestion);
    auto const offered = isOurs ? mOffered
        : question              ? ReadNumbers(question->answer)
                                : std::vector<Atom>();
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
