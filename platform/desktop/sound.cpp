#include "platform/desktop/sound.h"

#include "zylui/platform/base/file_names.h"

#include <SDL.h>

#include <cstdio>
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

} // namespace

bool Sound::Play(std::wstring const& path)
{
    SDL_AudioSpec format;
    Uint8* samples;
    Uint32 size;
    if (!Ends() || SDL_InitSubSystem(SDL_INIT_AUDIO)
        || !SDL_LoadWAV_RW(OpenToRead(path), /*freesrc=*/1, &format, &samples, &size))
        return false;
    if (mClosing.valid())
        mClosing.wait(); // some systems have one device only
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
void Sound::Stop()
{
    if (!mDevice)
        return;
    SDL_ClearQueuedAudio(mDevice);
    mClosing = std::async([device = std::exchange(mDevice, 0)] { SDL_CloseAudioDevice(device); });
}

// An open device keeps a thread busy.
bool Sound::Ends()
{
    if (mDevice && SDL_GetQueuedAudioSize(mDevice) == 0)
        Stop();
    return !mDevice;
}

} // namespace platform
