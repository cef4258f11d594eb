/*
 * Checks that a node manager can be found just as long as it lives, and how captures, filter
 * scopes, images, timers and callbacks fare at its end or their own. The first three tests build
 * the desk and the manager themselves, since they watch the manager die; the desk comes first in
 * each, so that it outlives the manager. The others use the manager that their fixture brings
 * along.
 */
#include "support/NodeTest.h"
#include "support/RaisedCode.h"
#include "zylcore/threads/Threads.h"
#include "zylui/drawbot/DrawbotTypes.h"
#include "zylui/drawbot/ImageInterface.h"
#include "zylui/ui/InputCapture.h"

#include <boost/make_shared.hpp>

#include <optional>
#include <stdexcept>

namespace zylui::ui {

TEST(NodeManagerTest, LivesFromItsConstructionToItsEnd)
{
    platform::TestDesk const desk;
    EXPECT_EQ(UI_NodeManager::Get(), nullptr);
    {
        TestNodeManager manager;
        EXPECT_EQ(UI_NodeManager::Get(), &manager);
        EXPECT_TRUE(zylcore::threads::CurrentThreadIsMainThread());
    }
    EXPECT_EQ(UI_NodeManager::Get(), nullptr);
    EXPECT_FALSE(zylcore::threads::CurrentThreadIsMainThread());
}

TEST(NodeManagerTest, EndsTheCaptureWhileItCanStillBeAsked)
{
    class AskingCapture : public InputCapture {
    public:
        AskingCapture(boost::intrusive_ptr<UI_Node> node, bool& asked)
            : InputCapture(std::move(node), MakePress())
            , mAsked(asked)
        {
        }
        void End() override
        {
            // Both must hold inside End(): the capture already knows that it was cancelled, and
            // Get() still finds the manager. So the manager has to end its captures before it
            // withdraws itself.
            mAsked = HasBeenCancelled() && UI_NodeManager::Get();
            // Thrown while the manager is being destroyed. It has to be caught there, since an
            // exception that leaves a destructor ends the program.
            throw std::runtime_error("too late");
        }

    private:
        bool& mAsked;
    };

    platform::TestDesk const desk;
    bool asked = false;
    {
        TestNodeManager manager;
        manager.BeginInputCapture(new AskingCapture(nullptr, asked));
    }
    EXPECT_TRUE(asked);
}

TEST(NodeManagerTest, FilterScopesMayOutliveIt)
{
    platform::TestDesk const desk;
    std::optional<TestNodeManager> manager(std::in_place);
    boost::intrusive_ptr<UI_SubView> const view(new UI_SubView);
    UI_NodeManager::AddAndRemoveMouseEventFilterNode const filter(&*manager, view.get());
    // The filter scope ends after this line and holds the address of a manager that is gone by
    // then, so its end must not reach through that pointer.
    manager.reset();
}

class NodeManagerServicesTest : public NodeTest { };

TEST_F(NodeManagerServicesTest, ImagesComeFromTheLibraryUntilDrawingEnds)
{
    auto const getImage = [&](char const* name) {
        return manager.GetImage(manager.GetOSDrawSupplier(), name, drawbot::kImageFilePNG);
    };
    EXPECT_NE(getImage("SP_Add_Sm_N"), nullptr);
    EXPECT_EQ(getImage("No such picture"), nullptr);

    manager.TerminateDrawing();
    manager.TerminateDrawing();

    EXPECT_EQ(manager.GetDrawbotImageResourceCache(), nullptr);
    EXPECT_EQ(RaisedCode([&] { getImage("SP_Add_Sm_N"); }), 25);
}

TEST_F(NodeManagerServicesTest, HandsOutTimersBelowThatOfToolTips)
{
    EXPECT_EQ(manager.GetUniqueTimerID(), -2);
    EXPECT_EQ(manager.GetUniqueTimerID(), -3);
}

TEST_F(NodeManagerServicesTest, EmptiedCallbacksGo)
{
    UI_NodeManager::TextEditFocusChangedFunction const function =
        Callback([&](bool focused) { heard.push_back(focused ? "editing" : "done"); });
    manager.InstallTextEditFocusChangedFunction(function);
    manager.NotifyTextEditFocusChanged(true);
    EXPECT_EQ(function.use_count(), 2);

    // Empties the function object that the test and the manager share. The next notification is
    // heard by no one, and the manager's reference is gone by the end.
    function->clear();
    manager.NotifyTextEditFocusChanged(false);
    manager.UnregisterFunctions();

    EXPECT_EQ(PopHeard(), std::vector<std::string>{"editing"});
    EXPECT_EQ(function.use_count(), 1);
}

} // namespace zylui::ui
