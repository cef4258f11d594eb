/*
 * Runs whole drags on a simulated desktop and compares what the views under the pointer wrote down
 * with what the source was told. A press in one window enters the source view's drag call, and the
 * steps queued beforehand with desk.Later run while that call is still waiting, so they play the
 * user's moves, release or escape. The views add a line to the shared list heard for each call
 * they get, and the checks after the press read that list in order. Steps therefore have to be
 * queued before the press, and one of them has to end the drag.
 */
#include "platform/desktop/headless.h"
#include "support/TransferTest.h"
#include "zylcore/files/File.h"
#include "zylui/ui/OS_DataObject.h"
#include "zylui/ui/OS_DropTarget.h"
#include "zylui/ui/OS_Event.h"
#include "zylui/utility/WinConversions.h"

#include <gmock/gmock.h>

#include <functional>
#include <optional>
#include <sstream>

namespace zylui::datatransfer {

using ::testing::ElementsAre;
using ::testing::IsEmpty;
using ui::UI_Node;

namespace {

// Writes down what is dragged over it, and answers each time with the same effect.
class DropView : public ui::HeardView {
public:
    using HeardView::HeardView;

    bool UI_WantsDragDropEvents() const override { return wants; }
    bool UI_HandleDragEnter(PointT<float> point, OS_ReceiveData&, Long32& result) override
    {
        return Answer("enter", point, result);
    }
    bool UI_HandleDragOver(PointT<float> point, OS_ReceiveData&, Long32& result) override
    {
        return Answer("over", point, result);
    }
    // Has no point and no effect to answer, so only the node's name is written.
    void UI_HandleDragLeave(OS_ReceiveData&) override { Write("leave " + UI_GetNodeID()); }
    bool UI_HandleDrop(PointT<float> point, OS_ReceiveData& data, Long32& result) override
    {
        UTF16String text;
        data.GetAsText(text);
        std::list<zylcore::filesupport::File> dropped;
        std::list<zylcore::filesupport::Dir> folders;
        data.GetAsFiles(dropped, folders);
        for (auto const& file : dropped)
            files.push_back(file.FullPath());
        // Written ahead of the answer, so a drop shows up in heard as two lines, first the text
        // and then "drop" with its point.
        Write("text " + std::string(text.begin(), text.end()));
        return Answer("drop", point, result);
    }

    // When false, the view is passed over and the drag goes to a node around it or to the
    // fallback.
    bool wants = true;
    Long32 effect = kDropEffectCopy;
    // Starts as an empty lambda rather than an empty std::function, because Answer calls it
    // without a check and an empty one would throw.
    std::function<void()> onEnter = [] {};
    std::vector<UTF16String> files; // dropped on it

private:
    // Writes the call with the point as the view received it, so the expected strings also check
    // the conversion of coordinates. The line is written before onEnter runs, since onEnter may
    // remove the view from its window. The effect is still read from the view afterwards, so the
    // caller has to keep it alive until the handler returns.
    bool Answer(std::string const& call, PointT<float> point, Long32& result)
    {
        std::ostringstream text;
        text << call << ' ' << UI_GetNodeID() << ' ' << point.x << ',' << point.y;
        Write(text.str());
        if (call == "enter")
            onEnter();
        result = effect;
        return true;
    }
};

// A press on it starts a drag.
class DragView : public ui::UI_SubView {
public:
    bool UI_DoMouseEvent(UI_Node*, ui::MouseEvent const& event) override
    {
        // Other mouse actions are declined, so a move or a release does not start a second drag.
        if (!event.IsAction(ui::PointerEvent::kActionDown))
            return false;
        OS_SendData send{ui::OS_Event()};
        send.PutText(L"dragged");
        if (image.GetImpl())
            send.SetDragImage(image, {-2.7f, -1.2f});
        // Cleared first, so that a drag that sets no effect cannot pass with the result of the one
        // before it.
        performed = kDropEffectNone;
        dropped = send.DoDragAndDrop(allowed, &performed);
        return true;
    }

    Long32 allowed = kDropEffectCopy | kDropEffectMove;
    drawbot::ImageP image;
    // Empty until a drag has returned, so a press that never reached this view fails a comparison
    // with true as well as with false.
    std::optional<bool> dropped;
    Long32 performed = kDropEffectNone;
};

// Two windows side by side: the source fills the one at x 0 to 100, the receiving one starts at x
// 200. Screen point 250,50 is thus 50,50 in the receiving window. The target is declared after
// that window and so is destroyed before it.
class OS_DropTargetTest : public TransferTest {
protected:
    OS_DropTargetTest()
    {
        from.UI_Show(true);
        to->UI_Show(true);
        desk.Run();
        EXPECT_TRUE(target->RegisterWithWindow(to.get()));
    }

    boost::intrusive_ptr<DropView> AddView(
        ui::UI_Container& parent, RectT<float> const& frame, char const* name)
    {
        return Add<DropView>(parent, frame, name, heard);
    }
    // Comes back when the drag is over, because the source runs it inside the mouse event. The
    // button stays down, so letting go is left to a queued step.
    void Press()
    {
        desk.MoveTo({10, 10});
        desk.Hold(VK_LBUTTON);
    }

    ui::TestWindow from{{0, 0, 100, 100}};
    boost::intrusive_ptr<DragView> const source = Add<DragView>(from, {0, 0, 100, 100});
    boost::intrusive_ptr<ui::TestWindow> to{new ui::TestWindow({200, 0, 400, 100})};
    std::unique_ptr<OS_DropTarget> target = std::make_unique<OS_DropTarget>();
};

// Screen point 220,30 is 20,30 in the window and lies within inner, which wants no drags, so left
// gets it in its own coordinates; inner would have seen 10,20. Point 310,30 is 110,30 in the
// window and, as right begins at 100, arrives there as 10,30. Crossing over gives a leave and then
// an enter, with no "over" for the first point in the new node.
TEST_F(OS_DropTargetTest, ADragGoesFromNodeToNodeAndIsDropped)
{
    auto const left = AddView(*to, {0, 0, 100, 100}, "left");
    auto const inner = AddView(*left, {10, 10, 50, 50}, "inner");
    auto const right = AddView(*to, {100, 0, 100, 100}, "right");
    inner->wants = false;
    right->effect = kDropEffectMove;

    desk.Later([&] { desk.MoveTo({220, 30}); });
    desk.Later([&] { desk.MoveTo({230, 30}); });
    desk.Later([&] { desk.MoveTo({310, 30}); });
    desk.Later([&] { desk.Release(VK_LBUTTON); });
    Press();

    EXPECT_THAT(heard,
        ElementsAre("enter left 20,30", "over left 30,30", "leave left", "enter right 10,30",
            "text dragged", "drop right 10,30"));
    EXPECT_EQ(source->dropped, true);
    EXPECT_EQ(source->performed, kDropEffectMove);
}

TEST_F(OS_DropTargetTest, OnlyWhatBothSidesWantIsDropped)
{
    auto const view = AddView(*to, {0, 0, 200, 100}, "view");
    struct {
        char const* name;
        Long32 allowed, answer;
        bool dropped;
    } const cases[] = {
        {"allowed", kDropEffectCopy | kDropEffectLink, kDropEffectLink, true},
        {"not allowed", kDropEffectCopy | kDropEffectMove, kDropEffectLink, false},
        {"refused", kDropEffectCopy, kDropEffectNone, false},
    };
    for (auto const& c : cases) {
        SCOPED_TRACE(c.name);
        source->allowed = c.allowed;
        view->effect = c.answer;
        desk.Drag({10, 10}, {250, 50});
        EXPECT_EQ(source->dropped, c.dropped);
        // A link answered to a source that allows copy and move shares no bit with them, so the
        // source sees no effect at all, not the view's answer.
        EXPECT_EQ(source->performed, c.dropped ? c.answer : kDropEffectNone);
    }
}

// Other programs rely on the answer itself.
TEST_F(OS_DropTargetTest, AnswersWithOneEffectThatTheSourceAllows)
{
    auto const view = AddView(*to, {0, 0, 200, 100}, "view");
    OwnedInterface<OS_DataObject> const data(new OS_DataObject);
    struct {
        Long32 answer;
        DWORD allowed, effect;
    } const cases[] = {
        {kDropEffectCopy, DROPEFFECT_COPY | DROPEFFECT_MOVE, DROPEFFECT_COPY},
        {kDropEffectMove, DROPEFFECT_COPY | DROPEFFECT_MOVE, DROPEFFECT_MOVE},
        {kDropEffectLink, DROPEFFECT_LINK, DROPEFFECT_LINK},
        {kDropEffectLink, DROPEFFECT_COPY | DROPEFFECT_MOVE, DROPEFFECT_NONE},
        {kDropEffectCopy | kDropEffectMove, DROPEFFECT_COPY | DROPEFFECT_MOVE, DROPEFFECT_NONE},
    };
    for (auto const& c : cases) {
        SCOPED_TRACE(c.answer);
        view->effect = c.answer;
        // Both methods have the same signature, so one loop covers them. Entering comes first
        // because it begins the drag that the drop ends, which also gives the next case a fresh
        // start.
        for (auto const call : {&IDropTarget::DragEnter, &IDropTarget::Drop}) {
            // Goes in as the effects the source allows and comes back as the chosen one. A refusal
            // is told by DROPEFFECT_NONE here, while the call itself still returns S_OK. Copy and
            // move answered together count as a refusal, although both are allowed.
            DWORD effect = c.allowed;
            EXPECT_EQ((target.get()->*call)(data.get(), MK_LBUTTON, {250, 50}, &effect), S_OK);
            EXPECT_EQ(effect, c.effect);
        }
    }
}

TEST_F(OS_DropTargetTest, ADisabledWindowTakesNothing)
{
    auto const view = AddView(*to, {0, 0, 200, 100}, "view");
    EnableWindow(to->GetPlatformWindow(), FALSE);
    desk.Drag({10, 10}, {250, 50});
    EXPECT_THAT(PopHeard(), IsEmpty());
    EXPECT_EQ(source->dropped, false);

    // Disabled on the way, as by a dialog, it shows no mark any more.
    EnableWindow(to->GetPlatformWindow(), TRUE);
    desk.Later([&] { desk.MoveTo({250, 50}); });
    desk.Later([&] { EnableWindow(to->GetPlatformWindow(), FALSE); });
    desk.Later([&] { desk.MoveTo({251, 50}); });
    // Looks before the escape key ends the drag, which proves that the leave came from the move
    // over the disabled window and not from the cancelling. The same check after the press shows
    // that no second leave follows.
    desk.Later([&] {
        EXPECT_THAT(heard, ElementsAre("enter view 50,50", "leave view"));
        desk.Press(VK_ESCAPE);
    });
    Press();
    EXPECT_THAT(heard, ElementsAre("enter view 50,50", "leave view"));
}

TEST_F(OS_DropTargetTest, ADisabledNodeLeavesDropsToThoseAroundIt)
{
    auto const panel = AddView(*to, {0, 0, 200, 100}, "panel");
    // The list lies under the drop point and would want the drag, so being disabled is all that
    // sends it to the panel.
    AddView(*panel, {0, 0, 100, 100}, "list")->UI_SetDisabled(true);
    desk.Drag({10, 10}, {250, 50});
    EXPECT_THAT(heard, ElementsAre("enter panel 50,50", "text dragged", "drop panel 50,50"));
}

// The fallback belongs to no window and gets screen coordinates, hence 250,50 where a view would
// have seen 50,50. Setting it again during the drag, even to the same object, makes the next move
// an enter instead of an over, and no leave is written in between.
TEST_F(OS_DropTargetTest, TheFallbackTakesWhatNoNodeWants)
{
    AddView(*to, {0, 0, 200, 100}, "view")->wants = false;
    auto const fallback = boost::make_shared<DropView>("fallback", heard);
    target->SetFallbackHandler(fallback);

    desk.Later([&] { desk.MoveTo({250, 50}); });
    desk.Later([&] { target->SetFallbackHandler(fallback); });
    desk.Later([&] { desk.MoveTo({251, 50}); });
    desk.Later([&] { desk.Release(VK_LBUTTON); });
    Press();
    EXPECT_THAT(heard,
        ElementsAre("enter fallback 250,50", "enter fallback 251,50", "text dragged",
            "drop fallback 251,50"));
}

TEST_F(OS_DropTargetTest, NodesTargetsAndWindowsMayDieOnTheWay)
{
    // The target goes first, while the window and its view still exist, so the view hears a leave.
    // When the window alone goes, none is heard.
    auto const both = [&] {
        target.reset();
        to.reset();
    };
    struct {
        char const* name;
        // Captures by reference, so it destroys the window or target that the current round has
        // put in place.
        std::function<void()> die;
        bool inHandler;
        std::vector<std::string> heard;
    } const cases[] = {
        {"node", [&] { to->DeleteChildren(); }, false, {"enter view 50,50", "leave view"}},
        {"node, in its handler", [&] { to->DeleteChildren(); }, true,
            {"enter view 50,50", "leave view"}},
        {"target", [&] { target.reset(); }, false, {"enter view 50,50", "leave view"}},
        {"window", [&] { to.reset(); }, false, {"enter view 50,50"}},
        {"window, in a handler", [&] { to.reset(); }, true, {"enter view 50,50"}},
        {"both, as when it is a member", both, false, {"enter view 50,50", "leave view"}},
        {"both, in a handler", both, true, {"enter view 50,50", "leave view"}},
    };
    for (auto const& c : cases) {
        SCOPED_TRACE(c.name);
        to.reset(new ui::TestWindow({200, 0, 400, 100}));
        to->UI_Show(true);
        target = std::make_unique<OS_DropTarget>();
        target->RegisterWithWindow(to.get());
        auto view = AddView(*to, {0, 0, 200, 100}, "view");
        if (c.inHandler)
            view->onEnter = c.die;
        // Gives up the test's own reference, which would otherwise keep the view alive after its
        // window has dropped it.
        view.reset();
        PopHeard();

        desk.Later([&] { desk.MoveTo({250, 50}); });
        // Queued between the move and the release, so the view has been entered by then and the
        // button is let go over what is left.
        if (!c.inHandler)
            desk.Later(c.die);
        desk.Later([&] { desk.Release(VK_LBUTTON); });
        Press();
        EXPECT_EQ(PopHeard(), c.heard);
        EXPECT_EQ(source->dropped, false);
    }
}

TEST_F(OS_DropTargetTest, FilesOfOtherProgramsCanBeDropped)
{
    auto const view = AddView(*to, {0, 0, 200, 100}, "view");
    desk.MoveTo({250, 50});
    platform::Desktop::Event event;
    event.type = platform::Desktop::Event::Type::FilesDragged;
    // The length is given because the names are separated by zero characters, and a plain literal
    // would be cut off after the first one.
    event.text = std::wstring(L"/a b\0/\U0001F600\0", 8);
    desk.Push(event);
    event.type = platform::Desktop::Event::Type::DragDropped;
    desk.Push(event);
    EXPECT_THAT(view->files, ElementsAre(L"/a b", L"/\U0001F600"));
}

// The picture is a surface of its own.
TEST_F(OS_DropTargetTest, ADragCarriesItsPicture)
{
    auto const& sheets = static_cast<platform::HeadlessDesktop&>(platform::Desktop::Get()).sheets;
    std::vector<ULong32> pixels(6, 0xFF123456);
    // Three pixels of four bytes make the 12 bytes of a row, and two rows use up the six pixels.
    source->image = drawbot::BufferImageP(NewClipboardSendData()->GetImageDrawSupplier(), 3, 2, 12,
        drawbot::kPixelBGRA, pixels.data(), nullptr);
    auto const before = sheets.size();
    auto const getPlace = [&] { return utility::WINtoZYL(sheets.rbegin()->second.bounds); };
    desk.Later([&] {
        // A failed assertion leaves just this lambda; the next step still releases the button, so
        // the drag ends either way.
        ASSERT_EQ(sheets.size(), before + 1);
        EXPECT_EQ(sheets.rbegin()->second.pixels, pixels);
        // The offset of -2.7,-1.2 is cut towards zero to -2,-1, so the pointer at 10,10 puts the
        // picture at 8,9. Rounding to the nearest would give 7,9.
        EXPECT_EQ(getPlace(), RectT<Long32>(8, 9, 3, 2)) << "at an offset of whole pixels";
        desk.MoveTo({250, 50});
    });
    desk.Later([&] {
        EXPECT_EQ(getPlace(), RectT<Long32>(248, 49, 3, 2));
        desk.Release(VK_LBUTTON);
    });
    Press();
    // The surface is gone once the drag has returned.
    EXPECT_EQ(sheets.size(), before);
}

// A target serves for one registration: after revoking it cannot register again, even though its
// window is free and accepts another target.
TEST_F(OS_DropTargetTest, ServesOneWindowOnce)
{
    OS_DropTarget other;
    EXPECT_FALSE(other.RegisterWithWindow(nullptr));
    EXPECT_FALSE(other.RegisterWithWindow(to.get())) << "the window has a target";
    target->RevokeFromWindow();
    EXPECT_FALSE(target->RegisterWithWindow(to.get()));
    EXPECT_TRUE(other.RegisterWithWindow(to.get()));

    // Destroying a revoked target must not unregister the one that took its place, which the drag
    // below confirms by being dropped.
    target.reset(); // leaves the other one where it is
    AddView(*to, {0, 0, 200, 100}, "view");
    desk.Drag({10, 10}, {250, 50});
    EXPECT_EQ(source->dropped, true);
}

} // namespace
} // namespace zylui::datatransfer
