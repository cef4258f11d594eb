/*
 * Shows a panel that is built from XML in a text field and can be written back to it. PanelEditor
 * holds the panel, the text, a message line and the archive from which the current controls came.
 * Building reads the field, connects the new controls by name and then swaps them in; writing goes
 * from the controls through the same archive to the field. FillArchivePage loads the embedded text
 * and builds once, then leaves both steps to two buttons.
 */
#include "Gallery.h"
#include "zylcore/text/Convert.h"
#include "zylui/archives/UI_NodeArchive.h"
#include "zylui/controls/ControlMessages.h"
#include "zylui/controls/UI_Checkbox.h"
#include "zylui/controls/UI_StaticText.h"
#include "zylui/controls/UI_TextButton.h"
#include "zylui/entry/UI_TextEdit.h"
#include "zylui/popups/UI_Popup.h"

namespace gallery {

using namespace zylui;
using namespace zylui::controls;
using zylcore::utility::CheckedDynamicCast;

namespace {

// What a host does with a panel from an archive: it finds the controls by the names that they have
// there.
void ConnectPanel(ui::NamedNodeMap& names)
{
    // The casts check that the archive holds controls of the expected types under these names.
    // People can edit the text, so a mismatch is to be expected; what is thrown for it ends up in
    // the message of BuildPanel.
    boost::intrusive_ptr<UI_TextEdit> const name(CheckedDynamicCast<UI_TextEdit>(names["Name"]));
    boost::intrusive_ptr<UI_Popup> const size(CheckedDynamicCast<UI_Popup>(names["Size"]));
    boost::intrusive_ptr<UI_Checkbox> const sound(CheckedDynamicCast<UI_Checkbox>(names["Sound"]));
    boost::intrusive_ptr<UI_StaticText> const status(
        CheckedDynamicCast<UI_StaticText>(names["Status"]));

    size->SetValue(0);
    // The callback copies the pointers and so shares ownership of the controls that it reads. It
    // does not hold the button itself, which would keep the two alive in a circle.
    CheckedDynamicCast<UI_TextButton>(names["Export"])->NotifyWhenChanged(Callback([=] {
        status->SetValue(L"Exported: " + name->GetValue() + L", " + size->GetValueString()
            + (sound->IsChecked() ? L", with sound" : L", silent"));
    }));
}

// Makes the panel of the text, and text of the panel.
class PanelEditor {
public:
    explicit PanelEditor(ui::UI_SubView& page)
        : mPanel(&Place<ui::UI_SubView>(page, {12, 46, 240, 176}))
        , mMessage(&Place<UI_StaticText>(page, {288, 124, 288, 80}))
        , mText(&Place<UI_TextEdit>(page, {24, 268, 552, 236},
              Flags<ULong32>(kEditTextFlag_Multiline | kEditTextFlag_HorizontalScrollBar
                  | kEditTextFlag_VerticalScrollBar)))
    {
        mMessage->SetIsMultiline(true);
        mText->UI_SetLayoutBinding(
            Flags<unsigned char>(UI_TextEdit::kBindRightEdge | UI_TextEdit::kBindBottomEdge));
    }

    void SetText(UTF8String const& xml) { mText->SetValue(zylcore::utility::UTF8to16(xml)); }

    void BuildPanel()
    {
        try {
            boost::intrusive_ptr<ui::UI_NodeArchive> const archive(new ui::UI_NodeArchive);
            ui::NamedNodeMap names;
            archive->BuildFromXML(
                zylcore::utility::UTF16to8(mText->GetValue()), names, ui::NodeClassFactory());
            // Connected before anything on the page changes: if this or the building throws, the
            // old panel and its archive stay together, and the message tells why.
            ConnectPanel(names);
            mArchive = archive;
            mPanel->DeleteChildren();
            mPanel->ChildPushBack((*archive->NodeBegin())->GetNode());
            mMessage->SetValue(L"");
        } catch (std::exception const& error) {
            mMessage->SetValue(zylcore::utility::UTF8to16(error.what()));
        }
    }

    void WritePanel()
    {
        // Takes in the controls as they are now, from the same root that BuildPanel put on the
        // page, before the archive is turned into text.
        mArchive->BuildFromRootNode(*mArchive->NodeBegin(), nullptr);
        SetText(mArchive->GetAsXML());
    }

private:
    boost::intrusive_ptr<ui::UI_SubView> mPanel;
    boost::intrusive_ptr<UI_StaticText> mMessage;
    boost::intrusive_ptr<UI_TextEdit> mText;
    boost::intrusive_ptr<ui::UI_NodeArchive> mArchive; // can write the controls that it has made
};

} // namespace

void FillArchivePage(ui::UI_SubView& page)
{
    PlaceCaption(page, 16, L"A panel from an archive");
    PlaceCaption(page, 234, L"The archive");
    // The callbacks of both buttons share the editor, which keeps it alive after this function
    // returns.
    auto const editor = boost::make_shared<PanelEditor>(page);

    // The file stands beside this source and is built into the program.
    editor->SetText(host::GetEmbeddedFile(L"Archives_page", L"xml"));
    // Reads the field that was filled just above, so the text has to be set first.
    editor->BuildPanel();

    auto const addButton = [&](float y, wchar_t const* text, void (PanelEditor::*act)()) {
        auto& button = Place<UI_TextButton>(page, {288, y, 170, 21});
        button.SetText(text);
        button.NotifyWhenChanged(Callback([=] { ((*editor).*act)(); }));
    };
    addButton(56, L"Build from the text", &PanelEditor::BuildPanel);
    addButton(86, L"Write the controls back", &PanelEditor::WritePanel);
}

} // namespace gallery
