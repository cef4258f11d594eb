#include "PostedTouches.h"

#include <map>
#include <mutex>

namespace zylui::ui {

namespace {

struct PostedTouches {
    struct Entry {
        HWND window;
        std::unique_ptr<MultiTouchEvent> event;
    };

    std::mutex mutex;
    WPARAM lastToken = 0;
    std::map<WPARAM, Entry> entries;
};

PostedTouches& GetPostedTouches()
{
    static auto& touches = *new PostedTouches;
    return touches;
}

} // namespace

void PostTouchEvent(HWND window, MultiTouchEvent const& event)
{
    PostedTouches& posted = GetPostedTouches();
    std::lock_guard const lock(posted.mutex);
    WPARAM const token = ++posted.lastToken;
    posted.entries[token] = {window, std::make_unique<MultiTouchEvent>(event)};
    if (!PostMessageW(window, kTouchEventMessage, token, 0))
        posted.entries.erase(token);
}

std::unique_ptr<MultiTouchEvent> PopPostedTouchEvent(HWND window, WPARAM token)
{
    PostedTouches& posted = GetPostedTouches();
    std::lock_guard const lock(posted.mutex);
    auto const found = posted.entries.find(token);
    if (found == posted.entries.end() || found->second.window != window)
        return nullptr;
    auto event = std::move(found->second.event);
    posted.entries.erase(found);
    return event;
}

void DiscardPostedTouchEvents(HWND window)
{
    PostedTouches& posted = GetPostedTouches();
    std::lock_guard const lock(posted.mutex);
    for (auto entry = posted.entries.begin(); entry != posted.entries.end();)
        entry = entry->second.window == window ? posted.entries.erase(entry) : std::next(entry);
}

} // namespace zylui::ui
