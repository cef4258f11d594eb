#include "platform/desktop/selection.h"

#include "platform/desktop/x11.h"

#include <X11/Xatom.h>

#include <algorithm>
#include <utility>

namespace platform {
namespace {

constexpr std::chrono::seconds kLastWords(5);

// A program that shows a film comes to one piece for each picture.
std::size_t GetLongestPiece(Display* display)
{
    constexpr long kWord = 4, kHead = 100, kMost = 1 << 20; // in bytes
    long const request = std::max(XMaxRequestSize(display), XExtendedMaxRequestSize(display));
    return static_cast<std::size_t>(std::min(request * kWord, kMost) - kHead);
}

} // namespace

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
    auto const now = std::chrono::steady_clock::now();
    for (; !mDone.empty() && now - mDone.front().first > kLastWords; mDone.pop_front())
        XDestroyWindow(mDisplay, mDone.front().second);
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

void SelectionReader::Handle(XEvent const& event)
{
    if (event.type == SelectionNotify)
        HandleAnswer(event.xselection);
    else if (event.type == PropertyNotify && event.xproperty.state == PropertyNewValue
        && event.xproperty.atom == mAnswer) // window managers write notes on any window
        HandlePiece(event.xproperty.window);
}

// The other program sees that it is gone.
XProperty SelectionReader::ReadAnswer(::Window window) const
{
    return ReadProperty(mDisplay, window, mAnswer, /*remove=*/true);
}

void SelectionReader::HandleAnswer(XSelectionEvent const& event)
{
    auto const found = mQuestions.find(event.requestor);
    if (found == mQuestions.end() || found->second.state != Question::kOpen)
        return; // xsel 1.2 tells again when all pieces are there
    auto& question = found->second;
    question.state = Question::kRefused;
    if (event.property) {
        auto answer = ReadAnswer(event.requestor);
        question.answer = std::move(answer.bytes);
        question.state = answer.type == mInPieces ? Question::kInPieces : Question::kAnswered;
    }
    if (question.state == Question::kInPieces)
        question.answer.clear(); // it only told the length
    else if (!question.wanted)
        Discard(event.requestor);
}

void SelectionReader::HandlePiece(::Window window)
{
    auto const found = mQuestions.find(window);
    if (found == mQuestions.end() || found->second.state != Question::kInPieces)
        return;
    auto& question = found->second;
    auto const piece = ReadAnswer(window).bytes;
    if (question.wanted)
        question.answer += piece;
    if (!piece.empty())
        return;
    question.state = Question::kAnswered;
    if (!question.wanted)
        Discard(window);
}

// An answer that comes too late is still taken, or the other program would wait in its turn.
void SelectionReader::Discard(::Window window)
{
    auto const found = mQuestions.find(window);
    if (found == mQuestions.end())
        return;
    auto& question = found->second;
    question.wanted = false;
    question.answer = {};
    if (!question.IsOver())
        return;
    mQuestions.erase(found);
    mDone.emplace_back(std::chrono::steady_clock::now(), window);
}

SelectionGiver::SelectionGiver(Display* display)
    : mDisplay(display)
    , mLongestPiece(GetLongestPiece(display))
    , mForms(XInternAtom(display, "TARGETS", /*only_if_exists=*/False))
    , mSince(XInternAtom(display, "TIMESTAMP", /*only_if_exists=*/False))
    , mInPieces(XInternAtom(display, "INCR", /*only_if_exists=*/False))
    , mSeveral(XInternAtom(display, "MULTIPLE", /*only_if_exists=*/False))
{
}

void SelectionGiver::Offer(std::vector<Atom> forms, Source source, Time ownedSince)
{
    mOffered = std::move(forms);
    mSource = std::move(source);
    mOwnedSince = ownedSince;
}

void SelectionGiver::Handle(XEvent const& event)
{
    if (event.type == SelectionRequest)
        Answer(event.xselectionrequest);
    else if (event.type == PropertyNotify && event.xproperty.state == PropertyDelete)
        GivePiece(event.xproperty.window, event.xproperty.atom);
    else if (event.type == DestroyNotify)
        EndDeliveries(event.xdestroywindow.window, AnyPropertyType);
}

void SelectionGiver::Answer(XSelectionRequestEvent const& request)
{
    auto const property =
        request.property ? request.property : request.target; // as ICCCM has it for old ones
    bool const given = Give(request.requestor, property, request.target);
    XEvent answer = {};
    answer.xselection = {SelectionNotify, 0, False, nullptr, request.requestor, request.selection,
        request.target, given ? property : None, request.time};
    XSendEvent(mDisplay, request.requestor, /*propagate=*/False, NoEventMask, &answer);
    XFlush(mDisplay);
}

bool SelectionGiver::Give(::Window window, Atom property, Atom form)
{
    if (form == mSince) {
        SetProperty(mDisplay, window, property, XA_INTEGER, std::vector{mOwnedSince});
    } else if (form == mForms) {
        auto known = mOffered;
        known.insert(known.begin(), {mForms, mSince, mSeveral});
        SetProperty(mDisplay, window, property, XA_ATOM, known);
    } else if (form == mSeveral) {
        return GiveSeveral(window, property);
    } else if (std::count(mOffered.begin(), mOffered.end(), form)) {
        auto data = Source(mSource)(form); // a copy, since it may offer something else
        if (data.size() <= mLongestPiece)
            SetProperty(mDisplay, window, property, form, data);
        else
            GiveInPieces(window, property, form, std::move(data));
    } else {
        return false;
    }
    return true;
}

// The property lists the forms, each with the name under which it is wanted. What there is not is
// taken off the list.
bool SelectionGiver::GiveSeveral(::Window window, Atom property)
{
    auto const list = ReadProperty(mDisplay, window, property);
    auto wanted = ReadNumbers(list.bytes);
    if (wanted.empty())
        return false;
    for (std::size_t i = 0; i + 1 < wanted.size(); i += 2) {
        if (wanted[i] == mSeveral || !Give(window, wanted[i + 1], wanted[i]))
            wanted[i + 1] = None;
    }
    SetProperty(mDisplay, window, property, list.type, wanted);
    return true;
}

void SelectionGiver::GiveInPieces(::Window window, Atom property, Atom form, std::string data)
{
    EndDeliveries(window, property);
    XSelectInput(mDisplay, window, PropertyChangeMask | StructureNotifyMask);
    XWindowAttributes unused;
    if (!XGetWindowAttributes(mDisplay, window, &unused))
        return; // it has gone before
    SetProperty(mDisplay, window, property, mInPieces, std::vector{data.size()});
    mDeliveries.push_back({window, property, form, std::move(data), 0});
}

// The last one is empty.
void SelectionGiver::GivePiece(::Window window, Atom property)
{
    auto const delivery = std::find_if(mDeliveries.begin(), mDeliveries.end(),
        [&](Delivery const& each) { return each.window == window && each.property == property; });
    if (delivery == mDeliveries.end())
        return;
    auto const piece = std::string_view(delivery->data).substr(delivery->sent, mLongestPiece);
    SetProperty(mDisplay, window, property, delivery->form, piece);
    delivery->sent += piece.size();
    if (!piece.empty())
        return;
    EndDeliveries(window, property);
    auto const isOther = [&](Delivery const& each) { return each.window != window; };
    if (std::all_of(mDeliveries.begin(), mDeliveries.end(), isOther))
        XSelectInput(mDisplay, window, NoEventMask);
}

void SelectionGiver::EndDeliveries(::Window window, Atom property)
{
    mDeliveries.remove_if([&](Delivery const& each) {
        return each.window == window && (property == AnyPropertyType || each.property == property);
    });
}

} // namespace platform
