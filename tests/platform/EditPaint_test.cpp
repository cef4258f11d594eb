#include "WindowTest.h"

#include <functional>
#include <iterator>
#include <random>

namespace {

class EditPaintTest : public WindowTest {
protected:
    HWND main = Make("main", WS_POPUP | WS_VISIBLE, {0, 0, 400, 300});
    HWND other = Make("other", WS_CHILD | WS_VISIBLE, {0, 250, 400, 300}, main);
    HWND edit = nullptr;
    COLORREF ground = 0xFFFFFF;
    std::vector<HGDIOBJ> made;

    void Open(DWORD style)
    {
        auto const answer = [this](HWND, WPARAM wParam, LPARAM) {
            SetTextColor(reinterpret_cast<HDC>(wParam), ground ^ 0xFFFFFF);
            made.push_back(CreateSolidBrush(ground));
            return reinterpret_cast<LRESULT>(made.back());
        };
        On("main", WM_CTLCOLOREDIT, answer);
        On("main", WM_CTLCOLORSTATIC, answer);
        DestroyWindow(edit);
        edit = CreateWindowExW(0, L"EDIT", nullptr, WS_CHILD | WS_VISIBLE | style, 10, 10, 200, 150,
            main, nullptr, nullptr, nullptr);
        SetFocus(edit);
    }
    void TearDown() override
    {
        WindowTest::TearDown();
        for (auto* const each : made)
            DeleteObject(each);
    }

    void Send(UINT message, WPARAM wParam = 0, LPARAM lParam = 0) const
    {
        SendMessageW(edit, message, wParam, lParam);
    }
    void SetFont(int height)
    {
        LOGFONTW font = {};
        font.lfHeight = -height;
        made.push_back(CreateFontIndirectW(&font));
        Send(WM_SETFONT, reinterpret_cast<WPARAM>(made.back()));
    }
    void SetDraft(std::wstring const& text)
    {
        platform::Desktop::Event draft;
        draft.type = platform::Desktop::Event::Type::Draft;
        draft.text = text;
        desk.Push(draft);
    }
};

// Whatever people and owners do, only what looks otherwise is painted. What then shows must be what
// a whole paint leads to.
TEST_F(EditPaintTest, WhatIsLeftUnpaintedLooksAsItShould)
{
    static constexpr wchar_t const* kParts[] = {L"a", L"fi", L" ", L"\n", L"\r\n", L"some words ",
        L"\u00C5\u1EBF", L"\u05E9\u05DC\u05D5\u05DD ", L"25 ", L"\u0633\u0644", L"(", L"\t",
        L"\u4E2D\u6587", L"Z\u0351\u0352\u0357\u0325\u0326", L"\u0E17\u0E35\u0E48", L"\U0001F44D",
        L"line\r\nline\r\nline\r\nline\r\n", L"longwordwithoutanyblanksthatisbroken"};
    static constexpr int kKeys[] = {VK_LEFT, VK_RIGHT, VK_HOME, VK_END, VK_BACK, VK_DELETE, VK_UP,
        VK_DOWN, VK_PRIOR, VK_NEXT, VK_RETURN};
    static constexpr DWORD kStyles[] = {ES_MULTILINE | WS_VSCROLL, ES_MULTILINE,
        ES_MULTILINE | ES_AUTOHSCROLL | WS_VSCROLL | WS_HSCROLL, ES_MULTILINE | ES_CENTER,
        ES_AUTOHSCROLL, ES_MULTILINE | ES_AUTOHSCROLL | ES_RIGHT | ES_NOHIDESEL};

    constexpr int kSteps = 40;

    std::mt19937 random(1);
    auto const pick = [&](std::size_t below) { return static_cast<int>(random() % below); };
    auto const getPart = [&] { return std::wstring(kParts[pick(std::size(kParts))]); };
    auto const getPoint = [&] { return POINT{pick(220), pick(170)}; };
    std::vector<std::pair<char const*, std::function<void()>>> const deeds = {
        {"type", [&] { desk.Type(getPart()); }},
        {"press", [&] { desk.Press(kKeys[pick(std::size(kKeys))]); }},
        {"select", [&] { desk.Press(kKeys[pick(std::size(kKeys))], {VK_SHIFT}); }},
        {"click", [&] { desk.Click(getPoint(), 1 + pick(3)); }},
        {"drag", [&] { desk.Drag(getPoint(), getPoint()); }},
        {"wheel", [&] { desk.Wheel(pick(5) - 2, pick(3) - 1); }},
        {"undo", [&] { desk.Press('Z', {VK_CONTROL}); }},
        {"select by the owner", [&] { Send(EM_SETSEL, pick(100), pick(100)); }},
        {"replace",
            [&] { Send(EM_REPLACESEL, pick(2), reinterpret_cast<LPARAM>(getPart().c_str())); }},
        {"blink", [&] { desk.Advance(530); }},
        {"draft", [&] { SetDraft(pick(2) ? L"\u05E9\u05DC" : L""); }},
        {"scroll", [&] { Send(EM_LINESCROLL, 0, pick(9) - 4); }},
        {"focus", [&] { SetFocus(pick(2) ? edit : other); }},
        {"ask for lines", [&] { Send(EM_GETLINECOUNT); }},
        {"paste much",
            [&] {
                std::wstring text;
                for (int i = 0; i < 40; ++i)
                    text += getPart();
                desk.SetClipboardText(text);
                desk.Press('V', {VK_CONTROL});
            }},
        {"set text", [&] { SetWindowTextW(edit, (getPart() + getPart()).c_str()); }},
        {"set a part anew",
            [&] {
                std::wstring text(std::size_t(SendMessageW(edit, WM_GETTEXTLENGTH, 0, 0)), 0);
                Send(WM_GETTEXT, text.size() + 1, reinterpret_cast<LPARAM>(text.data()));
                text.insert(std::size_t(pick(text.size() + 1)), getPart());
                SetWindowTextW(edit, (getPart() + text).c_str());
            }},
        {"resize", [&] { SetWindowPos(edit, nullptr, 10, 10, 50 + pick(160), 10 + pick(150), 0); }},
        {"font", [&] { SetFont(8 + pick(12)); }},
        {"margins", [&] { Send(EM_SETMARGINS, EC_LEFTMARGIN, MAKELPARAM(pick(9), 0)); }},
        {"password", [&] { Send(EM_SETPASSWORDCHAR, pick(2) ? L'*' : 0); }},
        {"read only", [&] { Send(EM_SETREADONLY, pick(2)); }},
        {"colour",
            [&] {
                ground = pick(2) ? 0x302010 : 0xFFFFFF;
                RECT const part = {0, 0, 9, 9}; // where it hears of that
                InvalidateRect(edit, &part, FALSE);
            }},
        {"hide",
            [&] {
                ShowWindow(edit, SW_HIDE);
                ShowWindow(edit, SW_SHOWNA);
            }},
        {"another program",
            [&] {
                desk.SwitchAway();
                desk.SwitchBack();
            }},
    };
    for (DWORD const style : kStyles) {
        Open(style);
        for (int i = 0; i < kSteps; ++i) {
            // Mostly what people do
            auto const& [name, perform] = deeds[pick(pick(3) ? 12 : deeds.size())];
            perform();
            desk.Run();
            auto const shown = desk.GetScreenshot(main);
            InvalidateRect(edit, nullptr, FALSE);
            desk.Run();
            ASSERT_TRUE(shown.pixels == desk.GetScreenshot(main).pixels)
                << "after " << name << ", step " << i << " of style " << std::hex << style;
        }
    }
}

} // namespace
