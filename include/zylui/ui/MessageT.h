#pragma once

#include "zylcore/objects/Callback.h"

#include <utility>

namespace zylui::ui {

class UI_Node;

// What a node tells its owner. The message lives on the sender's stack and holds no reference.
template <class Node> class MessageT {
public:
    explicit MessageT(Node& subject)
        : mSubject(&subject)
    {
    }
    virtual ~MessageT() = default;
    MessageT(MessageT const&) = delete;
    MessageT& operator=(MessageT const&) = delete;

    Node* GetSubject() const { return mSubject; }
    void SetSubject(Node* subject) { mSubject = subject; }

private:
    Node* mSubject;
};

// Installed by owners, who keep a copy and empty the function to hear no more.
using MessageCallback = boost::shared_ptr<boost::function<void(MessageT<UI_Node>*)>>;
using ConstMessageCallback = boost::shared_ptr<boost::function<void(MessageT<UI_Node const>*)>>;

template <class Handler> ConstMessageCallback MakeSharedMessageHandler(Handler handler)
{
    return zylcore::utility::Callback(std::move(handler));
}

} // namespace zylui::ui
