#pragma once

#include "platform/base/translation.h"
#include "platform/gdi/drawing.h"
#include "platform/user/window_internal.h"

#include <functional>
#include <string>
#include <vector>

// What the layer's own dialogs are made of: a window that asks something, and the controls on it,
// in the look of the interface around them.

namespace platform {

struct PanelLook {
    struct Face {
        Colour high, low;
    };
    Colour ground, paper, outline, text, dimText, chosen, focus, line;
    Face face, hotFace, pressedFace;
};

class Panel;

// What screen readers say of a control or of one of its rows
struct PanelSpeech {
    LONG role = 0; // none: they pass it by
    std::wstring name = {}, value = {};
    LONG state = 0;
    RECT place = {0, 0, 0, 0};
};

// Its points and its place are those of the panel. Who presses it may end the dialog, but not the
// panel.
class PanelControl {
public:
    explicit PanelControl(Panel& panel);
    virtual ~PanelControl() = default;
    PanelControl(PanelControl const&) = delete;
    PanelControl& operator=(PanelControl const&) = delete;

    void Place(RECT const& place);
    RECT const& GetPlace() const { return mPlace; }
    bool IsShown() const { return !IsEmpty(mPlace); }
    void Redraw() const;

    virtual void Open() { } // its window is there
    virtual void Draw(HDC dc, cairo_t* cairo) const = 0;
    virtual bool TakesFocus() const { return IsShown(); }
    virtual bool TakesFocusByPress() const { return TakesFocus(); }
    virtual void FocusChanged(bool /*hasFocus*/) { Redraw(); }
    virtual void ReachedByTab() { }
    virtual void Hover(POINT) { }
    virtual void Press(POINT, bool /*isDouble*/) { }
    virtual void Drag(POINT) { }
    virtual void Release(POINT) { }
    virtual void Turn(int /*lines*/) { }
    virtual bool TakeKey(WPARAM) { return false; }
    virtual void Type(wchar_t) { }
    virtual bool TakeCommand(HWND /*from*/, UINT /*code*/) { return false; }

    virtual PanelSpeech Speak() const { return {}; }
    virtual std::size_t GetRowCount() const { return 0; }
    virtual std::size_t GetCurrentRow() const { return 0; } // rows count from 1 here; 0: none
    virtual PanelSpeech SpeakRow(std::size_t /*row*/) const { return {}; }

    std::wstring spokenName; // where no text on it says so

protected:
    virtual void Placed() { }

    Panel& mPanel;

private:
    RECT mPlace = {0, 0, 0, 0};
};

class Panel {
public:
    virtual ~Panel() = default;
    Panel(Panel const&) = delete;
    Panel& operator=(Panel const&) = delete;

    // The owner's window decides about the look. Answers whether people accepted.
    bool Run(HWND owner);
    void Close(bool accepted);
    virtual void Accept() = 0; // Return, or a press on the button that says so

    HWND GetWindow() const { return mWindow; }
    PanelLook const& GetLook() const;
    void Redraw() const;
    void Focus(PanelControl& control);
    bool HasFocus(PanelControl const& control) const { return mFocused == &control; }
    bool IsHot(PanelControl const& control) const { return mHot == &control; }
    bool IsPressed(PanelControl const& control) const { return mPressed == &control; }
    std::size_t GetNumber(PanelControl const& control) const; // counted from 1
    void TellScreenReader(DWORD event, PanelControl const& control) const;

    std::wstring title;

protected:
    Panel(SIZE size, SIZE smallest); // of the content in units; both the same: it keeps its size

    virtual void LayOut(SIZE size) = 0;
    virtual void Opened() { } // not shown yet: the place for hooks
    virtual LRESULT TakeOther(UINT message, WPARAM wParam, LPARAM lParam);

private:
    friend class PanelControl;
    class Speaker;

    static LRESULT Procedure(HWND handle, UINT message, WPARAM wParam, LPARAM lParam);
    static void Register();
    void FollowScale();
    LRESULT Take(UINT message, WPARAM wParam, LPARAM lParam);
    LRESULT AnswerScreenReader(LONG object) const;
    bool TakeKey(MSG const& message);
    void TakePointer(UINT message, POINT point);
    void Paint();
    void StepFocus(int direction);
    PanelControl* FindAt(POINT point) const;
    void SetHot(PanelControl* control);

    SIZE mSize, mSmallest;
    double mScale = 1; // of the interface, as it was laid out
    HWND mWindow = nullptr;
    bool mIsDark = false;
    bool mIsClosed = true, mIsAccepted = false;
    HBRUSH mPaper = nullptr;
    std::vector<PanelControl*> mControls; // as Tab goes through them
    PanelControl *mFocused = nullptr, *mHot = nullptr, *mPressed = nullptr;
};

// The controls

class PanelText : public PanelControl {
public:
    explicit PanelText(Panel& panel, std::wstring text = {})
        : PanelControl(panel)
        , mText(std::move(text))
    {
    }

    void SetText(std::wstring text);
    void Draw(HDC dc, cairo_t* cairo) const override;
    bool TakesFocus() const override { return false; }
    PanelSpeech Speak() const override;

private:
    std::wstring mText;
};

class PanelButton : public PanelControl {
public:
    PanelButton(Panel& panel, std::wstring text, std::function<void()> action);

    void SetText(std::wstring text);
    int GetWidth() const; // that its text needs

    bool isDefault = false; // what Return presses

    void Draw(HDC dc, cairo_t* cairo) const override;
    // Like Return, a press on the default button is meant for what people are doing.
    bool TakesFocusByPress() const override { return !isDefault; }
    void Press(POINT point, bool isDouble) override;
    void Drag(POINT point) override;
    void Release(POINT point) override;
    bool TakeKey(WPARAM key) override;
    PanelSpeech Speak() const override;

protected:
    void DrawFace(cairo_t* cairo) const;

    std::wstring mText;
    std::function<void()> mAction;

private:
    bool mIsDown = false;
};

// One of several texts, chosen from a menu
class PanelChoice : public PanelButton {
public:
    PanelChoice(Panel& panel, std::function<void()> changed);

    void SetItems(std::vector<std::wstring> items);
    std::size_t Get() const { return mChosen; }
    void Set(std::size_t item); // tells nobody

    void Draw(HDC dc, cairo_t* cairo) const override;
    void Press(POINT point, bool isDouble) override;
    bool TakeKey(WPARAM key) override;
    PanelSpeech Speak() const override;

private:
    void OpenMenu();
    void Choose(std::size_t item);

    std::vector<std::wstring> mItems;
    std::size_t mChosen = 0;
};

// A line of text that people edit. It can be read and set with and without a window.
class PanelField : public PanelControl {
public:
    PanelField(Panel& panel, std::function<void()> edited);

    std::wstring const& GetText() const { return mText; }
    void SetText(std::wstring const& text); // tells nobody
    void SelectAll() const;
    void ReachedByTab() override { SelectAll(); }

    std::function<void()> focused;
    std::function<void()> left; // the focus is elsewhere now

    void Open() override;
    void Draw(HDC dc, cairo_t* cairo) const override;
    void FocusChanged(bool hasFocus) override;
    bool TakeCommand(HWND from, UINT code) override;
    PanelSpeech Speak() const override;

protected:
    void Placed() override;

private:
    std::wstring mText;
    std::function<void()> mEdited;
    HWND mEdit = nullptr;
    bool mIsSetting = false;
};

// Rows that may be many: only those in view are asked for.
class PanelList : public PanelControl {
public:
    struct Row {
        std::wstring text;
        HICON icon;
    };

    using PanelControl::PanelControl;

    std::function<Row(std::size_t)> getRow;
    std::function<void()> selected; // by people
    std::function<void()> opened; // by a double click or Return
    std::function<void()> goBack; // by Backspace
    std::wstring emptyText;
    bool takesSeveral = false;

    void SetCount(std::size_t count); // from the top again, with nothing selected
    std::vector<std::size_t> const& GetSelected() const { return mSelected; } // in their order
    void Select(std::vector<std::size_t> rows); // tells nobody

    void Draw(HDC dc, cairo_t* cairo) const override;
    void Press(POINT point, bool isDouble) override;
    void Drag(POINT point) override;
    void Turn(int lines) override;
    bool TakeKey(WPARAM key) override;
    void Type(wchar_t character) override;
    PanelSpeech Speak() const override;
    std::size_t GetRowCount() const override { return mCount; }
    std::size_t GetCurrentRow() const override { return mCurrent + 1; }
    PanelSpeech SpeakRow(std::size_t row) const override;
    static int GetRowHeight();

private:
    static constexpr std::size_t kNone = static_cast<std::size_t>(-1);

    std::size_t GetShownCount() const; // that are whole
    std::size_t GetFirst() const;
    void ScrollTo(std::size_t first);
    struct ScrollBar GetScrollBar() const;
    void SelectByUser(std::size_t row, bool extends, bool toggles);
    void GoTo(std::size_t row); // which comes into view
    std::size_t FindTyped(std::wstring const& start, std::size_t from) const; // or none

    std::size_t mCount = 0;
    std::size_t mFirst = 0;
    std::vector<std::size_t> mSelected;
    std::size_t mCurrent = kNone; // that the keys start from
    std::size_t mAnchor = 0; // of a range
    std::wstring mTyped;
    DWORD mLastTyped = 0;
    POINT mThumbPress = {-1, -1};
    std::size_t mPressedFirst = 0;
};

} // namespace platform
