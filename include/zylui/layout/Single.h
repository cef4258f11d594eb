#pragma once

#include "zylui/layout/ArrangementSet.h"
#include "zylui/layout/IArrangeable.h"

namespace zylui::arrange {

// One thing in an arrangement. Its sizes are asked for once, until it is invalidated.
class ZYLUI_API Single : public virtual IArrangeable {
public:
    explicit Single(IArrangeable* parent);
    ~Single() override { ClearArrangements_(); }

    // Hosts override the preferred size without const, though nothing changes by asking for it.
    virtual float MinWidth() const { return const_cast<Single*>(this)->PreferredWidth(); }
    virtual float MinHeight() const { return const_cast<Single*>(this)->PreferredHeight(); }
    // That it takes of the length offered
    virtual float ExpandedWidth(float width) const
    {
        return HorizontallyExpandable() ? width : Single::MinWidth();
    }
    virtual float ExpandedHeight(float height) const
    {
        return VerticallyExpandable() ? height : Single::MinHeight();
    }
    virtual bool HorizontallyExpandable() const { return false; }
    virtual bool VerticallyExpandable() const { return false; }
    virtual float LeftMargin() const { return 0; }
    virtual float RightMargin() const { return 0; }
    virtual float TopMargin() const { return 0; }
    virtual float BottomMargin() const { return 0; }
    virtual float PreferredWidth() = 0;
    virtual float PreferredHeight() = 0;

    // Puts it into the rect, which is without the margins, and answers the size that it uses.
    virtual PointT<float> ArrangeSelf(RectT<float> const& rect) = 0;

protected:
    void RebuildSelf() override;
    void ClearArrangements_(); // without any it takes no part

private:
    ArrangementSet& ArrangementsSelf() override { return mArrangements; }

    ArrangementSet mArrangements; // the only way to arrange it
};

} // namespace zylui::arrange
