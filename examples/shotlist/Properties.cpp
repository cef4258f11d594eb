#include "Properties.h"

#include "../shared/Host.h"
#include "Sound.h"
#include "zylcore/numbers/Numbers.h"
#include "zylui/panels/ColorPickerDialog.h"
#include "zylui/utility/Sounds.h"
#include "zylui/utility/WinConversions.h"

namespace shotlist {

using host::Callback;

namespace {

constexpr Long32 kTimer = 1;

// Seconds, or minutes and seconds: "1:04.5"
class LengthEdit : public UI_NumberEdit {
public:
    LengthEdit() { SetFormatFlags(Flags<unsigned short>(zylcore::utility::kFormatNoLocalization)); }

private:
    std::wstring GetShownText() const override { return ToText(GetValue()); }
    bool TakeTypedText(std::wstring const& text, bool atEnd) override
    {
        std::wstring sum = text;
        if (std::size_t const colon = text.find(L':'); colon != text.npos)
            sum.replace(colon, 1, L"*60+");
        return UI_NumberEdit::TakeTypedText(sum, atEnd);
    }
};

// The controls that archives know under no name of their own
boost::intrusive_ptr<ui::UI_Node> MakeControl(std::wstring const& name)
{
    if (name == L"LengthEdit")
        return new LengthEdit;
    if (name == L"UI_Swatch")
        return new UI_Swatch;
    if (name == L"UI_FilePicker")
        return new UI_FilePicker(L"Choose...", /*measureCharacters=*/30);
    if (name == L"UI_LevelMeterView")
        return new UI_LevelMeterView(/*channelCount=*/1, UI_LevelMeterView::kHorizontal, {}, L"");
    return nullptr;
}

} // namespace

Properties::Properties(ShotList& list)
    : mList(list)
    , mPanel(ui::UI_NodeBuilder(host::GetEmbeddedFile(L"Properties", L"xml"))
                 .Build(ui::UI_NodeManager::GetConst()->GetOSDrawSupplier(), mNodes, MakeControl))
    , mName(Get<UI_TextEdit>("Name"))
    , mNotes(Get<UI_TextEdit>("Notes"))
    , mColor(Get<UI_Swatch>("Color"))
    , mCamera(Get<UI_Popup>("Camera"))
    , mLength(Get<UI_NumberEdit>("Length"))
    , mState(Get<UI_Popup>("State"))
    , mSound(Get<UI_FilePicker>("Sound"))
    , mListen(Get<UI_TextButton>("Listen"))
    , mMeter(Get<UI_LevelMeterView>("Levels"))
{
    UI_SetLocalRectF(mPanel->UI_GetLocalRectF(true));
    UI_SetLayoutsChildren(true);
    ChildPushBack(mPanel);

    Connect(mName, L"Name", [this](Item& item) { item.name = mName.GetValue(); });
    Connect(mNotes, L"Notes", [this](Item& item) { item.notes = mNotes.GetValue(); });
    Connect(mCamera, L"Camera", [this](Item& item) {
        item.camera = mCamera.GetValue() == 0 ? L"" : mCamera.GetValueString(); // "None"
    });
    Connect(mLength, L"Length", [this](Item& item) { item.seconds = mLength.GetValue(); });
    Connect(mState, L"State", [this](Item& item) { item.state = int(mState.GetValue()); });
    Connect(mSound, L"Sound", [this](Item& item) { item.sound = mSound.GetValue(); });
    mColor.NotifyWhenChanged(Callback([this] { PickColor(); }));
    mListen.NotifyWhenChanged(Callback([this] { Listen(); }));

    mSound.SetPickerType(kFilePickerOpenFile);
    mSound.SetFilter({{L"Sounds (*.wav)", L"wav", L"wav"}});
    mSound.SetWantsFocus(true);
    Show(0);
}

template <class Control> Control& Properties::Get(char const* name) const
{
    return *zylcore::utility::CheckedDynamicCast<Control>(mNodes.at(name));
}

void Properties::Connect(
    UI_ControlView& control, std::wstring const& change, std::function<void(Item&)> const& take)
{
    control.NotifyWhenChanged(Callback([this, change, take] { mList.Change(change, mID, take); }));
}

void Properties::Show(int id)
{
    Item const* const chosen = mList.Find(id);
    Item const item = chosen ? *chosen : Item();
    bool const isShot = chosen && !chosen->isScene;
    if (id != mID || !isShot)
        StopListening();
    mID = id;

    mName.SetValue(item.name);
    mNotes.SetValue(item.notes);
    mColor.SetValue(chosen ? new drawbot::UnManagedRGBA(utility::WINtoZYL(item.color)) : nullptr);
    mCamera.SetValueString(
        item.camera.empty() ? mCamera.GetItemString(0) : item.camera, /*lookUp=*/true);
    mLength.SetValue(GetSeconds(item));
    mState.SetValue(isShot ? item.state : -1);
    mSound.SetValue(item.sound);

    using Controls = std::initializer_list<UI_ControlView*>;
    for (UI_ControlView* const control : Controls{&mName, &mNotes, &mColor})
        control->SetDisabled(!chosen);
    for (UI_ControlView* const control : Controls{&mCamera, &mLength, &mState, &mSound})
        control->SetDisabled(!isShot);
    mListen.SetDisabled(item.sound.empty());
}

void Properties::PickColor()
{
    boost::intrusive_ptr<sharedui::ColorPickerDialog> const dialog(
        new sharedui::ColorPickerDialog(UI_GetDrawSupplier(), this, /*hdrSupported=*/false));
    dialog->SetColor(utility::WINtoZYL(mList.Find(mID)->color));
    dialog->RunModal();
    if (dialog->GetResponse() != ui::UI_DialogViewContainer::kResponseOK)
        return;
    mList.Change(
        L"Label", mID, [&](Item& item) { item.color = utility::ZYLtoWIN(dialog->GetColorRGB()); });
}

void Properties::Listen()
{
    if (!mLevels.empty()) // it plays
        return StopListening();
    std::wstring const path = mSound.GetValue();
    mLevels = ReadLevels(path);
    mMoment = 0;
    if (mLevels.empty())
        return utility::Beep();
    PlaySoundW(path.c_str(), nullptr, SND_FILENAME | SND_ASYNC);
    UI_InstallTimer(1.f / kLevelsPerSecond, kTimer);
    mListen.SetText(L"Stop");
}

void Properties::StopListening()
{
    if (!mLevels.empty())
        PlaySoundW(nullptr, nullptr, 0);
    mLevels.clear();
    UI_RemoveTimer(kTimer);
    mListen.SetText(L"Listen");
    mMeter.ResetMeters();
}

bool Properties::UI_DoTimerNotify(Long32 id)
{
    if (id != kTimer)
        return UI_SubView::UI_DoTimerNotify(id);
    if (mMoment == mLevels.size())
        StopListening();
    else
        mMeter.SetLevel(mLevels[mMoment++], /*invalidate=*/true);
    return true;
}

} // namespace shotlist
