#include "zylui/dialogs/UI_DocumentChooserDialog.h"

#include "zylui/controls/UI_StaticImage.h"
#include "zylui/drawbot/BrushP.h"
#include "zylui/drawbot/Drawbot.h"
#include "zylui/drawbot/DrawingUtils.h"
#include "zylui/drawbot/FontP.h"
#include "zylui/drawbot/ScSaveSurfaceState.h"
#include "zylui/drawbot/TruncateString.h"
#include "zylui/themes/DefaultTheme.h"
#include "zylui/ui/KeyboardEvent.h"
#include "zylui/utility/StringUtils.h"

namespace zylui::dialogs {

using controls::TreeRowP;

bool UI_DocumentTree::UI_DoKeyboardEvent(ui::UI_Node* target, ui::KeyboardEvent const& event)
{
    return mDialog && mDialog->UI_DoKeyboardEvent(target, event);
}

bool UI_DocumentTree::Acc_GetDescription(UTF16String& description) const
{
    description = utility::LocalizeString("$$$/zylui/dialogs/OpenDocuments=Open Documents");
    return true;
}

UI_DocumentChooserDialog::UI_DocumentChooserDialog(utility::ResourceManager const* resources,
    UTF16String const& backgroundImage, PointT<float> point, RectT<float> treeRect,
    std::vector<Item>& items, drawbot::SupplierInterface const* supplier, ui::UI_Node* parent,
    ui::NodeClassFactory factory)
    : ZYLAboutDlog(resources, backgroundImage, point, L"", supplier, parent, std::move(factory),
        /*offsetFromArchive=*/false)
{
    if (!items.empty())
        ListItems_(items, treeRect);
}

void UI_DocumentChooserDialog::ListItems_(std::vector<Item> const& items, RectT<float> const& frame)
{
    constexpr float kBesideNames = 25;

    mTree = new UI_DocumentTree(this, /*numColumns=*/1, /*rowHeight=*/20);
    mTree->UI_SetLocalRectF(frame);
    mTree->SetWantsKeyboardFocus(true);
    mTree->Init(Flags<ULong32>());
    mTree->SetSupportMultipleSelections(false);
    mTree->SetSupportNoneSelected(false);
    mTree->SetColumnWidth(0, frame.Width() - kBesideNames);

    mTree->SetDrawTreeBackgroundCallback(
        mHeard.Add([this](drawbot::Drawbot* drawbot, RectT<float> rect) {
            DrawTreeBackground(drawbot, rect);
        }));
    mTree->SetDrawCellOfRowCallback(
        mHeard.Add([this](drawbot::Drawbot* drawbot, TreeRowP row, ULong32, RectT<float> cell) {
            DrawCellOfRow(drawbot, row, cell);
        }));
    mTree->SetAccessibleCellDataFunction(
        mHeard.Add([this](TreeRowP row, ULong32) { return GetItem_(row)->GetName(); }));
    mTree->SetRowsSelectionChangedCallback(mHeard.Add([this](auto const&) {
        if (GetSelectedItem())
            PeopleAnswer_(ui::UI_DialogViewContainer::kResponseOK);
    }));
    mTree->SetRowSingleClickUpCallback( // also on the row that is selected already
        mHeard.Add([this](TreeRowP const& row, auto&&...) {
            if (row)
                PeopleAnswer_(ui::UI_DialogViewContainer::kResponseOK);
        }));

    for (Item const& item : items)
        mItems[mTree->CreateAndAppendRow(nullptr, /*noLayout=*/true, /*isOpen=*/true)] = item;
    mTree->SortTree();
    mTree->SelectRow(mTree->GetOpenedRow(0), /*exclusive=*/true, /*silent=*/true,
        /*clearCellSelection=*/true);
    SetCustomChildNode(mTree);
}

UI_DocumentChooserDialog::Item UI_DocumentChooserDialog::GetItem_(TreeRowP const& row) const
{
    auto const found = mItems.find(row);
    return found == mItems.end() ? nullptr : found->second;
}

UI_DocumentChooserDialog::Item UI_DocumentChooserDialog::GetSelectedItem() const
{
    return mTree ? GetItem_(mTree->GetLastSelectedRow()) : nullptr;
}

// Input

// A press beside the list leaves it open.
bool UI_DocumentChooserDialog::UI_DoMouseEvent(ui::UI_Node* target, ui::MouseEvent const& event)
{
    return UI_Dialog::UI_DoMouseEvent(target, event);
}

void UI_DocumentChooserDialog::MoveOn_(bool forward)
{
    TreeRowP const selected = mTree->GetLastSelectedRow();
    TreeRowP const current = selected ? selected : mTree->GetOpenedRow(0);
    TreeRowP next =
        forward ? mTree->GetNextOpenedRow(current) : mTree->GetPreviousOpenedRow(current);
    if (!next)
        next = mTree->GetOpenedRow(forward ? 0 : mTree->CountRows(false) - 1);
    if (!next)
        return;
    mTree->ScrollRowIntoView(next, /*alignTop=*/false, 0);
    mTree->SelectRow(next, /*exclusive=*/true, /*silent=*/true, /*clearCellSelection=*/true);
}

bool UI_DocumentChooserDialog::UI_DoKeyboardEvent(
    ui::UI_Node* target, ui::KeyboardEvent const& event)
{
    if (event.IsActionKeyUp() && event.CompareCode(ui::kKeyCodeControl)) {
        PeopleAnswer_(ui::UI_DialogViewContainer::kResponseOK);
        return true;
    }
    if (event.IsActionKeyDown() && event.CompareCode(ui::kKeyCodeEsc)) { // with Control held
        OnEscapeKey();
        return true;
    }
    if (!mTree || !event.IsActionKeyDown() || !event.CompareCode(ui::kKeyCodeTab))
        return UI_Dialog::UI_DoKeyboardEvent(target, event);
    MoveOn_(/*forward=*/!event.GetModKey().IsSet(ui::kModKeyShift));
    return true;
}

void UI_DocumentChooserDialog::OnReturnKey() { }

void UI_DocumentChooserDialog::ActivationChanged(WindowActivation activation)
{
    if (activation == kWindowDeactivated) {
        if (!IsClosed()) // else people are leaving it with their choice
            DefaultCloseCancel();
    } else if (mTree)
        mTree->UI_GainKeyboardFocus(ui::kFocusRestored);
}

// Drawing

void UI_DocumentChooserDialog::DrawTreeBackground(
    drawbot::Drawbot* drawbot, RectT<float> rect) const
{
    drawbot::ColorRGBA color = ui::GetColor(ui::kColorList);
    color.SetAlpha(0.25f);
    utils::DrawRect(drawbot, rect, color);
}

void UI_DocumentChooserDialog::DrawCellOfRow(
    drawbot::Drawbot* drawbot, TreeRowP const& row, RectT<float> const& cell) const
{
    constexpr float kFontSize = 11;
    constexpr float kBelowBaseline = 6;

    Item const item = GetItem_(row);
    if (!item)
        return;
    auto* const surface = drawbot->GetSurface();
    drawbot::ScSaveSurfaceState const saved(surface);
    UI_ClipToRect(cell, drawbot);
    surface->SetAntiAliasPolicy(drawbot::kAntiAliasHigh);

    bool const isSelected = mTree->IsRowSelected(row);
    PointT<float> origin(cell.Left(), cell.Bottom() - kBelowBaseline);
    if (auto const icon = isSelected ? item->GetIconSelected() : item->GetIcon()) {
        controls::UI_StaticImage::Draw(
            *icon, /*alpha=*/1, drawbot, cell.GetOrigin() + item->GetIconOffset());
        origin.x += static_cast<float>(icon->GetWidth()) + 2 * item->GetIconOffset().x;
    }
    drawbot::FontP const font(
        drawbot->GetSupplier(), ui::GetFontName(0).c_str(), isSelected ? L"Bold" : L"", kFontSize);
    UTF16String const name = drawbot::TruncateString(
        font, item->GetName().c_str(), drawbot::kTruncateEndEllipsis, cell.Right() - origin.x);
    surface->DrawString(
        drawbot::BrushP(drawbot->GetSupplier(), mTree->GetThemeColor(ui::kColorText)), font,
        name.c_str(), origin, drawbot::kTextLeft, drawbot::kTruncateNone, 0);
}

} // namespace zylui::dialogs
