/*
 * Checks that a sound can be played once the one before has ended, that stopping one is quick, and
 * that it ends even when no thread can be started. Play writes a tiny WAV file and tries
 * PlaySoundW until it succeeds; SDL's dummy driver stands in for a sound card.
 */
#include "RealDeskTest.h"
#include "support/SystemCalls.h"
#include "zylui/platform/base/file_names.h"

namespace {

class SoundTest : public RealDeskTest {
protected:
    // Once the last one has ended
    bool Play(std::string const& name)
    {
        struct {
            char name[4] = {'R', 'I', 'F', 'F'};
            // The file has 60 bytes, less the 8 up to the end of this field. Its 16 samples at
            // 8000 a second last 2 ms.
            DWORD size = 52;
            char form[8] = {'W', 'A', 'V', 'E', 'f', 'm', 't', ' '};
            DWORD formSize = 16;
            WORD coding = 1, channels = 1;
            DWORD rate = 8000, bytesInASecond = 8000;
            WORD bytes = 1, bits = 8;
            char part[4] = {'d', 'a', 't', 'a'};
            DWORD count = 16;
            char samples[16] = {};
        } const sound;
        auto const path = mFolder.path / name;
        // The stream is a temporary, so the file is closed and complete before it is played.
        std::ofstream(path).write(reinterpret_cast<char const*>(&sound), sizeof sound);
        return WaitFor([&] {
            auto const text = platform::FromFileName(path.string());
            return PlaySoundW(text.c_str(), nullptr, SND_FILENAME) != FALSE;
        });
    }

private:
    TemporaryFolder const mFolder;
};

// No messages are looked for in between, as while the program is busy.
TEST_F(SoundTest, EachPlaysWhenTheLastOneHasEnded)
{
    setenv("SDL_AUDIODRIVER", "dummy", /*overwrite=*/true);
    for (char const* const name : {"\xC3\xBC.wav", "\xFC.wav"}) // as older systems wrote it
        EXPECT_TRUE(Play(name));
    auto const start = std::chrono::steady_clock::now();
    PlaySoundW(nullptr, nullptr, 0);
    EXPECT_LT(std::chrono::steady_clock::now() - start, std::chrono::milliseconds(500))
        << "the program stands still at the end of each sound";
}

TEST_F(SoundTest, OneEndsAlsoWhenNoThreadIsLeft)
{
    setenv("SDL_AUDIODRIVER", "dummy", /*overwrite=*/true);
    EXPECT_TRUE(Play("one.wav"));
    // Each call that would start a thread fails with EAGAIN, as when the system has none left to
    // give.
    SystemCalls::Guard([] { PlaySoundW(nullptr, nullptr, 0); },
        [](int call) { return call == SYS_clone || call == SYS_clone3 ? EAGAIN : 0; });
    EXPECT_TRUE(Play("another.wav"));
}

} // namespace
