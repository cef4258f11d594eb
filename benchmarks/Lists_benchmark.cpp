#include "platform/testing/testdesk.h"
#include "zylui/lists/UI_ListBox.h"
#include "zylui/themes/DefaultTheme.h"
#include "zylui/ui/OS_NodeManager.h"
#include "zylui/ui/OS_TopLevelViewContainer.h"
#include "zylui/utility/StartupShutdownGdiPlus.h"

#include <benchmark/benchmark.h>

// How much lists cost by the number of their items, as a user works them in a window.
namespace {

using namespace zylui;
using namespace zylui::controls;

class Manager : public ui::OS_NodeManager {
public:
    Manager() { ui::OS_Window::UI_Initialize(nullptr); }
    ~Manager() override = default;
};

class Content : public ui::OS_TopLevelViewContainer {
public:
    Content()
        : OS_TopLevelViewContainer(/*doubleBuffered=*/false)
    {
    }
    void UI_Draw(drawbot::Drawbot* drawbot) const override
    {
        UI_DispatchDrawFromRoot(ui::GetColor(277), drawbot, /*throughIntermediateSurface=*/false);
    }
};

class Window {
public:
    Window()
    {
        mWindow.UI_CreateWindow(L"", nullptr, {0, 0, 800, 600}, WS_POPUP, 0);
        mWindow.ChildPushBack(mContent);
        mContent->UI_SetLocalRectF({0, 0, 800, 600});
        mContent->UI_Show(true);
        mWindow.UI_Show(true);
        mWindow.UI_Activate();
    }

    template <class View> boost::intrusive_ptr<View> Fill(View* view)
    {
        boost::intrusive_ptr<View> const shown(view);
        view->UI_SetLocalRectF({0, 0, 800, 600});
        view->UI_Show(true);
        mContent->ChildPushBack(shown);
        return shown;
    }

    platform::TestDesk desk;

private:
    utility::StartupShutdownGdiPlus const mGdiplus;
    Manager mManager;
    boost::intrusive_ptr<Content> mContent{new Content};
    ui::OS_Window mWindow;
};

class List : public Window {
public:
    explicit List(benchmark::State const& state)
        : mCount(static_cast<int>(state.range(0)))
    {
        list->Init();
    }

    UI_ListBox::ItemSet MakeItems() const
    {
        UI_ListBox::ItemSet items;
        for (int i = 0; i < mCount; ++i) {
            items.push_back(new UI_ListBoxItem(/*hasCheckbox=*/false));
            items.back()->UI_SetLocalRectF({0, 0, 200, 15});
            items.back()->Init(L"Layer " + std::to_wstring(i));
        }
        return items;
    }

    boost::intrusive_ptr<UI_ListBox> list = Fill(new UI_ListBox(false, false, true, false));

private:
    int mCount;
};

void AppendItemSet(benchmark::State& state)
{
    List window(state);
    for ([[maybe_unused]] auto _ : state) {
        window.list->AppendItemSet(window.MakeItems());
        window.list->ClearItems();
    }
}
BENCHMARK(AppendItemSet)->Arg(10)->Arg(10000)->Unit(benchmark::kMillisecond);

void AppendItemsOneByOne(benchmark::State& state)
{
    List window(state);
    for ([[maybe_unused]] auto _ : state) {
        for (auto const& item : window.MakeItems())
            window.list->AppendItem(item);
        window.list->ClearItems();
    }
}
BENCHMARK(AppendItemsOneByOne)->Arg(10)->Arg(10000)->Unit(benchmark::kMillisecond);

void SetRowHeight(benchmark::State& state)
{
    List window(state);
    window.list->AppendItemSet(window.MakeItems());
    float height = 16;
    for ([[maybe_unused]] auto _ : state)
        window.list->SetRowHeight(height = 37 - height);
}
BENCHMARK(SetRowHeight)->Arg(10)->Arg(10000)->Unit(benchmark::kMillisecond);

void PressDownInList(benchmark::State& state)
{
    List window(state);
    window.list->AppendItemSet(window.MakeItems());
    window.list->UI_GainKeyboardFocus(ui::kFocusRestored);
    for ([[maybe_unused]] auto _ : state)
        window.desk.Press(window.list->GetSelectedItems().count(9) ? VK_HOME : VK_DOWN);
}
BENCHMARK(PressDownInList)->Arg(10)->Arg(10000)->Unit(benchmark::kMicrosecond);

void MoveOverList(benchmark::State& state)
{
    List window(state);
    window.list->AppendItemSet(window.MakeItems());
    LONG y = 5;
    for ([[maybe_unused]] auto _ : state)
        window.desk.MoveTo({50, y = 105 - y});
}
BENCHMARK(MoveOverList)->Arg(10)->Arg(10000)->Unit(benchmark::kMicrosecond);

void ScrollList(benchmark::State& state)
{
    List window(state);
    window.list->AppendItemSet(window.MakeItems());
    window.desk.MoveTo({50, 50});
    int turn = 1;
    for ([[maybe_unused]] auto _ : state)
        window.desk.Wheel(turn = -turn);
}
BENCHMARK(ScrollList)->Arg(100)->Arg(10000)->Unit(benchmark::kMicrosecond);

} // namespace
