#include "controls/SuppliedPicture.h"
#include "zylui/controls/UI_StaticImage.h"
#include "zylui/drawbot/DrawingUtils.h"
#include "zylui/drawbot/FontP.h"
#include "zylui/lists/UI_MultiColumnTree.h"
#include "zylui/lists/UI_MultiColumnTreeHeaderRow.h"
#include "zylui/themes/DefaultTheme.h"
#include "zylui/ui/UI_NodeManager.h"

namespace zylui::controls {

using namespace drawbot;

namespace {

constexpr float kTitleSize = 11;
constexpr float kTitleInset = 5;
constexpr float kArrowInset = 2;
constexpr float kDropLine = 3;

void DrawVerticalLine(
    Drawbot* drawbot, float x, float top, float bottom, ColorRGBA const& color, float width)
{
    PathP path(drawbot->GetSupplier());
    path->MoveTo(PointT<float>(x, top));
    path->LineTo(PointT<float>(x, bottom));
    drawbot->GetSurface()->StrokePath(PenP(drawbot->GetSupplier(), color, width), path);
}

} // namespace

// Beside the triangles, as that of the rows at the top level
float UI_MultiColumnTreeHeaderRow::GetIndent_(ULong32 columnID) const
{
    UI_MultiColumnTree const* const tree = GetParentTree();
    bool const hasTriangles = tree && tree->GetAllowChildren()
        && GetColumnAt(tree->GetDrawSpinnerBeforeColumn()) == columnID;
    return hasTriangles ? tree->GetDefaultHierarchyIndent() : 0;
}

float UI_MultiColumnTreeHeaderRow::MeasureTitle_(UTF16String const& title) const
{
    constexpr float kArrow = 14;

    SupplierInterface const* const own = UI_GetDrawSupplier();
    FontP const font(own ? own : ui::UI_NodeManager::GetConst()->GetOSDrawSupplier(),
        ui::GetFontName(0).c_str(), /*styleName=*/nullptr, kTitleSize);
    return font->MeasureStringWidth(title.c_str(), -1) + 2 * kTitleInset + kArrow;
}

void UI_MultiColumnTreeHeaderRow::UI_Draw(Drawbot* drawbot) const
{
    ScSaveSurfaceState const saved(drawbot->GetSurface());
    drawbot->GetSurface()->SetAntiAliasPolicy(kAntiAliasNormal);
    float const height = UI_GetLocalRectF(false).Height();
    DrawFace_(drawbot);
    FindColumn_([&](ULong32 columnID, float left, float right) {
        DrawColumn_(columnID, {left, 0, right - left, height}, drawbot);
        return false;
    });
    UI_Node::UI_Draw(drawbot); // what hosts put beside the titles
    if (mColumnBeingDragged != kInvalidColumnID)
        DrawDraggedColumn_(drawbot);
}

void UI_MultiColumnTreeHeaderRow::DrawFace_(Drawbot* drawbot) const
{
    constexpr int kUpwards = 90;

    RectT<float> const bounds = UI_GetLocalRectF(false);
    utils::DrawGradient(drawbot, InsetRect(bounds, 1.f), GetMappedColor_(ui::kColorHeaderRim),
        GetMappedColor_(ui::kColorHeaderRim + 1), 0.39f, kUpwards);
    utils::DrawGradient(drawbot, InsetRect(bounds, 2.f), GetMappedColor_(ui::kColorHeader),
        GetMappedColor_(ui::kColorHeader + 1), 0.41f, kUpwards);
    utils::DrawLineRect(drawbot, {0, bounds.Bottom() - kTreeLine, bounds.Width(), kTreeLine},
        GetMappedColor_(ui::kColorHeaderFoot));
}

// The title stands above the texts, and the arrow where they end.
void UI_MultiColumnTreeHeaderRow::DrawColumn_(
    ULong32 columnID, RectT<float> const& rect, Drawbot* drawbot) const
{
    Column_ const& column = mColumns.at(columnID);
    bool const hasArrow = mShowSortIndicator && columnID == mSortColumn;
    bool const isAtRight = column.alignment == kTextRight;
    float const arrowWidth = hasArrow ? DrawSortArrow_(rect, isAtRight, drawbot) : 0;
    float const left = kTreeLine + kTitleInset + GetIndent_(columnID);
    {
        ScSaveSurfaceState const saved(drawbot->GetSurface());
        UI_ClipToRect(rect, drawbot);
        utils::DrawTextWithShadow(drawbot, ui::GetFontName(0),
            GetMappedColor_(ui::kColorHeaderTitle), GetMappedColor_(ui::kColorHeaderTitleShadow),
            column.name.c_str(),
            RectT<float>(rect).InsetByEdges(
                isAtRight ? arrowWidth : left, 0, isAtRight ? kTitleInset : arrowWidth, 0),
            kTitleSize, UI_GetCurrentTheme()->GetTextShadowOffset(), column.alignment,
            kTruncateEndEllipsis, /*allowMnemonics=*/false, /*displayMnemonics=*/false,
            utils::kNoMnemonic, /*fontStyle=*/nullptr);
    }
    if (std::count(mHiddenSeparators.begin(), mHiddenSeparators.end(), columnID) == 0)
        DrawSeparator_(rect.Right(), drawbot);
}

float UI_MultiColumnTreeHeaderRow::DrawSortArrow_(
    RectT<float> const& rect, bool atLeft, Drawbot* drawbot) const
{
    ImageInterface const* const image = GetIcon(*this, UI_GetDrawSupplier(),
        mSortAscending ? "SP_SortArrowUp_14x8_N" : "SP_SortArrow_14x8_N");
    if (!image)
        return 0;
    PointT<float> const size(
        static_cast<float>(image->GetWidth()), static_cast<float>(image->GetHeight()));
    float const x =
        atLeft ? rect.Left() + kTreeLine + kArrowInset : rect.Right() - size.x - kArrowInset;
    UI_StaticImage::Draw(
        *image, /*alpha=*/1, drawbot, {x, std::max(0.f, (rect.Height() - size.y) / 2)});
    return size.x;
}

void UI_MultiColumnTreeHeaderRow::DrawSeparator_(float x, Drawbot* drawbot) const
{
    float const bottom = UI_GetLocalRectF(false).Height() - 4;
    for (float const offset : {-kTreeLine, kTreeLine})
        DrawVerticalLine(drawbot, x + kTreeLine / 2 + offset, 5, bottom,
            GetMappedColor_(ui::kColorHeaderSeparatorLight), kTreeLine);
    DrawVerticalLine(drawbot, x + kTreeLine / 2, 5, bottom,
        GetMappedColor_(ui::kColorHeaderSeparator), kTreeLine);
}

void UI_MultiColumnTreeHeaderRow::DrawDraggedColumn_(Drawbot* drawbot) const
{
    constexpr float kFrame = 3;

    float const height = UI_GetLocalRectF(false).Height();
    Long32 const place = GetDropPlace_(mColumnBeingDragged, mDragPosition);
    if (place != kStay_) {
        RectT<float> const last = GetColumnRect(mColumnOrder.back());
        ULong32 const next = GetColumnAt(static_cast<ULong32>(place));
        float const x = next ? GetColumnRect(next).Left() : last.Right();
        DrawVerticalLine(drawbot, x + kTreeLine / 2, 5, height - 4,
            GetMappedColor_(ui::kColorHeaderDropMark), kDropLine);
    }
    RectT<float> const rect(
        mDragPosition - mDragOffset, 0, GetColumnWidth(mColumnBeingDragged), height);
    utils::DrawRect(drawbot, rect, GetMappedColor_(ui::kColorHeaderDraggedColumn));
    // Beside the column, but no higher than the row
    RectT<float> const framed(rect.Left(), kFrame, rect.Width(), height - 2 * kFrame);
    utils::DrawOutline(drawbot, InsetRect(framed, -kFrame / 2),
        GetMappedColor_(ui::kColorHeaderDraggedColumnFrame), /*radius=*/0, utils::kAllEdges,
        kFrame);
}

} // namespace zylui::controls
