/*
 * Fills a page with a console view, a popup that switches what the view shows, and a button that
 * makes several threads write debug output at once. Sample trace volumes and debug keys are set
 * before the view is placed. The popup's value is used directly as the view state, so its items
 * and the ConsoleView states must keep the same order and numbering.
 */
#include "Gallery.h"
#include "zylcore/tracing/DebugDatabase.h"
#include "zylcore/tracing/DebugStream.h"
#include "zylui/controls/ControlMessages.h"
#include "zylui/panels/ConsoleView.h"
#include "zylui/popups/UI_Popup.h"
#include "zylui/ui/UI_NodeManager.h"

#include <thread>

namespace gallery {

using namespace zylui;
using namespace zylui::controls;
using sharedui::ConsoleView;
using sharedui::EndLine;

namespace {

// Starts four threads of 100 lines each, 400 lines in all, and returns without waiting for them.
// Lines of different threads can arrive in any order, but each thread writes its own from 1 to
// 100.
void LetThreadsWrite()
{
    for (int thread = 1; thread <= 4; ++thread) {
        // The number is captured by value because the loop goes on changing its variable while the
        // thread runs. Without detach, destroying the std::thread object while it is still
        // joinable would end the program.
        std::thread([thread] {
            for (int line = 1; line <= 100; ++line)
                zylcore::utility::streams::Debug()
                    << L"Thread " << thread << L" writes line " << line << EndLine;
        }).detach();
    }
}

// Gives the views for trace volumes and debug keys something to show. Filling the page again just
// sets the same names to the same values.
void AddExamples()
{
    zylcore::debug::SetTraceVolume("Audio.Devices", 5);
    zylcore::debug::SetTraceVolume("Render", 0);
    zylcore::debug::SetTraceVolume("Media.Import", 2);
    auto& keys = zylcore::debug::DebugDatabase::Instance();
    keys.SetEntry("Render.ShowTiles", "true");
    keys.SetEntry("Playback.DropFrames", "never");
}

} // namespace

void FillConsolePage(ui::UI_SubView& page)
{
    constexpr auto kFollow = ui::UI_SubView::kBindRightEdge | ui::UI_SubView::kBindBottomEdge;

    Rows rows(page);
    rows.StartGroup(L"What the program writes, traces and does when it is told to");
    rows.StartRow(L"View");
    auto& views = rows.Add<UI_Popup>({180, 22});
    views.SetItems({L"Trace volumes", L"Console", L"Debug keys", L"Trace volumes and log",
        L"Output alone", L"Profiler"}); // in the order of the states
    // Set before the callback is installed further down, so the view itself is switched to the
    // same state by a separate ShowView call. Change both together, or the popup and the view
    // start out different.
    views.SetValue(ConsoleView::kViewStateConsole);
    AddButton(rows, L"Let four threads write", [](auto&) { LetThreadsWrite(); }, {180, 22});

    AddExamples();
    auto& console =
        Place<ConsoleView>(page, {8, 70, 584, 450}, ui::UI_NodeManager::Get()->GetOSDrawSupplier());
    console.UI_SetLayoutBinding(Flags<unsigned char>(kFollow));
    console.ShowView(ConsoleView::kViewStateConsole);
    console.Out() << L"Type a command, such as con.help." << EndLine;
    // The callback captures nothing: it takes the popup from the message and the view from
    // GetInstance, so it holds no reference to locals of this function.
    views.NotifyWhenChanged(Callback([](UI_ControlChangedMessage* message) {
        ConsoleView::GetInstance()->ShowView(
            static_cast<ConsoleView::ViewState>(message->GetControlAs<UI_Popup>()->GetValue()));
    }));
}

} // namespace gallery
