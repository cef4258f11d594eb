/*
 * Measures a form with a label, checkbox, radio button and text button in each row: filling it,
 * painting it straight to a surface, and repainting or resizing it through its window. Form owns
 * the whole setting, from GDI+ to the page. Fill has to come before painting or asking for the
 * first control, and Empty takes the page out of the window again. The benchmarks differ in which
 * of these steps lie inside the timed loop.
 */
#include "FormTexts.h"

#include "zylui/controls/UI_Checkbox.h"
#include "zylui/controls/UI_RadioButton.h"
#include "zylui/controls/UI_StaticText.h"
#include "zylui/controls/UI_TextButton.h"
#include "zylui/drawbot/Drawbot.h"
#include "zylui/drawbot/SurfaceP.h"
#include "zylui/platform/desktop/desktop.h"
#include "zylui/ui/OS_NodeManager.h"
#include "zylui/ui/OS_Window.h"
#include "zylui/utility/StartupShutdownGdiPlus.h"

#include <benchmark/benchmark.h>

#include <cmath>

namespace {

using namespace zylui;
using namespace zylui::controls;

class Manager : public ui::OS_NodeManager {
public:
    Manager() = default;
    ~Manager() override = default;
};

// Reports drawbot support and uses the node manager's supplier, the same one that Form's surface
// is made with.
class PaintedWindow : public ui::OS_Window {
public:
    bool UI_SupportsDrawbot() const override { return true; }
    drawbot::SupplierInterface const* UI_GetDrawSupplier() const override
    {
        return ui::UI_NodeManager::Get()->GetOSDrawSupplier();
    }

protected:
    void UI_SizeChanged(RectT<float> const& rect) override
    {
        ui::OS_Window::UI_SizeChanged(rect);
        // The window can get a size before Fill has added the page, hence the check. Only the
        // first child follows the window's size.
        if (ChildSize() > 0)
            ChildGet(0)->UI_SetLocalRectF(rect);
    }
};

// A base of Form rather than a member, because bases are constructed first: the headless desktop
// is in use before GDI+, the manager and the window are created.
struct Desk {
    Desk() { platform::UseHeadlessDesktop(); }
};

class Form : Desk {
public:
    Form()
    {
        ui::OS_Window::UI_Initialize(nullptr);
        mWindow.UI_CreateWindow(L"", nullptr, {0, 0, kWidth, kHeight}, WS_POPUP | WS_VISIBLE, 0);
    }

    void Fill(Texts texts = Texts::kSeen)
    {
        // The texts are numbered from here on, while positions depend on the row alone.
        int const first = GetFirstNumber(texts);
        mPage = Add<ui::UI_SubView>(mWindow);
        mPage->UI_SetLocalRectF({0, 0, float(kWidth), float(kHeight)});
        mPage->UI_SetLayoutsChildren(true);
        for (int row = 0; row < kRows; ++row) {
            RowTexts const rowTexts(first + row);
            auto const label = Add<UI_StaticText>(*mPage);
            label->SetValue(rowTexts.label);
            // Follows the setting of the text, as Place asks the control for its recommended size.
            Place(*label, row, 0);
            auto const box = Add<UI_Checkbox>(*mPage);
            box->SetText(rowTexts.box);
            // Odd rows are on and even rows off, so both states get painted.
            box->SetValue(row % 2 ? kCheckboxOn : kCheckboxOff);
            Place(*box, row, 1);
            auto const radio = Add<UI_RadioButton>(*mPage);
            radio->SetText(rowTexts.radio.c_str());
            radio->SetValue(row % 2 ? kRadioOn : kRadioOff);
            Place(*radio, row, 2);
            auto const button = Add<UI_TextButton>(*mPage);
            button->SetText(rowTexts.button);
            Place(*button, row, 3);
            // Only the buttons get a binding, after they have been given their place.
            button->UI_SetLayoutBinding(Flags<unsigned char>(ui::UI_SubView::kBindRightEdge));
        }
    }
    // The member still refers to the removed page, until the next Fill puts a new one there.
    void Empty() { mWindow.ChildRemove(mPage); }

    void Paint() { ui::UI_Node::UI_DispatchDrawToChild(mPage.get(), &mDrawbot); }

    // These go through the messages of the window.
    void Repaint(ui::UI_Node& changed)
    {
        changed.UI_InvalidateAll();
        // Sends the paint message at once if a part is invalid, so the painting is over on return
        // and no message loop is needed.
        UpdateWindow(mWindow.GetPlatformWindow());
    }
    void Resize(int width)
    {
        mWindow.UI_SetGlobalStructureRect({0, 0, width, kHeight});
        UpdateWindow(mWindow.GetPlatformWindow());
    }
    ui::UI_Node& GetWindow() { return mWindow; }
    ui::UI_Node& GetFirstControl() { return *mPage->ChildGet(0); }

private:
    template <class Control> boost::intrusive_ptr<Control> Add(ui::UI_Container& parent)
    {
        boost::intrusive_ptr<Control> const control(new Control);
        parent.ChildPushBack(control);
        control->UI_Show(true);
        return control;
    }

    void Place(ui::UI_Node& control, int row, int column)
    {
        // Only the width is used; the height is the same for all controls.
        PointT<float> const size = control.UI_GetRecommendedSize(&mDrawbot);
        orrivan::place_data_t placement;
        placement[0].position = GetColumnX(column);
        // Rounded up, because a plain conversion would cut off the fraction: 40.2 becomes 41.
        placement[0].length = static_cast<Long32>(std::ceil(size.x));
        placement[1].position = row * kRowHeight;
        placement[1].length = kControlHeight;
        control.place(placement);
    }

    // The order of these members matters: the manager follows GDI+, the surface and drawbot take
    // their supplier from the manager, and the page is released before the window and all the
    // rest.
    utility::StartupShutdownGdiPlus const mGdiplus;
    Manager mManager;
    drawbot::SurfaceP mSurface{mManager.GetOSDrawSupplier(), kWidth, kHeight, true};
    drawbot::Drawbot mDrawbot{mManager.GetOSDrawSupplier(), mSurface.GetMutableImpl()};
    PaintedWindow mWindow;
    boost::intrusive_ptr<ui::UI_SubView> mPage;
};

void FillForm(benchmark::State& state, Texts texts)
{
    Form form;
    for ([[maybe_unused]] auto _ : state) {
        form.Fill(texts);
        form.Empty();
    }
}
BENCHMARK_CAPTURE(FillForm, SeenTexts, Texts::kSeen)->Unit(benchmark::kMicrosecond);
BENCHMARK_CAPTURE(FillForm, NewTexts, Texts::kNew)->Unit(benchmark::kMicrosecond);

void PaintForm(benchmark::State& state)
{
    Form form;
    form.Fill();
    for ([[maybe_unused]] auto _ : state)
        form.Paint();
}
BENCHMARK(PaintForm)->Unit(benchmark::kMicrosecond);

void RepaintWindow(benchmark::State& state)
{
    Form form;
    form.Fill();
    for ([[maybe_unused]] auto _ : state)
        form.Repaint(form.GetWindow());
}
BENCHMARK(RepaintWindow)->Unit(benchmark::kMicrosecond);

void RepaintOneControl(benchmark::State& state)
{
    Form form;
    form.Fill();
    // Paints the whole window once ahead of the loop, so that the passes have only the one control
    // to repaint.
    form.Repaint(form.GetWindow());
    for ([[maybe_unused]] auto _ : state)
        form.Repaint(form.GetFirstControl());
}
BENCHMARK(RepaintOneControl)->Unit(benchmark::kMicrosecond);

void ResizeWindow(benchmark::State& state)
{
    Form form;
    form.Fill();
    int width = kWidth;
    for ([[maybe_unused]] auto _ : state) {
        // Alternates between two widths, so each pass really changes the size.
        width = width == kWidth ? kWidth + 1 : kWidth;
        form.Resize(width);
    }
}
BENCHMARK(ResizeWindow)->Unit(benchmark::kMicrosecond);

} // namespace
