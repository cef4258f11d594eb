/*
 * Opens message boxes over a test window, answers them with simulated keys and clicks, and checks
 * the answer, the layout and the state of the windows around them. A modal box returns only once
 * it is closed, so whatever has to happen inside it is queued beforehand with InDialog and runs in
 * the order of queuing. CloseInTheEnd follows those steps, and the call that opens the box comes
 * last. Ask does this for boxes with standard buttons, while tests that need other labels, a
 * subclass or a box made in advance keep the same order themselves.
 */
#include "support/DialogTest.h"
#include "zylcore/threads/Threads.h"
#include "zylui/dialogs/SimpleBoxes.h"
#include "zylui/entry/UI_TextEdit.h"
#include "zylui/layout/ControlLayouts.h"
#include "zylui/layout/StrategicLayoutDecorator.h"
#include "zylui/popups/UI_Popup.h"
#include "zylui/ui/OS_MonitorInfo.h"

namespace zylui::dialogs {
namespace {

using Box = UI_MessageBox;

class MessageBoxTest : public ui::OpenDialogTest {
protected:
    MessageBoxTest() { OleInitialize(nullptr); }
    ~MessageBoxTest() override { OleUninitialize(); }

    Box& GetBox() { return GetOpen<Box>(); }

    // Queues the answer behind the steps that a test has already given to InDialog, so those run
    // first. The result is what Messagebox returns after closing.
    Box::Button Ask(int buttons, Box::Button defaultButton, std::function<void()> answer,
        UTF16String const& message = L"Save the changes first?")
    {
        InDialog(std::move(answer));
        CloseInTheEnd();
        auto const button = messagebox::Messagebox(supplier, L"Shots", message, buttons,
            defaultButton, Box::kCautionIcon, boost::intrusive_ptr<ui::UI_Node>(content));
        desk.Run();
        return button;
    }

    std::wstring GetTexts()
    {
        std::wstring texts;
        for (auto const& info : GetBox().GetButtons())
            texts += (texts.empty() ? L"" : L"|") + info.button->GetText();
        return texts;
    }
};

TEST_F(MessageBoxTest, AnswersWithTheButtonThatPeoplePress)
{
    constexpr int kSaveFirst = Box::kSave | Box::kDontSave | Box::kCancel;
    struct {
        char const* name;
        std::function<void()> answer;
        Box::Button button;
    } const cases[] = {
        {"a click", [this] { Click(*GetBox().GetSpecificButton(Box::kDontSave)); }, Box::kDontSave},
        {"Return", [this] { desk.Press(VK_RETURN); }, Box::kSave},
        {"Escape", [this] { desk.Press(VK_ESCAPE); }, Box::kCancel},
        {"the close box", [this] { desk.Press(VK_F4, {VK_MENU}); }, Box::kCancel},
        {"its letter", [this] { desk.Press('D', {VK_MENU}); }, Box::kDontSave},
        {"arrows and space",
            [this] {
                desk.Press(VK_RIGHT);
                desk.Press(VK_SPACE);
            },
            Box::kDontSave},
        {"arrows go round",
            [this] {
                // The keys start from Save, the default and the first of three, so one step back
                // goes round to Cancel, the last.
                desk.Press(VK_UP);
                desk.Press(VK_SPACE);
            },
            Box::kCancel},
        {"arrows pass what is disabled",
            [this] {
                GetBox().GetSpecificButton(Box::kDontSave)->SetDisabled(true);
                desk.Press(VK_RIGHT);
                desk.Press(VK_SPACE);
            },
            Box::kCancel},
    };
    for (auto const& c : cases) {
        SCOPED_TRACE(c.name);
        EXPECT_EQ(Ask(kSaveFirst, Box::kSave, c.answer), c.button);
    }
}

TEST_F(MessageBoxTest, AnswersWithTheButtonThatIsAlsoTheDialogsOwn)
{
    for (auto const answer : {Box::kYes, Box::kNo}) {
        auto const button = Ask(Box::kYes | Box::kNo, Box::kNo, [&] {
            // The two buttons now also serve as the dialog's own pair, yet the result has to stay
            // kYes or kNo and not become kOK or kCancel.
            GetBox().SetButtons(
                GetBox().GetSpecificButton(Box::kYes), GetBox().GetSpecificButton(Box::kNo));
            Click(*GetBox().GetSpecificButton(answer));
        });
        EXPECT_EQ(button, answer);
    }
}

// He looks something up, and keeps the windows alive meanwhile.
TEST_F(MessageBoxTest, AnOwnerMayKeepItOpenWhenPeopleSayOK)
{
    int asked = 0;
    auto const press = [this] { Click(*GetBox().GetSpecificButton(Box::kOK)); };
    InDialog([&] {
        // The first press counts 1, and the press made in here must not enter the callback again,
        // or asked would be 2 and the box would close. So it returns false and the box stays open.
        // The press in the answer below counts 2, returns true and closes it.
        GetBox().RegisterValidateOKClosesCallback(Callback([&] {
            if (++asked == 1)
                press(); // people do so again, before he has answered
            return asked > 1;
        }));
        press();
    });
    auto const button = Ask(Box::kOK | Box::kCancel, Box::kOK, [&] {
        EXPECT_EQ(asked, 1);
        EXPECT_FALSE(GetBox().IsClosed());
        press();
    });
    EXPECT_EQ(button, Box::kOK);
    EXPECT_EQ(asked, 2);
}

TEST_F(MessageBoxTest, StandardButtonsHaveAnOrderAndDifferentLetters)
{
    Ask(Box::kCancel | Box::kNoToAll | Box::kNo | Box::kYesToAll | Box::kYes, Box::kYes, [this] {
        EXPECT_EQ(GetTexts(), L"Yes|Yes To All|No|No To All|Cancel");
        std::wstring letters;
        for (auto const& info : GetBox().GetButtons())
            letters += info.button->GetText()[info.button->GetMnemonicLocation()];
        // Each button takes the first letter of its label that is still free: Y is gone after Yes,
        // so Yes To All gets e, and after No has N, No To All gets o.
        EXPECT_EQ(letters, L"YeNoC");
        desk.Press(VK_ESCAPE);
    });
    EXPECT_FALSE(manager.IsMnemonicEnabled()); // the program's own choice
}

TEST_F(MessageBoxTest, ButtonsHaveLettersInEachLanguage)
{
    for (auto const& [yes, no] : {std::pair(L"Да", L"Отмена"), std::pair(L"Ναι", L"Άκυρο"),
             std::pair(L"Überall", L"Öffnen")}) {
        InDialog([this] {
            // No label here marks a letter, so the box has to choose one itself, and the first has
            // to do even when it is Cyrillic, Greek or accented.
            for (auto const& info : GetBox().GetButtons())
                EXPECT_EQ(info.button->GetMnemonicLocation(), 0u);
            desk.Press(VK_ESCAPE);
        });
        CloseInTheEnd();
        messagebox::Messagebox(supplier, L"", L"", boost::intrusive_ptr<ui::UI_Node>(content), yes,
            no, L"", L"", L"", nullptr, Box::kOK, Box::kNoIcon);
        desk.Run();
    }
}

TEST_F(MessageBoxTest, ButtonsShowWhatTheirLabelsMean)
{
    // The number is an index into the text shown with Alt: in "Cancel (C)" the C in brackets is at
    // 8, and in "Cut & paste (P)" the P is at 13. A bracketed letter is hidden until Alt is held.
    // A double & shows as one, a single & before a space stays as it is, and a leading space is
    // dropped, which puts Q at 0.
    struct {
        wchar_t const *label, *shown, *withAlt;
        std::size_t letter;
    } const cases[] = {
        {L"Cancel (C)", L"Cancel", L"Cancel (C)", 8},
        {L"Cut & paste (P)", L"Cut & paste", L"Cut & paste (P)", 13},
        {L"Cut && paste (P)", L"Cut & paste", L"Cut & paste (P)", 13},
        {L" Q&&A", L"Q&A", L"Q&A", 0},
    };
    for (auto const& c : cases) {
        InDialog([&] {
            EXPECT_EQ(GetTexts(), c.shown);
            desk.Hold(VK_MENU);
        });
        // The labels change in answer to the key, so they are read in a later step than the one
        // that holds Alt. Alt is let go before Escape is pressed, because the two together are a
        // shortcut of the system.
        InDialog([&] {
            EXPECT_EQ(GetTexts(), c.withAlt);
            EXPECT_EQ(GetBox().GetSpecificButton(Box::kOK)->GetMnemonicLocation(), c.letter);
            desk.Release(VK_MENU);
        });
        InDialog([this] { desk.Press(VK_ESCAPE); });
        CloseInTheEnd();
        messagebox::Messagebox(supplier, L"", L"", boost::intrusive_ptr<ui::UI_Node>(content),
            c.label, L"", L"", L"", L"", nullptr, Box::kOK, Box::kNoIcon);
        desk.Run();
    }
}

class NamesKeys : public Box {
public:
    using UI_MessageBox::UI_MessageBox;
    UTF16String GetButtonTextWithAcc(ButtonInfo* info) override
    {
        return L"Alt+" + UI_MessageBox::GetButtonTextWithAcc(info);
    }
};

TEST_F(MessageBoxTest, ASubclassSaysOnceWhatAButtonShowsWhileAltIsHeld)
{
    boost::intrusive_ptr<NamesKeys> const box(
        new NamesKeys(supplier, L"", L"", Box::kYes | Box::kNo, Box::kYes, Box::kNoIcon,
            boost::intrusive_ptr<ui::UI_Node>(content), 0, 0, 0, nullptr));
    // The same box is opened twice, and Alt goes down three times in each run. If the prefix were
    // added to a label that already has it, "Alt+Alt+Yes" would show up here.
    for (int opened = 0; opened < 2; ++opened) {
        for (int held = 0; held < 3; ++held) { // the key repeats
            InDialog([this] { desk.Hold(VK_MENU); });
            InDialog([this] { EXPECT_EQ(GetTexts(), L"Alt+Yes|Alt+No"); });
        }
        InDialog([this] { desk.Release(VK_MENU); });
        InDialog([this] { desk.Press(VK_ESCAPE); });
        CloseInTheEnd();
        box->RunModal();
    }
}

TEST_F(MessageBoxTest, ABoxMadeInAdvanceKeepsItsLetters)
{
    boost::intrusive_ptr<Box> const later(
        new Box(supplier, L"", L"Delete it?", Box::kYes | Box::kNo, Box::kYes, Box::kNoIcon,
            boost::intrusive_ptr<ui::UI_Node>(content), 0, 0, 0, nullptr));
    EXPECT_FALSE(manager.IsMnemonicEnabled()); // in all windows
    // Another box opens and closes between the making and the running of the first. Whatever that
    // does to the shared setting, Alt+N still has to reach No in the first, and the setting has to
    // be off again afterwards.
    Ask(Box::kOK, Box::kOK, [this] { desk.Press(VK_ESCAPE); });
    InDialog([this] { desk.Press('N', {VK_MENU}); });
    CloseInTheEnd();
    later->RunModal();
    EXPECT_EQ(later->GetResponse(), Box::kNo);
    EXPECT_FALSE(manager.IsMnemonicEnabled());
}

// With a button beside the answers
class Question : public Box {
public:
    Question(
        drawbot::SupplierInterface const* supplier, ui::UI_Node* parent, ui::MessageCallback help)
        : UI_MessageBox(supplier, L"", L"Delete the reel?", kOK, parent, 0, 0, 0)
        , mHelp(help)
    {
        // Called from this body because only here do virtual calls reach the InitButtons below,
        // and mHelp is already set. A call made while the base constructor runs would get the base
        // version, without Help.
        CommonInit(kNoIcon, kOK | kCancel, nullptr, nullptr, nullptr, nullptr);
    }
    using UI_MessageBox::InitSpecificButton;
    using UI_MessageBox::OkButtonChanged;

protected:
    void InitButtons(int buttons, UTF16String const* ok, UTF16String const* cancel,
        UTF16String const* option1, UTF16String const* option2) override
    {
        // The base class adds the answers first, so that Help stands after them.
        UI_MessageBox::InitButtons(buttons, ok, cancel, option1, option2);
        InitSpecificButton(kOption1, kOption1, L"Help", mHelp);
    }

private:
    ui::MessageCallback mHelp;
};

// The program has one function for all of them.
TEST_F(MessageBoxTest, AButtonOfTheHostWorksInEachQuestion)
{
    ui::MessageCallback const help = OnMessage("help");
    for (int i = 0; i < 2; ++i) {
        boost::intrusive_ptr<Question> const question(new Question(supplier, content.get(), help));
        question->GetSpecificButton(Box::kOption1)->PerformAction(true, {}, false);
        EXPECT_EQ(PopHeard(), std::vector<std::string>{"help"});
    }
}

// With fields in place of the message, which it places by our layout or by itself
class Report : public Box {
public:
    Report(drawbot::SupplierInterface const* supplier, ui::UI_Node* parent, bool placesAll)
        : UI_MessageBox(supplier, L"Report", L"", kOK, parent, 0, 0, 0)
        , mPlacesAll(placesAll)
    {
        // As in Question, the overrides below can be reached only from here on, and details and
        // mPlacesAll, which they use, are set by now.
        CommonInit(kNoIcon, kOK, nullptr, nullptr, nullptr, nullptr);
    }

    boost::intrusive_ptr<controls::UI_TextEdit> const details{new controls::UI_TextEdit};

protected:
    // The base version is not called, so the field takes the place of the message instead of
    // standing beside it.
    void InitTextMessage() override
    {
        details->UI_Show(true);
        GetViewContainer()->ChildPushBack(details);
    }
    void PopulateControls() override
    {
        if (mPlacesAll)
            return SetContentSize({330, 200});
        UI_MessageBox::PopulateControls();
        GetStaticTextLayoutDecorator()->InsertLayoutDecorator(
            new layout::LayoutJoiner(new layout::UI_NodeLayout(details, {300, 80}), nullptr,
                layout::LayoutPlacement_BelowDO::GetSharedPtr(),
                layout::ExtraSpace_Keep::GetSharedPtr()));
    }

private:
    bool const mPlacesAll;
};

TEST_F(MessageBoxTest, ASubclassHasAMessageOfItsOwn)
{
    for (bool const placesAll : {false, true}) {
        boost::intrusive_ptr<Report> const report(new Report(supplier, content.get(), placesAll));
        report->UI_Show(true);
        RectT<float> const details = report->details->UI_GetLocalRectF(true);
        // When the subclass places everything itself, nothing here gives the field a size, so only
        // the box's width and position are checked.
        if (!placesAll) {
            EXPECT_EQ(details.GetSize(), PointT<float>(300, 80));
            EXPECT_GT(report->GetSpecificButton(Box::kOK)->UI_GetLocalRectF(true).Top(),
                details.Bottom());
        }
        // Both ways come to 330: one sets it outright, the other gets it from the 300 of the field
        // and 30 around it.
        EXPECT_EQ(report->GetViewContainer()->UI_GetLocalRectF(false).Width(), 330);
        EXPECT_NEAR(report->UI_GetGlobalStructureRect().GetCenter().x,
            window.UI_GetGlobalStructureRect().GetCenter().x, 1);
    }
}

TEST_F(MessageBoxTest, EachButtonShowsTheTextThatItsHostGaveIt)
{
    boost::intrusive_ptr<Question> const question(
        new Question(supplier, content.get(), OnMessage("help")));
    // Adds a second button under the value that Help already has. Both have to keep their own
    // text, and so does OK, which is renamed after it was made.
    question->InitSpecificButton(Box::kOption1, Box::kOption1, L"Details", OnMessage("details"));
    question->GetSpecificButton(Box::kOK)->SetText(L"Render");
    InDialog([this] {
        EXPECT_EQ(GetTexts(), L"Render|Cancel|Help|Details");
        desk.Press(VK_MENU);
        EXPECT_EQ(GetTexts(), L"Render|Cancel|Help|Details");
        desk.Press(VK_ESCAPE);
    });
    CloseInTheEnd();
    question->RunModal();
}

// People said before that they want no more such questions.
TEST_F(MessageBoxTest, KeepsAnAnswerThatItHasBeforeItOpens)
{
    boost::intrusive_ptr<Question> const question(new Question(supplier, content.get(), nullptr));
    question->OkButtonChanged(nullptr);
    CloseInTheEnd();
    question->RunModal();
    EXPECT_EQ(question->GetResponse(), Box::kOK);
    // The early answer counts for one run only: the second waits for people again and takes the
    // Escape.
    InDialog([this] { desk.Press(VK_ESCAPE); });
    CloseInTheEnd();
    question->RunModal();
    EXPECT_EQ(question->GetResponse(), Box::kCancel);
}

TEST_F(MessageBoxTest, OpensOverThePanelThatItIsAbout)
{
    ui::TestWindow large({100, 100, 1400, 800});
    // The panel spans 800 to 1300 in a window 1400 wide, so its middle at 1050 is far from the
    // window's and the check can tell the two apart. The box is given only the button and has to
    // find the panel around it.
    auto const panel = Add<controls::TestContent>(large, {800, 100, 500, 400});
    auto const button = Add<controls::UI_TextButton>(*panel, {10, 10, 80, 20});
    large.UI_Show(true);
    InDialog([&] {
        auto const place = GetBox().UI_GetGlobalStructureRect().GetCenter();
        auto const middle = panel->UI_GetGlobalStructureRect().GetCenter();
        EXPECT_NEAR(place.x, middle.x, 1);
        EXPECT_NEAR(place.y, middle.y, 1);
        desk.Press(VK_ESCAPE);
    });
    CloseInTheEnd();
    messagebox::ShowNote(supplier, L"", L"No clip is chosen.", button.get());
}

TEST_F(MessageBoxTest, ReturnDoesNothingWhileTheDefaultButtonIsDisabled)
{
    EXPECT_EQ(Ask(Box::kDelete | Box::kCancel, Box::kDelete,
                  [this] {
                      GetBox().GetSpecificButton(Box::kDelete)->SetDisabled(true);
                      desk.Press(VK_RETURN);
                      desk.Press(VK_ESCAPE);
                  }),
        Box::kCancel);
}

TEST_F(MessageBoxTest, TheCheckBoxLiesBetweenTextAndButtons)
{
    for (auto const icon : {Box::kNoIcon, Box::kNoteIcon}) {
        // Starts as true so that the change can be seen: the & in "&Ask again" marks the A, Alt+A
        // clears the check, and the new state is written back here.
        bool again = true;
        InDialog([this] {
            auto const bottom = [](ui::UI_Node const& node) {
                return node.UI_GetLocalRectF(true).Bottom();
            };
            auto const box = GetBox().GetOptionalCheckbox();
            auto const ok = GetBox().GetSpecificButton(Box::kOK);
            EXPECT_EQ(box->GetText(), L"Ask again");
            EXPECT_GT(box->UI_GetLocalRectF(true).Top(), bottom(*GetBox().GetMessageStaticText()));
            EXPECT_GT(ok->UI_GetLocalRectF(true).Top(), bottom(*box));
            desk.Press('A', {VK_MENU});
            Click(*ok);
        });
        CloseInTheEnd();
        messagebox::ShowNoteWithCheckbox(supplier, L"Shots", L"Done.", L"&Ask again", again,
            content.get(), Box::kOK, Box::kOK, icon, nullptr);
        EXPECT_FALSE(again);
        desk.Run();
    }
}

TEST_F(MessageBoxTest, ALongMessageScrollsWithinTheScreen)
{
    constexpr int kLines = 1500;
    UTF16String lines = L"Reel 0 is missing.";
    for (int i = 1; i < kLines; ++i)
        lines += L"\nReel " + std::to_wstring(i) + L" is missing.";
    // Takes the first child that is a UI_TextEdit. Only finding one ends the loop, so this is for
    // a box whose message scrolls.
    auto const findField = [this] {
        auto const container = GetBox().GetViewContainer();
        controls::UI_TextEdit* field = nullptr;
        for (std::size_t i = 0; !field; ++i)
            field = container->ChildGetAs<controls::UI_TextEdit>(i, /*plain=*/true);
        return field;
    };
    auto const askField = [&](UINT message) {
        HWND field = nullptr;
        findField()->Acc_GetPlatformWindow(field);
        return SendMessageW(field, message, 0, 0);
    };
    for (float const scale : {1.f, 2.f}) {
        manager.SetScaleMatrix({{0, 0}, {scale, scale}});
        InDialog([&] {
            EXPECT_EQ(askField(EM_GETLINECOUNT), kLines);
            UTF16String name;
            accessibility::FindNameForAccessibleObject(findField(), name);
            EXPECT_EQ(name, L"Shots"); // the title
            desk.Press(VK_TAB);
        });
        InDialog([this] { desk.Press(VK_NEXT); }); // turns one page
        Ask(
            Box::kOK, Box::kOK,
            [&] {
                RectT<Long32> const rect = GetBox().UI_GetGlobalStructureRect();
                RectT<Long32> const monitor =
                    utility::OS_MonitorInfo(false).GetMonitorRectFromRect(rect);
                EXPECT_EQ(monitor.Intersection(rect), rect);
                EXPECT_FALSE(GetBox().GetMessageStaticText()->UI_IsShown());
                auto const ok = GetBox().GetSpecificButton(Box::kOK);
                EXPECT_GE(ok->UI_GetLocalRectF(false).Height(), Box::kTextButtonHeight);
                // The Page Down of the step before moves the text by about what the field shows.
                // Fewer than 150 of the 1500 lines means that the field holds only a small part of
                // them.
                EXPECT_LT(askField(EM_GETFIRSTVISIBLELINE), 150);
                Click(*ok);
            },
            lines);
    }
}

TEST_F(MessageBoxTest, ShowsAllOfAMessageThatItsHostWritesAnew)
{
    UTF16String const many(500, L'\n');
    struct {
        char const* name;
        std::function<void(controls::UI_StaticText& text)> write;
        bool scrolls;
        wchar_t const* firstWord;
    } const cases[] = {
        {"other words", [](auto& text) { text.SetValue(L"Reel 12 is still missing."); }, false,
            L"Reel"},
        {"larger letters",
            [](auto& text) {
                text.SetFontStyleName(L"Bold");
                text.SetCustomFontSize(20);
            },
            false, L"Wait"},
        {"more than the screen shows", [&](auto& text) { text.SetValue(L"Lost:" + many); }, true,
            L"Lost"},
    };
    for (auto const& c : cases) {
        SCOPED_TRACE(c.name);
        Ask(
            Box::kOK, Box::kOK,
            [&] {
                auto const text = GetBox().GetMessageStaticText();
                c.write(*text);
                GetBox().UpdateSmartLayout();
                EXPECT_GE(text->UI_GetLocalRectF(true).Width(), text->GetTextWidth());
                // The plain text is shown only as long as it fits. With 500 line breaks it does
                // not, and a scrolling field takes over.
                EXPECT_EQ(text->UI_IsShown(), !c.scrolls);
                // Copying has to work for the hidden text too. Four letters are enough to tell the
                // texts apart, and "Wait" remains where only the font changes.
                desk.Press('C', {VK_CONTROL});
                desk.Press(VK_ESCAPE);
            },
            L"Wait.");
        EXPECT_EQ(desk.GetClipboardText().substr(0, 4), c.firstWord);
    }
}

TEST_F(MessageBoxTest, ControlCCopiesTheMessage)
{
    Ask(Box::kOK, Box::kOK, [this] {
        desk.Press('C', {VK_CONTROL});
        desk.Press(VK_ESCAPE);
    });
    EXPECT_EQ(desk.GetClipboardText(), L"Save the changes first?");
}

TEST_F(MessageBoxTest, TellsAlsoWithoutTheWindowItIsFor)
{
    HWND gone = nullptr;
    {
        // The window is destroyed at the end of this block, so what remains is the handle of a
        // window that has closed.
        ui::TestWindow const other;
        gone = other.GetPlatformWindow();
    }
    int shown = 0;
    InDialog([&] {
        // Each true adds 1, so 2 in the end means that both boxes were open and modal.
        shown += manager.HasModalWindow();
        desk.Press(VK_RETURN);
    });
    CloseInTheEnd();
    messagebox::ShowStop(supplier, L"", L"The disk is full.", gone);
    InDialog([&] {
        shown += manager.HasModalWindow();
        desk.Press(VK_RETURN);
    });
    CloseInTheEnd();
    // This parent lies in no window. The temporary pointer keeps it alive until the whole call,
    // and so the box, has ended.
    messagebox::ShowStop(supplier, L"", L"The disk is full.",
        boost::intrusive_ptr<ui::UI_Node>(new ui::UI_SubView).get());
    EXPECT_EQ(shown, 2);
}

TEST_F(MessageBoxTest, StaysWhenItsOwnerLetsGoOfTheWindowUnderIt)
{
    boost::intrusive_ptr<ui::UI_Dialog> palette(
        new ui::UI_Dialog(supplier, L"Reels", {0, 0}, {200, 100}, false, &window, true));
    palette->UI_Show(true);
    // Drops the test's own reference to the dialog while the box is open over it. The next step
    // still has to find the box and press Return.
    InDialog([&] { palette = nullptr; });
    InDialog([this] { desk.Press(VK_RETURN); });
    CloseInTheEnd();
    auto const answer = messagebox::Messagebox(supplier, L"Reels", L"Delete the reel?",
        Box::kYes | Box::kNo, Box::kYes, Box::kCautionIcon, palette);
    EXPECT_EQ(answer, Box::kYes);
}

// Other toolkits have objects that turn into the handle of their window.
struct ToolkitWindow {
    // Only declared, since the assertion below needs the type of the conversion and never runs it.
    operator HWND() const;
};
static_assert(std::is_convertible_v<ToolkitWindow, ui::DialogParent>);

// A job may tell that it has failed just when people choose something.
TEST_F(MessageBoxTest, EndsTheMenusThatWouldLieOverIt)
{
    auto const tell = [this] {
        InDialog([this] {
            HWND const box = GetBox().GetPlatformWindow();
            // Goes down the windows of the desktop from the topmost to the box. A menu that is
            // still open would come before it and be visible.
            for (HWND each = GetTopWindow(nullptr); each != box;
                 each = GetWindow(each, GW_HWNDNEXT))
                EXPECT_FALSE(IsWindowVisible(each));
            desk.Press(VK_RETURN);
        });
        CloseInTheEnd();
        messagebox::ShowStop(supplier, L"Render", L"The disk is full.", content.get());
    };
    for (bool const isDrawn : {false, true}) {
        SCOPED_TRACE(isDrawn);
        auto const popup = Show(new controls::UI_Popup, {150, 100, 100, 20});
        popup->SetItems({{L"Draft"}, {L"Best"}});
        popup->SetShouldUseCustomDrawnMenu(isDrawn);
        // Click does not return while the system's menu is open, so the call is queued beforehand
        // and comes from within that loop. A drawn menu lets Click return, and tell is called
        // directly after it.
        if (!isDrawn) // that of the system has a loop of its own
            InDialog([&] { zylcore::threads::AsyncCallFromMainThread(tell); });
        Click(*popup);
        if (isDrawn)
            tell();
        desk.Advance(1000);
        EXPECT_EQ(GetActiveWindow(), window.GetPlatformWindow());
        content->ChildRemove(popup);
    }
}

// The field that people type in ends when the dialog comes, and its owner has something to say.
TEST_F(MessageBoxTest, KeepsPeopleFromTheWindowsUnderTheDialogThatBringsItUp)
{
    auto const field = Show(new controls::UI_TextEdit, {20, 20, 100, 22});
    field->NotifyWhenChanged(Callback([&] {
        InDialog([this] {
            EXPECT_FALSE(IsWindowEnabled(window.GetPlatformWindow()));
            desk.Press(VK_RETURN);
        });
        CloseInTheEnd();
        messagebox::ShowStop(supplier, L"Print", L"There is no such page.", content.get());
    }));
    Click(*field);
    desk.Type(L"x");
    boost::intrusive_ptr<ui::UI_Dialog> const dialog(
        new ui::UI_Dialog(supplier, L"Print", {0, 0}, {200, 100}, false, &window, true));
    // This ends the typing in the field, whose callback then opens the stop box. Closing that box
    // must not enable the window below, which stays blocked until EndModal.
    dialog->BeginModal();
    EXPECT_FALSE(IsWindowEnabled(window.GetPlatformWindow()));
    EXPECT_EQ(GetActiveWindow(), dialog->GetPlatformWindow());
    dialog->EndModal();
    EXPECT_TRUE(IsWindowEnabled(window.GetPlatformWindow()));
    EXPECT_EQ(GetActiveWindow(), window.GetPlatformWindow());
}

TEST_F(MessageBoxTest, TakesTheKeysAlsoWhenItIsOnlyShown)
{
    boost::intrusive_ptr<Box> const box(
        new Box(supplier, L"Shots", L"Delete it?", Box::kYes | Box::kNo, Box::kNo,
            Box::kCautionIcon, window.GetPlatformWindow(), Box::kWindowStyle, 0, 0, nullptr));
    // UI_Show returns while the box is open, so the key is pressed directly and not queued as a
    // step. Space presses No, the default button.
    box->UI_Show(true);
    desk.Press(VK_SPACE);
    EXPECT_TRUE(box->IsClosed());
    EXPECT_EQ(box->GetResponse(), Box::kNo);
}

TEST_F(MessageBoxTest, AsksForALineOfText)
{
    UTF16String name = L"Take 1";
    auto const ask = [&](std::initializer_list<std::function<void()>> steps) {
        for (auto const& step : steps)
            InDialog(step);
        CloseInTheEnd();
        return SimpleInputBox(
            supplier, L"Take", L"Name", name, /*besideMessage=*/false, content.get());
    };
    auto const isDisabled = [this] { return GetBox().GetSpecificButton(Box::kOK)->IsDisabled(); };

    EXPECT_TRUE(ask({[this] {
        UTF16String question;
        accessibility::FindNameForAccessibleObject(
            GetBox().GetViewContainer()->ChildGet(0).get(), question);
        EXPECT_EQ(question, L"Name");
        desk.Type(L"Take 2"); // in place of the old name
        desk.Press(VK_RETURN);
    }}));
    EXPECT_EQ(name, L"Take 2");

    // The old name is selected at the start, so Delete empties the field and OK becomes disabled.
    // Return must do nothing then, or the box would be gone before x is typed. One letter enables
    // OK again.
    EXPECT_FALSE(ask({[this] { desk.Press(VK_DELETE); },
        [&] {
            EXPECT_TRUE(isDisabled());
            desk.Press(VK_RETURN);
            desk.Type(L"x");
        },
        [&] {
            EXPECT_FALSE(isDisabled());
            Click(*GetBox().GetSpecificButton(Box::kCancel));
        }}));
    // The typed text is handed back after Cancel too, so only the returned false tells a caller
    // that people cancelled.
    EXPECT_EQ(name, L"x");
}

} // namespace
} // namespace zylui::dialogs
