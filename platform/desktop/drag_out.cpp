// This program tells the window under the pointer what it has and where, and hears whether that
// would take it. Whoever takes it reads the data, and says when he is done.

#include "platform/desktop/drag_out.h"

#include "platform/base/releaser.h"
#include "platform/base/text.h"
#include "platform/desktop/drag_words.h"
#include "platform/desktop/selection.h"
#include "zylui/platform/base/file_names.h"

#include <X11/Xatom.h>

#include <glib.h>

#include <algorithm>
#include <optional>
#include <utility>

namespace platform {
namespace {

// With the other program, after people have let go: until it says whether it takes the data,
// without which they are lost, and until it has them, which some never tell.
constexpr Patience kPatienceForWord{std::chrono::seconds(5), std::chrono::seconds(5)};
constexpr Patience kPatienceForEnd{std::chrono::seconds(1), std::chrono::seconds(3)};

std::string ToAddresses(std::wstring const& paths)
{
    std::string addresses;
    auto const names = ToFileName(paths);
    for (std::size_t start = 0, end; start < names.size(); start = end + 1) {
        end = std::min(names.find('\0', start), names.size());
        std::unique_ptr<char, Releaser<g_free>> const address(
            g_filename_to_uri(names.c_str() + start, nullptr, nullptr));
        if (address)
            addresses += std::string(address.get()) + "\r\n";
    }
    return addresses;
}

class ToldDragOut : public XDragOut {
public:
    explicit ToldDragOut(Display* display)
        : mDisplay(display)
        , mWords(GetAtoms(display, kDragWordTexts))
        , mGiver(display)
        , mWindow(XCreateSimpleWindow(display, DefaultRootWindow(display), -1, -1, 1, 1, 0, 0, 0))
    {
    }

    void Begin(Source text, Source paths) override;
    bool MoveTo(POINT position) override;
    void Leave() override;
    bool Drop() override;
    void End() override;

    int GetConnection() const override { return ConnectionNumber(mDisplay.get()); }
    void Serve() override;

private:
    void Offer();
    ::Window FindTarget(POINT position) const;
    void SetTarget(::Window target);
    void TellPosition();
    void Tell(DragWord word, std::array<long, 4> const& values = {}) const;

    OwnDisplay const mDisplay;
    std::array<Atom, kDragWords> const mWords;
    SelectionGiver mGiver;
    ::Window const mWindow; // the source, as others know it
    Source mText, mPaths;
    std::vector<Atom> mForms;

    ::Window mTarget = 0;
    std::optional<POINT> mPosition; // where it was last
    bool mHasMoved = false; // since the target was told
    bool mIsAsked = false; // and has not answered yet
    bool mTakes = false;
    bool mIsDropped = false; // and not taken yet
};

void ToldDragOut::Begin(Source text, Source paths)
{
    mText = std::move(text);
    mPaths = std::move(paths);
    mTakes = mIsDropped = false;
    mForms.clear();
    if (mPaths)
        mForms.push_back(mWords[kFiles]);
    if (mText)
        mForms.insert(mForms.end(), {mWords[kUtf8String], mWords[kUtf8Text]});
    Offer();
    SetProperty(mDisplay.get(), mWindow, mWords[kTypeList], XA_ATOM, mForms);
    XSetSelectionOwner(mDisplay.get(), mWords[kSelection], mWindow, CurrentTime);
    XFlush(mDisplay.get());
}

void ToldDragOut::Offer()
{
    auto const give = [text = mText, paths = mPaths, files = mWords[kFiles]](Atom form) {
        return form == files ? ToAddresses(paths()) : ToUtf8(text());
    };
    mGiver.Offer(mForms, give, CurrentTime);
}

::Window ToldDragOut::FindTarget(POINT position) const
{
    return FindWindowAt(mDisplay.get(), position.x, position.y, [this](::Window window) {
        return ReadProperty(mDisplay.get(), window, mWords[kAware]).type != None;
    });
}

bool ToldDragOut::MoveTo(POINT position)
{
    if (!mPosition || position.x != mPosition->x || position.y != mPosition->y) {
        auto const target = FindTarget(position);
        if (target != mTarget)
            SetTarget(target);
        mPosition = position;
        mHasMoved = true;
    }
    Serve();
    TellPosition();
    return mTakes;
}

void ToldDragOut::SetTarget(::Window target)
{
    if (mTarget)
        Tell(kLeave);
    mTarget = target;
    mIsAsked = mTakes = mIsDropped = false;
    if (!mTarget)
        return;
    std::array<long, 4> values = {
        long{kDragVersion} << 24, 0, 0, 0}; // there are no more than three
    std::copy(mForms.begin(), mForms.end(), values.begin() + 1);
    Tell(kEnter, values);
}

void ToldDragOut::TellPosition()
{
    if (!mTarget || mIsAsked || !std::exchange(mHasMoved, false))
        return;
    mIsAsked = true;
    Tell(kPosition,
        {0, mPosition->x << 16 | mPosition->y, CurrentTime, static_cast<long>(mWords[kCopy])});
}

void ToldDragOut::Tell(DragWord word, std::array<long, 4> const& values) const
{
    Message message = {static_cast<long>(mWindow)};
    std::copy(values.begin(), values.end(), message.begin() + 1);
    platform::Tell(mDisplay.get(), mTarget, mWords[word], message);
}

void ToldDragOut::Leave()
{
    SetTarget(0);
    mPosition.reset();
}

// Whoever has not taken yet what was dropped may still ask for it.
void ToldDragOut::End()
{
    if (mIsDropped)
        return;
    mGiver.Offer({}, {}, CurrentTime);
    mText = mPaths = {};
    XSetSelectionOwner(mDisplay.get(), mWords[kSelection], None, CurrentTime);
    XFlush(mDisplay.get());
}

bool ToldDragOut::Drop()
{
    // A quick hand has let go before the other program could say whether it takes the data.
    WaitUntil(mDisplay.get(), kPatienceForWord, [&] {
        Serve();
        return !mTarget || (!mIsAsked && !mHasMoved);
    });
    if (mIsAsked || !mTakes) {
        Leave();
        return false;
    }
    // The other program may want the data later than their owner keeps them.
    for (auto* const source : {&mText, &mPaths}) {
        if (*source)
            *source = [data = std::make_shared<std::wstring>((*source)())] { return *data; };
    }
    Offer();
    mIsDropped = true;
    Tell(kDrop, {0, CurrentTime});
    WaitUntil(mDisplay.get(), kPatienceForEnd, [&] {
        Serve();
        return !mIsDropped;
    });
    bool const isTaken = !mIsDropped && mTakes;
    mTarget = 0;
    mPosition.reset();
    return isTaken;
}

void ToldDragOut::Serve()
{
    while (XPending(mDisplay.get())) {
        XEvent event;
        XNextEvent(mDisplay.get(), &event);
        mGiver.Handle(event);
        auto const& message = event.xclient;
        if (event.type != ClientMessage || static_cast<::Window>(message.data.l[0]) != mTarget)
            continue;
        mTakes = message.data.l[1] & 1;
        if (message.message_type == mWords[kStatus]) {
            mIsAsked = false;
            TellPosition();
        } else if (message.message_type == mWords[kFinished]) {
            mIsDropped = false;
        }
    }
}

} // namespace

std::unique_ptr<XDragOut> OpenXDragOut(char const* name)
{
    auto* const display = OpenDisplay(name);
    return display ? std::make_unique<ToldDragOut>(display) : nullptr;
}

} // namespace platform
