// Drags within the program, out of it and into it.

#include "platform/gdi/dc_internal.h"
#include "platform/ole/objects_internal.h"
#include "platform/user/window_internal.h"

#include <optional>

namespace platform {
namespace {

constexpr UINT_PTR kRestTimer = 0xD7A6;
constexpr UINT kRestInterval = 50; // a target is asked again while the pointer rests

// Held while it is called, since it may revoke itself.
std::shared_ptr<IDropTarget> GetTarget(HWND handle)
{
    auto const window = FindWindow(handle);
    return window ? window->dropTarget : nullptr;
}

// The nearest window upwards from the one under the pointer that takes drops.
HWND FindTargetWindow(POINT position)
{
    for (auto window = FindWindow(FindOwnWindow(position)).get(); window; window = window->parent)
        if (window->dropTarget)
            return window->handle;
    return nullptr;
}

// What the next drag of some data carries along.
struct Picture {
    IDataObject const* data = nullptr;
    std::shared_ptr<BitmapObject> bitmap; // its colours are multiplied by alpha
    POINT offset = {}; // of the pointer from its upper left corner
} waitingPicture;

// Shows it under the pointer.
class PictureSurface {
public:
    PictureSurface(Picture const& picture, POINT pointer)
        : mOffset(picture.offset)
    {
        auto* const pixels = picture.bitmap->pixels.get();
        mSize = {cairo_image_surface_get_width(pixels), cairo_image_surface_get_height(pixels)};
        Desktop::SurfaceOptions options;
        options.kind = Desktop::Kind::Tip;
        options.perPixelAlpha = true;
        options.bounds = GetBounds(pointer);
        mSurface = Desktop::Get().Create(options);
        if (!mSurface)
            return;
        Desktop::Get().Show(mSurface, /*activate=*/false);
        auto const whole = MakeRect({0, 0}, mSize);
        Desktop::Get().Present(mSurface,
            {cairo_image_surface_get_data(pixels), mSize.cx, mSize.cy,
                cairo_image_surface_get_stride(pixels)},
            &whole, 1);
    }
    ~PictureSurface()
    {
        if (mSurface)
            Desktop::Get().Destroy(mSurface);
    }
    PictureSurface(PictureSurface const&) = delete;
    PictureSurface& operator=(PictureSurface const&) = delete;

    void MoveTo(POINT pointer)
    {
        if (mSurface)
            Desktop::Get().Place(mSurface, GetBounds(pointer));
    }

private:
    RECT GetBounds(POINT pointer) const { return MakeRect(pointer - mOffset, mSize); }

    POINT mOffset;
    SIZE mSize;
    Desktop::Surface mSurface;
};

class SourceHelper : public Counted<IDragSourceHelper, IID_IDragSourceHelper> {
public:
    HRESULT InitializeFromBitmap(SHDRAGIMAGE* image, IDataObject* data) override
    {
        waitingPicture = {data, Find<BitmapObject>(image->hbmpDragImage), image->ptOffset};
        return waitingPicture.bitmap ? S_OK : E_INVALIDARG;
    }
    HRESULT InitializeFromWindow(HWND, POINT*, IDataObject*) override { return E_NOTIMPL; }
};

// The picture follows the pointer by itself.
class TargetHelper : public Counted<IDropTargetHelper, IID_IDropTargetHelper> {
public:
    HRESULT DragEnter(HWND, IDataObject*, POINT*, DWORD) override { return S_OK; }
    HRESULT DragLeave() override { return S_OK; }
    HRESULT DragOver(POINT*, DWORD) override { return S_OK; }
    HRESULT Drop(IDataObject*, POINT*, DWORD) override { return S_OK; }
    HRESULT Show(BOOL) override { return S_OK; }
};

// Calls for a text when somebody wants it. Empty when the data have none in that format.
DragOut::Source MakeSource(
    Ref<IDataObject> const& data, UINT type, std::wstring (*read)(HGLOBAL block))
{
    if (!HasData(*data, type))
        return {};
    return [=] { return ReadData(*data, type, read); };
}

// To other programs. Null when the data have nothing that those know.
DragOut* Announce(Ref<IDataObject> const& data)
{
    auto text = MakeSource(
        data, CF_UNICODETEXT, [](HGLOBAL block) { return ToDesktopText(ReadTextBlock(block)); });
    auto paths = MakeSource(data, CF_HDROP, ReadFileBlock);
    auto* const out = text || paths ? Desktop::Get().GetDragOut() : nullptr;
    if (out)
        out->Begin(std::move(text), std::move(paths));
    return out;
}

class Drag {
public:
    // Without a source the data comes from another program.
    Drag(IDataObject* data, IDropSource* source, DWORD allowed)
        : mData(data)
        , mSource(source)
        , mAllowed(allowed)
        // Others get copies, so that no source removes what they may not have taken.
        , mOut(source && allowed & DROPEFFECT_COPY ? Announce(mData) : nullptr)
    {
    }
    ~Drag()
    {
        if (mOut)
            mOut->End();
    }
    Drag(Drag const&) = delete;
    Drag& operator=(Drag const&) = delete;

    // Where the pointer is now, or still is.
    void MoveTo(POINT position)
    {
        mPosition = {position.x, position.y};
        bool const isOutside = mSource && !Desktop::Get().IsOverSurface(position);
        mEffect = Allow(isOutside ? MoveOutside(position) : MoveInside(position));
        GiveFeedback();
    }

    bool IsWelcome() const { return mEffect != DROPEFFECT_NONE; }

    // A target may have gone with its window in the meantime.
    void Leave()
    {
        if (auto const target = GetTarget(std::exchange(mWindow, nullptr)))
            target->DragLeave();
        if (std::exchange(mIsOutside, false) && mOut)
            mOut->Leave();
    }

    DWORD Drop()
    {
        if (mIsOutside)
            return mOut && mOut->Drop() ? DROPEFFECT_COPY : DROPEFFECT_NONE;
        auto const target = GetTarget(mWindow);
        if (!target || !IsWelcome()) {
            Leave();
            return DROPEFFECT_NONE;
        }
        EndLeftPress(); // the target may open a menu
        auto effect = mAllowed;
        target->Drop(mData.get(), GetButtons(), mPosition, &effect);
        return Allow(effect);
    }

private:
    DWORD Allow(DWORD effect) const { return effect & ~mAllowed ? DROPEFFECT_NONE : effect; }

    DWORD MoveInside(POINT position)
    {
        auto* const window = FindTargetWindow(position);
        bool const enters = window != mWindow;
        if (enters || mIsOutside) {
            Leave();
            mWindow = window;
        }
        auto const target = GetTarget(mWindow);
        if (!target)
            return DROPEFFECT_NONE;
        auto effect = mAllowed;
        if (enters)
            target->DragEnter(mData.get(), GetButtons(), mPosition, &effect);
        else
            target->DragOver(GetButtons(), mPosition, &effect);
        return effect;
    }

    DWORD MoveOutside(POINT position)
    {
        if (!mIsOutside)
            Leave();
        mIsOutside = true;
        return mOut && mOut->MoveTo(position) ? DROPEFFECT_COPY : DROPEFFECT_NONE;
    }

    void GiveFeedback()
    {
        if (mSource && mSource->GiveFeedback(mEffect) == DRAGDROP_S_USEDEFAULTCURSORS)
            SetCursor(LoadCursorW(nullptr, mEffect ? IDC_ARROW : IDC_NO));
    }

    Ref<IDataObject> mData;
    Ref<IDropSource> mSource;
    DWORD mAllowed;
    HWND mWindow = nullptr; // of the target that was entered
    DragOut* mOut; // null when there is nothing for other programs
    bool mIsOutside = false; // over none of this program's windows
    POINTL mPosition = {};
    DWORD mEffect = DROPEFFECT_NONE;
};

// Has the pointer during a drag, and tells when something takes that away: a message may come up,
// and the drag's loop goes on only when people have answered it.
class Holder {
public:
    Holder(HWND parent, std::function<void()> lose)
    {
        constexpr LPCWSTR kClass = L"platform.drag";
        WNDCLASSW type = {};
        type.lpszClassName = kClass;
        type.lpfnWndProc = Procedure;
        RegisterClassW(&type); // once; later it fails
        mWindow = FindWindow(CreateWindowExW(
            0, kClass, nullptr, WS_CHILD, 0, 0, 0, 0, parent, nullptr, nullptr, nullptr));
        if (mWindow)
            mWindow->control = std::make_shared<std::function<void()>>(std::move(lose));
    }
    ~Holder()
    {
        if (mWindow)
            DestroyWindow(mWindow->handle);
    }
    Holder(Holder const&) = delete;
    Holder& operator=(Holder const&) = delete;

    Window* Get() const { return mWindow.get(); } // null without a parent

private:
    static LRESULT Procedure(HWND handle, UINT message, WPARAM wParam, LPARAM lParam)
    {
        if (message != WM_CAPTURECHANGED)
            return DefWindowProcW(handle, message, wParam, lParam);
        (*std::static_pointer_cast<std::function<void()>>(FindWindow(handle)->control))();
        return 0;
    }

    std::shared_ptr<Window> mWindow;
};

// Where people are. Another program may have taken the keys since they pressed the button.
HWND FindSource(POINT pointer)
{
    for (auto* const window : {GetActiveWindow(), GetCapture(), FindOwnWindow(pointer)}) {
        if (window)
            return window;
    }
    return nullptr;
}

Ref<IDataObject> MakeData(Desktop::Event const& event)
{
    bool const isFiles = event.type == Desktop::Event::Type::FilesDragged;
    auto const store = Adopt(new DataStore);
    store->Add(MakeFormat(isFiles ? CF_HDROP : CF_UNICODETEXT, TYMED_HGLOBAL),
        {TYMED_HGLOBAL,
            {isFiles ? MakeFileBlock(event.text) : MakeTextBlock(FromDesktopText(event.text))},
            nullptr});
    return store;
}

} // namespace

HRESULT MakeDragDropHelper(REFIID iid, void** object)
{
    if (iid == IID_IDragSourceHelper)
        return Adopt(new SourceHelper)->QueryInterface(iid, object);
    return Adopt(new TargetHelper)->QueryInterface(iid, object);
}

void HandleForeignDrag(Desktop::Event const& event)
{
    using Type = Desktop::Event::Type;
    static std::shared_ptr<Drag> current;

    if (event.type == Type::FilesDragged || event.type == Type::TextDragged)
        // The target may do with it what it likes. The other program hears of a copy, and keeps its
        // own.
        current = std::make_shared<Drag>(
            MakeData(event).get(), nullptr, DROPEFFECT_COPY | DROPEFFECT_MOVE | DROPEFFECT_LINK);
    // A target may answer with a dialog, within which the drag goes on and ends.
    auto const drag = current;
    if (!drag)
        return;
    bool const isDropped = event.type == Type::DragDropped;
    if (isDropped || event.type == Type::DragLeft)
        current = nullptr;
    if (event.type == Type::DragLeft)
        return drag->Leave();

    drag->MoveTo(event.position);
    // The other program does not wait for a dialog that the target may open.
    if (isDropped || drag == current)
        Desktop::Get().AnswerDrag(drag->IsWelcome());
    if (isDropped)
        drag->Drop();
}

} // namespace platform

using namespace platform;

HRESULT RegisterDragDrop(HWND handle, IDropTarget* target)
{
    auto const window = FindWindow(handle);
    if (!window)
        return DRAGDROP_E_INVALIDHWND;
    if (window->dropTarget)
        return DRAGDROP_E_ALREADYREGISTERED;
    target->AddRef();
    window->dropTarget = {target, [](IDropTarget* held) { held->Release(); }};
    return S_OK;
}

HRESULT RevokeDragDrop(HWND handle)
{
    auto const window = FindWindow(handle);
    if (!window)
        return DRAGDROP_E_INVALIDHWND;
    return std::exchange(window->dropTarget, nullptr) ? S_OK : DRAGDROP_E_NOTREGISTERED;
}

HRESULT DoDragDrop(IDataObject* data, IDropSource* source, DWORD allowed, DWORD* effect)
{
    *effect = DROPEFFECT_NONE;
    auto position = GetPointerTaken();
    auto* const window = FindSource(position);
    ReleaseCapture(); // whoever followed the pointer until now hears that this is over
    Drag drag(data, source, allowed);
    std::optional<PictureSurface> shown;
    bool isFollowing = false; // a target may ask where people let go, and then gets it
    Holder const holder(window, [&] {
        shown.reset();
        if (!isFollowing)
            drag.Leave();
    });
    if (!holder.Get())
        return DRAGDROP_S_CANCEL;

    SetTimer(holder.Get()->handle, kRestTimer, kRestInterval, nullptr);
    auto const picture = std::exchange(waitingPicture, {});
    if (picture.bitmap && picture.data == data)
        shown.emplace(picture, position);
    drag.MoveTo(position);

    // After each call of a target, which may have opened a dialog where people let go.
    HRESULT answer = source->QueryContinueDrag(FALSE, GetButtons());
    auto const follow = [&](MSG const& message) {
        isFollowing = true;
        bool const rests = message.message == WM_TIMER && message.wParam == kRestTimer;
        bool const escape = message.message == WM_KEYDOWN && message.wParam == VK_ESCAPE;
        if (message.message == WM_MOUSEMOVE)
            position = message.pt;
        if (shown)
            shown->MoveTo(position);
        if (message.message == WM_MOUSEMOVE || rests)
            drag.MoveTo(position);
        answer = source->QueryContinueDrag(escape, GetButtons());
        if (answer != S_OK)
            ReleaseCapture();
        isFollowing = false;
        return rests || IsInput(message);
    };
    if (answer == S_OK)
        FollowPointer(*holder.Get(), follow);
    shown.reset(); // the target may ask something

    if (answer == DRAGDROP_S_DROP)
        *effect = drag.Drop();
    else
        drag.Leave();
    return answer == S_OK ? DRAGDROP_S_CANCEL : answer;
}
