#include "platform/desktop/input_method.h"

#include "platform/base/text.h"

#include <X11/Xutil.h>
#include <langinfo.h>

#include <algorithm>
#include <clocale>
#include <memory>
#include <utility>

namespace platform {
namespace {

// The tables of dead keys are those of the user's language, for which a program may not have asked.
// The same locale gives drafts their encoding.
class ScUserLocale {
public:
    ScUserLocale()
    {
        std::setlocale(LC_CTYPE, "");
        if (std::string(nl_langinfo(CODESET)) != "UTF-8")
            std::setlocale(LC_CTYPE, "C.UTF-8");
    }
    ~ScUserLocale() { std::setlocale(LC_CTYPE, mBefore.c_str()); }
    ScUserLocale(ScUserLocale const&) = delete;
    ScUserLocale& operator=(ScUserLocale const&) = delete;

private:
    std::string const mBefore = std::setlocale(LC_CTYPE, nullptr);
};

using FreedList = std::unique_ptr<void, int (*)(void*)>;

std::wstring ReadDraft(XIMText const& text)
{
    if (text.encoding_is_wchar)
        return text.string.wide_char;
    return text.string.multi_byte ? FromUtf8(text.string.multi_byte) : L"";
}

} // namespace

InputMethod::InputMethod(Display* display)
    : mDisplay(display)
{
    Open();
}

void InputMethod::Open()
{
    ScUserLocale const locale;
    XSetLocaleModifiers("");
    auto* const wished = XOpenIM(mDisplay, nullptr, nullptr, nullptr);
    if (!wished && mMethod)
        return;
    if (mMethod)
        XCloseIM(mMethod);
    mIsStandIn = !wished;
    if (mIsStandIn)
        XSetLocaleModifiers("@im=none");
    mMethod = wished ? wished : XOpenIM(mDisplay, nullptr, nullptr, nullptr);
    if (!mMethod)
        return;
    XIMCallback ended = {reinterpret_cast<XPointer>(this), [](XIM, XPointer self, XPointer) {
                             auto& method = *reinterpret_cast<InputMethod*>(self);
                             method.mMethod = nullptr;
                             method.mContext = nullptr;
                             method.Leave(method.mWindow);
                         }};
    XSetIMValues(mMethod, XNDestroyCallback, &ended, nullptr);
}

void InputMethod::Enter(::Window window)
{
    if (!window || window == mWindow)
        return;
    Leave(mWindow);
    if (!mMethod || mIsStandIn)
        Open();
    mWindow = window;
    mContext = mMethod ? MakeContext(window) : nullptr;
    if (mContext)
        XSetICFocus(mContext);
}

void InputMethod::Leave(::Window window)
{
    if (window != mWindow)
        return;
    if (mContext)
        XDestroyIC(std::exchange(mContext, nullptr));
    mWindow = 0;
    EndDraft(nullptr, reinterpret_cast<XPointer>(this), nullptr);
}

void InputMethod::BeginAnew()
{
    auto const window = mWindow;
    Leave(window);
    Enter(window);
}

XIC InputMethod::MakeContext(::Window window)
{
    auto* const self = reinterpret_cast<XPointer>(this);
    XICCallback start = {self, StartDraft};
    XICCallback change = {self, ChangeDraft};
    XICCallback end = {self, EndDraft};
    XICCallback move = {self, [](XIC, XPointer, XPointer) { return 0; }};
    FreedList const draft(
        XVaCreateNestedList(0, XNPreeditStartCallback, &start, XNPreeditDrawCallback, &change,
            XNPreeditDoneCallback, &end, XNPreeditCaretCallback, &move, nullptr),
        XFree);
    auto* const context = XCreateIC(mMethod, XNInputStyle, XIMPreeditCallbacks | XIMStatusNothing,
        XNClientWindow, window, XNFocusWindow, window, XNPreeditAttributes, draft.get(), nullptr);
    return context ? context
                   : XCreateIC(mMethod, XNInputStyle, XIMPreeditNothing | XIMStatusNothing,
                       XNClientWindow, window, XNFocusWindow, window, nullptr);
}

std::wstring InputMethod::Read(XKeyEvent press) const
{
    if (!mContext)
        return {};
    std::string text(64, '\0');
    Status status;
    auto const read = [&] {
        return Xutf8LookupString(mContext, &press, text.data(), static_cast<int>(text.size()),
            /*keysym=*/nullptr, &status);
    };
    auto size = read();
    if (status == XBufferOverflow) {
        text.resize(static_cast<std::size_t>(size));
        size = read();
    }
    bool const hasText = status == XLookupChars || status == XLookupBoth;
    text.resize(hasText ? static_cast<std::size_t>(size) : 0);
    auto result = FromUtf8(text);
    auto const isControl = [](wchar_t unit) { return unit < L' ' || unit == 0x7F; };
    result.erase(std::remove_if(result.begin(), result.end(), isControl), result.end());
    return result;
}

std::optional<std::wstring> InputMethod::TakeDraft()
{
    return std::exchange(mHasChanged, false) ? std::optional(mDraft) : std::nullopt;
}

void InputMethod::PlaceDraft(POINT end)
{
    if (!mContext)
        return;
    ::Window unused;
    int x = 0, y = 0;
    XTranslateCoordinates(
        mDisplay, DefaultRootWindow(mDisplay), mWindow, end.x, end.y, &x, &y, &unused);
    XPoint place = {static_cast<short>(x), static_cast<short>(y)};
    FreedList const attributes(XVaCreateNestedList(0, XNSpotLocation, &place, nullptr), XFree);
    XSetICValues(mContext, XNPreeditAttributes, attributes.get(), nullptr);
}

Bool InputMethod::StartDraft(XIC, XPointer, XPointer)
{
    return -1; // of any length
}

Bool InputMethod::ChangeDraft(XIC, XPointer self, XPointer data)
{
    auto const* const change = reinterpret_cast<XIMPreeditDrawCallbackStruct const*>(data);
    auto& method = *reinterpret_cast<InputMethod*>(self);
    auto& draft = method.mDraft;
    auto const first = std::min<std::size_t>(std::max(change->chg_first, 0), draft.size());
    auto const length = static_cast<std::size_t>(std::max(change->chg_length, 0));
    // Without a string only its colours change.
    if (!change->text || change->text->string.multi_byte)
        draft.replace(first, length, change->text ? ReadDraft(*change->text) : L"");
    method.mHasChanged = true;
    return 0;
}

Bool InputMethod::EndDraft(XIC, XPointer self, XPointer)
{
    auto& method = *reinterpret_cast<InputMethod*>(self);
    method.mHasChanged = method.mHasChanged || !method.mDraft.empty();
    method.mDraft.clear();
    return 0;
}

} // namespace platform
