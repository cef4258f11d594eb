/*
 * Checks the store of custom settings: a stored value wins over the caller's default, and a third
 * argument of true lets the system's own setting decide where it has one.
 */
#include "support/NodeTest.h"
#include "zylui/ui/CustomSettings.h"
#include "zylui/ui/CustomSettingsManager.h"

namespace zylui::ui {

class CustomSettingsManagerTest : public NodeTest {
protected:
    CustomSettingsManager& settings = *manager.GetCustomSettingsManager();
};

TEST_F(CustomSettingsManagerTest, AnswersWhatWasStoredElseTheDefault)
{
    EXPECT_TRUE(settings.GetCustomSetting(SHOW_CLOSEBOX_ON_MODAL_DIALOGS, true));
    EXPECT_EQ(settings.GetCustomSetting(SET_CENTERTICK_SIZE_TICK_HEIGHT, 12), 12);

    settings.SetCustomSetting(SHOW_CLOSEBOX_ON_MODAL_DIALOGS, false);
    EXPECT_FALSE(settings.GetCustomSetting(SHOW_CLOSEBOX_ON_MODAL_DIALOGS, true));

    settings.SetCustomSetting(SET_CENTERTICK_SIZE_TICK_HEIGHT, false);
    // The value was stored as a bool and is asked for as an int. It is not converted, so the types
    // used to store and to read a setting have to match.
    EXPECT_THROW(
        settings.GetCustomSetting(SET_CENTERTICK_SIZE_TICK_HEIGHT, 12), boost::bad_any_cast);
}

TEST_F(CustomSettingsManagerTest, FollowsTheSystemWhenAskedTo)
{
    desk.settings.keyboardCues = false;
    EXPECT_FALSE(settings.GetCustomSetting(MNEMONICS_ALWAYS_ON, true, true));

    desk.settings.keyboardCues = true;
    // False in spite of the default of true and of the cues now being on: the answer to the first
    // question was kept. Asking with a third argument of true, as below, fetches it anew.
    EXPECT_FALSE(settings.GetCustomSetting(MNEMONICS_ALWAYS_ON, true));
    EXPECT_TRUE(settings.GetCustomSetting(MNEMONICS_ALWAYS_ON, false, true));

    // The system has no say in this one.
    EXPECT_TRUE(settings.GetCustomSetting(SCROLLBAR_ARROW_TOGETHER, true, true));
}

} // namespace zylui::ui
