#pragma once

#include "../shared/Host.h"
#include "zylui/ui/MessageT.h"
#include "zylui/ui/UI_SubView.h"

#include <cmath>
#include <string>
#include <utility>
#include <vector>

namespace zylui::controls {
class UI_ScrollView;
class UI_ListBox;
class UI_TextButton;
} // namespace zylui::controls

namespace gallery {

using host::Place;
using zylui::Callback;
using zylui::RectT;

// The list of pages (Pages.h) with the open one beside it
class Gallery : public zylui::ui::UI_SubView {
public:
    static constexpr RectT<float> kDesignFrame{0, 0, 744, 522};

    Gallery();

    void OpenPage(std::size_t index);

private:
    void ShowPage(std::size_t index);

    boost::intrusive_ptr<zylui::controls::UI_ListBox> mList;
    boost::intrusive_ptr<zylui::controls::UI_ScrollView> mPage;
};

// A line over a group of controls
void PlaceCaption(zylui::ui::UI_Container& parent, float y, wchar_t const* text);

class Rows;

// Calls the function with itself.
zylui::controls::UI_TextButton& AddButton(Rows& rows, wchar_t const* text,
    boost::function<void(zylui::ui::UI_Node&)> const& press,
    zylui::PointT<float> const& size = {92, 24});

// Groups of rows down a page. Each row has a name and controls beside it, on one middle line.
class Rows {
public:
    explicit Rows(zylui::ui::UI_Container& page)
        : mPage(page)
    {
    }

    void StartGroup(wchar_t const* caption);
    void StartRow(wchar_t const* name, float height = 24);

    template <class Control, class... Arguments>
    Control& Add(zylui::PointT<float> const& size, Arguments&&... arguments)
    {
        RectT<float> const frame(mX, mY + std::floor((mHeight - size.y) / 2), size.x, size.y);
        mX += size.x + kGap;
        return Place<Control>(mPage, frame, std::forward<Arguments>(arguments)...);
    }

private:
    static constexpr float kGap = 12;

    zylui::ui::UI_Container& mPage;
    float mX = 0;
    float mY = 16;
    float mHeight = 0;
};

} // namespace gallery
