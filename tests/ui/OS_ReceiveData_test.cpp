/*
 * Feeds hand-made memory blocks through a data object to the receiving side and checks what comes
 * out as text, files or bytes. Many blocks are cut short or point outside themselves, as another
 * program may deliver them, and reading has to end at the block's edge. Further tests cover who
 * frees a lent medium, what an empty source answers, and the table that links type names to format
 * numbers.
 */
#include "support/TransferTest.h"
#include "zylcore/files/File.h"
#include "zylui/ui/OS_DataObject.h"

#include <gmock/gmock.h>

namespace zylui::datatransfer {

using ::testing::ElementsAre;

namespace {

using namespace std::string_literals;

class OS_ReceiveDataTest : public TransferTest {
protected:
    // Declared before the receiver, which only borrows it, so it is destroyed after it.
    OwnedInterface<OS_DataObject> const dragged{new OS_DataObject};
    OS_ReceiveData receive{dragged.get(), /*owns=*/false};
};

TEST_F(OS_ReceiveDataTest, TextEndsWithItsBlockAtTheLatest)
{
    // Text ends at the first zero unit or at the last whole unit of the block. The three bytes
    // "a\0b" hold one unit and a half, which gives "a". The bytes 3D D8 form the unit 0xD83D, half
    // of a surrogate pair, which becomes U+FFFD.
    struct {
        char const* name;
        std::string block;
        UTF16String text;
    } const cases[] = {
        {"as it should be", "a\0b\0\0\0"s, L"ab"},
        {"more behind the end", "a\0\0\0b\0"s, L"a"},
        {"no end", "a\0b\0"s, L"ab"},
        {"half a unit at the end", "a\0b"s, L"a"},
        {"half a unit alone", "a"s, L""},
        {"empty", ""s, L""},
        {"half a character", "\x3D\xD8\0\0"s, L"\uFFFD"},
    };
    for (auto const& c : cases) {
        SCOPED_TRACE(c.name);
        dragged->Put(CF_UNICODETEXT, TYMED_HGLOBAL, c.block.data(), c.block.size());
        // Shows that an empty block also replaces the old text and does not just leave it.
        UTF16String text = L"before";
        EXPECT_TRUE(receive.GetAsText(text));
        EXPECT_EQ(text, c.text);
    }
}

TEST_F(OS_ReceiveDataTest, FilesAreReadFromAnyBlockWithoutLeavingIt)
{
    // Fills up the DROPFILES header: 2 bytes of offset, these 14 and the 4 of the wide flag make
    // 20, or 0x14, which is where the paths begin.
    std::string const rest(14, '\0');
    std::string const wide = "\1\0\0\0"s;
    std::string const path = "/\0-\0-\0"s;
    struct {
        char const* name;
        std::string block;
        std::size_t files;
    } const cases[] = {
        {"as it should be", "\x14\0"s + rest + wide + path + "\0\0\0\0"s, 1},
        {"no end", "\x14\0"s + rest + wide + path, 1},
        {"half a unit at the end", "\x14\0"s + rest + wide + path + "x", 1},
        {"in single bytes", "\x14\0"s + rest + "\0\0\0\0/-\0/+\0\0"s, 2},
        {"paths inside the header", "\x04\0"s + rest + wide + path, 0},
        {"paths beyond the block", "\xFF\xFF"s + rest + wide + path, 0},
        {"paths between two units", "\x15\0"s + rest + wide + path, 0},
        {"half a header", "\x14\0\0\0"s, 0},
        {"empty", "", 0},
    };
    for (auto const& c : cases) {
        SCOPED_TRACE(c.name);
        dragged->Put(CF_HDROP, TYMED_HGLOBAL, c.block.data(), c.block.size());
        std::list<zylcore::filesupport::File> files;
        std::list<zylcore::filesupport::Dir> folders;
        // Even a broken block counts as read; it just yields no files.
        EXPECT_TRUE(receive.GetAsFiles(files, folders));
        EXPECT_EQ(files.size(), c.files);
        EXPECT_TRUE(folders.empty());
    }
}

// Lends out one block, whatever it is asked for, and only tells what it offers in its list.
class Lender : public OS_DataObject {
public:
    explicit Lender(DWORD kind)
    {
        mMedium.tymed = kind;
        mMedium.hGlobal = GlobalAlloc(GMEM_MOVEABLE, 2);
        static_cast<char*>(GlobalLock(mMedium.hGlobal))[0] = 'x';
        static_cast<char*>(GlobalLock(mMedium.hGlobal))[1] = 0;
        // With this set, ReleaseStgMedium calls Release() here instead of freeing the block, so
        // the block remains the lender's and goes in its destructor.
        mMedium.pUnkForRelease = this;
    }
    ~Lender() override { GlobalFree(mMedium.hGlobal); }

    HRESULT GetData(FORMATETC*, STGMEDIUM* medium) override
    {
        // The reference that the borrower gives back by releasing the medium.
        AddRef();
        *medium = mMedium;
        return S_OK;
    }
    // Asking for a single format gets no answer, so a receiver has to go through the list of
    // formats.
    HRESULT QueryGetData(FORMATETC*) override { return E_NOTIMPL; }

private:
    STGMEDIUM mMedium{};
};

TEST_F(OS_ReceiveDataTest, GivesBackWhatItWasLent)
{
    struct {
        DWORD kind;
        // A block that is labelled as a stream must not be read, but it must still be given back.
        bool readable;
    } const cases[] = {{TYMED_HGLOBAL, true}, {TYMED_ISTREAM, false}};
    for (auto const& c : cases) {
        SCOPED_TRACE(c.kind);
        OwnedInterface<Lender> const lender(new Lender(c.kind));
        // Only puts the type into the list. The bytes come from GetData, which is why two are
        // expected and not one.
        lender->Put(LookupDataType(L"Rows"), TYMED_HGLOBAL, "x", 1);
        OS_ReceiveData fromLender(lender.get(), /*owns=*/false);
        std::vector<unsigned char> bytes;
        // The second round would fail if the first had freed the lent block.
        for (int time = 0; time < 2; ++time)
            EXPECT_EQ(fromLender.GetAsBytes(L"Rows", bytes), c.readable);
        EXPECT_EQ(bytes.size(), c.readable ? 2u : 0u);
        lender->AddRef();
        // Release() returns what remains: 1 is the test's own reference, and more would be a
        // medium that was never given back.
        EXPECT_EQ(lender->Release(), 1u);
    }
}

TEST_F(OS_ReceiveDataTest, NothingCanBeReadWhereNothingIs)
{
    auto const empty = NewClipboardReceiveData();
    UTF16String text = L"before";
    std::vector<UTF16String> types = {L"before"};
    EXPECT_FALSE(empty->GetAsText(text));
    EXPECT_FALSE(receive.GetAsText(text));
    // A failed read leaves the text alone, whereas the list of types below is emptied.
    EXPECT_EQ(text, L"before");
    EXPECT_FALSE(empty->DataAvailable(L"Rows"));
    empty->GetAvailablePlatformDataTypes(types);
    EXPECT_TRUE(types.empty());
}

TEST(DataTypes, HaveNumbersAndTheFirstNameOfEach)
{
    RegisterCustomOSDataType(L"Types/b", 60000);
    RegisterCustomOSDataType(L"Types/a", 60000);
    EXPECT_EQ(LookupDataType(L"ZYLUI/FileDrop"), CF_HDROP);
    EXPECT_EQ(LookupDataType(L"ZYLUI/UnicodeText"), CF_UNICODETEXT);
    EXPECT_EQ(LookupDataType(L"Types/b"), 60000u);
    EXPECT_EQ(LookupDataType(L"Types/c"), 0u);
    EXPECT_FALSE(RegisterCustomDataType(L""));

    UTF16String name;
    EXPECT_TRUE(LookupDataTypeName(60000, name));
    // The first by alphabet, not by registration, as "Types/b" came earlier.
    EXPECT_EQ(name, L"Types/a");
    EXPECT_FALSE(LookupDataTypeName(60001, name));
}

} // namespace
} // namespace zylui::datatransfer
