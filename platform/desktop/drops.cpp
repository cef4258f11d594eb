// The other program tells where it drags its data and in which forms it has them. Once the button
// came up it is asked for the best one, and told when that has arrived.

#include "platform/desktop/drops.h"

#include "platform/base/text.h"
#include "platform/desktop/selection.h"
#include "platform/desktop/x11.h"

#include <X11/Xatom.h>

#include <glib.h>

#include <algorithm>
#include <array>
#include <deque>
#include <list>
#include <utility>
#include <vector>

// The header that declares it has other types by the names of ours.
using ReadEvent = Bool (*)(Display*, XEvent*, void* wire);
extern "C" ReadEvent XESetWireToEvent(Display*, int type, ReadEvent);

namespace platform {
namespace {

constexpr long kVersion = 5;

enum Name {
    kEnter,
    kPosition,
    kDrop,
    kMessagesEnd,
    kStatus = kMessagesEnd,
    kFinished,
    kAware,
    kSelection,
    kTypeList,
    kCopy,
    kFiles, // the forms that are of use, the best first
    kUtf8String,
    kUtf8Text,
    kPlainText, // in ASCII from some programs, in UTF-8 from others
    kNames
};
constexpr std::array<char const*, kNames> kNameTexts = {"XdndEnter", "XdndPosition", "XdndDrop",
    "XdndStatus", "XdndFinished", "XdndAware", "XdndSelection", "XdndTypeList", "XdndActionCopy",
    "text/uri-list", "UTF8_STRING", "text/plain;charset=utf-8", "text/plain"};

std::array<Atom, kNames> atoms;
std::deque<XClientMessageEvent> arrived;
ReadEvent readMessage = nullptr;

// Called while the display reads. What it keeps for us reaches nobody else.
Bool SortMessage(Display* display, XEvent* event, void* wire)
{
    auto* const end = atoms.begin() + kMessagesEnd;
    bool const isMessage = readMessage(display, event, wire);
    if (!isMessage || std::find(atoms.begin(), end, event->xclient.message_type) == end)
        return isMessage;
    arrived.push_back(event->xclient);
    return False;
}

std::wstring ReadPaths(std::string const& addresses)
{
    std::wstring paths;
    for (std::size_t start = 0; start < addresses.size();) {
        auto const end = std::min(addresses.find_first_of("\r\n", start), addresses.size());
        auto const address = addresses.substr(start, end - start);
        std::unique_ptr<char, void (*)(void*)> const path(
            g_filename_from_uri(address.c_str(), nullptr, nullptr), g_free);
        if (path)
            paths += FromUtf8(path.get()) + L'\n';
        start = end + 1;
    }
    return paths;
}

struct Drag {
    ::Window source = 0, target = 0;
    Atom form = 0; // 0: nothing of use
    POINT position = {};
    ::Window question = 0; // for the data, once they are dropped
};

class AskedDrops : public XDrops {
public:
    AskedDrops(Display* windows, Display* own)
        : mWindows(windows)
        , mDisplay(own)
        , mReader(own)
    {
    }

    void Invite(unsigned long window) override
    {
        XChangeProperty(mWindows, window, atoms[kAware], XA_ATOM, 32, PropModeReplace,
            reinterpret_cast<unsigned char const*>(&kVersion), 1);
    }
    int GetConnection() const override { return ConnectionNumber(mDisplay.get()); }
    bool HasMessages() const override { return !arrived.empty(); }
    std::optional<Drop> Poll() override;

private:
    void Take(XClientMessageEvent const& message);
    Atom FindForm(XClientMessageEvent const& enter) const;
    void Answer(Drag const& drag, Name name, bool accepts);

    Display* const mWindows; // where they were made
    OwnDisplay const mDisplay;
    SelectionReader mReader;
    Drag mDrag; // the last one
    std::list<Drag> mDropped;
};

std::optional<XDrops::Drop> AskedDrops::Poll()
{
    while (!arrived.empty()) {
        Take(arrived.front());
        arrived.pop_front();
    }
    while (XPending(mDisplay.get())) {
        XEvent event;
        XNextEvent(mDisplay.get(), &event);
        mReader.Take(event);
    }
    auto const hasAnswer = [&](Drag const& drag) {
        auto const state = mReader.Find(drag.question)->state;
        return state == Question::kAnswered || state == Question::kRefused;
    };
    auto const drag = std::find_if(mDropped.begin(), mDropped.end(), hasAnswer);
    if (drag == mDropped.end())
        return {};

    auto const& data = mReader.Find(drag->question)->answer;
    bool const isFiles = drag->form == atoms[kFiles];
    Drop drop = {drag->position, isFiles, isFiles ? ReadPaths(data) : FromUtf8(data)};
    Answer(*drag, kFinished, !drop.text.empty());
    mReader.Drop(drag->question);
    mDropped.erase(drag);
    return drop;
}

void AskedDrops::Take(XClientMessageEvent const& message)
{
    auto const type = message.message_type;
    auto const* const values = message.data.l;
    if (type == atoms[kEnter]) {
        mDrag = {static_cast<::Window>(values[0]), message.window, FindForm(message)};
    } else if (type == atoms[kPosition]) {
        mDrag.position = {
            static_cast<int>(values[2] >> 16 & 0xFFFF), static_cast<int>(values[2] & 0xFFFF)};
        Answer(mDrag, kStatus, mDrag.form);
    } else if (type == atoms[kDrop] && mDrag.form) {
        mDrag.question = mReader.Ask(atoms[kSelection], mDrag.form, static_cast<Time>(values[2]));
        XFlush(mDisplay.get());
        mDropped.push_back(std::exchange(mDrag, {}));
    } else if (type == atoms[kDrop]) {
        Answer(mDrag, kFinished, /*accepts=*/false);
    }
}

// Up to three are in the message itself.
Atom AskedDrops::FindForm(XClientMessageEvent const& enter) const
{
    std::vector<unsigned long> offered(enter.data.l + 2, enter.data.l + 5);
    if (enter.data.l[1] & 1) {
        auto const source = static_cast<::Window>(enter.data.l[0]);
        offered = ReadNumbers(ReadProperty(mDisplay.get(), source, atoms[kTypeList]).bytes);
    }
    auto const form =
        std::find_first_of(atoms.begin() + kFiles, atoms.end(), offered.begin(), offered.end());
    return form == atoms.end() ? 0 : *form;
}

void AskedDrops::Answer(Drag const& drag, Name name, bool accepts)
{
    XEvent event = {};
    event.xclient.type = ClientMessage;
    event.xclient.window = drag.source;
    event.xclient.message_type = atoms[name];
    event.xclient.format = 32;
    event.xclient.data.l[0] = static_cast<long>(drag.target);
    event.xclient.data.l[1] = accepts;
    event.xclient.data.l[name == kStatus ? 4 : 2] =
        static_cast<long>(accepts ? atoms[kCopy] : None);
    XSendEvent(mDisplay.get(), drag.source, /*propagate=*/False, NoEventMask, &event);
    XFlush(mDisplay.get());
}

} // namespace

std::unique_ptr<XDrops> OpenXDrops(XDisplay* display)
{
    auto* const own = XOpenDisplay(DisplayString(display));
    if (!own)
        return nullptr;
    XInternAtoms(
        own, const_cast<char**>(kNameTexts.data()), kNames, /*only_if_exists=*/False, atoms.data());
    readMessage = XESetWireToEvent(display, ClientMessage, SortMessage);
    return std::make_unique<AskedDrops>(display, own);
}

} // namespace platform
