#include "Files.h"

#include "zylcore/files/NativeFile.h"
#include "zylcore/proplist/Utils.h"
#include "zylcore/text/Convert.h"

#include <stdexcept>

namespace shotlist {

using zylcore::filesupport::FromNative;
using zylcore::filesupport::ToNative;
using zylcore::proplist::PropList;
using zylcore::utility::UTF16to8;

namespace {

constexpr int kVersion = 1; // higher ones are for files that this program cannot read

// Everything that is kept of an item, by name. Reading and writing both go by it.
template <class Item, class Visitor> void VisitValues(Item& item, Visitor const& visit)
{
    visit("scene", item.isScene);
    visit("name", item.name);
    visit("notes", item.notes);
    visit("color", item.color);
    visit("seconds", item.seconds);
    visit("state", item.state);
    visit("sound", item.sound);
}

void Write(PropList& list, std::vector<Item> const& items)
{
    list.SetValue("count", static_cast<int>(items.size()));
    for (std::size_t i = 0; i < items.size(); ++i) {
        PropList& entry = list.NewSubList(std::to_string(i));
        VisitValues(items[i], [&](char const* key, auto value) { entry.SetValue(key, value); });
        Write(entry, items[i].shots);
    }
}

void Require(bool condition)
{
    if (!condition)
        throw std::invalid_argument("not a shot list");
}

std::vector<Item> Read(PropList const& list, bool areScenes)
{
    constexpr double kLongest = 24 * 60 * 60;

    std::vector<Item> items;
    int count = 0;
    Require(list.GetValue("count", count));
    for (int i = 0; i < count; ++i) {
        PropList const* const entry = list.GetSubList(std::to_string(i));
        Require(entry != nullptr);
        Item& item = items.emplace_back();
        VisitValues(
            item, [&](char const* key, auto& value) { Require(entry->GetValue(key, value)); });
        Require(item.isScene == areScenes && item.state >= kPlanned && item.state <= kApproved
            && item.seconds >= 0 && item.seconds <= kLongest);
        if (areScenes)
            item.shots = Read(*entry, /*areScenes=*/false);
    }
    return items;
}

} // namespace

Scenes ReadFile(std::wstring const& path)
{
    try {
        PropList list;
        int version = 0;
        zylcore::proplist::utils::LoadPropList(path, list);
        Require(list.GetValue("shot list", version) && version <= kVersion);
        return Read(list, /*areScenes=*/true);
    } catch (std::exception const&) {
        throw std::runtime_error("\"" + UTF16to8(GetFileName(path))
            + "\" cannot be opened. It is missing, out of reach or damaged, or no shot list.");
    }
}

void WriteFile(std::wstring const& path, Scenes const& scenes)
{
    PropList list;
    list.SetValue("shot list", kVersion);
    Write(list, scenes);
    zylcore::proplist::utils::SavePropList(path, list);
}

std::filesystem::file_time_type GetTime(std::wstring const& path)
{
    std::error_code error; // without a file it is the least time
    return std::filesystem::last_write_time(ToNative(path), error);
}

std::wstring GetFullPath(std::filesystem::path const& path)
{
    std::error_code error; // that folder may be gone
    auto const full = std::filesystem::absolute(path, error);
    return FromNative(error ? path : full);
}

std::wstring GetFileName(std::wstring const& path)
{
    return FromNative(ToNative(path).filename());
}

} // namespace shotlist
