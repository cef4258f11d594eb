#pragma once

#include "support/NodeTest.h"
#include "zylui/ui/OS_ReceiveData.h"
#include "zylui/ui/OS_SendData.h"

namespace zylui::datatransfer {

// A desk on which data can be copied and dragged.
class TransferTest : public ui::NodeTest {
protected:
    TransferTest()
    {
        OleInitialize(nullptr);
        RegisterCustomDataType(L"Rows");
    }
    ~TransferTest() override { OleUninitialize(); }
};

} // namespace zylui::datatransfer
