#pragma once

#include "Settings.h"
#include "ShotList.h"
#include "zylui/progress/ProgressItem.h"

#include <future>

namespace shotlist {

// Writes a web page with what is still to be shot, and when, on a thread of its own. People follow
// it and cancel it by its item among the jobs of the program.
class ScheduleExport {
public:
    using ItemP = boost::intrusive_ptr<zylui::utility::ProgressItem>;

    ScheduleExport(Scenes const& scenes, Settings const& settings, std::wstring const& path);

    ItemP const& GetItem() const { return mItem; }

private:
    ItemP mItem;
    std::future<void> mWork; // Whoever destroys this waits for the end, so cancel it first.
};

} // namespace shotlist
