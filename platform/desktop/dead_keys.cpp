#include "platform/desktop/dead_keys.h"

#include "platform/base/releaser.h"
#include "platform/base/text.h"

#include <X11/Xutil.h>
#include <xkbcommon/xkbcommon-compose.h>

#include <cstdlib>

namespace platform {
namespace {

using Table = std::unique_ptr<xkb_compose_table, Releaser<xkb_compose_table_unref>>;

Table ReadTable()
{
    std::unique_ptr<xkb_context, Releaser<xkb_context_unref>> const context(
        xkb_context_new(XKB_CONTEXT_NO_DEFAULT_INCLUDES));
    auto const read = [&](char const* locale) {
        return Table(
            xkb_compose_table_new_from_locale(context.get(), locale, XKB_COMPOSE_COMPILE_NO_FLAGS));
    };
    for (auto const* const name : {"LC_ALL", "LC_CTYPE", "LANG"}) {
        auto const* const locale = std::getenv(name);
        if (!locale || !*locale)
            continue;
        if (auto table = read(locale))
            return table;
        break;
    }
    return read("en_US.UTF-8");
}

} // namespace

DeadKeys::DeadKeys()
    : mState(nullptr, xkb_compose_state_unref)
{
    if (auto const table = ReadTable())
        mState.reset(xkb_compose_state_new(table.get(), XKB_COMPOSE_STATE_NO_FLAGS));
}

std::optional<std::wstring> DeadKeys::Type(XKeyEvent press)
{
    KeySym found = NoSymbol;
    XLookupString(&press, /*buffer=*/nullptr, 0, &found, nullptr);
    auto const symbol = static_cast<xkb_keysym_t>(found);

    if (mState && xkb_compose_state_feed(mState.get(), symbol) == XKB_COMPOSE_FEED_ACCEPTED)
        switch (xkb_compose_state_get_status(mState.get())) {
        case XKB_COMPOSE_COMPOSING:
        case XKB_COMPOSE_CANCELLED: // the two make nothing together
            return std::nullopt;
        case XKB_COMPOSE_COMPOSED: {
            char text[64];
            xkb_compose_state_get_utf8(mState.get(), text, sizeof text);
            return FromUtf8(text);
        }
        case XKB_COMPOSE_NOTHING:
            break;
        }

    auto const character = static_cast<wchar_t>(xkb_keysym_to_utf32(symbol));
    bool const isControl = character < L' ' || character == 0x7F;
    return isControl ? std::wstring() : std::wstring(1, character);
}

void DeadKeys::Forget()
{
    if (mState)
        xkb_compose_state_reset(mState.get());
}

} // namespace platform
