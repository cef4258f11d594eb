#pragma once

namespace zylcore::utility {

// Counts a scope: one more from here to its end.
template <class T> class ScIncDec {
public:
    explicit ScIncDec(T* counter)
        : mCounter(*counter)
    {
        ++mCounter;
    }
    ~ScIncDec() { --mCounter; }
    ScIncDec(ScIncDec const&) = delete;
    ScIncDec& operator=(ScIncDec const&) = delete;

private:
    T& mCounter;
};

} // namespace zylcore::utility
