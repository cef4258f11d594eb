#include "zylui/ui/PointerEvent.h"

#include "zylui/ui/UI_NodeManager.h"

namespace zylui::ui {

namespace {

using utility::InteractionRegistry;

InteractionRegistry::Interaction GetInteraction(PointerEvent::SubType subType)
{
    switch (subType) {
    case PointerEvent::kSubTypeMouse:
        return InteractionRegistry::kInteractionMouse;
    case PointerEvent::kSubTypeTouch:
        return InteractionRegistry::kInteractionTouch;
    case PointerEvent::kSubTypeOther:
        return InteractionRegistry::kInteractionOther;
    case PointerEvent::kSubTypePen:
        return InteractionRegistry::kInteractionPen;
    }
    return InteractionRegistry::kInteractionUnknown;
}

} // namespace

PointerEvent::PointerEvent(Action action, PointT<float> const& position,
    Flags<unsigned char> modifiers, OS_Event const& osEvent, SubType subType)
    : mAction(action)
    , mPosition(position)
    , mModifiers(modifiers)
    , mOSEvent(osEvent)
    , mSubType(subType)
{
    UI_NodeManager* const manager = UI_NodeManager::Get();
    if (action == kActionDown && manager)
        manager->GetInteractionRegistry().RegisterInteraction(GetInteraction(subType));
}

// Each kind of event has a virtual function in the library. Else the library would share the tables
// of the first plug-in that asks for the kind of one, which could not be closed any more.
PointerEvent::~PointerEvent() = default;

} // namespace zylui::ui
