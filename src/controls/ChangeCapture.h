#pragma once

#include "zylui/controls/UI_InteractiveControlView.h"
#include "zylui/ui/InputCapture.h"

#include <algorithm>
#include <functional>
#include <utility>
#include <vector>

namespace zylui::controls {

// What people change while they hold a button. The rule of Draft.h holds here, too: an owner who
// shows all again sets the value from before, since he has not heard of a result yet, and takes
// nothing from people. Another one that he sets takes the place of both, and Escape brings it back.
// But steps follow each other so quickly here that he may also give back older ones late.
template <class Value> class HeldValue {
public:
    using Get = std::function<Value()>;
    using Set = std::function<void(Value const&)>;
    using AreAlike = std::function<bool(Value const&, Value const&)>; // for who keeps floats
    HeldValue(Get get, Set set, AreAlike areAlike)
        : mGet(std::move(get))
        , mSet(std::move(set))
        , mAreAlike(std::move(areAlike))
        , mSteps{mGet()}
    {
    }

    template <class Step> void ChangeBy(Step const& step) // within which the owner may correct it
    {
        NoticeOwner();
        step();
        mSteps.push_back(mGet());
    }
    bool TakeBack() // the held one, if it was lost
    {
        NoticeOwner();
        bool const isLost = !mAreAlike(mGet(), mSteps.back());
        if (isLost)
            mSet(mSteps.back());
        return isLost;
    }
    void Restore()
    {
        NoticeOwner();
        mSet(mSteps.front());
    }
    bool IsNew() const { return !(mGet() == mSteps.front()); }

private:
    void NoticeOwner()
    {
        Value const now = mGet();
        bool const isKnown = std::any_of(mSteps.rbegin(), mSteps.rend(),
            [&](Value const& step) { return mAreAlike(now, step); });
        if (!isKnown)
            mSteps = {now};
    }

    Get const mGet;
    Set const mSet;
    AreAlike const mAreAlike;
    std::vector<Value> mSteps; // the value from before, and at the end the held one
};

inline bool AreAlikeAsFloats(double a, double b)
{
    return static_cast<float>(a) == static_cast<float>(b);
}

// A press on a control until its release, during which the value changes: one interactive change. A
// cancelled one gives back the value from before.
class ChangeCapture : public ui::InputCapture {
public:
    ChangeCapture(UI_InteractiveControlView* control, ui::MouseEvent const& press);

    // PointerCapture
    void Begin() override { BeginChange(); }
    void End() override;

protected:
    // Answers false when a listener has ended this capture. Steps of the drag call it, too: when a
    // listener took the focus, the editing of the control's text ended, and the change with it.
    bool BeginChange();
    // Whether no listener has ended this capture
    bool IsHeld() const { return ui::UI_NodeManager::GetConst()->GetInputCapture() == this; }
    void GoOnFromHeldValue(); // wherever the owner has set it meanwhile

    virtual void TellResult() { GetControl()->FinishedUserChange(); }

private:
    virtual void RestoreValue() = 0;
    virtual bool TakeBackHeldValue() { return false; } // if it was lost (HeldValue)

    boost::intrusive_ptr<UI_InteractiveControlView> GetControl() const;
};

} // namespace zylui::controls
