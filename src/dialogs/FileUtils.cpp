/*
 * Asks for one file of a given type through CommonFileDialog, where an empty path means that
 * people gave up, and shows a file selected in Explorer.
 */
#include "zylui/utility/FileUtils.h"

#include "dialogs/CommonFileDialog.h"
#include "dialogs/MayWriteTo.h"
#include "dialogs/NativeModal.h"
#include "zylcore/text/Convert.h"

#include <cctype>

namespace zylui::utility::FileUtils {
namespace {

template <int (*Change)(int)> UTF16String ChangeLetters(UTF8String text)
{
    std::transform(text.begin(), text.end(), text.begin(), [](char letter) {
        // Bytes from 0x80 on are parts of longer UTF-8 characters and must stay as they are for
        // the conversion; Change gets only ASCII.
        return static_cast<unsigned char>(letter) < 0x80 ? static_cast<char>(Change(letter))
                                                         : letter;
    });
    return zylcore::utility::UTF8to16(text);
}

} // namespace

UTF16String DoSimpleFileDialog(UTF8String const& extension, bool open, ui::UI_Node const* parent)
{
    auto* const node = const_cast<ui::UI_Node*>(parent);
    dialogs::ScNativeModal const modal(node, /*otherwise=*/nullptr);
    UTF16String const lower = ChangeLetters<std::tolower>(extension);
    // For "Txt", the first filter reads "TXT Files (*.txt)" and has the default extension "txt".
    dialogs::CommonFileDialog dialog({}, {}, {},
        {{ChangeLetters<std::toupper>(extension) + L" Files (*." + lower + L")", lower, {}},
            {L"All Files (*.*)", L"*", {}}},
        0, modal.GetOwner(), open ? OFN_FILEMUSTEXIST : 0);
    // An answer for opening returns at once. When a file may not be written, the same dialog comes
    // up again with the last choice.
    while (open ? dialog.ShowToOpen() : dialog.ShowToSave()) {
        UTF16String const path = dialog.GetPaths().front();
        if (open)
            dialogs::TellOfAnswer({path});
        if (open || dialogs::MayWriteTo(path, /*asksBeforeReplacing=*/true, node, modal.GetOwner()))
            return path;
    }
    dialogs::TellOfAnswer({});
    return {};
}

bool RevealAndSelectFile(UTF16String const& path)
{
    constexpr INT_PTR kLastError = 32;
    // The quotes keep a path with spaces together.
    UTF16String const parameters = L"/select, \"" + path + L'"';
    HINSTANCE const result = ShellExecuteW(
        nullptr, L"open", L"explorer.exe", parameters.c_str(), nullptr, SW_SHOWNORMAL);
    // ShellExecuteW reports success with a value above 32.
    return reinterpret_cast<INT_PTR>(result) > kLastError;
}

} // namespace zylui::utility::FileUtils
