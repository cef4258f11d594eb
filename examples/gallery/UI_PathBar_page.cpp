/*
 * Shows path bars, tab stop rulers, and pick whips with a field to drop them on. A ruler reads and
 * changes its stops through a Stops object of its own, so a change in one ruler does not reach the
 * other. For the links, a whip puts its text into the data being sent, and LinkField asks for the
 * text at the drop and shows it.
 */
#include "Gallery.h"
#include "zylcore/text/Convert.h"
#include "zylui/controls/UI_StaticText.h"
#include "zylui/controls/UI_TextButton.h"
#include "zylui/entry/UI_TextEdit.h"
#include "zylui/specials/UI_PathBar.h"
#include "zylui/specials/UI_PickWhipButton.h"
#include "zylui/specials/UI_TabStop.h"
#include "zylui/ui/OS_DropTarget.h"
#include "zylui/ui/OS_ReceiveData.h"
#include "zylui/ui/OS_SendData.h"

namespace gallery {

using namespace zylui::controls;
using namespace zylui::datatransfer;
using zylui::PointT;

namespace {

constexpr float kWidth = 410;

void FillPaths(Rows& rows)
{
    constexpr wchar_t const* kPath[] = {L"Projects", L"Summer film", L"Second unit", L"Day 12",
        L"Harbour", L"Camera B", L"Scene 41", L"Take 3"};

    rows.StartGroup(L"Paths: drag what does not fit, or click on the dots");
    // The number in an entry says how many atoms are taken from kPath, so it must not exceed the
    // eight texts there.
    for (auto const& [name, hasArrows, count] : {std::make_tuple(L"Too narrow", false, 8),
             {L"Atoms with arrows", true, 4}, {L"With room", false, 3}}) {
        rows.StartRow(name, 26);
        auto& bar = rows.Add<UI_PathBar>({kWidth, 24});
        bar.SetDownstreamOnLeft(false);
        bar.SetActionFunc(Callback([](UI_PathBarAction const& action) {
            return action.GetAction() == kPathBarActionAtomClicked;
        }));
        // Lives to the end of the loop body and so spans the adding of all atoms.
        UI_ScUpdatePathBar const update(&bar);
        // The atom at count / 2 is the depressed one: Harbour of eight, Second unit of four,
        // Summer film of three.
        for (int i = 0; i < count; ++i)
            bar.AddPathAtom(zylui::ui::UI_NodeManager::Get()->GetOSDrawSupplier(), kPath[i],
                   /*data=*/nullptr, /*image=*/nullptr, hasArrows, /*depressed=*/i == count / 2)
                ->SetWantsKeyboardFocus(true);
    }
}

class Stops : public TabStopClientInterface {
public:
    explicit Stops(float zoom)
        : mZoom(zoom)
    {
    }

    TabStopInfo GetTabStop(int index) const override { return mStops.at(std::size_t(index)); }
    void SetTabStop(int index, TabStopInfo stop) override
    {
        // Grows the list when the index lies past its end and never shrinks it: with three stops,
        // index 3 makes room for a fourth, while index 1 overwrites the second.
        mStops.resize(std::max(mStops.size(), std::size_t(index) + 1));
        mStops[std::size_t(index)] = stop;
    }
    // The index must be that of an existing stop. Later stops move down by one, so an index
    // remembered from before may then mean another stop.
    void RemoveTabStop(int index) override { mStops.erase(mStops.begin() + index); }
    int GetTabStopCount() const override { return int(mStops.size()); }
    float GetZoom() override { return mZoom; }

private:
    std::vector<TabStopInfo> mStops = {{TabStopInfo::kJustifyLeft, 60},
        {TabStopInfo::kJustifyCenter, 120}, {TabStopInfo::kJustifyRight, 180}};
    float mZoom;
};

void FillRulers(Rows& rows)
{
    rows.StartGroup(L"Tab stops: click to set one, drag it, or drag it out");
    for (auto const& [name, zoom] : {std::pair(L"Plain", 1.f), {L"Twice as large", 2.f}}) {
        rows.StartRow(name, 32);
        rows.Add<UI_TabStop>(
                {kWidth, 30}, boost::intrusive_ptr<TabStopClientInterface>(new Stops(zoom)))
            .SetWantsKeyboardFocus(true);
    }
}

// Takes the text of a link that is dropped on it.
class LinkField : public UI_TextEdit {
public:
    bool UI_WantsDragDropEvents() const override { return true; }
    bool UI_HandleDragEnter(
        PointT<float> point, OS_ReceiveData& data, zylui::Long32& effect) override
    {
        return UI_HandleDragOver(point, data, effect);
    }
    bool UI_HandleDragOver(PointT<float>, OS_ReceiveData&, zylui::Long32& effect) override
    {
        // Any data is accepted while it hovers; whether it holds text is found out at the drop.
        effect = kDropEffectLink;
        return true;
    }
    bool UI_HandleDrop(PointT<float> point, OS_ReceiveData& data, zylui::Long32& effect) override
    {
        zylui::UTF16String text;
        // Without text the drop is refused, and the field keeps what it showed.
        if (!data.GetAsText(text))
            return false;
        SetValue(text);
        return UI_HandleDragOver(point, data, effect);
    }
};

void FillLinks(Rows& rows)
{
    rows.StartGroup(L"Pick whips: drag the line into the field");
    for (auto const* const layer : {L"Title", L"Background"}) {
        rows.StartRow(layer);
        auto& whip = rows.Add<UI_PickWhipButton>({16, 16});
        whip.UI_SetToolTip(zylui::UTF16String(L"Link to ") + layer);
        // Copies the pointer to the literal, which stays valid as long as the program runs.
        whip.NotifyPutSendData(Callback([layer](auto const&, OS_SendDataBase* data) {
            data->PutText(zylui::UTF16String(L"Follows ") + layer);
        }));
    }
    rows.StartRow(L"Linked to");
    rows.Add<LinkField>({200, 22}).SetValue(L"Nothing yet");
}

} // namespace

void FillPathPage(zylui::ui::UI_SubView& page)
{
    Rows rows(page);
    FillPaths(rows);
    FillRulers(rows);
    FillLinks(rows);
}

} // namespace gallery
