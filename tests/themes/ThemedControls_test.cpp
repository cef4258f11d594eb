/*
 * Paints controls into screenshots and compares single pixels or whole pictures, to see where
 * their colours and text smoothing come from. That is a theme read from XML, a surface that the
 * host puts around the real one, or the control itself where the host has changed the surface's
 * state. The last test ends a whole program in a child process while a window with a focused text
 * field still hangs on a global pointer.
 */
#include "support/ControlTest.h"
#include "zylui/containers/UI_SectionView.h"
#include "zylui/controls/UI_Checkbox.h"
#include "zylui/controls/UI_Divider.h"
#include "zylui/controls/UI_ImageCheckbox.h"
#include "zylui/controls/UI_RadioButton.h"
#include "zylui/drawbot/BasicSurfaceReferenceInterface.h"
#include "zylui/drawbot/BrushP.h"
#include "zylui/entry/UI_TextEdit.h"
#include "zylui/lists/UI_MultiColumnTree.h"
#include "zylui/lists/UI_MultiColumnTreeHeaderRow.h"
#include "zylui/specials/UI_TabStop.h"
#include "zylui/themes/KeyframeThemeEditor.h"
#include "zylui/themes/KeyframeThemeParser.h"

#include <cstdlib>

namespace zylui::controls {
namespace {

class ThemedControlsTest : public ControlTest {
protected:
    // The theme is shared by the whole process, so a test that installs one must not leave it to
    // the next. This runs before the destructor of the base, while the fixture's window is still
    // there.
    ~ThemedControlsTest() override { ui::Theme::Terminate(); }
};

TEST_F(ThemedControlsTest, FollowTheBrightnessOfAThemeReadFromXML)
{
    boost::intrusive_ptr<ui::KeyframeThemeEditor> const theme(new ui::KeyframeThemeEditor);
    zylcore::xml::Parser(boost::make_shared<ui::KeyframeThemeParser>(*theme))
        .Parse("<ThemeColors>"
               "<Theme t='0'><KeyFrame name='277' v='0.2'/><KeyFrame name='183' v='0.4'/></Theme>"
               "<Theme t='1'><KeyFrame name='277' v='1'/><KeyFrame name='183' v='0.6'/></Theme>"
               "</ThemeColors>");
    // The divider is shown before the theme is installed, so it has to take up colours that come
    // later.
    auto const divider = Show(new UI_Divider, {10, 10, 50, 2});
    ui::Theme::Initialize(theme);

    struct {
        float brightness;
        // A value v becomes the grey v * 255: 0.2 gives 51, which is 0x33, and 0.6 gives 153,
        // which is 0x99. So 277 colours the window and 183 the line.
        unsigned window, line;
    } const cases[] = {{0, 0xFF333333, 0xFF666666}, {1, 0xFFFFFFFF, 0xFF999999}};
    for (auto const& c : cases) {
        theme->SetBrightness(c.brightness);
        content->UI_InvalidateAll();
        auto const shot = desk.GetScreenshot(window.GetPlatformWindow());
        // The picture counts from the corner of the content, hence the subtraction. The divider is
        // 2 high, so {20, 0} hits its line and {20, 20} the window below it.
        auto const at = [&](PointT<float> const& point) {
            auto const onScreen = OnScreen(*divider, point);
            auto const inWindow = OnScreen(*content, {0, 0});
            return shot.At(onScreen.x - inWindow.x, onScreen.y - inWindow.y);
        };
        EXPECT_EQ(at({20, 0}), c.line) << c.brightness;
        EXPECT_EQ(at({20, 20}), c.window) << c.brightness;
    }
}

// Such as for a section that is shown as a proof
TEST_F(ThemedControlsTest, HaveTheColoursOfAHostsSurface)
{
    using namespace drawbot;
    // Paths that are filled, shaded or stroked come out red whatever brush or pen they were given,
    // so a red pixel shows that the control drew through this surface.
    struct RedSurface : BasicSurfaceReferenceInterface {
        using BasicSurfaceReferenceInterface::BasicSurfaceReferenceInterface;
        void FillPath(BrushInterface const&, PathInterface const& path, FillType) override
        {
            Fill(path);
        }
        void ShadePath(ShaderInterface const&, PathInterface const& path, FillType) override
        {
            Fill(path);
        }
        void StrokePath(PenInterface const&, PathInterface const& path) override { Fill(path); }
        void Fill(PathInterface const& path)
        {
            BrushP const red(GetSupplier(), {1, 0, 0, 1});
            // Called with the name of the base, as the plain virtual call would come back to the
            // override above and recurse without end.
            BasicSurfaceReferenceInterface::FillPath(red, path, kFillWinding);
        }
    };
    struct RedView : ui::UI_SubView {
        void UI_Draw(Drawbot* drawbot) const override
        {
            boost::intrusive_ptr<RedSurface> const surface(
                new RedSurface(drawbot->GetSupplier(), drawbot->GetSurface(), false, nullptr));
            Drawbot red(drawbot->GetSupplier(), surface.get());
            UI_SubView::UI_Draw(&red);
        }
    };
    auto const view = Show(new RedView, {0, 0, 100, 100});
    auto const box = Add<UI_Checkbox>(*view, {0, 0, 20, 20});
    box->SetValue(kCheckboxOn);
    auto const choice = Add<UI_RadioButton>(*view, {0, 20, 20, 20});
    auto const shot = desk.GetScreenshot(window.GetPlatformWindow());
    for (auto const* const control : std::initializer_list<ui::UI_Node const*>{&*box, &*choice}) {
        auto const middle = OnScreen(*control, {7, 10});
        EXPECT_EQ(shot.At(middle.x, middle.y), 0xFFFF0000) << control->UI_GetNodeID();
    }
}

// A host that paints the ground of his window himself leaves the surface as it comes.
TEST_F(ThemedControlsTest, HaveSmoothTextsOnAGroundOfTheHosts)
{
    struct Ground : ui::UI_SubView {
        void UI_Draw(drawbot::Drawbot* drawbot) const override
        {
            // Puts the policy back when the method returns, so that the change reaches no further
            // than this ground and its children.
            drawbot::ScSaveSurfaceState const saved(drawbot->GetSurface());
            if (isOwn)
                drawbot->GetSurface()->SetAntiAliasPolicy(drawbot::kAntiAliasNone);
            UI_SubView::UI_Draw(drawbot);
        }
        bool isOwn = false;
    };
    struct Cell : ui::UI_SubView {
        void UI_Draw(drawbot::Drawbot* drawbot) const override
        {
            UI_MultiColumnTree::DrawCellString(
                drawbot, nullptr, UI_GetLocalRectF(false), L"Harbour", ui::kColorText, L"");
        }
    };
    boost::intrusive_ptr<UI_SectionView> const section(new UI_SectionView);
    section->SetLabel(L"Harbour");
    boost::intrusive_ptr<UI_ImageCheckbox> const box(new UI_ImageCheckbox);
    box->SetText(L"Harbour");
    boost::intrusive_ptr<UI_MultiColumnTree> const tree(new UI_MultiColumnTree);
    boost::intrusive_ptr<UI_MultiColumnTreeHeaderRow> const header(
        new UI_MultiColumnTreeHeaderRow(tree.get()));
    header->InsertColumn(L"Harbour", 0, 2);
    header->SetColumnWidth(2, 80);
    for (boost::intrusive_ptr<ui::UI_Node> const& control :
        std::initializer_list<boost::intrusive_ptr<ui::UI_Node>>{
            new Cell, section, box, header, new UI_TabStop}) {
        auto const ground = Show(new Ground, {0, 0, 200, 100});
        control->UI_SetLocalRectF({10, 10, 120, 30});
        control->UI_Show(true);
        ground->ChildPushBack(control);
        auto const picture = GetPicture();
        ground->isOwn = true;
        // Setting isOwn tells nobody, so the repaint is asked for; without it the second picture
        // could be the first one again and prove nothing.
        content->UI_InvalidateAll();
        EXPECT_TRUE(picture == GetPicture()) << control->UI_GetNodeID();
        content->ChildRemove(ground);
    }
}

boost::intrusive_ptr<ui::OS_Window> mainWindow;

// Programs keep their window in a global variable, and it lives until their very end.
TEST(ProcessEndTest, FieldsMayOutliveTheProgramAroundThem)
{
    // The locals end with the lambda, in reverse order: the node manager, then GDI+, then the
    // desk. The window, and through it the view and the field, lives on in mainWindow until
    // std::exit destroys the globals.
    auto const run = [] {
        platform::TestDesk desk;
        utility::StartupShutdownGdiPlus const gdiplus;
        ui::TestNodeManager manager;
        mainWindow = new ui::TestWindow;
        boost::intrusive_ptr<TestContent> const view(new TestContent);
        mainWindow->ChildPushBack(view);
        view->UI_Show(true);
        boost::intrusive_ptr<UI_TextEdit> const field(new UI_TextEdit);
        view->ChildPushBack(field);
        field->UI_Show(true);
        mainWindow->UI_Show(true);
        mainWindow->UI_Activate();
        field->UI_GainKeyboardFocus(ui::kFocusRestored); // people are still in it
        desk.Run();
    };
    // EXPECT_EXIT runs this in a child process, so mainWindow stays null here, and a crash among
    // the destructors shows as another exit code.
    EXPECT_EXIT((run(), std::exit(0)), testing::ExitedWithCode(0), "");
}

} // namespace
} // namespace zylui::controls
