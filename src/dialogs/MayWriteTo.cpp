/*
 * Decides whether a path may be written to, and tells people in a message box what stands against
 * it. The tests run from paths that can't work at all to files that people may want to keep, and
 * the first one that fails ends the call. The path is reported before them, so that a recorder
 * also hears of refused ones.
 */
#include "dialogs/MayWriteTo.h"

#include "dialogs/NativeModal.h"
#include "zylcore/files/File.h"
#include "zylcore/files/Paths.h"
#include "zylcore/localization/Localizer.h"
#include "zylcore/text/Text.h"
#include "zylui/dialogs/UI_MessageBox.h"

namespace zylui::dialogs {

bool MayWriteTo(UTF16String const& path, bool asksBeforeReplacing, ui::UI_Node* node, HWND owner)
{
    using Box = UI_MessageBox;

    auto const ask = [&](char const* message, int buttons, Box::Button first, Box::Icon icon) {
        auto const& localizer = zylcore::config::Localizer::Get();
        return messagebox::Messagebox(node ? node->UI_GetDrawSupplier() : nullptr,
            localizer.Localize(
                "$$$/zylui/dialogs/FileSaveAsDialog_WIN/ConfirmSaveAs=Confirm Save As"),
            zylcore::utility::ReplaceInString(localizer.Localize(message), {path}), buttons, first,
            icon, owner);
    };
    // Gives false, so that a test can return it together with the message.
    auto const refuse = [&](char const* reason) {
        ask(reason, Box::kOK, Box::kOK, Box::kStopIcon);
        return false;
    };

    TellOfAnswer({path}); // before what people are asked about it
    zylcore::filesupport::File const file(path);
    if (zylcore::filesupport::IsPathTooLong(path))
        return refuse("$$$/zylui/dialogs/FileSaveAsDialog_WIN/IsTooLong=@0 is too long. Try a "
                      "shorter name.");
    // Comes before the question below, so that nobody is asked to replace a folder.
    if (zylcore::filesupport::Dir(path).Exists())
        return refuse("$$$/zylui/dialogs/FileSaveAsDialog_WIN/IsFolder=@0 is a folder. Try another "
                      "name.");
    if (asksBeforeReplacing && file.Exists()
        && ask("$$$/zylui/dialogs/FileSaveAsDialog_WIN/AlreadyExistsReplace=@0 already "
               "exists.#{endl}Do you want to replace it?",
               Box::kYes | Box::kNo, Box::kYes, Box::kCautionIcon)
            != Box::kYes)
        return false;
    // This holds even if nobody was asked, and after a Yes as well.
    return !file.IsReadOnly()
        || refuse("$$$/zylui/dialogs/FileSaveAsDialog_WIN/IsReadOnly=@0 is read-only and cannot be "
                  "replaced.");
}

} // namespace zylui::dialogs
