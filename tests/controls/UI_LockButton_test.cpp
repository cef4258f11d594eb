/*
 * Checks which picture the lock and link buttons choose, by comparing the image they return with
 * one fetched by name from the same manager. The choice depends on the value and on whether the
 * icons are for a dark theme, which is set on the button or follows from the text colour of its
 * theme. The comparison is by pointer, so the manager has to return the same image for the same
 * name.
 */
#include "zylui/controls/UI_LockButton.h"

#include "support/ControlTest.h"
#include "zylui/controls/UI_LinkButton.h"

namespace zylui::controls {

namespace {

class UI_LockButtonTest : public ControlTest {
protected:
    // The theme is shared by the whole program and a test below changes its text colour, so it is
    // updated after each test.
    ~UI_LockButtonTest() override { ui::Theme::Get().Update(); }

    // Makes the protected GetImage public for either kind of button.
    template <class Button> struct Open : Button {
        using UI_PictureButton::GetImage;
    };

    drawbot::ImageInterface const* GetPicture(char const* name) const
    {
        return manager.GetImage(content->UI_GetDrawSupplier(), name, drawbot::kImageFilePNG);
    }
};

} // namespace

TEST_F(UI_LockButtonTest, APressClosesAndOpensTheLock)
{
    auto const lock = Show(new Open<UI_LockButton>, {10, 10, 20, 20});
    EXPECT_EQ(lock->GetImage(), GetPicture("SP_UnlockAll_Xs_N"));
    Click(*lock);
    EXPECT_EQ(lock->GetValue(), kButtonOn);
    EXPECT_EQ(lock->GetImage(), GetPicture("SP_LockAll_Xs_N"));
    // Changes only the set of icons; the button stays on.
    lock->SetIconType(ui::kIconsForDarkTheme);
    EXPECT_EQ(lock->GetImage(), GetPicture("SP_LockAll_Xs_N_D"));
    Click(*lock);
    EXPECT_EQ(lock->GetImage(), GetPicture("SP_UnlockAll_Xs_N_D"));
}

TEST_F(UI_LockButtonTest, TheChainFollowsTheTheme)
{
    auto const link = Show(new Open<UI_LinkButton>, {10, 10, 20, 20});
    EXPECT_EQ(link->GetImage(), GetPicture("SP_UnconstrainedProportions_Sm_N"));
    // The link was shown before this change, so it cannot keep the choice it made at first.
    ui::Theme::Get().SetColor(ui::kColorText, {1, 1}); // light text makes a dark theme
    EXPECT_EQ(link->GetImage(), GetPicture("SP_UnconstrainedProportions_Sm_N_D"));
    Click(*link);
    EXPECT_EQ(link->GetImage(), GetPicture("SP_ConstrainedProportions_Sm_N_D"));
}

TEST_F(UI_LockButtonTest, OnADarkPanelInALightProgramItIsLight)
{
    auto const name = zylcore::utility::ImmutableString::CreateStatic("Dark panel");
    // Only the copy gets light text. The program's own theme stays light, so a dark icon set can
    // only come from the panel.
    auto const dark = ui::Theme::Get().Clone();
    dark->SetColor(ui::kColorText, {1, 1});
    ui::Theme::RegisterTheme(name, dark);
    auto const panel = Show(new ui::UI_SubView, {0, 0, 100, 100});
    panel->SetThemeName(name, /*updateChildren=*/true);

    // The buttons are added after the panel got its theme and are told nothing about icons
    // themselves.
    EXPECT_EQ(Add<Open<UI_LockButton>>(*panel, {0, 0, 20, 20})->GetImage(),
        GetPicture("SP_UnlockAll_Xs_N_D"));
    EXPECT_EQ(Add<Open<UI_LinkButton>>(*panel, {0, 30, 20, 20})->GetImage(),
        GetPicture("SP_UnconstrainedProportions_Sm_N_D"));
}

TEST_F(UI_LockButtonTest, ScreenReadersDoNotCallItByItsClass)
{
    UTF16String name;
    accessibility::FindNameForAccessibleObject(
        Show(new UI_LockButton, {20, 20, 20, 20}).get(), name);
    // An empty name, rather than one made up from the class.
    EXPECT_EQ(name, L"");
}

} // namespace zylui::controls
