#pragma once

#include "zylcore/objects/RefCountedObject.h"
#include "zylui/Export.h"
#include "zylui/Types.h"
#include "zylui/ui/UI_Node.h"

#include <boost/intrusive_ptr.hpp>

#include <utility>

// Layouts for views whose content is fixed, such as dialogs: a tree of small objects, each of which
// knows how large it wants to be and can place itself, with all below it, in a rect. The owner
// keeps the root, asks it for its initial size and gives it a location whenever the view changes
// size. SmartLayoutBuilder puts such trees together.
namespace zylui::layout {

class ZYLUI_API SmartLayout : public zylcore::utility::RefCountedObject {
public:
    explicit SmartLayout(PointT<float> const& initialSize)
        : mInitialSize(initialSize)
    {
    }

    virtual void SetLocation(RectT<float> const& rect) = 0;
    virtual PointT<float> GetInitialSize() { return mInitialSize; }

protected:
    // One SetLocation of a layout with several parts. Placing a node may drop the layout, which is
    // held meanwhile, or place it anew: then the older placing has to end.
    class Placing_ {
    public:
        explicit Placing_(SmartLayout* layout)
            : mLayout(layout)
            , mKeepAlive(zylcore::utility::HoldIfCounted(layout))
            , mNumber(++layout->mPlacings)
        {
        }
        bool IsLatest() const { return mLayout->mPlacings == mNumber; }

    private:
        SmartLayout* mLayout;
        boost::intrusive_ptr<SmartLayout> mKeepAlive;
        int mNumber;
    };

    PointT<float> mInitialSize;
    RectT<float> mLocation; // of a decorator's own part

private:
    int mPlacings = 0;
};

// Stands wherever there is no layout.
class ZYLUI_API EmptyLayout : public SmartLayout {
public:
    EmptyLayout()
        : SmartLayout({0, 0})
    {
    }
    static boost::intrusive_ptr<SmartLayout> GetSharedPtr();

    void SetLocation(RectT<float> const&) override { }
};

// A node in the view that is laid out, with the size that it is said to want
class ZYLUI_API UI_NodeLayout : public SmartLayout {
public:
    UI_NodeLayout(boost::intrusive_ptr<ui::UI_Node> node, PointT<float> const& initialSize);

    void SetLocation(RectT<float> const& rect) override;

    virtual boost::intrusive_ptr<ui::UI_Node> GetNode() { return mNode; }
    virtual void SetNode(boost::intrusive_ptr<ui::UI_Node> node) { mNode = std::move(node); }

private:
    boost::intrusive_ptr<ui::UI_Node> mNode;
};

// Wraps another layout and changes how it is placed.
class ZYLUI_API LayoutDecorator : public SmartLayout {
public:
    LayoutDecorator(PointT<float> const& initialSize, boost::intrusive_ptr<SmartLayout> decorated);

    void SetLocation(RectT<float> const& rect) override { GetDecoratedObject()->SetLocation(rect); }
    PointT<float> GetInitialSize() override { return GetDecoratedObject()->GetInitialSize(); }

    virtual boost::intrusive_ptr<SmartLayout> GetDecoratedObject() { return mDecorated; }
    virtual void SetDecoratedObject(boost::intrusive_ptr<SmartLayout> decorated);
    virtual void InsertLayoutDecorator(boost::intrusive_ptr<LayoutDecorator> decorator);

private:
    boost::intrusive_ptr<SmartLayout> mDecorated;
};

// Centre their layout where there is room, and give it its initial size.
template <bool kHorizontal> class ZYLUI_API AlignCenteredT : public LayoutDecorator {
public:
    explicit AlignCenteredT(boost::intrusive_ptr<SmartLayout> decorated)
        : LayoutDecorator({0, 0}, std::move(decorated))
    {
    }
    void SetLocation(RectT<float> const& rect) override;
};

using AlignHorizontallyCentered = AlignCenteredT<true>;
using AlignVerticallyCentered = AlignCenteredT<false>;

// A layout that places a node, and one for what is inside that node.
class ZYLUI_API ParentChildLayoutJoiner : public SmartLayout {
public:
    ParentChildLayoutJoiner(
        boost::intrusive_ptr<SmartLayout> parent, boost::intrusive_ptr<SmartLayout> child);

    void SetLocation(RectT<float> const& rect) override;
    PointT<float> GetInitialSize() override;

private:
    boost::intrusive_ptr<SmartLayout> mParent;
    boost::intrusive_ptr<SmartLayout> mChild;
};

} // namespace zylui::layout
