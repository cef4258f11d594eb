#include "platform/base/text.h"
#include "platform/kernel/kernel.h"
#include "platform/ole/objects_internal.h"
#include "platform/testing/testdesk.h"

#include <gmock/gmock.h>

#include <cstring>

using namespace platform;

namespace {

constexpr UINT kOwnFormat = 0xC123;

// Offers a text and a block of its own format, and tells how often it was asked and whether it is
// gone.
class Source : public DataStore {
public:
    Source(int& asked, bool& gone)
        : mAsked(asked)
        , mGone(gone)
    {
        Add(MakeFormat(CF_UNICODETEXT, TYMED_HGLOBAL),
            {TYMED_HGLOBAL, {MakeTextBlock(L"one\r\ntwo")}, nullptr});
        Add(MakeFormat(kOwnFormat, TYMED_HGLOBAL),
            {TYMED_HGLOBAL, {MakeTextBlock(L"own")}, nullptr});
    }
    ~Source() override { mGone = true; }

    HRESULT GetData(FORMATETC* format, STGMEDIUM* medium) override
    {
        ++mAsked;
        return DataStore::GetData(format, medium);
    }

private:
    int& mAsked;
    bool& mGone;
};

std::wstring Read(IDataObject& data, UINT format)
{
    auto wanted = MakeFormat(format, TYMED_HGLOBAL);
    STGMEDIUM medium;
    if (data.GetData(&wanted, &medium) != S_OK)
        return L"nothing";
    auto const text = ReadTextBlock(medium.hGlobal);
    ReleaseStgMedium(&medium);
    return text;
}

class ClipboardTest : public testing::Test {
protected:
    ClipboardTest() { OleInitialize(nullptr); }
    ~ClipboardTest() override { OleUninitialize(); }

    Ref<IDataObject> GetContents()
    {
        IDataObject* data;
        return OleGetClipboard(&data) == S_OK ? Adopt(data) : nullptr;
    }

    TestDesk desk;
};

TEST_F(ClipboardTest, AsksOnDemandUntilItIsFlushed)
{
    int asked = 0;
    bool gone = false;
    auto source = Adopt<IDataObject>(new Source(asked, gone));
    ASSERT_EQ(OleSetClipboard(source.get()), S_OK);
    source = nullptr;
    EXPECT_EQ(asked, 0);
    EXPECT_FALSE(gone);
    EXPECT_EQ(Read(*GetContents(), kOwnFormat), L"own");
    EXPECT_EQ(asked, 1);

    ASSERT_EQ(OleFlushClipboard(), S_OK);
    EXPECT_TRUE(gone);
    EXPECT_EQ(asked, 3);
    EXPECT_EQ(Read(*GetContents(), kOwnFormat), L"own");
    EXPECT_EQ(Read(*GetContents(), CF_UNICODETEXT), L"one\r\ntwo");
    EXPECT_EQ(desk.GetClipboardText(), L"one\ntwo");
    EXPECT_TRUE(IsClipboardFormatAvailable(CF_TEXT));
}

TEST_F(ClipboardTest, TextOfAnotherProgramReplacesEverything)
{
    int asked = 0;
    bool gone = false;
    OleSetClipboard(Adopt<IDataObject>(new Source(asked, gone)).get());
    OleFlushClipboard();
    auto const before = GetContents();

    desk.SetClipboardText(L"from\nelsewhere");

    EXPECT_FALSE(IsClipboardFormatAvailable(kOwnFormat));
    EXPECT_EQ(Read(*GetContents(), CF_UNICODETEXT), L"from\r\nelsewhere");
    EXPECT_EQ(Read(*before, kOwnFormat), L"own") << "what was handed out stays as it is";
}

TEST_F(ClipboardTest, GivesFormatsOneNumberForEachName)
{
    auto const number = RegisterClipboardFormatW(L"Rows");
    EXPECT_GE(number, 0xC000u);
    EXPECT_EQ(RegisterClipboardFormatW(L"ROWS"), number);
    EXPECT_NE(RegisterClipboardFormatW(L"Columns"), number);
}

// A block as another program may send it.
HGLOBAL MakeFiles(DWORD start, BOOL wide, std::u16string const& paths, std::size_t size)
{
    DROPFILES const header = {start, {0, 0}, FALSE, wide};
    auto* const block = GlobalAlloc(GMEM_MOVEABLE | GMEM_ZEROINIT, size);
    if (auto* const bytes = static_cast<BYTE*>(GlobalLock(block))) {
        std::memcpy(bytes, &header, std::min(size, sizeof header));
        if (size > sizeof header)
            std::memcpy(bytes + sizeof header, paths.data(),
                std::min(size - sizeof header, paths.size() * sizeof(char16_t)));
    }
    return block;
}

std::vector<std::wstring> ReadFiles(HGLOBAL block)
{
    auto* const files = static_cast<HDROP>(block);
    std::vector<std::wstring> paths;
    for (UINT i = 0; i < DragQueryFileW(files, 0xFFFFFFFF, nullptr, 0); ++i) {
        std::wstring path(DragQueryFileW(files, i, nullptr, 0) + 1, 0);
        path.resize(DragQueryFileW(files, i, path.data(), static_cast<UINT>(path.size())));
        paths.push_back(path);
    }
    GlobalFree(block);
    return paths;
}

TEST(DroppedFiles, KeepTheirPathsInABlock)
{
    EXPECT_EQ(ReadFiles(MakeFileBlock(L"/a b\n/\U0001F600\n")),
        (std::vector<std::wstring>{L"/a b", L"/\U0001F600"}));
}

TEST(DroppedFiles, AreReadFromAnyBlockWithoutLeavingIt)
{
    std::u16string const two(u"/a\0/bc\0\0", 8);
    constexpr std::size_t kWhole = 20 + 16;
    struct {
        char const* name;
        DWORD start;
        BOOL wide;
        std::size_t size;
        std::vector<std::wstring> files;
    } const cases[] = {
        {"as it should be", 20, TRUE, kWhole, {L"/a", L"/bc"}},
        {"the end is missing", 20, TRUE, kWhole - 4, {L"/a", L"/bc"}},
        {"cut inside a path", 20, TRUE, kWhole - 5, {L"/a", L"/b"}},
        {"paths start inside the header", 4, TRUE, kWhole, {}},
        {"paths start beyond the block", 4000, TRUE, kWhole, {}},
        {"paths start between two units", 21, TRUE, kWhole, {}},
        {"bytes, not units", 20, FALSE, kWhole, {}},
        {"no whole header", 20, TRUE, 10, {}},
        {"empty", 20, TRUE, 0, {}},
    };
    for (auto const& c : cases) {
        SCOPED_TRACE(c.name);
        EXPECT_EQ(ReadFiles(MakeFiles(c.start, c.wide, two, c.size)), c.files);
    }
}

} // namespace
