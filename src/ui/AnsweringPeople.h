#pragma once

#include "zylui/platform/platform.h"

#include <boost/noncopyable.hpp>

namespace zylui::ui {

// Whether what runs now answers to what people do just now, such as a key, a press or a choice from
// a menu. A timer, or a call from another thread, answers to nobody, also while something is open
// that a press has opened.
bool IsAnsweringPeople();
bool IsAnsweringPointer(); // a press, say, which goes on to what lies there

// Whether it is a call to the main thread that somebody may have made as he heard of a step of what
// people type. Who tells of one says so then: calls run one after the other.
bool IsAnsweringStep();
void ExpectAnswersToStep();

// While a message is handled, or something that people do in another way
class ScAnswering : private boost::noncopyable {
public:
    struct Cause {
        bool isPeople = false;
        bool isPointer = false;
        int runningCalls = 0;
    };

    ScAnswering();
    explicit ScAnswering(Cause const& cause);
    explicit ScAnswering(MSG const& message);
    ~ScAnswering();

private:
    Cause const mOuter;
};

} // namespace zylui::ui
