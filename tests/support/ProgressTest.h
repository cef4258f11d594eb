#pragma once

#include "support/ControlTest.h"
#include "zylui/progress/ProgressCategoryContainer.h"

namespace zylui::utility {

// Jobs in the background, which the next test does not find. News reaches the listeners when the
// desk runs.
class ProgressTest : public controls::ControlTest {
protected:
    ~ProgressTest() override
    {
        for (auto const& left : container.GetProgressCategories())
            container.RemoveProgressCategory(left);
        desk.Run();
    }

    ProgressCategoryContainer& container = ProgressCategoryContainer::GetInstance();
    boost::intrusive_ptr<ProgressCategory> category =
        container.GetOrCreateProgressCategory(L"Rendering");
    boost::intrusive_ptr<ProgressItem> item = category->CreateProgressItem(L"Scene 1");
};

} // namespace zylui::utility
