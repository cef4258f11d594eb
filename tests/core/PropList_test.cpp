/*
 * Checks property lists: what SetValue accepts and GetValue finds, the XML they are written as,
 * and the files that hold them. Most tests go through Write and Read, which wrap the functions in
 * utils, while InList and WithValue build small documents around a fragment. Reading must either
 * replace the whole list or raise an error and leave it untouched. The last tests make files
 * unreachable or absent for a moment, using a user without special rights, a folder lock and
 * intercepted system calls.
 */
#include "support/OrdinaryUser.h"
#include "support/RaisedCode.h"
#include "support/SystemCalls.h"
#include "support/TemporaryFolder.h"
#include "zylcore/files/File.h"
#include "zylcore/files/NativeFile.h"
#include "zylcore/files/PlatformByteStream.h"
#include "zylcore/files/ScFolderLock.h"
#include "zylcore/proplist/Utils.h"

#include <gmock/gmock.h>

#include <functional>
#include <memory>

namespace zylcore::proplist {
namespace {

UTF8String Write(PropList const& list)
{
    UTF8String xml;
    utils::WritePropList(xml, list);
    return xml;
}

PropList Read(UTF8String const& xml)
{
    PropList list;
    utils::ReadPropList(xml, list);
    return list;
}

UTF8String InList(UTF8String const& pairs)
{
    // Version 1 has to be readable although the writer puts version 4 into its documents.
    return "<prop.map version='1'>\n<prop.list>" + pairs + "</prop.list></prop.map>";
}

UTF8String WithValue(UTF8String const& value)
{
    return InList("<prop.pair>\n<key>k</key>\n" + value + "\n</prop.pair>");
}

TEST(PropListTest, WritesOneElementToALine)
{
    // Keys come out sorted, not in the order they were set. An array first names its type with an
    // empty element of that kind, then lists its values.
    PropList list;
    list.SetValue("NumMonitors", 2u);
    list.NewSubList(".a").SetValue("on", true);
    list.SetValue("Names", std::vector<UTF16String>{L"<\u00e4>", L""});
    UTF8String expected = R"(<?xml version='1.0'?>
<prop.map version='4'>
<prop.list>
<prop.pair>
<key>.a</key>
<prop.list>
<prop.pair>
<key>on</key>
<true/>
</prop.pair>
</prop.list>
</prop.pair>
<prop.pair>
<key>Names</key>
<array>
<array.type>
<ustring></ustring>
</array.type>
<ustring>&lt;ä&gt;</ustring>
<ustring></ustring>
</array>
</prop.pair>
<prop.pair>
<key>NumMonitors</key>
<int type='unsigned' size='32'>2</int>
</prop.pair>
</prop.list>
</prop.map>
)";
    // Lines end with \r\n in the written XML. Each \r goes in before the \n that was found, and
    // adding 2 steps over the pair, so the same \n is not found again.
    for (std::size_t end = 0; (end = expected.find('\n', end)) != UTF8String::npos; end += 2)
        expected.insert(end, "\r");
    EXPECT_EQ(Write(list), expected);
}

TEST(PropListTest, EveryKindComesBackExactly)
{
    PropList list;
    list.SetValue("bool", false);
    list.SetValue("int", std::numeric_limits<int>::min());
    list.SetValue("unsigned", 4000000000u);
    list.SetValue("long", -5000000000LL);
    list.SetValue("unsigned long", 18000000000000000000ULL);
    list.SetValue("character", u'\a');
    list.SetValue("float", 0.1f);
    list.SetValue("double", 1.0 / 3);
    // XML parsers turn \r\n and a lone \r into \n, and ]]> may not stand in plain text, so all of
    // these need special treatment to come back unchanged.
    list.SetValue("text", " a\r\nb\rc\n]]>&amp; ");
    list.SetValue("wide text", L"\u00e4\U0001F600");
    // XML 1.0 cannot contain these two characters, not even as references, nor the bytes of the
    // next value, which are not UTF-8.
    list.SetValue("control", L"\x01\uFFFF");
    list.SetValue("broken", "\xff\xfe");
    list.SetValue("name of a file", filesupport::FromNative("caf\xe9 \ufffd.wav"));
    // The length is needed because the key begins with a zero byte; without it the key would be
    // empty.
    list.SetValue(UTF8String("\0key", 4), "");
    list.SetValue("texts", std::vector<UTF16String>{L"a", L"\b", L""});
    list.SetValue("ints", std::vector<Long32>{-1, 2});
    list.SetValue("floats", std::vector<float>{1e30f, -0.25f});
    list.NewSubList("empty");
    // A whole document as a value, whose markup must not be mistaken for that of the outer one.
    list.NewSubList("list").SetValue("xml", Write(list));

    EXPECT_TRUE(Read(Write(list)) == list) << Write(list);
}

TEST(PropListTest, AValueIsFoundAsItsOwnKindOnly)
{
    PropList list;
    list.SetValue("v", 7);
    unsigned other = 1;
    float number = 1;
    Long32 same = 1;
    EXPECT_FALSE(list.GetValue("v", other) || list.GetValue("v", number));
    EXPECT_FALSE(list.GetValue("missing", same) || list.GetSubList("v"));
    // The failed calls must not touch their variables, which still hold 1 each.
    EXPECT_EQ(other + number + same, 3);
    EXPECT_TRUE(list.GetValue("v", same));
    EXPECT_EQ(same, 7);

    UTF16String text = L"old";
    // A single character can also be read as text, and the zero character further down gives an
    // empty text in place of the old one.
    list.SetValue("v", u'a');
    EXPECT_TRUE(list.GetValue("v", text));
    EXPECT_EQ(text, L"a");
    list.SetValue("v", u'\0');
    EXPECT_TRUE(list.GetValue("v", text));
    EXPECT_EQ(text, L"");
}

// False unless the specialization below fits, which needs a SetValue call with a T to compile. The
// static assertions can thus check that a call is rejected without breaking the build.
template <class T, class = void> constexpr bool kIsTaken = false;
template <class T>
constexpr bool
    kIsTaken<T, std::void_t<decltype(std::declval<PropList>().SetValue("", std::declval<T>()))>> =
        true;

TEST(PropListTest, TakesNothingThatItWouldNotFindAgain)
{
    static_assert(
        kIsTaken<
            int> && kIsTaken<unsigned> && kIsTaken<char16_t> && kIsTaken<char const*> && kIsTaken<std::vector<float>>);
    // These types could otherwise convert silently to another kind, and GetValue with the original
    // type would then not find the value.
    static_assert(!kIsTaken<wchar_t> && !kIsTaken<short> && !kIsTaken<std::vector<bool>>);
    // long is accepted just where it is the same type as Long32, which depends on the platform.
    static_assert(kIsTaken<long> == std::is_same_v<long, Long32>);
    PropList list;
    // A vector of lists does compile, so it is refused at run time, and nothing may be stored
    // under the key.
    EXPECT_EQ(RaisedCode([&] { list.SetValue("k", std::vector<PropList>()); }), 25);
    EXPECT_FALSE(list.GetSubList("k"));
}

TEST(PropListTest, CopiesShareNothing)
{
    PropList list;
    list.NewSubList("a").SetValue("b", 1);
    auto copy = list;
    // Clearing the sublist of the copy would empty the original, too, if both pointed to the same
    // sublist.
    copy.GetSubList("a")->Clear();
    EXPECT_EQ(list.GetSubList("a")->GetKeys(), std::vector<UTF8String>{"b"});
}

TEST(PropListTest, ReadsOlderForms)
{
    float number = 0;
    // Some older writers used three digits for the exponent.
    EXPECT_TRUE(Read(WithValue("<float>-1.07374e+008</float>")).GetValue("k", number));
    EXPECT_EQ(number, -1.07374e8f);

    // what some systems write for numbers that are none
    EXPECT_TRUE(Read(WithValue("<float>-1.#INF</float>")).GetValue("k", number));
    EXPECT_EQ(number, -std::numeric_limits<float>::infinity());
    for (UTF8String const none : {"1.#QNAN", "-1.#IND"}) {
        EXPECT_TRUE(Read(WithValue("<float>" + none + "</float>")).GetValue("k", number));
        EXPECT_TRUE(std::isnan(number)) << none;
    }

    geom::PointT<Long32> point;
    UTF8String const type = "<int type='signed' size='32'>";
    // An array of two integers serves as a point. It is too short for a rect, so ReadRect32 must
    // report failure and leave the rect as it was.
    auto const hotSpot = Read(WithValue("<array><array.type>" + type + "</int></array.type>" + type
        + "4</int>" + type + "12</int></array>"));
    EXPECT_TRUE(utils::ReadPoint32("k", hotSpot, point));
    EXPECT_EQ(point, geom::PointT<Long32>(4, 12));
    geom::RectT<Long32> rect(1, 2, 3, 4);
    EXPECT_FALSE(utils::ReadRect32("k", hotSpot, rect));
    EXPECT_EQ(rect, geom::RectT<Long32>(1, 2, 3, 4));
}

TEST(PropListTest, WhatIsNoListRaisesAnErrorAndChangesNothing)
{
    PropList list;
    list.SetValue("old", 1);
    // Serves both as the state to compare with after each failure and, cut in half, as a broken
    // document.
    auto const whole = Write(list);

    // Code 41 is for text that is not well-formed XML, code 40 for XML that does not describe a
    // list. Numbers are taken strictly: 4000000000 exceeds the signed maximum of 2147483647, and
    // the blank in "4 " is already an error.
    struct {
        UTF8String xml;
        Long32 code;
    } const cases[] = {
        {"", 41},
        {whole.substr(0, whole.size() / 2), 41},
        {"<html/>", 40},
        {"<prop.map/>", 40},
        {InList("<key>k</key>"), 40},
        {InList("<prop.pair><key>k</key></prop.pair>"), 40},
        {WithValue("<date>2020</date>"), 40},
        {WithValue("<int type='signed' size='32'>4000000000</int>"), 40},
        {WithValue("<int type='signed' size='32'>4 </int>"), 40},
        {WithValue("<int>4</int>"), 40},
        {WithValue("<float>1.#</float>"), 40},
        {WithValue("<string coded='hex'>4x</string>"), 40},
        {WithValue("<array/>"), 40},
        {WithValue("<array><array.type><float/></array.type><true/></array>"), 40},
    };
    for (auto const& c : cases) {
        SCOPED_TRACE(c.xml);
        EXPECT_EQ(RaisedCode([&] { utils::ReadPropList(c.xml, list); }), c.code);
        // A reader that filled the list while parsing would fail here, since some cases break off
        // after a valid beginning.
        EXPECT_EQ(Write(list), whole);
    }
}

// One slip among thousands of lines
TEST(PropListTest, AnErrorNamesItsLine)
{
    auto const xml = WithValue("\n\n<float>11,5</float>\n");
    auto const line = std::count(xml.begin(), xml.begin() + xml.find("11,5"), '\n') + 1;
    try {
        Read(xml);
        FAIL() << "It was taken.";
    } catch (config::Error const& error) {
        EXPECT_THAT(error.what(), testing::HasSubstr("line " + std::to_string(line)));
    }
}

TEST(PropListTest, NestsAThousandLists)
{
    PropList list;
    auto* last = &list;
    // The outermost list is level 1, so the loop ends with exactly 1000 lists inside each other,
    // the deepest that must work.
    for (int level = 2; level <= 1000; ++level)
        last = &last->NewSubList("a");
    last->SetValue("deep", std::vector<float>{1});
    auto const xml = Write(list);
    EXPECT_EQ(Write(Read(xml)), xml);

    // Adding level 1001 succeeds in memory; writing it is what raises the error.
    last->NewSubList("a");
    EXPECT_THROW(Write(list), config::Error);
    auto tooDeep = xml;
    // Makes an empty list the value of the deepest key and moves the array to a new key b. The XML
    // remains well-formed, so the depth of 1001 is its only fault.
    tooDeep.insert(
        xml.find("<array>"), "<prop.list></prop.list></prop.pair><prop.pair><key>b</key>");
    EXPECT_THROW(Read(tooDeep), config::Error);

    // A million open elements must end in an error, not in an exhausted stack.
    UTF8String endless;
    for (int level = 0; level < 1000000; ++level)
        endless += "<a>";
    EXPECT_THROW(Read(endless), config::Error);
}

TEST(PropListTest, FilesKeepRects)
{
    TemporaryFolder const folder;
    auto const path = folder / L"list.xml";
    PropList list;
    list.SetValue("old", 1);
    // The file does not exist yet. That is no error, but the list must lose what it had.
    utils::LoadPropList(path, list);
    EXPECT_TRUE(list.GetKeys().empty());

    geom::RectT<Long32> rect(-5, 6, 700, 800);
    geom::RectT<float> rectF(0.1f, 0.2f, 1e9f, 3);
    utils::WriteRect32("rect", list, rect);
    utils::WriteRectF32("rectF", list, rectF);
    utils::WritePointF32("point", list, {0.7f, 2});
    utils::SavePropList(path, list);
    PropList loaded;
    utils::LoadPropList(path, loaded);

    geom::RectT<Long32> loadedRect;
    geom::RectT<float> loadedRectF;
    geom::PointT<float> loadedPoint;
    EXPECT_TRUE(utils::ReadRect32("rect", loaded, loadedRect));
    EXPECT_TRUE(utils::ReadRectF32("rectF", loaded, loadedRectF));
    EXPECT_TRUE(utils::ReadPointF32("point", loaded, loadedPoint));
    EXPECT_EQ(loadedRect, rect);
    EXPECT_EQ(loadedRectF, rectF);
    EXPECT_EQ(loadedPoint, geom::PointT<float>(0.7f, 2));
}

// As when it lies on a network that does not answer for a moment
TEST(PropListTest, AFileThatCannotBeReachedIsNotMissing)
{
    // Root may enter a folder whatever its permissions are, so the test needs an ordinary user.
    ScOrdinaryUser const user;
    TemporaryFolder const folder;
    PropList list;
    utils::SavePropList(folder / L"list.xml", list);
    // Without the right to search the folder, nobody can tell whether the file exists. Treating it
    // as missing would hand the caller an empty list.
    std::filesystem::permissions(folder.path, std::filesystem::perms::none);
    EXPECT_EQ(RaisedCode([&] { utils::LoadPropList(folder / L"list.xml", list); }),
        filesupport::kCannotRead);
    // Otherwise the temporary folder could not be removed.
    std::filesystem::permissions(folder.path, std::filesystem::perms::owner_all);
}

// On disks of a network it has no name for a moment, and a link to it leads nowhere.
TEST(PropListTest, AFileThatIsBeingReplacedIsNotMissing)
{
    PropList list;
    list.SetValue("take", 7);
    // Both ways to read have to cope: loading by path, and reading the bytes first to parse them
    // afterwards.
    std::function<void(UTF16String const& path)> const readings[] = {
        [&](UTF16String const& path) { utils::LoadPropList(path, list); },
        [&](UTF16String const& path) {
            utils::ReadPropList(filesupport::ReadWholeFile(filesupport::File(path)), list);
        },
    };
    for (auto const& read : readings) {
        TemporaryFolder const folder, linked;
        auto const file = folder.path / "list.xml", link = linked.path / "list.xml";
        // The link may be made before its target exists, and it leads nowhere until the rename
        // below.
        std::filesystem::create_symlink(file, link);
        utils::SavePropList(folder / L"new.xml", list);
        // From here on, the 7 can only come back by reading the file.
        list.Clear();
        // Plays another program that is saving. It locks the real folder, not the one with the
        // link, so a reader has to follow the link to find the lock.
        auto saver =
            std::make_unique<filesupport::ScFolderLock>(filesupport::File(folder / L"list.xml"));
        SystemCalls::Guard([&] { read(linked / L"list.xml"); },
            [&](int call) {
                // The reader has found no file and asks for the lock. At that moment the new file
                // gets its name and the lock is released, in this order, so the reader finds the
                // file once it holds the lock. Testing saver makes this happen once.
                if (call == SYS_flock
                    && saver) { // now it would wait until the other program is done
                    std::filesystem::rename(folder.path / "new.xml", file);
                    saver = nullptr;
                }
                return 0;
            });
        int take = 0;
        EXPECT_TRUE(list.GetValue("take", take));
    }
}

} // namespace
} // namespace zylcore::proplist
