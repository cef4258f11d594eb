#include "platform/base/parts.h"
#include "platform/base/text.h"
#include "platform/desktop/headless.h"
#include "platform/desktop/x_desktop.h"
#include "zylui/platform/user/user.h"

#include <atomic>
#include <chrono>
#include <thread>
#include <utility>

namespace platform {
namespace {

bool headlessWished = false;

// After the end of the one in use. Whoever waits for people is told to quit.
class NoDesktop : public HeadlessDesktop {
public:
    explicit NoDesktop(Desktop const& ended)
        : mEnded(ended)
    {
    }

    // To which the places belong that the program keeps
    std::vector<Screen> GetScreens() const override { return mEnded.GetScreens(); }
    Surface Create(SurfaceOptions const&) override { return 0; }
    void Place(Surface, RECT const&) override { }
    void Present(Surface, Pixels const&, RECT const*, std::size_t) override { }
    void Wait(int) override { PostQuitMessage(0); }

private:
    Desktop const& mEnded;
};

// Null when there is none.
Desktop* OpenUsersDesktop()
{
    static PartFunction<decltype(OpenXDesktop)> open{"libplatform_desktop.so", "OpenXDesktop"};
    return open ? open() : nullptr;
}

Desktop* OpenDesktop()
{
    auto* const desktop = headlessWished ? nullptr : OpenUsersDesktop();
    return desktop ? desktop : new HeadlessDesktop;
}

// Never destroyed: other threads look at the clock to the last.
std::atomic<Desktop*>& GetInUse()
{
    static std::atomic<Desktop*> desktop{OpenDesktop()};
    return desktop;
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
    return *GetInUse();
}

void LeaveDesktop()
{
    GetInUse() = new NoDesktop(Desktop::Get());
    PostQuitMessage(0);
}

} // namespace platform
