/*
 * Plays seeded random rounds of deeds by people and threads against a small program whose windows
 * open dialogs over one another, and checks between deeds that nobody is stuck and no input is
 * lost. Open builds the windows and a Value for each control; then GoOn, called when a message
 * loop waits, checks the last deed, queues itself again and does the next. Because it is queued
 * before it acts, it also goes on inside the nested loops of modal dialogs. Flags such as mIsHeld
 * and mIsInMenu carry an unfinished gesture to the next step, and mStory gathers the deeds for
 * failure messages.
 */
#include "examples/shared/Host.h"
#include "support/RandomSeed.h"
#include "zylcore/threads/Threads.h"
#include "zylui/controls/ControlMessages.h"
#include "zylui/dialogs/OS_FileOpenDialog.h"
#include "zylui/dialogs/UI_MessageBox.h"
#include "zylui/dialogs/UI_ProgressDialog.h"
#include "zylui/numbers/UI_NumberEdit.h"
#include "zylui/platform/testing/testdesk.h"
#include "zylui/popups/UI_Popup.h"
#include "zylui/sliders/UI_Slider.h"
#include "zylui/utility/WinConversions.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <cmath>
#include <functional>
#include <optional>
#include <random>

namespace zylui::dialogs {

namespace {

using zylcore::threads::AsyncCallFromMainThread;
using Box = UI_MessageBox;

// A number that people type or drag, and its owner
struct Value {
    // Both callbacks hold a pointer to this object, so a Value must stay where it was built; that
    // is why the test keeps each in a unique_ptr. The getter rounds, so that sliders and numbers
    // compare as whole numbers.
    template <class Control>
    Value(Control& its, std::function<void()> const& changes)
        : control(&its)
        , get([&its] { return static_cast<int>(std::lround(its.GetValue())); })
    {
        its.SetWantsKeyboardFocus(true);
        // Captures by value, which copies the function behind the changes reference; the callback
        // outlives the argument it came from.
        its.NotifyWhenChanged(Callback([=] {
            stored = get();
            changes();
        }));
        its.NotifyWhenChangedInteractively(
            Callback([this](controls::UI_InteractiveControlChangedMessage* message) {
                auto const change = message->GetChangeMessage();
                bool const begins = change == message->kBeginChange;
                // A begin is expected only while no change runs, a continue or an end only while
                // one does. So begin, continue, end adds nothing, begin, begin adds "begins twice.
                // ", and an end on its own adds "is no part of a change. ".
                if (begins == isChanging)
                    trouble += begins ? "begins twice. " : "is no part of a change. ";
                isChanging = begins || change == message->kContinueChange;
            }));
    }

    // Counted, so that values can still be read after the window around them is gone.
    boost::intrusive_ptr<controls::UI_ControlView> const control;
    std::function<int()> const get;
    int stored = 0;
    std::optional<int> typed; // as it showed last
    bool isChanging = false;
    std::string trouble;
};

// Asks before it closes what becomes of its changes.
class Document : public host::Window {
public:
    explicit Document(wchar_t const* title)
        : Window(title, {400, 300})
    {
    }
    ~Document() override { DeleteChildren(); }

    bool isChanged = false;

protected:
    void UI_HandleOSEvent(ui::OS_Event* event) override
    {
        // The conditions short-circuit: the question comes up only for WM_CLOSE on a changed
        // document. Save and Don't Save both let the event through to the base class, while Cancel
        // swallows it and the window stays. The message box runs its own loop, so other deeds
        // happen before this returns.
        if (event->GetMsg() != WM_CLOSE || !isChanged
            || messagebox::Messagebox(UI_GetDrawSupplier(), L"Save?", L"Save the changes?",
                   Box::kSave | Box::kDontSave | Box::kCancel, Box::kSave, Box::kCautionIcon, this)
                != Box::kCancel)
            Window::UI_HandleOSEvent(event);
    }
};

} // namespace

// A program with two documents, a palette of the first, an inspector and settings in a dialog that
// it keeps. Threads report something by messages at any time, over one of the windows or over none.
// What people answer goes at once, they can go on somewhere, each change ends, and what they have
// typed is stored.
class RestlessDialogsTest : public testing::Test {
protected:
    // Plays one round to its end. The same number gives the same picks, so the round printed at
    // the head of the story is enough to play it again.
    void Live(unsigned round)
    {
        constexpr int kDeeds = 40;

        mRound = round;
        mRandom.seed(round);
        mStory = "\nRound " + std::to_string(round);
        mEnds = 0;
        Open();
        // Has to be queued before the loop starts, since nothing else sets the deeds going.
        desk.Later([=] { GoOn(round, kDeeds); });
        host::RunMessageLoop();
        EXPECT_FALSE(program.GetManager().HasModalWindow()) << mStory;
        // The dialogs are let go before the documents that two of them have as parents. The values
        // go last, because their change flags are still read once the windows are released.
        mPalette.reset();
        mSettings.reset();
        mInspector.reset();
        mDocuments.clear();
        for (auto const& value : mValues)
            EXPECT_FALSE(value->isChanging) << mStory;
        mValues.clear();
    }

private:
    int Pick(std::size_t below) { return static_cast<int>(mRandom() % below); }

    // The program

    void Open()
    {
        // Adds a menu, a number and a slider, in that order, for each window. As the windows
        // follow the order of GetWindows, value 7 in a story is the number (7 % 3 = 1) of the
        // inspector (7 / 3 = 2).
        auto const add = [this](ui::UI_Container& around, std::function<void()> const& changes) {
            auto& parent = host::Place<ui::UI_SubView>(around, {0, 0, 200, 110});
            auto& number = host::Place<controls::UI_NumberEdit>(parent, {10, 40, 80, 20});
            auto& slider = host::Place<controls::UI_Slider>(
                parent, {10, 70, 150, 20}, controls::kSliderPointsUp);
            slider.SetExtent({0, 100});
            auto& menu = host::Place<controls::UI_Popup>(parent, {10, 10, 80, 20});
            menu.SetItems({L"One", L"Two", L"Three"});
            // Set before a Value listens, so it counts as no change; it agrees with the 0 that
            // stored starts with.
            menu.SetValue(0);
            mValues.push_back(std::make_unique<Value>(menu, changes));
            mValues.push_back(std::make_unique<Value>(number, changes));
            mValues.push_back(std::make_unique<Value>(slider, changes));
        };
        for (wchar_t const* const title : {L"First", L"Second"}) {
            boost::intrusive_ptr<Document> const document(new Document(title));
            // Puts the documents at x = 50 and x = 550, each 400 wide, so that they and the
            // inspector at 1050 start side by side and can all be pressed.
            document->UI_SetGlobalStructureRect(
                {static_cast<Long32>(50 + 500 * mDocuments.size()), 50, 400, 300});
            // A plain pointer, as a counted one would let a document be kept alive by a control
            // inside it.
            add(document->GetContent(), [changed = document.get()] { changed->isChanged = true; });
            mDocuments.push_back(document);
        }
        mInspector = new host::Window(L"Inspector", {300, 200});
        mInspector->UI_SetGlobalStructureRect({1050, 50, 300, 200});
        add(mInspector->GetContent(), [] {});

        auto* const supplier = program.GetManager().GetOSDrawSupplier();
        mPalette = new ui::UI_Dialog(supplier, L"Palette", {100, 400}, {200, 100},
            /*resizable=*/false, mDocuments[0].get(), /*center=*/false);
        mPalette->SetTextEditReturnClosesDialog(false);
        mPalette->SetPostCloseCallback(Callback([](auto) { return true; })); // it stays
        add(*mPalette->GetViewContainer(), [] {});

        mSettings = new ui::UI_Dialog(supplier, L"Settings", {0, 0}, {200, 150},
            /*resizable=*/false, mDocuments[1].get(), /*center=*/true);
        add(*mSettings->GetViewContainer(), [] {});
        auto const ok = new controls::UI_TextButton;
        ok->SetText(L"OK");
        ok->UI_SetLocalRectF({10, 120, 80, 20});
        ok->UI_Show(true);
        mSettings->GetViewContainer()->ChildPushBack(ok);
        mSettings->SetOkButton(ok);

        // The settings start hidden and come up when OpenDialog runs them.
        for (ui::OS_Window* const window : GetWindows())
            window->UI_Show(window != mSettings);
        mDocuments[0]->UI_Activate();
    }

    std::vector<ui::OS_Window*> GetWindows() const
    {
        // The order matters to callers that pick by index: the first two are documents, the first
        // three are no dialogs, and the settings come last.
        return {mDocuments[0].get(), mDocuments[1].get(), mInspector.get(), mPalette.get(),
            mSettings.get()};
    }

    void ShowNote(ui::UI_Node* parent)
    {
        messagebox::ShowNote(
            program.GetManager().GetOSDrawSupplier(), L"Note", L"Rendered.", parent);
    }

    // One that people can cancel at each step
    void RunJob(Document* document)
    {
        boost::intrusive_ptr<UI_ProgressDialog> const job(new UI_ProgressDialog(
            program.GetManager().GetOSDrawSupplier(), L"Job", L"", document, false, true));
        job->BeginModal();
        // Cancelling is noticed between steps, when ModalDuring has let messages through. Left
        // alone, the job reports 0 to 4 of 5, that is 0% to 80%. EndModal follows in either case,
        // since a cancelled job still holds its window.
        for (unsigned long step = 0; step < 5 && !job->IsClosed(); ++step) {
            job->SetProgress(step, 5, L"");
            job->ModalDuring();
        }
        job->EndModal();
        ShowNote(document);
    }

    void Report()
    {
        // Places 0 to 3 are the windows before the settings in GetWindows, and 4 stands for a note
        // without a parent.
        int const place = Pick(5);
        mIsInMenu = false; // which ends
        mStory += "a message over " + std::to_string(place);
        AsyncCallFromMainThread(
            [=] { ShowNote(place < 4 ? GetWindows()[std::size_t(place)] : nullptr); });
    }

    // People

    static POINT GetMiddle(ui::UI_Node const& node)
    {
        return utility::ZYLtoWIN(PointToWholePixels(
            node.UI_LocalToGlobalF(node.UI_GetLocalRectF(/*inParent=*/false).GetCenter())));
    }

    // Nothing lies over it.
    static bool CanPress(ui::UI_Node& node)
    {
        // Asks the system which window is on top at the middle of the node. Roots are compared
        // rather than handles, because the handle found may belong to a window inside the one that
        // holds the node.
        HWND const found = WindowFromPoint(GetMiddle(node));
        auto* const window = ui::OS_Window::UI_GetWindow(found);
        return node.UI_AreAllParentsVisible() && window
            && window->UI_GetRootNode() == node.UI_GetRootNode();
    }

    using Buttons = std::vector<controls::UI_TextButton*>;

    // Searches the whole tree below parent. In a message box each button that can be pressed is an
    // answer; in other dialogs its text has to be OK or Cancel. Covered buttons are left out, so a
    // click on a result lands on it.
    static void FindAnswers(ui::UI_Container& parent, Buttons& found)
    {
        for (std::size_t i = 0; i < parent.ChildSize(); ++i) {
            auto const child = parent.ChildGet(i);
            auto* const button = dynamic_cast<controls::UI_TextButton*>(child.get());
            bool const isAnswer = button && CanPress(*button)
                && (dynamic_cast<Box*>(button->UI_GetRootNode()) || button->GetText() == L"OK"
                    || button->GetText() == L"Cancel"); // rather than for a new folder
            if (isAnswer)
                found.push_back(button);
            FindAnswers(*child, found);
        }
    }

    // In dialogs that wait for one
    static Buttons FindAnswers()
    {
        Buttons found;
        ui::OS_Window::UI_EnumerateAllWindows([&](ui::OS_Window* window) {
            if (CanUse(*window) && dynamic_cast<ui::UI_Dialog*>(window))
                FindAnswers(*window, found);
            return true;
        });
        return found;
    }

    void Answer()
    {
        auto const answers = FindAnswers();
        if (answers.empty())
            return;
        auto* const chosen = answers[std::size_t(Pick(answers.size()))];
        // Noted before the click, while the dialog is still there to be found. The next Check
        // expects this window to be hidden or gone.
        mAnswered = WindowFromPoint(GetMiddle(*chosen)); // or its content
        mStory += "answer " + zylcore::utility::UTF16to8(chosen->GetText());
        desk.Click(GetMiddle(*chosen));
    }

    // Where another dialog lies over the one that waits, a press there brings that to the front.
    void Search()
    {
        mStory += "press a dialog that waits";
        ui::OS_Window::UI_EnumerateAllWindows([&](ui::OS_Window* window) {
            // Looks for a dialog that is shown but disabled by another one, and stops at the first
            // whose middle is free to press.
            bool const isFound = dynamic_cast<ui::UI_Dialog*>(window) && window->UI_IsShown()
                && !IsWindowEnabled(window->GetPlatformWindow()) && CanPress(*window);
            if (isFound)
                desk.Click(GetMiddle(*window));
            return !isFound;
        });
    }

    static bool CanUse(ui::OS_Window const& window)
    {
        // A window under a modal dialog is still shown but disabled, so both have to be asked.
        return window.UI_IsShown() && IsWindowEnabled(window.GetPlatformWindow());
    }

    void Close(ui::OS_Window const& window)
    {
        if (!CanUse(window))
            return;
        mStory += "close a window";
        // Posted and not sent: the question that a changed document asks then runs from the
        // message loop, and not inside this call, where it would hold up closing the other
        // windows.
        PostMessageW(window.GetPlatformWindow(), WM_CLOSE, 0, 0);
    }

    int PressAny(std::vector<int> const& keys)
    {
        int const key = keys[std::size_t(Pick(keys.size()))];
        mStory += "key " + std::to_string(key);
        // The arrow changes what a number shows without storing it yet, so Check has to treat it
        // as typing.
        mIsTyping = key == VK_DOWN && ui::UI_Node::UI_TextEditControlHasFocus(); // a number
        // Escape may take back what was typed, so no value is expected to store it any more.
        if (key == VK_ESCAPE) {
            for (auto const& value : mValues)
                value->typed.reset();
        }
        desk.Press(key);
        return key;
    }

    void PressValue()
    {
        int const place = Pick(mValues.size());
        Value const& value = *mValues[std::size_t(place)];
        if (!CanPress(*value.control))
            return;
        mStory += "press value " + std::to_string(place);
        desk.MoveTo(GetMiddle(*value.control));
        // The flags are set before the button goes down, so that a loop begun by the press would
        // find them already true.
        mIsHeld = true;
        mIsInMenu = dynamic_cast<controls::UI_Popup*>(value.control.get());
        desk.Hold(VK_LBUTTON);
    }

    void GoOnWithPress()
    {
        // One time in three the mouse moves on, to a point that may lie outside the control or its
        // window; otherwise the press ends.
        if (Pick(3) == 0) {
            mStory += "drag on";
            return desk.MoveTo({Pick(1500), Pick(600)});
        }
        mStory += "let go";
        mIsHeld = false;
        desk.Release(VK_LBUTTON);
    }

    void Type()
    {
        if (!ui::UI_Node::UI_TextEditControlHasFocus())
            return;
        mStory += "type";
        mIsTyping = true;
        desk.Type({L"123456789"[Pick(9)]});
    }

    void LookElsewhere()
    {
        ui::OS_Window& window = *GetWindows()[std::size_t(Pick(3))];
        // A closed window is not minimised, as SW_RESTORE would show it again. The other program
        // is visited instead.
        if (Pick(2) || !window.UI_IsShown()) {
            mStory += "look at another program";
            desk.SwitchAway();
            return desk.SwitchBack();
        }
        mStory += "minimise and come back";
        ShowWindow(window.GetPlatformWindow(), SW_SHOWMINIMIZED);
        ShowWindow(window.GetPlatformWindow(), SW_RESTORE);
    }

    // From the menu of a document
    void OpenDialog()
    {
        // A counted copy, which the commands copy in turn, so the document object lives on while a
        // dialog runs over it, even if its window is destroyed.
        auto const document = mDocuments[std::size_t(Pick(2))];
        struct {
            char const* name;
            std::function<void()> run;
        } const commands[] = {
            {"a script closes a document under its dialog",
                [=] { DestroyWindow(document->GetPlatformWindow()); }},
            {"open a file",
                [=] { OS_FileOpenDialog(document.get(), {}, 0, Flags<ULong32>()).RunModal(); }},
            {"open the settings, and say what comes of them",
                [=] {
                    mSettings->RunModal();
                    ShowNote(document.get());
                }},
            {"begin a job", [=] { RunJob(document.get()); }},
        };
        // A document that is closed or lies under a modal dialog gets the first command. For one
        // in use, picks of 0, 1 and 2 give the file dialog, the settings and the job.
        auto const& command = commands[CanUse(*document) ? 1 + std::size_t(Pick(3)) : 0];
        mStory += command.name;
        AsyncCallFromMainThread(command.run);
    }

    void Act()
    {
        // The order of the branches is part of the rules. A report can come in the middle of
        // anything, but a held button or an open menu takes over the other thirteen deeds until it
        // ends. Otherwise the ranges are weights: 4 and 5 answer, 6 to 8 press a value, 9 to 11
        // type.
        int const deed = Pick(14);
        if (deed == 0)
            return Report();
        if (mIsHeld)
            return GoOnWithPress();
        if (mIsInMenu) {
            // Down leaves the menu open for another key; Return and Escape close it.
            mIsInMenu = PressAny({VK_DOWN, VK_RETURN, VK_ESCAPE}) == VK_DOWN;
            return;
        }
        if (deed == 1)
            return Close(*mDocuments[std::size_t(Pick(2))]);
        if (deed == 2)
            return OpenDialog();
        if (deed == 3)
            return LookElsewhere();
        if (deed < 6)
            return Answer();
        if (deed < 9)
            return PressValue();
        if (deed < 12)
            return Type();
        if (deed == 12 && Pick(2)) {
            mStory += "Alt+F4";
            return desk.Press(VK_F4, {VK_MENU});
        }
        PressAny({VK_RETURN, VK_ESCAPE, VK_TAB, VK_DOWN});
    }

    void Check()
    {
        // Exchanged, so that an answer is checked once. Without one the handle is null, and
        // IsWindowVisible returns false for that.
        EXPECT_FALSE(IsWindowVisible(std::exchange(mAnswered, nullptr)))
            << "though it is answered" << mStory;
        HWND const active = GetActiveWindow();
        EXPECT_TRUE(active && IsWindowVisible(active) && IsWindowEnabled(active)) << mStory;
        for (auto const& value : mValues) {
            // Remembers what a focused number shows right after a key, to compare it with stored
            // when the focus has left.
            if (mIsTyping && value->control->UI_HasKeyboardFocus(/*leafOnly=*/false))
                value->typed = value->get();
        }
        if (program.GetManager().HasModalWindow()) // from which they come back to what they typed
            return;
        for (std::size_t i = 0; i < mValues.size(); ++i) {
            auto const& value = mValues[i];
            std::string trouble = std::exchange(value->trouble, {});
            bool const isUsed = value->control->UI_HasKeyboardFocus(/*leafOnly=*/false);
            // While the value has the focus its typed number is kept for a later check. Once the
            // focus is elsewhere it is taken out and compared: 47 typed with 4 stored gives "has
            // lost 47. ".
            auto const typed = isUsed ? std::nullopt : std::exchange(value->typed, std::nullopt);
            if (typed && *typed != value->stored)
                trouble += "has lost " + std::to_string(*typed) + ". ";
            // A change may stay open while the mouse is held or the control has the focus, but no
            // longer.
            if (!mIsHeld && !isUsed && value->isChanging)
                trouble += "has no end. ";
            if (!isUsed && value->get() != value->stored)
                trouble += "shows " + std::to_string(value->get()) + " and not "
                    + std::to_string(value->stored) + ". ";
            EXPECT_EQ(trouble, "") << "of " << i << mStory;
        }
    }

    // Each time that a loop of the program waits
    void GoOn(unsigned round, int deeds)
    {
        // The step queued last in a round can still run in the next one, where its count of deeds
        // would be wrong.
        if (round != mRound)
            return; // the last program has ended
        Check();
        mIsTyping = false;
        if (HasFailure()) // its loops end, and the dialogs with them
            return PostQuitMessage(0);
        // Queued before the deed, as the deed may open a dialog whose loop needs the next step to
        // get out again. The count goes on below zero, which keeps the closing steps coming.
        desk.Later([=] { GoOn(round, deeds - 1); });
        mStory += "\n";
        // Stuck means that something modal waits but no answer can be pressed. One search is
        // allowed to bring it to the front; if the next step is stuck as well, the test fails.
        // With the button held there is no search, because the press has to end first.
        bool const isStuck = program.GetManager().HasModalWindow() && FindAnswers().empty();
        EXPECT_FALSE(isStuck && mIsSearching) << "nobody finds what waits" << mStory;
        mIsSearching = isStuck && !mIsHeld;
        if (mIsSearching)
            return Search();
        if (deeds > 0)
            return Act();
        mStory += "end: ";
        // Forty-nine closing steps may pass; the fiftieth fails, and the step after it quits, so a
        // program that will not close cannot hang the test.
        EXPECT_LT(++mEnds, 50) << mStory;
        if (std::exchange(mIsHeld, false))
            return desk.Release(VK_LBUTTON);
        if (std::exchange(mIsInMenu, false)) {
            PressAny({VK_ESCAPE});
            return;
        }
        if (!FindAnswers().empty())
            return Answer();
        // Reached when no press, menu or answer is left. Windows that cannot be used are passed
        // over, and a document that asks about its changes is answered in a later step.
        for (ui::OS_Window* const window : GetWindows())
            Close(*window);
    }

    // Declared before the program, so it is built first and destroyed after it.
    platform::TestDesk desk;
    host::Program program;
    unsigned mRound = 0;
    std::mt19937 mRandom;
    std::string mStory;
    int mEnds = 0;
    bool mIsHeld = false; // the button of the mouse
    bool mIsInMenu = false;
    bool mIsSearching = false;
    bool mIsTyping = false;
    std::vector<boost::intrusive_ptr<Document>> mDocuments;
    boost::intrusive_ptr<host::Window> mInspector;
    boost::intrusive_ptr<ui::UI_Dialog> mPalette, mSettings;
    HWND mAnswered = nullptr; // the dialog
    std::vector<std::unique_ptr<Value>> mValues;
};

TEST_F(RestlessDialogsTest, PeopleGetThroughThemAll)
{
    constexpr unsigned kRounds = 20;
    // Gives each seed its own block of rounds: seed 3 plays 60 to 79 and seed 4 plays 80 to 99.
    // The first failure ends the run, so its story is the last one.
    for (unsigned i = 0; i < kRounds && !HasFailure(); ++i)
        Live(GetRandomSeed() * kRounds + i);
}

} // namespace zylui::dialogs
