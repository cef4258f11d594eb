/*
 * Builds paths of atoms in a path bar, works them with the mouse, the wheel and the keyboard, and
 * checks what the owner hears and what people see. Fill makes the path, a click goes through the
 * bar to the action function, and that records it in heard before it lets onAction answer as the
 * owner would. A path too long for the bar shows dots at its ends, and a click on these opens a
 * popup with copies of the atoms. Fill replaces the contents of atoms, so pointers taken from an
 * earlier path do not belong to the new one.
 */
#include "zylui/specials/UI_PathBar.h"

#include "support/ControlTest.h"
#include "zylui/containers/UI_PlacardView.h"
#include "zylui/controls/UI_TextButton.h"
#include "zylui/entry/UI_TextEdit.h"

#include <stdexcept>

namespace zylui::controls {

using ::testing::ElementsAre;
using ::testing::IsEmpty;

namespace {

// Holds a bar of 200 by 24 units together with the atoms last built. Tests set onAction to play
// the owner: its result goes back to the bar, where false means that no menu was shown.
class PathBarTest : public ControlTest {
protected:
    using Atom = boost::intrusive_ptr<UI_TextButton>;

    PathBarTest()
    {
        bar->SetActionFunc(Callback([this](UI_PathBarAction const& action) {
            // The index heard is not the one in atoms: in a path with separate arrows the atoms
            // are heard as 0, 1, 3 and so on, so atoms[7] is "atom 13".
            heard.push_back((action.GetAction() == kPathBarActionArrowClicked ? "arrow " : "atom ")
                + std::to_string(action.GetPathAtomIndex()));
            if (action.GetPopupRect())
                arrow = *action.GetPopupRect();
            return onAction();
        }));
    }

    // The one at the index is the current one.
    void Fill(int count, int depressed = -1, bool withArrows = false)
    {
        atoms.clear();
        // The update lasts until Fill returns and so takes in all the atoms. With depressed at -1
        // no atom is the current one.
        UI_ScUpdatePathBar const update(bar.get());
        for (int i = 0; i < count; ++i)
            atoms.push_back(bar->AddPathAtom(manager.GetOSDrawSupplier(),
                L"Folder " + std::to_wstring(i), nullptr, nullptr, withArrows, i == depressed));
    }

    // The strip as people see it: "A" for an atom that is pressed, ">" and "-" for an arrow, bright
    // or not
    std::string GetStrip() const
    {
        std::string text;
        for (std::size_t i = 0; i < bar->GetPlacard()->ChildSize(); ++i) {
            // Separate arrows are children of the placard too but not text buttons, so the cast
            // gives null for them. Arrows that belong to their atoms do not show up in the text.
            auto const* const button = bar->GetPlacard()->ChildGetAs<UI_TextButton>(i, true);
            bool const isDisabled = bar->GetPlacard()->ChildGet(i)->UI_IsDisabled();
            text += button ? (button->GetDownState() ? "A" : "a") : (isDisabled ? "-" : ">");
        }
        return text;
    }
    bool IsVisible(Atom const& atom) const
    {
        // Compares global places, because the strip scrolls within the bar. An atom that is partly
        // cut off does not count as visible.
        RectT<float> const place = atom->UI_LocalToGlobalF(atom->UI_GetLocalRectF(false));
        RectT<float> const view = bar->UI_LocalToGlobalF(bar->UI_GetLocalRectF(false));
        return place.Left() >= view.Left() && place.Right() <= view.Right();
    }
    std::string GetDots() const // which of them show, left and right
    {
        // The dots are children 1 and 2 of the bar. The space after "left" is there even when the
        // right ones are hidden, so expected texts need it as well.
        return std::string(bar->ChildGet(1)->UI_IsShown() ? "left " : "")
            + (bar->ChildGet(2)->UI_IsShown() ? "right" : "");
    }

    ui::OS_Window* GetPopup() const
    {
        // The window can still be found after it has closed, so tests ask UI_IsShown as well.
        return ui::OS_Window::UI_FindWindowFromID("UI_WholePathPopup");
    }
    // A copy in the popup
    static UI_TextButton* FindCopy(ui::UI_Node& node, UTF16String const& text)
    {
        // Goes depth first and gives back the first button with this text, or null if there is
        // none.
        if (auto* const button = dynamic_cast<UI_TextButton*>(&node);
            button && button->GetText() == text)
            return button;
        for (std::size_t i = 0; i < node.ChildSize(); ++i) {
            if (UI_TextButton* const found = FindCopy(*node.ChildGet(i), text))
                return found;
        }
        return nullptr;
    }
    // Needs a path that is too long for the bar, since otherwise no dots are there to click.
    void OpenWholePath() { Click(*bar->ChildGet(IsShownLeft() ? 1 : 2)); }
    bool IsShownLeft() const { return bar->ChildGet(1)->UI_IsShown(); }

    boost::intrusive_ptr<UI_PathBar> bar = Show(new UI_PathBar, {20, 20, 200, 24});
    std::vector<Atom> atoms;
    std::function<bool()> onAction = [] { return true; };
    RectT<float> arrow;
};

} // namespace

TEST_F(PathBarTest, PressesMakeAnAtomTheCurrentOneBeforeTheOwnerHears)
{
    // Three atoms do not fit into the usual 200 units, and the last one has to be within reach of
    // a click.
    bar->UI_SetLocalRectF({20, 20, 380, 24});
    Fill(3, 2);
    EXPECT_EQ(GetStrip(), "a-a-A");
    onAction = [this] {
        heard.push_back(GetStrip());
        return true;
    };
    Click(*atoms[0]);
    Click(*atoms[1]);
    Click(*atoms[2]);
    // Each strip was taken inside the callback, so the atom was already down when the owner heard
    // of it. Arrows up to the current atom are dim and those after it bright.
    EXPECT_THAT(PopHeard(), ElementsAre("atom 0", "A>a>a", "atom 1", "a-A>a", "atom 3", "a-a-A"));

    bar->SetDownstreamOnLeft(false);
    Fill(5, 2);
    // With the direction turned round it is the arrows before the current atom that are bright.
    EXPECT_EQ(GetStrip(), "a>a>A-a-a");
}

TEST_F(PathBarTest, AnArrowAsksForAPopupUntilThatCloses)
{
    for (float const scale : {1.f, 1.5f, 2.f}) {
        SCOPED_TRACE(scale);
        SetScale(*bar, scale);
        Fill(2, 0, /*withArrows=*/true);
        // The mouse already rests on the atom when the first picture is taken, so a difference
        // later on is not just a matter of hovering.
        MoveTo(*atoms[1], {5, 5}); // what counts is the press itself
        PointT<float> const end(atoms[1]->UI_GetLocalRectF(false).Width() - 4, 8);
        auto const before = GetPicture();
        Click(*atoms[1], end);
        EXPECT_THAT(PopHeard(), ElementsAre("arrow 1"));
        // A press on the arrow does not make its atom the current one.
        EXPECT_EQ(GetStrip(), "Aa");
        RectT<float> const place = atoms[1]->UI_LocalToGlobalF(atoms[1]->UI_GetLocalRectF(false));
        // The rectangle for the popup is in global coordinates and covers the right end of the
        // atom, 13 units wide at each scale.
        EXPECT_EQ(arrow.GetBottomRight(), place.GetBottomRight());
        EXPECT_EQ(arrow.Width(), 13 * scale);

        MoveTo(*bar, {190, 5});
        // The arrow stays down after the mouse has left, until the bar is told that the popup
        // closes.
        EXPECT_TRUE(bar->IsPopupUp(atoms[1].get()));
        auto const open = GetPicture();
        EXPECT_NE(open, before);
        bar->PopupWindowClosing();
        EXPECT_NE(GetPicture(), open);
    }
}

TEST_F(PathBarTest, AMenuAtAnArrowHasClosedWhenItsOwnerAnswers)
{
    Fill(2, 0, /*withArrows=*/true);
    // The first owner runs its menu to the end within the callback, the second shows none and the
    // third throws. The arrow has to come up again in each case.
    std::pair<char const*, std::function<bool()>> const owners[] = {
        {"shows a menu",
            [this] {
                bar->PopupWindowClosing();
                return true;
            }},
        {"has none", [] { return false; }},
        {"fails", []() -> bool { throw std::runtime_error("no menu"); }},
    };
    for (auto const& [name, answer] : owners) {
        SCOPED_TRACE(name);
        // Copies the answer under a new name, as lambdas could not capture a structured binding
        // directly before C++20.
        onAction = [&, own = answer] {
            heard.push_back(bar->IsPopupUp(atoms[1].get()) ? "popped up" : "flat");
            return own();
        };
        Click(*atoms[1], {atoms[1]->UI_GetLocalRectF(false).Width() - 4, 8});
        // The arrow is down before the owner is asked, so a menu that runs inside the callback
        // appears beside a pressed arrow.
        EXPECT_THAT(PopHeard(), ElementsAre("arrow 1", "popped up"));
        EXPECT_FALSE(bar->IsPopupUp(atoms[1].get()));
    }
}

TEST_F(PathBarTest, ShowsTheCurrentAtomAndDotsWhereThereIsMore)
{
    // The bar is kept from case to case, so each path also takes over from the one before. At
    // widths of 20 and 0 no dots show although the path is cut off.
    struct {
        int count, depressed;
        float width;
        char const* dots;
    } const cases[] = {
        {0, -1, 200, ""}, {1, 0, 200, ""}, {9, 0, 200, "right"}, {9, 4, 200, "left right"},
        {9, 8, 200, "left "}, {9, 8, 20, ""}, {9, 8, 0, ""}, {3, 0, 200, "right"},
        {3, 2, 200, "left "}, // a new path of another length
    };
    for (auto const& c : cases) {
        SCOPED_TRACE(&c - cases);
        bar->UI_SetLocalRectF({20, 20, c.width, 24});
        Fill(c.count, c.depressed);
        EXPECT_EQ(GetDots(), c.dots);
        bool const hasRoom = c.width > 100 && c.depressed >= 0;
        // The order matters: without a current atom, depressed is -1 and must not become an index.
        EXPECT_TRUE(!hasRoom || IsVisible(atoms[static_cast<std::size_t>(c.depressed)]));
        EXPECT_TRUE(IsUpToDate());
    }
}

TEST_F(PathBarTest, LeavesNothingWhereItWas)
{
    bar->UI_SetLocalRectF({20, 20, 200, 80});
    Fill(9, 4);
    MoveTo(*bar, {5, 10}); // the dots get a face, as high as the bar
    for (RectT<float> const& frame : {RectT<float>(10, 20, 200, 24), {10, 20, 100, 1}}) {
        bar->UI_SetLocalRectF(frame);
        EXPECT_TRUE(IsUpToDate()) << frame.Height();
    }
    bar->UI_Show(false);
    EXPECT_TRUE(IsUpToDate());
}

TEST_F(PathBarTest, IsScrolledByADrag)
{
    onAction = [] { return false; };
    Fill(9, 0);
    POINT const start = OnScreen(*atoms[0], {30, 8});
    // The drag is 60 screen pixels to the left, which pushes the first atom partly out of the bar
    // and brings up the left dots.
    desk.Drag(start, {start.x - 60, start.y});
    EXPECT_EQ(GetDots(), "left right");
    EXPECT_FALSE(IsVisible(atoms[0]));
}

TEST_F(PathBarTest, TheWholePathOpensOverTheBar)
{
    for (float const scale : {1.f, 1.5f, 2.f}) {
        SCOPED_TRACE(scale);
        SetScale(*bar, scale);
        Fill(9, 8);
        OpenWholePath();
        ui::OS_Window* const popup = GetPopup();
        ASSERT_TRUE(popup && popup->UI_IsShown());
        RectT<Long32> const place = popup->UI_GetGlobalStructureRect();
        RectT<float> const over = bar->UI_LocalToGlobalF(bar->UI_GetLocalRectF(false));
        // The popup begins at the same corner as the bar, and its width is that of the bar without
        // the fraction.
        EXPECT_EQ(RectT<float>(place).GetOrigin(), over.GetOrigin());
        EXPECT_EQ(place.Width(), static_cast<Long32>(over.Width()));

        UI_TextButton* const copy = FindCopy(*popup, L"Folder 7");
        RectT<float> const atom = copy->UI_LocalToGlobalF(copy->UI_GetLocalRectF(false));
        EXPECT_EQ(atom.Height(), 18 * scale);
        EXPECT_LE(atom.Right(), static_cast<float>(place.Right()));
        EXPECT_LE(atom.Bottom(), static_cast<float>(place.Bottom()));
        Click(*copy);
        // A click on the copy works like one on the atom itself: the owner hears the index of
        // Folder 7, and the real atom in the bar goes down.
        EXPECT_THAT(PopHeard(), ElementsAre("atom 13"));
        EXPECT_TRUE(atoms[7]->GetDownState());
        EXPECT_FALSE(popup->UI_IsShown());
        desk.Advance(200);
    }
}

TEST_F(PathBarTest, TheStripStaysWhereItIsThoughItsOwnerShowsThePathAgain)
{
    Fill(9, 8);
    MoveTo(*bar, {60, 10});
    desk.Wheel(3);
    // Gives the scrolling time to end, so that the place read next is final.
    desk.Advance(1000);
    float const place = atoms[8]->UI_LocalToGlobalF(PointT<float>()).x;
    Fill(9, 8);
    // The same path with the same current atom keeps its scroll position, even though that atom is
    // out of view.
    EXPECT_EQ(atoms[8]->UI_LocalToGlobalF(PointT<float>()).x, place);
    EXPECT_FALSE(IsVisible(atoms[8]));
    Fill(9, 7);
    EXPECT_TRUE(IsVisible(atoms[7])) << "Another atom is the current one.";
}

TEST_F(PathBarTest, TheWholePathStaysOnTheScreen)
{
    desk.SetScreens({{{0, 0, 600, 300}, {0, 0, 600, 300}, true, L""}});
    // From its usual place at 250 the popup would run past the bottom of the screen at 300. With
    // 20 atoms it is 180 high and moves up to 120; with 90 it takes the whole height and has to
    // scroll.
    for (auto const& [count, expected] :
        {std::pair(20, RectT<Long32>(20, 120, 200, 180)), {90, RectT<Long32>(20, 0, 200, 300)}}) {
        SCOPED_TRACE(count);
        bar->UI_SetLocalRectF({20, 250, 200, 24});
        Fill(count, 0);
        OpenWholePath();
        ui::OS_Window* const popup = GetPopup();
        EXPECT_EQ(popup->UI_GetGlobalStructureRect(), expected);
        if (count == 90) {
            MoveTo(*popup, {50, 50});
            // Far more than enough to reach the end, where the last row must lie within the
            // screen.
            desk.Wheel(-100);
            UI_TextButton* const last = FindCopy(*popup, L"Folder 89");
            EXPECT_LE(last->UI_LocalToGlobalF(last->UI_GetLocalRectF(false)).Bottom(), 300);
        }
        desk.Press(VK_ESCAPE);
        desk.Advance(200);
    }
}

TEST_F(PathBarTest, TheWholePathClosesWhenPeopleTurnElsewhere)
{
    auto const field = Show(new UI_TextEdit, RectT<float>(20, 200, 200, 22));
    Fill(9, 8);
    // Clicks the field first, so that the focus is there and not in the bar, and then tells
    // whether the popup shows.
    auto const open = [&] {
        desk.Advance(200);
        Click(*field);
        bar->OpenWholePathPopup();
        return GetPopup()->UI_IsShown();
    };

    EXPECT_TRUE(open());
    // The first key only closes the popup. The field gets the keys after it, so its value is "ab"
    // and not "xab".
    desk.Type(L"x"); // closes it and is not for the field
    EXPECT_FALSE(GetPopup()->UI_IsShown());
    desk.Type(L"ab");
    EXPECT_EQ(field->GetValue(), L"ab");

    EXPECT_TRUE(open());
    Click(*GetPopup(), {198, 2}); // beside the rows
    EXPECT_FALSE(GetPopup()->UI_IsShown());
    // A click in the popup that misses the rows closes it and chooses nothing.
    EXPECT_THAT(PopHeard(), IsEmpty());

    auto const button = Show(new UI_TextButton, RectT<float>(250, 200, 80, 22));
    button->NotifyWhenChanged(OnMessage("button"));
    EXPECT_TRUE(open());
    Click(*button);
    EXPECT_FALSE(GetPopup()->UI_IsShown());
    // A click outside closes the popup and still reaches the button under it.
    EXPECT_THAT(PopHeard(), ElementsAre("button"));

    ui::TestWindow other({500, 0, 100, 100});
    other.UI_Show(true);
    EXPECT_TRUE(open());
    other.UI_Activate();
    EXPECT_FALSE(GetPopup()->UI_IsShown());
    // The popup must not take the activation back from the other window as it closes.
    EXPECT_EQ(GetActiveWindow(), other.GetPlatformWindow());

    EXPECT_TRUE(open());
    Fill(2); // another path
    EXPECT_FALSE(GetPopup()->UI_IsShown());
    Fill(9, 8);
    EXPECT_TRUE(open());
    bar->UI_SetDisabled(true);
    desk.Run(); // it might be back at once
    EXPECT_FALSE(GetPopup()->UI_IsShown());
    // A disabled bar does not open the popup at all, even when asked to directly.
    EXPECT_FALSE(open());
    bar->UI_SetDisabled(false);
    EXPECT_TRUE(open());
    bar->UI_Show(false);
    desk.Run();
    EXPECT_FALSE(GetPopup()->UI_IsShown());
    bar->UI_Show(true);
    EXPECT_TRUE(open());
    // The popup is open while the field has the focus. Escape has to close it even after that
    // field has gone.
    content->ChildRemove(field); // had the focus
    desk.Press(VK_ESCAPE);
    EXPECT_FALSE(GetPopup()->UI_IsShown());
}

TEST_F(PathBarTest, DisabledAtomsStayFlatUnderTheMouse)
{
    Fill(2, 0, /*withArrows=*/true);
    bar->UI_SetDisabled(true);
    auto const flat = GetPicture();
    MoveTo(*atoms[1], {10, 8});
    // Paints everything again, so that a face under the mouse would show up in the comparison.
    content->UI_InvalidateAll();
    EXPECT_EQ(GetPicture(), flat);
}

TEST_F(PathBarTest, TabLeavesAnAtomWithTheFocus)
{
    Fill(2);
    auto const button = Show(new UI_TextButton, RectT<float>(20, 200, 80, 24));
    button->SetWantsKeyboardFocus(true);
    atoms[1]->SetWantsKeyboardFocus(true);
    atoms[1]->UI_GainKeyboardFocus(ui::kFocusMouse);
    // Tab has to move on to the button and must not be swallowed by the bar.
    desk.Press(VK_TAB);
    EXPECT_TRUE(button->UI_HasKeyboardFocus(/*leafOnly=*/true));
}

// Its owner tells the arrows apart from the atoms.
class TippedPathBar : public UI_PathBar {
public:
    UTF16String GetAtomToolTip(unsigned long long, bool overArrowPart) const override
    {
        asked = overArrowPart ? "arrow" : "atom";
        return L"Tip";
    }

    // Mutable because the bar asks for tips through a const method.
    mutable std::string asked;
};

TEST_F(PathBarTest, TheArrowOfAnAtomHasItsOwnTip)
{
    auto const tipped = Show(new TippedPathBar, {20, 60, 200, 24});
    // Fill works on bar, so the bar with the tips has to take its place.
    bar = tipped;
    Fill(2, 0, /*withArrows=*/true);
    float const right = atoms[1]->UI_GetLocalRectF(false).Width();
    // The mouse goes from the atom to its arrow and back without leaving the button, so the tip
    // has to be asked for anew each time. The second passing lets it appear.
    for (auto const& [x, part] : {std::pair(10.f, "atom"), {right - 4, "arrow"}, {10.f, "atom"}}) {
        MoveTo(*atoms[1], {x, 8});
        desk.Advance(1000);
        EXPECT_EQ(tipped->asked, part);
    }
}

TEST_F(PathBarTest, OwnersMayBuildAnotherPathOrRemoveTheBar)
{
    // Fill clears atoms, so the clicked button loses the test's reference while its own click is
    // still being handled.
    onAction = [this] {
        Fill(3, 0);
        return false;
    };
    for (bool const withArrows : {false, true}) {
        Fill(9, 0, withArrows);
        // The same place near the right end is part of the atom in the first round and its arrow
        // in the second, so both kinds of message get to replace the path.
        Click(*atoms[0], {atoms[0]->UI_GetLocalRectF(false).Width() - 4, 8});
        EXPECT_EQ(GetStrip(), "A>a>a");
    }
    Fill(9, 8);
    OpenWholePath();
    Click(*FindCopy(*GetPopup(), L"Folder 2"));
    EXPECT_EQ(GetStrip(), "A>a>a");

    onAction = [this] {
        // The bar goes while a click in its popup is being handled.
        content->ChildRemove(bar);
        bar = nullptr;
        return true;
    };
    desk.Advance(200);
    Fill(9, 8);
    OpenWholePath();
    Click(*FindCopy(*GetPopup(), L"Folder 3"));
    EXPECT_EQ(bar, nullptr);
    // The test still holds the atom, which then has no bar to ask for a tip and answers with an
    // empty one.
    EXPECT_EQ(atoms[3]->UI_GetToolTip(), L""); // held longer than the bar
}

TEST_F(PathBarTest, LeavesAloneWhatItsOwnerPutsBesideThePath)
{
    Atom const before(new UI_TextButton);
    Atom const between(new UI_TextButton);
    auto const addAtom = [&](bool depressed) {
        atoms.push_back(bar->AddPathAtom(manager.GetOSDrawSupplier(), L"Reel", nullptr, nullptr,
            /*hasArrow=*/false, depressed));
    };
    {
        UI_ScUpdatePathBar const update(bar.get());
        // The owner's own button comes first and is 30 wide, so the first atom starts at 30. The
        // places are already right while the update is still open.
        bar->GetPlacard()->AddChildToPlacard(before, 30);
        addAtom(false);
        EXPECT_EQ(atoms[0]->UI_GetLocalRectF(true).Left(), 30);
        bar->GetPlacard()->AddChildToPlacard(between, 30);
        addAtom(true);
        // The placard ends where the last atom does, with the owner's buttons counted in.
        EXPECT_EQ(bar->GetPlacard()->UI_GetLocalRectF(false).Width(),
            atoms[1]->UI_GetLocalRectF(true).Right());
    }
    // From the left these are the owner's button, an atom, the owner's second button, the arrow
    // and the current atom. Only that arrow is disabled.
    EXPECT_EQ(GetStrip(), "aaa-A");
    EXPECT_TRUE(before->IsEnabled());
    EXPECT_TRUE(between->IsEnabled());
    Click(*atoms[0]);
    // The owner's button in front does not count, so the first atom is still 0.
    EXPECT_THAT(PopHeard(), ElementsAre("atom 0"));
}

// Which stays open while people choose one folder after the other
TEST_F(PathBarTest, TheMenusOfTheArrowsAreTheirOwners)
{
    struct BarWithMenu : UI_PathBar {
        // Notes when the bar itself closes the menu, which the test can then tell from isMenuOpen.
        void ClosePopup() override
        {
            isMenuOpen = false;
            UI_PathBar::ClosePopup();
        }
        bool isMenuOpen = false;
    };
    auto const own = Show(new BarWithMenu, {20, 160, 300, 24});
    own->SetActionFunc(Callback([&](UI_PathBarAction const&) {
        // The menu of the previous arrow counts as closed before the next one opens, so only the
        // last arrow stays down.
        if (own->isMenuOpen)
            own->PopupWindowClosing();
        return own->isMenuOpen = true;
    }));
    auto const fill = [&] {
        UI_ScUpdatePathBar const update(own.get());
        atoms.clear();
        for (int i = 0; i < 2; ++i)
            atoms.push_back(own->AddPathAtom(manager.GetOSDrawSupplier(), L"Reel", nullptr, nullptr,
                /*hasArrow=*/true, /*depressed=*/false));
    };
    fill();
    for (Atom const& atom : atoms) {
        Click(*atom, {atom->UI_GetLocalRectF(false).Width() - 4, 8});
        EXPECT_TRUE(own->isMenuOpen);
        EXPECT_TRUE(own->IsPopupUp(atom.get()));
    }
    EXPECT_FALSE(own->IsPopupUp(atoms[0].get()));
    fill();
    // Building the path again must not close a menu that belongs to the owner.
    EXPECT_TRUE(own->isMenuOpen);
}

} // namespace zylui::controls
