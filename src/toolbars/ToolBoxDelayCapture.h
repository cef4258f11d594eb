#pragma once

#include "ToolPopups.h"
#include "zylui/ui/InputCapture.h"
#include "zylui/ui/UI_NodeManager.h"

#include <cmath>
#include <utility>

namespace zylui::controls {

// Finds out what a press on a tool is to become: held for a while it opens the menu, and pulled
// away it drags the tool.
template <class Value> class ToolBoxDelayCapture : public ui::InputCapture {
public:
    using Item = UI_ToolBoxItemT<Value>;

    ToolBoxDelayCapture(boost::intrusive_ptr<Item> item, float delay, ui::MouseEvent const& press)
        : InputCapture(item, press)
        , mTimerID(ui::UI_NodeManager::Get()->GetUniqueTimerID())
        , mDelay(delay)
        , mItem(std::move(item))
    {
    }

    // PointerCapture
    void Begin() override
    {
        mItem->mPopups->ReleaseMenu();
        mItem->UI_InstallTimer(mDelay, mTimerID);
        // The menu would open behind people's back. They may still drag the tool.
        ui::UI_NodeManager::Get()->InstallApplicationActivationChangedFunction(
            mHeard.Add([this](bool frontmost) {
                if (!frontmost)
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
    float mDelay; // seconds
    boost::intrusive_ptr<Item> mItem;
    Connections mHeard;
};

} // namespace zylui::controls
