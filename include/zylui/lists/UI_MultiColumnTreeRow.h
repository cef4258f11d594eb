#pragma once

#include "zylcore/objects/RefCountedObject.h"
#include "zylui/drawbot/ColorRGBA.h"
#include "zylui/lists/RowSequence.h"
#include "zylui/ui/UI_SubView.h"
#include "zylui/ui/WeakNode.h"

#include <optional>

namespace zylui::controls {

class CellView;
class UI_DisclosureTriangleButton;
class UI_MultiColumnTree;

constexpr float kTreeLine = 1; // between rows, and behind each column

// For getters of what may have no value of its own. Answers whether it has.
template <class T> bool ReadIfSet(std::optional<T> const& from, T& value)
{
    if (from)
        value = *from;
    return from.has_value();
}

// One row of a tree, and the rows in it. A row is no node: only while it is in view it has a view
// for each cell, into which hosts may put controls.
//
// Rows are made, moved and opened by their tree, and may outlive it.
class ZYLUI_API UI_MultiColumnTreeRow : public zylcore::utility::RefCountedObject,
                                        public accessibility::AccessibleObject {
public:
    UI_MultiColumnTreeRow(bool isOpen, UI_MultiColumnTree* tree);
    ~UI_MultiColumnTreeRow() override;

    static float GetDefaultCellTextSize() { return 11; }

    UI_MultiColumnTree* GetTree_() const; // null when that is gone

    // The rows in this one
    ULong32 CountChildRows() const { return static_cast<ULong32>(mChildRows.size()); }
    RowSequence const& GetChildRows() const { return mChildRows; }
    TreeRowP GetChildRow(ULong32 index) const { return mChildRows.GetRow(index); } // or null
    Long32 GetChildRowIndex(TreeRowP const& row) const // or -1
    {
        return mChildRows.GetNumber(row.get());
    }
    bool HasChild() const { return mHasCustomChild || !mChildRows.empty(); } // can be opened
    UI_DisclosureTriangleButton* GetSpinner_() const { return mSpinner.get(); } // null: shows none
    bool IsADescendent(TreeRowP const& row) const; // lies in this row, at any depth
    TreeRowP GetParentRow() const { return GetParent_(); } // null at the top level
    ULong32 GetLevel() const; // 0 at the top level
    bool IsOpen() const { return mIsOpen; }
    bool ShowsChildRows_() const { return mIsOpen && !mHasCustomChild; } // if there are any

    // A view below the cells, which shows in place of the rows in this one.
    bool HasCustomChild() const { return mHasCustomChild; }
    boost::intrusive_ptr<ui::UI_SubView> GetCustomChild() const;

    bool GetCanHaveChildren() const { return mCanHaveChildren; } // by dropping them here
    void SetCanHaveChildren(bool can) { mCanHaveChildren = can; }
    bool IsUserSelectable() const { return mUserSelectable; }
    void SetUserSelectable(bool selectable) { mUserSelectable = selectable; }

    // Cells, by the place of their column. The rect is empty while the row is hidden in a closed
    // one; the view is null while the row is out of view.
    RectT<float> GetCellRect(ULong32 column) const;
    boost::intrusive_ptr<ui::UI_SubView> GetCellView(ULong32 column) const;
    ULong32 GetCellViewIndex(CellView const& view) const; // kNoColumn when it is not here
    bool HasCellViews() const;

    static constexpr ULong32 kNoColumn = 0xFFFFFFFF;

    // Looks. The getters of colours answer whether the row has one of its own.
    bool GetBackgroundColor(drawbot::ColorRGBA& color) const
    {
        return ReadIfSet(mBackgroundColor, color);
    }
    void SetBackgroundColor(drawbot::ColorRGBA const& color) { mBackgroundColor = color; }
    void ClearCustomBackgroundColor() { mBackgroundColor.reset(); }
    bool GetTextColor(drawbot::ColorRGBA& color) const { return ReadIfSet(mTextColor, color); }
    void SetTextColor(drawbot::ColorRGBA const& color) { mTextColor = color; }
    void ClearCustomTextColor() { mTextColor.reset(); }
    float GetFontSize() const { return mFontSize; }
    void SetFontSize(float size) { mFontSize = size; }
    UTF16String const& GetFontName() const { return mFontName; } // empty: that of the tree
    void SetFontName(UTF16String const& name) { mFontName = name; }
    UTF16String const& GetFontStyle() const { return mFontStyle; }
    void SetFontStyle(UTF16String const& style) { mFontStyle = style; }

    // AccessibleObject
    bool Acc_ProvidesNameForSelf() const override { return true; }
    bool Acc_GetParent(AccessibleObject** parent) override;
    bool Acc_GetChildCount(ULong32& count) const override;
    bool Acc_GetChildFromIndex(ULong32 index, AccessibleObject** child) override;
    bool Acc_GetGlobalLocation(RectT<Long32>& rect) const override;
    bool Acc_GetName(UTF16String& name) const override;
    bool Acc_GetValue(UTF16String& value) const override; // the level
    bool Acc_GetDescription(UTF16String& description) const override;
    bool Acc_GetRole(accessibility::Role& role) const override;
    bool Acc_GetState(Flags<ULong32>& state) const override;
    bool Acc_Select(Flags<ULong32> selection) override;
    bool Acc_GetDefaultActionDescription(UTF16String& description) const override;
    bool Acc_DoDefaultAction() override;
    void CreateAccessibilityProxy(accessibility::PlatformAccessibilityProxy& proxy) override;

protected:
    friend class IterateOpenedRows;
    friend class RowSequence;
    friend class SiblingRows;
    friend class UI_MultiColumnTree;
    friend class UI_MultiColumnTreeInnerView;

    void SetParentRow(TreeRowP const&) { } // kept for hosts: the parent is the row that it lies in

    // Each answers the place that the child takes, or -1. Without `after` that is the first one.
    Long32 InsertChildRow(TreeRowP const& child, TreeRowP const& after);
    Long32 AppendChildRow(TreeRowP const& child);
    bool RemoveChildRow(TreeRowP const& child);
    virtual void RemoveAllChildRows(); // and those in them

    void Open() { SetAndRecount_(mIsOpen, true); }
    void Close() { SetAndRecount_(mIsOpen, false); }

    void SetHasCustomChild(bool has) { SetAndRecount_(mHasCustomChild, has); }
    float GetCustomChildHeight() const { return mCustomChildHeight; }
    void SetCustomChildHeight(float height) { SetAndRecount_(mCustomChildHeight, height); }
    void SetCustomChild(boost::intrusive_ptr<ui::UI_SubView> view) { mCustomChild = view; }

    void SetCellRect(ULong32 column, RectT<float> const& rect); // of its view, if there is one
    void EraseCellRect(ULong32) { } // kept for hosts: a row has one for each column of its tree
    void SetCellView(ULong32 column, boost::intrusive_ptr<ui::UI_SubView> view);
    boost::intrusive_ptr<ui::UI_SubView> PopCellView(ULong32 column); // which then has no row
    void MoveCell(ULong32 from, ULong32 to); // before the one at `to`

private:
    // The row in this program at the address, which may be any number; else null
    static UI_MultiColumnTreeRow* FindLiveRow_(unsigned long long address);

    bool CanUserOpen_() const { return HasChild() && !mSpinnerDisabled; } // or close
    template <class T> void SetAndRecount_(T& member, T value)
    {
        member = value;
        SiblingRows::Recount(this);
    }
    UI_MultiColumnTreeRow* GetParent_() const // which may still be in its constructor
    {
        return mNode.siblings ? mNode.siblings->GetParent() : nullptr;
    }
    boost::intrusive_ptr<ui::UI_SubView> FindCellView_(ULong32 column) const;
    bool HasPart_(ui::UI_Node const& part) const; // in a cell, or in the custom child
    bool IsAround_(ui::UI_Node const& part) const; // also these themselves, and the triangle
    std::vector<AccessibleObject*> GetAccessibleChildren_() const;

    ui::WeakNode<UI_MultiColumnTree> mTree;
    RowNode mNode;
    bool mIsOpen;
    bool mHasCustomChild = false;
    bool mCanHaveChildren = true;
    bool mUserSelectable = true;
    bool mSpinnerDisabled = false;
    bool mIsLeaving = false; // with a row around it, which then lets go of all together
    float mCustomChildHeight = 0;
    SiblingRows mChildRows{this};
    float mFontSize = GetDefaultCellTextSize();
    std::vector<boost::intrusive_ptr<ui::UI_SubView>> mCellViews;
    boost::intrusive_ptr<ui::UI_SubView> mCustomChild;
    boost::intrusive_ptr<UI_DisclosureTriangleButton> mSpinner;
    std::optional<drawbot::ColorRGBA> mBackgroundColor;
    std::optional<drawbot::ColorRGBA> mTextColor;
    UTF16String mFontName;
    UTF16String mFontStyle;
};

} // namespace zylui::controls
