#include "platform/base/parts.h"
#include "platform/base/text.h"
#include "platform/desktop/headless.h"
#include "platform/desktop/x_desktop.h"
#include "zylui/platform/user/user.h"

#include <chrono>
#include <thread>
#include <utility>

namespace platform {
namespace {

bool headlessWished = false;

// Null when there is none.
Desktop* OpenUsersDesktop()
{
    static PartFunction<decltype(OpenXDesktop)> open{"libplatform_desktop.so", "OpenXDesktop"};
    return open ? open() : nullptr;
}

Desktop& OpenDesktop()
{
    auto* const desktop = headlessWished ? nullptr : OpenUsersDesktop();
    return desktop ? *desktop : *new HeadlessDesktop;
}

} // namespace

void UseHeadlessDesktop()
{
    headlessWished = true;
}

bool HasDisplay()
{
    return headlessWished || !dynamic_cast<HeadlessDesktop*>(&Desktop::Get());
}

void Clipboard::Offer(TextSource text)
{
    auto const forms = text ? std::vector{kText} : std::vector<Form>();
    Offer(forms, [text = std::move(text)](Form) { return ToUtf8(text()); });
}

std::optional<std::wstring> Clipboard::GetText()
{
    auto const text = Get(kText);
    return text ? std::optional(FromUtf8(*text)) : std::nullopt;
}

void Desktop::Sleep(DWORD milliseconds)
{
    std::this_thread::sleep_for(std::chrono::milliseconds(milliseconds));
}

Desktop& Desktop::Get()
{
    // Never destroyed: other threads look at the clock to the last.
    static auto& desktop = OpenDesktop();
    return desktop;
}

} // namespace platform
