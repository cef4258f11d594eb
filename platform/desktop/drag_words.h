#pragma once

#include "platform/desktop/x11.h"

namespace platform {

// The words by which X programs drag data to each other, by their places in the list below.
enum DragWord {
    kEnter,
    kPosition,
    kLeave,
    kDrop,
    kToTargetEnd,
    kStatus = kToTargetEnd,
    kFinished,
    kAware,
    kSelection,
    kTypeList,
    kCopy,
    kFiles, // the forms that are of use, the best first
    kUtf8String,
    kUtf8Text,
    kPlainText, // in ASCII or Latin-1 from some programs, in UTF-8 from others
    kDragWords
};
constexpr std::array<char const*, kDragWords> kDragWordTexts = {"XdndEnter", "XdndPosition",
    "XdndLeave", "XdndDrop", "XdndStatus", "XdndFinished", "XdndAware", "XdndSelection",
    "XdndTypeList", "XdndActionCopy", "text/uri-list", "UTF8_STRING", "text/plain;charset=utf-8",
    "text/plain"};

constexpr unsigned long kDragVersion = 5; // of the protocol

} // namespace platform
