#include "Files.h"

#include "zylcore/files/Paths.h"
#include "zylcore/files/PlatformByteStream.h"
#include "zylcore/serialization/Serialization.h"
#include "zylcore/text/Convert.h"

#include <cmath>
#include <filesystem>
#include <stdexcept>

namespace shotlist {

using namespace zylcore::serialization;
using zylcore::utility::UTF16to8;
using zylcore::utility::UTF8to16;

namespace {

constexpr char kFormat[] = "shot list 1"; // another number when older programs cannot read it

boost::any ToJSON(Item const& item)
{
    boost::any json = Object();
    auto const add = [&json](char const* key, boost::any const& value) {
        AddToObject(json, key, value);
    };
    add("name", UTF16to8(item.name));
    add("notes", UTF16to8(item.notes));
    add("color", static_cast<unsigned long long>(item.color));
    if (item.isScene) {
        boost::any shots = Array();
        for (Item const& shot : item.shots)
            AppendToArray(shots, ToJSON(shot));
        add("shots", shots);
    } else {
        add("camera", UTF16to8(item.camera));
        add("seconds", item.seconds);
        add("state", static_cast<unsigned long long>(item.state));
        add("sound", UTF16to8(item.sound));
    }
    return json;
}

// Reads an object, and throws where something is missing, of another type or out of bounds.
class Reader {
public:
    explicit Reader(boost::any const& json)
        : mObject(boost::any_cast<Object const&>(json))
    {
    }

    template <class T> T const& Get(char const* key) const
    {
        return boost::any_cast<T const&>(*mObject.at(key));
    }
    std::wstring GetText(char const* key) const { return UTF8to16(Get<std::string>(key)); }
    unsigned GetNumber(char const* key, unsigned greatest) const
    {
        auto const number = Get<unsigned long long>(key);
        if (number > greatest)
            throw std::out_of_range(key);
        return static_cast<unsigned>(number);
    }

private:
    Object const& mObject;
};

Item FromJSON(boost::any const& json, bool isScene)
{
    constexpr double kLongest = 24 * 60 * 60;

    Reader const reader(json);
    Item item;
    item.isScene = isScene;
    item.name = reader.GetText("name");
    item.notes = reader.GetText("notes");
    item.color = reader.GetNumber("color", 0xFFFFFF);
    if (isScene) {
        for (boost::any const& shot : reader.Get<Array>("shots"))
            item.shots.push_back(FromJSON(shot, /*isScene=*/false));
        return item;
    }
    item.camera = reader.GetText("camera");
    item.seconds = reader.Get<double>("seconds");
    if (!(item.seconds >= 0 && item.seconds <= kLongest))
        throw std::out_of_range("seconds");
    item.state = static_cast<State>(reader.GetNumber("state", unsigned(State::kApproved)));
    item.sound = reader.GetText("sound");
    return item;
}

} // namespace

Scenes ReadFile(std::wstring const& path)
{
    zylcore::filesupport::IPlatformByteStream stream{zylcore::filesupport::File(path)};
    std::string text(stream.Length(), ' ');
    stream.ReadBlock(text.data(), text.size());
    try {
        boost::shared_ptr<boost::any> const json = JSONParse(text);
        Reader const reader(*json);
        if (reader.Get<std::string>("format") != kFormat)
            throw std::invalid_argument("format");
        Scenes scenes;
        for (boost::any const& scene : reader.Get<Array>("scenes"))
            scenes.push_back(FromJSON(scene, /*isScene=*/true));
        return scenes;
    } catch (std::exception const&) {
        throw std::runtime_error("\"" + UTF16to8(GetFileName(path))
            + "\" is damaged, or it is no shot list that this program knows.");
    }
}

void WriteFile(std::wstring const& path, Scenes const& scenes)
{
    boost::any list = Array();
    for (Item const& scene : scenes)
        AppendToArray(list, ToJSON(scene));
    boost::any file = Object();
    AddToObject(file, "format", std::string(kFormat));
    AddToObject(file, "scenes", list);
    zylcore::filesupport::ReplaceFile(path, GetJSONUTF8String(file)); // in one step
}

std::wstring GetFileName(std::wstring const& path)
{
    return UTF8to16(std::filesystem::u8path(UTF16to8(path)).stem().u8string());
}

} // namespace shotlist
