#include "platform/sound/sound.h"

#include "zylui/platform/base/file_names.h"

#include <SDL.h>

#include <chrono>
#include <cstdio>
#include <future>
#include <utility>
#include <vector>

namespace platform {
namespace {

// Null without a file. Programs that are started meanwhile don't inherit it.
SDL_RWops* OpenToRead(std::wstring const& path)
{
    auto* const file = std::fopen(ToFileName(path).c_str(), "rbe");
    return file ? SDL_RWFromFP(file, SDL_TRUE) : nullptr;
}

constexpr std::chrono::seconds kPatience(1); // with sound that hangs

// What no thread was left for is done now.
template <class T> bool HasEnded(std::future<T> const& work, std::chrono::seconds patience)
{
    if (work.wait_for(patience) == std::future_status::timeout)
        return false;
    work.wait();
    return true;
}

class SdlSound : public Sound {
public:
    bool Play(std::wstring const& path) override;
    void Stop() override;
    bool Ends() override;

private:
    bool IsOpen();

    // SDL first asks the session's bus, which may take the connection and never answer.
    std::future<bool> mOpening = std::async([] {
        SDL_SetHintWithPriority(SDL_HINT_NO_SIGNAL_HANDLERS, "1", SDL_HINT_OVERRIDE);
        bool const isOpen = SDL_InitSubSystem(SDL_INIT_AUDIO) == 0;
        SDL_TLSCleanup(); // what it keeps for this thread
        return isOpen;
    });
    std::chrono::seconds mPatience = kPatience; // with that
    bool mIsOpen = false;

    SDL_AudioDeviceID mDevice = 0; // while one plays
    std::future<void> mClosing; // of the last one
};

bool SdlSound::IsOpen()
{
    auto const patience = std::exchange(mPatience, std::chrono::seconds::zero());
    if (mOpening.valid() && HasEnded(mOpening, patience))
        mIsOpen = mOpening.get();
    return mIsOpen;
}

bool SdlSound::Play(std::wstring const& path)
{
    SDL_AudioSpec format;
    Uint8* samples;
    Uint32 size;
    if (!IsOpen() || !Ends()
        || !SDL_LoadWAV_RW(OpenToRead(path), /*freesrc=*/1, &format, &samples, &size))
        return false;
    // Some systems have one device only.
    if (!mClosing.valid() || HasEnded(mClosing, kPatience))
        mDevice = SDL_OpenAudioDevice(nullptr, 0, &format, nullptr, 0);
    SDL_QueueAudio(mDevice, samples, size);
    SDL_FreeWAV(samples);
    // The last of the sound is on its way when this is all that is left.
    std::vector<Uint8> const silence(
        format.samples * format.channels * SDL_AUDIO_BITSIZE(format.format) / 8, format.silence);
    SDL_QueueAudio(mDevice, silence.data(), static_cast<Uint32>(silence.size()));
    SDL_PauseAudioDevice(mDevice, 0);
    return mDevice;
}

// To close a device takes as long as what it has read ahead. Nobody waits for the last one, which
// the next sound closes where no thread is left for it.
void SdlSound::Stop()
{
    if (!mDevice)
        return;
    SDL_ClearQueuedAudio(mDevice);
    mClosing = std::async([device = std::exchange(mDevice, 0)] {
        SDL_CloseAudioDevice(device);
        SDL_TLSCleanup();
    });
}

// An open device keeps a thread busy.
bool SdlSound::Ends()
{
    if (mDevice && SDL_GetQueuedAudioSize(mDevice) == 0)
        Stop();
    return !mDevice;
}

} // namespace

Sound* OpenSound()
{
    return new SdlSound;
}

} // namespace platform
