#pragma once

#include "support/ControlTest.h"
#include "support/DropArea.h"
#include "zylui/controls/UI_TextButton.h"
#include "zylui/toolbars/ToolBarItemWell.h"
#include "zylui/toolbars/UI_ToolBar.h"

#include <algorithm>
#include <stdexcept>
#include <string>

namespace zylui::controls {

// A tool bar that people use and edit. Its tools are letters, in the palette too; "_" is a space.
class ToolBarTest : public ControlTest {
protected:
    using Tool = ToolBarItemInfo::Pointer_;

    ToolBarTest()
    {
        bar->SetButtonClickNotifier(
            Callback([this](ULong32 id) { heard.push_back(std::string(1, char(id))); }));
    }

    static Tool Make(char name, Long32 row, Long32 column, bool isActive = true)
    {
        return ToolBarItemInfo::CreatePictureButton(ULong32(name), row, column, 0,
            ULong32(name - 'A'), isActive, L"", L"", UTF16String(1, wchar_t(name)),
            /*springLoaded=*/true, /*enabled=*/true, {0, 0, 44, 25});
    }
    // "AB_|C": two rows
    static ToolBarItemsInfo MakeAll(std::string const& text)
    {
        ToolBarItemsInfo tools;
        Long32 row = 0;
        Long32 column = 0;
        for (char const name : text) {
            if (name == '|') {
                ++row;
                column = 0;
            } else {
                tools.push_back(name == '_' ? ToolBarItemInfo::CreateToolBarSpacer(row, column)
                                            : Make(name, row, column));
                ++column;
            }
        }
        return tools;
    }
    void Fill(std::string const& text) { bar->AddToolBarItems(MakeAll(text), /*replace=*/true); }

    static char GetName(ToolBarItemInfo const& tool)
    {
        return tool.GetToolbarItemType() == ToolBarItemInfo::kSpacer ? '_' : char(tool.GetToolID());
    }

    // What people see, from left to right
    static std::string GetShown(UI_ToolBar& toolBar)
    {
        std::vector<ToolBarItem*> views;
        auto& well = GetWell(toolBar);
        for (std::size_t i = 0; i < well.ChildSize(); ++i) {
            if (well.ChildGet(i)->UI_IsShown())
                views.push_back(well.ChildGetAs<ToolBarItem>(i, /*plain=*/false));
        }
        auto const getPlace = [](ToolBarItem const* view) {
            RectT<float> const frame = view->UI_GetLocalRectF(true);
            return std::pair(frame.Top(), frame.Left());
        };
        std::sort(views.begin(), views.end(),
            [&](auto* a, auto* b) { return getPlace(a) < getPlace(b); });
        std::string text;
        float top = views.empty() ? 0 : getPlace(views.front()).first;
        for (auto* const view : views) {
            if (std::exchange(top, getPlace(view).first) != top)
                text += '|';
            text += GetName(*view->GetToolInfo());
        }
        return text;
    }
    std::string GetShown() const { return GetShown(*bar); }

    static ToolBarItemWell& GetWell(UI_ToolBar& toolBar)
    {
        return *toolBar.ChildGetAs<ToolBarItemWell>(1, /*plain=*/false);
    }
    ToolBarItem& GetView(char name) const
    {
        auto& well = GetWell(*bar);
        for (std::size_t i = 0; i < well.ChildSize(); ++i) {
            auto* const view = well.ChildGetAs<ToolBarItem>(i, /*plain=*/false);
            if (GetName(*view->GetToolInfo()) == name)
                return *view;
        }
        throw std::out_of_range(std::string("The bar does not show ") + name);
    }

    // The button editor, which opens above the bar
    static ui::OS_Window* FindEditor()
    {
        auto* const editor = ui::OS_Window::UI_FindWindowFromID("ToolBarPopupWindow");
        return editor && editor->UI_IsShown() ? editor : nullptr;
    }
    static ui::UI_Node& GetEditorPart(char const* id)
    {
        auto const part = FindEditor()->ChildGet(0)->UI_ChildGetFromID(id);
        return *part;
    }
    static ui::UI_Node& GetInPalette(char name)
    {
        auto& palette = GetEditorPart("PaletteView");
        for (std::size_t i = 0; i < palette.ChildSize(); ++i) {
            auto* const view = palette.ChildGetAs<ToolBarItem>(i, /*plain=*/false);
            if (GetName(*view->GetToolInfo()) == name)
                return *view;
        }
        throw std::out_of_range(std::string("The palette does not show ") + name);
    }
    void OpenEditor() { Click(*bar->ChildGet(2)); }
    // Text is that of the button
    void CloseEditor(wchar_t const* text)
    {
        auto const panel = FindEditor()->ChildGet(0);
        for (std::size_t i = 0; i < panel->ChildSize(); ++i) {
            auto* const button = panel->ChildGetAs<UI_TextButton>(i, /*plain=*/true);
            if (button && button->GetText() == text) {
                Click(*button);
                break;
            }
        }
        desk.Advance(150);
    }

    boost::intrusive_ptr<UI_ToolBar> const bar = Show(new UI_ToolBar(L"Main"), {0, 240, 400, 56});
    DropArea const dropArea{window};
};

} // namespace zylui::controls
