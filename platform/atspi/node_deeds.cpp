// What readers do to an object in place of people, and where these type

#include "platform/atspi/accessible.h"
#include "platform/atspi/node.h"
#include "platform/base/rects.h"
#include "platform/user/window_internal.h"

#include <algorithm>

namespace platform {
namespace {

// Carries out what a reader asks of an object, and finds where its text lies on the screen.
// Changes pass through Do, which queues them with Post and checks the node again when they run.
// GetEdit decides the way for text: the edit that has the keys gets messages as if somebody typed,
// and without one ReplaceText rewrites the object's whole value. GetTextPlace answers at once.
bool IsEdit(Window const& window)
{
    return window.type && window.type->procedure == EditProcedure;
}

} // namespace

// Climbs to the nearest node with a window of its own and asks whether that is disabled. If the
// climb finds none, the answer is false.
bool Node::IsBehindDialog()
{
    Ref<Node> node = this;
    while (node && !node->mWindow)
        node = node->GetParent();
    return node && !IsWindowEnabled(node->mWindow);
}

// Behind a modal dialog readers change as little as people do.
void Node::Do(std::function<void()> deed)
{
    // The deeds capture a bare this, so self has to keep the node until they have run. Both checks
    // wait until then, since a dialog may open in between.
    Post([self = Ref<Node>(this), deed = std::move(deed)] {
        if (self->mObject && !self->IsBehindDialog())
            deed();
    });
}

void Node::Act()
{
    Do([this] { mObject->accDoDefaultAction(MakeID(mChild)); });
}

void Node::Select(LONG flags)
{
    Do([this, flags] { mObject->accSelect(flags, MakeID(mChild)); });
}

void Node::SetText(std::wstring const& text)
{
    Do([this, text] { mObject->put_accValue(MakeID(mChild), std::wstring(text).data()); });
}

// Where people type

HWND Node::GetEdit() const
{
    auto* const target = focused == this ? GetFocus() : nullptr;
    auto const window = FindWindow(target);
    return window && IsEdit(*window) ? target : nullptr;
}

void Node::SelectText(std::size_t start, std::size_t end)
{
    Do([this, start, end] { SendMessageW(GetEdit(), EM_SETSEL, start, static_cast<LPARAM>(end)); });
}

// Of a password nobody knows the rest, so it can only be changed where people would type.
void Node::ReplaceText(std::size_t start, std::size_t end, std::wstring const& text)
{
    Do([this, start, end, text] {
        auto const state = AskNumber(&IAccessible::get_accState);
        // The state is read when the deed runs, so a text that was locked meanwhile stays as it
        // is.
        if (state & (STATE_SYSTEM_READONLY | STATE_SYSTEM_UNAVAILABLE))
            return;
        if (auto* const edit = GetEdit()) {
            SendMessageW(edit, EM_SETSEL, start, static_cast<LPARAM>(end));
            SendMessageW(edit, EM_REPLACESEL, TRUE, reinterpret_cast<LPARAM>(text.c_str()));
        } else if (!(state & STATE_SYSTEM_PROTECTED)) {
            // Replacing 2 to 4 of "abcdef" with "X" writes back "abXef". The start is clamped
            // because replace throws beyond the end. A password reads as empty here, so writing it
            // back would wipe out the rest.
            auto whole = ReadText();
            whole.replace(std::min(start, whole.size()), end - start, text);
            mObject->put_accValue(MakeID(mChild), whole.data());
        }
    });
}

RECT Node::GetTextPlace(std::size_t start, std::size_t end) const
{
    auto* const edit = GetEdit();
    if (!edit)
        return GetPlace();
    auto const find = [&](std::size_t at) {
        auto const found = SendMessageW(edit, EM_POSFROMCHAR, at, 0);
        return POINT{GET_X_LPARAM(found), GET_Y_LPARAM(found)};
    };
    RECT area = {};
    SendMessageW(edit, EM_GETRECT, 0, reinterpret_cast<LPARAM>(&area));
    auto const length = static_cast<std::size_t>(SendMessageW(edit, WM_GETTEXTLENGTH, 0, 0));
    auto const lines = static_cast<int>(SendMessageW(edit, EM_LINEFROMCHAR, length, 0));
    // With four lines the last has index 3, so a distance of 60 between the first and the last
    // gives 20 for each. A single line takes the height of the text area.
    int const height = lines > 0 ? (find(length).y - find(0).y) / lines : GetHeight(area);
    auto const first = find(start), last = find(end - 1), next = find(end);
    auto const [left, right] = std::minmax({first.x, next.y == last.y ? next.x : last.x}); // Hebrew
    RECT place = {left, first.y, right, last.y + height};
    if (last.y != first.y) { // over all of the lines
        place.left = area.left;
        place.right = area.right;
    }
    // A range that ends at a line break may have no width, so it gets at least one pixel.
    place.right = std::max(place.right, place.left + 1);
    MapWindowPoints(edit, nullptr, reinterpret_cast<POINT*>(&place), 2);
    return place;
}

} // namespace platform
