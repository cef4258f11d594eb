/*
 * Checks with a real pointer which windows hear of its moves, presses and wheel turns. The Hand
 * acts on the X server, the messages come back through Answer, which counts them, and the tests
 * wait for those counts. The wheel test drives xdotool over two text fields instead and asks each
 * for its first visible line.
 */
#include "Hand.h"
#include "RealControlTest.h"
#include "zylui/entry/UI_TextEdit.h"

namespace {

class RealPointerTest : public RealDeskTest {
protected:
    LRESULT Answer(HWND window, UINT message, WPARAM wParam, LPARAM lParam) override
    {
        if (message == WM_LBUTTONDOWN)
            SetCapture(window);
        else if (message == WM_LBUTTONUP)
            ReleaseCapture();
        else if (message == WM_MOUSEMOVE)
            ++moves, hovered = window;
        else if (message == WM_PAINT)
            ++pictures;
        else if (message == WM_TIMER)
            ++ticks;
        // The handler itself causes the next move, so they do not run dry while movesOn holds. The
        // count has just grown, so each target differs from the last: 201, 202, up to 249, then
        // 200.
        if (message == WM_MOUSEMOVE && movesOn) {
            Sleep(5); // of work, such as a preview
            hand.MoveTo(200 + moves % 50, 200);
        }
        // EndPaint settles the old region and InvalidateRect at once asks for a new one, so
        // another WM_PAINT is due again.
        if (message == WM_PAINT && isRestless) {
            PAINTSTRUCT paint;
            BeginPaint(window, &paint);
            EndPaint(window, &paint);
            InvalidateRect(window, nullptr, FALSE);
            return 0;
        }
        return RealDeskTest::Answer(window, message, wParam, lParam);
    }

    static bool AwaitPointerAt(int x)
    {
        return Await([=] {
            POINT place = {};
            GetCursorPos(&place);
            return place.x == x;
        });
    }

    // As a program does that always has something to do
    template <class Condition> static bool AwaitAtWork(Condition const& condition)
    {
        MSG message;
        // The condition and the time are looked at after each single message. Await empties the
        // queue first, which need not end while handlers keep filling it.
        for (DWORD const start = GetTickCount(); !condition() && GetTickCount() - start < 5000;)
            if (PeekMessageW(&message, nullptr, 0, 0, PM_REMOVE))
                DispatchMessageW(&message);
        return condition();
    }

    Hand hand;
    int moves = 0, pictures = 0, ticks = 0;
    HWND hovered = nullptr;
    bool movesOn = false; // without a pause
    bool isRestless = false; // and paints itself all the time
};

TEST_F(RealPointerTest, IsFollowedAfterADragThatEndedBesideAllWindows)
{
    Make(L"main", WS_POPUP, {100, 100, 300, 300});
    hand.MoveTo(200, 200);
    EXPECT_TRUE(Await([&] { return moves > 0; }));
    hand.PressButton(true);
    EXPECT_TRUE(Await([] { return GetCapture(); }));
    hand.MoveTo(600, 400);
    hand.PressButton(false);
    EXPECT_TRUE(Await([] { return !GetCapture(); }));
    hand.MoveTo(700, 500);
    // The drag brought moves too. Only when the pointer is known to be here may the count start
    // again, or a late one could pass for the return.
    EXPECT_TRUE(AwaitPointerAt(700));
    moves = 0;
    hand.MoveTo(200, 200); // where it was pressed
    EXPECT_TRUE(Await([&] { return moves > 0; }));
}

// A mouse tells of a thousand moves a second.
TEST_F(RealPointerTest, AFilmGoesOnWhilePeopleMoveTheMouseWithoutAPause)
{
    constexpr UINT_PTR kFilm = 1;
    auto* const window = Make(L"main", WS_POPUP, {100, 100, 300, 300});
    EXPECT_TRUE(Await([&] { return pictures > 0; }));
    movesOn = true;
    hand.MoveTo(200, 200);
    EXPECT_TRUE(AwaitAtWork([&] { return moves > 2; }));
    // WM_PAINT and WM_TIMER come after other messages, so endless moves could hold them back for
    // good. Five pictures in a row show that the first was no lucky gap.
    for (int i = 0; i < 5; ++i) {
        pictures = 0;
        InvalidateRect(window, nullptr, FALSE);
        EXPECT_TRUE(AwaitAtWork([&] { return pictures > 0; }));
    }
    SetTimer(window, kFilm, 0, nullptr);
    EXPECT_TRUE(AwaitAtWork([&] { return ticks > 0; }));
    movesOn = false;
}

TEST_F(RealPointerTest, WhatComesToLightUnderARestingMouseHearsOfItAlsoInARestlessProgram)
{
    for (bool const restless : {false, true}) {
        SCOPED_TRACE(restless);
        isRestless = restless;
        auto* const below = Make(L"below", WS_POPUP, {100, 100, 300, 300});
        auto* const above = Make(L"above", WS_POPUP, {100, 100, 300, 300});
        // The second round needs another y, as the pointer still rests at 200, 200 and would not
        // move.
        hand.MoveTo(200, restless ? 220 : 200);
        EXPECT_TRUE(AwaitAtWork([&] { return hovered == above; }));
        // The pointer stays where it is, so hovered changes only if the window that is now under
        // it is sent a move of its own.
        DestroyWindow(above);
        EXPECT_TRUE(AwaitAtWork([&] { return hovered == below; }));
        auto* const child = CreateWindowExW(0, L"RealDeskTest", L"", WS_CHILD | WS_VISIBLE, 0, 0,
            200, 200, below, nullptr, nullptr, nullptr);
        EXPECT_TRUE(AwaitAtWork([&] { return hovered == child; }));
        DestroyWindow(below);
    }
    isRestless = false;
}

class RealWheelTest : public RealControlTest {
protected:
    using UI_TextEdit = zylui::controls::UI_TextEdit;

    boost::intrusive_ptr<UI_TextEdit> AddText(float x)
    {
        using namespace zylui;
        using namespace zylui::controls;
        auto const added = Show(new UI_TextEdit(Flags<ULong32>(
                                    kEditTextFlag_Multiline | kEditTextFlag_VerticalScrollBar)),
            {x, 20, 200, 200});
        std::wstring text;
        for (int i = 0; i < 100; ++i)
            text += L"line " + std::to_wstring(i) + L"\r\n";
        added->SetValue(text);
        return added;
    }
    static LRESULT GetFirstLine(UI_TextEdit const& text)
    {
        HWND edit = nullptr;
        text.Acc_GetPlatformWindow(edit);
        return SendMessageW(edit, EM_GETFIRSTVISIBLELINE, 0, 0);
    }

    boost::intrusive_ptr<UI_TextEdit> left = AddText(20), right = AddText(260);
};

TEST_F(RealWheelTest, TurnsTheTextUnderThePointer)
{
    Run("xdotool mousemove 200 200 click 1");
    EXPECT_TRUE(Await([&] { return left->IsEditing(); }));
    // Two notches at three lines each make 6, in the field without the focus.
    Run("xdotool mousemove 440 200 click 5 click 5");
    EXPECT_TRUE(Await([&] { return GetFirstLine(*right) == 6; }));
    EXPECT_EQ(GetFirstLine(*left), 0);
    // The key follows the wheel, so once the a has come, the turn has been dealt with too. The
    // lines of the text hold no a of their own.
    Run("xdotool mousemove 200 200 click 5 type a");
    EXPECT_TRUE(Await([&] { return left->GetValue().find(L'a') != std::wstring::npos; }));
    EXPECT_EQ(GetFirstLine(*right), 6);
}

} // namespace
