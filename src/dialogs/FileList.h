#pragma once

#include "dialogs/Named.h"
#include "zylui/lists/UI_MultiColumnTree.h"

#include <functional>
#include <optional>

namespace zylui::dialogs {

// Rows with an icon and a name, which may be many: only those in view are asked for. Rows are
// counted from 0. Besides what every tree does, typing goes to the row that begins so, and with
// Control the keys go on without selecting, where Space picks single rows.
class FileList : public Named<controls::UI_MultiColumnTree> {
public:
    struct Row {
        UTF16String name;
        drawbot::ImageInterface const* icon;
    };
    using Rows = std::vector<std::size_t>;

    static constexpr float kIconSize = 16;

    FileList(UTF16String const& name, std::function<Row(std::size_t)> getRow);
    void Disown(); // when its window goes, for somebody may hold it a little longer

    std::function<void(Rows const&)> selected; // by people
    std::function<void(std::size_t)> opened; // by a double click or Return
    std::function<void()> goBack; // by Backspace

    void SetCount(std::size_t count); // from the top again, with nothing selected
    Rows GetSelected() const;
    void Select(std::size_t row); // tells nobody
    void GoOnFrom(std::size_t row) { mCurrent = row; } // by keys, though another one is selected
    bool OpenSelected(); // if it is one row

    // UI_Node
    bool UI_DoKeyboardEvent(ui::UI_Node* target, ui::KeyboardEvent const& event) override;

protected:
    // UI_MultiColumnTree
    void DoRequestDrawCellOfRow(drawbot::Drawbot* drawbot, controls::UI_MultiColumnTreeRow* row,
        ULong32 column, RectT<float> cell) const override;
    void NotifyOfSelectionChanged(controls::TreeRowList before) override;
    void NotifyOfRowDoubleClicked(controls::TreeRowP row, PointT<float> const& point,
        Flags<unsigned char> modifiers, ULong32 column) override;

private:
    std::size_t GetCount() const { return GetOpenedRows().size(); }
    std::size_t GetPlace(controls::TreeRowP const& row) const;
    void Choose(std::size_t row); // as people do
    bool GoOnByKey(ui::KeyboardEvent const& event);
    bool GoByKey(ui::KeyboardEvent const& event);
    bool GoOnTyping(wchar_t character);

    std::function<Row(std::size_t)> mGetRow;
    std::optional<std::size_t> mCurrent; // that keys have reached without selecting it
    UTF16String mTyped;
    DWORD mLastTyped = 0;
};

} // namespace zylui::dialogs
