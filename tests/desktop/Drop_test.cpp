#include "RealDeskTest.h"
#include "platform/ole/objects_internal.h"

#include <X11/Xlib.h>

#include <cstring>

namespace {

// A window of another program, out of which a text is dragged
class Source {
public:
    explicit Source(std::string text)
        : mText(std::move(text))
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
        constexpr long kVersion = 5L << 24;
        Send(target, "XdndEnter", {kVersion, static_cast<long>(GetAtom("text/plain")), 0, 0});
        Send(target, "XdndPosition",
            {0, x << 16 | y, CurrentTime, static_cast<long>(GetAtom("XdndActionCopy"))});
        Send(target, "XdndDrop", {0, CurrentTime, 0, 0});
    }

    void Serve()
    {
        while (XPending(mDisplay)) {
            XEvent event;
            XNextEvent(mDisplay, &event);
            if (event.type != SelectionRequest)
                continue;
            auto const& request = event.xselectionrequest;
            XChangeProperty(mDisplay, request.requestor, request.property, request.target, 8,
                PropModeReplace, reinterpret_cast<unsigned char const*>(mText.data()),
                static_cast<int>(mText.size()));
            XEvent answer = {};
            answer.xselection = {SelectionNotify, 0, False, nullptr, request.requestor,
                request.selection, request.target, request.property, request.time};
            XSendEvent(mDisplay, request.requestor, False, NoEventMask, &answer);
        }
    }

private:
    Atom GetAtom(char const* name) const { return XInternAtom(mDisplay, name, False); }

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
    }

    std::string mText;
    Display* mDisplay = XOpenDisplay(nullptr);
    ::Window mWindow =
        XCreateSimpleWindow(mDisplay, DefaultRootWindow(mDisplay), 0, 0, 1, 1, 0, 0, 0);
};

class Target : public platform::Counted<IDropTarget, IID_IDropTarget> {
public:
    explicit Target(std::wstring& dropped)
        : mDropped(dropped)
    {
    }
    HRESULT DragEnter(IDataObject*, DWORD, POINTL, DWORD*) override { return S_OK; }
    HRESULT DragOver(DWORD, POINTL, DWORD*) override { return S_OK; }
    HRESULT DragLeave() override { return S_OK; }
    HRESULT Drop(IDataObject* data, DWORD, POINTL, DWORD*) override
    {
        auto format = platform::MakeFormat(CF_UNICODETEXT, TYMED_HGLOBAL);
        STGMEDIUM medium;
        if (data->GetData(&format, &medium) != S_OK)
            return E_FAIL;
        mDropped = platform::ReadTextBlock(medium.hGlobal);
        ReleaseStgMedium(&medium);
        return S_OK;
    }

private:
    std::wstring& mDropped;
};

using DropTest = RealDeskTest;

TEST_F(DropTest, ATextOfAnotherProgramKeepsItsLines)
{
    auto* const window = Make(L"drop", WS_POPUP, {100, 100, 300, 300});
    std::wstring dropped;
    RegisterDragDrop(window, platform::Adopt(new Target(dropped)).get());
    Run("xdotool search --sync --onlyvisible --name ^drop$ mousemove --window %1 50 50");

    Source source("\nZürich\n\n\nBern\n");
    source.Drop();
    EXPECT_TRUE(Await([&] {
        source.Serve();
        return !dropped.empty();
    }));
    EXPECT_EQ(dropped, L"\r\nZürich\r\n\r\n\r\nBern\r\n");
}

} // namespace
