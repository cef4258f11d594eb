/*
 * Follows data from the sender through the clipboard to the receiver, then tests the data object
 * underneath by itself. The sender accepts text, bytes, files and promises, which are functions
 * that make their bytes on request. The object's own tests cover promises that fail, the order in
 * which formats are listed, and copies of a medium that is not plain memory.
 */
#include "support/RaisedCode.h"
#include "support/TemporaryFolder.h"
#include "support/TransferTest.h"
#include "zylcore/files/File.h"
#include "zylui/drawbot/DrawingErrors.h"
#include "zylui/ui/OS_DataObject.h"
#include "zylui/ui/OS_Event.h"

#include <gmock/gmock.h>

#include <fstream>
#include <stdexcept>

namespace zylui::datatransfer {

using ::testing::ElementsAre;

namespace {

using Bytes = std::vector<unsigned char>;
using Promise = OS_SendDataBase::PromiseFunction::element_type;

// Senders share ownership of a promise, so the function is copied to the heap and can be called
// after the caller's lambda is gone.
OS_SendDataBase::PromiseFunction MakePromise(Promise const& function)
{
    return boost::make_shared<Promise>(function);
}

// The smallest picture that counts as one
Bytes MakeMetafile()
{
    Bytes bytes(100);
    std::string const signature = " EMF";
    // An enhanced metafile's header holds this signature at byte 40, after two numbers of 4 bytes
    // and two rectangles of 16. All other bytes stay zero.
    std::copy(signature.begin(), signature.end(), bytes.begin() + 40);
    return bytes;
}

class OS_SendDataTest : public TransferTest {
protected:
    std::unique_ptr<OS_SendDataBase> send = NewClipboardSendData();
    std::unique_ptr<OS_ReceiveDataBase> const receive = NewClipboardReceiveData();
};

TEST_F(OS_SendDataTest, WhatWasCopiedOutlivesItsSender)
{
    RegisterCustomDataType(L"Name");
    RegisterCustomDataType(L"Promised");
    RegisterCustomOSDataType(L"Picture", CF_ENHMETAFILE);
    // Ends in zeros, so the exact length of five has to survive the journey.
    Bytes const rows = {1, 0, 2, 0, 0};
    Bytes const picture = MakeMetafile();

    EXPECT_TRUE(send->PutText(L"first"));
    // Replaces the first text. The last character takes two UTF-16 units, which must stay
    // together.
    EXPECT_TRUE(send->PutText(L"Z\u00fcrich \U0001F600"));
    EXPECT_TRUE(send->PutAsBytes(L"Rows", rows.data(), ULong32(rows.size())));
    EXPECT_TRUE(send->PutAsString(L"Name", L"Take 1"));
    EXPECT_TRUE(send->PutAsBytes(L"Picture", picture.data(), ULong32(picture.size())));
    EXPECT_TRUE(
        send->PutAsPromise(L"Promised", MakePromise([](UTF16String const& type, Bytes& bytes) {
            bytes.assign(type.begin(), type.end());
            return true;
        })));
    // Five bytes without a signature are no metafile. The refusal must leave the picture that was
    // put before, which is read back below.
    EXPECT_FALSE(send->PutAsBytes(L"Picture", rows.data(), ULong32(rows.size())));
    EXPECT_FALSE(send->PutAsString(L"Unknown", L"text"));
    EXPECT_TRUE(send->PutOnClipboard());
    // Everything is read after the sender's end, so the clipboard may not refer to it, not even
    // for the promise.
    send.reset();

    UTF16String text;
    EXPECT_TRUE(receive->GetAsText(text));
    EXPECT_EQ(text, L"Z\u00fcrich \U0001F600");
    EXPECT_TRUE(receive->GetAsString(L"Name", text));
    EXPECT_EQ(text, L"Take 1");
    Bytes bytes(100);
    EXPECT_TRUE(receive->GetAsBytes(L"Rows", bytes));
    EXPECT_EQ(bytes, rows);
    EXPECT_TRUE(receive->GetAsBytes(L"Picture", bytes));
    EXPECT_EQ(bytes, picture);
    EXPECT_TRUE(receive->GetAsBytes(L"Promised", bytes));
    EXPECT_EQ(std::string(bytes.begin(), bytes.end()), "Promised");
    EXPECT_FALSE(receive->DataAvailable(L"Unknown"));

    std::vector<UTF16String> types;
    NewClipboardReceiveData()->GetAvailablePlatformDataTypes(types);
    // Data comes in the order in which it was put and the promise after it; the text that was put
    // twice appears once.
    EXPECT_THAT(
        types, ElementsAre(L"ZYLUI/UnicodeText", L"Rows", L"Name", L"Picture", L"Promised"));
}

TEST_F(OS_SendDataTest, FilesAndFoldersArriveApart)
{
    using zylcore::filesupport::Dir;
    using zylcore::filesupport::File;
    TemporaryFolder const folder;
    std::ofstream(folder.path / "file").put('x');
    std::filesystem::create_symlink(folder.path / "file", folder.path / "link");

    // The link arrives as the file it points to, and the missing file still arrives under its own
    // path.
    send->PutFiles({File(folder / L"file"), File(folder / L"link"), File(folder / L"gone")},
        {Dir(folder.GetPath())});
    send->PutOnClipboard();

    std::list<File> files;
    std::list<Dir> folders;
    EXPECT_TRUE(receive->GetAsFiles(files, folders));
    std::vector<UTF16String> paths;
    for (auto const& file : files)
        paths.push_back(file.FullPath());
    EXPECT_THAT(paths, ElementsAre(folder / L"file", folder / L"file", folder / L"gone"));
    ASSERT_EQ(folders.size(), 1u);
    EXPECT_EQ(folders.front().FullPath(), folder.GetPath());
}

TEST_F(OS_SendDataTest, OnlyPicturesOfTheSystemCanBeDragged)
{
    class OtherImage : public drawbot::ImageInterface {
        int GetWidth() const override { return 1; }
        int GetHeight() const override { return 1; }
    };
    drawbot::ImageP image(new OtherImage);
    OS_SendData drag{ui::OS_Event()};
    drag.SetDragImage(image, {0, 0});
    // A drag goes on while the button is down, so it is held before the drag starts.
    desk.Hold(VK_LBUTTON);
    // Setting the foreign image is accepted; the error comes only when the drag begins and the
    // picture is needed.
    EXPECT_EQ(RaisedCode([&] { drag.DoDragAndDrop(kDropEffectCopy, nullptr); }),
        drawbot::kUnspecifiedError.code);
}

class OS_DataObjectTest : public TransferTest {
protected:
    HRESULT Get(unsigned int format, DWORD kind)
    {
        FORMATETC wanted{WORD(format), nullptr, DVASPECT_CONTENT, -1, kind};
        STGMEDIUM medium;
        auto const result = data->GetData(&wanted, &medium);
        ReleaseStgMedium(&medium);
        return result;
    }

    // Has to fit into a WORD, to which Get() narrows it for FORMATETC.
    static constexpr unsigned int kFormat = 49500;
    OwnedInterface<OS_DataObject> const data{new OS_DataObject};
};

TEST_F(OS_DataObjectTest, APromiseThatIsNotKeptFails)
{
    struct {
        char const* name;
        Promise function;
        // A promise is kept only if it returns true and also leaves bytes. An exception must end
        // in GetData as an ordinary error code, since COM callers expect a result.
        HRESULT result;
    } const cases[] = {
        {"kept",
            [](auto&, Bytes& bytes) {
                bytes = {1};
                return true;
            },
            S_OK},
        {"without bytes", [](auto&, Bytes&) { return true; }, DV_E_FORMATETC},
        {"refused",
            [](auto&, Bytes& bytes) {
                bytes = {1};
                return false;
            },
            DV_E_FORMATETC},
        {"thrown", [](auto&, Bytes&) -> bool { throw std::runtime_error("no rows"); },
            DV_E_FORMATETC},
    };
    for (auto const& c : cases) {
        SCOPED_TRACE(c.name);
        // Each round uses the same format, so the new promise has to replace the last one;
        // otherwise the first, which is kept, would go on answering.
        data->PutPromise(kFormat, L"Rows", MakePromise(c.function));
        EXPECT_EQ(Get(kFormat, TYMED_HGLOBAL), c.result);
    }

    // The promise still in place is the one that throws, so success can only come from these
    // bytes.
    data->Put(kFormat, TYMED_HGLOBAL, "x", 1);
    EXPECT_EQ(Get(kFormat, TYMED_HGLOBAL), S_OK) << "data goes before a promise";
}

TEST_F(OS_DataObjectTest, ListsDataInItsOrderAndPromisesByNumber)
{
    // Put in falling order and expected in rising order. Listing must not call a promise, so none
    // needs a function.
    data->PutPromise(49500, L"b", nullptr);
    data->PutPromise(49400, L"a", nullptr);
    data->Put(CF_UNICODETEXT, TYMED_HGLOBAL, "\0", 2);
    data->Put(CF_TEXT, TYMED_HGLOBAL, "", 1);
    // Replaces the first block of this format, which keeps its place at the front and is not
    // listed twice.
    data->Put(CF_UNICODETEXT, TYMED_HGLOBAL, "a\0\0", 4);

    IEnumFORMATETC* made = nullptr;
    ASSERT_EQ(data->EnumFormatEtc(DATADIR_GET, &made), S_OK);
    OwnedInterface<IEnumFORMATETC> const enumerator(made);
    std::vector<int> formats;
    // Next may be called without a counter as long as it is asked for one element at a time.
    for (FORMATETC format; enumerator->Next(1, &format, nullptr) == S_OK;)
        formats.push_back(format.cfFormat);
    EXPECT_THAT(formats, ElementsAre(CF_UNICODETEXT, CF_TEXT, 49400, 49500));
}

// As the shell does with what it needs for the picture of a drag
TEST_F(OS_DataObjectTest, KeepsCopiesOfAnyMediumItIsHanded)
{
    HGLOBAL const block = GlobalAlloc(GMEM_MOVEABLE, 3);
    std::copy_n("abc", 3, static_cast<char*>(GlobalLock(block)));
    STGMEDIUM medium{};
    medium.tymed = TYMED_ISTREAM;
    // TRUE hands the block to the stream, which frees it with its last reference.
    CreateStreamOnHGlobal(block, TRUE, &medium.pstm);
    FORMATETC format{WORD(kFormat), nullptr, DVASPECT_CONTENT, -1, TYMED_ISTREAM};

    // FALSE would leave the medium with the caller, which the object does not support. The refusal
    // must not touch the medium, as the next call hands over the same one.
    EXPECT_EQ(data->SetData(&format, &medium, FALSE), E_NOTIMPL);
    ASSERT_EQ(data->SetData(&format, &medium, TRUE), S_OK);
    EXPECT_EQ(medium.tymed, TYMED_NULL) << "it has been released";

    // Each GetData has to deliver a stream that starts at the beginning; one shared position would
    // leave nothing for the second round.
    for (int time = 0; time < 2; ++time) {
        char text[4] = {};
        ASSERT_EQ(data->GetData(&format, &medium), S_OK);
        EXPECT_EQ(medium.pstm->Read(text, 3, nullptr), S_OK);
        EXPECT_STREQ(text, "abc");
        ReleaseStgMedium(&medium);
    }
    // The format is there, but only as a stream, and it is not converted into a memory block.
    EXPECT_EQ(Get(kFormat, TYMED_HGLOBAL), DV_E_FORMATETC);
}

} // namespace
} // namespace zylui::datatransfer
