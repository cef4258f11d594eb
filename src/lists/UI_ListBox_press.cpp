#include "controls/ButtonInputCapture.h"
#include "ui/CaptureKeeper.h"
#include "ui/Routing.h"
#include "zylui/controls/UI_Checkbox.h"
#include "zylui/lists/UI_ListBox.h"
#include "zylui/ui/OS_Input.h"

namespace zylui::controls {

using ui::CaptureKeeper;

// A press on the check box of an item that has gone, since the owner fills the list anew. It goes
// on in the item that says the same, as soon as it is seen or people go on, or else ends.
class UI_ListBox::HeldBox : public ui::InputCapture {
public:
    HeldBox(UI_ListBox& list, ui::MouseEvent const& press, UTF16String const& text)
        : InputCapture(&list, press)
        , mList(list)
        , mText(text)
    {
    }

    boost::intrusive_ptr<ButtonInputCapture> GoOn()
    {
        auto& captures = CaptureKeeper::Get();
        ItemP const item = mList.FindOnly(mText);
        auto const box = item ? item->mCheckbox : nullptr;
        if (!box || !box->UI_IsEnabled()) {
            captures.End(this, /*cancel=*/true);
            return nullptr;
        }
        PointT<float> const mouse(ui::GetGlobalMousePosition());
        boost::intrusive_ptr<ButtonInputCapture> const next(new ButtonInputCapture(
            box.get(), GetInitialMouseEvent(), box->UI_HitTest(box->UI_GlobalToLocalF(mouse))));
        captures.Begin<InputCapture>(CaptureKeeper::kMouse, next);
        return captures.FindActive<InputCapture>(CaptureKeeper::kMouse) == next ? next : nullptr;
    }

    bool DoMouseEvent(ui::MouseEvent const& event) override
    {
        if (event.IsAction(ui::PointerEvent::kActionMouseOver))
            return false;
        auto const next = GoOn();
        if (!next)
            return false;
        ui::MouseEvent inBox(event);
        inBox.SetPosition(ui::ConvertPoint(event.GetPosition(), mList, *next->GetNode()));
        return next->DoMouseEvent(inBox);
    }

private:
    UI_ListBox& mList; // the capture's node
    UTF16String const mText;
};

UI_ListBox::ItemP UI_ListBox::FindOnly(UTF16String const& text) const
{
    ItemP found;
    for (Place i = 0; i < mItems.size(); ++i) {
        if (GetText(i) != text)
            continue;
        if (found)
            return nullptr;
        found = mItems[i];
    }
    return found;
}

void UI_ListBox::RememberHeldBox()
{
    if (!mItems.empty())
        GoOnWithHeldBox(); // the owner fills the list once more
    auto& captures = CaptureKeeper::Get();
    boost::intrusive_ptr const press(dynamic_cast<ButtonInputCapture*>(
        captures.FindActive<ui::InputCapture>(CaptureKeeper::kMouse)));
    ItemP const item =
        press ? dynamic_cast<UI_ListBoxItem*>(press->GetNode()->UI_GetParentNode()) : nullptr;
    if (!item || item->mCheckbox != press->GetNode())
        return;
    if (!press->HasBegun())
        return; // an owner who fills the list when he hears of a press would do so for ever
    Place const place = Find(item);
    if (place != kNoPlace && FindOnly(GetText(place)) == item)
        captures.Begin<ui::InputCapture>(
            CaptureKeeper::kMouse, new HeldBox(*this, press->GetPress(), GetText(place)));
}

void UI_ListBox::GoOnWithHeldBox()
{
    boost::intrusive_ptr const held(dynamic_cast<HeldBox*>(
        CaptureKeeper::Get().FindActive<ui::InputCapture>(CaptureKeeper::kMouse)));
    if (held && held->GetNode() == this)
        held->GoOn();
}

} // namespace zylui::controls
