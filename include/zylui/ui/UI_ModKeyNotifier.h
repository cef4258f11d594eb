#pragma once

#include "zylcore/objects/SharedFunctions.h"
#include "zylui/Export.h"
#include "zylui/Types.h"

#include <boost/function.hpp>
#include <boost/shared_ptr.hpp>

namespace zylui::ui {

// Tells controls without the keyboard focus when the set of held modifier keys changes.
class ZYLUI_API UI_ModKeyNotifier {
public:
    using ModKeyChangedFunction =
        boost::shared_ptr<boost::function<void(Flags<unsigned char> modifiers)>>;

    static UI_ModKeyNotifier& Get();
    static UI_ModKeyNotifier const& GetConst() { return Get(); }

    virtual ~UI_ModKeyNotifier();
    UI_ModKeyNotifier(UI_ModKeyNotifier const&) = delete;
    UI_ModKeyNotifier& operator=(UI_ModKeyNotifier const&) = delete;

    // Empty the function to be told no more.
    void InstallModKeyChangedFunction(ModKeyChangedFunction function);

    void DispatchModKeyEvent(Flags<unsigned char> modifiers);

private:
    UI_ModKeyNotifier() = default;

    zylcore::utility::SharedFunctions<ModKeyChangedFunction> mChangedFunctions{true};
    Flags<unsigned char> mLastModifiers;
};

} // namespace zylui::ui
