#include "zylui/archives/UI_NodeArchive.h"

#include "zylcore/errors/Contract.h"
#include "zylcore/objects/ScAtEnd.h"
#include "zylcore/proplist/Utils.h"
#include "zylui/drawbot/Drawbot.h"

#include <charconv>
#include <unordered_set>

namespace zylui::ui {
namespace {

constexpr char kSection[] = "section-";
constexpr char kChild[] = "child-";

// The lists "section-0", "section-1" and so on, by number. A count may be anything, and entries may
// be missing.
std::vector<PropList const*> GetNumberedLists(PropList const& list, UTF8String const& prefix)
{
    ULong32 count = 0;
    list.GetValue("count", count);

    std::vector<std::pair<ULong32, PropList const*>> numbered;
    auto const& values = list.GetValues();
    for (auto at = values.lower_bound(prefix);
         at != values.end() && at->first.compare(0, prefix.size(), prefix) == 0; ++at) {
        auto const* const digits = at->first.data() + prefix.size();
        auto const* const end = at->first.data() + at->first.size();
        ULong32 number = 0;
        auto const read = std::from_chars(digits, end, number);
        bool const isPlain = digits != end && (*digits != '0' || digits + 1 == end);
        auto const* const held = std::get_if<std::vector<PropList>>(&at->second);
        if (held && read.ec == std::errc() && read.ptr == end && isPlain && number < count)
            numbered.emplace_back(number, &held->front());
    }
    std::sort(numbered.begin(), numbered.end());

    std::vector<PropList const*> lists;
    lists.reserve(numbered.size());
    for (auto const& [number, held] : numbered)
        lists.push_back(held);
    return lists;
}

UI_NodeAdapterBase const* ReadAdapter(PropList const& list, char const* key)
{
    UTF16String name;
    list.GetValue(key, name);
    return UI_NodeAdapterBase::GetAdapterForName(name);
}

void WriteNode(
    UI_NodeAdapterBase::NodePtr const& node, UI_NodeAdapterBase const& adapter, PropList& entry);

void WriteChildren(
    UI_NodeAdapterBase::NodePtr const& node, UI_NodeAdapterBase const& adapter, PropList& section)
{
    PropList& children = section.NewSubList("children");
    ULong32 count = 0;
    for (auto child = adapter.ChildBegin(node); child != adapter.ChildEnd(node); ++child) {
        if (auto const* const own = UI_NodeAdapterBase::GetAdapterForNode(child->get()))
            WriteNode(*child, *own, children.NewSubList(kChild + std::to_string(count++)));
    }
    children.SetValue("count", count);
}

void WriteNode(
    UI_NodeAdapterBase::NodePtr const& node, UI_NodeAdapterBase const& adapter, PropList& entry)
{
    UTF16String const className = UI_NodeAdapterBase::GetClassNameForNode(node.get());
    if (!className.empty())
        entry.SetValue("className", className);
    entry.SetValue("adapter", adapter.GetName());

    PropList& sections = entry.NewSubList("sections");
    ULong32 count = 0;
    for (auto const* part = &adapter; part; part = part->GetBaseAdapter()) {
        PropList& section = sections.NewSubList(kSection + std::to_string(count++));
        section.SetValue("sectionName", part->GetName());
        part->GetProperties(node, section, /*omitEnumItems=*/true);
        if (part == &adapter && part->CanHaveChildren())
            WriteChildren(node, *part, section);
    }
    sections.SetValue("count", count);
}

} // namespace

// Reads one archive. Who makes a node for it finds those before it by their names.
class UI_NodeArchive::Reader_ {
public:
    Reader_(TagList& tags, NamedNodeMap& names, NodeClassFactory const& factory)
        : mTags(tags)
        , mNames(names)
        , mFactory(factory)
    {
    }

    boost::intrusive_ptr<UI_NodeTag> ReadNode(PropList const& entry)
    {
        auto const* const adapter = ReadAdapter(entry, "adapter");
        auto const tag = adapter ? MakeNode(*adapter, entry) : nullptr;
        if (!tag)
            return nullptr;

        auto const& node = tag->GetNode();
        UTF8String id;
        entry.GetValue(GetIDPropertyName(), id);
        AddName(id, node);
        if (auto const* const sections = entry.GetSubList("sections")) {
            for (auto const* const section : GetNumberedLists(*sections, kSection))
                ReadSection(node, *section);
        }
        if (node->UI_GetNodeID().empty())
            node->UI_SetNodeID(id);
        else
            AddName(node->UI_GetNodeID(), node);
        return tag;
    }

    // Once the tree stands
    void FinishTree(UI_NodeAdapterBase::NodePtr const& root)
    {
        Finish(root);
        // A container may keep some where no adapter finds them, such as pages that it shows later.
        for (auto given = mGiven.rbegin(); given != mGiven.rend(); ++given) { // parents first
            auto const& [child, parent] = *given;
            if (mTree.count(parent) && (child->UI_GetParentNode() || IsHeld(*child)))
                Finish(child);
        }
    }

    // Those that nobody took into the tree, or that have left it by now, end with the archive.
    void NameTree(UI_Node const& root, NamedNodeMap& names) const
    {
        for (auto const& [id, node] : mNamed) {
            UI_Node const* top = node;
            while (top != &root && top->UI_GetParentNode())
                top = top->UI_GetParentNode();
            if (mTree.count(node) && (top == &root || IsHeld(*top)))
                names[id] = node;
        }
    }

private:
    // By somebody else than its tag
    static bool IsHeld(UI_Node const& node)
    {
        return node.GetReferenceCount() > 1 || !UI_NodeAdapterBase::GetAdapterForNode(&node);
    }

    // Children come first, as their parents may go by their places. A container may keep some
    // aside, where only its adapter finds them.
    void Finish(UI_NodeAdapterBase::NodePtr const& node)
    {
        if (!mTree.insert(node.get()).second)
            return;
        auto const* const adapter = UI_NodeAdapterBase::GetAdapterForNode(node.get());
        std::vector<UI_NodeAdapterBase::NodePtr> children(node->ChildBegin(), node->ChildEnd());
        if (auto const* const container = adapter ? adapter->GetContainerAdapter() : nullptr)
            children.insert(children.end(), container->ChildBegin(node), container->ChildEnd(node));
        for (auto const& child : children)
            Finish(child);
        if (adapter)
            adapter->Finalize(node);
    }

    boost::intrusive_ptr<UI_NodeTag> MakeNode(
        UI_NodeAdapterBase const& adapter, PropList const& entry) const
    {
        UTF16String className;
        entry.GetValue("className", className);
        UI_NodeAdapterBase::NodePtr node;
        if (!className.empty() && !mFactory.empty())
            node = mFactory(className);
        if (!node) {
            auto const tag = adapter.CreateObject();
            if (className.empty())
                return tag->GetNode() ? tag : nullptr;
            node = tag->GetNode();
        }
        return node ? new UI_NodeTag(node, &adapter, className) : nullptr;
    }

    void ReadSection(UI_NodeAdapterBase::NodePtr const& node, PropList const& section)
    {
        auto const* const adapter = ReadAdapter(section, "sectionName");
        if (!adapter)
            return;
        adapter->SetProperties(node, section);
        adapter->Localize(node);
        auto const* const children =
            adapter->CanHaveChildren() ? section.GetSubList("children") : nullptr;
        if (!children)
            return;
        for (auto const* const entry : GetNumberedLists(*children, kChild)) {
            mTags.push_back(ReadNode(*entry));
            if (auto const child = mTags.back()) {
                adapter->ChildPushBack(node, child->GetNode());
                mGiven.emplace_back(child->GetNode().get(), node.get());
            }
        }
    }

    void AddName(UTF8String const& id, UI_NodeAdapterBase::NodePtr const& node)
    {
        if (id.empty())
            return;
        mNamed.emplace_back(id, node.get());
        mNames[id] = node.get();
    }

    TagList& mTags; // they keep the nodes
    NamedNodeMap& mNames;
    NodeClassFactory const& mFactory;
    std::vector<std::pair<UTF8String, UI_Node*>> mNamed; // the last one of a name gets it
    std::vector<std::pair<UI_Node*, UI_Node const*>> mGiven; // children, each with its parent
    std::unordered_set<UI_Node const*> mTree;
};

UI_NodeArchive::UI_NodeArchive() = default;

UI_NodeArchive::UI_NodeArchive(drawbot::SupplierInterface const* supplier, bool noAutoLayout)
    : mNoAutoLayout(noAutoLayout)
{
    if (!supplier)
        return;
    mSurface = supplier->NewOffscreenSurface(1, 1, true); // to measure texts on
    if (mSurface)
        mDrawbot = std::make_unique<drawbot::Drawbot>(supplier, mSurface.get());
}

UI_NodeArchive::~UI_NodeArchive() = default;

void UI_NodeArchive::BuildFromRootNode(
    boost::intrusive_ptr<UI_NodeTag> tag, std::map<UI_Node const*, UTF8String> const*)
{
    ZYL_REQUIRE(tag && tag->GetNode()); // or nothing would take the place of an archive
    mList.Clear();
    mList.SetValue("UINodeArchive", ULong32(1));
    WriteNode(tag->GetNode(), *tag->GetAdapter(), mList.NewSubList("root"));
}

UTF8String UI_NodeArchive::GetAsXML() const
{
    UTF8String xml;
    zylcore::proplist::utils::WritePropList(xml, mList);
    return xml;
}

void UI_NodeArchive::BuildFromPropList(
    PropList const& list, NamedNodeMap& namesOfCaller, NodeClassFactory factory)
{
    mTags.clear();
    auto const* const entry = list.GetSubList("root");
    if (!entry)
        return;

    NamedNodeMap names = namesOfCaller; // also after an error
    zylcore::utility::ScAtEnd const finished([&] { namesOfCaller.swap(names); });
    Reader_ reader(mTags, namesOfCaller, factory);
    auto const root = reader.ReadNode(*entry);
    mTags.push_front(root);
    if (!root)
        return;

    auto const& node = root->GetNode();
    auto const* adapter = mNoAutoLayout ? nullptr : root->GetAdapter();
    while (adapter && !adapter->AutoLayout(mDrawbot.get(), node, nullptr))
        adapter = adapter->GetBaseAdapter();

    reader.FinishTree(node);
    reader.NameTree(*node, names);
}

void UI_NodeArchive::BuildFromXML(
    UTF8String const& xml, NamedNodeMap& names, NodeClassFactory factory)
{
    PropList list;
    zylcore::proplist::utils::ReadPropList(xml, list);
    BuildFromPropList(list, names, std::move(factory));
}

} // namespace zylui::ui
