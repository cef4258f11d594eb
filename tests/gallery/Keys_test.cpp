#include "examples/gallery/Pages.h"
#include "support/ControlTest.h"
#include "support/FindView.h"
#include "zylcore/text/Convert.h"
#include "zylui/containers/UI_TabWellFlyoutButton.h"
#include "zylui/controls/UI_HotText.h"
#include "zylui/controls/UI_TextButton.h"
#include "zylui/entry/ShortcutField.h"
#include "zylui/entry/UI_TextEdit.h"
#include "zylui/lists/UI_ListBox.h"
#include "zylui/popups/UI_Popup.h"

#include <algorithm>
#include <deque>

namespace {

using namespace zylui;
using namespace zylui::accessibility;
using controls::UI_Button;
using ui::UI_Node;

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
        auto const stop = GetStop();
        auto const picture = mDesk.GetScreenshot(mWindow);
        bool const isNew = std::find(mStops.begin(), mStops.end(), stop) == mStops.end();
        if (mPicture.pixels.empty()) {
            // People come here again at the end of the way.
        } else if (stop && isNew) {
            Look(*stop, picture);
            mStops.push_back(stop);
            auto const role = GetRole(*stop);
            if (mKeys.empty() && role == kRoleRadioButton)
                mKeys = {
                    VK_DOWN, VK_DOWN, VK_DOWN, VK_DOWN, VK_DOWN, VK_UP, VK_UP, VK_UP, VK_UP, VK_UP};
            if (mKeys.empty() && role == kRolePageTab)
                mKeys.assign(9, VK_RIGHT);
        } else if (mIsBehindTab) {
            TellOfMissed(*mContent);
            return false;
        }
        mPicture = picture;
        mIsBehindTab = mKeys.empty();
        if (!mKeys.empty()) {
            mDesk.Press(mKeys.front());
            mKeys.pop_front();
        } else if (stop && GetRole(*stop) == kRoleOutline) {
            mDesk.Press(VK_TAB, {VK_CONTROL}); // Tab goes from cell to cell
        } else {
            mDesk.Press(VK_TAB);
        }
        return true;
    }

    std::vector<std::string> faults;

private:
    using Stop = boost::intrusive_ptr<UI_Node>;

    // The editor of a field is a part of that.
    static Stop GetStop()
    {
        UI_Node* node = UI_Node::UI_GetKeyboardFocusLeafNode();
        while (node && !node->Acc_IsAccessible())
            node = node->UI_GetParentNode();
        UI_Node* const parent = node ? node->UI_GetParentNode() : nullptr;
        bool const isEditor = dynamic_cast<controls::UI_HotText*>(parent)
            || dynamic_cast<controls::UI_Popup*>(parent);
        return isEditor ? parent : node;
    }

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
        RECT frame = {};
        GetWindowRect(mWindow, &frame);
        RectT<Long32> place;
        stop.Acc_GetGlobalLocation(place);
        // A column may follow at the right, and once the way begins anew.
        if (mIsBehindTab && place.Bottom() <= mPlace.Top() && place.Left() <= mPlace.Left()
            && std::exchange(mHasBegunAnew, true))
            Tell(stop, "comes too late");
        mPlace = place;
        int changed = 0;
        for (int y = std::max(int(place.Top() - frame.top), 0);
             y < std::min(int(place.Bottom() - frame.top), picture.height); ++y)
            for (int x = std::max(int(place.Left() - frame.left), 0);
                 x < std::min(int(place.Right() - frame.left), picture.width); ++x)
                changed += picture.At(x, y) != mPicture.At(x, y);
        if (changed < 8)
            Tell(stop, "doesn't show that it has the keys");
    }

    // What a key does as well, or what would keep Tab for itself
    static bool IsForMouse(UI_Node const& node)
    {
        auto const* const button = dynamic_cast<UI_Button const*>(&node);
        return (button && !button->GetChangeFocusOnClick())
            || dynamic_cast<controls::UI_TabWellFlyoutButton const*>(&node)
            || dynamic_cast<controls::ShortcutField const*>(&node)
            || node.UI_GetNodeID() == "UI_ToolBoxItemT" // has a letter
            || GetName(const_cast<UI_Node&>(node)) == "..."; // of a path
    }

    void TellOfMissed(UI_Node& node)
    {
        constexpr Role kPressed[] = {kRoleLink, kRoleList, kRoleOutline, kRolePageTab, kRoleText,
            kRolePushButton, kRoleCheckButton, kRoleRadioButton, kRoleComboBox, kRoleDial,
            kRoleSlider, kRoleSpinButton};
        bool const isReached = std::any_of(mStops.begin(), mStops.end(),
            [&](Stop const& stop) { return stop->UI_IsChildOf(node); });
        auto const role = GetRole(node);
        bool const isStop = std::find(mStops.begin(), mStops.end(), &node) != mStops.end();
        if (isStop || node.UI_IsHidden() || node.UI_IsDisabled() || role == kRoleScrollBar)
            return;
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
    std::vector<Stop> mStops;
    std::deque<int> mKeys; // to press before the next Tab
    bool mIsBehindTab = false;
    platform::Screenshot mPicture;
    RectT<Long32> mPlace; // of the last one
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
        FindView<controls::UI_ListBox>(gallery)->UI_GainKeyboardFocus(ui::kFocusRestored);
        desk.Advance(500);
        std::wstring const name = gallery::kPages[page].name;
        Tour tour(desk, window.GetPlatformWindow(), gallery, {name.begin(), name.end()});
        while (tour.Step())
            desk.Run();
        EXPECT_THAT(tour.faults, testing::IsEmpty());
    }
}

TEST_F(KeysTest, ReachAllInDialogs)
{
    for (auto const& page : gallery::kPages) {
        for (std::wstring const name : page.dialogs) {
            // One works without a pause, one never has the keys, and one closes with the first.
            if (name == L"Export" || name == L"Palette" || name == L"Documents")
                continue;
            gallery.OpenPage(static_cast<std::size_t>(&page - gallery::kPages));
            desk.Run();
            auto* const button = FindView<controls::UI_TextButton>(
                gallery, [&](auto const& each) { return each.GetText() == name; });
            ASSERT_TRUE(button);
            button->UI_GainKeyboardFocus(ui::kFocusRestored);
            std::unique_ptr<Tour> tour;
            std::function<void()> const step = [&] {
                HWND const front = GetActiveWindow();
                if (!tour)
                    tour = std::make_unique<Tour>(desk, front, *ui::OS_Window::UI_GetWindow(front),
                        std::string(name.begin(), name.end()));
                if (tour->Step())
                    desk.Later(step);
                else {
                    desk.Press(VK_ESCAPE);
                    desk.Later([front] { // welcome screens don't hear of that
                        if (IsWindowVisible(front))
                            PostMessageW(front, WM_CLOSE, 0, 0);
                    });
                }
            };
            desk.Later(step);
            desk.Press(VK_SPACE);
            desk.Advance(1000);
            ASSERT_TRUE(tour);
            EXPECT_THAT(tour->faults, testing::IsEmpty());
        }
    }
}
