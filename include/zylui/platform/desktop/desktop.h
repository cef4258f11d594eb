#pragma once

#include "zylui/platform/base/types.h"

#include <functional>
#include <optional>
#include <string>
#include <vector>

namespace platform {

class Keymap;

// The clipboard belongs to the program in which something was copied last. That program keeps the
// data, and the others ask it for them, so nothing moves before it is pasted. An owner that hangs
// is given up after a moment and keeps what it has. Of all that can be copied only texts and
// pictures are shared.
class Clipboard {
public:
    virtual ~Clipboard() = default;

    enum Form {
        kText, // in UTF-8, with lines that end in LF
        kPng, // the file
        kBitmap // a BMP file
    };

    // Something was copied here. The source is called for each program that pastes, while this one
    // looks for input.
    using Source = std::function<std::string(Form)>;
    virtual void Offer(std::vector<Form> const& forms, Source source) = 0;
    virtual bool IsOurs() = 0; // until something is copied elsewhere

    virtual bool Has(Form form) = 0;
    virtual std::optional<std::string> Get(Form form) = 0; // none: not in that form, or no answer

    // Plain text alone. Without a source there is nothing that others can have.
    using TextSource = std::function<std::wstring()>;
    void Offer(TextSource text);
    std::optional<std::wstring> GetText();
};

// What people drag, for the windows of other programs. Texts and files go out, as copies.
class DragOut {
public:
    virtual ~DragOut() = default;

    // Called when another program wants the text, whose lines end in LF, or the paths, each with a
    // 0 behind it. Either may be missing.
    using Source = std::function<std::wstring()>;
    // When a drag begins, over this program yet. Some desktops see none that is told of later.
    virtual void Begin(Source text, Source paths) = 0;
    virtual bool MoveTo(POINT position) = 0; // whether the program there takes it, as it last said
    virtual void Leave() = 0; // it is over this program again
    virtual bool Drop() = 0; // where it was last; true: it was taken
    virtual void End() = 0;
};

// All that the layer knows of the screen: pixels go out, raw input comes in, in screen coordinates.
// It knows nothing of child windows, focus, messages or capture rules. A surface stands for a
// top-level window while that is shown. The interface thread calls everything but Wake.
class Desktop {
public:
    static constexpr int kOrdinaryResolution = 96;
    static constexpr UINT kOrdinaryDoubleClickTime = 500;

    using Surface = unsigned; // 0 is no surface

    enum class Kind { Normal, Popup, Tip };
    struct SurfaceOptions {
        Kind kind = Kind::Normal;
        bool perPixelAlpha = false;
        RECT bounds = {};
        Surface owner = 0; // stays above it
        std::wstring title;
    };

    // Premultiplied 32-bit pixels of the whole surface, rows from the top.
    struct Pixels {
        void const* bytes;
        int width, height, stride;
    };

    struct Screen {
        RECT bounds, workArea;
        bool primary;
        std::wstring name;
    };

    struct Placement {
        RECT bounds; // empty: the desktop has yet to choose them
        RECT restored; // to which it goes back from maximised
        bool maximised;
    };

    struct Event {
        enum class Type {
            Nothing,
            PointerMove,
            PointerLeft, // it is over no surface any more
            Button, // virtualKey, down
            Wheel, // wheelX, wheelY in steps of 120, up and right positive
            Touch, // touchId, down or moved or lifted
            Key, // virtualKey (VK_RMENU for AltGr), scanCode (PC set 1), extended, letter, text,
                 // down, keyId; a release may name no more, and is that of what went down
            Text, // a character that no single key made: input methods, composed ones
            Draft, // text that an input method has under construction, in place of the last
            DraftEnd, // it leaves the text as it stands
            Exposed,
            Moved, // by the desktop, to where GetPlacement() tells
            Minimised, // by the desktop or as wished
            Restored,
            CloseWished,
            FocusGained,
            FocusLost,
            PressedElsewhere, // while a popup is open, maybe on what takes no focus
            // The last ones tell what another program drags over a window.
            FilesDragged, // text: the paths, with a 0 behind each
            TextDragged,
            DragMoved, // or it rests
            DragLeft,
            DragDropped
        };
        enum class TouchPhase { Down, Move, Up };

        // Those in force for the event, be they held, tapped before it or locked. What a key itself
        // changes is yet to come.
        enum Modifier : unsigned {
            kShift = 1,
            kControl = 2,
            kAlt = 4,
            kAltGr = 8,
            kCapsLock = 16,
            kNumLock = 32,
            kSuper = 64, // the desktop's own shortcuts
            kAsBefore = 128 // for who doesn't know them, such as programs and tests
        };

        Type type = Type::Nothing;
        Surface surface = 0;
        DWORD time = 0; // of Ticks()
        POINT position = {}; // on the screen
        unsigned modifiers = kAsBefore;
        bool down = false;
        bool repeat = false; // of a key, as the layer finds out
        bool extended = false;
        UINT keyId = 0;
        UINT virtualKey = 0;
        UINT scanCode = 0;
        UINT letter = 0; // or sign by which shortcuts go, a capital
        int wheelX = 0, wheelY = 0;
        DWORD touchId = 0;
        TouchPhase phase = TouchPhase::Down;
        std::wstring text; // of a key: what it types, Ctrl and Alt left aside
        ULONG_PTR extraInfo = 0; // tells a finger's or a program's input from the user's own

        // It may lead people elsewhere, where an input method begins anew.
        bool IsPress() const { return down || type == Type::Text; }
    };

    virtual ~Desktop() = default;

    virtual Surface Create(SurfaceOptions const& options) = 0; // hidden
    virtual void Destroy(Surface surface) = 0;
    // Without it the desktop gives the focus to none that is merely shown.
    virtual void Show(Surface surface, bool activate) = 0;
    virtual void Hide(Surface surface) = 0;
    virtual void Place(Surface surface, RECT const& bounds) = 0;
    virtual void Fill(Surface surface, RECT const& screens) = 0; // over panels, too
    // As the desktop last told, or as it was asked for since
    virtual Placement GetPlacement(Surface surface) const = 0;
    // The desktop itself moves or sizes it, as the hit code of its frame says, with the pointer
    // that was pressed there, until the button comes up. False where that is left to the program.
    virtual bool LetDrag(Surface surface, int hitCode, POINT pressed) = 0;
    // Between which the user may size it by the desktop's own means; not at all without the
    // largest.
    virtual void SetLimits(Surface surface, SIZE smallest, SIZE largest) = 0;
    virtual void Raise(Surface surface) = 0;
    virtual void SetOwner(Surface surface, Surface owner) = 0;
    virtual void SetModal(Surface surface, bool modal) = 0; // it closes off its owner
    virtual void SetTopmost(Surface surface, bool topmost) = 0;
    virtual void SetTitle(Surface surface, std::wstring const& title) = 0;
    virtual void SetOpacity(Surface surface, float opacity) = 0;
    virtual void SetClickThrough(Surface surface, bool clickThrough) = 0; // to what lies below
    virtual void Minimise(Surface surface) = 0;
    virtual void Restore(Surface surface) = 0; // from minimised
    virtual void Maximise(Surface surface, bool maximise) = 0; // it is placed as well
    virtual void Focus(Surface surface) = 0;
    virtual void ExpectFocus(Surface surface) = 0; // the desktop gives it by itself, if at all
    virtual bool HasFocus(Surface surface) const = 0; // the events tell of it later
    virtual void Present(
        Surface surface, Pixels const& pixels, RECT const* changed, std::size_t count) = 0;

    virtual void GrabPointer(bool grab) = 0; // wherever it goes
    virtual void MovePointer(POINT position) = 0;
    virtual POINT GetPointer() const = 0;
    // False where another program's window covers them. Tips are looked through.
    virtual bool IsOverSurface(POINT position) const = 0;
    // No bytes: the pointer is hidden.
    virtual void SetCursor(Pixels const& picture, POINT hotSpot) = 0;
    // The stock cursors IDC_ARROW and its neighbours, by number.
    virtual void SetStockCursor(UINT identifier) = 0;
    virtual Keymap& GetKeymap() = 0; // as the user has set it up
    virtual bool HasInputMethod() const = 0;
    virtual void DiscardDraft() = 0; // the input method begins anew
    // Where people write a text just now, below the caret. There the input method offers what to
    // choose from. Nowhere: keys are for the program. With an input method nothing is told that
    // came behind a press until this is called again.
    virtual void SetWritingPlace(std::optional<POINT> place) = 0;

    virtual std::vector<Screen> GetScreens() const = 0;
    virtual int GetResolution() const = 0; // how many pixels of a text make an inch
    virtual UINT GetDoubleClickTime() const = 0; // in milliseconds
    virtual bool HasTouchScreen() const = 0;
    virtual Clipboard& GetClipboard() = 0;
    virtual DragOut* GetDragOut() = 0; // null where there are no other programs
    // Whether a window takes what another program drags. Each event of it but DragLeft waits for
    // that.
    virtual void AnswerDrag(bool takes) = 0;
    virtual bool PlaySoundFile(std::wstring const& path) = 0;
    virtual void Beep() = 0;
    // A web address in the user's browser; that of a file selects it in the file browser.
    virtual bool OpenAddress(std::wstring const& address) = 0;

    virtual DWORD Ticks() const = 0; // milliseconds; any thread
    virtual long long Counter() const = 0; // nanoseconds of the same clock; any thread
    virtual void Sleep(DWORD milliseconds); // any thread

    // Waits until input is there, Wake was called or the time is over; a negative limit waits for
    // ever.
    virtual void Wait(int milliseconds) = 0;
    virtual void Wake() = 0; // from any thread
    virtual bool Poll(Event& event) = 0; // the next raw event
    virtual bool HasEnded() const { return false; } // as when people log out

    // The one in use: a real desktop where a display can be opened, else a headless one. A test
    // asks for the headless one by UseHeadlessDesktop() before the first call.
    static Desktop& Get();
};

void UseHeadlessDesktop();

// The one in use has ended, and so does the program: it goes on without one, and its loops are told
// to quit.
void LeaveDesktop();

} // namespace platform
