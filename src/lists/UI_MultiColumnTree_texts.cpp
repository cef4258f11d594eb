#include "zylcore/text/Convert.h"
#include "zylcore/text/Text.h"
#include "zylui/drawbot/DrawingUtils.h"
#include "zylui/lists/UI_MultiColumnTree.h"
#include "zylui/themes/DefaultTheme.h"

#include <ostream>

namespace zylui::controls {

// What a row sorts by, and is found by when people type

UTF16String UI_MultiColumnTree::GetCellSortData(TreeRowP row, ULong32 column)
{
    if (mSorting == 0)
        return AskForSortText_(row, column);
    SortTexts_& texts = mSortTexts[column];
    auto found = texts.find(row.get());
    if (found == texts.end())
        found = texts.emplace(row.get(), AskForSortText_(row, column)).first;
    return found->second;
}

UTF16String UI_MultiColumnTree::AskForSortText_(TreeRowP const& row, ULong32 column) const
{
    return CallFunction(mHooks->getSortText, row, column);
}

UTF16String UI_MultiColumnTree::GetAccessibleCellData(TreeRowP row, ULong32 column) const
{
    return CallFunction(mHooks->getAccessibleText, row, column);
}

// The dump, for people who look for errors

namespace {

void Write(std::ostream& out, UTF16String const& text)
{
    out << zylcore::utility::UTF16to8(text) << std::flush;
}

} // namespace

void UI_MultiColumnTree::DumpDataToStream(std::ostream& out, UTF16String const& separator)
{
    auto const& getText = mHooks->getTextToDump;
    if (!getText || !*getText)
        return;
    TreeRows const rows = mRows;
    for (auto const& row : rows)
        RecursivelyDumpDataOfRow(out, row, 0, separator);
}

void UI_MultiColumnTree::RecursivelyDumpDataOfRow(
    std::ostream& out, TreeRowP row, ULong32 depth, UTF16String const& separator)
{
    UTF16String const lineEnding = zylcore::utility::GetLineEnding(0);
    std::vector<std::pair<TreeRowP, ULong32>> next{{row, depth}}; // the last one first
    while (!next.empty()) {
        std::tie(row, depth) = next.back();
        next.pop_back();
        out << std::string(depth, '\t');
        for (ULong32 column = 0; column < GetNumberOfColumns(); ++column)
            Write(out, CallFunction(mHooks->getTextToDump, row, column) + separator);
        Write(out, lineEnding);

        auto const getChildText = mHooks->getCustomChildTextToDump;
        if (row->HasCustomChild() && getChildText && *getChildText) {
            Write(out, CallFunction(getChildText, row) + lineEnding);
            continue;
        }
        RowSequence const& children = row->GetChildRows();
        for (auto child = children.rbegin(); child != children.rend(); ++child)
            next.emplace_back(*child, depth + 1);
    }
}

// The texts of cells

void UI_MultiColumnTree::DrawCellString(drawbot::Drawbot* drawbot,
    boost::intrusive_ptr<ui::Theme> theme, RectT<float> rect, UTF16String const& text,
    ui::UI_Color colorId, UTF16String const& fontStyle)
{
    ui::Theme const& look = ui::ThemeOrDefault(theme);
    DrawCellString(drawbot, rect, text, look.GetColor(colorId), GetCellTextFontSize(),
        GetCellTextLeftInset(), look.GetFontName(0), fontStyle, drawbot::kTextLeft,
        drawbot::kTruncateEndEllipsis);
}

void UI_MultiColumnTree::DrawCellString(drawbot::Drawbot* drawbot, RectT<float> const& rect,
    UTF16String const& text, drawbot::ColorRGBA const& color, float fontSize, float leftInset,
    UTF16String const& fontName, UTF16String const& fontStyle, drawbot::TextAlignment alignment,
    drawbot::TextTruncation truncation)
{
    drawbot::ScSaveSurfaceState const saved(drawbot->GetSurface());
    drawbot->GetSurface()->SetAntiAliasPolicy(drawbot::kAntiAliasNormal);
    if (truncation == drawbot::kTruncateNone || text.find(L'\n') != text.npos)
        UI_ClipToRect(rect, drawbot); // or it would go on over the next cells
    utils::DrawString(drawbot, fontName.empty() ? ui::Theme::Get().GetFontName(0) : fontName, color,
        text.c_str(), RectT<float>(rect).InsetByEdges(leftInset, 0, 0, 0), fontSize, alignment,
        truncation,
        /*displayMnemonics=*/false, /*allowMnemonics=*/false, utils::kNoMnemonic,
        fontStyle.c_str());
}

} // namespace zylui::controls
