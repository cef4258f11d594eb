/*
 * Tests the shot list without its window: the editing model with undo and redo, the files it is
 * kept in, and the reading of sound levels. The fixture opens two small scenes and counts change
 * notifications. GetText writes the list as one line, so a whole state can be compared at once,
 * and GetID finds items by their names. The file tests write into temporary folders, read back,
 * and then damage what was written.
 */
#include "examples/shotlist/Files.h"
#include "examples/shotlist/ShotList.h"
#include "examples/shotlist/Sound.h"
#include "support/TemporaryFolder.h"
#include "zylcore/text/Convert.h"

#include <gmock/gmock.h>

#include <fstream>

namespace shotlist {
namespace {

Item Make(std::wstring const& name, std::vector<Item> const& shots = {})
{
    Item item;
    // An item becomes a scene by having shots, so an empty scene cannot be made this way.
    item.isScene = !shots.empty();
    item.name = name;
    item.shots = shots;
    return item;
}

class ShotListTest : public testing::Test {
protected:
    ShotListTest()
    {
        list.Open({Make(L"A", {Make(L"a1"), Make(L"a2")}), Make(L"B", {Make(L"b1")})});
        // Set after Open, so the count starts with what the tests do.
        list.changed = [this](int) { ++changes; };
    }

    std::string GetText() const // "A(a1 a2) B(b1)"
    {
        std::wstring text;
        for (Item const& scene : list.GetScenes()) {
            text += (text.empty() ? L"" : L" ") + scene.name + L"(";
            for (Item const& shot : scene.shots)
                text += (text.back() == L'(' ? L"" : L" ") + shot.name;
            text += L")";
        }
        return zylcore::utility::UTF16to8(text);
    }

    // Gives 0 for a name that is not there. The move to L"" in the table below relies on this: 0
    // as the place to go after means the very front.
    int GetID(std::wstring const& name) const
    {
        for (Item const& scene : list.GetScenes()) {
            if (scene.name == name)
                return scene.id;
            for (Item const& shot : scene.shots) {
                if (shot.name == name)
                    return shot.id;
            }
        }
        return 0;
    }

    ShotList list;
    int changes = 0;
};

} // namespace

TEST_F(ShotListTest, EachKindOfChangeIsUndoneAndDoneAgain)
{
    auto const move = [this](wchar_t const* name, wchar_t const* after) {
        list.Move(GetID(name), GetID(after));
    };
    auto const isAfter = [](Item const& a, Item const& b) { return a.name > b.name; };
    // The text shows the list after the change. A shot moved after a scene becomes its first shot,
    // and a scene moved after a shot goes behind that shot's scene: A after b1 gives "B(b1) A(a1
    // a2)". Sorting goes by falling name here and orders the scenes as well as the shots within
    // them.
    struct {
        char const* after;
        std::function<void()> change;
    } const cases[] = {
        {"A(new a2) B(b1)",
            [&] { list.Change(GetID(L"a1"), [](Item& item) { item.name = L"new"; }); }},
        {"A(a1 new next a2) B(b1)",
            [&] {
                list.Add({Make(L"new"), Make(L"next")}, GetID(L"a1"));
            }},
        {"A(a1 a2) new(x) B(b1)", [&] { list.Add({Make(L"new", {Make(L"x")})}, GetID(L"a1")); }},
        {"A(a2) B(b1)", [&] { list.Remove(GetID(L"a1")); }},
        {"B(b1)", [&] { list.Remove(GetID(L"A")); }},
        {"A(a2 a1) B(b1)", [&] { move(L"a1", L"a2"); }},
        {"A(a2) B(a1 b1)", [&] { move(L"a1", L"B"); }},
        {"A(b1 a1 a2) B()", [&] { move(L"b1", L""); }},
        {"B(b1) A(a1 a2)", [&] { move(L"A", L"b1"); }},
        {"B(b1) A(a2 a1)", [&] { list.Sort(isAfter); }},
    };
    std::string const before = GetText();
    for (auto const& c : cases) {
        SCOPED_TRACE(c.after);
        c.change();
        EXPECT_EQ(GetText(), c.after);
        EXPECT_FALSE(list.IsSaved());
        list.Undo();
        EXPECT_EQ(GetText(), before);
        // Undoing back to the opened state counts as saved again, although the list has changed in
        // between.
        EXPECT_TRUE(list.IsSaved());
        list.Redo();
        EXPECT_EQ(GetText(), c.after);
        // Back to the start, which the next case needs.
        list.Undo();
    }
    // Each case notifies four times: for the change, undo, redo and undo. Ten cases make 40.
    EXPECT_EQ(changes, 4 * static_cast<int>(std::size(cases)));
}

TEST_F(ShotListTest, WhatChangesNothingIsNoStep)
{
    // A scene cannot go behind its own shot, a2 already stands after a1, and a1 already has this
    // name. None of these may leave an undo step or a notification.
    list.Move(GetID(L"A"), GetID(L"a2"));
    list.Move(GetID(L"a2"), GetID(L"a1"));
    list.Change(GetID(L"a1"), [](Item& item) { item.name = L"a1"; });
    EXPECT_FALSE(list.CanUndo());
    EXPECT_EQ(changes, 0);
}

TEST_F(ShotListTest, AnotherChangeAfterUndoIsNotTheSavedOne)
{
    auto const rename = [this](wchar_t const* name) {
        list.Change(GetID(L"B"), [&](Item& item) { item.notes = name; });
    };
    rename(L"one");
    list.SetSaved();
    list.Undo();
    // The list is now one step from its start, just as when it was saved, but with other notes.
    // Counting steps would not be enough to tell the two apart.
    rename(L"two");
    EXPECT_FALSE(list.IsSaved());
    EXPECT_FALSE(list.CanRedo());
}

TEST_F(ShotListTest, FilesKeepEverything)
{
    TemporaryFolder const folder;
    Scenes scenes = list.GetScenes();
    Item& shot = scenes[0].shots[1];
    // Characters beyond ASCII, characters with a meaning in XML, a line break of two characters
    // and leading spaces.
    shot.notes = L"\u00e4 < & \"\r\n  \u65e5\u672c";
    shot.color = 0x102030;
    // 4.1 has no exact binary form, so the file must hold enough digits to give back the very same
    // double.
    shot.seconds = 4.1;
    shot.state = kApproved;
    shot.sound = L"/tmp/a.wav";
    WriteFile(folder / L"list.shots", scenes);
    EXPECT_EQ(ReadFile(folder / L"list.shots"), scenes);
}

TEST(SoundTest, LevelsAreThoseOfTheSamples)
{
    // The files get kLevelsPerSecond samples per second, so one sample makes one level. A level is
    // a magnitude: -0.5 is expected as 0.5.
    constexpr float kSamples[] = {0, -0.5f, 0.25f, 0}; // for one level each
    // Appends the values as they lie in memory, from left to right. WAV files are little-endian,
    // so this needs a machine that is too.
    auto const toBytes = [](auto... values) {
        std::string bytes;
        (bytes.append(reinterpret_cast<char const*>(&values), sizeof values), ...);
        return bytes;
    };
    auto const makeChunk = [&](std::string const& name, std::string const& bytes) {
        return name + toBytes(std::uint32_t(bytes.size())) + bytes;
    };
    // The kind goes at the start of the description. 0xFFFE there says that the real kind, 1 for
    // whole numbers or 3 for floats, stands further on.
    struct {
        char const* name;
        int kind, bits, realKind;
    } const cases[] = {
        {"whole numbers", 1, 16, 0},
        {"with more bits", 0xFFFE, 32, 1},
        {"floats", 3, 32, 0},
        {"floats with a longer description", 0xFFFE, 32, 3},
    };
    TemporaryFolder const folder;
    for (auto const& c : cases) {
        std::string sound;
        for (float const sample : kSamples) {
            if (c.bits == 16)
                sound += toBytes(std::int16_t(sample * 32768));
            else if (c.kind == 3 || c.realKind == 3)
                sound += toBytes(sample);
            else
                sound += toBytes(std::int32_t(sample * 2147483648));
        }
        std::string const format = toBytes(std::uint16_t(c.kind), std::uint16_t(1),
            std::uint32_t(kLevelsPerSecond), std::uint32_t(kLevelsPerSecond * c.bits / 8),
            std::uint16_t(c.bits / 8), std::uint16_t(c.bits), std::uint16_t(22), std::uint16_t(0),
            std::uint32_t(0), std::uint16_t(c.realKind));
        // The stream is a temporary and closes at the end of the statement, so the file is
        // complete when it is read. The "LIST" chunk is there to be skipped.
        std::ofstream(folder.path / "a.wav", std::ios::binary)
            << makeChunk("RIFF", "WAVE") << makeChunk("fmt ", format) << makeChunk("LIST", "four")
            << makeChunk("data", sound);
        EXPECT_THAT(ReadLevels(folder / L"a.wav"), testing::ElementsAre(0, 0.5f, 0.25f, 0))
            << c.name;
    }
    EXPECT_TRUE(ReadLevels(folder.GetPath()).empty()) << "what is no file";
}

// From an older system, for example
TEST_F(ShotListTest, FilesMayHaveNamesThatAreNoText)
{
    TemporaryFolder const folder;
    // The single byte E9 is not valid UTF-8, so the name survives only if the conversion to wide
    // text and back keeps such bytes.
    auto const file = folder.path / "caf\xe9.shots";
    std::wstring const path = GetFullPath(file);
    WriteFile(path, list.GetScenes());
    EXPECT_EQ(ReadFile(path), list.GetScenes());
    EXPECT_EQ(GetTime(path), std::filesystem::last_write_time(file));
    // What stands for the odd byte is left open, so just the letters before it are compared.
    EXPECT_EQ(GetFileName(path).substr(0, 3), L"caf");
}

TEST_F(ShotListTest, TheFolderOfTheStartMayBeGone)
{
    auto const before = std::filesystem::current_path();
    {
        TemporaryFolder const folder;
        // The folder is deleted at the end of this block while it is still the current one.
        // GetFullPath then has nothing to build on and must return the name as given.
        std::filesystem::current_path(folder.path);
    }
    std::wstring const path = GetFullPath("list.shots");
    // Restored before the check, so that later tests have a current folder in any case.
    std::filesystem::current_path(before);
    EXPECT_EQ(path, L"list.shots");
}

TEST_F(ShotListTest, DamagedFilesAreRefused)
{
    TemporaryFolder const folder;
    std::wstring const path = folder / L"list.shots";
    WriteFile(path, list.GetScenes());
    std::ifstream file(folder.path / "list.shots");
    std::string const good((std::istreambuf_iterator<char>(file)), {});

    auto const isRefused = [&](std::string const& text) {
        std::ofstream(folder.path / "list.shots") << text;
        EXPECT_THROW(ReadFile(path), std::runtime_error) << text.substr(0, 200);
    };
    // Begins with an empty file and cuts 97 bytes later each time. Cuts within the last 20 bytes
    // are not tried.
    for (std::size_t length = 0; length < good.size() - 20; length += 97)
        isRefused(good.substr(0, length));
    // Each pair changes one place in a good file: the scene flag, a negative length, an unknown
    // key in place of a needed one, and the kind of document.
    for (auto const& [from, to] : {std::pair("<false/>", "<true/>"),
             {"<key>seconds</key>\r\n<double>0", "<key>seconds</key>\r\n<double>-1"},
             {"<key>sound</key>", "<key>noise</key>"}, {"shot list", "shopping list"}}) {
        std::string text = good;
        // Makes sure that the text to replace is still written that way. Otherwise the case would
        // test nothing.
        ASSERT_NE(text.find(from), text.npos) << from;
        isRefused(text.replace(text.find(from), std::strlen(from), to));
    }
    std::filesystem::remove(folder.path / "list.shots");
    EXPECT_THROW(ReadFile(path), std::runtime_error);
}

} // namespace shotlist
