/*
 * Times the native edit control as it is created, filled into a form, typed into, appended to,
 * pasted into and resized. Each benchmark builds a Desk, which supplies the headless desktop, the
 * manager and a visible window, and most take their control from MakeEdit. Typing, pasting and
 * resizing call UpdateWindow in the loop, so that the painting they cause is counted too.
 */
#include "BareEdit.h"
#include "zylui/controls/OS_EditText_WIN.h"
#include "zylui/entry/UI_TextEdit.h"
#include "zylui/platform/desktop/desktop.h"
#include "zylui/ui/OS_NodeManager.h"
#include "zylui/utility/StartupShutdownGdiPlus.h"

#include <benchmark/benchmark.h>

// The system's text field: made, typed into and written to, each with a short and a long text.
namespace {

using namespace zylui;
using namespace zylui::controls;

class Manager : public ui::OS_NodeManager {
public:
    Manager() = default;
    ~Manager() override = default;
};

struct Desk {
    Desk()
    {
        platform::UseHeadlessDesktop();
        ui::OS_Window::UI_Initialize(nullptr);
        window.UI_CreateWindow(L"", nullptr, {0, 0, 640, 480}, WS_POPUP | WS_VISIBLE, 0);
    }

    auto MakeEdit(ULong32 flags)
    {
        auto const edit = CreateOSEditText(Flags<ULong32>(flags), kEditTextAlignment_Left);
        window.ChildPushBack(edit.get());
        // Any flag here means a field of several lines, which gets a height of 300; a single line
        // gets 20.
        edit->UI_SetLocalRect({0, 0, 200, flags ? 300 : 20});
        edit->UI_Show(true);
        return edit;
    }

    // Declared first, so that GDI+ starts before the manager and the window and ends after them.
    utility::StartupShutdownGdiPlus drawing;
    Manager manager;
    ui::OS_Window window;
};

void MakeTextField(benchmark::State& state)
{
    Desk desk;
    for ([[maybe_unused]] auto _ : state) {
        auto const edit = desk.MakeEdit(0);
        edit->SetText(L"Layer");
        // Taking the field out of the window is not part of what is measured.
        state.PauseTiming();
        desk.window.ChildRemove(edit);
        state.ResumeTiming();
    }
}
BENCHMARK(MakeTextField);

// A form with 200 fields opens: first bare edit controls in their views, then whole text fields.
template <class Field> void FillForm(benchmark::State& state)
{
    Desk desk;
    for ([[maybe_unused]] auto _ : state) {
        boost::intrusive_ptr<ui::UI_SubView> const page(new ui::UI_SubView);
        page->UI_SetLocalRectF({0, 0, 640, 480});
        page->UI_Show(true);
        // The page joins the window first, so each field is added to a tree that is already in
        // place.
        desk.window.ChildPushBack(page);
        for (int i = 0; i < 200; ++i) {
            // Any type will do that is a view with a default constructor and a SetValue for wide
            // text.
            boost::intrusive_ptr<Field> const field(new Field);
            // Four to a row: field 7 lands at x 480, y 24. From field 80 on they lie below the
            // page's height of 480.
            field->UI_SetLocalRectF({float(i % 4 * 160), float(i / 4 * 24), 150, 20});
            field->UI_Show(true);
            page->ChildPushBack(field);
            field->SetValue(L"Layer");
        }
        state.PauseTiming();
        desk.window.ChildRemove(page);
        state.ResumeTiming();
    }
}

BENCHMARK_TEMPLATE(FillForm, benchmarks::BareEdit)->Unit(benchmark::kMicrosecond);
BENCHMARK_TEMPLATE(FillForm, UI_TextEdit)->Unit(benchmark::kMicrosecond);

void Type(benchmark::State& state, ULong32 flags, wchar_t const* words)
{
    Desk desk;
    auto const edit = desk.MakeEdit(flags);
    UTF16String text;
    // Repeats the words until the text is at least as long as asked: 11 characters reach 1001 for
    // 1000.
    while (text.size() < static_cast<std::size_t>(state.range(0)))
        text += words;
    edit->SetText(text);
    // Relies on the edit's first child being the native window.
    HWND const native = static_cast<ui::OS_Window&>(*edit->ChildGet(0)).GetPlatformWindow();
    ::UpdateWindow(native); // lays out all of it
    // Another line each time, or it would be known already
    constexpr std::size_t kPlaces = 50, kLetters = 20;
    std::size_t count = 0;
    for ([[maybe_unused]] auto _ : state) {
        // Moves through 50 places from the middle on, then starts over with another letter. Pass
        // 120 writes 20 places past the middle, two letters before the first of the words, so a
        // pair of place and letter returns only after 1000 passes.
        auto const place = text.size() / 2 + count % kPlaces;
        wchar_t const letter[] = {
            static_cast<wchar_t>(words[0] - count / kPlaces % kLetters), L'\0'};
        // One character is selected and one replaces it, so the length stays what it was and the
        // places remain valid.
        edit->SetSelection({place, place + 1});
        edit->ReplaceSelection(letter);
        ::UpdateWindow(native);
        ++count;
    }
}
BENCHMARK_CAPTURE(Type, InOneLine, 0u, L"some words ")->Arg(1'000)->Arg(100'000);
// Letters that run from right to left mixed with digits, so a line holds both directions.
BENCHMARK_CAPTURE(Type, FromTheRight, 0u, L"\u05E9\u05DC\u05D5\u05DD 25 ")
    ->Arg(1'000)
    ->Arg(100'000);
BENCHMARK_CAPTURE(Type, InBrokenLines, ULong32(kEditTextFlag_Multiline), L"some words ")
    ->Arg(1'000)
    ->Arg(100'000);
// Has no blank at which a line could be broken between words.
BENCHMARK_CAPTURE(Type, WithoutBlanks, ULong32(kEditTextFlag_Multiline), L"somewords")
    ->Arg(1'000)
    ->Arg(100'000);

UTF16String MakeLines(long long count)
{
    UTF16String text;
    for (long long i = 0; i < count; ++i)
        text += L"Rendered frame " + std::to_wstring(i) + L"\r\n";
    return text;
}

void AppendLine(benchmark::State& state)
{
    Desk desk;
    auto const edit = desk.MakeEdit(kEditTextFlag_Multiline | kEditTextFlag_VerticalScrollBar);
    // This is only the size at the start, as each pass adds a line.
    edit->SetText(MakeLines(state.range(0)));
    for ([[maybe_unused]] auto _ : state)
        edit->AppendText(L"Rendered another frame\r\n");
}
BENCHMARK(AppendLine)->Arg(500)->Arg(8'000);

void PasteLines(benchmark::State& state)
{
    Desk desk;
    auto const edit = desk.MakeEdit(kEditTextFlag_Multiline | kEditTextFlag_VerticalScrollBar);
    auto const text = MakeLines(state.range(0));
    HWND const native = static_cast<ui::OS_Window&>(*edit->ChildGet(0)).GetPlatformWindow();
    for ([[maybe_unused]] auto _ : state) {
        // With everything selected the paste replaces the whole text, so it does not grow from
        // pass to pass.
        edit->SelectAll();
        edit->ReplaceSelection(text.c_str());
        ::UpdateWindow(native);
    }
}
BENCHMARK(PasteLines)->Arg(500)->Arg(200'000)->Unit(benchmark::kMillisecond);

void ResizeText(benchmark::State& state)
{
    Desk desk;
    auto const edit = desk.MakeEdit(kEditTextFlag_Multiline | kEditTextFlag_VerticalScrollBar);
    edit->SetText(MakeLines(state.range(0)));
    HWND const native = static_cast<ui::OS_Window&>(*edit->ChildGet(0)).GetPlatformWindow();
    Long32 width = 200;
    for ([[maybe_unused]] auto _ : state) {
        // Switches between 200 and 100, so each pass changes the width for which the lines are
        // broken.
        width = width == 200 ? 100 : 200;
        edit->UI_SetLocalRect({0, 0, width, 300});
        ::UpdateWindow(native);
    }
}
BENCHMARK(ResizeText)->Arg(500)->Arg(50'000)->Unit(benchmark::kMillisecond);

} // namespace
