#pragma once

#include <string>

namespace platform {

// The one sound that plays
class Sound {
public:
    virtual ~Sound() = default;

    virtual bool Play(std::wstring const& path) = 0; // false while another one plays
    virtual void Stop() = 0;
    virtual bool Ends() = 0; // false while one plays
};

// The caller finds it by its name, in a library of its own.
extern "C" Sound* OpenSound();

} // namespace platform
