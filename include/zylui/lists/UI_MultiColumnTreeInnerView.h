#pragma once

#include "zylui/controls/UI_DisclosureTriangleButton.h"
#include "zylui/lists/RowCaptures.h"
#include "zylui/lists/UI_MultiColumnTreeRow.h"

#include <map>
#include <optional>

namespace zylui::controls {

class UI_ControlChangedMessage;

// The content of a tree's scroll view, as high as all opened rows. It paints the rows in view, and
// has children for them alone: disclosure triangles, cells and custom children.
class ZYLUI_API UI_MultiColumnTreeInnerView : public ui::UI_SubView {
public:
    using SpinnerMap = std::map<TreeRowP, boost::intrusive_ptr<UI_DisclosureTriangleButton>>;

    explicit UI_MultiColumnTreeInnerView(UI_MultiColumnTree* tree);

    UI_MultiColumnTree* GetColumnTree() const; // null when that is gone
    SpinnerMap GetRowToSpinnerMap() const; // of the rows in view
    void SetDisclosureTrianglesWantsFocus(bool wants);
    void SetDisclosureTriangleDisabled(TreeRowP const& row, bool disabled);

    // UI_Node
    void UI_Draw(drawbot::Drawbot* drawbot) const override;
    void UI_Invalidate(RectT<Long32> const* rect, Flags<ULong32> flags) override;
    bool UI_DoMouseEvent(ui::UI_Node* target, ui::MouseEvent const& event) override;
    bool UI_DoCursor(
        ui::UI_Node* target, PointT<float> const& point, Flags<unsigned char> modifiers) override;

    virtual bool OnContextMenu(PointT<float> const& point, ui::UI_Node& node);

protected:
    friend class IterateOpenedRows;
    friend class MarqueeSelectCapture;
    friend class UI_MCTTestingSupport;
    friend class UI_MultiColumnTree;

    // The frame that a drag selects rows with, and which rows those are
    void SetMarqueeRect(bool show, RectT<float> rect);
    bool GetMarqueeRect(RectT<float>& rect) const { return ReadIfSet(mMarqueeRect, rect); }

    bool RemoveRowChildrensSpinners(TreeRowP const& row); // not its own; false if there are none
    void OnSpinButtonChanged(UI_ControlChangedMessage* message);

    // What the rows in view need. These ask for no paint: either one is under way, or the tree asks
    // for it.
    void UpdateSpinner_(UI_MultiColumnTreeRow& row, unsigned long long tabOrderWeight);
    void RemoveSpinner_(UI_MultiColumnTreeRow& row);
    void AddCellViews_(UI_MultiColumnTreeRow& row);
    void RemoveViews_(UI_MultiColumnTreeRow& row); // all of them
    void UpdateCustomChild_(UI_MultiColumnTreeRow& row); // comes or goes
    void PlaceViews_(UI_MultiColumnTreeRow& row); // where they lie, and where Tab comes to them
    bool HasFocusIn_(UI_MultiColumnTreeRow const& row) const;

private:
    template <class View> class PartOfRow_;
    class RowTriangle_;

    void Press_(
        UI_MultiColumnTree& tree, TreeRowP const& row, ULong32 column, ui::MouseEvent const& event);
    void Release_(
        UI_MultiColumnTree& tree, TreeRowP const& row, ULong32 column, ui::MouseEvent const& event);
    void DrawMarqueeRect(drawbot::Drawbot* drawbot) const;

    ui::WeakNode<UI_MultiColumnTree> mTree;
    Connections mHeard;
    ui::MessageCallback mSpinnerCallback;

    std::optional<RectT<float>> mMarqueeRect; // while it shows
    int mUpdatingViews = 0;
};

} // namespace zylui::controls
