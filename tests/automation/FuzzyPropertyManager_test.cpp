#include "support/ControlTest.h"
#include "zylui/archives/NodeAdapterT.h"
#include "zylui/archives/ViewAdapters.h"
#include "zylui/automation/FuzzyPropertyManager.h"
#include "zylui/controls/UI_Checkbox.h"

#include <optional>

namespace zylui::automateui {
namespace {

using ui::NodeAdapterT;
using ui::PropertyTable;

class Dial : public controls::UI_Checkbox {
public:
    double GetAngle() const { return 0.5; }
    void SetAngle(double) { }
};

class FuzzyPropertyManagerTest : public controls::ControlTest {
protected:
    template <class T> std::optional<T> Get(ui::UI_Node* node, char const* key)
    {
        T value{};
        return manager.GetFuzzyPropertyForNode(node, key, value) ? std::optional<T>(value)
                                                                 : std::nullopt;
    }

    FuzzyPropertyManager manager{"/."};
};

} // namespace

TEST_F(FuzzyPropertyManagerTest, PropertiesOfEachClassAreFound)
{
    auto const box = Show(new controls::UI_Checkbox, {30, 10, 100, 20});
    box->UI_SetNodeID("Box");
    box->SetText(L"Loop");
    EXPECT_EQ(Get<bool>(box.get(), "visible"), true);
    EXPECT_EQ(Get<UTF16String>(box.get(), "id"), L"Box"); // stored in 8 bits
    EXPECT_EQ(Get<float>(box.get(), "bounds/left"), 30.f);
    EXPECT_EQ(Get<float>(box.get(), "bounds.left."), 30.f);
    EXPECT_EQ(Get<Long32>(box.get(), "visible"), std::nullopt);
    for (char const* const key : {"bounds", "bounds//left", "nowhere/left", "", "/"})
        EXPECT_EQ(Get<float>(box.get(), key), std::nullopt) << key;
    EXPECT_EQ(Get<bool>(nullptr, "visible"), std::nullopt);
    float left = 7;
    EXPECT_FALSE(FuzzyPropertyManager().GetFuzzyPropertyForNode(box, "bounds/left", left));
    EXPECT_EQ(left, 7);
}

TEST_F(FuzzyPropertyManagerTest, AdaptersOfPluginsComeAndGo)
{
    auto const dial = Show(new Dial, {0, 0, 100, 20});
    auto const getName = [&] {
        UTF16String name;
        EXPECT_TRUE(manager.GetMainAdapterNameForNode(dial, name));
        return name;
    };
    UTF16String const before = getName();
    std::optional<NodeAdapterT<Dial>> plugin;
    plugin.emplace(L"test::Dial", ui::UI_NodeAdapterBase::GetAdapterForName(before), true, false,
        PointT<float>(40, 40),
        PropertyTable<Dial>().Value("angle", &Dial::GetAngle, &Dial::SetAngle, 0.));
    EXPECT_EQ(getName(), L"test::Dial");
    EXPECT_EQ(Get<float>(dial.get(), "angle"), 0.5f);
    plugin.reset();
    EXPECT_EQ(getName(), before);
    EXPECT_EQ(Get<float>(dial.get(), "angle"), std::nullopt);

    UTF16String name = L"kept";
    EXPECT_FALSE(manager.GetMainAdapterNameForNode(nullptr, name));
    EXPECT_EQ(name, L"kept");
}

} // namespace zylui::automateui
