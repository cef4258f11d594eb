/*
 * Checks the OLE clipboard against a simulated desktop on which another program can copy and
 * paste. A counting source shows when data is fetched and when the source is released: on demand
 * at first, and all at once on a flush. Text changes its line ends on the way out and in, and
 * pictures are turned into other forms and back. The fixture starts and ends OLE around each test,
 * and its counters are shared with the source.
 */
#include "WindowTest.h"

#include "platform/base/text.h"
#include "platform/desktop/headless.h"
#include "platform/ole/objects_internal.h"
#include "zylui/platform/kernel/kernel.h"

#include <gmock/gmock.h>

using namespace platform;

namespace {

// Lies in the range from 0xC000 up, where registered formats have their numbers.
constexpr UINT kOwnFormat = 0xC123;

// Offers a text and a block of its own format, and tells how often it was asked and whether it is
// gone.
class Source : public DataStore {
public:
    // Keeps references, so both variables have to outlive the clipboard's hold on this object.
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
        // Counts each request, whether or not the format is found.
        ++mAsked;
        return DataStore::GetData(format, medium);
    }

private:
    int& mAsked;
    bool& mGone;
};

// Answers "nothing" when the format isn't there, which an empty text could not be told from. The
// medium is read only after S_OK, and released once its text is copied.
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

class ClipboardTest : public WindowTest {
protected:
    ClipboardTest() { OleInitialize(nullptr); }
    // Runs before the members below are destroyed, so a source that is released here can still
    // write to them.
    ~ClipboardTest() override { OleUninitialize(); }

    Ref<IDataObject> GetContents()
    {
        IDataObject* data;
        // The call hands over a reference, which Adopt takes without adding another.
        return OleGetClipboard(&data) == S_OK ? Adopt(data) : nullptr;
    }

    // Of what was copied, which may live until the fixture lets go
    int asked = 0;
    bool gone = false;
};

TEST_F(ClipboardTest, AsksOnDemandUntilItIsFlushed)
{
    auto source = Adopt<IDataObject>(new Source(asked, gone));
    ASSERT_EQ(OleSetClipboard(source.get()), S_OK);
    // From here on the clipboard alone keeps the source alive.
    source = nullptr;
    EXPECT_EQ(asked, 0);
    EXPECT_FALSE(gone);
    EXPECT_EQ(Read(*GetContents(), kOwnFormat), L"own");
    EXPECT_EQ(asked, 1);

    ASSERT_EQ(OleFlushClipboard(), S_OK);
    EXPECT_TRUE(gone);
    // One request from the read above, and one for each of the two formats when the flush copies
    // them. After that the reads below manage without the source.
    EXPECT_EQ(asked, 3);
    EXPECT_EQ(Read(*GetContents(), kOwnFormat), L"own");
    EXPECT_EQ(Read(*GetContents(), CF_UNICODETEXT), L"one\r\ntwo");
    EXPECT_EQ(desk.GetClipboardText(), L"one\ntwo");
    // Only Unicode text was offered; the plain form is derived from it.
    EXPECT_TRUE(IsClipboardFormatAvailable(CF_TEXT));
}

TEST_F(ClipboardTest, ATextIsAskedForWhenAnotherProgramPastesIt)
{
    Make("main", WS_POPUP | WS_VISIBLE, {0, 0, 100, 100});
    OleSetClipboard(Adopt<IDataObject>(new Source(asked, gone)).get());
    desk.SwitchAway();
    EXPECT_EQ(asked, 0);
    // The other program's paste fetches the text only now, and only this one format, so the count
    // goes from 0 to 1.
    EXPECT_EQ(desk.GetClipboardText(), L"one\ntwo");
    EXPECT_EQ(asked, 1);
    desk.SwitchBack();
    // Coming back must not replace the richer contents by the text that went outside.
    EXPECT_EQ(Read(*GetContents(), kOwnFormat), L"own");
}

TEST_F(ClipboardTest, APictureFromAnotherProgramReplacesEverything)
{
    OleSetClipboard(Adopt<IDataObject>(new Source(asked, gone)).get());
    // Stands for contents without text. They push out the source, so the flush below has nothing
    // left to bring back.
    desk.SetClipboardText(std::nullopt);
    EXPECT_FALSE(IsClipboardFormatAvailable(kOwnFormat));
    EXPECT_FALSE(IsClipboardFormatAvailable(CF_UNICODETEXT));
    EXPECT_EQ(GetContents(), nullptr);
    EXPECT_TRUE(gone);
    OleFlushClipboard();
    EXPECT_EQ(desk.GetClipboardText(), L"");
}

TEST_F(ClipboardTest, TextOfAnotherProgramReplacesEverything)
{
    OleSetClipboard(Adopt<IDataObject>(new Source(asked, gone)).get());
    OleFlushClipboard();
    auto const before = GetContents();

    desk.SetClipboardText(L"from\nelsewhere");

    EXPECT_FALSE(IsClipboardFormatAvailable(kOwnFormat));
    EXPECT_EQ(Read(*GetContents(), CF_UNICODETEXT), L"from\r\nelsewhere");
    EXPECT_EQ(Read(*before, kOwnFormat), L"own") << "what was handed out stays as it is";
}

TEST_F(ClipboardTest, OnlyLineEndsChangeOnTheWayToOtherPrograms)
{
    // Each pair of \r and \n becomes one \n, while a single \r or \n stays as it is.
    SetClipboardText(L"\r\n\r\none\rtwo\n\r\n");
    EXPECT_EQ(desk.GetClipboardText(), L"\n\none\rtwo\n\n");
}

TEST_F(ClipboardTest, PicturesOfAnyKindGoToOtherProgramsAndBack)
{
    // Each block ends in one red pixel. With a full table any index gives red, with the short one
    // the index 1 does, and the masks put red into the lowest byte, so 0xFF is red there.
    struct {
        char const* name;
        WORD bits;
        DWORD compression, colors; // of the table
        std::vector<DWORD> numbers; // the table, or masks of the channels, and one red pixel
    } const cases[] = {
        {"true colours", 32, BI_RGB, 0, {0xFF0000}},
        {"from a table", 8, BI_RGB, 0, std::vector<DWORD>(257, 0xFF0000)},
        {"from a short table", 8, BI_RGB, 2, {0, 0xFF0000, 1}},
        {"with masks", 32, BI_BITFIELDS, 0, {0xFF, 0xFF00, 0xFF0000, 0xFF}},
    };
    for (auto const& c : cases) {
        SCOPED_TRACE(c.name);
        BITMAPINFOHEADER const header = {
            sizeof header, 1, 1, 1, c.bits, c.compression, 0, 0, 0, c.colors, 0};
        std::string block(reinterpret_cast<char const*>(&header), sizeof header);
        block.append(reinterpret_cast<char const*>(c.numbers.data()), c.numbers.size() * 4);
        auto const data = Adopt(new DataStore);
        data->Add(MakeFormat(CF_DIB, TYMED_HGLOBAL),
            {TYMED_HGLOBAL, {MakeBlock(block.data(), block.size())}, nullptr});

        for (auto const form : {Clipboard::kPng, Clipboard::kBitmap}) {
            // Set again for each form, since the round trip below replaces the contents.
            OleSetClipboard(data.get());
            auto& clipboard = static_cast<HeadlessClipboard&>(Desktop::Get().GetClipboard());
            // Takes the picture as another program would get it, then offers only this form from
            // outside, so that the paste has to convert it back.
            auto const file = clipboard.Get(form).value_or("");
            clipboard.Offer({form}, [&](Clipboard::Form) { return file; });
            clipboard.MoveOutside();
            auto const pasted = ReadData(*GetContents(), CF_DIB, ReadBlock);
            // Whatever went in, 32 bits without table or masks come out: 40 bytes of header and 4
            // of the pixel. A shorter block has to stop here, as substr would throw.
            ASSERT_EQ(pasted.size(), sizeof header + sizeof(DWORD));
            // Blue, green, red and alpha. The length is given because the text starts with zero
            // bytes.
            EXPECT_EQ(pasted.substr(sizeof header), std::string("\0\0\xFF\xFF", 4));
        }
    }
}

TEST_F(ClipboardTest, APictureThatIsTooWideIsNotPasted)
{
    BITMAPINFOHEADER const header = {sizeof header, 40'000, 1, 1, 32, BI_RGB, 0, 0, 0, 0, 0};
    std::string block(reinterpret_cast<char const*>(&header), sizeof header);
    // All 160,000 bytes of the row are there, so the width is the reason for the refusal and not
    // missing data.
    block.resize(sizeof header + 40'000 * sizeof(DWORD));
    auto* const copied = MakeBlock(block.data(), block.size());
    EXPECT_EQ(MakePictureBlock(ReadPictureBlock(copied)), nullptr);
    // The block was never given to the clipboard, so it still belongs to the test.
    GlobalFree(copied);
}

TEST_F(ClipboardTest, GivesFormatsOneNumberForEachName)
{
    auto const number = RegisterClipboardFormatW(L"Rows");
    EXPECT_GE(number, 0xC000u);
    // Names that differ only in upper and lower case are the same format.
    EXPECT_EQ(RegisterClipboardFormatW(L"ROWS"), number);
    EXPECT_NE(RegisterClipboardFormatW(L"Columns"), number);
}

} // namespace
