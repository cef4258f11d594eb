/*
 * Builds a web page of the shots still to be made and writes it to a file in the background. The
 * constructor makes a progress item and starts a thread; there MakeSchedule puts the page together
 * scene by scene and calls back before each shot, which moves the progress and asks whether to go
 * on. The flag for cancelling is shared by the item and the thread. How it ended, whether written,
 * cancelled or failed, is told in the status of the item.
 */
#include "Schedule.h"

#include "Files.h"
#include "Sound.h"
#include "zylcore/files/Paths.h"
#include "zylcore/text/Convert.h"
#include "zylui/progress/ProgressCategoryContainer.h"

#include <algorithm>
#include <atomic>

namespace shotlist {

using zylui::utility::ProgressItem;

namespace {

constexpr wchar_t kHead[] = LR"(<!DOCTYPE html>
<html><head><meta charset="utf-8"><title>Schedule</title><style>
body { font: 14px sans-serif; margin: 40px; } table { border-collapse: collapse; width: 100%; }
th, td { text-align: left; padding: 6px 12px 6px 0; border-bottom: 1px solid #ddd; }
</style></head><body>
)";

// For text between tags, where quotes and ">" can stay as they are; inside an attribute this would
// not be enough. Going letter by letter keeps the "&" of a new "&lt;" from being replaced again.
std::wstring ToHTML(std::wstring const& text)
{
    std::wstring html;
    for (wchar_t const letter : text) {
        if (letter == L'&')
            html += L"&amp;";
        else if (letter == L'<')
            html += L"&lt;";
        else if (letter == L'\n')
            html += L"<br>";
        else
            html += letter;
    }
    return html;
}

std::wstring MakeRow(std::initializer_list<std::wstring> cells)
{
    std::wstring row = L"<tr>";
    for (std::wstring const& cell : cells)
        row += L"<td>" + ToHTML(cell) + L"</td>";
    return row + L"</tr>\n";
}

// The loudest moment of the sound, which takes a while to find
std::wstring GetPeak(std::wstring const& path)
{
    std::vector<float> const levels = ReadLevels(path);
    float const loudest = levels.empty() ? 0 : *std::max_element(levels.begin(), levels.end());
    // Full level 1 gives "0 dB" and 0.5 gives "-6 dB". Silence and a sound without levels leave
    // the cell empty, since zero has no logarithm.
    return loudest > 0 ? std::to_wstring(std::lround(20 * std::log10(loudest))) + L" dB" : L"";
}

// As many shots to a day as fit into ten hours
std::wstring GetTime(Settings const& settings, int shot)
{
    // With 30 minutes for a shot, 20 fit into a day. If days begin at 8, shot 0 is "Day 1, 8:00",
    // shot 19 is "Day 1, 17:30" and shot 20 is "Day 2, 8:00". minutesForShot has to lie between 1
    // and 600, as perDay is a divisor.
    int const perDay = 10 * 60 / settings.minutesForShot;
    int const time = settings.dayBegins * 60 + shot % perDay * settings.minutesForShot;
    wchar_t text[40];
    std::swprintf(
        text, std::size(text), L"Day %d, %d:%02d", shot / perDay + 1, time / 60 % 24, time % 60);
    return text;
}

// Hears of each shot, and answers whether to go on.
using Report = std::function<bool(int done, int total)>;

// Empty when it was cancelled
std::wstring MakeSchedule(Scenes const& scenes, Settings const& settings, Report const& report)
{
    // Relies on the order of the states: those before kShot are still to be made.
    auto const isToDo = [](Item const& shot) { return shot.state < kShot; };
    int total = 1; // the last step is the writing
    for (Item const& scene : scenes)
        total += int(std::count_if(scene.shots.begin(), scene.shots.end(), isToDo));

    std::wstring page = kHead;
    int done = 0;
    for (Item const& scene : scenes) {
        page += L"<h2>" + ToHTML(scene.name) + L"</h2><p>" + ToHTML(scene.notes) + L"</p><table>\n";
        for (Item const& shot : scene.shots) {
            if (!isToDo(shot))
                continue;
            // Asked before the sound is read, which is the slow part, so cancelling takes effect
            // between two shots.
            if (!report(done, total))
                return L"";
            // The count runs on from scene to scene, and so do the days.
            page += MakeRow({GetTime(settings, done++), shot.name, shot.camera,
                ToText(shot.seconds), GetPeak(shot.sound), shot.notes});
        }
        page += L"</table>\n";
    }
    // The last chance to cancel, before the file is touched. With three shots this reports 3 of 4.
    // A finished page has at least its head, so an empty text can stand for cancelled.
    return report(done, total) ? page + L"</body></html>\n" : L"";
}

} // namespace

ScheduleExport::ScheduleExport(
    Scenes const& scenes, Settings const& settings, std::wstring const& path)
    : mItem(zylui::utility::ProgressCategoryContainer::GetInstance()
                .GetOrCreateProgressCategory(L"Exports")
                ->CreateProgressItem(GetFileName(path)))
{
    // Shared, because the item may keep its function longer than the thread runs, or the other way
    // round.
    auto const isCanceled = std::make_shared<std::atomic<bool>>(false);
    mItem->SetProgressItemCancelationNotificationFxn(
        [isCanceled](auto const&) { return *isCanceled = true; });

    // Captured by value, so the thread has its own copies of the scenes and settings, and people
    // can go on editing. The item is copied by name, as a plain mItem would capture this object
    // instead.
    mWork = std::async(std::launch::async, [=, item = mItem] {
        auto const report = [&](int done, int total) {
            item->SetProgress(float(done), float(total), L"");
            return !*isCanceled;
        };
        std::wstring outcome = L"The export was cancelled.";
        try {
            std::wstring const page = MakeSchedule(scenes, settings, report);
            if (!page.empty()) {
                zylcore::filesupport::ReplaceFile(path, zylcore::utility::UTF16to8(page));
                outcome = L"Exported to " + path;
            }
        } catch (std::exception const& error) {
            // Left uncaught, the error would end up in mWork and the item would never be marked as
            // stopped.
            outcome = zylcore::utility::UTF8to16(error.what());
        }
        item->SetProgressState(ProgressItem::kProgressStateStopped);
        item->SetStatusMessage(outcome);
    });
}

} // namespace shotlist
