/*
 * Walks through the gallery's pages and dialogs with the keyboard and collects what someone
 * without a mouse or without sight would miss. A Tour presses one key per Step, and the next Step
 * judges where that key led: name, role, order, visible focus and whether the spoken value matches
 * the painted one. When Tab brings nothing new, it searches the tree for controls that were never
 * reached. The caller has to let pending work finish between two steps, and a test passes when the
 * list of faults stays empty.
 */
#include "examples/gallery/Pages.h"
#include "support/ControlTest.h"
#include "support/FindView.h"
#include "zylcore/text/Convert.h"
#include "zylcore/threads/Threads.h"
#include "zylui/containers/UI_TabWellFlyoutButton.h"
#include "zylui/controls/UI_HotText.h"
#include "zylui/controls/UI_TextButton.h"
#include "zylui/dialogs/UI_DocumentChooserDialog.h"
#include "zylui/drawbot/BasicSurfaceReferenceInterface.h"
#include "zylui/drawbot/SurfaceP.h"
#include "zylui/entry/UI_TextEdit.h"
#include "zylui/lists/UI_ListBox.h"
#include "zylui/numbers/UI_Stepper.h"
#include "zylui/popups/UI_Popup.h"

#include <algorithm>
#include <deque>

namespace {

using namespace zylui;
using namespace zylui::accessibility;
using ui::UI_Node;
using zylcore::threads::AsyncCallFromMainThread;

// Begins with kRoleNone, which remains if the node leaves the role as it is.
Role GetRole(UI_Node const& node)
{
    Role role = kRoleNone;
    node.Acc_GetRole(role);
    return role;
}

std::string GetName(UI_Node& node)
{
    UTF16String name;
    FindNameForAccessibleObject(&node, name);
    return zylcore::utility::UTF16to8(name);
}

std::string GetValue(UI_Node const& node)
{
    UTF16String value;
    node.Acc_GetValue(value);
    return zylcore::utility::UTF16to8(value);
}

// Writes down the texts that a control paints.
class TextListener : public drawbot::BasicSurfaceReferenceInterface {
public:
    using BasicSurfaceReferenceInterface::BasicSurfaceReferenceInterface;

    // Notes the text and paints nothing.
    void DrawString(drawbot::BrushInterface const&, drawbot::FontInterface const&,
        wchar_t const* text, PointT<float> const&, drawbot::TextAlignment, drawbot::TextTruncation,
        float) override
    {
        texts.push_back(zylcore::utility::UTF16to8(text));
    }

    std::vector<std::string> texts;
};

// With what is in the field that people type in
std::vector<std::string> GetShownTexts(UI_Node const& node)
{
    // The surface is a single pixel, as the picture is thrown away and the listener just needs the
    // calls.
    drawbot::SupplierInterface const* const supplier = node.UI_GetDrawSupplier();
    drawbot::SurfaceP surface(supplier, 1, 1, false);
    TextListener listener(supplier, surface.GetMutableImpl(), false, nullptr);
    drawbot::Drawbot drawbot(supplier, &listener);
    node.UI_Draw(&drawbot);
    // One more than the length, for the closing zero that WM_GETTEXT writes too. With an empty
    // field the vector still has one element and gives an empty text.
    std::vector<wchar_t> typed(std::size_t(SendMessageW(GetFocus(), WM_GETTEXTLENGTH, 0, 0)) + 1);
    SendMessageW(GetFocus(), WM_GETTEXT, typed.size(), reinterpret_cast<LPARAM>(typed.data()));
    listener.texts.push_back(zylcore::utility::UTF16to8(typed.data()));
    return listener.texts;
}

// Goes through a window by keys alone, as people do who see no mouse, and writes down what they
// would miss.
class Tour {
public:
    Tour(platform::TestDesk& desk, HWND window, UI_Node& content, std::string const& name)
        : mDesk(desk)
        , mWindow(window)
        , mContent(&content)
        , mName(name)
    {
    }

    // Once all has happened that the last key brought. False when nothing new comes.
    bool Step()
    {
        // Both are taken before the next key, so they show what the last one did. On the first
        // call there is no earlier picture to compare with, so the stop is neither judged nor
        // noted, and it still counts as new when the way leads back to it.
        auto const stop = GetStop();
        auto const picture = mDesk.GetScreenshot(mWindow);
        bool const isNew = std::find(mStops.begin(), mStops.end(), stop) == mStops.end();
        if (mPicture.pixels.empty()) {
            // People come here again at the end of the way.
        } else if (stop && isNew) {
            Look(*stop, picture);
            mStops.push_back(stop);
            auto const role = GetRole(*stop);
            // Arrows move within a group where Tab would leave it. Five down and five up try both
            // directions from whichever button has the focus. Keys still waiting are not replaced,
            // so a button met on the way doesn't start the row again.
            if (mKeys.empty() && role == kRoleRadioButton)
                mKeys = {
                    VK_DOWN, VK_DOWN, VK_DOWN, VK_DOWN, VK_DOWN, VK_UP, VK_UP, VK_UP, VK_UP, VK_UP};
            if (mKeys.empty() && role == kRolePageTab)
                mKeys.assign(9, VK_RIGHT);
        } else if (mIsBehindTab) {
            // Tab led to a known stop or to none, so the way is at its end. An arrow key that
            // brings nothing new doesn't end it, as more keys or a Tab follow.
            TellOfMissed(*mContent);
            return false;
        }
        mPicture = picture;
        mLast = stop;
        // Set before a key is taken from the queue, so the last arrow still counts as an arrow in
        // the next Step.
        mIsBehindTab = mKeys.empty();
        if (!mKeys.empty()) {
            mDesk.Press(mKeys.front());
            mKeys.pop_front();
        } else if (stop && GetRole(*stop) == kRoleOutline) {
            mDesk.Hold(VK_CONTROL); // Tab goes from cell to cell
            mDesk.Press(VK_TAB);
            if (!dynamic_cast<dialogs::UI_DocumentTree const*>(stop.get())) // else it picks one
                mDesk.Release(VK_CONTROL);
        } else {
            mDesk.Press(VK_TAB);
        }
        return true;
    }

    // One sentence for each finding, in the order of the way.
    std::vector<std::string> faults;

private:
    using Stop = boost::intrusive_ptr<UI_Node>;

    // The editor of a field is a part of that.
    static Stop GetStop()
    {
        // Climbs from the innermost focused node to the nearest accessible one, then one further
        // if that sits directly in a hot text or popup. Null when nothing suitable has the focus.
        UI_Node* node = UI_Node::UI_GetKeyboardFocusLeafNode();
        while (node && !node->Acc_IsAccessible())
            node = node->UI_GetParentNode();
        UI_Node* const parent = node ? node->UI_GetParentNode() : nullptr;
        bool const isEditor = dynamic_cast<controls::UI_HotText*>(parent)
            || dynamic_cast<controls::UI_Popup*>(parent);
        return isEditor ? parent : node;
    }

    // Gives for instance "Buttons: 'Save' (type) has no name", with the node's dynamic type, which
    // helps to find one without a name.
    void Tell(UI_Node& node, char const* fault)
    {
        faults.push_back(
            mName + ": '" + GetName(node) + "' (" + typeid(node).name() + ") " + fault);
    }

    // The picture is that with the keys there, mPicture that from before.
    void Look(UI_Node& stop, platform::Screenshot const& picture)
    {
        if (GetName(stop).empty())
            Tell(stop, "has no name");
        if (GetRole(stop) == kRoleClient)
            Tell(stop, "has no role");
        // A stop comes too late if it lies wholly above the last one and no further right. After
        // one at left 200 and top 300, one at left 20 and bottom 100 is such a jump. The first is
        // let pass as the return to the beginning, and std::exchange remembers it; the next is
        // told. The exchange has to stand last in the condition, so that other stops don't use up
        // the one that is allowed.
        RectT<Long32> place;
        stop.Acc_GetGlobalLocation(place);
        // A column may follow at the right, and once the way begins anew.
        if (mIsBehindTab && place.Bottom() <= mPlace.Top() && place.Left() <= mPlace.Left()
            && std::exchange(mHasBegunAnew, true))
            Tell(stop, "comes too late");
        // Must come before the counting below, which looks at this place.
        mPlace = place;
        if (mLast != &stop && CountChanges(mPicture, picture) < 8)
            Tell(stop, "doesn't show that it has the keys");
        CompareValue(stop);
    }

    // In the last place
    int CountChanges(platform::Screenshot const& before, platform::Screenshot const& after) const
    {
        // The place is on the screen, the pictures begin at the window's corner. With the window
        // at 100, a control from 150 to 200 covers columns 50 to 99. The limits come from the
        // picture after, so the one before must be no smaller.
        RECT frame = {};
        GetWindowRect(mWindow, &frame);
        int changed = 0;
        for (int y = std::max(int(mPlace.Top() - frame.top), 0);
             y < std::min(int(mPlace.Bottom() - frame.top), after.height); ++y)
            for (int x = std::max(int(mPlace.Left() - frame.left), 0);
                 x < std::min(int(mPlace.Right() - frame.left), after.width); ++x)
                changed += after.At(x, y) != before.At(x, y);
        return changed;
    }

    // Those who listen hear what others see.
    void CompareValue(UI_Node& stop)
    {
        auto const role = GetRole(stop);
        Flags<ULong32> state;
        stop.Acc_GetState(state);
        if ((role == kRoleText || role == kRoleComboBox || role == kRoleSpinButton)
            && !state.IsSet(kAccStateProtected)) {
            // The value must equal one of the painted texts as a whole. A control that paints no
            // text has nothing to compare, and one with an unknown value may say nothing while it
            // paints something. Protected fields are left out above.
            auto const value = GetValue(stop);
            auto const texts = GetShownTexts(stop);
            bool const showsText = std::any_of(
                texts.begin(), texts.end(), [](auto const& text) { return !text.empty(); });
            auto const* const control = dynamic_cast<controls::UI_ControlView const*>(&stop);
            bool const isMixed = value.empty() && control && control->IsValueUnknown();
            if (showsText && !isMixed
                && std::find(texts.begin(), texts.end(), value) == texts.end())
                Tell(stop, ("is said to be '" + value + "'").c_str());
        }
        if (role != kRoleSlider && role != kRoleDial)
            return;
        // Both directions, so that one standing at an end can still move. It is a fault if the
        // picture changes within the control's place while the spoken value stays the same.
        for (int const key : {VK_DOWN, VK_UP}) {
            auto const value = GetValue(stop);
            auto const picture = mDesk.GetScreenshot(mWindow);
            mDesk.Press(key);
            if (CountChanges(picture, mDesk.GetScreenshot(mWindow)) > 0 && GetValue(stop) == value)
                Tell(stop, "keeps a change from those who listen");
        }
    }

    // What a key does as well
    static bool IsForMouse(UI_Node const& node)
    {
        // The cast in the last case is there because GetName wants a node that it may change.
        return dynamic_cast<controls::UI_TabWellFlyoutButton const*>(&node)
            || dynamic_cast<controls::UI_Stepper const*>(node.UI_GetParentNode()) // of a number
            || node.UI_GetNodeID() == "UI_ToolBoxItemT" // has a letter
            || GetName(const_cast<UI_Node&>(node)) == "..."; // of a path
    }

    void TellOfMissed(UI_Node& node)
    {
        constexpr Role kPressed[] = {kRoleLink, kRoleList, kRoleOutline, kRolePageTab, kRoleText,
            kRolePushButton, kRoleCheckButton, kRoleRadioButton, kRoleComboBox, kRoleDial,
            kRoleSlider, kRoleSpinButton, kRoleSeparator};
        // A container counts as reached when a stop lies inside it, for example a list through one
        // of its items.
        bool const isReached = std::any_of(mStops.begin(), mStops.end(),
            [&](Stop const& stop) { return stop->UI_IsChildOf(node); });
        auto const role = GetRole(node);
        // The search doesn't go into a stop, nor into what is hidden, disabled or a scroll bar.
        bool const isStop = std::find(mStops.begin(), mStops.end(), &node) != mStops.end();
        if (isStop || node.UI_IsHidden() || node.UI_IsDisabled() || role == kRoleScrollBar)
            return;
        // What has one of these roles is judged as a whole, so its parts are not told of one by
        // one. Other nodes are searched through their children.
        if (node.Acc_IsAccessible()
            && std::find(std::begin(kPressed), std::end(kPressed), role) != std::end(kPressed)) {
            if (!isReached && !IsForMouse(node))
                Tell(node, "is out of reach");
            return;
        }
        for (std::size_t i = 0; i < node.ChildSize(); ++i)
            TellOfMissed(*node.ChildGet(i));
    }

    platform::TestDesk& mDesk;
    HWND const mWindow;
    Stop const mContent;
    std::string const mName;
    // Counted references, because stops are told apart by their address. A freed node's address
    // could return with a new control, which would then seem known.
    std::vector<Stop> mStops;
    std::deque<int> mKeys; // to press before the next Tab
    // Whether the last key was Tab. Just then may a stop be too late or the way be over.
    bool mIsBehindTab = false;
    // Empty until the first Step has run, which is how that one is recognised.
    platform::Screenshot mPicture;
    Stop mLast;
    RectT<Long32> mPlace; // of the last one
    // Whether the one permitted jump back to the top has happened.
    bool mHasBegunAnew = false;
};

class KeysTest : public controls::ControlTest {
protected:
    KeysTest()
    {
        manager.EnableMnemonics();
        window.UI_SetGlobalStructureRect({0, 0, 760, 560});
        content->UI_SetLocalRectF({0, 0, 760, 560});
    }

    gallery::Gallery& gallery =
        gallery::Place<gallery::Gallery>(*content, gallery::Gallery::kDesignFrame);
};

} // namespace

TEST_F(KeysTest, ReachAllThatTakesTheMouse)
{
    for (std::size_t page = 0; page < std::size(gallery::kPages); ++page) {
        if (!gallery::kPages[page].fill)
            continue;
        gallery.OpenPage(page);
        // The way begins at the list of pages, so it goes through the whole gallery and not just
        // the page.
        FindView<controls::UI_ListBox>(gallery)->UI_GainKeyboardFocus(ui::kFocusRestored);
        desk.Advance(500);
        std::wstring const name = gallery::kPages[page].name;
        Tour tour(desk, window.GetPlatformWindow(), gallery, {name.begin(), name.end()});
        // Each key's work is finished before the next Step takes its picture.
        while (tour.Step())
            desk.Run();
        EXPECT_THAT(tour.faults, testing::IsEmpty());
    }
}

TEST_F(KeysTest, ReachAllInDialogs)
{
    for (auto const& page : gallery::kPages) {
        for (std::wstring const name : page.dialogs) {
            // The page is opened anew for each dialog, so the button is looked up in a fresh page.
            gallery.OpenPage(static_cast<std::size_t>(&page - gallery::kPages));
            desk.Run();
            auto* const button = FindView<controls::UI_TextButton>(
                gallery, [&](auto const& each) { return each.GetText() == name; });
            ASSERT_TRUE(button);
            button->UI_GainKeyboardFocus(ui::kFocusRestored);
            std::unique_ptr<Tour> tour;
            // Makes one Step and queues itself again, so it also goes on while a dialog runs its
            // own loop. It holds tour, name and itself by reference, so it must have come to its
            // end before this round of the loop is over.
            std::function<void()> const step = [&] {
                HWND const front = GetTopWindow(nullptr);
                if (GetActiveWindow() != front)
                    SetActiveWindow(front); // as the desktop's key does that leads to palettes
                // Made on the first step, since the dialog's window is not there earlier.
                if (!tour)
                    tour = std::make_unique<Tour>(desk, front, *ui::OS_Window::UI_GetWindow(front),
                        std::string(name.begin(), name.end()));
                if (tour->Step())
                    return AsyncCallFromMainThread(step); // also within a job that never waits
                // The way is over and the dialog has to go, or the next one would open over it.
                // Control may still be down from a document tree, where the Tour doesn't release
                // it.
                desk.Press(VK_ESCAPE);
                desk.Release(VK_CONTROL);
                if (IsWindowVisible(front)) // welcome screens and palettes don't hear of that
                    PostMessageW(front, WM_CLOSE, 0, 0);
            };
            // The step is queued and not called, so that the press can go on and open the dialog
            // first.
            button->NotifyWhenChangedInteractively(
                Callback([&](controls::UI_InteractiveControlChangedMessage* message) {
                    if (message->GetChangeMessage() == message->kBeginChange)
                        AsyncCallFromMainThread(step);
                }));
            desk.Press(VK_SPACE);
            desk.Advance(1000);
            // Still null if the button never began a change or the queued step never ran. The next
            // line would then read through a null pointer.
            ASSERT_TRUE(tour);
            EXPECT_THAT(tour->faults, testing::IsEmpty());
        }
    }
}
