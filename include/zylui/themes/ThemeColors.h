#pragma once

#include "zylui/themes/UI_Color.h"

namespace zylui::ui {

// What the numbers of a theme colour. Some names begin a row, and their comment says what follows:
// shades are the two colours of a gradient, states are normal, rollover, down and disabled.
enum ThemeColor : UI_Color {
    // Windows and what lies on them
    kColorWindow = 277,
    kColorText = 282, // decides whether the theme counts as dark
    kColorTextDisabled = 283,
    kColorTextShadow = 307,
    kColorTextShadowDisabled = 308,
    kColorDisabledOpacity = 306, // of pictures; only the alpha counts
    kColorFrame = 232, // around lists and frameless dialogs
    kColorDividerDark = 183,
    kColorDividerLight = 184,
    kColorGroupLine = 208,
    kColorGroupLight = 209, // beside the line
    kColorSectionHeader = 301,

    // Rings around what has the focus; the outline of default buttons, swatches and colour ramps
    kColorFocusRing = 18,
    kColorFieldFocusRing = 161, // of text fields, lists and check boxes
    kColorStrongOutline = 19,
    kColorStrongOutlineDisabled = 309,

    // Buttons
    kColorButtonOutline = 20,
    kColorButtonOutlineDown = 21,
    kColorButtonOutlineRollover = 22,
    kColorButtonOutlineRolloverDown = 23,
    kColorButtonOutlineDisabledDown = 24,
    kColorButtonOutlineDisabled = 47,
    kColorButtonFace = 29, // shades, as for each face
    kColorButtonFaceDown = 31,
    kColorButtonFaceRollover = 33,
    kColorButtonFaceRolloverDown = 35,
    kColorButtonFaceDisabled = 37,
    kColorButtonFaceDisabledDown = 39,
    kColorButtonLabel = 49, // also of check boxes and popups
    kColorButtonLabelDown = 50,
    kColorButtonLabelRollover = 51,
    kColorButtonLabelRolloverDown = 52,
    kColorButtonLabelDisabled = 53,
    kColorButtonLabelDisabledDown = 54,
    kColorButtonLabelShadow = 55,
    kColorButtonLabelShadowDisabled = 56,
    kColorTriangleFocusOpacity = 338, // of disclosure triangles; only the alpha counts

    // Buttons that show a choice
    kColorChosenOutline = 356,
    kColorChosenOutlineDisabled = 357,
    kColorChosenFace = 341, // shades, as for each face
    kColorChosenFaceRollover = 343,
    kColorChosenFaceDown = 345,
    kColorChosenFaceDisabled = 347,

    // Check boxes. Each state has shades of the face, the inner edge, the outline and the rim
    kColorCheckbox = 77,
    kColorCheckboxRim = 83,
    kColorCheckboxRollover = 85,
    kColorCheckboxDown = 93,
    kColorCheckboxDisabled = 101,
    kColorCheckboxBar = 109, // shades, the same disabled
    kColorCheckboxCheck = 113, // shades, the same disabled
    kColorCheckboxBarEdge = 117, // states
    kColorCheckboxCheckEdge = 121, // states

    // Radio buttons
    kColorRadioLight = 0, // below the button
    kColorRadioRim = 1,
    kColorRadioFace = 2, // shades when normal, rollover and down
    kColorRadioFocus = 8,
    kColorRadioDot = 9,
    kColorRadioDotShadow = 10,
    kColorRadioDownShadow = 11,
    kColorRadioLabel = 12,
    kColorRadioLabelDisabled = 13,

    // Popups, steppers and their arrows
    kColorPopupDivider = 57, // states
    kColorPopupDividerEdge = 61, // states
    kColorArrowTip = 65, // states
    kColorArrowBase = 69, // states
    kColorArrowShadow = 73, // states

    // Menus and small windows that open beside a control
    kColorFlyout = 366,
    kColorFlyoutSelection = 367,
    kColorFlyoutFrame = 368,

    // Text fields
    kColorField = 278,
    kColorFieldDisabled = 279,
    kColorFieldText = 280,
    kColorFieldTextDisabled = 281,
    kColorFieldError = 337,
    kColorFieldRim = 210, // shades
    kColorFieldOutline = 212,
    kColorFieldShade = 213, // shades
    kColorFieldRimDisabled = 215, // shades
    kColorFieldOutlineDisabled = 217,
    kColorFieldShadeDisabled = 218, // shades

    // Hot texts and numbers
    kColorHotText = 220, // then rollover, disabled, focused
    kColorHotTextUnderline = 224, // then rollover, disabled, focused
    kColorHotTextFocus = 228,
    kColorHotNumberUnitDisabled = 229, // beside a number that is being edited
    kColorHotNumberUnitRollover = 230,
    kColorHotNumberUnit = 231,

    // Sliders
    kColorSliderFrameRim = 162, // shades
    kColorSliderFrame = 165, // shades
    kColorSliderFrameDimmed = 167, // shades
    kColorSliderWell = 169,
    kColorSliderFrameLight = 171,
    kColorSliderFrameInnerLight = 172,
    kColorSliderTrackRim = 173, // shades
    kColorSliderTrackRimDimmed = 175, // shades
    kColorSliderTrackEdge = 177,
    kColorSliderTrackEdgeDimmed = 178,
    kColorSliderTrack = 179,
    kColorSliderTrackDimmed = 180,
    kColorSliderTrackShade = 181,
    kColorSliderTrackShadeDimmed = 182,
    kColorSliderThumbOutline = 185, // shades, the same disabled
    kColorSliderThumbFace = 189, // shades when normal, disabled, down, rollover
    kColorSliderThumbHighlight = 197, // then disabled, down, rollover
    kColorSliderThumbShadow = 201, // then disabled, down, rollover
    kColorSliderThumbInnerShadow = 205, // then disabled
    kColorSliderThumbFocus = 207,
    kColorRampThumbDark = 339, // the other looks of a colour ramp's thumb
    kColorRampThumbLight = 340,

    // Scroll bars
    kColorScrollTrack = 125,
    kColorScrollTrackDimmed = 126,
    kColorScrollTrackTop = 127,
    kColorScrollTrackBottom = 128,
    kColorScrollTrackLeft = 129, // also the shadow beside thumb and buttons
    kColorScrollTrackRight = 130,
    kColorScrollEdge = 131,
    kColorScrollEdgeDimmed = 132,
    kColorScrollButtonFace = 133, // shades
    kColorScrollButtonFaceDown = 135, // shades
    kColorScrollButtonRim = 137, // shades
    kColorScrollButtonRimDown = 139, // shades
    kColorScrollButtonSeparator = 141,
    kColorScrollButtonSeparatorDown = 142,
    kColorScrollThumbFace = 143, // then rollover, down
    kColorScrollThumbRim = 146, // shades when normal, rollover and down
    kColorScrollThumbOutline = 152, // then rollover, down
    kColorArrowGlyph = 155, // shades
    kColorArrowGlyphDimmed = 157, // shades
    kColorArrowGlyphShadow = 159,
    kColorArrowGlyphShadowDimmed = 160,

    // Knobs
    kColorKnob = 310, // shades
    kColorKnobFace = 312, // shades
    kColorKnobFaceRollover = 314, // shades
    kColorKnobShadow = 316, // shades
    kColorKnobOutline = 318,
    kColorKnobUnknown = 319, // in place of the indicator
    kColorKnobIndicator = 320,
    kColorKnobCenter = 321,

    // Lists
    kColorList = 233,
    kColorListSelection = 234,
    kColorListHighlight = 235,
    kColorListText = 241,
    kColorListTextSelected = 242,
    kColorListTextHighlighted = 243,
    kColorItemLineAbove = 240,
    kColorItemLineBelow = 236, // also between tools

    // Trees
    kColorTree = 322,
    kColorTreeFocusRing = 323,
    kColorTreeFrame = 324,
    kColorTreeDropFrame = 244, // while something is dragged over the tree
    kColorTreeInnerDropFrame = 245,
    kColorTreeChildRow = 246,
    kColorTreeColumnLine = 328,
    kColorTreeRowLine = 329, // then branches
    kColorTreeSelection = 331,
    kColorTreeCellFrame = 332,
    kColorTreeDropRow = 335,
    kColorTreeDropGap = 336,
    kColorTreeMarquee = 326,
    kColorProgressRowText = 325,

    // Headers of trees and sections
    kColorHeaderRim = 247, // shades
    kColorHeader = 249, // shades
    kColorHeaderSeparator = 251,
    kColorHeaderSeparatorLight = 252,
    kColorHeaderTitle = 253,
    kColorHeaderTitleShadow = 254,
    kColorHeaderFoot = 333,
    kColorHeaderDropMark = 334,
    kColorHeaderDraggedColumn = 255,
    kColorHeaderDraggedColumnFrame = 256,

    // Tabs and panels
    kColorPanelEdge = 284,
    kColorPanelFocus = 290, // in place of the edge; also around tools that are being arranged
    kColorTab = 285, // shades
    kColorBackTabEdge = 287, // also behind texts in rounded rects
    kColorBackTab = 288, // shades
    kColorBackTabLabelOpacity = 294, // only the alpha counts
    kColorTabWellFoot = 291,
    kColorTabWellTop = 292,
    kColorTabSlider = 293,

    // Progress bars
    kColorProgressRim = 268, // shades
    kColorProgressOutline = 270,
    kColorProgressFoot = 271,
    kColorProgressLowerShade = 272, // below the upper one
    kColorProgressUpperShade = 273,
    kColorTrough = 274, // also behind a tool that is down
    kColorProgressFill = 275, // shades

    // Level meters
    kColorMeterEdge = 14, // shades
    kColorMeterFrame = 257, // shades
    kColorMeter = 259,
    kColorMeterClipShade = 260,
    kColorMeterNormal = 262, // shades
    kColorMeterWarning = 264, // shades
    kColorMeterCaution = 266,

    // Rulers, pins, brushes, stars and tools
    kColorRuler = 304,
    kColorRulerMark = 305, // also the ticks of sliders
    kColorPinDisabled = 369, // frame, free, chosen
    kColorPin = 372, // frame, free, chosen
    kColorBrushFrame = 375,
    kColorBrushBackground = 376,
    kColorBrushTip = 377,
    kColorBrushVariation = 378,
    kColorStarOutline = 379,
    kColorStarFilled = 380, // shades
    kColorStarEmpty = 382, // shades
    kColorToolDropMark = 384,

    kThemeColorCount = 385,

    // Custom controls, which are dark on every theme
    kColorCustomLabel = 10001, // then disabled
    kColorCustomField = 10003,
    kColorCustomFieldRim = 10004, // shades
    kColorCustomOutline = 10006, // of fields, and of buttons in all states but the normal one
    kColorCustomFieldShade = 10007, // shades
    kColorCustomText = 10009,
    kColorCustomTextShadow = 10010,
    kColorCustomButtonOutline = 10021,
    kColorCustomChosenFaceRollover = 10029, // shades, as for each face
    kColorCustomChosenFaceDown = 10031,
    kColorCustomChosenFace = 10033,
    kColorCustomFaceRolloverDown = 10035,
    kColorCustomFaceRollover = 10037,
    kColorCustomFaceDown = 10039,
    kColorCustomFace = 10041,
    kColorCustomArrow = 10043,
    kColorCustomArrowHot = 10044, // under the pointer or down
    kColorCustomArrowShadow = 10045,
};

} // namespace zylui::ui
