// The other program tells where it drags its data and in which forms it has them. It is asked for
// the best one as soon as it comes over a window, since only the data show who would take them.

#include "platform/desktop/drops.h"

#include "platform/base/releaser.h"
#include "platform/base/text.h"
#include "platform/desktop/drag_words.h"
#include "platform/desktop/selection.h"
#include "zylui/platform/base/file_names.h"

#include <X11/Xatom.h>

#include <glib.h>

#include <algorithm>
#include <chrono>
#include <list>
#include <utility>

namespace platform {
namespace {

using Clock = std::chrono::steady_clock;
using Milliseconds = std::chrono::milliseconds;

constexpr Milliseconds kRestInterval{50}; // lists scroll on while the pointer rests at their edge

std::array<Atom, kDragWords> words;

std::wstring ReadPaths(std::string const& addresses)
{
    std::wstring paths;
    for (std::size_t start = 0; start < addresses.size();) {
        auto const end = std::min(addresses.find_first_of("\r\n", start), addresses.size());
        auto const address = addresses.substr(start, end - start);
        std::unique_ptr<char, Releaser<g_free>> const path(
            g_filename_from_uri(address.c_str(), nullptr, nullptr));
        if (path)
            paths += FromFileName(path.get()) + L'\0';
        start = end + 1;
    }
    return paths;
}

using Step = XDrops::Step;

struct Drag {
    ::Window source, target;
    std::vector<Atom> forms; // of use, the best first
    Time time = CurrentTime; // of its last word
    POINT position = {};
    Step::Kind state = Step::kMoved; // until it has left or is dropped
    ::Window question = 0; // for the data
};

class AskedDrops : public XDrops {
public:
    AskedDrops(Display* windows, Display* own)
        : mWindows(windows)
        , mDisplay(own)
        , mReader(own)
    {
    }

    void AllowDrops(::Window window) override
    {
        SetProperty(mWindows, window, words[kAware], XA_ATOM, std::vector{kDragVersion});
    }
    void Handle(XClientMessageEvent const& message) override;
    int GetConnection() const override { return ConnectionNumber(mDisplay.get()); }
    int GetWait() override;
    std::optional<Step> Poll() override;
    void Answer(bool takes) override;

private:
    void Listen();
    void Enter(XClientMessageEvent const& message);
    std::vector<Atom> FindForms(XClientMessageEvent const& enter) const;
    void Ask(Drag& drag);
    Question::State GetState(Drag const& drag) const;
    void LoseSource(::Window source);

    Drag* FindNews();
    std::optional<Step> Begin(Drag& drag);
    Step GoOn();
    void Reply(Drag const& drag, DragWord word, bool takes) const;
    void Refuse(Drag& drag);
    void Leave(Drag& drag);
    void End(Drag& drag);

    Display* const mWindows; // where they were made
    OwnDisplay const mDisplay;
    SelectionReader mReader;
    // The last one may still move. Those before are dropped, with their data on the way.
    std::list<Drag> mDrags;
    Drag* mKnown = nullptr; // of which was told, until its end is
    Clock::time_point mNextMove; // when to tell where it is, also if it rests
    std::optional<Step::Kind> mAsked; // not answered yet
};

int AskedDrops::GetWait()
{
    if (XEventsQueued(mDisplay.get(), QueuedAlready) > 0 || FindNews())
        return 0;
    if (!mKnown || mAsked)
        return -1;
    auto const left = std::chrono::ceil<Milliseconds>(mNextMove - Clock::now());
    return std::max(static_cast<int>(left.count()), 0);
}

void AskedDrops::Listen()
{
    while (XPending(mDisplay.get())) {
        XEvent event;
        XNextEvent(mDisplay.get(), &event);
        mReader.Handle(event);
        if (event.type == DestroyNotify)
            LoseSource(event.xdestroywindow.window);
    }
}

std::optional<XDrops::Step> AskedDrops::Poll()
{
    Listen();
    auto* const drag = FindNews();
    if (!drag)
        return {};
    return drag == mKnown ? GoOn() : Begin(*drag);
}

// The next drag that there is something to tell of. It is followed to its end before another one.
Drag* AskedDrops::FindNews()
{
    if (mAsked)
        return nullptr;
    if (mKnown) {
        bool const hasNews = mKnown->state != Step::kMoved || Clock::now() >= mNextMove;
        return hasNews ? mKnown : nullptr;
    }
    auto const drag = std::find_if(mDrags.begin(), mDrags.end(), [&](Drag const& each) {
        auto const state = GetState(each);
        return state == Question::kAnswered
            || (state == Question::kRefused && each.state == Step::kDropped);
    });
    return drag == mDrags.end() ? nullptr : &*drag;
}

std::optional<XDrops::Step> AskedDrops::Begin(Drag& drag)
{
    auto const& data = mReader.Find(drag.question)->answer;
    bool const isFiles = drag.forms[0] == words[kFiles];
    Step step = {
        Step::kEntered, drag.position, isFiles, isFiles ? ReadPaths(data) : FromUtf8(data)};
    mReader.Discard(std::exchange(drag.question, 0));
    if (step.data.empty()) { // a web address is no file, say, but a text
        drag.forms.erase(drag.forms.begin());
        if (!drag.forms.empty())
            Ask(drag);
        else
            Refuse(drag);
        return Poll();
    }
    mKnown = &drag;
    mNextMove = Clock::now() + kRestInterval;
    mAsked = step.kind;
    return step;
}

XDrops::Step AskedDrops::GoOn()
{
    Step const step = {mKnown->state, mKnown->position};
    mNextMove = Clock::now() + kRestInterval;
    if (step.kind == Step::kLeft)
        End(*mKnown);
    else
        mAsked = step.kind;
    return step;
}

void AskedDrops::Answer(bool takes)
{
    if (std::exchange(mAsked, {}) == Step::kDropped) {
        Reply(*mKnown, kFinished, takes);
        End(*mKnown);
    } else if (mKnown->state != Step::kDropped) {
        Reply(*mKnown, kStatus, takes);
    }
}

void AskedDrops::Handle(XClientMessageEvent const& message)
{
    auto const type = message.message_type;
    auto const end = words.begin() + kToTargetEnd;
    if (std::find(words.begin(), end, type) == end)
        return;
    auto const* const values = message.data.l;
    if (type == words[kEnter])
        return Enter(message);
    if (mDrags.empty() || mDrags.back().state != Step::kMoved
        || mDrags.back().source != static_cast<::Window>(values[0]))
        return;

    auto& drag = mDrags.back();
    if (type == words[kLeave]) {
        Leave(drag);
    } else if (type == words[kPosition]) {
        drag.position = {
            static_cast<int>(values[2] >> 16 & 0xFFFF), static_cast<int>(values[2] & 0xFFFF)};
        mNextMove = {}; // at once
        drag.time = static_cast<Time>(values[3]);
        if (!drag.forms.empty() && !drag.question && &drag != mKnown)
            Ask(drag);
        // Who would take it shows when the data are here. A quick hand has let go by then.
        if (&drag != mKnown)
            Reply(drag, kStatus, /*takes=*/!drag.forms.empty());
    } else {
        drag.time = static_cast<Time>(values[2]);
        drag.state = Step::kDropped;
        if (drag.forms.empty())
            Refuse(drag);
        else if (GetState(drag) == Question::kRefused) // as some programs do until the drop
            Ask(drag);
    }
}

void AskedDrops::Enter(XClientMessageEvent const& message)
{
    auto const source = static_cast<::Window>(message.data.l[0]);
    XSync(mDisplay.get(), /*discard=*/False); // it may have the number of one that has gone
    Listen();
    if (!mDrags.empty() && mDrags.back().state == Step::kMoved)
        Leave(mDrags.back()); // without a word
    XSelectInput(mDisplay.get(), source, StructureNotifyMask); // it may end
    mDrags.push_back({source, message.window, FindForms(message)});
}

// Up to three are in the message itself.
std::vector<Atom> AskedDrops::FindForms(XClientMessageEvent const& enter) const
{
    std::vector<unsigned long> offered(enter.data.l + 2, enter.data.l + 5);
    if (enter.data.l[1] & 1) {
        auto const source = static_cast<::Window>(enter.data.l[0]);
        offered = ReadNumbers(ReadProperty(mDisplay.get(), source, words[kTypeList]).bytes);
    }
    std::vector<Atom> forms;
    std::copy_if(words.begin() + kFiles, words.end(), std::back_inserter(forms),
        [&](Atom form) { return std::count(offered.begin(), offered.end(), form) > 0; });
    return forms;
}

void AskedDrops::Ask(Drag& drag)
{
    mReader.Discard(drag.question);
    drag.question = mReader.Ask(words[kSelection], drag.forms[0], drag.time);
    XFlush(mDisplay.get());
}

Question::State AskedDrops::GetState(Drag const& drag) const
{
    auto const* const question = mReader.Find(drag.question);
    return question ? question->state : Question::kOpen;
}

// What it dropped counts as far as it has arrived.
void AskedDrops::LoseSource(::Window source)
{
    for (auto drag = mDrags.begin(); drag != mDrags.end();) {
        auto& each = *drag++;
        bool const hasArrived = &each == mKnown || GetState(each) == Question::kAnswered;
        if (each.source == source && !(each.state == Step::kDropped && hasArrived))
            Leave(each);
    }
}

void AskedDrops::Refuse(Drag& drag)
{
    bool const isDropped = drag.state == Step::kDropped;
    Reply(drag, isDropped ? kFinished : kStatus, /*takes=*/false);
    if (isDropped)
        End(drag);
}

void AskedDrops::Leave(Drag& drag)
{
    if (&drag == mKnown)
        drag.state = Step::kLeft;
    else
        End(drag);
}

void AskedDrops::End(Drag& drag)
{
    if (&drag == mKnown)
        mKnown = nullptr;
    mReader.Discard(drag.question);
    mDrags.remove_if([&](Drag const& each) { return &each == &drag; });
}

void AskedDrops::Reply(Drag const& drag, DragWord word, bool takes) const
{
    auto const action = static_cast<long>(takes ? words[kCopy] : None);
    auto const target = static_cast<long>(drag.target);
    Tell(mDisplay.get(), drag.source, words[word],
        word == kStatus ? Message{target, takes, 0, 0, action} : Message{target, takes, action});
}

} // namespace

std::unique_ptr<XDrops> OpenXDrops(Display* display)
{
    auto* const own = OpenDisplay(DisplayString(display));
    if (!own)
        return nullptr;
    words = GetAtoms(own, kDragWordTexts);
    return std::make_unique<AskedDrops>(display, own);
}

} // namespace platform
