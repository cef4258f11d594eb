#include "RealDeskTest.h"
#include "platform/base/text.h"
#include "support/PictureFile.h"
#include "support/TemporaryFolder.h"

using platform::Clipboard;
using platform::Desktop;
using platform::FromUtf8;
using platform::ToUtf8;

namespace {

class RealClipboardTest : public RealDeskTest {
protected:
    // Another program copies it and keeps it.
    void Copy(std::string const& text, std::string const& type = "UTF8_STRING")
    {
        std::ofstream(file) << text;
        clipboard.Offer({});
        owner.emplace(Shell(
            "exec xclip -quiet -selection clipboard -t " + type + " " + file + " 2>/dev/null"));
        ASSERT_TRUE(WaitFor([&] { return !clipboard.IsOurs(); }));
    }

    std::string Paste() // there
    {
        Run("xclip -out -selection clipboard -t UTF8_STRING >" + file);
        return ReadFile(file);
    }

    // A long one travels in pieces.
    static std::string MakeText(std::size_t size)
    {
        std::string text = "Zürich, 東京\n\n";
        while (text.size() < size)
            text += std::to_string(text.size()) + '\n';
        return text;
    }

    Clipboard& clipboard = Desktop::Get().GetClipboard();
    TemporaryFolder folder;
    std::string const file = folder.path / "text";
    std::optional<Program> owner;
};

TEST_F(RealClipboardTest, TextsOfAnyLengthGoBothWays)
{
    for (std::size_t const size : {0, 300'000, 5'000'000}) {
        SCOPED_TRACE(size);
        auto const text = MakeText(size);
        Copy(text);
        EXPECT_TRUE(clipboard.GetText() == FromUtf8(text));

        clipboard.Offer([&] { return FromUtf8(text); });
        EXPECT_TRUE(clipboard.IsOurs());
        EXPECT_TRUE(Paste() == text);
        EXPECT_TRUE(Paste() == text) << "the second time";
    }
}

TEST_F(RealClipboardTest, APictureIsNoText)
{
    Copy("picture", "image/png");
    EXPECT_FALSE(clipboard.HasText());
    EXPECT_EQ(clipboard.GetText(), std::nullopt);
}

// It is not waited for again and again, and keeps what the user copied.
TEST_F(RealClipboardTest, AnOwnerThatHangsIsGivenUp)
{
    for (bool const hasTold : {false, true}) {
        SCOPED_TRACE(hasTold);
        auto const text = MakeText(1'000'000);
        Copy(text);
        EXPECT_TRUE(!hasTold || clipboard.HasText());
        owner->Signal(SIGSTOP);
        EXPECT_EQ(clipboard.GetText(), std::nullopt);
        EXPECT_EQ(clipboard.HasText(), hasTold);
        EXPECT_FALSE(clipboard.IsOurs());

        owner->Signal(SIGCONT);
        EXPECT_TRUE(WaitFor([&] { return clipboard.GetText() == FromUtf8(text); }));
    }
}

TEST_F(RealClipboardTest, AnOwnerThatEndsTakesItsTextAlong)
{
    Copy("text");
    EXPECT_TRUE(clipboard.HasText());
    owner.reset();
    EXPECT_TRUE(WaitFor([&] { return !clipboard.HasText(); }));
}

} // namespace
