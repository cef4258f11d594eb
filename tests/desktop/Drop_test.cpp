#include "RealDeskTest.h"
#include "platform/ole/objects_internal.h"

#include <X11/Xlib.h>

#include <map>

namespace {

// A window of another program, out of which something is dragged. It answers for each type as GTK
// does: "text/plain" is ASCII there, and what is long comes in pieces.
class Source {
public:
    explicit Source(std::map<std::string, std::string> data)
        : mData(std::move(data))
    {
        XSetSelectionOwner(mDisplay, GetAtom("XdndSelection"), mWindow, CurrentTime);
    }
    ~Source() { XCloseDisplay(mDisplay); }

    // Onto the window under the pointer. The window manager may have put it into another one.
    void Drop()
    {
        ::Window root, target = DefaultRootWindow(mDisplay);
        int x, y, unused;
        unsigned buttons;
        for (::Window inner = target; inner;) {
            target = inner;
            XQueryPointer(mDisplay, target, &root, &inner, &x, &y, &unused, &unused, &buttons);
        }
        std::array<long, 4> enter = {5L << 24, 0, 0, 0};
        std::size_t place = 1;
        for (auto const& [type, text] : mData)
            enter.at(place++) = static_cast<long>(GetAtom(type.c_str()));
        Send(target, "XdndEnter", enter);
        Send(target, "XdndPosition",
            {0, x << 16 | y, CurrentTime, static_cast<long>(GetAtom("XdndActionCopy"))});
        Send(target, "XdndDrop", {0, CurrentTime, 0, 0});
    }

    void Serve()
    {
        while (XPending(mDisplay)) {
            XEvent event;
            XNextEvent(mDisplay, &event);
            if (event.type == SelectionRequest)
                Answer(event.xselectionrequest);
            else if (event.type == PropertyNotify && event.xproperty.state == PropertyDelete
                && event.xproperty.atom == mProperty)
                GivePiece(event.xproperty.window);
        }
    }

private:
    static constexpr std::size_t kLongestPiece = 200'000;

    Atom GetAtom(char const* name) const { return XInternAtom(mDisplay, name, False); }

    void Give(::Window window, Atom type, std::string const& bytes)
    {
        XChangeProperty(mDisplay, window, mProperty, type, 8, PropModeReplace,
            reinterpret_cast<unsigned char const*>(bytes.data()), static_cast<int>(bytes.size()));
    }

    void GivePiece(::Window window)
    {
        Give(window, mType, mRest.substr(0, kLongestPiece));
        mRest.erase(0, kLongestPiece);
    }

    void Answer(XSelectionRequestEvent const& request)
    {
        std::unique_ptr<char, int (*)(void*)> const name(
            XGetAtomName(mDisplay, request.target), XFree);
        mProperty = request.property;
        mType = request.target;
        mRest = mData[name.get()];
        if (mRest.size() <= kLongestPiece) {
            Give(request.requestor, mType, mRest);
        } else {
            XSelectInput(mDisplay, request.requestor, PropertyChangeMask);
            auto const size = static_cast<long>(mRest.size());
            XChangeProperty(mDisplay, request.requestor, mProperty, GetAtom("INCR"), 32,
                PropModeReplace, reinterpret_cast<unsigned char const*>(&size), 1);
        }
        XEvent answer = {};
        answer.xselection = {SelectionNotify, 0, False, nullptr, request.requestor,
            request.selection, request.target, request.property, request.time};
        XSendEvent(mDisplay, request.requestor, False, NoEventMask, &answer);
        XFlush(mDisplay);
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

    std::map<std::string, std::string> mData; // by type, three at most
    Atom mProperty = 0, mType = 0;
    std::string mRest; // of a long answer
    Display* mDisplay = XOpenDisplay(nullptr);
    ::Window mWindow =
        XCreateSimpleWindow(mDisplay, DefaultRootWindow(mDisplay), 0, 0, 1, 1, 0, 0, 0);
};

struct Dropped {
    int count = 0;
    POINTL place = {};
    std::wstring text;
    std::size_t fileBytes = 0;
};

class Target : public platform::Counted<IDropTarget, IID_IDropTarget> {
public:
    explicit Target(Dropped& dropped)
        : mDropped(dropped)
    {
    }
    HRESULT DragEnter(IDataObject*, DWORD, POINTL, DWORD*) override { return S_OK; }
    HRESULT DragOver(DWORD, POINTL, DWORD*) override { return S_OK; }
    HRESULT DragLeave() override { return S_OK; }
    HRESULT Drop(IDataObject* data, DWORD, POINTL place, DWORD*) override
    {
        ++mDropped.count;
        mDropped.place = place;
        STGMEDIUM medium;
        auto format = platform::MakeFormat(CF_UNICODETEXT, TYMED_HGLOBAL);
        if (data->GetData(&format, &medium) == S_OK)
            mDropped.text = platform::ReadTextBlock(medium.hGlobal);
        format = platform::MakeFormat(CF_HDROP, TYMED_HGLOBAL);
        if (data->GetData(&format, &medium) == S_OK)
            mDropped.fileBytes = GlobalSize(medium.hGlobal);
        return S_OK;
    }

private:
    Dropped& mDropped;
};

class RealDropTest : public RealDeskTest {
protected:
    void MakeTarget()
    {
        auto* const window = Make(L"target", WS_POPUP, {100, 100, 500, 500});
        RegisterDragDrop(window, platform::Adopt(new Target(dropped)).get());
        Run("xdotool search --sync --onlyvisible --name ^target$ windowactivate --sync mousemove"
            " 200 200");
    }
    bool AwaitDrop(Source& source)
    {
        return Await([&] {
            source.Serve();
            return dropped.count > 0;
        });
    }

    Dropped dropped;
};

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
    };
    MakeTarget();
    for (auto const& c : cases) {
        SCOPED_TRACE(c.name);
        dropped = {};
        Source source(c.data);
        source.Drop();
        EXPECT_TRUE(AwaitDrop(source));
        EXPECT_EQ(dropped.text, c.dropped);
    }
}

// The frames of a film
TEST_F(RealDropTest, ThousandsOfFilesCanBeDropped)
{
    MakeTarget();
    for (int const count : {1000, 10'000}) {
        SCOPED_TRACE(count);
        std::string files;
        for (int i = 0; i < count; ++i)
            files += "file:///home/user/film/frame" + std::to_string(100'000 + i) + ".exr\r\n";
        dropped = {};
        Source source({{"text/uri-list", files}});
        source.Drop();
        EXPECT_TRUE(AwaitDrop(source));
        EXPECT_GT(dropped.fileBytes, std::size_t(count) * 60);
    }
}

// The other program needs a moment to hand over the data, and the hand is already on its way.
TEST_F(RealDropTest, ADropLandsWhereTheButtonCameUp)
{
    MakeTarget();
    Source source({{"text/plain", std::string("text")}});
    source.Drop();
    Run("xdotool mousemove 400 400; sleep 0.1");
    EXPECT_TRUE(AwaitDrop(source));
    EXPECT_EQ(dropped.place.x, 200);
    EXPECT_EQ(dropped.place.y, 200);
}

class HeldSource : public platform::Counted<IDropSource, IID_IDropSource> {
public:
    HRESULT QueryContinueDrag(BOOL, DWORD keys) override
    {
        return keys & MK_LBUTTON ? S_OK : DRAGDROP_S_DROP;
    }
    HRESULT GiveFeedback(DWORD) override { return S_OK; }
};

class InnerDragTest : public RealDropTest {
protected:
    LRESULT Answer(HWND window, UINT message, WPARAM wParam, LPARAM lParam) override
    {
        if (message == WM_LBUTTONDOWN) {
            auto const data = platform::Adopt(new platform::DataStore);
            data->Add(platform::MakeFormat(CF_UNICODETEXT, TYMED_HGLOBAL),
                {TYMED_HGLOBAL, {platform::MakeTextBlock(L"row")}, nullptr});
            DWORD effect;
            DoDragDrop(data.get(), platform::Adopt(new HeldSource).get(), DROPEFFECT_MOVE, &effect);
            ended = true;
        }
        return RealDropTest::Answer(window, message, wParam, lParam);
    }

    bool ended = false;
};

TEST_F(InnerDragTest, NothingIsDroppedThroughTheWindowOfAnotherProgram)
{
    MakeTarget();
    Make(L"source", WS_POPUP, {700, 100, 900, 300});
    Run("xdotool search --sync --onlyvisible --name ^source$ windowactivate --sync");
    auto* const display = XOpenDisplay(nullptr);
    XSetWindowAttributes attributes = {};
    attributes.override_redirect = True; // a panel in front
    XMapRaised(display,
        XCreateWindow(display, DefaultRootWindow(display), 100, 100, 200, 200, 0, CopyFromParent,
            InputOutput, CopyFromParent, CWOverrideRedirect, &attributes));
    XSync(display, False);

    Program const hand(Shell("xdotool mousemove 800 200 mousedown 1; for x in 700 500 300 200;"
                             " do sleep 0.1; xdotool mousemove $x 200; done; sleep 0.2; xdotool"
                             " mouseup 1"));
    EXPECT_TRUE(Await([&] { return ended; }));
    EXPECT_EQ(dropped.count, 0);
    XCloseDisplay(display);
}

} // namespace
