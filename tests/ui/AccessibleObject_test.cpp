#include "support/NodeTest.h"

#include <gmock/gmock.h>

#include <cstring>

namespace zylui::ui {

using namespace accessibility;
using ::testing::ElementsAre;

namespace {

class AccessibleView : public UI_SubView {
public:
    explicit AccessibleView(UTF8String const& name) { UI_SetNodeID(name); }

    bool Acc_IsAccessible() const override { return true; }
    bool Acc_ProvidesNameForOthers() const override { return isLabel; }
    bool Acc_GetName(UTF16String& name) const override
    {
        return isLabel && UI_SubView::Acc_GetName(name);
    }
    bool Acc_IsSelected(bool& selected) const override
    {
        selected = isSelected;
        return true;
    }

    bool isLabel = false;
    bool isSelected = false;
};

class AccessibleObjectTest : public NodeTest {
protected:
    static boost::intrusive_ptr<AccessibleView> AddView(
        UI_Container& parent, RectT<float> const& frame, char const* name)
    {
        return Add<AccessibleView>(parent, frame, name);
    }

    TestWindow window;
    boost::intrusive_ptr<UI_SubView> panel = Add(window, {0, 0, 200, 200});
};

} // namespace

TEST_F(AccessibleObjectTest, SkipsWhatIsNotAccessible)
{
    auto const button = AddView(*panel, {0, 0, 10, 10}, "button");
    auto const inner = Add(*panel, {10, 0, 100, 100});
    auto const field = AddView(*inner, {0, 0, 10, 10}, "field");
    AddView(*panel, {20, 0, 10, 10}, "last");

    ULong32 count = 0;
    EXPECT_TRUE(window.Acc_GetChildCount(count));
    EXPECT_EQ(count, 3u);
    AccessibleObject* found = nullptr;
    EXPECT_TRUE(window.Acc_GetChildFromIndex(1, &found));
    EXPECT_EQ(found, field.get());
    EXPECT_FALSE(window.Acc_GetChildFromIndex(3, &found));
    EXPECT_TRUE(field->Acc_GetParent(&found));
    EXPECT_EQ(found, &window);
    EXPECT_TRUE(window.Acc_GetChildByID(field->Acc_GetUniqueID(), &found));
    EXPECT_EQ(found, field.get());
    EXPECT_TRUE(window.Acc_HitTest({115, 105}, &found));
    EXPECT_EQ(found, field.get());

    std::vector<AccessibleObject*> selected;
    EXPECT_FALSE(window.Acc_GetSelectedChildren(selected));
    button->isSelected = true;
    EXPECT_TRUE(window.Acc_GetSelectedChildren(selected));
    EXPECT_THAT(selected, ElementsAre(button.get()));
}

TEST_F(AccessibleObjectTest, FindsChildrenInAnyOrderAlsoAfterChanges)
{
    auto const first = AddView(*panel, {0, 0, 10, 10}, "0");
    auto const inner = Add(*panel, {10, 0, 100, 100});
    AddView(*inner, {0, 0, 10, 10}, "1");
    AddView(*inner, {0, 0, 10, 10}, "2");
    AddView(*panel, {20, 0, 10, 10}, "3");
    auto const ask = [&](std::initializer_list<ULong32> indices) {
        std::string names;
        for (ULong32 const index : indices) {
            AccessibleObject* found = nullptr;
            ULong32 back = 0;
            if (!window.Acc_GetChildFromIndex(index, &found)) {
                names += '-';
                continue;
            }
            EXPECT_TRUE(window.Acc_GetIndexOfChild(found, back));
            EXPECT_EQ(back, index);
            names += static_cast<UI_Node*>(found)->UI_GetNodeID();
        }
        return names;
    };
    EXPECT_EQ(ask({0, 1, 2, 3, 4, 2, 0, 3, 1}), "0123-2031");
    panel->ChildRemove(first);
    EXPECT_EQ(ask({3, 2, 1, 0}), "-321");
    inner->ChildPushBack(first);
    EXPECT_EQ(ask({2, 3, 1}), "032");
}

// Such as marks that a view paints, and that are no nodes
TEST_F(AccessibleObjectTest, CountsWhatAViewHasMoreOfNow)
{
    struct Marks : UI_SubView {
        bool Acc_GetChildCount(ULong32& number) const override
        {
            number = count;
            return true;
        }
        ULong32 count = 1;
    };
    auto const marks = Add<Marks>(*panel, {0, 0, 10, 10});
    AddView(*panel, {0, 0, 10, 10}, "behind");
    for (ULong32 const count : {1, 3, 0}) {
        marks->count = count;
        ULong32 all = 0;
        panel->Acc_GetChildCount(all);
        EXPECT_EQ(all, count + 1);
        AccessibleObject* last = nullptr;
        EXPECT_TRUE(panel->Acc_GetChildFromIndex(count, &last));
        EXPECT_EQ(last, panel->ChildGet(1).get());
    }
}

TEST_F(AccessibleObjectTest, SaysNoNamesOfClasses)
{
    UTF16String name;
    EXPECT_FALSE(FindNameForAccessibleObject(&window, name));
    EXPECT_EQ(name, L"");
    for (char const* const id : {"Mixer", "Test", "1"}) { // also when it is a part of such a name
        window.UI_SetNodeID(id);
        EXPECT_TRUE(FindNameForAccessibleObject(&window, name));
        EXPECT_EQ(name, UTF16String(id, id + std::strlen(id)));
    }
}

TEST_F(AccessibleObjectTest, TakesItsNameFromALabelNearby)
{
    struct {
        char const* where;
        RectT<float> label;
        wchar_t const* name;
        bool isHidden = false;
    } const cases[] = {
        {"on the same row", {0, 50, 40, 20}, L"label"},
        {"on the same row, but hidden", {0, 50, 40, 20}, L"field", true},
        {"just above", {59, 20, 40, 20}, L"label"},
        {"above, but further to the left", {38, 20, 40, 20}, L"field"},
        {"below", {50, 90, 40, 20}, L"field"},
    };
    for (auto const& c : cases) {
        panel->DeleteChildren();
        auto const label = AddView(*panel, c.label, "label");
        label->isLabel = true;
        label->UI_Show(!c.isHidden);
        auto const field = AddView(*panel, {50, 50, 100, 20}, "field");
        UTF16String name;
        EXPECT_TRUE(FindNameForAccessibleObject(field.get(), name)) << c.where;
        EXPECT_EQ(name, c.name) << c.where;
    }

    boost::intrusive_ptr<AccessibleView> const alone(new AccessibleView("alone"));
    UTF16String name;
    EXPECT_FALSE(FindNameForAccessibleObject(alone.get(), name));
}

TEST_F(AccessibleObjectTest, TakesTheFocusWithTheSelection)
{
    auto const field = AddView(*panel, {0, 0, 10, 10}, "field");
    field->UI_SetWantsKeyboardFocus(true);
    field->UI_SetWantsKeyboardFocusFromAdvance(true);
    using Bits = Flags<ULong32>;
    auto const getState = [&] {
        Bits state;
        field->Acc_GetState(state);
        return state;
    };

    EXPECT_FALSE(field->Acc_Select(Bits(kAccSelectTakeFocus)));
    EXPECT_EQ(getState(), Bits(kAccStateFocusable | kAccStateInvisible));
    window.UI_Show(true);
    EXPECT_TRUE(field->Acc_Select(Bits(kAccSelectTakeSelection)));
    EXPECT_EQ(getState(), Bits(kAccStateFocusable | kAccStateFocused));
    panel->UI_SetDisabled(true);
    EXPECT_EQ(getState(), Bits(kAccStateFocusable | kAccStateUnavailable));
}

} // namespace zylui::ui
