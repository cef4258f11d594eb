/*
 * Paints popups into a recording drawbot and compares the text of what was drawn. Make() gives
 * parameters for a plain popup of 100 by 22, a test changes the few that matter to it, and Paint()
 * draws them and returns the record. Popups with text and popups with a picture have parameters
 * and a Draw() of their own, and the overloads of Paint() choose between them by type. The last
 * test draws the same faces through UI_Button.
 */
#include "support/PainterTest.h"
#include "zylui/popups/DrawPicturePoppupParameters.h"
#include "zylui/popups/DrawPopup.h"
#include "zylui/popups/DrawPopupParameters.h"
#include "zylui/popups/UI_PicturePopup.h"
#include "zylui/popups/UI_Popup.h"

namespace zylui::controls {

using ::testing::EndsWith;
using ::testing::HasSubstr;
using ::testing::Not;

class UI_PopupDrawTest : public PainterTest {
protected:
    template <class Params> Params Make()
    {
        // The defaults for outline, container and field are turned off here, so that the records
        // hold little besides the text and the arrow. The expected strings depend on the size and
        // on the arrow width of 20.
        Params params;
        params.SetTheme(theme);
        params.SetRectF({0, 0, 100, 22});
        params.SetString(L"Red");
        params.SetArrowWidth(20);
        params.SetDrawOutline(false);
        params.SetDrawContainer(false);
        params.SetEditable(false);
        return params;
    }
    std::string Paint(DrawPopupParameters const& params)
    {
        UI_Popup::Draw(params, &drawbot);
        return PopDrawing();
    }
    std::string Paint(DrawPicturePoppupParameters const& params)
    {
        UI_PicturePopup::Draw(params, &drawbot);
        return PopDrawing();
    }

    drawbot::RecordedImage star{"star", 16, 12};
};

TEST_F(UI_PopupDrawTest, TheStateChoosesTheColours)
{
    constexpr ULong32 kDown = kControlStateDown;
    constexpr ULong32 kOver = kControlStateRollover;
    constexpr ULong32 kDisabled = kControlStateDisabled;
    // The text is drawn twice, first one lower at 16 and then at 15. A pressed popup looks pressed
    // also under the pointer: both states together give 52 for the text, not the 51 of the pointer
    // alone. A custom control has colours of its own except when disabled, where its record equals
    // that of any other popup.
    struct {
        ULong32 state;
        bool custom;
        char const* drawing;
    } const cases[] = {
        {0, false,
            "text 55 \"Red\" 8,16 left | text 49 \"Red\" 8,15 left | fill 73 | "
            "shade 10,14 to 10,9 0:65 1:69"},
        {kOver, false,
            "text 55 \"Red\" 8,16 left | text 51 \"Red\" 8,15 left | fill 74 | "
            "shade 10,14 to 10,9 0:66 1:70"},
        {kDown | kOver, false,
            "text 55 \"Red\" 8,16 left | text 52 \"Red\" 8,15 left | fill 75 | "
            "shade 10,14 to 10,9 0:67 1:71"},
        {kDisabled, false,
            "text 56 \"Red\" 8,16 left | text 53 \"Red\" 8,15 left | fill 76 | "
            "shade 10,14 to 10,9 0:68 1:72"},
        {0, true,
            "text 10010 \"Red\" 8,16 left | text 10009 \"Red\" 8,15 left | fill 10045 | "
            "shade 10,14 to 10,9 0:10043 1:10043"},
        {kOver, true,
            "text 10010 \"Red\" 8,16 left | text 10009 \"Red\" 8,15 left | fill 10045 | "
            "shade 10,14 to 10,9 0:10044 1:10044"},
        {kDisabled, true,
            "text 56 \"Red\" 8,16 left | text 53 \"Red\" 8,15 left | fill 76 | "
            "shade 10,14 to 10,9 0:68 1:72"},
    };
    for (auto const& c : cases) {
        auto params = Make<DrawPopupParameters>();
        params.SetControlState(Flags<ULong32>(c.state));
        params.SetIsCustomControl(c.custom);
        EXPECT_EQ(Paint(params), c.drawing);
    }
}

TEST_F(UI_PopupDrawTest, AFieldLiesBesideThePictureOfTheItem)
{
    auto params = Make<DrawPopupParameters>();
    params.SetEditable(true);
    params.SetDrawContainer(true);
    params.SetIconColumnWidth(18);
    params.SetImage(&star);
    // Begins with the separator, so that it can be joined to the picture before it. The picture
    // starts at 5 and its column is 18 wide, hence the field at 23 and its text at 26. The divider
    // lies around 100 - 20 = 80.
    std::string const field = " | shade 23,2 to 23,20 0:213 0.39:214 1:214 | fill 278 | "
                              "text 280 \"Red\" 26,15 left | paint 61 79,2 1x18 | "
                              "paint 57 80,2 1x18 | paint 61 81,2 1x18 | fill 73 | "
                              "shade 10,14 to 10,9 0:65 1:69";
    EXPECT_THAT(Paint(params), EndsWith("image star 5,5 16x12 opacity 1" + field));

    // The picture is still set at this point, so this also shows that the colour goes first.
    params.SetItemHasColor(true); // in place of the picture
    params.SetItemColor({0, 0, 0, 1});
    EXPECT_THAT(Paint(params), EndsWith("w1 | fill 0" + field));

    params.SetItemHasColor(false);
    params.SetImage(nullptr);
    // The field keeps its place at 23 although nothing is drawn in the column.
    EXPECT_THAT(Paint(params), EndsWith("1:30" + field)) << "an item without a picture";

    params.SetValueUnknown(true);
    EXPECT_THAT(Paint(params), Not(HasSubstr("text")));
}

TEST_F(UI_PopupDrawTest, APictureTakesTheRoomThatDividerAndArrowLeave)
{
    // Alone, the picture is centred in the whole width: (100 - 16) / 2 = 42. With a divider the
    // full arrow width is taken off first: (100 - 20 - 16) / 2 = 32. An arrow without a divider
    // moves it by just 2, to 40. The height gives (22 - 12) / 2 = 5 throughout.
    struct {
        char const* name;
        bool divider, arrow;
        char const* drawing;
    } const cases[] = {
        {"alone", false, false, "image star 42,5 16x12 opacity 1"},
        {"with an arrow", false, true,
            "image star 40,5 16x12 opacity 1 | fill 73 | shade 91.5,14 to 91.5,9 0:65 1:69"},
        {"with both", true, true,
            "image star 32,5 16x12 opacity 1 | paint 61 79,4 1x13 | paint 57 80,4 1x13 | "
            "paint 61 81,4 1x13 | "
            "fill 73 | shade 89.5,14 to 89.5,9 0:65 1:69"},
    };
    for (auto const& c : cases) {
        SCOPED_TRACE(c.name);
        auto params = Make<DrawPicturePoppupParameters>();
        params.SetImage(&star);
        params.SetScale({1, 1});
        params.SetDrawDivider(c.divider);
        params.SetDrawArrow(c.arrow);
        EXPECT_EQ(Paint(params), c.drawing);
    }
}

// For buttons of a host's own
TEST_F(UI_PopupDrawTest, AnyButtonMayHaveTheFaceOfAPopup)
{
    auto params = Make<DrawPicturePoppupParameters>();
    // Repeats by hand what Make() sets, such as the text, the arrow width and the missing
    // container. A change there has to be made here too, or the two drawings differ.
    DrawPopup const text(/*valueUnknown=*/false, /*editable=*/false, /*drawContainer=*/false,
        /*drawDivider=*/true, L"Red", /*image=*/nullptr, /*iconColumnWidth=*/0,
        params.GetFontSize(), drawbot::kTextLeft, drawbot::kTruncateNone,
        /*arrowPointsRight=*/false,
        /*itemHasColor=*/false, /*isCustomControl=*/false, params.GetItemColor(),
        params.GetItemColorSwatchSize(), /*tightMargins=*/false, /*arrowWidth=*/20);
    DrawPicturePopup const picture(/*valueUnknown=*/false, /*drawDivider=*/true,
        /*drawArrow=*/true, /*alwaysLightTheme=*/false, /*scale=*/{1, 1}, &star, /*arrowWidth=*/20);
    params.SetImage(&star);
    params.SetScale({1, 1});
    struct {
        char const* name;
        // A reference, so that the button below gets the address of the face itself. Both faces
        // must outlive the drawing.
        DrawButtonFace const& face;
        std::string drawing;
    } const cases[] = {
        {"text", text, Paint(static_cast<DrawPopupParameters const&>(params))},
        {"picture", picture, Paint(params)},
    };
    for (auto const& c : cases) {
        params.SetDrawButtonFace(&c.face);
        UI_Button::Draw(params, &drawbot);
        EXPECT_EQ(PopDrawing(), c.drawing) << c.name;
    }
}

} // namespace zylui::controls
