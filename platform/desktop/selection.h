#pragma once

#include <X11/Xlib.h>

#include <chrono>
#include <deque>
#include <functional>
#include <list>
#include <map>
#include <string>
#include <utility>
#include <vector>

namespace platform {

struct XProperty;

// What the owner of a selection was asked
struct Question {
    enum State { kOpen, kInPieces, kAnswered, kRefused } state = kOpen;
    bool wanted = true;
    std::string answer;
    std::chrono::steady_clock::time_point asked = std::chrono::steady_clock::now();

    bool IsOver() const { return state == kAnswered || state == kRefused; }
};

// Asks the programs that own selections for data. Each question is known by the window on which the
// answer is laid down.
class SelectionReader {
public:
    explicit SelectionReader(Display* display);

    ::Window MakeWindow() const;
    ::Window Ask(Atom selection, Atom target, Time time);
    Question const* Find(::Window window) const; // null once it is discarded
    void Discard(::Window window);

    void Handle(XEvent const& event); // an answer, among others

private:
    XProperty ReadAnswer(::Window window) const;
    void HandleAnswer(XSelectionEvent const& event);
    void HandlePiece(::Window window);

    Display* const mDisplay;
    Atom const mAnswer, mInPieces;
    std::map<::Window, Question> mQuestions;
    // Xsel 1.2 has one more word for a window after all is said, and ends when it has gone.
    std::deque<std::pair<std::chrono::steady_clock::time_point, ::Window>> mDone;
};

// Gives other programs what they ask of a selection that this one owns: at once or, when it is
// long, in pieces, each as soon as they have taken away the one before.
class SelectionGiver {
public:
    using Source = std::function<std::string(Atom form)>;

    explicit SelectionGiver(Display* display);

    // From now on. The source is called for each program that wants one of the forms.
    void Offer(std::vector<Atom> forms, Source source, Time ownedSince);
    void Handle(XEvent const& event); // a question, among others
    bool IsGiving() const { return !mDeliveries.empty(); } // pieces are on their way

private:
    struct Delivery { // on its way
        ::Window window;
        Atom property, form;
        std::string data;
        std::size_t sent;
    };

    void Answer(XSelectionRequestEvent const& request);
    bool Give(::Window window, Atom property, Atom form);
    bool GiveSeveral(::Window window, Atom property);
    void GiveInPieces(::Window window, Atom property, Atom form, std::string data);
    void GivePiece(::Window window, Atom property);
    void EndDeliveries(::Window window, Atom property);

    Display* const mDisplay;
    std::size_t const mLongestPiece;
    Atom const mForms, mSince, mInPieces, mSeveral; // names that every selection knows
    std::vector<Atom> mOffered;
    Source mSource;
    Time mOwnedSince = 0;
    std::list<Delivery> mDeliveries;
};

} // namespace platform
