#pragma once

#include "zylui/Export.h"
#include "zylui/Types.h"

#include <memory>

namespace zylui::ui {

class UI_Node;

// A list, tree or grid, whose owner may make all rows anew while people are at one.
class ZYLUI_API UI_RowsView {
public:
    // A row at which people are, asked only while its view lives
    class Row_ {
    public:
        virtual ~Row_() = default;
        virtual bool IsThere() const = 0;
        // The one that has come again, or where it has moved. From then on, it is that.
        virtual void FindAgain() = 0;
        virtual PointT<float> GetOrigin() const = 0; // on the screen, while it is there
        virtual void BringIntoView() = 0;
        virtual bool Has(UI_Node const& part) const = 0; // such as a field in it
        virtual void HearTyped(UTF16String const& text) = 0; // which may be its new name
    };

    virtual std::unique_ptr<Row_> KnowRow_(PointT<float> const& point) = 0; // null where none is

protected:
    ~UI_RowsView() = default;
};

} // namespace zylui::ui
