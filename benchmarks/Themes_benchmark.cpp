/*
 * Times the look-up of theme colours and fonts, the loading of an icon and the drawing of one
 * already loaded. Scene supplies the headless desktop, GDI+ and the manager, and is made before
 * the views and surfaces so that it outlives them.
 */
#include "zylui/drawbot/SurfaceP.h"
#include "zylui/platform/desktop/desktop.h"
#include "zylui/resources/DrawbotImageResourceCache.h"
#include "zylui/ui/OS_NodeManager.h"
#include "zylui/ui/UI_SubView.h"
#include "zylui/utility/StartupShutdownGdiPlus.h"

#include <benchmark/benchmark.h>

#include <vector>

namespace {

using namespace zylui;

class Manager : public ui::OS_NodeManager {
public:
    Manager() = default;
    ~Manager() override = default;
};

struct Scene {
    // The members come first: GDI+ and the manager are there before this body chooses the desktop.
    Scene() { platform::UseHeadlessDesktop(); }

    utility::StartupShutdownGdiPlus const gdiplus;
    Manager manager;
};

// What a painter asks its control's theme for
void LookUpColor(benchmark::State& state)
{
    Scene const scene;
    boost::intrusive_ptr<ui::UI_SubView> const view(new ui::UI_SubView);
    for (auto _ : state)
        benchmark::DoNotOptimize(&view->GetThemeColor(ui::kColorText));
}
BENCHMARK(LookUpColor);

void LookUpFont(benchmark::State& state)
{
    Scene const scene;
    boost::intrusive_ptr<ui::UI_SubView> const view(new ui::UI_SubView);
    for (auto _ : state) {
        benchmark::DoNotOptimize(&view->GetThemeFontName(0));
        benchmark::DoNotOptimize(view->GetThemeFontSize(0));
    }
}
BENCHMARK(LookUpFont);

// The least that a table by number can cost
void LookUpColorInArray(benchmark::State& state)
{
    std::vector<drawbot::ColorRGBA> const colors(430, {0, 1});
    std::size_t id = 282;
    for (auto _ : state) {
        // Makes the compiler treat the index as changed, so that it can't work out the address
        // once for the whole loop.
        benchmark::DoNotOptimize(id);
        benchmark::DoNotOptimize(&colors[id]);
    }
}
BENCHMARK(LookUpColorInArray);

void LoadIcon(benchmark::State& state)
{
    Scene const scene;
    for (auto _ : state) {
        benchmark::DoNotOptimize(
            scene.manager.GetImage(nullptr, "SP_Add_Sm_N", drawbot::kImageFilePNG));
        // Without this the next pass would find the icon in the cache. The removal is part of the
        // time.
        scene.manager.GetDrawbotImageResourceCache()->RemoveCachedImage(
            nullptr, "SP_Add_Sm_N", drawbot::kImageFilePNG);
    }
}
BENCHMARK(LoadIcon);

void DrawLoadedIcon(benchmark::State& state)
{
    Scene const scene;
    drawbot::SurfaceP surface(scene.manager.GetOSDrawSupplier(), 20, 20, true);
    // The first pass loads the icon; later ones find it in the cache, so their look-up is timed
    // with the drawing.
    for (auto _ : state)
        surface->DrawImage(
            *scene.manager.GetImage(nullptr, "SP_Add_Sm_N", drawbot::kImageFilePNG), {0, 0}, 1);
}
BENCHMARK(DrawLoadedIcon);

} // namespace
