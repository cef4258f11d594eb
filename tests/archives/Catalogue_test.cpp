#include "support/ArchiveTest.h"
#include "zylcore/proplist/Utils.h"
#include "zylui/archives/TextAdapters.h"

#include <sstream>

namespace zylui::ui {
namespace {

using Value = PropList::Value;

void SetValue(PropList& list, UTF8String const& key, Value const& value)
{
    std::visit([&](auto const& held) { list.SetValue(key, held); }, value);
}

// Another value of the same kind that a control takes
void Change(Value& value)
{
    if (auto* const on = std::get_if<bool>(&value))
        *on = !*on;
    else if (auto* const places = std::get_if<Long32>(&value))
        *places += 2;
    else if (auto* const count = std::get_if<ULong32>(&value))
        *count += 2;
    else if (auto* const number = std::get_if<float>(&value))
        *number = *number == 0.5f ? 0.25f : 0.5f;
    else if (auto* const precise = std::get_if<double>(&value))
        *precise = *precise == 0.5 ? 0.25 : 0.5;
    else if (auto* const id = std::get_if<UTF8String>(&value))
        *id = "SP_Add_Sm_N";
    else if (auto* const text = std::get_if<UTF16String>(&value))
        *text = text->find(L',') == UTF16String::npos ? L"Zürich"
                                                      : L"50" + text->substr(text->find(L','));
    else if (auto* const texts = std::get_if<std::vector<UTF16String>>(&value))
        *texts = {L"Red", L"Green"};
    else if (auto* const list = std::get_if<std::vector<PropList>>(&value)) {
        for (auto const* const key : {"selected", "constraints", "red", "width"}) {
            auto const found = list->front().GetValues().find(key);
            if (found == list->front().GetValues().end())
                continue;
            Value part = found->second;
            if (auto* const selected = std::get_if<Long32>(&part))
                *selected = *selected == 1 ? 0 : 1;
            else
                Change(part);
            SetValue(list->front(), key, part);
        }
    }
}

class CatalogueTest : public ArchiveTest {
protected:
    // What the node of an adapter is archived as, from a window
    PropList Write(UI_NodeTag const& tag)
    {
        content->ChildPushBack(tag.GetNode());
        archive.BuildFromRootNode(&const_cast<UI_NodeTag&>(tag), nullptr);
        PropList list;
        zylcore::proplist::utils::ReadPropList(archive.GetAsXML(), list);
        content->ChildRemove(tag.GetNode());
        return *list.GetSubList("root");
    }

    PropList ReadAndWrite(PropList const& entry)
    {
        Build(entry);
        return Write(**archive.NodeBegin());
    }
};

// Each property of each class comes back as it was written.
TEST_F(CatalogueTest, EveryPropertySurvives)
{
    std::map<UTF8String, Value> const others = {
        {"defaultLevel", 1.f}, {"hottextManualPlacementX", 20.f}, {"hottextManualPlacementY", 3.f}};

    std::ostringstream lost;
    for (auto at = UI_NodeAdapterBase::AdapterBegin(); at != UI_NodeAdapterBase::AdapterEnd();
         ++at) {
        auto const tag = at->second->CreateObject();
        if (!tag->GetNode())
            continue;
        PropList written = Write(*tag);
        if (ReadAndWrite(written) != written)
            lost << zylcore::utility::UTF16to8(at->first) << " changes\n";
        for (auto const& [key, value] : Section(written, 0).GetValues()) {
            if (key == "sectionName" || key == "children" || key == "formatNormal")
                continue;
            Value other = value;
            Change(other);
            if (others.count(key))
                other = others.at(key);
            PropList changed = written;
            if (key.rfind("hottextManualPlacement", 0) == 0)
                Section(changed, 0).SetValue("allowHottextManualPlacement", true);
            for (int i = 0; i < 2; ++i) { // scroll bars have theirs in both
                if (Section(changed, i).GetValues().count(key))
                    SetValue(Section(changed, i), key, other);
            }
            PropList result = ReadAndWrite(changed);
            if (Section(result, 0).GetValues().at(key) != other)
                lost << zylcore::utility::UTF16to8(at->first) << " " << key << "\n";
        }
    }
    EXPECT_EQ(lost.str(), "");
}

} // namespace
} // namespace zylui::ui
