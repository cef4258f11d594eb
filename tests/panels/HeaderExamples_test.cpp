// Examples of the headers, as they stand there, with what is around them in a host's program. Who
// changes one there changes it here.
#include "support/DialogTest.h"
#include "support/TemporaryFolder.h"
#include "zylcore/objects/ScAtEnd.h"
#include "zylcore/xml/Parser.h"
#include "zylui/Mutable.h"
#include "zylui/archives/NodeAdapterT.h"
#include "zylui/archives/UI_NodeBuilder.h"
#include "zylui/archives/ViewAdapters.h"
#include "zylui/automation/ActionPlayer.h"
#include "zylui/automation/ActionRecorder.h"
#include "zylui/automation/FuzzyPropertyManager.h"
#include "zylui/containers/UI_TabContainer.h"
#include "zylui/containers/UI_TabItem.h"
#include "zylui/containers/UI_TabWell.h"
#include "zylui/controls/BasicMenuItem.h"
#include "zylui/controls/UI_StaticText.h"
#include "zylui/controls/UI_TextButton.h"
#include "zylui/dialogs/OS_FileOpenDialog.h"
#include "zylui/dialogs/UI_DocumentChooserDialog.h"
#include "zylui/dialogs/UI_MessageBox.h"
#include "zylui/dialogs/UI_PagedDialog.h"
#include "zylui/dialogs/UI_ProgressDialog.h"
#include "zylui/entry/UI_SearchBox.h"
#include "zylui/layout/UI_Composite.h"
#include "zylui/lists/UI_MultiColumnTree.h"
#include "zylui/lists/UI_MultiColumnTreeHeaderRow.h"
#include "zylui/meters/UI_LevelMeterView.h"
#include "zylui/numbers/UI_ComboSliderT.h"
#include "zylui/numbers/UI_Knob.h"
#include "zylui/numbers/UI_SliderHotTextNumber.h"
#include "zylui/panels/ColorPickerDialog.h"
#include "zylui/panels/ConsoleView.h"
#include "zylui/panels/ZYLWelcomeDlog.h"
#include "zylui/popups/TextFlyoutMenuItem.h"
#include "zylui/popups/UI_IconFlyoutMenu.h"
#include "zylui/popups/UI_PopupSlider.h"
#include "zylui/progress/ProgressCategory.h"
#include "zylui/progress/ProgressCategoryContainer.h"
#include "zylui/progress/ProgressCategoryContainerViewController.h"
#include "zylui/resources/OS_ResourceManager.h"
#include "zylui/sliders/UI_Slider.h"
#include "zylui/specials/UI_PathBar.h"
#include "zylui/themes/KeyframeThemeEditor.h"
#include "zylui/themes/KeyframeThemeParser.h"
#include "zylui/toolbars/UI_ButtonBar.h"
#include "zylui/toolbars/UI_CustomControlWrapper.h"
#include "zylui/toolbars/UI_ToolBar.h"
#include "zylui/toolbars/UI_ToolBoxT.h"
#include "zylui/ui/KeyboardEvent.h"
#include "zylui/ui/OS_MonitorInfo.h"
#include "zylui/ui/OS_ScaledView.h"

namespace zylui::examples {

using namespace automateui;
using namespace controls;
using namespace sharedui;
using namespace ui;
using namespace utility;
using zylcore::utility::CheckedDynamicCast;
using zylcore::utility::ScAtEnd;

namespace {

// An archive of one node: the root's adapter makes a UI_TextButton, and its single section sets
// id, visibility and size. "count" says how many "section-N" entries there are, numbered from 0.
// HostResources hands it out as "AboutControls" and the Archives test builds it directly. That
// test looks the button up as "ApplyButton", so the id has to change in both places.
constexpr char kApplyButton[] =
    "<prop.map version='4'><prop.list><prop.pair><key>root</key><prop.list>"
    "<prop.pair><key>adapter</key><ustring>zylui::controls::UI_TextButton</ustring></prop.pair>"
    "<prop.pair><key>sections</key><prop.list>"
    "<prop.pair><key>count</key><int type='unsigned' size='32'>1</int></prop.pair>"
    "<prop.pair><key>section-0</key><prop.list>"
    "<prop.pair><key>sectionName</key><ustring>zylui::ui::UI_Node</ustring></prop.pair>"
    "<prop.pair><key>id</key><string>ApplyButton</string></prop.pair>"
    "<prop.pair><key>visible</key><true/></prop.pair>"
    "<prop.pair><key>width</key><float>80</float></prop.pair>"
    "<prop.pair><key>height</key><float>20</float></prop.pair>"
    "</prop.list></prop.pair></prop.list></prop.pair></prop.list></prop.pair>"
    "</prop.list></prop.map>";

// Has each picture of the host, and one archive.
class HostResources : public OS_ResourceManager {
public:
    // A const member without an initializer, as hostResources is in the fixture, needs a class
    // with a default constructor of its own.
    HostResources()
        : OS_ResourceManager(nullptr)
    {
    }
    // The name picks between two sources: "AboutControls" gives the archive above, and any other
    // name gives the bytes of one picture from the node manager's resources. So a test may ask for
    // "Splash" or any other picture name without having such a resource.
    void GetBinary(
        UTF16String const& name, UTF16String const& type, std::vector<char>* bytes) const override
    {
        // The end is moved back by one to leave out the null that closes the literal, so the bytes
        // hold just the XML text.
        if (name == L"AboutControls")
            bytes->assign(std::begin(kApplyButton), std::end(kApplyButton) - 1);
        else
            UI_NodeManager::GetConst()->GetResourceManager()->GetBinary(
                L"SP_Info_Xl_N", type, bytes);
    }
    // Agrees with GetBinary, which has an answer for every name.
    bool HasBinary(UTF16String const&, UTF16String const&) const override { return true; }
};

// The fixture gives the tests the names that the examples use for things of the host, such as
// view, parent and resources. Members are initialized in the order they are declared, so view has
// to come before parent, and hostResources before resources.
class HeaderExamples : public OpenDialogTest {
protected:
    // Puts a control that a test has made itself into view, with its frame set and already shown.
    // Frames are left, top, width and height: {100, 0, 20, 20} begins at 100 and is 20 wide.
    template <class Control> void Put(Control const& control, RectT<float> const& frame)
    {
        control->UI_SetLocalRectF(frame);
        control->UI_Show(true);
        view->ChildPushBack(control);
    }

    // A plain pointer that keeps nothing alive: it counts on the view staying in content for the
    // whole test.
    UI_SubView* view = Add(*content, {0, 0, 400, 300}).get();
    UI_SubView* parent = view;
    HostResources const hostResources;
    ResourceManager const* resources = &hostResources;
};

struct Bar { };
struct Foo {
    Bar const* GetBar() const { return &bar; }
    // as_const picks the const overload, which has the real lookup, and Mutable takes the const
    // off its result. Without as_const this overload would call itself without end. Dropping const
    // is allowed here because the Foo it is called on isn't const.
    Bar* GetBar() { return Mutable(std::as_const(*this).GetBar()); }
    Bar bar;
};

// Counts the changes of a slider for as long as it lives. The callback keeps the address of this
// object, so a Follower must not be copied or moved while it listens. mHeard is declared last and
// so destroyed first, while mSlider still holds the slider.
struct Follower {
    explicit Follower(boost::intrusive_ptr<UI_Slider> slider)
        : mSlider(std::move(slider))
    {
        // Has to go through mSlider: the parameter was moved from and is null by now.
        mSlider->NotifyWhenChanged(mHeard.Add([this] { Follow(); }));
    }
    void Follow() { ++changes; }
    int changes = 0;
    boost::intrusive_ptr<UI_Slider> mSlider;
    Connections mHeard;
};

// A control of the host's own with one property. The adapter below reaches it only through
// GetSteps and SetSteps, so a check or a redraw added to the setter would also apply to values
// that come in that way.
class Dial : public UI_ControlView {
public:
    int GetSteps() const { return mSteps; }
    void SetSteps(int steps) { mSteps = steps; }
    int mSteps = 0;
};
// Built during static initialization, before any test runs. It goes on from the adapter of the
// base class and adds "steps" to it. The 12 belongs to the table alone: a Dial made with new
// starts with mSteps at 0.
static NodeAdapterT<Dial> const gDialAdapter(L"studio::Dial", GetUI_ControlViewAdapter(),
    /*canCreate=*/true, /*canHaveChildren=*/false, {40, 40},
    PropertyTable<Dial>().Value("steps", &Dial::GetSteps, &Dial::SetSteps, 12));

// A tool for a bar that wraps a single search box. The constructor makes the box its child, and
// PlaceControls later gives it the whole area of the wrapper, so the box needs no frame of its own
// before.
class SearchTool : public UI_CustomControlWrapper {
public:
    SearchTool()
    {
        // Showing the wrapper isn't enough, the field has to be visible too. ToolsAndMenus checks
        // this for child 0, which is this field.
        mField->UI_Show(true);
        ChildPushBack(mField);
    }

protected:
    void PlaceControls() override { mField->UI_SetLocalRectF(UI_GetLocalRectF(false)); }

private:
    // Made by its initializer, so it is there before the constructor's body uses it. The pointer
    // is const: the wrapper keeps the same box for life.
    boost::intrusive_ptr<UI_SearchBox> const mField{new UI_SearchBox(true, true)};
};

// Adds a meter with two channels to the panel and sets it once. The local pointer ends with the
// function, so from then on the panel has to hold the view. A host that sets levels again and
// again would keep a pointer to it.
void AddMeters(UI_Container& panel, float left, float right)
{
    boost::intrusive_ptr<UI_LevelMeterView> const view(
        new UI_LevelMeterView(2, UI_LevelMeterView::kAutomatic, {}, L"Master"));
    view->UI_SetLocalRectF({10, 10, 60, 200});
    view->UI_Show(true);
    panel.ChildPushBack(view);
    // One amplitude for each channel, so the length of this list goes with the 2 given to the
    // constructor.
    view->SetLevel({left, right}, /*invalidate=*/true); // amplitudes, many times a second
}

// Opens a menu below a button. DoFlyout returns before anything is chosen, so the menu is held in
// mMenu and not in a local; the object has to live until the choice has been made, as it does in
// ToolsAndMenus.
struct Editing {
    void OpenMenu(boost::intrusive_ptr<UI_Button> const& button, MessageCallback const& callback,
        drawbot::SupplierInterface const* supplier)
    {
        enum { kCut = 1 };

        auto const& manager = *ui::UI_NodeManager::GetConst();
        UI_IconFlyoutMenu::Rows rows{new TextFlyoutMenuItem(new BasicMenuItem(kCut, L"Cut", L""),
            /*selected=*/false, *manager.GetResourceManager(),
            *manager.GetDrawbotImageResourceCache())};
        mMenu = new UI_IconFlyoutMenu(callback, supplier, button, /*useScrollBars=*/false);
        mMenu->AddButtons(rows);
        // The flyout takes its place in global coordinates, whereas the button knows its own
        // rectangle in local ones, so it is converted first.
        mMenu->DoFlyout(button->UI_LocalToGlobalF(button->UI_GetLocalRectF(false)));
    }
    boost::intrusive_ptr<UI_IconFlyoutMenu> mMenu;
};

// Shows the welcome dialog, waits for the answer and hands it to Begin as a number. The ids below
// tell the answers apart: 1 for the button, 2 for the recent projects, 3 for leaving. Begin must
// also cope with other numbers: Questions presses Return and expects 0.
void Welcome(ResourceManager const* resources, OS_Window* window, std::function<void(long)> Begin)
{
    enum { kNewProject = 1, kOpenRecent, kExit };
    ZYLWelcomeDlog::MRUList const recent{{L"/films/holiday", L"Holiday"}};

    sharedui::ZYLWelcomeDlog welcome(resources, window, L"Welcome", L"Header", L"Footer", L"Exit",
        L"Recent projects", sharedui::kWelcomeTiles);
    welcome.AddActionBtn(L"New project", L"New", kNewProject, L"", sharedui::kWelcomeLeft);
    // The whole list shares one id, so the number alone doesn't say which of the recent projects
    // was chosen.
    welcome.SetMRUList(recent, kOpenRecent, drawbot::kTruncatePathEllipsis);
    welcome.SetExitActionId(kExit);
    Begin(welcome.ExecDlog()); // with what people have chosen
}

// Makes a window cover its monitor and puts it back. Begin and End go in pairs on the same window,
// and End relies on what Begin has stored. It suits windows that have the whole of
// WS_OVERLAPPEDWINDOW, since End sets each of those style bits again.
struct FullScreen {
    void Begin(boost::intrusive_ptr<OS_Window> const& window, HWND native)
    {
        // Windows wants the length filled in before the call and fails without it. The placement
        // has to be read before the style and the size change, or End would bring back the full
        // screen state.
        mBefore.length = sizeof mBefore; // a WINDOWPLACEMENT
        GetWindowPlacement(native, &mBefore);
        // Takes away just the caption, the border and the boxes; the other style bits stay as they
        // were.
        SetWindowLongPtrW(
            native, GWL_STYLE, GetWindowLongPtrW(native, GWL_STYLE) & ~WS_OVERLAPPEDWINDOW);
        // The full area includes the part under the taskbar; the work area would leave that
        // uncovered.
        utility::OS_MonitorInfo const monitors(/*useFullMonitorArea=*/true);
        // The window's present rectangle picks the monitor, so a window on a second screen fills
        // that one.
        window->UI_SetGlobalStructureRect(
            monitors.GetMonitorRectFromRect(window->UI_GetGlobalStructureRect()));
    }
    // The style comes back first, so that the old placement is applied to a window that has its
    // frame again. The placement carries the show state as well, which is how a maximized window
    // returns to being maximized.
    void End(HWND native)
    {
        SetWindowLongPtrW(
            native, GWL_STYLE, GetWindowLongPtrW(native, GWL_STYLE) | WS_OVERLAPPEDWINDOW);
        SetWindowPlacement(native, &mBefore);
    }
    // Has no value until Begin fills it, so End must not be called before.
    WINDOWPLACEMENT mBefore;
};

// Reads colours into a new theme, makes it the current one and tells the program. The parser
// writes into dark by reference, and parsing ends before Initialize, so the theme is complete when
// it takes over.
void ShowDark(std::string const& colors, OS_Window* window)
{
    boost::intrusive_ptr<KeyframeThemeEditor> const dark(new KeyframeThemeEditor);
    zylcore::xml::GetParser(boost::make_shared<KeyframeThemeParser>(*dark))->Parse(colors);
    Theme::Initialize(dark);
    dark->NotifyThemeChanged();
    // Tells this window and, by the second flag, its children. A host with several windows has to
    // do this for each of them.
    window->UI_ThemeUpdated(Flags<ULong32>(kThemeLookChanged | kThemeUpdateChildren));
}

} // namespace

TEST_F(HeaderExamples, Words)
{
    Foo foo;
    EXPECT_EQ(foo.GetBar(), &foo.bar);

    int mSelected = 1;
    {
        int const before = mSelected;
        // It needs a name: an unnamed object would end with its own line and put the value back
        // before the change below. Here it runs at the closing brace, so mSelected goes from 1 to
        // 2 and back to 1.
        ScAtEnd const putBack([&] { mSelected = before; });
        mSelected = 2;
    }
    EXPECT_EQ(mSelected, 1);

    // Static, as is Save, so that the callbacks below can use them without a capture.
    static int saved = 0;
    struct {
        // The default argument lets one Save serve both callbacks: the first calls it with
        // nothing, the second with the modifier keys of the message.
        void operator()(Flags<unsigned char> = {}) const { ++saved; }
    } static const Save;
    auto const button = Add<UI_TextButton>(*view, {0, 0, 80, 20});
    button->NotifyWhenChanged(Callback([] { Save(); }));
    button->NotifyWhenChanged(
        Callback([](UI_ButtonChangedMessage* message) { Save(message->GetModKeys()); }));
    Click(*button);
    // One click reaches both callbacks, since the second registration doesn't replace the first.
    EXPECT_EQ(saved, 2);

    auto const slider = Add<UI_Slider>(*view, {0, 40, 200, 16}, kSliderPointsUp);
    slider->SetExtent({0, 100});
    // Begins to listen after the extent is set, so that only the click can be counted.
    Follower const follower(slider);
    Click(*slider, {100, 5});
    EXPECT_EQ(follower.changes, 1);
}

TEST_F(HeaderExamples, Controls)
{
    // Stands for a host's class that owns its controls. Each Make method builds a control and ties
    // it to a handler, and each handler ends in Hear, so heard shows the values in the order in
    // which they came. The callbacks capture this, so the controls must not report after the owner
    // is gone.
    struct Owner {
        std::vector<double> heard;
        void Hear(double value) { heard.push_back(value); }

        void MakeSize()
        {
            mSize = new UI_Popup;
            mSize->SetItems({L"Small", L"Large"});
            // The first choice is made before anyone listens, so it isn't reported as a change.
            mSize->SetValue(0);
            mSize->NotifyWhenChanged(Callback([this] { SetSize(mSize->GetValue()); })); // the index
        }
        void SetSize(long long index) { Hear(double(index)); }
        boost::intrusive_ptr<UI_Popup> mSize;

        void MakeOpacity()
        {
            mOpacity = new UI_PopupSlider(150, 16);
            // It is the slider inside that reports, while the value is read from the control
            // around it.
            mOpacity->GetSlider()->NotifyWhenChangedInteractively(
                Callback([this] { SetOpacity(mOpacity->GetValue()); })); // from 0 to 100 at first
        }
        void SetOpacity(double opacity) { Hear(opacity); }
        boost::intrusive_ptr<UI_PopupSlider> mOpacity;

        void MakeBlur()
        {
            mBlur = new UI_SliderHotTextNumber;
            mBlur->Init(); // makes the parts; nothing works before
            mBlur->SetDecimalPlaces(1);
            mBlur->SetExtent({0, 50});
            mBlur->NotifyWhenChangedInteractively(Callback([this] { Blur(mBlur->GetValue()); }));
        }
        void Blur(double radius) { Hear(radius); }
        boost::intrusive_ptr<UI_SliderHotTextNumber> mBlur;

        void MakeSide()
        {
            mSide = new UI_ButtonBar;
            mSide->AddTextButton(L"Left", 0);
            mSide->AddTextButton(L"Right", 1);
            // The bar works out its size from its buttons, so they have to be added before it is
            // asked.
            mSide->UI_SetLocalRectF(
                {10, 10, mSide->GetButtonbarWidth(), mSide->GetButtonbarHeight()});
            mSide->NotifyWhenChanged(Callback([this] { Align(mSide->GetValue()); }));
        }
        void Align(double side) { Hear(side); }
        boost::intrusive_ptr<UI_ButtonBar> mSide;

        void MakeTools()
        {
            // Only four of the tools get a number; selection keeps the id its type gives it. The
            // groups below are selection alone, then pen, brush and eraser together, then text
            // alone.
            ToolBoxItemInfoT<short> selection, pen, brush, eraser, text;
            pen.mToolID = 1;
            brush.mToolID = 2;
            eraser.mToolID = 3;
            text.mToolID = 4;
            mTools = new UI_ToolBoxT<short>;
            mTools->SetColumns(2);
            mTools->AddToolGroup({{selection}, {pen, brush, eraser}, {text}});
            mTools->NotifyWhenChanged(Callback([this] { Use(mTools->GetSelectedTool()); }));
        }
        void Use(short tool) { Hear(tool); }
        boost::intrusive_ptr<UI_ToolBoxT<short>> mTools;
    } owner;
    owner.MakeSize();
    Put(owner.mSize, {0, 0, 80, 20});
    // The wheel is sent to the desk and not to a control, so the pointer has to be over the popup
    // first. One notch down goes from "Small" at 0 to "Large" at 1, the first value in the list at
    // the end.
    MoveTo(*owner.mSize, {5, 5});
    desk.Wheel(-1);
    owner.MakeOpacity();
    Put(owner.mOpacity, {100, 0, 20, 20});
    owner.mOpacity->GetSlider()->DoScroll(/*backward=*/false, /*page=*/true, 1);
    owner.MakeBlur();
    Put(owner.mBlur, {0, 40, 300, 20});
    owner.mBlur->GetSlider()->DoScroll(/*backward=*/false, /*page=*/true, 1);
    owner.MakeSide();
    Put(owner.mSide, owner.mSide->UI_GetLocalRectF(true).Offset(0, 70));
    // Five from the right end of the bar, which is inside "Right", the button added last.
    Click(*owner.mSide, {owner.mSide->GetButtonbarWidth() - 5, 5});
    owner.MakeTools();
    Put(owner.mTools, {0, 120, 100, 100});
    Click(*owner.mTools, {40, 10});
    // Nine values from five inputs: a control may report more than once for one action, so a
    // handler must bear being called again with the same value.
    EXPECT_EQ(owner.heard, (std::vector<double>{1, 50, 70, 70, 0, 3, 3, 1, 1}));
}

TEST_F(HeaderExamples, Fader)
{
    // An upright fader whose top is the loudest. The two segments tie the place to the value: 0,
    // the top, is 12 and 1, the bottom, is -60. With the two swapped, a rising value would move
    // the thumb down and the second check below would fail.
    boost::intrusive_ptr<UI_Slider> const fader(new UI_Slider(kSliderPointsLeft));
    fader->SetExtent({-60, 12});
    fader->AddSliderSegment({0, 12}); // the part of the track, from the top, and the value there
    fader->AddSliderSegment({1, -60});
    fader->SetKeyboardAlternateIncrement(true);
    // Leaves 12 above it, so that both the key and the wheel have room to raise the value.
    fader->SetValue(0);

    Put(fader, {0, 0, 20, 200});
    // The key needs the focus and the wheel needs the pointer over the fader, so both are set up
    // before the loop.
    fader->SetWantsKeyboardFocus(true);
    fader->UI_GainKeyboardFocus(kFocusRestored);
    MoveTo(*fader, {5, 5});
    for (bool const byKey : {true, false}) {
        // Read again in each round, since the second step starts from where the first has ended.
        double const value = fader->GetValue();
        float const place = fader->GetThumbRect().Top();
        byKey ? desk.Press(VK_UP) : desk.Wheel(1);
        EXPECT_GT(fader->GetValue(), value) << byKey;
        EXPECT_LT(fader->GetThumbRect().Top(), place) << byKey;
    }
}

TEST_F(HeaderExamples, Views)
{
    auto const tabs = Add<UI_TabContainer>(*view, {0, 0, 300, 100});
    {
        boost::intrusive_ptr<UI_TabView> const page(new UI_TabView);
        page->SetName(L"Effects");
        tabs->AddTab(page);
        tabs->GetTabWell()->GetTabItem(0)->SetWantsKeyboardFocus(true); // so that Tab reaches it
    }
    auto const well = tabs->GetTabWell();
    // The new tab goes in at index 0, in front of the page that was there. That page stays the
    // frontmost one and moves from 0 to 1.
    well->AddTab(0, L"Effects", /*canClose=*/true, /*showGripper=*/false, /*tabless=*/false);
    EXPECT_EQ(well->GetFrontmost(), 1);

    struct Frame : OS_ScaledView {
        Frame() { UI_CreateWindow(L"", nullptr, {100, 100, 300, 200}, WS_POPUP, 0); }
    };
    boost::intrusive_ptr<Frame> const container(new Frame);
    RectT<float> bounds = container->UI_GetLocalRectF(false);
    // Transform changes bounds itself; after it the width has to be the 300 that the window was
    // made with.
    container->UI_GetInverseScaleMatrix().Transform(bounds);
    EXPECT_EQ(bounds.Width(), 300);

    manager.EnableMnemonics();
    auto const field = Add<UI_TextEdit>(*view, {60, 120, 100, 20});
    auto const label = Add<UI_StaticText>(*view, {0, 120, 50, 20});
    {
        UTF16String text;
        // Takes the mark out of the string and keeps the key in the field: "&Name:" comes back as
        // "Name:". The label shows the letter but the field answers to it, so the location is
        // passed from one to the other. It can be asked for only after this call.
        field->UI_ProcessStringAndSetMnemonic(L"&Name:", text);
        label->SetValue(text);
        label->RegisterMnemonicForDisplay(field->GetMnemonicLocation());
        EXPECT_EQ(text, L"Name:");
    }
    {
        boost::intrusive_ptr<UI_Composite> const form(
            new UI_Composite(orrivan::placeable_attributes_t::placement_column));
        auto const row = form->AddRow();
        form->AddToRow(row, label);
        // Narrower than the 100 it was made with, so the check at the end can pass only if the
        // layout has stretched it.
        field->UI_SetLocalRectF({0, 0, 60, 20});
        form->AddToRow(row, field, orrivan::align_lead_fill);
        orrivan::extents_t extents;
        // Measuring comes first because its height goes into the place data; the width is the
        // host's own choice, here 300.
        form->measure(extents);
        orrivan::place_data_t data; // begins at the upper left corner of the parent
        data.horizontal_slice().length = 300;
        data.vertical_slice().length = extents.height();
        // Sets the frames of the children. The label keeps to its part of the 300 and
        // align_lead_fill gives the field the rest, well over 100.
        form->place(data);
        EXPECT_GT(field->UI_GetLocalRectF(false).Width(), 100);
    }
    {
        auto const width = new UI_ComboSliderT<0>(kSliderPointsUp); // for its parent to hold
        width->UI_SetLocalRectF({10, 10, 300, 34});
        width->ShowEditBox();
        width->SetUnits(NumberEditUnit_MM);
        width->SetExtent({0, 500}); // in points, as all values
        width->SetLeftMiniLabelText(L"Width");
        view->ChildPushBack(width);
    }
    {
        auto const recent = boost::make_shared<std::list<UTF16String>>();
        boost::intrusive_ptr<UI_SearchBox> const box(
            new UI_SearchBox(/*isDropDown=*/true, /*hasHistory=*/true));
        box->SetSearchHistory(recent);
        Put(box, {0, 150, 150, 20});
    }
    AddMeters(*view, 0.5f, 0.25f);

    drawbot::ColorRGBA const color(1, 0);
    auto const changed = Callback([] {});
    boost::intrusive_ptr<UI_ColorPickerControlsContainer> const picker(
        new UI_ColorPickerControlsContainer(color, kColorPickerHue, /*pixelScale=*/255,
            /*hdrSupported=*/false,
            /*customControl=*/false));
    picker->InstallColorChangedFunction(changed); // ... picker->GetConstModel().GetColorRGB()
    Put(picker, {0, 0, 388, 272});
    desk.Run();
}

TEST_F(HeaderExamples, ListsAndBars)
{
    // Takes any arguments, so it fits whatever signature the tree calls it with. getText names its
    // return type, as a bare literal would come back as a pointer.
    auto const drawCell = Callback([](auto&&...) {});
    auto const getText = Callback([](auto&&...) { return UTF16String(L"Shot"); });
    {
        boost::intrusive_ptr<UI_MultiColumnTree> const tree(new UI_MultiColumnTree(2));
        tree->Init({}); // makes the parts; nothing shows before
        // Making the header with the tree is enough to tie the two together: the tree is never
        // told of it here, and yet GetHeaderRow finds it.
        boost::intrusive_ptr<UI_MultiColumnTreeHeaderRow> const header(
            new UI_MultiColumnTreeHeaderRow(tree.get())); // if it is to have one
        tree->SetDrawCellOfRowCallback(drawCell); // such as by DrawCellString()
        tree->SetCellSortDataFunction(getText);
        TreeRowP const row = tree->CreateAndAppendRow(nullptr, /*noLayout=*/false, /*isOpen=*/true);
        Put(tree, {0, 0, 200, 100});
        EXPECT_EQ(tree->GetHeaderRow(), header);
    }

    struct Folder {
        UTF16String name;
    };
    // The atoms carry the addresses of these elements, so the vector must not grow, shrink or end
    // while the bar can still report a click.
    std::vector<Folder> path{{L"Disk"}, {L"Films"}, {L"Holidays"}};
    UI_PathBar* const bar = Add<UI_PathBar>(*view, {0, 110, 300, 24}).get();
    auto const function = Callback([this](UI_PathBarAction const& action) {
        // The data comes back without its type. The cast is right because each atom below is given
        // a Folder.
        heard.push_back(zylcore::utility::UTF16to8(static_cast<Folder*>(action.GetData())->name));
        return true;
    });
    {
        bar->SetActionFunc(function); // each atom takes it along
        bar->SetDownstreamOnLeft(false); // the way into a folder leads to the right
        // Holds for this block, so the update is finished before the click further down.
        UI_ScUpdatePathBar const update(bar);
        // By reference, since the address of the element itself is stored; a copy would be gone
        // after its round. The comparison of addresses marks the last atom, "Holidays", as the one
        // people are in.
        for (Folder& folder : path)
            bar->AddPathAtom(supplier, folder.name, &folder, nullptr, /*hasArrow=*/false,
                /*depressed=*/&folder == &path.back());
    }
    // With the path leading to the right, the first atom lies at the left end, so 25 falls on
    // "Disk".
    Click(*bar, {25, 8});
    EXPECT_EQ(PopHeard(), std::vector<std::string>{"Disk"});
}

TEST_F(HeaderExamples, ToolsAndMenus)
{
    // The 7 is the tool's id, which comes back through useTool as "7".
    ToolBarItemsInfo const tools{ToolBarItemInfo::CreatePictureButton(
        7, 0, 0, 0, 0, /*activeControl=*/true, L"", L"", L"Cut", true, true, {0, 0, 44, 25})};
    auto const getPicture = Callback([](UI_PictureSupplyMessage*, UTF16String const&) {});
    auto const useTool = Callback([this](ULong32 id) { heard.push_back(std::to_string(id)); });
    auto const save = Callback([] {});
    UTF8String const saved;
    {
        boost::intrusive_ptr<UI_ToolBar> const bar(new UI_ToolBar(L"Main"));
        bar->SetGetImageFunction(getPicture); // or SetResourceManagerImageCache()
        bar->SetButtonClickNotifier(useTool); // hears of each tool that is used
        bar->SetMaxRows(2);
        bar->AddDefaultToolBarItems(tools); // for "Reset Layout"
        bar->AddToolBarItems(tools, /*replace=*/true);
        if (!saved.empty())
            bar->SerializeInFromString(saved, /*replace=*/true);
        bar->SetButtonEditorClosedNotifier(save); // time to SerializeOutToString()
        Put(bar, {0, 150, 400, 40});
        // 200 is the middle of the bar, which is 400 wide, and the only tool is expected there.
        Click(*bar, {200, 12});
        EXPECT_EQ(PopHeard(), std::vector<std::string>{"7"});
    }
    boost::intrusive_ptr<SearchTool> const search(new SearchTool);
    Put(search, {0, 200, 100, 25});
    EXPECT_TRUE(search->ChildGet(0)->UI_AreAllParentsVisible());

    auto const button = Add<UI_TextButton>(*view, {0, 240, 80, 20});
    // Has to outlive the two key presses, as it is what holds the open menu.
    Editing editing;
    editing.OpenMenu(button, OnMessage("chosen"), supplier);
    desk.Press(VK_DOWN);
    desk.Press(VK_RETURN);
    EXPECT_EQ(PopHeard(), std::vector<std::string>{"chosen"});
}

TEST_F(HeaderExamples, Archives)
{
    // The two kinds of entry: Value takes a fourth argument, the 0.0, and Optional does without
    // one.
    static auto const table =
        PropertyTable<UI_Knob>()
            .Value("minValue", &UI_Knob::GetMinValue, &UI_Knob::SetMinValue, 0.0)
            .Optional("increment", &UI_Knob::GetIncrement, &UI_Knob::SetIncrement);

    UTF8String const xml = kApplyButton;
    auto const apply = OnMessage("applied");
    NamedNodeMap names;
    // Build also fills names, by the ids in the archive. Here the root is the button itself, so
    // panel and names["ApplyButton"] are one node, and the click on panel reaches the callback set
    // on the other.
    boost::intrusive_ptr<UI_Node> const panel =
        UI_NodeBuilder(xml).Build(content->UI_GetDrawSupplier(), names, NodeClassFactory());
    content->ChildPushBack(panel);
    CheckedDynamicCast<UI_TextButton>(names["ApplyButton"])->NotifyWhenChanged(apply);
    Click(*panel);
    EXPECT_EQ(PopHeard(), std::vector<std::string>{"applied"});

    auto const button = Add<UI_TextButton>(*content, {30, 0, 80, 20});
    float left = 0;
    // The "/" given to the manager is what separates the parts of the path. The answer is the left
    // edge within the parent: 30 from the frame above.
    FuzzyPropertyManager("/").GetFuzzyPropertyForNode(button, "bounds/left", left);
    EXPECT_EQ(left, 30);
}

TEST_F(HeaderExamples, Automation)
{
    TemporaryFolder const folder;
    UTF16String const path = folder / L"script.xml";
    auto const button = Add<UI_TextButton>(*view, {0, 0, 80, 20});
    window.UI_SetNodeID("Main");
    button->UI_SetNodeID("Greet");
    button->NotifyWhenChanged(OnMessage("pressed"));

    ActionRecorder::GetInstance().StartRecording(path);
    Click(*button);
    ActionRecorder::GetInstance().EndRecording(/*discard=*/false); // when they have done it
    // Throws away the "pressed" of the real click, so that the one checked at the end can come
    // only from the playback.
    PopHeard();

    ActionPlayer::GetInstance().LoadActionsFromFile(path);
    ActionPlayer::GetInstance().StartPlaying();
    // StartPlaying doesn't wait for the script, so the desk's time has to move on before the
    // result is read.
    desk.Advance(5000);
    EXPECT_EQ(PopHeard(), std::vector<std::string>{"pressed"});
}

TEST_F(HeaderExamples, Jobs)
{
    auto const StopRendering = [] { return true; };
    float const frame = 1, frameCount = 10;
    {
        // The category is found by its name or made if there is none. The name is used again
        // further down to get the same one, so both have to be spelled alike.
        auto const item = ProgressCategoryContainer::GetInstance()
                              .GetOrCreateProgressCategory(L"Rendering")
                              ->CreateProgressItem(L"Scene 1");
        // Captures by reference, so StopRendering has to live as long as the item may call it; it
        // is declared outside this block for that.
        item->SetProgressItemCancelationNotificationFxn([&](auto) { return StopRendering(); });
        item->SetProgress(frame, frameCount, L"Frame " + std::to_wstring(frame));
    }
    struct Panel : UI_SubView {
        void Show()
        {
            auto const panel = boost::make_shared<ProgressCategoryContainerViewController>(
                UI_GetDrawSupplier(), L"");
            // The views go into this panel, and the panel keeps the controller in mPanel, since
            // the local pointer ends with Show.
            panel->AttachProgressCategoryContainerTree(this);
            mPanel = panel;
        }
        boost::shared_ptr<ProgressCategoryContainerViewController> mPanel;
    };
    Add<Panel>(*view, {0, 0, 300, 200})->Show();
    desk.Run();
    auto& container = ProgressCategoryContainer::GetInstance();
    // The container is shared by the whole program, so a category left in it would still be there
    // for the tests that follow. The panel is still attached and sees it go.
    container.RemoveProgressCategory(container.GetOrCreateProgressCategory(L"Rendering"));
    desk.Run();

    boost::intrusive_ptr<ConsoleView> const console(new ConsoleView(supplier));
    console->ShowView(ConsoleView::kViewStateConsole);
}

TEST_F(HeaderExamples, Questions)
{
    // A modal dialog doesn't return until it is answered, so the key has to be arranged before the
    // dialog opens. It is pressed later, when this function has long returned, hence the copy of
    // key.
    auto const press = [&](int key) { InDialog([this, key] { desk.Press(key); }); };
    // Makes a function that notes a word and takes any arguments, so it can stand for Rename() as
    // well as for Open(file). The word is copied because the reference may be gone by the time it
    // is called.
    auto const write = [&](std::string const& what) {
        return [this, what](auto&&...) { heard.push_back(what); };
    };
    {
        auto const Rename = write("renamed");
        auto const field = Add<UI_TextEdit>(*view, {10, 10, 100, 20});
        auto const ok = Add<UI_TextButton>(*view, {10, 40, 80, 20});
        auto const cancel = Add<UI_TextButton>(*view, {100, 40, 80, 20});
        press(VK_RETURN);
        CloseInTheEnd();

        boost::intrusive_ptr<UI_Dialog> const dialog(new UI_Dialog(
            supplier, L"Scene", {0, 0}, {300, 120}, /*resizable=*/false, parent, /*center=*/true));
        dialog->GetViewContainer()->ChildPushBack(field); // all with a frame, and shown
        dialog->GetViewContainer()->ChildPushBack(ok);
        dialog->GetViewContainer()->ChildPushBack(cancel);
        ok->SetWantsKeyboardFocus(true); // so that Tab reaches it
        // Tells the dialog which button stands for which answer. Return then gives kResponseOK,
        // and "renamed" is noted.
        dialog->SetButtons(ok, cancel);
        dialog->RunModal();
        if (dialog->GetResponse() == UI_DialogViewContainer::kResponseOK)
            Rename();
    }
    {
        auto const Save = write("saved");
        press('S');
        CloseInTheEnd();

        using Box = dialogs::UI_MessageBox;
        // The buttons on offer are joined with |, and the answer is exactly one of them, so it is
        // compared with ==.
        if (dialogs::messagebox::Messagebox(supplier, L"Shots", L"Save the changes first?",
                Box::kSave | Box::kDontSave | Box::kCancel, Box::kSave, Box::kCautionIcon, view)
            == Box::kSave)
            Save();
    }
    {
        drawbot::ColorRGBA color(1, 0);
        press(VK_RETURN);
        CloseInTheEnd();

        boost::intrusive_ptr<ColorPickerDialog> const dialog(
            new ColorPickerDialog(supplier, parent, /*hdrSupported=*/false));
        dialog->SetColor(color);
        dialog->RunModal();
        // The host's colour changes only on OK; after Cancel it keeps the old one.
        if (dialog->GetResponse() == ui::UI_DialogViewContainer::kResponseOK)
            color = dialog->GetColorRGB();
        // Noted for either answer, so it tells that the dialog came back and not what was chosen.
        write("coloured")();
    }
    {
        using namespace dialogs;
        auto const Open = write("opened");
        press(VK_ESCAPE);
        CloseInTheEnd();

        OS_FileOpenDialog dialog(view, {{L"Images", L"jpg;png", L""}}, 0, Flags<ULong32>());
        dialog.RunModal();
        // Escape leads past this, so "opened" must be missing from the list at the end.
        if (dialog.GetResponse() == OS_FileDialog::kResponseOK)
            Open(dialog.GetFile());
    }
    {
        press(VK_ESCAPE);
        CloseInTheEnd();

        // Takes two names from resources: HostResources gives a picture for "Splash" and the
        // button archive for "AboutControls".
        boost::intrusive_ptr<sharedui::ZYLAboutDlog> const about(
            new sharedui::ZYLAboutDlog(resources, L"Splash", {0, 0}, L"AboutControls", supplier,
                parent, ui::NodeClassFactory(),
                /*offsetFromArchive=*/true));
        about->RunModal();
    }
    {
        press(VK_RETURN);
        CloseInTheEnd();
        Welcome(resources, &window, [&](long action) { heard.push_back(std::to_string(action)); });
    }
    // One word for each dialog that was accepted, in order. The file and About dialogs, left with
    // Escape, add nothing, and "0" is what Welcome gave for Return.
    EXPECT_EQ(PopHeard(), (std::vector<std::string>{"renamed", "saved", "coloured", "0"}));
}

// People are in "Two", and were in "One" before.
TEST_F(HeaderExamples, ControlAndTabLeadToTheDocumentFromBefore)
{
    using Item = dialogs::UI_DocumentChooserItem;
    std::vector<boost::intrusive_ptr<Item>> documents{new Item(L"One", 1, nullptr, nullptr, {0, 0}),
        new Item(L"Two", 2, nullptr, nullptr, {0, 0})};
    // Stands for the host's document window: it takes the focus and passes each key event on.
    // press must be set before the first key arrives, as calling an empty std::function throws.
    struct Editor : UI_SubView {
        bool UI_WantsKeyboardFocus() const override { return true; }
        bool UI_DoKeyboardEvent(UI_Node*, KeyboardEvent const& event) override
        {
            press(event);
            return true;
        }
        std::function<void(KeyboardEvent const&)> press;
    };
    auto const Open = [&](auto const& item) {
        heard.push_back(zylcore::utility::UTF16to8(item->GetName()));
    };
    auto const editor = Add<Editor>(*view, {0, 0, 100, 100});
    editor->press = [&](KeyboardEvent const& event) {
        // Holding Control alone also gets here and does nothing; only Tab with Control down opens
        // the chooser.
        if (event.CompareShortcut(ui::kKeyCodeTab, Flags<unsigned char>(ui::kModKeyControl))) {
            boost::intrusive_ptr<dialogs::UI_DocumentChooserDialog> const chooser(
                new dialogs::UI_DocumentChooserDialog(resources, L"Chooser", {0, 0},
                    {10, 10, 200, 100}, documents, supplier, view, ui::NodeClassFactory()));
            chooser->RunModal();
            if (chooser->GetResponse() == ui::UI_DialogViewContainer::kResponseOK)
                Open(chooser->GetSelectedItem());
        }
    };
    editor->UI_GainKeyboardFocus(kFocusRestored);
    // Arranged before any key goes down, because the chooser then runs inside the key handler. Tab
    // is let go first and Control last; with both up the chooser closes with an answer, and no
    // other key is needed.
    InDialog([&] { desk.Release(VK_TAB); });
    InDialog([&] { desk.Release(VK_CONTROL); });
    CloseInTheEnd();
    desk.Hold(VK_CONTROL);
    desk.Hold(VK_TAB);
    desk.Run();
    EXPECT_EQ(PopHeard(), std::vector<std::string>{"One"});
}

TEST_F(HeaderExamples, DialogsWithWork)
{
    enum { kGeneral = 1, kMedia };
    // A page that notes when it is told of OK. It writes to the fixture's heard through a
    // reference, and it holds its own root, so the view is there for as long as the page is.
    struct Page : dialogs::UI_PageBase {
        Page(unsigned long id, wchar_t const* name, std::vector<std::string>& told)
            : UI_PageBase(id, name)
            , mTold(told)
        {
        }
        boost::intrusive_ptr<UI_Node> GetRoot() override { return root; }
        void OnDialogOK() override { mTold.push_back("OK"); }
        void OnDialogCancel() override { }
        boost::intrusive_ptr<UI_SubView> root{new UI_SubView};
        std::vector<std::string>& mTold;
    };
    boost::intrusive_ptr<Page> const general(new Page(kGeneral, L"General", heard));
    boost::intrusive_ptr<Page> const media(new Page(kMedia, L"Media", heard));
    {
        boost::intrusive_ptr<dialogs::UI_PagedDialog> const dialog(
            new dialogs::UI_PagedDialog(supplier, L"Preferences", parent));
        InDialog([&] { desk.Press(VK_RETURN); });
        CloseInTheEnd();

        dialog->AddPage(general);
        dialog->AddPage(media);
        dialog->UpdateDialogSizes(); // once all are there
        dialog->SetActivePage(kGeneral);
        dialog->RunModalAndProcessResponse(/*focusPageList=*/true);
        // Both pages are told, not just the active one, so a page must be ready for OnDialogOK
        // even if people have never opened it.
        EXPECT_EQ(PopHeard(), (std::vector<std::string>{"OK", "OK"}));
    }
    {
        boost::intrusive_ptr<dialogs::UI_ProgressDialog> const dialog(
            new dialogs::UI_ProgressDialog(supplier, L"Copying", L"", parent, false, true));
        unsigned long done = 0, total = 5;
        // Plays a user who presses Escape during the third step.
        auto const Work = [&](unsigned long step) {
            if (step == 2)
                desk.Press(VK_ESCAPE);
        };

        dialog->BeginModal();
        // Steps 0, 1 and 2 run. Escape comes in step 2 and is dealt with in ModalDuring, then done
        // goes up to 3 and the loop sees the closed dialog. So done also counts the step in which
        // Cancel came.
        for (; done < total && !dialog->IsClosed(); ++done) { // closed by Cancel
            Work(done);
            dialog->SetProgress(done, total, UTF16String());
            // Gives the dialog its turn between two steps. Without it the key would not be handled
            // and the work would go on to the end.
            dialog->ModalDuring();
        }
        dialog->EndModal();
        EXPECT_EQ(done, 3u);
    }
}

TEST_F(HeaderExamples, FullScreen)
{
    boost::intrusive_ptr<OS_Window> const film(new OS_Window);
    film->UI_CreateWindow(L"Film", nullptr, {100, 100, 400, 300}, WS_OVERLAPPEDWINDOW, 0);
    film->UI_Show(true);
    HWND const native = film->GetPlatformWindow();
    // Run for both states, because a maximized window has to come back maximized and not just at
    // the same size.
    for (int const state : {SW_SHOWNORMAL, SW_SHOWMAXIMIZED}) {
        ShowWindow(native, state);
        auto const place = film->UI_GetGlobalStructureRect();
        FullScreen fullScreen;
        fullScreen.Begin(film, native);
        // SM_CYSCREEN is the height of the primary monitor, where the window lies at {100, 100}.
        EXPECT_EQ(film->UI_GetLocalRect(false).Height(), GetSystemMetrics(SM_CYSCREEN));
        fullScreen.End(native);
        EXPECT_EQ(film->UI_GetGlobalStructureRect(), place);
        EXPECT_EQ(bool(IsZoomed(native)), state == SW_SHOWMAXIMIZED);
    }
}

TEST_F(HeaderExamples, AnotherLook)
{
    // The theme belongs to the whole program, so a fresh one is put in at the end, however the
    // test ends, and later tests don't get the dark one.
    ScAtEnd const putBack([] { Theme::Initialize(new KeyframeThemeEditor); });
    ShowDark(
        "<ThemeColors><Theme t='0'><KeyFrame name='277' v='0.2'/></Theme></ThemeColors>", &window);
    // The v of the key frame comes back as the red part of the window colour, which shows that the
    // parsed theme is the one in use.
    EXPECT_EQ(ui::GetColor(kColorWindow).GetRed(), 0.2f);
}

} // namespace zylui::examples
