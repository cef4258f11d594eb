#include "support/ControlTest.h"
#include "zylcore/errors/ErrorManager.h"
#include "zylcore/objects/ScIncDec.h"
#include "zylui/containers/UI_ScrollView.h"
#include "zylui/controls/UI_TextButton.h"
#include "zylui/sliders/UI_Slider.h"
#include "zylui/ui/InputCapture.h"
#include "zylui/ui/KeyboardFocus.h"

#include <algorithm>
#include <array>
#include <random>
#include <stdexcept>

namespace zylui::ui {
namespace {

// Two windows with views and controls, which are worked from outside as a user does and changed
// from inside every callback of the nodes. The numbers come from the seed alone.
class Playground {
public:
    Playground(platform::TestDesk& desk, unsigned seed)
        : mDesk(desk)
        , mRandom(seed)
    {
    }
    ~Playground()
    {
        mPlaying = false;
        UI_NodeManager::Get()->EndActiveCaptures(true); // they hold nodes
    }

    void RunStep();
    void CheckTree() const;

    // What nodes do in their callbacks: mostly nothing
    void Interfere();

    void Enter(UI_Node* node) { mNodes.push_back(node); }
    void Leave(UI_Node* node)
    {
        mNodes.erase(std::remove(mNodes.begin(), mNodes.end(), node), mNodes.end());
    }

private:
    int Pick(int count) { return static_cast<int>(mRandom() % static_cast<unsigned>(count)); }
    float PickFloat(int count) { return static_cast<float>(Pick(count)); }
    RectT<float> PickFrame()
    {
        return {PickFloat(300), PickFloat(200), PickFloat(200), PickFloat(200)};
    }
    boost::intrusive_ptr<UI_Node> PickNode();
    boost::intrusive_ptr<UI_Node> MakeNode();
    void ChangeTree();

    platform::TestDesk& mDesk;
    std::mt19937 mRandom;
    std::vector<UI_Node*> mNodes; // all that are alive, in a window or not
    std::vector<boost::intrusive_ptr<UI_Node>> mKept; // as hosts keep some
    std::array<boost::intrusive_ptr<TestWindow>, 2> mWindows;
    int mDepth = 0;
    bool mPlaying = true;
};

// A node that lets the playground interfere whenever it is called
template <class Base> class Restless : public Base {
public:
    template <class... Arguments>
    explicit Restless(Playground& playground, Arguments&&... arguments)
        : Base(std::forward<Arguments>(arguments)...)
        , mPlayground(playground)
    {
        this->UI_SetWantsKeyboardFocus(true);
        this->UI_SetWantsKeyboardFocusFromAdvance(true);
        mPlayground.Enter(this);
    }
    ~Restless() override { mPlayground.Leave(this); }

    bool UI_DoPreMouseEvent(UI_Node*, MouseEvent const&) override { return Answer(false); }
    bool UI_DoMouseEvent(UI_Node* target, MouseEvent const& event) override
    {
        mPlayground.Interfere();
        return Answer(Base::UI_DoMouseEvent(target, event));
    }
    bool UI_DoPreKeyboardEvent(UI_Node*, KeyboardEvent const&) override { return Answer(false); }
    bool UI_DoKeyboardEvent(UI_Node* target, KeyboardEvent const& event) override
    {
        mPlayground.Interfere();
        return Answer(Base::UI_DoKeyboardEvent(target, event));
    }
    bool UI_DoCursor(UI_Node*, PointT<float> const&, Flags<unsigned char>) override
    {
        return Answer(false);
    }
    bool UI_DoTimerNotify(Long32 id) override
    {
        return Answer(Base::UI_DoTimerNotify(id) || id < 50);
    }
    void UI_PrepareForKeyboardFocusFromAdvance(UI_Node* candidate) override
    {
        auto const keepAlive = zylcore::utility::HoldIfCounted(this);
        mPlayground.Interfere();
        Base::UI_PrepareForKeyboardFocusFromAdvance(candidate);
    }
    void UI_NotifyBeforeFocusChangeWithOS(bool gaining, FocusChangeReason reason) override
    {
        Base::UI_NotifyBeforeFocusChangeWithOS(gaining, reason);
        mPlayground.Interfere();
    }
    void ChildAdded(boost::intrusive_ptr<UI_Node> child) override
    {
        Base::ChildAdded(child);
        mPlayground.Interfere();
    }
    void ChildRemoved(boost::intrusive_ptr<UI_Node> child) override
    {
        Base::ChildRemoved(child);
        mPlayground.Interfere();
    }
    void UI_ThemeUpdated(Flags<ULong32> flags) override
    {
        Base::UI_ThemeUpdated(flags);
        mPlayground.Interfere();
    }

protected:
    void UI_FocusChanged(FocusChangeReason reason) override
    {
        Base::UI_FocusChanged(reason);
        mPlayground.Interfere();
    }
    void UI_MouseOverChanged() override
    {
        Base::UI_MouseOverChanged();
        mPlayground.Interfere();
    }
    void UI_DisabledStateChanged() override
    {
        Base::UI_DisabledStateChanged();
        mPlayground.Interfere();
    }
    void UI_SizeChanged(RectT<float> const& bounds) override
    {
        Base::UI_SizeChanged(bounds);
        mPlayground.Interfere();
    }
    void UI_NodeChanged(UI_Node::NodeChange change) override
    {
        Base::UI_NodeChanged(change);
        mPlayground.Interfere();
    }

private:
    bool Answer(bool answer)
    {
        mPlayground.Interfere();
        return answer;
    }

    Playground& mPlayground;
};

class RestlessCapture : public InputCapture {
public:
    RestlessCapture(Playground& playground, boost::intrusive_ptr<UI_Node> node)
        : InputCapture(std::move(node), MakePress())
        , mPlayground(playground)
    {
    }
    void Begin() override { mPlayground.Interfere(); }
    void End() override { mPlayground.Interfere(); }
    bool DoMouseEvent(MouseEvent const&) override
    {
        mPlayground.Interfere();
        return false;
    }

private:
    Playground& mPlayground;
};

boost::intrusive_ptr<UI_Node> Playground::PickNode()
{
    if (mNodes.empty())
        return MakeNode();
    UI_Node* const node = mNodes[static_cast<std::size_t>(Pick(static_cast<int>(mNodes.size())))];
    return zylcore::utility::HoldIfCounted(node);
}

boost::intrusive_ptr<UI_Node> Playground::MakeNode()
{
    using namespace controls;
    boost::intrusive_ptr<UI_Node> node;
    switch (Pick(6)) {
    case 0:
        node = new Restless<UI_TextButton>(*this);
        break;
    case 1:
        node = new Restless<UI_Slider>(*this, kSliderPointsUp, false);
        break;
    case 2:
        node = new Restless<UI_ScrollView>(*this);
        break;
    default:
        node = new Restless<UI_SubView>(*this);
    }
    node->UI_SetLocalRectF(PickFrame());
    node->UI_Show(true);
    return node;
}

void Playground::ChangeTree()
{
    boost::intrusive_ptr<UI_Node> const node = PickNode();
    boost::intrusive_ptr<UI_Node> const other = PickNode();
    if (!node || !other)
        return; // one that is made or destroyed just now
    UI_NodeManager* const manager = UI_NodeManager::Get();
    UI_Container* const parent = node->UI_GetParentContainer();
    auto const size = static_cast<int>(node->ChildSize());
    auto const isPlain = [](auto const& candidate) { // the others need their parts
        return dynamic_cast<Restless<UI_SubView>*>(candidate.get()) != nullptr;
    };
    switch (Pick(24)) {
    case 0:
    case 1:
    case 2:
        if (mNodes.size() < 60)
            node->ChildPushBack(MakeNode());
        break;
    case 3:
        if (TestWindow* const window = mWindows[static_cast<std::size_t>(Pick(2))].get())
            window->ChildPushBack(node);
        break;
    case 4:
        if (node != other && !other->UI_IsChildOf(*node) && isPlain(other))
            other->ChildInsert(
                static_cast<std::size_t>(Pick(static_cast<int>(other->ChildSize()) + 1)), node);
        break;
    case 5:
        if (parent)
            parent->ChildRemove(node);
        break;
    case 6:
        if (size > 1 && isPlain(node))
            node->ChildMove(
                static_cast<std::size_t>(Pick(size)), static_cast<std::size_t>(Pick(size)));
        break;
    case 7:
        if (isPlain(node))
            node->DeleteChildren();
        break;
    case 8:
    case 9:
        node->UI_Show(Pick(3) > 0);
        break;
    case 10:
    case 11:
        node->UI_SetDisabled(Pick(3) == 0);
        break;
    case 12:
    case 13:
        node->UI_GainKeyboardFocus(static_cast<FocusChangeReason>(Pick(5)));
        break;
    case 14:
        node->UI_LoseKeyboardFocus();
        break;
    case 15:
        UI_AdvanceFocus(Pick(2) == 0, -1, node.get());
        break;
    case 16:
        manager->BeginInputCapture(new RestlessCapture(*this, node));
        break;
    case 17:
        manager->EndActiveCaptures(Pick(2) == 0);
        break;
    case 18:
        node->UI_InstallTimer(static_cast<float>(Pick(20)) / 100, Pick(100));
        break;
    case 19:
        node->UI_RemoveTimer(Pick(100));
        break;
    case 20:
        node->UI_SetLocalRectF(PickFrame());
        break;
    case 21:
        if (Pick(2) == 0)
            manager->AddMouseEventFilterNode(node.get());
        else
            manager->AddKeyboardEventFilterNode(node.get());
        break;
    case 22:
        mKept.push_back(node);
        if (mKept.size() > 10)
            std::exchange(mKept, {});
        break;
    case 23:
        if (Pick(8) == 0)
            std::exchange(mWindows[static_cast<std::size_t>(Pick(2))], nullptr);
        else if (Pick(4) == 0)
            throw std::runtime_error("a listener failed");
        break;
    }
}

void Playground::Interfere()
{
    if (!mPlaying || mDepth > 3 || Pick(12) > 0)
        return;
    zylcore::utility::ScIncDec<int> const deeper(&mDepth);
    ChangeTree();
}

void Playground::RunStep()
{
    for (std::size_t i = 0; i < mWindows.size(); ++i) {
        if (mWindows[i])
            continue;
        mWindows[i] = new Restless<TestWindow>(
            *this, RectT<Long32>(static_cast<Long32>(i) * 400, 0, 400, 300));
        mWindows[i]->UI_Show(true);
    }
    POINT const place{Pick(800), Pick(300)};
    int const keys[] = {VK_TAB, VK_SPACE, VK_RETURN, VK_ESCAPE, VK_RIGHT};
    switch (Pick(10)) {
    case 0:
        mDesk.MoveTo(place);
        break;
    case 1:
        mDesk.Click(place);
        break;
    case 2:
        mDesk.Drag(place, {Pick(800), Pick(300)});
        break;
    case 3:
        mDesk.Wheel(Pick(3) - 1);
        break;
    case 4:
        mDesk.Press(keys[Pick(5)]);
        break;
    case 5:
        mDesk.Advance(Pick(300));
        break;
    case 6:
        if (auto const& window = mWindows[static_cast<std::size_t>(Pick(2))])
            mDesk.GetScreenshot(window->GetPlatformWindow());
        break;
    default:
        zylcore::config::ErrorManager::Get().Run([this] { ChangeTree(); });
    }
}

void Playground::CheckTree() const
{
    UI_Node const* const leaf = UI_Node::UI_GetKeyboardFocusLeafNode();
    for (UI_Node* const node : mNodes) {
        for (std::size_t i = 0; i < node->ChildSize(); ++i) {
            UI_Node const& child = *node->ChildGet(i);
            ASSERT_EQ(child.UI_GetParentNode(), node);
            ASSERT_EQ(child.UI_GetIndex(), static_cast<int>(i));
        }
        UI_Node const* const parent = node->UI_GetParentNode();
        ASSERT_EQ(node->UI_GetIndex() >= 0, parent != nullptr);
        ASSERT_EQ(node->UI_GetParentDisabled(), parent && parent->UI_IsDisabled());
        ASSERT_EQ(
            node->UI_HasKeyboardFocus(false), leaf && (leaf == node || leaf->UI_IsChildOf(*node)));
    }
}

class CallbacksTest : public NodeTest, public testing::WithParamInterface<unsigned> { };

} // namespace

TEST_P(CallbacksTest, MayChangeTheTreeInAnyWay)
{
    Playground playground(desk, GetParam());
    for (int step = 0; step < 1000; ++step) {
        SCOPED_TRACE(step);
        playground.RunStep();
        ASSERT_NO_FATAL_FAILURE(playground.CheckTree());
    }
}

INSTANTIATE_TEST_SUITE_P(Seeds, CallbacksTest, testing::Range(1u, 6u));

} // namespace zylui::ui
