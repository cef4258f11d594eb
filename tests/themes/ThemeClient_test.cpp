#include "support/NodeTest.h"
#include "support/Picture.h"
#include "support/RaisedCode.h"
#include "zylui/themes/Theme.h"

namespace zylui::ui {

using drawbot::ColorRGBA;
using drawbot::kBlue;
using drawbot::kRed;
using zylcore::utility::ImmutableString;

namespace {

class CountingView : public UI_SubView {
public:
    void UI_ThemeUpdated(Flags<ULong32> flags) override
    {
        ++updates;
        UI_SubView::UI_ThemeUpdated(flags);
    }

    int updates = 0;
};

class ThemeClientTest : public NodeTest {
protected:
    ThemeClientTest()
    {
        for (auto const& [name, color] : {std::pair{"red", kRed}, {"blue", kBlue}}) {
            boost::intrusive_ptr<Theme> const theme = Theme::Get().Clone();
            theme->SetColor(kColorWindow, color);
            Theme::RegisterTheme(ImmutableString::CreateStatic(name), theme);
        }
    }
    ~ThemeClientTest() override { Theme::Terminate(); }

    boost::intrusive_ptr<UI_SubView> root{new UI_SubView};
    boost::intrusive_ptr<UI_SubView> panel = Add(*root, {0, 0, 10, 10});
    boost::intrusive_ptr<CountingView> view = Add<CountingView>(*panel, {0, 0, 10, 10});
};

} // namespace

TEST_F(ThemeClientTest, FollowsTheNearestNamedThemeAbove)
{
    ColorRGBA const normal = view->GetThemeColor(kColorWindow);
    root->SetThemeName(ImmutableString::CreateStatic("red"), true);
    EXPECT_EQ(view->GetThemeColor(kColorWindow), kRed);
    panel->SetThemeName(ImmutableString::CreateStatic("blue"), true);
    EXPECT_EQ(view->GetThemeColor(kColorWindow), kBlue);
    root->SetThemeName(ImmutableString::CreateStatic("unknown"), true);
    EXPECT_EQ(root->GetThemeColor(kColorWindow), normal);
    EXPECT_EQ(view->GetThemeColor(kColorWindow), kBlue);

    panel->ChildRemove(view);
    EXPECT_EQ(view->GetThemeColor(kColorWindow), normal);
    panel->ChildPushBack(view);
    EXPECT_EQ(view->GetThemeColor(kColorWindow), kBlue);
}

TEST_F(ThemeClientTest, ItsOwnColoursAndSizesComeFirst)
{
    view->updates = 0;
    view->SetCustomThemeColor(kColorWindow, kRed);
    view->SetCustomThemeColor(kColorWindow, kRed);
    EXPECT_EQ(view->updates, 1);
    EXPECT_EQ(view->GetThemeColor(kColorWindow), kRed);
    view->ClearCustomThemeColor(kColorWindow);
    EXPECT_EQ(view->updates, 2);
    EXPECT_EQ(view->GetThemeColor(kColorWindow), Theme::Get().GetColor(kColorWindow));

    view->SetCustomFontSize(0, 40);
    EXPECT_EQ(view->GetThemeFontSize(0), 40);
    EXPECT_EQ(view->GetThemeFontName(0), Theme::Get().GetFontName(0));
}

TEST_F(ThemeClientTest, AnOwnersDeathIsAnErrorUntilTheThemeIsReset)
{
    ThemeSupplier kept;
    {
        boost::intrusive_ptr<UI_SubView> const owner(new UI_SubView);
        owner->SetThemeName(ImmutableString::CreateStatic("red"), true);
        kept = owner->GetSharedThemeSupplier();
    }
    view->UI_SetThemeSupplier(kept);
    EXPECT_EQ(RaisedCode([&] { view->GetThemeColor(kColorWindow); }), 8);
    view->SetCustomThemeColor(kColorWindow, kBlue);
    EXPECT_EQ(view->GetThemeColor(kColorWindow), kBlue);
    view->ClearCustomThemeColor(kColorWindow);
    view->UI_ResetThemeSupplier();
    EXPECT_EQ(view->GetThemeColor(kColorWindow), Theme::Get().GetColor(kColorWindow));
}

// Rather than once more for each level above it
TEST_F(ThemeClientTest, WhatIsLeftOfADyingTreeHearsOnceOfTheDefaultTheme)
{
    auto const left = Add<CountingView>(*Add(*panel, {0, 0, 10, 10}), {0, 0, 10, 10});
    left->updates = 0;
    root->ChildRemove(std::exchange(panel, nullptr));
    EXPECT_FALSE(left->UI_GetParentNode());
    EXPECT_EQ(left->updates, 1);
    EXPECT_EQ(left->GetThemeColor(kColorWindow), Theme::Get().GetColor(kColorWindow));
}

} // namespace zylui::ui
