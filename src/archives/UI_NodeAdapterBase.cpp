#include "zylui/archives/UI_NodeAdapterBase.h"

#include "archives/Catalogue.h"
#include "zylcore/errors/Contract.h"
#include "zylcore/localization/Localizer.h"
#include "zylcore/text/Convert.h"
#include "zylui/archives/UI_NodeTag.h"

#include <algorithm>
#include <typeinfo>
#include <unordered_map>

namespace zylui::ui {
namespace {

constexpr struct {
    char const* key;
    unsigned short flag;
} kNumberFormats[] = {
    {"formatNormal", 0},
    {"formatNoLocalization", 1},
    {"formatLeadingSpaces", 2},
    {"formatNoTrailingZeros", 4},
    {"formatUseSeparator", 8},
    {"formatAlwaysSign", 16},
    {"formatPadSign", 32},
};

struct LocalizedText {
    UTF16String key, text;
};

struct ArchivedNode {
    UI_NodeAdapterBase const* adapter = nullptr;
    UTF16String className;
    UI_NodeTag const* tag = nullptr; // the one that registered it last
    std::map<UTF8String, std::vector<LocalizedText>> texts; // by property
};

struct Registry {
    UI_NodeAdapterBase::NameMap adapters;
    // The library's own, then those of hosts; also those whose name a later one has taken
    std::vector<UI_NodeAdapterBase const*> byAge;
    std::unordered_map<UI_Node const*, ArchivedNode> nodes;
};

// It never ends: adapters and tags of hosts may outlive the library's own objects.
Registry& GetRegistry()
{
    static auto* const registry = new Registry;
    return *registry;
}

ArchivedNode* FindArchivedNode(UI_Node const* node)
{
    auto const found = GetRegistry().nodes.find(node);
    return found == GetRegistry().nodes.end() ? nullptr : &found->second;
}

} // namespace

UI_NodeAdapterBase::UI_NodeAdapterBase(UTF16String const& name,
    UI_NodeAdapterBase const* baseAdapter, bool canCreate, bool canHaveChildren)
    : mName(name)
    , mBaseAdapter(baseAdapter)
    , mCanCreate(canCreate)
    , mCanHaveChildren(canHaveChildren)
{
    GetRegistry().byAge.push_back(this);
    GetRegistry().adapters[mName] = this;
}

UI_NodeAdapterBase::~UI_NodeAdapterBase()
{
    auto& [adapters, byAge, nodes] = GetRegistry();
    auto const own = std::find(byAge.begin(), byAge.end(), this);
    if (own == byAge.end())
        return; // a copy, which nobody finds by its name
    byAge.erase(own);
    auto const named = adapters.find(mName);
    if (named == adapters.end() || named->second != this)
        return;
    auto const before = std::find_if(
        byAge.rbegin(), byAge.rend(), [this](auto const* each) { return each->mName == mName; });
    if (before == byAge.rend())
        adapters.erase(named);
    else
        named->second = *before;
}

void UI_NodeAdapterBase::GetProperties(NodePtr node, PropList& section, bool) const
{
    GetProperties(node, section);
}

void UI_NodeAdapterBase::ChildPushBack(NodePtr parent, NodePtr child) const
{
    ZYL_REQUIRE(parent != 0 && child != 0);
    ZYL_REQUIRE(CanHaveChildren());
    parent->ChildPushBack(child);
}

void UI_NodeAdapterBase::ChildRemove(NodePtr parent, NodePtr child) const
{
    ZYL_REQUIRE(parent != 0 && child != 0);
    ZYL_REQUIRE(CanHaveChildren());
    parent->ChildRemove(child);
}

auto UI_NodeAdapterBase::ChildBegin(NodePtr parent) const -> ChildIterator
{
    ZYL_REQUIRE(parent != 0);
    return parent->ChildBegin();
}

auto UI_NodeAdapterBase::ChildEnd(NodePtr parent) const -> ChildIterator
{
    ZYL_REQUIRE(parent != 0);
    return parent->ChildEnd();
}

boost::intrusive_ptr<UI_NodeTag> UI_NodeAdapterBase::CreateObject() const
{
    return new UI_NodeTag(CreateNode(), this, UTF16String());
}

UI_NodeAdapterBase const* UI_NodeAdapterBase::GetContainerAdapter() const
{
    auto const* adapter = this;
    while (adapter && !adapter->CanHaveChildren())
        adapter = adapter->mBaseAdapter;
    return adapter;
}

UI_NodeAdapterBase const* UI_NodeAdapterBase::GetAdapterForName(UTF16String const& name)
{
    auto const found = GetAdapterMap().find(name);
    return found == GetAdapterMap().end() ? nullptr : found->second;
}

UI_NodeAdapterBase const* UI_NodeAdapterBase::GetAdapterForNodeType(NodePtr const& node)
{
    if (!node)
        return nullptr;

    UI_NodeAdapterBase const* first = nullptr;
    for (auto const& [name, adapter] : GetAdapterMap()) {
        if (!adapter->mCanCreate || adapter->GetNodeType_() != typeid(*node))
            continue;
        if (!adapter->mKnowsItsNodes || adapter->MakesSuch_(node))
            return adapter;
        first = first ? first : adapter;
    }
    return first;
}

// Only a sample tells what an adapter makes. Some are costly, so each is made once.
std::type_info const& UI_NodeAdapterBase::GetNodeType_() const
{
    if (!mNodeType) {
        NodePtr const sample = CreateNode();
        mNodeType = sample ? &typeid(*sample) : &typeid(void);
        mKnowsItsNodes = sample && MakesSuch_(sample);
    }
    return *mNodeType;
}

void UI_NodeAdapterBase::RegisterNode(
    UI_Node const* node, UI_NodeAdapterBase const* adapter, UTF16String const& className)
{
    ArchivedNode& archived = GetRegistry().nodes[node]; // which a tag may have made
    archived.adapter = adapter;
    archived.className = className;
}

void UI_NodeAdapterBase::UnregisterNode(UI_Node const* node)
{
    GetRegistry().nodes.erase(node);
}

UI_NodeAdapterBase const* UI_NodeAdapterBase::GetAdapterForNode(UI_Node const* node)
{
    auto const* const archived = FindArchivedNode(node);
    return archived ? archived->adapter : nullptr;
}

UTF16String UI_NodeAdapterBase::GetClassNameForNode(UI_Node const* node)
{
    auto const* const archived = FindArchivedNode(node);
    return archived ? archived->className : UTF16String();
}

bool UI_NodeAdapterBase::LocalizeText(UTF16String& text)
{
    if (text.size() < 2)
        return !text.empty();
    UTF16String const localized =
        zylcore::config::Localizer::Get().Localize(zylcore::utility::UTF16to8(text));
    if (localized.empty())
        return false;
    text = localized;
    return true;
}

bool UI_NodeAdapterBase::LocalizeText(
    UI_Node const& node, UTF8String const& property, UTF16String& text)
{
    UTF16String const key = text;
    if (!LocalizeText(text))
        return false;
    auto* const archived = FindArchivedNode(&node);
    if (text != key && archived)
        archived->texts[property].push_back({key, text});
    return true;
}

UTF16String UI_NodeAdapterBase::GetTextToArchive(UI_Node const& node, UTF8String const& property,
    UTF16String const& text, std::size_t sameBefore)
{
    auto const* const archived = FindArchivedNode(&node);
    if (!archived || !archived->texts.count(property))
        return text;
    UTF16String key = text;
    for (auto const& localized : archived->texts.at(property)) {
        if (localized.text != text)
            continue;
        key = localized.key;
        if (sameBefore-- == 0)
            break;
    }
    return key;
}

std::vector<char const*> UI_NodeAdapterBase::GetNumberFormatKeys()
{
    std::vector<char const*> keys;
    for (auto const& format : kNumberFormats)
        keys.push_back(format.key);
    return keys;
}

void UI_NodeAdapterBase::AddNumberFormatPropertyNames(std::vector<UTF16String>& names)
{
    for (auto const* key : GetNumberFormatKeys())
        names.push_back(zylcore::utility::AsciiToUTF16(key));
}

void UI_NodeAdapterBase::NumberFormatFlagsToPropList(Flags<unsigned short> flags, PropList& section)
{
    for (auto const& format : kNumberFormats)
        section.SetValue(format.key, flags.IsSet(format.flag));
}

void UI_NodeAdapterBase::NumberFormatFlagsFromPropList(
    Flags<unsigned short>& flags, PropList const& section)
{
    for (auto const& format : kNumberFormats) {
        bool on = false;
        section.GetValue(format.key, on);
        flags.Set(format.flag, on);
    }
}

// Programs without archives need none of the library's own adapters, so they are made when somebody
// first looks for any. The names that hosts took before that stay theirs.
auto UI_NodeAdapterBase::GetAdapterMap() -> NameMap const&
{
    [[maybe_unused]] static bool const isComplete = [] {
        auto& [adapters, byAge, nodes] = GetRegistry();
        auto const taken = adapters;
        auto const takenCount = static_cast<std::ptrdiff_t>(byAge.size());
        MakeCatalogue();
        for (auto const& [name, adapter] : taken)
            adapters[name] = adapter;
        std::rotate(byAge.begin(), byAge.begin() + takenCount, byAge.end());
        return true;
    }();
    return GetRegistry().adapters;
}

std::vector<UI_NodeAdapterBase const*> const& UI_NodeAdapterBase::GetAdaptersByAge_()
{
    GetAdapterMap();
    return GetRegistry().byAge;
}

UI_NodeTag const** UI_NodeAdapterBase::FindTagOfNode_(UI_Node const* node)
{
    auto* const archived = FindArchivedNode(node);
    return archived ? &archived->tag : nullptr;
}

} // namespace zylui::ui
