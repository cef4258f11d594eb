#pragma once

#include <future>
#include <string>

namespace platform {

// The one sound that plays.
class Sound {
public:
    bool Play(std::wstring const& path); // false while another one plays
    void Stop();
    bool Ends(); // false while one plays

private:
    unsigned mDevice = 0; // while one plays
    std::future<void> mClosing; // of the last one
};

} // namespace platform
