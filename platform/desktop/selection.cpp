#include "platform/desktop/selection.h"

#include "platform/desktop/x11.h"

#include <utility>

namespace platform {

SelectionReader::SelectionReader(Display* display)
    : mDisplay(display)
    , mAnswer(XInternAtom(display, "ZYLUI_ANSWER", /*only_if_exists=*/False))
    , mInPieces(XInternAtom(display, "INCR", /*only_if_exists=*/False))
{
}

::Window SelectionReader::MakeWindow() const
{
    XSetWindowAttributes attributes = {};
    attributes.event_mask = PropertyChangeMask;
    return XCreateWindow(mDisplay, DefaultRootWindow(mDisplay), 0, 0, 1, 1, 0, 0, InputOnly,
        CopyFromParent, CWEventMask, &attributes);
}

::Window SelectionReader::Ask(Atom selection, Atom target, Time time)
{
    auto const window = MakeWindow();
    mQuestions[window];
    XConvertSelection(mDisplay, selection, target, mAnswer, window, time);
    return window;
}

Question const* SelectionReader::Find(::Window window) const
{
    auto const found = mQuestions.find(window);
    return found == mQuestions.end() || !found->second.wanted ? nullptr : &found->second;
}

void SelectionReader::Take(XEvent const& event)
{
    if (event.type == SelectionNotify)
        TakeAnswer(event.xselection);
    else if (event.type == PropertyNotify && event.xproperty.state == PropertyNewValue)
        TakePiece(event.xproperty.window);
}

// The other program sees that it is gone.
XProperty SelectionReader::ReadAnswer(::Window window) const
{
    return ReadProperty(mDisplay, window, mAnswer, /*remove=*/true);
}

void SelectionReader::TakeAnswer(XSelectionEvent const& event)
{
    auto const found = mQuestions.find(event.requestor);
    if (found == mQuestions.end())
        return;
    auto& question = found->second;
    question.lastSign = std::chrono::steady_clock::now();
    question.state = Question::kRefused;
    if (event.property) {
        auto answer = ReadAnswer(event.requestor);
        question.answer = std::move(answer.bytes);
        question.state = answer.type == mInPieces ? Question::kInPieces : Question::kAnswered;
    }
    if (question.state == Question::kInPieces)
        question.answer.clear(); // it only told the length
    else if (!question.wanted)
        Drop(event.requestor);
}

void SelectionReader::TakePiece(::Window window)
{
    auto const found = mQuestions.find(window);
    if (found == mQuestions.end() || found->second.state != Question::kInPieces)
        return;
    auto& question = found->second;
    question.lastSign = std::chrono::steady_clock::now();
    auto const piece = ReadAnswer(window).bytes;
    if (question.wanted)
        question.answer += piece;
    if (!piece.empty())
        return;
    question.state = Question::kAnswered;
    if (!question.wanted)
        Drop(window);
}

// An answer that comes too late is still taken, or the other program would wait in its turn.
void SelectionReader::Drop(::Window window)
{
    auto const found = mQuestions.find(window);
    if (found == mQuestions.end())
        return;
    auto& question = found->second;
    question.wanted = false;
    question.answer = {};
    if (question.state == Question::kOpen || question.state == Question::kInPieces)
        return;
    mQuestions.erase(found);
    XDestroyWindow(mDisplay, window);
}

void SelectionReader::DropAll()
{
    for (auto question = mQuestions.begin(); question != mQuestions.end();)
        Drop((question++)->first);
}

} // namespace platform
