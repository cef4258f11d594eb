/*
 * Checks the clipboard against other X clients, in both directions: texts and pictures, short and
 * long, with owners that are slow, hang, end or copy again at once. Small clients written here
 * speak the selection protocol themselves where the usual tools would hide the detail: one asks
 * for several forms, one takes a text over for keeping, one changes its text after each answer.
 * The fixture runs a command as the other owner and reads back what the program offers. Each
 * client has its own display connection, as a separate program would.
 */
#include "RealDeskTest.h"
#include "platform/desktop/clipboard.h"
#include "support/PictureFile.h"
#include "support/TemporaryFolder.h"
#include "zylui/ui/DataTypes.h"
#include "zylui/ui/OS_ReceiveDataBase.h"
#include "zylui/ui/OS_SendDataBase.h"

#include <X11/Xlib.h>

#include <atomic>
#include <future>
#include <map>
#include <set>

using platform::Clipboard;
using platform::Desktop;

namespace {

// A window of another program that asks for the text, under several names at once.
class Reader {
public:
    explicit Reader(std::vector<std::string> const& names)
    {
        XSelectInput(mDisplay, mWindow, PropertyChangeMask);
        // Each name serves as both the wanted form and the property for the answer, so a changed
        // property tells which text it belongs to.
        for (auto const& name : names) {
            mNames.insert(GetAtom(name));
            XConvertSelection(
                mDisplay, GetAtom("CLIPBOARD"), GetAtom(name), GetAtom(name), mWindow, CurrentTime);
        }
        XFlush(mDisplay);
    }
    ~Reader() { XCloseDisplay(mDisplay); }

    // A long text comes in pieces, the last one empty.
    void Read()
    {
        // Takes only the events that are already there and never blocks, so the caller has to
        // repeat it until enough texts have ended.
        while (XPending(mDisplay)) {
            XEvent event;
            XNextEvent(mDisplay, &event);
            auto const& change = event.xproperty;
            if (event.type != PropertyNotify || change.state != PropertyNewValue
                || !mNames.count(change.atom)) // others write notes on any window
                continue;
            Atom type;
            int bits;
            unsigned long count, left;
            unsigned char* bytes = nullptr;
            // Deleting the property on reading tells the owner to send the next piece. The length
            // counts units of four bytes, so one read takes up to 4 MB.
            XGetWindowProperty(mDisplay, mWindow, change.atom, 0, 1 << 20, /*delete=*/True,
                AnyPropertyType, &type, &bits, &count, &left, &bytes);
            // The value of INCR is only a hint at the size. It must not be added to the text.
            if (type == GetAtom("INCR")) {
                mInPieces.insert(change.atom);
            } else {
                std::unique_ptr<char, int (*)(void*)> const name(
                    XGetAtomName(mDisplay, change.atom), XFree);
                texts[name.get()].append(reinterpret_cast<char*>(bytes), count);
                // A text sent whole ends with its only read, one in pieces only with the empty
                // piece. Three pieces thus take four reads, and the count goes up at the last.
                ended += count == 0 || !mInPieces.count(change.atom);
            }
            XFree(bytes);
        }
    }

    std::map<std::string, std::string> texts; // so far
    int ended = 0;

private:
    Atom GetAtom(std::string const& name) const
    {
        return XInternAtom(mDisplay, name.c_str(), False);
    }

    // Declared before the window, which is created on this connection when the members are set up.
    Display* mDisplay = XOpenDisplay(nullptr);
    ::Window mWindow =
        XCreateSimpleWindow(mDisplay, DefaultRootWindow(mDisplay), 0, 0, 1, 1, 0, 0, 0);
    std::set<Atom> mNames; // of the texts
    std::set<Atom> mInPieces;
};

// A clipboard manager that waits to be asked before it keeps a text
class Keeper {
public:
    Keeper()
    {
        XSelectInput(mDisplay, mWindow, PropertyChangeMask);
        XSetSelectionOwner(mDisplay, GetAtom("CLIPBOARD_MANAGER"), mWindow, CurrentTime);
        // Waits until the server has made it the owner, so whoever looks for a clipboard manager
        // after the constructor finds this one.
        XSync(mDisplay, False);
    }
    ~Keeper() { XCloseDisplay(mDisplay); }

    // Once it is asked
    std::string Keep()
    {
        auto const request = Await(SelectionRequest).xselectionrequest;
        EXPECT_EQ(request.target, GetAtom("SAVE_TARGETS"));
        // Some ask for several forms at once.
        Atom const forms[] = {
            GetAtom("image/png"), GetAtom("PICTURE"), GetAtom("UTF8_STRING"), GetAtom("KEPT")};
        XChangeProperty(mDisplay, mWindow, GetAtom("FORMS"), GetAtom("ATOM_PAIR"), 32,
            PropModeReplace, reinterpret_cast<unsigned char const*>(forms), 4);
        XConvertSelection(mDisplay, GetAtom("CLIPBOARD"), GetAtom("MULTIPLE"), GetAtom("FORMS"),
            mWindow, CurrentTime);
        // An empty property here would mean that the whole request was refused.
        EXPECT_EQ(Await(SelectionNotify).xselection.property, GetAtom("FORMS"));
        // As Xfce's, it does not wait for the pieces of a long text before it takes over.
        XSetSelectionOwner(mDisplay, GetAtom("CLIPBOARD"), mWindow, CurrentTime);
        XEvent answer = {};
        answer.xselection = {SelectionNotify, 0, False, nullptr, request.requestor,
            request.selection, request.target, request.property, request.time};
        // Says that the keeping is done before any piece of the text has been fetched, so the
        // giver has to go on serving after this answer.
        XSendEvent(mDisplay, request.requestor, False, NoEventMask, &answer);
        // Reading deletes the property, and that sets the first real piece going.
        ReadPiece(); // the length
        std::string text;
        for (;;) {
            XEvent event;
            do
                event = Await(PropertyNotify);
            while (event.xproperty.state != PropertyNewValue);
            auto const piece = ReadPiece();
            if (piece.empty())
                return text;
            text += piece;
        }
    }

private:
    Atom GetAtom(char const* name) const { return XInternAtom(mDisplay, name, False); }

    std::string ReadPiece()
    {
        Atom type;
        int bits;
        unsigned long count, left;
        unsigned char* bytes = nullptr;
        XGetWindowProperty(mDisplay, mWindow, GetAtom("KEPT"), 0, 1 << 20, /*delete=*/True,
            AnyPropertyType, &type, &bits, &count, &left, &bytes);
        std::string const piece(reinterpret_cast<char*>(bytes), count);
        XFree(bytes);
        return piece;
    }

    // Events of other kinds that come first are thrown away, such as the news of FORMS while it
    // waits for SelectionNotify. Callers therefore have to wait for things in the order in which
    // they arrive.
    XEvent Await(int type)
    {
        XEvent event;
        do
            XNextEvent(mDisplay, &event);
        while (event.type != type);
        return event;
    }

    Display* mDisplay = XOpenDisplay(nullptr);
    ::Window mWindow =
        XCreateSimpleWindow(mDisplay, DefaultRootWindow(mDisplay), 0, 0, 1, 1, 0, 0, 0);
};

// A program that copies the next number as soon as it has given one away
class Counter {
public:
    ~Counter()
    {
        // The thread uses the connection, so it has to be told to stop and waited for before the
        // connection is closed.
        mEnds = true;
        mServes.wait();
        XCloseDisplay(mDisplay);
    }

private:
    Atom GetAtom(char const* name) const { return XInternAtom(mDisplay, name, False); }

    void Copy()
    {
        XSetSelectionOwner(mDisplay, GetAtom("CLIPBOARD"), mWindow, CurrentTime);
        XFlush(mDisplay);
    }

    void Answer(XSelectionRequestEvent const& request)
    {
        Atom const form = GetAtom("UTF8_STRING");
        if (request.target == form) {
            auto const text = std::to_string(++mNumber);
            XChangeProperty(mDisplay, request.requestor, request.property, form, 8, PropModeReplace,
                reinterpret_cast<unsigned char const*>(text.data()), int(text.size()));
        } else {
            // A request for anything but the text gets the list of forms, which holds just the
            // one. It does not use up a number.
            XChangeProperty(mDisplay, request.requestor, request.property, GetAtom("ATOM"), 32,
                PropModeReplace, reinterpret_cast<unsigned char const*>(&form), 1);
        }
        XEvent answer = {};
        answer.xselection = {SelectionNotify, 0, False, nullptr, request.requestor,
            request.selection, request.target, request.property, request.time};
        XSendEvent(mDisplay, request.requestor, False, NoEventMask, &answer);
        Copy(); // which others hear together with the answer
    }

    Display* const mDisplay = XOpenDisplay(nullptr);
    ::Window const mWindow =
        XCreateSimpleWindow(mDisplay, DefaultRootWindow(mDisplay), 0, 0, 1, 1, 0, 0, 0);
    int mNumber = 0;
    std::atomic<bool> mEnds{false};
    // Declared last, so the thread starts only when the connection, the window and the flag it
    // uses are ready.
    std::future<void> const mServes = std::async(std::launch::async, [this] {
        Copy();
        for (XEvent event; !mEnds; std::this_thread::sleep_for(std::chrono::milliseconds(1))) {
            // Looks without blocking, so the loop notices soon after the destructor has set the
            // flag.
            if (XCheckTypedEvent(mDisplay, SelectionRequest, &event))
                Answer(event.xselectionrequest);
        }
    });
};

class RealClipboardTest : public RealDeskTest {
protected:
    // Another program copies it and keeps it.
    void Copy(std::string const& text,
        std::string const& program = "xclip -quiet -selection clipboard -t UTF8_STRING")
    {
        // The stream is a temporary that closes at the end of the line, so the file is complete
        // before the program reads it.
        std::ofstream(file) << text;
        // Takes the clipboard first, so losing it again shows that the new program has it.
        clipboard.Offer({}, {});
        // exec puts the program in the place of the shell, so a signal sent to owner reaches the
        // program itself.
        owner.emplace(Shell("exec " + program + " <" + Quote(file) + " 2>/dev/null"));
        ASSERT_TRUE(WaitFor([&] { return !clipboard.IsOurs(); }));
    }

    // There. xclip takes the notes that KDE writes on its window for the end of a long text.
    std::string Paste()
    {
        Reader reader({"UTF8_STRING"});
        EXPECT_TRUE(Await([&] {
            reader.Read();
            return reader.ended > 0;
        }));
        return reader.texts["UTF8_STRING"];
    }
    std::string Paste(std::string const& form)
    {
        Run("xclip -out -selection clipboard -t " + form + " >" + Quote(file));
        return ReadFile(file);
    }

    // A long one travels in pieces.
    static std::string MakeText(std::size_t size)
    {
        std::string text = "Zürich, 東京\n\n";
        // Each line holds the length so far. The opening has 17 bytes in UTF-8, so the lines begin
        // with 17 and 20, and a lost or swapped piece would show.
        while (text.size() < size)
            text += std::to_string(text.size()) + '\n';
        return text;
    }

    Clipboard& clipboard = Desktop::Get().GetClipboard();
    TemporaryFolder folder;
    std::string const file = folder.path / "text";
    // Declared after the folder, so the program ends before the folder with its file goes.
    std::optional<Program> owner;
};

TEST_F(RealClipboardTest, TextsOfAnyLengthGoBothWays)
{
    for (std::size_t const size : {0, 300'000, 5'000'000}) {
        SCOPED_TRACE(size);
        auto const text = MakeText(size);
        Copy(text);
        // Compared inside EXPECT_TRUE, so a failure does not print megabytes of text.
        EXPECT_TRUE(clipboard.Get(Clipboard::kText) == text);

        clipboard.Offer({Clipboard::kText}, [&](Clipboard::Form) { return text; });
        EXPECT_TRUE(clipboard.IsOurs());
        EXPECT_TRUE(Paste() == text);
        EXPECT_TRUE(Paste() == text) << "the second time";
    }
}

// It ends when somebody who asked is gone before it has told everything, twice.
TEST_F(RealClipboardTest, OneTextIsPastedAgainAndAgain)
{
    auto const text = MakeText(10'000);
    Copy(text, "xsel --nodetach --input --clipboard");
    for (int i = 0; i < 20; ++i)
        ASSERT_TRUE(clipboard.Get(Clipboard::kText) == text) << i;
}

TEST_F(RealClipboardTest, OneProgramMayAskForTwoLongTextsAtOnce)
{
    std::string text;
    for (int i = 0; i < 1'500'000; ++i)
        text += "ü";
    clipboard.Offer({Clipboard::kText}, [&](Clipboard::Form) { return text; });
    Reader reader({"UTF8_STRING", "STRING"});
    EXPECT_TRUE(Await([&] {
        reader.Read();
        return reader.ended == 2;
    }));
    // The letter takes one byte in Latin-1, which STRING stands for, and two in UTF-8. The same
    // 1.5 million letters therefore give two lengths.
    EXPECT_EQ(reader.texts["STRING"].size(), 1'500'000);
    EXPECT_EQ(reader.texts["UTF8_STRING"].size(), 3'000'000);
}

TEST_F(RealClipboardTest, PicturesGoBothWays)
{
    using namespace zylui::datatransfer;
    OleInitialize(nullptr);
    RegisterCustomOSDataType(L"picture", CF_DIB);
    BITMAPINFOHEADER const header = {sizeof header, 2, 2, 1, 32, BI_RGB, 0, 0, 0, 0, 0};
    DWORD const pixels[] = {0xFFFF0000, 0xFF00FF00, 0xFF0000FF, 0xFF123456};
    // The header has 40 bytes and the four pixels 16, so 56 bytes have to come back unchanged.
    std::vector<unsigned char> picture(sizeof header + sizeof pixels), pasted;
    std::memcpy(picture.data(), &header, sizeof header);
    std::memcpy(picture.data() + sizeof header, pixels, sizeof pixels);

    for (std::string const form : {"image/png", "image/bmp"}) {
        SCOPED_TRACE(form);
        auto const data = NewClipboardSendData();
        data->PutAsBytes(L"picture", picture.data(), picture.size());
        ASSERT_TRUE(data->PutOnClipboard());
        // Paste fetches the program's own picture in this form, and Copy hands the same bytes to
        // another owner, so one round covers writing and reading.
        Copy(Paste(form), "xclip -quiet -selection clipboard -t " + form);

        EXPECT_TRUE(NewClipboardReceiveData()->GetAsBytes(L"picture", pasted));
        EXPECT_EQ(pasted, picture);
        EXPECT_FALSE(clipboard.Has(Clipboard::kText));

        Copy("broken", "xclip -quiet -selection clipboard -t " + form);
        EXPECT_FALSE(NewClipboardReceiveData()->GetAsBytes(L"picture", pasted));
    }
    OleUninitialize();
}

// It is not waited for again and again, and keeps what the user copied.
TEST_F(RealClipboardTest, AnOwnerThatHangsIsGivenUp)
{
    for (bool const hasTold : {false, true}) {
        SCOPED_TRACE(hasTold);
        auto const text = MakeText(1'000'000);
        Copy(text);
        // Only the second round asks beforehand which forms there are, so the owner hangs once
        // before it has told them and once after.
        EXPECT_TRUE(!hasTold || clipboard.Has(Clipboard::kText));
        owner->Signal(SIGSTOP);
        EXPECT_EQ(clipboard.Get(Clipboard::kText), std::nullopt);
        EXPECT_EQ(clipboard.Has(Clipboard::kText), hasTold);
        EXPECT_FALSE(clipboard.IsOurs());

        owner->Signal(SIGCONT);
        // Once the owner goes on, its text must be available again, so giving up must not be for
        // good.
        EXPECT_TRUE(WaitFor([&] { return clipboard.Get(Clipboard::kText) == text; }));
    }
}

// As from a remote desktop
TEST_F(RealClipboardTest, ATextIsPastedThoughItTakesAMoment)
{
    for (bool const hasTold : {false, true}) {
        SCOPED_TRACE(hasTold);
        Copy("text");
        EXPECT_TRUE(!hasTold || clipboard.Has(Clipboard::kText));
        owner->Signal(SIGSTOP);
        // The future waits for its thread when the round ends, so the next Copy cannot replace
        // owner while the thread still uses it.
        auto const later = std::async(std::launch::async, [&] {
            std::this_thread::sleep_for(std::chrono::milliseconds(1500));
            owner->Signal(SIGCONT);
        });
        EXPECT_EQ(clipboard.Get(Clipboard::kText), "text");
    }
}

TEST_F(RealClipboardTest, AnAnswerCountsThoughSomethingElseIsCopiedRightAfter)
{
    clipboard.Offer({}, {});
    Counter const counter;
    ASSERT_TRUE(WaitFor([&] { return !clipboard.IsOurs(); }));
    for (auto const* const number : {"1", "2", "3"})
        EXPECT_EQ(clipboard.Get(Clipboard::kText), number);
}

TEST_F(RealClipboardTest, AnOwnerThatEndsTakesItsTextAlong)
{
    Copy("text");
    EXPECT_TRUE(clipboard.Has(Clipboard::kText));
    owner.reset();
    EXPECT_TRUE(WaitFor([&] { return !clipboard.Has(Clipboard::kText); }));
}

TEST_F(RealClipboardTest, ATextOutlivesTheProgramWhereTheDesktopKeepsIt)
{
    auto const text = MakeText(3'000'000);
    clipboard.Offer({Clipboard::kText}, [&](Clipboard::Form) { return text; });
    Keeper keeper;
    // The keeper needs a thread of its own, since it asks for the text while HandOver has to be
    // there to give it.
    auto kept = std::async(std::launch::async, [&] { return keeper.Keep(); });
    static_cast<platform::XClipboard&>(clipboard).HandOver();
    EXPECT_TRUE(kept.get() == text);
}

} // namespace
