/*
 * Shows one item of the list in a panel of controls and writes back what people change there. The
 * constructor builds the panel and calls Connect for each plain field, which leaves one function
 * in mShow and one in mStore. Show copies the item with the given id into the controls; a change
 * in a control runs Store, which writes the fields back through ShotList::Change. The colour goes
 * its own way through a dialog. Listen plays the sound while a timer feeds the level meter from a
 * queue, and that queue also tells whether something is playing.
 */
#include "Properties.h"

#include "../shared/Host.h"
#include "Sound.h"
#include "zylui/dialogs/SimpleBoxes.h"
#include "zylui/dialogs/UI_FilePicker.h"
#include "zylui/numbers/UI_NumberEdit.h"
#include "zylui/panels/ColorPickerDialog.h"
#include "zylui/popups/UI_Popup.h"
#include "zylui/utility/WinConversions.h"

#include <boost/algorithm/string/replace.hpp>

namespace shotlist {

using zylui::Callback;

namespace {

constexpr Long32 kTimer = 1;

// Takes "1:30" for 90, too.
class LengthEdit : public UI_NumberEdit {
    bool AcceptTypedText(UTF16String const& text, bool atEnd) override
    {
        // "1:30" becomes "1*60+30", which the base class works out as a sum. One colon is
        // replaced, so there are minutes and seconds but no hours.
        return UI_NumberEdit::AcceptTypedText(
            boost::replace_first_copy(text, L":", L"*60+"), atEnd);
    }
};

// The controls that archives know under no name of their own
boost::intrusive_ptr<ui::UI_Node> MakeControl(std::wstring const& name)
{
    if (name == L"NotesEdit")
        return new UI_TextEdit(
            Flags<ULong32>(kEditTextFlag_Multiline | kEditTextFlag_VerticalScrollBar));
    if (name == L"LengthEdit")
        return new LengthEdit;
    if (name == L"UI_Swatch")
        return new UI_Swatch;
    if (name == L"UI_FilePicker")
        return new UI_FilePicker(L"Choose...", /*measureCharacters=*/30);
    return nullptr;
}

} // namespace

// Members are made in the order of the class, not of this list. mNodes has to stand before mPanel,
// whose building fills it, and both before the references that Get looks up there.
Properties::Properties(ShotList& list)
    : mList(list)
    , mPanel(ui::UI_NodeBuilder(host::GetEmbeddedFile(L"Properties", L"xml"))
                 .Build(ui::UI_NodeManager::GetConst()->GetOSDrawSupplier(), mNodes, MakeControl))
    , mColor(Get<UI_Swatch>("Color"))
    , mListen(Get<UI_TextButton>("Listen"))
    , mLevel(Get<UI_LevelMeter>("Level"))
{
    UI_SetLocalRectF(mPanel->UI_GetLocalRectF(true));
    UI_SetLayoutsChildren(true);
    ChildPushBack(mPanel);

    auto& state = Get<UI_Popup>("State");
    // Connect turns the value of the popup straight into Item::state, so the names must stand in
    // the order of the states.
    state.SetItems({std::begin(kStateNames), std::end(kStateNames)});
    auto& sound = Get<UI_FilePicker>("Sound");
    sound.SetPickerType(kFilePickerOpenFile);
    sound.SetFilter({{L"Sounds (*.wav)", L"wav", L"wav"}});
    sound.SetWantsFocus(true);

    Connect<UI_TextEdit>("Name", &Item::name, kAll);
    Connect<UI_TextEdit>("Notes", &Item::notes, kAll);
    Connect<UI_NumberEdit>("Seconds", &Item::seconds, kShots);
    Connect<UI_Popup>("State", &Item::state, kShots);
    Connect<UI_FilePicker>("Sound", &Item::sound, kShots);
    // Escape takes back a new name, but no notes: there may be pages of them.
    auto& notes = Get<UI_TextEdit>("Notes");
    notes.NotifyWhenChangedInteractively(Callback([&notes] { notes.GoOnFromHere(); }));
    for (char const* const name : {"Name", "Notes"})
        Get<UI_TextEdit>(name).NotifyWhenEditEnds(Callback([this] { Store(); }));
    mColor.NotifyWhenChanged(Callback([this] { PickColor(); }));
    mListen.NotifyWhenChanged(Callback([this] { Listen(); }));
    // Nothing is chosen yet, so the controls start out disabled.
    Show(0);
}

template <class Control> Control& Properties::Get(char const* name) const
{
    return *zylcore::utility::CheckedDynamicCast<Control>(mNodes.at(name));
}

template <class Control, class Value>
void Properties::Connect(char const* name, Value Item::*value, Owner owner)
{
    auto& control = Get<Control>(name);
    control.NotifyWhenChanged(Callback([this] { Store(); }));
    mStore.push_back([=, &control](Item& item) {
        // A scene shows the sum of its shots as its length, and that must not be written back.
        // With shots of 10 and 20 seconds it shows 30; stored in the scene itself, those 30 would
        // be added again and the next sum would be 60.
        if (!item.isScene || owner == kAll)
            item.*value = Value(control.GetValue());
    });
    mShow.push_back([=, &control](Item const& item) {
        control.SetValue(item.*value);
        control.SetDisabled(item.id == 0 || (item.isScene && owner == kShots));
    });
}

// All at once: people may turn the wheel over one control while they type into another.
void Properties::Store()
{
    // One call of Change for all the fields makes one step to undo, and none when the values are
    // what they were.
    mList.Change(mID, [this](Item& item) {
        for (auto const& store : mStore)
            store(item);
    });
}

void Properties::Show(int id)
{
    Item const* const chosen = mList.Find(id);
    // A copy, so that the sum for a scene stays out of the list. With no item found, an empty one
    // clears the controls.
    Item item = chosen ? *chosen : Item();
    if (item.isScene)
        item.seconds = GetSeconds(item);
    // Show also runs after each change of the list, with the same id, and the sound should play on
    // then.
    if (id != mID)
        StopListening();
    mID = id;
    for (auto const& show : mShow)
        show(item);
    mColor.SetValue(new drawbot::UnManagedRGBA(utility::WINtoZYL(item.color)));
    mColor.SetDisabled(!chosen);
    mListen.SetDisabled(item.sound.empty());
}

void Properties::PickColor()
{
    boost::intrusive_ptr<sharedui::ColorPickerDialog> const dialog(
        new sharedui::ColorPickerDialog(UI_GetDrawSupplier(), this, /*hdrSupported=*/false));
    dialog->SetColor(utility::WINtoZYL(mList.Find(mID)->color));
    dialog->RunModal();
    // The list is changed after OK alone, so the colours tried out in the dialog leave no steps to
    // undo.
    if (dialog->GetResponse() == ui::UI_DialogViewContainer::kResponseOK)
        mList.Change(
            mID, [&](Item& item) { item.color = utility::ZYLtoWIN(dialog->GetColorRGB()); });
}

void Properties::Listen()
{
    // Levels are left while the sound plays, so this press means stop.
    if (!mLevels.empty())
        return StopListening();
    std::wstring const path = mList.Find(mID)->sound;
    mLevels = ReadLevels(path);
    if (mLevels.empty())
        return dialogs::SimpleErrorMessageBox(
            UI_GetDrawSupplier(), L"Sound", L"\"" + path + L"\" cannot be played.", this);
    // Returns at once, and the sound plays on while the timer takes one level from the queue at
    // each tick. The meter keeps step because the ticks come as often as there are levels in a
    // second.
    PlaySoundW(path.c_str(), nullptr, SND_FILENAME | SND_ASYNC);
    UI_InstallTimer(1.f / kLevelsPerSecond, kTimer);
    mListen.SetText(L"Stop");
}

void Properties::StopListening()
{
    // When the timer has used up the levels the queue is already empty, so the end of the sound is
    // not cut off. It is silenced here when people stop early or choose another item.
    if (!mLevels.empty())
        PlaySoundW(nullptr, nullptr, 0);
    mLevels.clear();
    UI_RemoveTimer(kTimer);
    mListen.SetText(L"Listen");
    mLevel.Reset();
}

bool Properties::UI_DoTimerNotify(Long32 id)
{
    if (id != kTimer)
        return UI_SubView::UI_DoTimerNotify(id);
    // There is a level to take at each tick: Listen starts the timer with a filled queue, and the
    // timer goes when the last one is taken.
    mLevel.SetLevel(mLevels.front());
    mLevels.pop_front();
    if (mLevels.empty())
        StopListening();
    return true;
}

} // namespace shotlist
