#include "zylui/platform/dialogs/shell.h"

#include "platform/base/releaser.h"
#include "platform/base/text.h"
#include "zylui/platform/base/file_names.h"
#include "zylui/platform/desktop/desktop.h"

#include <glib.h>
#include <memory>

namespace platform {
namespace {

// From the parameters "/select, "PATH""
std::wstring GetAddressOfSelected(std::wstring const& parameters)
{
    auto const start = parameters.find(L'"') + 1;
    auto const path = ToFileName(parameters.substr(start, parameters.rfind(L'"') - start));
    std::unique_ptr<char, Releaser<g_free>> const address(
        g_filename_to_uri(path.c_str(), nullptr, nullptr));
    return address ? FromUtf8(address.get()) : L"";
}

} // namespace
} // namespace platform

HINSTANCE ShellExecuteW(HWND, LPCWSTR, LPCWSTR file, LPCWSTR parameters, LPCWSTR, INT)
{
    constexpr ULONG_PTR kStarted = 33, kNotFound = 2;
    std::wstring const address =
        file == std::wstring(L"explorer.exe") ? platform::GetAddressOfSelected(parameters) : file;
    bool const started = !address.empty() && platform::Desktop::Get().OpenAddress(address);
    return reinterpret_cast<HINSTANCE>(started ? kStarted : kNotFound);
}
