#include "Export.h"

#include "Files.h"
#include "Sound.h"
#include "zylcore/files/Paths.h"
#include "zylcore/text/Convert.h"
#include "zylcore/threads/Threads.h"
#include "zylui/dialogs/UI_ProgressDialog.h"

#include <boost/algorithm/string/replace.hpp>

#include <algorithm>
#include <atomic>
#include <cmath>
#include <future>

namespace shotlist {

using namespace zylui;
using zylcore::threads::AsyncCallFromMainThread;

namespace {

std::wstring MakeRow(std::initializer_list<std::wstring> cells)
{
    std::wstring row = L"<tr>";
    for (std::wstring cell : cells) {
        boost::replace_all(cell, L"&", L"&amp;");
        boost::replace_all(cell, L"<", L"&lt;");
        boost::replace_all(cell, L"\n", L"<br>");
        row += L"<td>" + cell + L"</td>";
    }
    return row + L"</tr>\n";
}

// The loudest moment of the sound, which takes a while to find
std::wstring GetPeak(std::wstring const& path)
{
    auto const levels = ReadLevels(path);
    float const loudest = levels.empty() ? 0 : *std::max_element(levels.begin(), levels.end());
    return loudest > 0 ? std::to_wstring(std::lround(20 * std::log10(loudest))) + L" dB" : L"";
}

// Hears of each shot, and answers whether to go on.
using Report = std::function<bool(std::size_t done, std::size_t total)>;

std::wstring MakePage(Scenes const& scenes, Settings const& settings, Report const& report)
{
    std::size_t total = 0, done = 0;
    for (Item const& scene : scenes)
        total += scene.shots.size();

    std::wstring page = L"<!DOCTYPE html>\n<meta charset=\"utf-8\"><title>Shots</title><table>\n";
    for (Item const& scene : scenes) {
        page += MakeRow({scene.name, ToText(GetSeconds(scene)), L"", L"", scene.notes});
        for (Item const& shot : scene.shots) {
            if (!report(done++, total))
                return L"";
            if (shot.state < kShot || !settings.exportsOpenOnly)
                page += MakeRow({shot.name, ToText(shot.seconds), kStateNames[shot.state],
                    GetPeak(shot.sound), shot.notes});
        }
    }
    return page + L"</table>\n";
}

} // namespace

void Export(
    ui::UI_Node& parent, Scenes const& scenes, Settings const& settings, std::wstring const& path)
{
    using Dialog = dialogs::UI_ProgressDialog;
    boost::intrusive_ptr<Dialog> const dialog(new Dialog(parent.UI_GetDrawSupplier(), L"Export",
        GetFileName(path), &parent, /*frameless=*/false, /*cancellable=*/true));
    std::atomic<bool> isCanceled = false;
    auto const report = [&](std::size_t done, std::size_t total) {
        AsyncCallFromMainThread([=] { dialog->SetProgress(done, total, L""); });
        return !isCanceled;
    };
    // It keeps what goes wrong until get(), so that the dialog closes in any case.
    std::packaged_task<std::wstring()> task([&] { return MakePage(scenes, settings, report); });
    auto const thread = std::async(std::launch::async, [&] {
        task();
        AsyncCallFromMainThread([dialog] { dialog->DefaultCloseOk(); });
    });
    dialog->RunModal();
    isCanceled = dialog->GetResponse() != ui::UI_DialogViewContainer::kResponseOK;
    if (!isCanceled)
        zylcore::filesupport::ReplaceFile(
            path, zylcore::utility::UTF16to8(task.get_future().get()));
}

} // namespace shotlist
