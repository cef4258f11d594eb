#pragma once

#include "zylui/automation/NodeAdapterManager.h"

namespace zylui::automateui {

// Asks live nodes for their properties, by the names that these have in archives:
//
//     float left = 0;
//     FuzzyPropertyManager("/").GetFuzzyPropertyForNode(button, "bounds/left", left);
//
// It doesn't matter which class of the node a property belongs to, nor how exactly it is stored. A
// missing property answers false and leaves the value. Keep one manager for many questions.
class ZYLUI_API FuzzyPropertyManager {
public:
    using NodePtr = boost::intrusive_ptr<ui::UI_Node>;

    FuzzyPropertyManager() = default; // keys are plain names
    explicit FuzzyPropertyManager(UTF8String const& separators) // each of these characters is one
        : mSeparators(separators)
    {
    }
    virtual ~FuzzyPropertyManager() = default;

    // A UTF16String, Long32, float or bool
    template <class T> bool GetFuzzyPropertyForNode(NodePtr node, UTF8String const& key, T& value);

    // The name of the node's class in archives
    bool GetMainAdapterNameForNode(NodePtr node, UTF16String& name);

protected:
    NodeAdapterManager::AdapterSet GetAdapters(NodePtr node);

private:
    UTF8String mSeparators;
    NodeAdapterManager mAdapterManager;
};

} // namespace zylui::automateui
