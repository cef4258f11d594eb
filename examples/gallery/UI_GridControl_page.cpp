#include "Gallery.h"
#include "zylui/controls/UI_StaticText.h"
#include "zylui/drawbot/DrawingUtils.h"
#include "zylui/lists/DrawListBox.h"
#include "zylui/lists/UI_GridControl.h"
#include "zylui/themes/DefaultTheme.h"
#include "zylui/ui/KeyboardEvent.h"

namespace gallery {

using namespace zylui;
using namespace zylui::controls;

namespace {

struct Swatch {
    wchar_t const* name;
    unsigned color; // 0xRRGGBB
};

// The grid points to these, in an order of its own.
Swatch kSwatches[] = {
    {L"Brick", 0xA8442E},
    {L"Coral", 0xF0785A},
    {L"Salmon", 0xF3A58C},
    {L"Amber", 0xF2A522},
    {L"Sand", 0xE0C48E},
    {L"Straw", 0xE6D15A},
    {L"Lime", 0xB4CC3C},
    {L"Moss", 0x74863A},
    {L"Fern", 0x4F9A4C},
    {L"Mint", 0x8FD3AE},
    {L"Teal", 0x1F8A85},
    {L"Lagoon", 0x36B3C2},
    {L"Sky", 0x7CBDEB},
    {L"Steel", 0x5D82A3},
    {L"Cobalt", 0x2B5CB8},
    {L"Navy", 0x24345E},
    {L"Lilac", 0xB79BE0},
    {L"Plum", 0x7B3F7D},
    {L"Orchid", 0xCF6CC0},
    {L"Raspberry", 0xC22E62},
    {L"Blush", 0xF0B6C4},
    {L"Cocoa", 0x6B4A38},
    {L"Clay", 0xB07C5C},
    {L"Linen", 0xEBE3D5},
    {L"Pearl", 0xD3D6DA},
    {L"Ash", 0x9A9FA5},
    {L"Slate", 0x5A636D},
    {L"Coal", 0x2B2E33},
};

drawbot::ColorRGBA ToColor(unsigned color)
{
    auto const channel = [color](
                             int shift) { return static_cast<float>(color >> shift & 0xFF) / 255; };
    return {channel(16), channel(8), channel(0), 1};
}

class SwatchGrid : public UI_GridControl {
public:
    explicit SwatchGrid(UI_StaticText& line)
        : UI_GridControl(/*cellWidth=*/91, /*cellHeight=*/76, /*dragReorder=*/true)
        , mLine(line)
    {
        for (Swatch& swatch : kSwatches)
            AddItem(&swatch);
        SetWantsKeyboardFocus(true);
        SetAccessibleRole(accessibility::kRoleList);
    }

    bool UI_DoKeyboardEvent(ui::UI_Node* target, ui::KeyboardEvent const& event) override
    {
        auto const isKey = [&event](ui::KeyboardCodeValue key) { return event.CompareCode(key); };
        int const step = isKey(ui::kKeyCodeLeftArrow) ? -1
            : isKey(ui::kKeyCodeRightArrow)           ? 1
            : isKey(ui::kKeyCodeUpArrow)              ? -GetNumCols()
            : isKey(ui::kKeyCodeDownArrow)            ? GetNumCols()
                                                      : 0;
        if (step == 0 || !event.IsActionKeyDown())
            return UI_GridControl::UI_DoKeyboardEvent(target, event);
        int position = 1;
        while (position < GetNumItems() && GetSwatch(position) != mPressed)
            ++position;
        if (GetSwatch(position + step)) {
            Choose(position + step);
            MakeCellVisible(position + step);
        }
        return true;
    }

    // Screen readers
    bool Acc_GetName(UTF16String& name) const override
    {
        name = L"Colours";
        return true;
    }
    bool Acc_GetValue(UTF16String& value) const override
    {
        value = mPressed ? mPressed->name : L"";
        return true;
    }

    void UI_Draw(drawbot::Drawbot* drawbot) const override
    {
        RectT<float> const rect = UI_GetLocalRectF(false);
        DrawListBoxBackground(drawbot, UI_GetCurrentTheme(), rect);
        UI_GridControl::UI_Draw(drawbot);
        DrawListBoxFrame(drawbot, UI_GetCurrentTheme(), rect,
            UI_HasKeyboardFocus(/*leafOnly=*/false),
            /*framed=*/true);
    }

private:
    void DrawCell(drawbot::Drawbot* drawbot, RectT<float> cell, int position) const override
    {
        constexpr float kRadius = 4;
        constexpr float kNameHeight = 16;

        Swatch const* const swatch = GetSwatch(position);
        cell = InsetRect(cell, 3.f);
        if (swatch == mPressed)
            utils::DrawRoundedFill(
                drawbot, cell, ui::GetColor(ui::kColorListSelection), kRadius, utils::kAllEdges);
        cell = InsetRect(cell, 5.f);
        utils::DrawRoundedFill(drawbot, RectT<float>(cell).SetHeight(cell.Height() - kNameHeight),
            ToColor(swatch->color), kRadius, utils::kAllEdges);
        utils::DrawString(drawbot, ui::GetFontName(0), ui::GetColor(ui::kColorListText),
            swatch->name, {cell.Left(), cell.Bottom() - kNameHeight + 2, cell.Width(), kNameHeight},
            DefaultTextSize(), drawbot::kTextCenter, drawbot::kTruncateEndEllipsis,
            /*displayMnemonics=*/false, /*allowMnemonics=*/false, utils::kNoMnemonic,
            /*fontStyle=*/L"");
    }

    void OnLButtonDown(int position, PointT<float> const&) override
    {
        UI_GainKeyboardFocus(ui::kFocusMouse);
        Choose(position);
    }

    void Choose(int position)
    {
        mPressed = GetSwatch(position);
        mLine.SetValue(mPressed ? mPressed->name : L"");
        UI_InvalidateAll();
    }

    void GridOrderChanged() override
    {
        for (int position = 1; position <= GetNumItems(); ++position) {
            if (GetSwatch(position) == mPressed)
                mLine.SetValue(mPressed->name + (L" is now number " + std::to_wstring(position)));
        }
    }

    Swatch const* GetSwatch(int position) const // null beside the cells
    {
        return static_cast<Swatch const*>(GetCellData(position));
    }

    UI_StaticText& mLine;
    Swatch const* mPressed = &kSwatches[2];
};

} // namespace

void FillGridPage(ui::UI_SubView& page)
{
    PlaceCaption(page, 12, L"Colours to drag into order");
    auto& line = Place<UI_StaticText>(page, {24, 488, 552, 16});
    line.UI_SetLayoutBinding(Flags<unsigned char>(line.kBindTopEdge | line.kBindBottomEdge));
    line.SetValue(L"Press a colour, or drag it to another place");
    auto& grid = Place<SwatchGrid>(page, {24, 44, 552, 436}, line);
    grid.UI_SetLayoutBinding(Flags<unsigned char>(grid.kBindRightEdge | grid.kBindBottomEdge));
}

} // namespace gallery
