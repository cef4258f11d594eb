#pragma once

#include "ToolPopups.h"
#include "controls/PressCapture.h"
#include "zylui/ui/UI_NodeManager.h"
#include "zylui/utility/OS_Time.h"

#include <algorithm>
#include <cmath>
#include <optional>
#include <utility>

namespace zylui::controls {

// Finds out what a press on a tool is to become: held for a while it opens the menu, and pulled
// away it drags the tool.
template <class Value> class ToolBoxDelayCapture : public PressCapture {
public:
    using Item = UI_ToolBoxItemT<Value>;

    // Without a delay it opens no menu.
    ToolBoxDelayCapture(
        boost::intrusive_ptr<Item> item, std::optional<double> delay, ui::MouseEvent const& press)
        : PressCapture(item, press)
        , mTimerID(ui::UI_NodeManager::Get()->GetUniqueTimerID())
        , mDelay(delay)
        , mItem(std::move(item))
    {
    }

    // PointerCapture
    void Begin() override
    {
        mStart = utility::CurrentTime();
        mItem->mPopups->ReleaseMenu();
        if (mDelay)
            mItem->UI_InstallTimer(static_cast<float>(*mDelay), mTimerID);
        // The menu would open behind people's back. They may still drag the tool.
        ui::UI_NodeManager::Get()->InstallApplicationActivationChangedFunction(
            mHeard.Add([this](bool frontmost) {
                if (!frontmost && std::exchange(mDelay, std::nullopt))
                    mItem->UI_RemoveTimer(mTimerID);
            }));
    }
    void End() override { mItem->UI_RemoveTimer(mTimerID); }
    bool DoTimerNotify(Long32 timerID) override
    {
        if (timerID != mTimerID || !mItem->HasSubTools())
            return false;
        ui::UI_NodeManager::Get()->EndInputCapture(/*cancel=*/false);
        mItem->mPopups->OpenMenu();
        return true;
    }

    // PressCapture
    void GoOnAt(UI_Button& other) override
    {
        std::optional<double> rest = mDelay;
        if (rest)
            rest = std::max(*rest - (utility::CurrentTime() - mStart), 0.);
        HandOver(new ToolBoxDelayCapture(
            zylcore::utility::CheckedDynamicCast<Item>(&other), rest, GetInitialMouseEvent()));
    }

    // InputCapture
    bool DoMouseEvent(ui::MouseEvent const& event) override
    {
        constexpr float kDragDistance = 3;

        PointT<float> const way = event.GetPosition() - GetInitialMouseEvent().GetPosition();
        if (!event.IsAction(ui::PointerEvent::kActionMove)
            || std::max(std::abs(way.x), std::abs(way.y)) <= kDragDistance)
            return false;
        ui::UI_NodeManager::Get()->EndInputCapture(/*cancel=*/false);
        mItem->DoDragBegin(event);
        return true;
    }

private:
    Long32 mTimerID;
    std::optional<double> mDelay; // seconds
    utility::OS_Time mStart;
    boost::intrusive_ptr<Item> mItem;
    Connections mHeard;
};

} // namespace zylui::controls
