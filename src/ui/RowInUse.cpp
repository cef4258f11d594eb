#include "RowInUse.h"

#include "Routing.h"

namespace zylui::ui {

using zylcore::utility::HoldIfCounted;

RowInUse::RowInUse(boost::intrusive_ptr<UI_Node> node, PointT<float> const& onScreen)
{
    for (; node && !mRow; node = HoldIfCounted(node->UI_GetParentNode())) {
        if (auto* const rows = dynamic_cast<UI_RowsView*>(node.get()))
            mRow = rows->KnowRow_(node->UI_GlobalToLocalF(onScreen));
        if (mRow)
            mRows = node.get();
    }
    if (mRows && mRow->IsThere()) // owners who are asked what it says may take all away
        mOrigin = mRow->GetOrigin();
}

std::array<RowInUse, 2>& RowInUse::GetAll()
{
    static auto& rows = *new std::array<RowInUse, 2>;
    return rows;
}

void RowInUse::FindAllAgain(UI_Node const& rows)
{
    for (RowInUse& row : GetAll()) {
        if (row.GetRows() == &rows)
            row.FindAgain();
    }
}

void RowInUse::HearTyped(UTF16String const& text)
{
    for (RowInUse const& row : GetAll()) {
        if (row.GetRows())
            row.mRow->HearTyped(text);
    }
}

void RowInUse::ForgetDead()
{
    for (RowInUse& row : GetAll()) {
        if (row.mRow && !row.GetRows())
            row = {};
    }
}

void RowInUse::FindAgain()
{
    auto const row = mRow;
    mIsAnother = mIsAnother || !row->IsThere();
    row->FindAgain();
}

bool RowInUse::HasGone() const
{
    return mRows && (mIsAnother || !mRow->IsThere());
}

bool RowInUse::IsElsewhere() const
{
    return HasGone() || (mRows && mRow->GetOrigin() != mOrigin);
}

std::optional<PointT<float>> RowInUse::Follow(bool bringsIntoView)
{
    auto const rows = HoldIfCounted(mRows.Get());
    if (!rows || !IsInATree(*rows))
        return std::nullopt;
    if (HasGone()) // what lay in it goes, too, and what lies in the next one comes
        rows->UI_UpdateNow(Flags<ULong32>(UI_Node::kUpdateWindowNow));
    FindAgain();
    mIsAnother = false;
    auto const row = mRow;
    if (row->IsThere() && bringsIntoView && row->GetOrigin() != mOrigin)
        row->BringIntoView();
    if (!row->IsThere())
        return std::nullopt;
    PointT<float> const last = std::exchange(mOrigin, row->GetOrigin());
    return mOrigin - last;
}

} // namespace zylui::ui
