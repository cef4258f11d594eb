#pragma once

#include "zylui/ui/OS_DropTarget.h"

#include <gtest/gtest.h>

// Lets data be dragged, and dropped on the nodes of a window.
class DropArea {
public:
    explicit DropArea(zylui::ui::OS_Window& window)
    {
        OleInitialize(nullptr);
        EXPECT_TRUE(mTarget.RegisterWithWindow(&window));
    }
    ~DropArea()
    {
        mTarget.RevokeFromWindow();
        OleUninitialize();
    }
    DropArea(DropArea const&) = delete;
    DropArea& operator=(DropArea const&) = delete;

private:
    zylui::datatransfer::OS_DropTarget mTarget;
};
