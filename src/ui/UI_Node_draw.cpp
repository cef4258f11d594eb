#include "ChildPlaces.h"
#include "drawbot/DrawThroughLayer.h"
#include "drawbot/PaintCache.h"
#include "zylcore/objects/ScAtEnd.h"
#include "zylui/drawbot/DrawingErrors.h"
#include "zylui/drawbot/DrawingUtils.h"
#include "zylui/drawbot/PaintedArea.h"
#include "zylui/themes/Theme.h"
#include "zylui/ui/OS_Window.h"
#include "zylui/ui/UI_NodeManager.h"

#include <algorithm>
#include <cmath>
#include <utility>

namespace zylui::ui {

using drawbot::CacheInterface;
using drawbot::ColorRGBA;
using drawbot::Drawbot;
using drawbot::PaintedArea;
using drawbot::PathP;
using drawbot::ScSaveSurfaceState;
using drawbot::SurfaceInterface;
using zylcore::geom::PixelRounding;

namespace {

MatrixT<float> ToMatrix(ScaleMatrixT<float> const& matrix)
{
    MatrixT<float> result(true);
    result[0][0] = matrix.GetScaleX();
    result[1][1] = matrix.GetScaleY();
    result[2][0] = matrix.GetTranslation().x;
    result[2][1] = matrix.GetTranslation().y;
    return result;
}

bool IsTooSmallToDraw(ScaleMatrixT<float> const& matrix)
{
    constexpr float kSmallestScale = 1e-6f;
    return !(std::fabs(matrix.GetScaleX()) > kSmallestScale)
        || !(std::fabs(matrix.GetScaleY()) > kSmallestScale);
}

// Null for a node whose theme owner has died.
boost::intrusive_ptr<Theme> GetThemeIfAny(UI_Node const& node)
{
    ThemeSupplier const supplier = node.UI_GetThemeSupplier();
    return supplier && *supplier ? (*supplier)() : nullptr;
}

RectT<Long32> GetWholeBounds(UI_Node const& node)
{
    return RectToWholePixels(node.UI_GetLocalRectF(false), PixelRounding::kOutward);
}

// Visits may change the children.
template <class Visit>
void VisitChildrenWithin(UI_Container const& parent, RectT<float> const& rect, Visit const& visit)
{
    for (std::size_t const index : ChildPlaces::Find(parent, rect)) {
        if (index < parent.ChildSize())
            visit(parent.ChildBegin()[std::ptrdiff_t(index)].get());
    }
}

} // namespace

drawbot::SupplierInterface const* UI_Node::UI_GetDrawSupplier() const
{
    if (UI_Node const* const parent = UI_GetParentNode())
        return parent->UI_GetDrawSupplier();
    UI_NodeManager const* const manager = UI_NodeManager::GetConst();
    return manager && UI_ReceivesEventsFromOS() ? manager->GetOSDrawSupplier() : nullptr;
}

bool UI_Node::UI_PerformUserResizingDraw() const
{
    UI_NodeManager* const manager = UI_NodeManager::Get();
    return manager && manager->InvalidateNodeAfterUserResize(this);
}

// The way down

void UI_Node::UI_DispatchDrawFromRoot(
    ColorRGBA const& background, Drawbot* drawbot, bool throughIntermediateSurface) const
{
    if (!UI_IsShown())
        return;
    UI_ClipOSControls(drawbot);
    SurfaceInterface* const surface = drawbot->GetSurface();
    if (!surface->IsWithinClipBounds(GetWholeBounds(*this)))
        return;

    ScSaveSurfaceState const saved(surface);
    auto const draw = [&](Drawbot* target) { UI_DrawAndCache(target, true, &background); };
    if (throughIntermediateSurface)
        DrawThroughLayer(drawbot, draw);
    else
        draw(drawbot);
}

void UI_Node::UI_DispatchDrawToChildren(Drawbot* drawbot) const
{
    if (ChildSize() == 0)
        return;
    PaintedArea const area(*drawbot->GetSurface());
    VisitChildrenWithin(*this, area.GetBounds(), [&](UI_Node const* child) {
        boost::intrusive_ptr<UI_Node const> const keepAlive(child);
        UI_DrawWithin(area, child, drawbot);
    });
}

void UI_Node::UI_DispatchDrawToChild(UI_Node const* child, Drawbot* drawbot)
{
    UI_DrawWithin(PaintedArea(*drawbot->GetSurface()), child, drawbot);
}

void UI_Node::UI_DrawWithin(PaintedArea const& area, UI_Node const* child, Drawbot* drawbot)
{
    if (child->UI_ReceivesEventsFromOS() || !child->UI_IsShown())
        return;
    ScaleMatrixT<float> const matrix = child->UI_GetSelfToParentMatrix();
    if (IsTooSmallToDraw(matrix))
        return;

    RectT<float> painted = ChildPlaces::GetPaintedRect(*child);
    matrix.Transform(painted);
    if (!area.Meets(painted))
        return;

    SurfaceInterface* const surface = drawbot->GetSurface();
    ScSaveSurfaceState const saved(surface);
    area.KeepPiecesAt(painted);
    surface->Transform(ToMatrix(matrix));
    try {
        child->UI_DrawAndCache(drawbot, false, nullptr);
    } catch (...) {
        drawbot::ReportCaughtError(); // the siblings still paint
    }
}

void UI_Node::UI_DrawAndCache(Drawbot* drawbot, bool asRoot, ColorRGBA const* background) const
{
    SurfaceInterface* const surface = drawbot->GetSurface();
    auto cache = mDrawbotCache;
    if (!UI_UseDrawbotCache(drawbot)) {
        if (std::exchange(cache, nullptr))
            UI_InvalidateDrawbotCache(false);
    } else if (!cache || !UI_IsDrawbotCacheValid(*surface)) {
        if (cache)
            UI_InvalidateDrawbotCache(false);

        // A part that changes while it is painted makes the new picture an old one.
        UI_SetDrawbotCache(nullptr);
        auto const invalidated = mInvalidatedSeed;
        auto const preference = static_cast<drawbot::CachePreference>(
            mDrawCachePolicy == kDrawCacheAutomaticAlternate ? 1 : 0);
        cache = drawbot::PaintCache(surface, UI_GetLocalRectF(false), preference,
            [&](Drawbot* own) { UI_DrawSelf(own, asRoot, background); });
        if (cache && mInvalidatedSeed == invalidated)
            UI_SetDrawbotCache(cache);
    }

    if (cache)
        surface->DrawCache(*cache);
    else
        UI_DrawSelf(drawbot, asRoot, background);
}

void UI_Node::UI_DrawSelf(Drawbot* drawbot, bool asRoot, ColorRGBA const* background) const
{
    PrepareToDraw_();
    SurfaceInterface* const surface = drawbot->GetSurface();
    ScSaveSurfaceState const saved(mClipToSelf ? surface : nullptr);
    if (mClipToSelf)
        UI_ClipToSelf(drawbot);

    if (!asRoot) {
        UI_DispatchDraw(drawbot);
        return;
    }
    if (background && background->GetAlpha() > 0) {
        surface->SetAntiAliasPolicy(drawbot::kAntiAliasNormal);
        surface->PaintRect(*background, UI_GetLocalRectF(false));
    }
    UI_DispatchDrawToChildren(drawbot);
}

void UI_Node::UI_DispatchDraw(Drawbot* drawbot) const
{
    if (!CallFunction(mDrawFunction, this, drawbot))
        UI_Draw(drawbot);
}

// Clipping

void UI_Node::UI_ClipToRect(RectT<float> const& rect, Drawbot* drawbot)
{
    utils::ClipToRect(rect, drawbot);
}

void UI_Node::UI_ClipToSelf(Drawbot* drawbot) const
{
    UI_ClipToRect(UI_GetLocalRectF(false), drawbot);
}

namespace {

constexpr RectT<float> kEverywhere(-1e30f, -1e30f, 2e30f, 2e30f);

// The part of the node asked just now that is being painted: only there controls are in the way.
RectT<float> paintedPart = kEverywhere;

} // namespace

void UI_Node::UI_GetOSControlClipRects(ClipRects* rects) const
{
    if (ChildSize() == 0)
        return;
    RectT<float> const part = paintedPart;
    zylcore::utility::ScAtEnd const goOn([=] { paintedPart = part; });
    VisitChildrenWithin(*this, part, [=](UI_Node const* child) {
        if (!child->UI_IsShown())
            return;
        if (child->ChildSize() == 0) // most say nothing
            return child->UI_GetOSControlClipRects(rects);
        paintedPart = kEverywhere;
        if (!child->UI_ReceivesEventsFromOS()) { // windows have units of their own
            ScaleMatrixT<float> toChild = child->UI_GetSelfToParentMatrix();
            if (!toChild.Invert(false))
                return;
            paintedPart = part;
            toChild.Transform(paintedPart);
            paintedPart.Intersect(ChildPlaces::GetPaintedRect(*child));
        }
        if (!paintedPart.IsEmpty())
            child->UI_GetOSControlClipRects(rects);
    });
}

void UI_Node::UI_ClipOSControls(Drawbot* drawbot) const
{
    SurfaceInterface* const surface = drawbot->GetSurface();
    ClipRects controls;
    {
        zylcore::utility::ScAtEnd const done([] { paintedPart = kEverywhere; });
        paintedPart = RectT<float>(surface->GetClipBounds());
        UI_GetOSControlClipRects(&controls);
    }

    auto const* const window = dynamic_cast<OS_Window const*>(this);
    LONG const style = window ? GetWindowLongW(window->GetPlatformWindow(), GWL_STYLE) : 0;
    if (style & static_cast<LONG>(WS_CLIPCHILDREN)) {
        auto const isWindow = [](auto const& control) { return !control.first; };
        controls.erase(std::remove_if(controls.begin(), controls.end(), isWindow),
            controls.end()); // the system leaves them out
    }
    if (controls.empty())
        return;

    // Each control makes a hole, since the rule is even-odd.
    PathP path(surface->GetOutputSupplier());
    path->AddRect(UI_GetLocalRectF(false));
    for (auto const& [node, rect] : controls)
        path->AddRect(UI_GlobalToLocalF(node ? node->UI_LocalToGlobalF(rect) : rect));
    surface->GetNonConstOutputSurface()->Clip(path, drawbot::kFillEvenOdd);
}

// Invalidation and caches

void UI_Node::UI_Invalidate(RectT<Long32> const* rect, Flags<ULong32> flags)
{
    if (!rect) {
        ChildPlaces::Forget(*this);
        ChildPlaces::ForgetAll(*this);
    }
    if (flags.IsClear(kInvalidateKeepCaches))
        UI_InvalidateDrawbotCache(false);
}

void UI_Node::UI_SetDrawCachePolicy(DrawCachePolicy policy)
{
    if (std::exchange(mDrawCachePolicy, policy) != policy)
        UI_InvalidateAll();
}

bool UI_Node::UI_UseDrawbotCache(Drawbot* drawbot) const
{
    switch (mDrawCachePolicy) {
    case kDrawCacheNever:
        return false;
    case kDrawCacheAlways:
        return true;
    case kDrawCacheAutomatic:
    case kDrawCacheAutomaticAlternate:
        break;
    }
    return drawbot->GetSupplier()->PrefersToCacheAggressively();
}

void UI_Node::UI_InvalidateDrawbotCache(bool keepOwn) const
{
    // Without a new cache anywhere since the last time, there is nothing to drop on the way up.
    UI_NodeManager const* const manager = UI_NodeManager::GetConst();
    unsigned long long const seed = manager ? manager->GetDrawbotCacheSeed() : mInvalidatedSeed + 1;
    if (seed == mInvalidatedSeed)
        return;
    if (!keepOwn)
        mDrawbotCache = nullptr;
    if (UI_Node const* const parent = UI_GetParentNode())
        parent->UI_InvalidateDrawbotCache(false);
    if (!mDrawbotCache)
        mInvalidatedSeed = seed;
}

void UI_Node::UI_SetDrawbotCache(boost::intrusive_ptr<CacheInterface> cache) const
{
    mDrawbotCache = cache;
    mCachedTheme = GetThemeIfAny(*this);
    if (mCachedTheme)
        mCachedThemeChangeCount = mCachedTheme->GetThemeChangeCount();
    if (UI_NodeManager* const manager = UI_NodeManager::Get())
        manager->IncrementDrawbotCacheSeed();
}

bool UI_Node::UI_IsDrawbotCacheValid(SurfaceInterface const& surface) const
{
    return mDrawbotCache && mCachedTheme && GetThemeIfAny(*this) == mCachedTheme
        && mCachedTheme->GetThemeChangeCount() == mCachedThemeChangeCount
        && mDrawbotCache->IsValid(surface, UI_GetLocalRectF(false));
}

} // namespace zylui::ui
