#include "zylui/dialogs/ZYLAboutDlog.h"

#include "PNGDrawingBackground.h"
#include "ui/GetNativeWindow.h"
#include "zylui/drawbot/GdiOwners.h"
#include "zylui/drawbot/OSImageInterface.h"
#include "zylui/drawbot/SurfaceP.h"
#include "zylui/ui/MouseEvent.h"
#include "zylui/ui/OS_MonitorInfo.h"
#include "zylui/ui/WeakNode.h"
#include "zylui/utility/ScSelectObject.h"
#include "zylui/utility/WinConversions.h"

namespace zylui::sharedui {

using zylcore::utility::HoldIfCounted;

namespace {

constexpr PointT<float> kSizeWithoutPicture{800, 800};

RectT<Long32> CenterOnFirstMonitor(PointT<Long32> const& size)
{
    RectT<Long32> rect({0, 0}, size);
    RectT<Long32> monitor;
    if (utility::OS_MonitorInfo(/*useFullMonitorArea=*/true).GetMonitorRect(0, monitor))
        rect.Offset(monitor.GetCenter() - rect.GetCenter());
    return rect;
}

} // namespace

// Lies over the picture and shows a part of it behind the controls.
class ZYLAboutDlog::InnerDialog : public ui::UI_Dialog {
public:
    InnerDialog(ZYLAboutDlog& owner, PointT<float> const& size)
        : UI_Dialog(owner.UI_GetDrawSupplier(), L"", {0, 0}, size, /*resizable=*/false, &owner,
            /*center=*/false, /*frameless=*/true)
        , mOwner(&owner)
    {
        UI_SetWindowExStyleFlags(UI_GetWindowExStyleFlags().Set(WS_EX_NOACTIVATE, true));
    }

    bool UI_DoMouseEvent(ui::UI_Node* target, ui::MouseEvent const& event) override
    {
        return mOwner && mOwner->UI_DoMouseEvent(target, event);
    }
    bool UI_DoKeyboardEvent(ui::UI_Node* target, ui::KeyboardEvent const& event) override
    {
        return UI_Dialog::UI_DoKeyboardEvent(target, event)
            || (mOwner && mOwner->UI_DoKeyboardEvent(target, event));
    }
    void OnReturnKey() override
    {
        if (mOwner)
            mOwner->OnReturnKey();
    }
    void OnEscapeKey() override
    {
        if (mOwner)
            mOwner->OnEscapeKey();
    }

protected:
    void UI_ActivationChanged(WindowActivation activation) override
    {
        UI_Dialog::UI_ActivationChanged(activation);
        if (mOwner && activation == kWindowDeactivated)
            mOwner->ForwardActivation_(activation);
    }

private:
    ui::WeakNode<ZYLAboutDlog> const mOwner;
};

ZYLAboutDlog::ZYLAboutDlog(utility::ResourceManager const* resources,
    UTF16String const& pictureName, PointT<float> contentOffset, UTF16String const& archiveName,
    drawbot::SupplierInterface const* supplier, ui::DialogParent parent,
    ui::NodeClassFactory factory, bool offsetFromArchive)
    : UI_Dialog(supplier, L"", {0, 0}, kSizeWithoutPicture, /*resizable=*/false,
        ui::FindMessageOwner(parent),
        /*center=*/false, /*frameless=*/true, /*themedBackground=*/true, /*doubleBuffered=*/true, 0,
        Flags<ULong32>(1))
    , mPictures(boost::make_shared<ResourcePictures>(resources))
    , mPictureName(pictureName)
    , mContentOffset(contentOffset)
{
    UI_SetNodeID("ZYLAboutDlog");
    ShowPicture_();
    if (!archiveName.empty())
        LoadContent_(*resources, archiveName, factory, offsetFromArchive);
}

ZYLAboutDlog::~ZYLAboutDlog() = default;

// The picture

// The window has the picture's shape and shows nothing else.
void ZYLAboutDlog::ShowPicture_()
{
    auto const* const supplier = ui::UI_NodeManager::Get()->GetOSDrawSupplier();
    auto const image = mPictures->Get(supplier, mPictureName);
    if (!image)
        zylcore::utility::ThrowInvalidTypeConversion();

    ScaleMatrixT<float> const scale = GetViewContainer()->UI_GetScaleMatrix();
    PointT<float> extent(PointT<Long32>(image->GetWidth(), image->GetHeight()));
    scale.Transform(extent);
    RectT<Long32> const frame = CenterOnFirstMonitor(zylcore::geom::PointToWholePixels(extent));

    drawbot::SurfaceP surface(supplier, frame.Width(), frame.Height(), true);
    surface->Transform(MatrixT<float>(true).Scale(scale.GetScaleX(), scale.GetScaleY(), 0, 0));
    surface->SetInterpolationPolicy(drawbot::kInterpolationLow);
    surface->DrawImage(*image, {0, 0}, /*opacity=*/1);
    auto const picture = surface->GetSurfaceImage();
    HBITMAP handle = nullptr;
    zylcore::utility::CheckedDynamicCast<drawbot::OSImageInterface>(picture.get())
        ->GetBitmap()
        ->GetHBITMAP(Gdiplus::Color(0), &handle);
    drawbot::ScOwnedGdiObject<HBITMAP> const bitmap(handle);
    drawbot::ScOwnedHDC const dc(CreateCompatibleDC(nullptr));
    utility::ScSelectObject const selected(dc.Get(), bitmap.Get());

    UI_SetWindowExStyleFlags(UI_GetWindowExStyleFlags().Set(WS_EX_LAYERED, true));
    POINT origin = utility::ZYLtoWIN(frame.GetOrigin());
    SIZE size = {frame.Width(), frame.Height()};
    POINT start = {0, 0};
    BLENDFUNCTION blend = {AC_SRC_OVER, 0, 255, AC_SRC_ALPHA};
    UpdateLayeredWindow(
        GetPlatformWindow(), nullptr, &origin, &size, dc.Get(), &start, 0, &blend, ULW_ALPHA);
}

void ZYLAboutDlog::UI_NodeChanged(NodeChange change)
{
    UI_Dialog::UI_NodeChanged(change);
    if (change == kNodeChangeTransform) {
        ShowPicture_();
        PlaceContent_();
    }
}

// The controls

void ZYLAboutDlog::LoadContent_(utility::ResourceManager const& resources,
    UTF16String const& archiveName, ui::NodeClassFactory const& factory, bool offsetFromArchive)
{
    ui::NamedNodeMap names;
    auto const root = ui::UI_NodeBuilder::LoadViewFromXML(
        resources, UI_GetDrawSupplier(), archiveName, names, factory);
    mNodes = {names.begin(), names.end()};
    if (!root)
        return;
    RectT<float> const frame = root->UI_GetLocalRectF(true);
    if (offsetFromArchive && mContentOffset == PointT<float>(0, 0)) {
        mContentOffset = frame.GetOrigin();
        root->UI_SetLocalRectF({{0, 0}, frame.GetSize()});
    }
    SetContent_(root);
}

boost::intrusive_ptr<ui::UI_Node> ZYLAboutDlog::GetNodeForID(UTF8String const& id) const
{
    auto const found = mNodes.find(id);
    return found == mNodes.end() ? nullptr : found->second;
}

void ZYLAboutDlog::SetCustomChildNode(boost::intrusive_ptr<ui::UI_Node> node)
{
    if (mInnerDialog || !node)
        return;
    RectT<float> const frame = node->UI_GetLocalRectF(true);
    mContentOffset = mContentOffset + frame.GetOrigin();
    node->UI_SetLocalRectF({{0, 0}, frame.GetSize()});
    SetContent_(node);
}

void ZYLAboutDlog::SetContent_(boost::intrusive_ptr<ui::UI_Node> const& content)
{
    mInnerDialog = new InnerDialog(*this, content->UI_GetLocalRectF(true).GetSize());
    auto const container = mInnerDialog->GetViewContainer();
    boost::intrusive_ptr<PNGDrawingBackground> const picture(
        new PNGDrawingBackground(mPictureName, mPictures));
    container->ChildPushBack(picture);
    picture->UI_SetLocalRectF(
        {{-mContentOffset.x, -mContentOffset.y}, PointT<float>(picture->GetImageSize())});
    picture->UI_Show(true);
    container->ChildPushBack(content);
    content->UI_Show(true);
    PlaceContent_();
    mInnerDialog->UI_Show(UI_IsShown());
}

void ZYLAboutDlog::PlaceContent_()
{
    if (!mInnerDialog)
        return;
    PointT<float> offset = mContentOffset;
    GetViewContainer()->UI_GetScaleMatrix().Transform(offset);
    mInnerDialog->UI_Move(
        UI_GetGlobalStructureRect().GetOrigin() + zylcore::geom::PointToWholePixels(offset));
}

// Both windows come and go together.
void ZYLAboutDlog::UI_Show(bool show)
{
    auto const keepAlive = HoldIfCounted(this);
    UI_Dialog::UI_Show(show);
    if (!mInnerDialog)
        return;
    mInnerDialog->UI_Show(show);
    if (show)
        UI_UpdateNow(Flags<ULong32>(kUpdateWindowNow)); // the program may be busy starting
}

void ZYLAboutDlog::UI_UpdateNow(Flags<ULong32> flags)
{
    if (mInnerDialog)
        mInnerDialog->UI_UpdateNow(flags);
}

bool ZYLAboutDlog::UI_IsChild(boost::intrusive_ptr<ui::UI_Node> node) const
{
    return node && mInnerDialog && (node == mInnerDialog || node->UI_IsChildOf(*mInnerDialog));
}

// Input

bool ZYLAboutDlog::UI_DoMouseEvent(ui::UI_Node* target, ui::MouseEvent const& event)
{
    if (!event.IsAction(ui::PointerEvent::kActionDown))
        return UI_Dialog::UI_DoMouseEvent(target, event);
    PostClose();
    return true;
}

// Tab goes on from here to the controls.
bool ZYLAboutDlog::UI_GainKeyboardFocus(ui::FocusChangeReason reason)
{
    return mInnerDialog ? mInnerDialog->GetViewContainer()->UI_GainKeyboardFocus(reason)
                        : UI_Dialog::UI_GainKeyboardFocus(reason);
}

void ZYLAboutDlog::ActivationChanged(WindowActivation) { }

void ZYLAboutDlog::UI_ActivationChanged(WindowActivation activation)
{
    UI_Dialog::UI_ActivationChanged(activation);
    ForwardActivation_(activation);
}

// People who go from one of the two windows to the other stay in the dialog.
void ZYLAboutDlog::ForwardActivation_(WindowActivation activation)
{
    HWND const active = GetActiveWindow();
    bool const isOurs = active == GetPlatformWindow()
        || (mInnerDialog && active == mInnerDialog->GetPlatformWindow());
    if (activation != kWindowDeactivated || !isOurs)
        ActivationChanged(activation);
}

} // namespace zylui::sharedui
