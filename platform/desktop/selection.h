#pragma once

#include <X11/Xlib.h>

#include <chrono>
#include <map>
#include <string>

namespace platform {

struct XProperty;

// What the owner of a selection was asked
struct Question {
    enum State { kOpen, kInPieces, kAnswered, kRefused } state = kOpen;
    bool wanted = true;
    std::chrono::steady_clock::time_point lastSign = std::chrono::steady_clock::now();
    std::string answer;
};

// Asks the programs that own selections for data. Each question is known by the window on which the
// answer is laid down.
class SelectionReader {
public:
    explicit SelectionReader(Display* display);

    ::Window MakeWindow() const;
    ::Window Ask(Atom selection, Atom target, Time time);
    Question const* Find(::Window window) const; // null once it is dropped
    void Drop(::Window window);
    void DropAll();

    void Take(XEvent const& event); // an answer, among others

private:
    XProperty ReadAnswer(::Window window) const;
    void TakeAnswer(XSelectionEvent const& event);
    void TakePiece(::Window window);

    Display* const mDisplay;
    Atom const mAnswer, mInPieces;
    std::map<::Window, Question> mQuestions;
};

} // namespace platform
