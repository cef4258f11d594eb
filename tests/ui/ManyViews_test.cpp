#include "support/ControlTest.h"
#include "support/PaintAgain.h"

#include <functional>
#include <random>

namespace zylui::controls {
namespace {

using ui::UI_SubView;

class ColoredView : public UI_SubView {
public:
    explicit ColoredView(unsigned color)
        : mColor(float(color & 0xFF) / 255, float(color >> 8 & 0xFF) / 255,
            float(color >> 16 & 0xFF) / 255, color & 0x3000000 ? 1 : 0.5f)
    {
        UI_SetClipToSelfEnabled(true);
    }

    void UI_Draw(drawbot::Drawbot* drawbot) const override
    {
        if (whileDrawing)
            whileDrawing();
        drawbot->GetSurface()->PaintRect(mColor, UI_GetLocalRectF(false));
        UI_SubView::UI_Draw(drawbot);
    }

    static inline std::function<void()> whileDrawing;

private:
    drawbot::ColorRGBA const mColor;
};

// Groups with some hundred views, which lie over each other
class ManyViewsTest : public ControlTest {
protected:
    ManyViewsTest()
    {
        mParents.push_back(content);
        for (int i = 0; i < 400; ++i) {
            bool const isGroup = i < 6;
            boost::intrusive_ptr<UI_SubView> const view(new ColoredView(mRandom()));
            view->UI_SetDrawCachePolicy(
                Pick(20) ? ui::UI_Node::kDrawCacheNever : ui::UI_Node::kDrawCacheAlways);
            view->UI_SetLocalRectF(
                isGroup ? RectT<float>(Place(150), Place(100), 200, 150) : GetAnyFrame());
            view->UI_Show(true);
            PickParent().ChildPushBack(view);
            mViews.push_back(view);
            if (isGroup)
                mParents.push_back(view);
        }
    }
    ~ManyViewsTest() override { ColoredView::whileDrawing = nullptr; }

    int Pick(int count) { return static_cast<int>(mRandom() % static_cast<unsigned>(count)); }

    void ChangeSomething()
    {
        UI_SubView& view = *mViews[std::size_t(Pick(int(mViews.size())))];
        ui::UI_Node& parent = *view.UI_GetParentNode();
        int const size = static_cast<int>(parent.ChildSize());
        switch (Pick(8)) {
        case 0:
            return view.UI_Show(!view.UI_IsViewVisible());
        case 1:
            return view.UI_SetMatrix({{0, 0}, {float(1 + Pick(2)), 1}});
        case 2:
            return view.UI_SetLocalOrigin({Place(20), 0});
        case 3:
            return parent.ChildMove(std::size_t(view.UI_GetIndex()), std::size_t(Pick(size)));
        case 4:
            return parent.ChildSwapOrder(std::size_t(view.UI_GetIndex()), std::size_t(Pick(size)));
        case 5:
            if (auto& other = PickParent(); &other != &view && !other.UI_IsChildOf(view))
                other.ChildPushBack(&view);
            return;
        default:
            return view.UI_SetLocalRectF(GetAnyFrame());
        }
    }

private:
    float Place(int below) { return static_cast<float>(Pick(below)); }
    RectT<float> GetAnyFrame() { return {Place(400) - 5, Place(300) - 5, Place(40), Place(30)}; }
    ui::UI_Node& PickParent() { return *mParents[std::size_t(Pick(int(mParents.size())))]; }

    std::mt19937 mRandom{1};
    std::vector<boost::intrusive_ptr<ui::UI_Node>> mParents;
    std::vector<boost::intrusive_ptr<UI_SubView>> mViews;
};

// A window paints the pieces that have changed, and each view only those beside it.
TEST_F(ManyViewsTest, ShowWhatAWholePaintShows)
{
    constexpr int kSteps = 150, kMostChanges = 40;

    for (int step = 0; step < kSteps; ++step) {
        for (int i = Pick(2) ? 0 : Pick(kMostChanges); i >= 0; --i)
            ChangeSomething();
        int left = step % 3; // that a view makes while it draws itself
        ColoredView::whileDrawing = [&] {
            if (left > 0 && Pick(10) == 0) {
                --left;
                ChangeSomething();
            }
        };
        desk.Run();
        ColoredView::whileDrawing = nullptr;
        ASSERT_TRUE(ShowsEveryChange(desk, window.GetPlatformWindow())) << step;
    }
}

} // namespace
} // namespace zylui::controls
