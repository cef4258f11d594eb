#pragma once

#include "zylcore/objects/ScIncDec.h"
#include "zylui/platform/platform.h"

#include <boost/noncopyable.hpp>

#include <memory>
#include <optional>

namespace zylui::ui {

class UI_Node;

// Whether what runs now answers to what people do just now, such as a key, a press or a choice from
// a menu. A timer, or a call from another thread, answers to nobody, also while something is open
// that a press has opened.
bool IsAnsweringPeople();
bool IsAnsweringKey();

// Whether it is the work of the node itself, as a field that counts by the arrow keys does, and not
// that of an owner who hears of it
bool IsAnsweringAs(UI_Node const& node);

// Whether it answers to the mouse, which people move without doing anything yet
bool IsAnsweringMove();

// Whether it is a call to the main thread that somebody made as he heard of a step, while people
// type: he answers a moment later.
bool IsAnsweringStep();

// While all hear of a step. Calls run one after the other, so those made meanwhile run between a
// first and a last one.
class ScTellingStep : private boost::noncopyable {
public:
    ScTellingStep();
    ~ScTellingStep();

private:
    using Answers = std::optional<zylcore::utility::ScIncDec<int>>;
    std::shared_ptr<Answers> mAnswers; // also ends where calls don't run any more
};

// While a message is handled, or something that people do in another way
class ScAnswering : private boost::noncopyable {
public:
    enum Who { kNobody, kMove, kPeople, kKey };
    struct Cause {
        Who who = kNobody;
        int runningCalls = 0;
        UI_Node const* node = nullptr; // whose work it is; null for owners
    };

    explicit ScAnswering(bool isKey = false);
    explicit ScAnswering(Cause const& cause);
    explicit ScAnswering(UI_Node const* node); // to the same as before
    explicit ScAnswering(MSG const& message);
    ~ScAnswering();

private:
    Cause const mOuter;
};

} // namespace zylui::ui
