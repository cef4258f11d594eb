/*
 * Plays the other program in drag and drop over X11's XDND messages and checks what the drop
 * targets and drag sources of this one make of it. Source drags onto Target, whose calls are noted
 * in Heard; its events are handled while a test polls Serve, mostly through AwaitSteps. The other
 * way, a button press makes InnerDragTest::Answer run DoDragDrop while xdotool moves the pointer.
 * Receiver answers from its own thread, so Stop has to come before its data is read.
 */
#include "RealDeskTest.h"
#include "platform/base/text.h"
#include "platform/ole/objects_internal.h"

#include <X11/Xatom.h>
#include <X11/Xlib.h>

#include <atomic>
#include <map>
#include <thread>

namespace {

// A window of another program, with its own connection.
class OtherWindow {
public:
    OtherWindow(OtherWindow const&) = delete;
    OtherWindow& operator=(OtherWindow const&) = delete;

protected:
    explicit OtherWindow(int x = 0, int y = 0, int size = 1)
    {
        XSetWindowAttributes attributes = {};
        attributes.override_redirect = True; // a panel in front
        attributes.event_mask = PropertyChangeMask;
        mWindow = XCreateWindow(mDisplay, DefaultRootWindow(mDisplay), x, y, size, size, 0,
            CopyFromParent, InputOutput, CopyFromParent, CWOverrideRedirect | CWEventMask,
            &attributes);
    }
    ~OtherWindow() { Close(); }

    // Closing the connection destroys the window and gives up its selections, as when a program
    // dies. mDisplay is null afterwards, so a second call does nothing and Source::Serve returns
    // at once.
    void Close()
    {
        if (mDisplay)
            XCloseDisplay(std::exchange(mDisplay, nullptr));
    }

    Atom GetAtom(std::string const& name) const
    {
        return XInternAtom(mDisplay, name.c_str(), False);
    }
    std::string GetName(Atom atom) const
    {
        std::unique_ptr<char, int (*)(void*)> const name(XGetAtomName(mDisplay, atom), XFree);
        return name.get();
    }

    void Send(::Window target, char const* type, std::array<long, 4> const& values)
    {
        XEvent event = {};
        event.xclient.type = ClientMessage;
        event.xclient.window = target;
        event.xclient.message_type = GetAtom(type);
        event.xclient.format = 32;
        event.xclient.data.l[0] = static_cast<long>(mWindow);
        std::copy(values.begin(), values.end(), event.xclient.data.l + 1);
        XSendEvent(mDisplay, target, False, NoEventMask, &event);
        XFlush(mDisplay);
    }

    Display* mDisplay = XOpenDisplay(nullptr);
    ::Window mWindow = 0;
};

// Drags something out of its window. It answers for each type as GTK does: "text/plain" is ASCII
// there, and what is long comes in pieces.
class Source : public OtherWindow {
public:
    explicit Source(std::map<std::string, std::string> data)
        : mData(std::move(data))
    {
        XSetSelectionOwner(mDisplay, GetAtom("XdndSelection"), mWindow, CurrentTime);
    }

    // Onto the window under the pointer. The window manager may have put it into another one.
    void Enter()
    {
        ::Window root, inner = DefaultRootWindow(mDisplay);
        int x, y, unused;
        unsigned buttons;
        // Goes down from the root, one child under the pointer at a time, until there is none. x
        // and y are relative to the root in each round, so the last ones serve for MoveTo.
        while (inner) {
            mTarget = inner;
            XQueryPointer(mDisplay, mTarget, &root, &inner, &x, &y, &unused, &unused, &buttons);
        }
        // The top byte is the protocol version, 5. The lowest bit stays clear, which says that the
        // types fit into the three places left; a fourth would make at() throw.
        std::array<long, 4> enter = {5L << 24, 0, 0, 0};
        std::size_t place = 1;
        for (auto const& [type, text] : mData)
            enter.at(place++) = static_cast<long>(GetAtom(type.c_str()));
        Send(mTarget, "XdndEnter", enter);
        MoveTo(x, y);
    }
    // Both coordinates share one long: 200, 300 becomes 200 * 65536 + 300 = 13107500. The message
    // alone moves; the real pointer stays where it is.
    void MoveTo(int x, int y)
    {
        Send(mTarget, "XdndPosition",
            {0, x << 16 | y, CurrentTime, static_cast<long>(GetAtom("XdndActionCopy"))});
    }
    void Leave() { Send(mTarget, "XdndLeave", {}); }
    void LetGo() { Send(mTarget, "XdndDrop", {0, CurrentTime, 0, 0}); }
    void Drop() // in one go
    {
        Enter();
        LetGo();
    }
    using OtherWindow::Close;

    // Handles what has arrived and doesn't wait for more, so tests call it repeatedly. A deleted
    // mProperty means that the reader has taken a piece and wants the next. In XdndStatus and
    // XdndFinished alike, the lowest bit of l[1] tells whether the drop is accepted.
    void Serve()
    {
        while (mDisplay && XPending(mDisplay)) {
            XEvent event;
            XNextEvent(mDisplay, &event);
            if (event.type == SelectionRequest)
                Answer(event.xselectionrequest);
            else if (event.type == PropertyNotify && event.xproperty.state == PropertyDelete
                && event.xproperty.atom == mProperty)
                GivePiece(event.xproperty.window);
            else if (event.type == ClientMessage)
                answers[GetName(event.xclient.message_type)] = event.xclient.data.l[1] & 1;
        }
    }

    std::map<std::string, bool> answers; // the last ones, by their type

private:
    static constexpr std::size_t kLongestPiece = 200'000;

    void Give(::Window window, Atom property, Atom type, std::string const& bytes)
    {
        XChangeProperty(mDisplay, window, property, type, 8, PropModeReplace,
            reinterpret_cast<unsigned char const*>(bytes.data()), static_cast<int>(bytes.size()));
    }

    // Once mRest is empty, the property is written without bytes, which ends the transfer: 400,000
    // bytes go as two pieces of 200,000 and an empty one.
    void GivePiece(::Window window)
    {
        Give(window, mProperty, mType, mRest.substr(0, kLongestPiece));
        mRest.erase(0, kLongestPiece);
    }

    // Window managers ask, too, what there is.
    void Answer(XSelectionRequestEvent const& request)
    {
        auto const data = mData[GetName(request.target)];
        bool const isLong = data.size() > kLongestPiece;
        if (isLong) {
            mProperty = request.property;
            mType = request.target;
            mRest = data;
            // Has to precede the INCR property: the reader starts the transfer by deleting it, and
            // that deletion would go unnoticed.
            XSelectInput(mDisplay, request.requestor, PropertyChangeMask);
            auto const size = static_cast<long>(data.size());
            XChangeProperty(mDisplay, request.requestor, mProperty, GetAtom("INCR"), 32,
                PropModeReplace, reinterpret_cast<unsigned char const*>(&size), 1);
        } else {
            Give(request.requestor, request.property, request.target, data);
        }
        XEvent answer = {};
        answer.xselection = {SelectionNotify, 0, False, nullptr, request.requestor,
            request.selection, request.target, request.property, request.time};
        XSendEvent(mDisplay, request.requestor, False, NoEventMask, &answer);
        // As KDE's window manager notes for each window when it was made
        if (isLong)
            XChangeProperty(mDisplay, request.requestor, GetAtom("NOTE"), XA_STRING, 8,
                PropModeReplace, nullptr, 0);
        XFlush(mDisplay);
    }

    std::map<std::string, std::string> mData; // by type, three at most
    ::Window mTarget = 0;
    Atom mProperty = 0, mType = 0;
    std::string mRest; // of a long answer
};

struct Heard {
    std::string steps; // each once for as long as it repeats
    POINTL place = {}; // of the drop
    std::wstring text, paths;
};

// Takes what is dragged onto its left half.
class Target : public platform::Counted<IDropTarget, IID_IDropTarget> {
public:
    explicit Target(Heard& notes)
        : mHeard(notes)
    {
    }
    HRESULT DragEnter(IDataObject*, DWORD, POINTL place, DWORD* effect) override
    {
        return Hear("enter ", place, effect);
    }
    HRESULT DragOver(DWORD, POINTL place, DWORD* effect) override
    {
        return Hear(place.x < 300 ? "over " : "beside ", place, effect);
    }
    HRESULT DragLeave() override { return Hear("leave ", {}, nullptr); }
    HRESULT Drop(IDataObject* data, DWORD, POINTL place, DWORD* effect) override
    {
        STGMEDIUM medium;
        auto format = platform::MakeFormat(CF_UNICODETEXT, TYMED_HGLOBAL);
        if (data->GetData(&format, &medium) == S_OK)
            mHeard.text = platform::ReadTextBlock(medium.hGlobal);
        format = platform::MakeFormat(CF_HDROP, TYMED_HGLOBAL);
        if (data->GetData(&format, &medium) == S_OK)
            mHeard.paths = platform::ReadFileBlock(medium.hGlobal);
        mHeard.place = place;
        return Hear("drop ", place, effect);
    }

private:
    // Skips a step that the notes already end with, since DragOver may come many times: enter,
    // over, over, drop gives "enter over drop ". The sizes are compared first, as the subtraction
    // could wrap below zero. The mask leaves a copy at most, and nothing from 300 on, the middle
    // of a window from 100 to 500.
    HRESULT Hear(std::string const& step, POINTL place, DWORD* effect)
    {
        auto& steps = mHeard.steps;
        if (steps.size() < step.size() || steps.substr(steps.size() - step.size()) != step)
            steps += step;
        if (effect)
            *effect &= place.x < 300 ? DROPEFFECT_COPY : DROPEFFECT_NONE;
        return S_OK;
    }

    Heard& mHeard;
};

class RealDropTest : public RealDeskTest {
protected:
    // Leaves the pointer at 200, 200, in the left half, where Source::Enter looks for its window.
    // --sync waits until the window is shown and active.
    void MakeTarget()
    {
        auto* const window = Make(L"target", WS_POPUP, {100, 100, 500, 500});
        RegisterDragDrop(window, platform::Adopt(new Target(heard)).get());
        Run("xdotool search --sync --onlyvisible --name ^target$ windowactivate --sync mousemove"
            " 200 200");
    }
    // Serves the source in the same loop, since the data of a drop comes from its answers. The
    // whole string has to match, so an extra step fails the test.
    bool AwaitSteps(Source& source, std::string const& steps)
    {
        return Await([&] {
            source.Serve();
            return heard.steps == steps;
        });
    }

    Heard heard;
};

// Line feeds become CR LF, also at both ends. In the second case the ASCII form holds a literal
// backslash, so choosing it over UTF-8 would show. The third has a list without files, and the
// plain text has to win.
TEST_F(RealDropTest, ATextKeepsItsAccentsAndLines)
{
    struct {
        char const* name;
        std::map<std::string, std::string> data;
        std::wstring dropped;
    } const cases[] = {
        {"in UTF-8 under a name for ASCII", {{"text/plain", "\nZürich\n\n\nBern\n"}},
            L"\r\nZürich\r\n\r\n\r\nBern\r\n"},
        {"in several forms, as from GTK",
            {{"UTF8_STRING", "Zürich"}, {"text/plain", "Z\\u00fcrich"},
                {"text/plain;charset=utf-8", "Zürich"}},
            L"Zürich"},
        {"a link, as from a browser",
            {{"text/plain", "http://example.org/"}, {"text/uri-list", "http://example.org/\r\n"}},
            L"http://example.org/"},
    };
    MakeTarget();
    for (auto const& c : cases) {
        SCOPED_TRACE(c.name);
        heard = {};
        Source source(c.data);
        source.Drop();
        EXPECT_TRUE(AwaitSteps(source, "enter over drop "));
        EXPECT_EQ(heard.text, c.dropped);
    }
}

TEST_F(RealDropTest, FilesHaveAnyName)
{
    MakeTarget();
    // The remark and the web address are left out. %0A and %25 become a line feed and a percent
    // sign, while the byte FC, which is not valid UTF-8, is kept as the lone surrogate DCFC.
    std::string const list =
        "# from a list\r\nfile:///a%0Ab%25\r\nhttp://example.org/\r\nfile:///M%FCller\r\n";
    Source source({{"text/uri-list", list}});
    source.Drop();
    EXPECT_TRUE(AwaitSteps(source, "enter over drop "));
    // The length is given because the text holds NULs: 5 characters and a NUL, then 7 and a NUL,
    // make 14.
    EXPECT_EQ(heard.paths, std::wstring(L"/a\nb%\0/M\xDCFCller\0", 14));
}

// The frames of a film
TEST_F(RealDropTest, ThousandsOfFilesCanBeDropped)
{
    MakeTarget();
    // A line has 40 bytes: 1,000 files make 40,000 and go in one answer, 10,000 make 400,000, more
    // than kLongestPiece, and go in pieces.
    for (int const count : {1000, 10'000}) {
        SCOPED_TRACE(count);
        std::string files;
        for (int i = 0; i < count; ++i)
            files += "file:///home/user/film/frame" + std::to_string(100'000 + i) + ".exr\r\n";
        heard = {};
        Source source({{"text/uri-list", files}});
        source.Drop();
        EXPECT_TRUE(AwaitSteps(source, "enter over drop "));
        EXPECT_EQ(std::count(heard.paths.begin(), heard.paths.end(), L'\0'), count);
    }
}

// The other program needs a moment to hand over the data, and the hand is already on its way.
TEST_F(RealDropTest, ADropLandsWhereTheButtonCameUp)
{
    MakeTarget();
    Source source({{"text/plain", std::string("text")}});
    source.Drop();
    // The source hasn't been served yet, so it hands over the data in AwaitSteps, when the pointer
    // is already at 400, 400.
    Run("xdotool mousemove 400 400; sleep 0.1");
    EXPECT_TRUE(AwaitSteps(source, "enter over drop "));
    EXPECT_EQ(heard.place.x, 200);
    EXPECT_EQ(heard.place.y, 200);
}

// Each case goes from the left half to the right and back, then ends in its own way. A closed
// source sends nothing more, and one that enters twice must cause a leave in between, or the
// target would still believe in the first drag.
TEST_F(RealDropTest, TheTargetFollowsADragToItsEnd)
{
    struct {
        char const* name;
        std::function<void(Source&)> end;
        char const* last;
    } const cases[] = {
        {"dropped", [](Source& source) { source.LetGo(); }, "drop "},
        {"out of the window", [](Source& source) { source.Leave(); }, "leave "},
        {"the other program dies", [](Source& source) { source.Close(); }, "leave "},
        {"and forgets to say that it left", [](Source& source) { source.Enter(); },
            "leave enter over "},
    };
    MakeTarget();
    for (auto const& c : cases) {
        SCOPED_TRACE(c.name);
        heard = {};
        Source source({{"UTF8_STRING", std::string("text")}});
        source.Enter();
        EXPECT_TRUE(AwaitSteps(source, "enter over "));
        EXPECT_TRUE(source.answers["XdndStatus"]);
        source.MoveTo(400, 200);
        EXPECT_TRUE(AwaitSteps(source, "enter over beside "));
        // The refusal may arrive after the step was noted, and until then the old answer is still
        // true.
        EXPECT_TRUE(Await([&] {
            source.Serve();
            return !source.answers["XdndStatus"];
        }));
        source.MoveTo(200, 300);
        EXPECT_TRUE(AwaitSteps(source, "enter over beside over "));
        c.end(source);
        EXPECT_TRUE(AwaitSteps(source, std::string("enter over beside over ") + c.last));
    }
}

// A refused drop reaches the target as a leave. Where the offer holds nothing to use, the target
// isn't called at all, yet the source gets XdndFinished, with the lowest bit clear.
TEST_F(RealDropTest, WhatNobodyTakesIsRefused)
{
    MakeTarget();
    struct {
        char const* name;
        std::map<std::string, std::string> data;
        int x;
        char const* steps;
    } const cases[] = {
        {"beside the target", {{"UTF8_STRING", "text"}}, 400, "enter beside leave "},
        {"no form of use", {{"image/png", "bytes"}}, 200, ""},
        {"no file", {{"text/uri-list", "http://example.org/\r\n"}}, 200, ""},
    };
    for (auto const& c : cases) {
        SCOPED_TRACE(c.name);
        heard = {};
        Source source(c.data);
        source.Enter();
        source.MoveTo(c.x, 200);
        source.LetGo();
        // count() is asked first, because operator[] would add a missing answer as false and the
        // check below would pass without a reply.
        EXPECT_TRUE(Await([&] {
            source.Serve();
            return source.answers.count("XdndFinished") > 0;
        }));
        EXPECT_FALSE(source.answers["XdndFinished"]);
        EXPECT_TRUE(AwaitSteps(source, c.steps)) << heard.steps;
    }
}

// Takes what is dragged onto its window from 100, 100 to 300, 300, on a thread of its own, since
// the source waits for it.
class Receiver : public OtherWindow {
public:
    explicit Receiver(std::string const& form, std::chrono::milliseconds wait = {})
        : OtherWindow(100, 100, 200)
        , mForm(form)
        , mWait(wait)
    {
        long const version = 5;
        XChangeProperty(mDisplay, mWindow, GetAtom("XdndAware"), XA_ATOM, 32, PropModeReplace,
            reinterpret_cast<unsigned char const*>(&version), 1);
        XMapRaised(mDisplay, mWindow);
        // The window has to be up before the hand moves there. From here on the thread alone uses
        // mDisplay; the base class closes it after ~Receiver has joined the thread.
        XSync(mDisplay, False);
        mThread = std::thread([this] {
            while (!mEnds) {
                while (XPending(mDisplay)) {
                    XEvent event;
                    XNextEvent(mDisplay, &event);
                    Handle(event);
                }
                std::this_thread::sleep_for(std::chrono::milliseconds(1));
            }
        });
    }
    ~Receiver() { Stop(); }

    void Stop()
    {
        mEnds = true;
        if (mThread.joinable())
            mThread.join();
    }

    std::string data; // once it has stopped
    std::atomic<bool> wasLeft = false;

private:
    void Handle(XEvent const& event)
    {
        if (event.type == ClientMessage) {
            mSource = static_cast<::Window>(event.xclient.data.l[0]);
            auto const word = GetName(event.xclient.message_type);
            auto const copy = static_cast<long>(GetAtom("XdndActionCopy"));
            // Holds up the whole thread, so the position and the drop wait in the queue, as with a
            // busy program.
            if (word == "XdndEnter")
                std::this_thread::sleep_for(mWait);
            if (word == "XdndPosition")
                Send(mSource, "XdndStatus", {1, 0, 0, copy});
            else if (word == "XdndDrop")
                XConvertSelection(mDisplay, GetAtom("XdndSelection"), GetAtom(mForm),
                    GetAtom("DROPPED"), mWindow, CurrentTime);
            wasLeft = word == "XdndLeave";
        } else if (event.type == SelectionNotify) {
            // Read deletes the property, which asks for the first piece. The notice of the INCR
            // property itself came earlier, while mIsInPieces was false, and so isn't taken for a
            // piece.
            mIsInPieces = Read() == "INCR";
            if (!mIsInPieces)
                Finish();
        } else if (event.type == PropertyNotify && mIsInPieces
            && event.xproperty.state == PropertyNewValue) {
            // A piece that adds nothing is the empty one that ends the transfer.
            auto const size = data.size();
            Read();
            if (data.size() == size)
                Finish();
        }
        XFlush(mDisplay);
    }

    std::string Read() // answers the type
    {
        Atom type = None;
        int bits;
        unsigned long count, left;
        unsigned char* bytes = nullptr;
        // The length counts units of four bytes, so up to 4,194,304 bytes come at once. The
        // deletion tells the source to write the next piece.
        XGetWindowProperty(mDisplay, mWindow, GetAtom("DROPPED"), 0, 1 << 20, /*delete=*/True,
            AnyPropertyType, &type, &bits, &count, &left, &bytes);
        if (bits == 8)
            data.append(reinterpret_cast<char*>(bytes), count);
        XFree(bytes);
        return type ? GetName(type) : "";
    }

    void Finish()
    {
        mIsInPieces = false;
        Send(mSource, "XdndFinished", {1, static_cast<long>(GetAtom("XdndActionCopy")), 0, 0});
    }

    std::string const mForm;
    std::chrono::milliseconds const mWait; // before the first answer
    ::Window mSource = 0;
    bool mIsInPieces = false;
    std::atomic<bool> mEnds = false;
    std::thread mThread;
};

class HeldSource : public platform::Counted<IDropSource, IID_IDropSource> {
public:
    HRESULT QueryContinueDrag(BOOL escape, DWORD keys) override
    {
        return escape ? DRAGDROP_S_CANCEL : keys & MK_LBUTTON ? S_OK : DRAGDROP_S_DROP;
    }
    HRESULT GiveFeedback(DWORD) override
    {
        // Emptied before the call, so it runs once, at the first feedback of the drag.
        if (atBegin)
            std::exchange(atBegin, nullptr)();
        return S_OK;
    }

    std::function<void()> atBegin;
};

class InnerDragTest : public RealDropTest {
protected:
    // DoDragDrop doesn't return before the drag is over, and effect gets its value after that, so
    // Drag can take a filled effect for the end. What to drag, allowed and atBegin have to be set
    // before the press.
    LRESULT Answer(HWND window, UINT message, WPARAM wParam, LPARAM lParam) override
    {
        if (message == WM_LBUTTONDOWN) {
            auto const data = platform::Adopt(new platform::DataStore);
            data->Add(platform::MakeFormat(CF_UNICODETEXT, TYMED_HGLOBAL),
                {TYMED_HGLOBAL, {platform::MakeTextBlock(text)}, nullptr});
            if (!paths.empty())
                data->Add(platform::MakeFormat(CF_HDROP, TYMED_HGLOBAL),
                    {TYMED_HGLOBAL, {platform::MakeFileBlock(paths)}, nullptr});
            DWORD done = DROPEFFECT_NONE;
            auto const source = platform::Adopt(new HeldSource);
            source->atBegin = atBegin;
            DoDragDrop(data.get(), source.get(), allowed, &done);
            effect = done;
        }
        return RealDropTest::Answer(window, message, wParam, lParam);
    }

    // Onto the target at 200, 200, where another window may be in front of it
    void Drag(std::string const& end = "sleep 0.2 mouseup 1")
    {
        // Presses at 800, 200, the middle of the source window, and moves left with pauses. end is
        // appended to the last xdotool call, so it consists of xdotool's commands, not the
        // shell's.
        effect.reset();
        Program hand(
            Shell("xdotool mousemove 800 200 mousedown 1; for x in 700 500 300;"
                  " do sleep 0.1; xdotool mousemove $x 200; done; xdotool mousemove 200 200 "
                + end));
        EXPECT_TRUE(Await([&] { return hand.HasEnded() && effect; }));
    }

    void MakeSource()
    {
        Make(L"source", WS_POPUP, {700, 100, 900, 300});
        Run("xdotool search --sync --onlyvisible --name ^source$ windowactivate --sync");
    }

    std::wstring text = L"row", paths;
    DWORD allowed = DROPEFFECT_COPY | DROPEFFECT_MOVE;
    std::optional<DWORD> effect; // once the drag has ended
    std::function<void()> atBegin;
};

// GNOME on Wayland brings native programs only what begins while the pointer is in the window.
TEST_F(InnerDragTest, EachDragIsAnnouncedFromTheStart)
{
    std::unique_ptr<Display, int (*)(Display*)> const other(XOpenDisplay(nullptr), XCloseDisplay);
    auto const drags = XInternAtom(other.get(), "XdndSelection", False);
    auto const isAnnounced = [&] { return XGetSelectionOwner(other.get(), drags) != None; };
    MakeTarget();
    MakeSource();
    for (int i = 0; i < 2; ++i) {
        // Runs inside DoDragDrop, while the button is down. The second round shows that the
        // announcement is made again after it was withdrawn.
        atBegin = [&] { EXPECT_TRUE(WaitFor(isAnnounced)); };
        Drag();
        EXPECT_EQ(effect, DROPEFFECT_COPY);
        EXPECT_TRUE(WaitFor([&] { return !isAnnounced(); })) << "it has ended";
    }
}

TEST_F(InnerDragTest, NothingIsDroppedThroughTheWindowOfAnotherProgram)
{
    MakeTarget();
    MakeSource();
    // Covers the left half of the target. At x = 300 the pointer is still on the target, at 200 on
    // this window, so the target hears a leave. The receiver takes copies and the drag allows a
    // move, so nobody gets the text.
    Receiver receiver("UTF8_STRING");
    allowed = DROPEFFECT_MOVE;
    Drag();
    receiver.Stop();
    EXPECT_EQ(effect, DROPEFFECT_NONE);
    EXPECT_EQ(receiver.data, "");
    EXPECT_THAT(heard.steps, testing::EndsWith("leave "));
}

TEST_F(InnerDragTest, AnotherProgramGetsACopy)
{
    std::wstring const longText(1'500'000, L'ä');
    struct {
        char const* name;
        char const* form;
        std::wstring text, paths;
        std::string data;
    } const cases[] = {
        {"a text", "UTF8_STRING", L"Zürich\r\nBern", L"", "Zürich\nBern"},
        {"a long one", "text/plain;charset=utf-8", longText, L"", platform::ToUtf8(longText)},
        {"files", "text/uri-list", L"text", std::wstring(L"/a b\n%\0/M\xDCFCller\0", 16),
            "file:///a%20b%0A%25\r\nfile:///M%FCller\r\n"},
    };
    MakeSource();
    // Line ends go out as plain line feeds. In the list of files the lone surrogate DCFC becomes
    // the byte FC again, written %FC. The files come with a text, but that receiver asks for the
    // list.
    for (auto const& c : cases) {
        SCOPED_TRACE(c.name);
        text = c.text;
        paths = c.paths;
        Receiver receiver(c.form);
        Drag("mouseup 1"); // before the other program could say that it takes it
        receiver.Stop();
        EXPECT_EQ(effect, DROPEFFECT_COPY);
        EXPECT_EQ(receiver.data, c.data);
    }
}

// Where the source's window is not to be seen any more, and another program has the keys
TEST_F(InnerDragTest, PeopleMayTakeItToAnotherDesktop)
{
    MakeSource();
    Receiver receiver("UTF8_STRING");
    // The receiver's window is override-redirect, so the window manager doesn't hide it with the
    // first desktop. The pointer leaves it for 600, 600 and finds it again at 210, 210.
    Drag("sleep 0.1 set_desktop 1 sleep 0.5 mousemove 600 600 mousemove 210 210 mouseup 1");
    Run("xdotool set_desktop 0");
    receiver.Stop();
    EXPECT_EQ(effect, DROPEFFECT_COPY);
    EXPECT_EQ(receiver.data, "row");
}

TEST_F(InnerDragTest, AProgramMayBeBusyWhenSomethingIsDroppedOnIt)
{
    MakeSource();
    // The button comes up about 0.2 seconds after the last move, long before the first answer at 2
    // seconds, so the outcome has to wait for the program.
    Receiver receiver("UTF8_STRING", std::chrono::seconds(2));
    Drag();
    receiver.Stop();
    EXPECT_EQ(effect, DROPEFFECT_COPY);
    EXPECT_EQ(receiver.data, "row");
}

TEST_F(InnerDragTest, WhatOneProgramTookIsNotWelcomeEverywhere)
{
    MakeSource();
    Receiver const receiver("UTF8_STRING");
    Drag();
    EXPECT_EQ(effect, DROPEFFECT_COPY);
    auto* const out = platform::Desktop::Get().GetDragOut();
    // The receiver ends at 300, 300, so a true answer at 600, 500 could only be left over from the
    // drag before.
    out->Begin([] { return std::wstring(L"row"); }, {});
    EXPECT_FALSE(out->MoveTo({600, 500}));
    out->End();
}

TEST_F(InnerDragTest, PeopleMayGiveUpOverAnotherProgram)
{
    MakeSource();
    // The first way cancels with Escape, then releases the button for the next round. The second
    // goes back to the source window, which isn't registered for drops.
    for (std::string const end :
        {"sleep 0.2 key Escape mouseup 1", "sleep 0.2 mousemove 800 200 sleep 0.2 mouseup 1"}) {
        SCOPED_TRACE(end);
        Receiver receiver("UTF8_STRING");
        Drag(end);
        // Asked while the thread still runs, hence the atomic; stopping it first could leave the
        // message unread.
        EXPECT_TRUE(WaitFor([&] { return receiver.wasLeft.load(); }));
        receiver.Stop();
        EXPECT_EQ(effect, DROPEFFECT_NONE);
        EXPECT_EQ(receiver.data, "");
    }
}

// Menus and hints of other programs come and go under the pointer.
TEST_F(InnerDragTest, WindowsMayVanishUnderThePointer)
{
    MakeSource();
    std::atomic<bool> ends = false;
    std::thread other([&] {
        auto* const display = XOpenDisplay(nullptr);
        XSetWindowAttributes attributes = {};
        attributes.override_redirect = True;
        while (!ends) {
            auto const window =
                XCreateWindow(display, DefaultRootWindow(display), 100, 100, 200, 200, 0,
                    CopyFromParent, InputOutput, CopyFromParent, CWOverrideRedirect, &attributes);
            XMapRaised(display, window);
            // XSync waits until the server has done its work, so the window is really there for a
            // moment before it goes.
            XSync(display, False);
            XDestroyWindow(display, window);
            XSync(display, False);
        }
        XCloseDisplay(display);
    });
    auto* const out = platform::Desktop::Get().GetDragOut();
    out->Begin([] { return std::wstring(L"row"); }, {});
    // Alternates between 150 and 151, both inside that window, so the place changes each time. A
    // window found under the pointer may be gone by the next request about it.
    for (int i = 0; i < 300; ++i) {
        EXPECT_FALSE(platform::Desktop::Get().IsOverSurface({150, 150}));
        out->MoveTo({150 + i % 2, 150});
    }
    out->End();
    ends = true;
    // The thread reads ends by reference, so it has to be over before this function returns.
    other.join();
}

} // namespace
