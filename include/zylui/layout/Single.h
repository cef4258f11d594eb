#pragma once

#include "zylui/layout/ArrangementSet.h"
#include "zylui/layout/IArrangeable.h"

namespace zylui::arrange {

// One thing in an arrangement. Its sizes are asked for once, until it is invalidated.
class ZYLUI_API Single : public virtual IArrangeable {
public:
    explicit Single(IArrangeable* parent);
    ~Single() override { ClearArrangements(); }

    virtual float MinWidth() const;
    virtual float MinHeight() const;
    virtual float ExpandedWidth(float width) const; // that it takes of the width offered
    virtual float ExpandedHeight(float height) const;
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
    void ClearArrangements(); // without any it takes no part

private:
    ArrangementSet& ArrangementsSelf() override { return mArrangements; }

    ArrangementSet mArrangements; // the only way to arrange it
};

} // namespace zylui::arrange
