#include "support/NodeTest.h"
#include "zylui/ui/NodeAccessibility.h"

#include <gmock/gmock.h>

#include <limits>

namespace zylui::ui {

using namespace accessibility;
using ::testing::ElementsAre;

namespace {

// What an assistive program does: it has nothing but the system's interfaces.

using Object = boost::intrusive_ptr<IAccessible>;

Object GetObject(HWND window, LONG id = OBJID_CLIENT)
{
    IAccessible* object = nullptr;
    AccessibleObjectFromWindow(
        window, static_cast<DWORD>(id), IID_IAccessible, reinterpret_cast<void**>(&object));
    return {object, false};
}

VARIANT ID(LONG id)
{
    VARIANT variant = {};
    variant.vt = VT_I4;
    variant.lVal = id;
    return variant;
}

std::wstring GetName(IAccessible& object, LONG child = CHILDID_SELF)
{
    BSTR text = nullptr;
    if (object.get_accName(ID(child), &text) != S_OK)
        return L"(none)";
    std::wstring const name(text);
    SysFreeString(text);
    return name;
}

// The name of an object, or a child id; gives back what the variant holds.
std::wstring ReadAndClear(VARIANT& variant)
{
    std::wstring text = L"(empty)";
    if (variant.vt == VT_I4)
        text = std::to_wstring(variant.lVal);
    else if (variant.vt == VT_DISPATCH)
        text = GetName(static_cast<IAccessible&>(*variant.pdispVal));
    VariantClear(&variant);
    return text;
}

std::wstring Navigate(IAccessible& object, LONG direction, LONG start = CHILDID_SELF)
{
    VARIANT end = {};
    object.accNavigate(direction, ID(start), &end);
    return ReadAndClear(end);
}

class Field : public UI_SubView {
public:
    explicit Field(char const* name) { UI_SetNodeID(name); }

    bool Acc_IsAccessible() const override { return true; }
    bool Acc_GetRole(Role& role) const override
    {
        role = kRoleText;
        return true;
    }
    bool Acc_GetState(Flags<ULong32>& state) const override
    {
        UI_SubView::Acc_GetState(state);
        if (readOnly)
            state.Set(kAccStateReadOnly);
        return true;
    }
    bool Acc_GetValue(UTF16String& text) const override
    {
        text = value;
        return true;
    }
    bool Acc_PutValue(UTF16String const& text) override
    {
        if (readOnly)
            return false;
        value = text;
        return true;
    }
    bool Acc_IsSelected(bool& isSelected) const override
    {
        isSelected = selected;
        return true;
    }
    bool Acc_DoDefaultAction() override { throw std::runtime_error("no action"); }
    void CreateAccessibilityProxy(PlatformAccessibilityProxy& proxy) override
    {
        if (!hidden)
            UI_SubView::CreateAccessibilityProxy(proxy);
    }

    UTF16String value;
    bool readOnly = false;
    bool selected = false;
    bool hidden = false;
};

class NodeAccessibilityTest : public NodeTest {
protected:
    TestWindow window;
    boost::intrusive_ptr<UI_SubView> panel = Add(window, {0, 0, 200, 200});
    boost::intrusive_ptr<Field> first = Add<Field>(*panel, {0, 0, 50, 20}, "first");
    boost::intrusive_ptr<Field> second = Add<Field>(*panel, {0, 30, 50, 20}, "second");
    boost::intrusive_ptr<Field> third = Add<Field>(*panel, {0, 60, 50, 20}, "third");
    Object const root = GetObject(window.GetPlatformWindow());
};

} // namespace

TEST_F(NodeAccessibilityTest, AnswersForTheWindowAndWhatIsInIt)
{
    LONG count = 0;
    EXPECT_EQ(root->get_accChildCount(&count), S_OK);
    EXPECT_EQ(count, 3);
    EXPECT_EQ(GetName(*root, 3), L"third");
    EXPECT_EQ(GetName(*root, 4), L"(none)");

    VARIANT answer = {};
    EXPECT_EQ(root->get_accRole(ID(1), &answer), S_OK);
    EXPECT_EQ(answer.lVal, ROLE_SYSTEM_TEXT);
    second->readOnly = true;
    EXPECT_EQ(root->get_accState(ID(2), &answer), S_OK);
    EXPECT_EQ(answer.lVal & ~STATE_SYSTEM_INVISIBLE, STATE_SYSTEM_READONLY);

    LONG left = 0;
    LONG top = 0;
    LONG width = 0;
    LONG height = 0;
    EXPECT_EQ(root->accLocation(&left, &top, &width, &height, ID(2)), S_OK);
    EXPECT_THAT((std::vector{left, top, width, height}), ElementsAre(100, 130, 50, 20));
    EXPECT_EQ(root->accHitTest(110, 165, &answer), S_OK);
    EXPECT_EQ(ReadAndClear(answer), L"third");

    VARIANT object = {};
    object.vt = VT_DISPATCH;
    EXPECT_EQ(root->accDoDefaultAction(object), E_FAIL) << "an object is no child id";
    EXPECT_EQ(root->accDoDefaultAction(ID(1)), E_FAIL) << "errors stay inside";
}

TEST_F(NodeAccessibilityTest, AnActionMayRemoveWhatItIsDoneTo)
{
    struct CloseButton : Field {
        explicit CloseButton(bool& isGone)
            : Field("close")
            , mIsGone(isGone)
        {
        }
        ~CloseButton() override { mIsGone = true; }
        bool Acc_DoDefaultAction() override
        {
            bool const& isGone = mIsGone;
            UI_GetParentContainer()->ChildRemove(this);
            EXPECT_FALSE(isGone);
            return true;
        }
        bool& mIsGone;
    };
    bool isGone = false;
    Add<CloseButton>(*panel, {0, 90, 50, 20}, isGone);
    EXPECT_EQ(root->accDoDefaultAction(ID(4)), S_OK);
    EXPECT_TRUE(isGone);
}

TEST_F(NodeAccessibilityTest, PutsValuesWhereTheyAreTaken)
{
    wchar_t text[] = L"new";
    second->readOnly = true;
    EXPECT_EQ(root->put_accValue(ID(1), text), S_OK);
    EXPECT_EQ(root->put_accValue(ID(2), text), E_ACCESSDENIED);
    EXPECT_EQ(root->put_accValue(ID(CHILDID_SELF), text), DISP_E_MEMBERNOTFOUND);

    BSTR value = nullptr;
    EXPECT_EQ(root->get_accValue(ID(1), &value), S_OK);
    EXPECT_EQ(value, std::wstring(L"new"));
    SysFreeString(value);
    EXPECT_EQ(root->get_accValue(ID(2), &value), S_FALSE);
}

TEST_F(NodeAccessibilityTest, LeadsToNeighboursAndChildren)
{
    first->hidden = true; // has an id only
    auto const middle =
        GetObject(window.GetPlatformWindow(), static_cast<LONG>(second->Acc_GetUniqueID()));
    struct {
        char const* name;
        IAccessible& object;
        LONG direction, start;
        wchar_t const* end;
    } const cases[] = {
        {"first child without an object", *root, NAVDIR_FIRSTCHILD, CHILDID_SELF, L"1"},
        {"last child", *root, NAVDIR_LASTCHILD, CHILDID_SELF, L"third"},
        {"after a child", *root, NAVDIR_NEXT, 1, L"second"},
        {"after the last child", *root, NAVDIR_NEXT, 3, L"(empty)"},
        {"before a child", *root, NAVDIR_PREVIOUS, 3, L"second"},
        {"before the first child", *root, NAVDIR_PREVIOUS, 1, L"(empty)"},
        {"after itself", *middle, NAVDIR_NEXT, CHILDID_SELF, L"third"},
        {"before itself, without an object", *middle, NAVDIR_PREVIOUS, CHILDID_SELF, L"(empty)"},
        {"no children", *middle, NAVDIR_LASTCHILD, CHILDID_SELF, L"(empty)"},
    };
    for (auto const& c : cases)
        EXPECT_EQ(Navigate(c.object, c.direction, c.start), c.end) << c.name;
    for (LONGLONG const farthest :
        {std::numeric_limits<LONGLONG>::min(), std::numeric_limits<LONGLONG>::max()})
        for (LONG const direction : {NAVDIR_PREVIOUS, NAVDIR_NEXT}) {
            VARIANT start = {}, end = {};
            start.vt = VT_I8;
            start.llVal = farthest;
            EXPECT_EQ(root->accNavigate(direction, start, &end), S_FALSE);
        }

    window.UI_SetTitle(L"Title");
    VARIANT parent = {};
    EXPECT_EQ(middle->get_accParent(&parent.pdispVal), S_OK);
    parent.vt = VT_DISPATCH;
    EXPECT_EQ(ReadAndClear(parent), L"Title");
}

TEST_F(NodeAccessibilityTest, FindsTheFocus)
{
    VARIANT focus = {};
    EXPECT_EQ(root->get_accFocus(&focus), S_FALSE);
    window.UI_Show(true);
    window.UI_Activate();
    second->UI_SetWantsKeyboardFocus(true);
    second->UI_GainKeyboardFocus(kFocusMouse);
    EXPECT_EQ(root->get_accFocus(&focus), S_OK);
    EXPECT_EQ(ReadAndClear(focus), L"second");

    auto const itself =
        GetObject(window.GetPlatformWindow(), static_cast<LONG>(second->Acc_GetUniqueID()));
    EXPECT_EQ(itself->get_accFocus(&focus), S_OK);
    EXPECT_EQ(ReadAndClear(focus), L"0");
}

TEST_F(NodeAccessibilityTest, EnumeratesTheSelection)
{
    VARIANT selection = {};
    EXPECT_EQ(root->get_accSelection(&selection), S_FALSE);
    first->selected = third->selected = true;
    ASSERT_EQ(root->get_accSelection(&selection), S_OK);

    IEnumVARIANT* enumerator = nullptr;
    ASSERT_EQ(
        selection.punkVal->QueryInterface(IID_IEnumVARIANT, reinterpret_cast<void**>(&enumerator)),
        S_OK);
    VariantClear(&selection);
    boost::intrusive_ptr<IEnumVARIANT> const elements(enumerator, false);

    VARIANT found[3] = {};
    ULONG count = 0;
    EXPECT_EQ(elements->Skip(1), S_OK);
    ASSERT_EQ(elements->Clone(&enumerator), S_OK);
    boost::intrusive_ptr<IEnumVARIANT> const copy(enumerator, false);
    EXPECT_EQ(copy->Next(1, found, nullptr), S_OK);
    EXPECT_EQ(ReadAndClear(found[0]), L"third");

    elements->Reset();
    EXPECT_EQ(elements->Next(3, found, &count), S_FALSE);
    EXPECT_EQ(count, 2u);
    EXPECT_EQ(ReadAndClear(found[0]), L"first");
    EXPECT_EQ(ReadAndClear(found[1]), L"third");
    EXPECT_EQ(elements->Skip(1), S_FALSE);
}

TEST_F(NodeAccessibilityTest, FollowsEventsToTheirObjectsUntilTheyDie)
{
    using Event = std::tuple<DWORD, HWND, LONG>;
    std::vector<Event> events;
    platform::SetWinEventListener(
        [&](DWORD event, HWND source, LONG id, LONG) { events.emplace_back(event, source, id); });
    HWND const handle = window.GetPlatformWindow();

    second->Acc_GetAccessibilityHandler().NotifyAccessibleEvent(kAccEventStateChange);
    ASSERT_EQ(events.size(), 1u);
    auto const id = std::get<LONG>(events[0]);
    EXPECT_EQ(events[0], Event(EVENT_OBJECT_STATECHANGE, handle, id));
    auto const object = GetObject(handle, id);
    ASSERT_TRUE(object);
    EXPECT_EQ(GetName(*object), L"second");
    EXPECT_EQ(GetObject(handle, id), object);
    EXPECT_FALSE(GetObject(handle, id + 1000));

    // Nobody asked for the first.
    events.clear();
    panel->DeleteChildren();
    first = second = third = nullptr;
    platform::SetWinEventListener(nullptr);
    EXPECT_THAT(events, ElementsAre(Event(EVENT_OBJECT_DESTROY, handle, id)));
    EXPECT_EQ(GetName(*object), L"(none)");
    EXPECT_EQ(Navigate(*object, NAVDIR_NEXT), L"(empty)");
}

// A host may hand out one of its own beside that of the readers.
TEST_F(NodeAccessibilityTest, AllObjectsOfANodeAnswerUntilItDies)
{
    PlatformAccessibilityProxy readers;
    PlatformAccessibilityProxy hosts;
    second->CreateAccessibilityProxy(readers);
    second->CreateAccessibilityProxy(hosts);
    EXPECT_EQ(GetName(*readers) + L" " + GetName(*hosts), L"second second");
    hosts.reset();
    EXPECT_EQ(
        second->Acc_GetAccessibilityHandler().GetOSAccessibilityHandler()->GetAccessibilityProxy(),
        readers.get());
    second->CreateAccessibilityProxy(hosts);
    panel->DeleteChildren();
    second = nullptr;
    EXPECT_EQ(GetName(*readers) + L" " + GetName(*hosts), L"(none) (none)");
}

TEST_F(NodeAccessibilityTest, LeavesTheFrameToTheSystem)
{
    window.UI_SetTitle(L"Title");
    auto const frame = GetObject(window.GetPlatformWindow(), OBJID_WINDOW);
    VARIANT role = {};
    EXPECT_EQ(frame->get_accRole(ID(CHILDID_SELF), &role), S_OK);
    EXPECT_EQ(role.lVal, ROLE_SYSTEM_WINDOW);
    EXPECT_EQ(GetName(*frame), L"Title");
}

} // namespace zylui::ui
