/*
 * Builds a page with a rolling text and a button that halts it and sets it going again. The button
 * keeps no state of its own: at each press its listener asks the crawl whether it plays, then
 * changes picture and motion together.
 */
#include "Gallery.h"
#include "zylui/controls/UI_PictureButton.h"
#include "zylui/entry/UI_TextCrawl.h"

namespace gallery {

using namespace zylui::controls;

void FillCrawlPage(zylui::ui::UI_SubView& page)
{
    PlaceCaption(page, 16, L"Rolls like closing credits, and fades at both ends");
    auto& crawl = Place<UI_TextCrawl>(page, {200, 50, 240, 400});
    crawl.UI_SetLayoutBinding(zylui::Flags<unsigned char>(crawl.kBindBottomEdge));
    crawl.SetTextColorID(zylui::ui::kColorText);
    crawl.SetInitialOffset(360);
    crawl.SetFadeInOutDistance(60);
    crawl.SetCrawlRate(24);
    crawl.SetCrawlText(L"<B><S9><L12>The Long Way Home\n"
                       L"<P6><I>A film about a river, and about those who live beside it\n"
                       L"<P24><B>Directed by\nInga Holm\n"
                       L"<P12><B>Written by\nTomas Brandt\nYuki Mori\n"
                       L"<P12><B>Camera\nElif Aydin\nPavel Novak\n"
                       L"<P12><B>Sound\nMaria Lopez\n"
                       L"<P12><B>Music\nThe Harbour Quartet\n"
                       L"<P24>Thanks to all who opened their doors, lent us their boats and told us"
                       L" when the water would rise.");

    auto& pause = Place<UI_PictureButton>(page, {306, 466, 28, 28});
    pause.UI_SetLayoutBinding(
        zylui::Flags<unsigned char>(pause.kBindTopEdge | pause.kBindBottomEdge));
    pause.SetDisplayBorderAlways(true);
    pause.UI_SetToolTip(L"Pause or go on");
    pause.SetImageSupplyFunction(host::GetPicture("SP_Pause_Xs_N"));
    // Both controls are caught by reference, so the listener may run only while both exist.
    pause.NotifyWhenChanged(Callback([&crawl, &pause] {
        // Read once, before either call changes it, as picture and action both hang on the state
        // before the press. A crawl that plays gets the play picture and pauses; one that stands
        // gets the pause picture and plays.
        bool const plays = crawl.UI_IsPlaying();
        pause.SetImageSupplyFunction(host::GetPicture(plays ? "SP_Play_Xs_N" : "SP_Pause_Xs_N"));
        plays ? crawl.UI_Pause() : crawl.UI_Play();
    }));
}

} // namespace gallery
