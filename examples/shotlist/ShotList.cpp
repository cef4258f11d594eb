#include "ShotList.h"

#include <algorithm>
#include <cmath>
#include <cwchar>
#include <numeric>
#include <tuple>

namespace shotlist {
namespace {

constexpr std::size_t kMostItems = 500000; // in all versions together

// Where an item is: in the scenes, or in the shots of one
struct Place {
    std::vector<Item>* items = nullptr;
    std::size_t index = 0;
};

Place FindPlace(std::vector<Item>& items, int id)
{
    for (std::size_t i = 0; i < items.size(); ++i) {
        if (items[i].id == id)
            return {&items, i};
        if (Place const inside = FindPlace(items[i].shots, id); inside.items)
            return inside;
    }
    return {};
}

void Insert(Scenes& scenes, Item item, int after)
{
    auto scene = std::find_if(scenes.begin(), scenes.end(),
        [after](Item& other) { return other.id == after || FindPlace(other.shots, after).items; });
    if (item.isScene) {
        scenes.insert(scene == scenes.end() ? scenes.begin() : scene + 1, std::move(item));
        return;
    }
    if (scene == scenes.end())
        scene = scenes.begin();
    Place const before = FindPlace(scene->shots, after);
    scene->shots.insert(
        scene->shots.begin() + (before.items ? long(before.index) + 1 : 0), std::move(item));
}

Item Take(Scenes& scenes, int id)
{
    auto const [items, index] = FindPlace(scenes, id);
    Item item = std::move((*items)[index]);
    items->erase(items->begin() + long(index));
    return item;
}

} // namespace

bool operator==(Item const& a, Item const& b)
{
    auto const getAll = [](Item const& i) {
        return std::tie(
            i.isScene, i.name, i.notes, i.color, i.shots, i.camera, i.seconds, i.state, i.sound);
    };
    return getAll(a) == getAll(b);
}

int GetLastID(Item const& item)
{
    return item.shots.empty() ? item.id : item.shots.back().id;
}

double GetSeconds(Item const& item)
{
    return std::accumulate(item.shots.begin(), item.shots.end(), item.seconds,
        [](double sum, Item const& shot) { return sum + shot.seconds; });
}

std::wstring ToText(double seconds)
{
    long const tenths = std::lround(seconds * 10);
    wchar_t text[40];
    std::swprintf(
        text, std::size(text), L"%ld:%02ld.%ld", tenths / 600, tenths / 10 % 60, tenths % 10);
    return text;
}

Item const* ShotList::Find(int id) const
{
    for (Item const& scene : GetScenes()) {
        if (scene.id == id)
            return &scene;
        for (Item const& shot : scene.shots) {
            if (shot.id == id)
                return &shot;
        }
    }
    return nullptr;
}

bool ShotList::ChangeList(
    std::wstring const& name, int id, std::function<void(Scenes&)> const& change)
{
    Scenes scenes = GetScenes();
    change(scenes);
    if (scenes == GetScenes())
        return false;
    std::size_t const count = std::accumulate(scenes.begin(), scenes.end(), scenes.size() + 1,
        [](std::size_t sum, Item const& scene) { return sum + scene.shots.size(); });
    mVersions.resize(mCurrent + 1);
    mVersions.push_back({++mLastNumber, name, id, std::move(scenes)});
    while (mVersions.size() > std::max(kMostItems / count, std::size_t(10)))
        mVersions.erase(mVersions.begin());
    GoTo(mVersions.size() - 1, id);
    return true;
}

void ShotList::Change(std::wstring const& name, int id, std::function<void(Item&)> const& change)
{
    ChangeList(name, id, [&](Scenes& scenes) {
        if (auto const [items, index] = FindPlace(scenes, id); items)
            change((*items)[index]);
    });
}

void ShotList::Add(std::wstring const& name, Item item, int after)
{
    GiveIDs(item);
    ChangeList(name, item.id, [&](Scenes& scenes) { Insert(scenes, std::move(item), after); });
}

void ShotList::Move(int id, int after)
{
    Item const* const item = Find(id);
    auto const isGoal = [after](Item const& other) { return other.id == after; };
    if (isGoal(*item) || std::any_of(item->shots.begin(), item->shots.end(), isGoal))
        return; // it stays where it is
    ChangeList(L"Move", id, [&](Scenes& scenes) { Insert(scenes, Take(scenes, id), after); });
}

void ShotList::Remove(int id)
{
    ChangeList(L"Delete", id, [&](Scenes& scenes) { Take(scenes, id); });
}

bool ShotList::Sort(
    std::wstring const& name, std::function<bool(Item const&, Item const&)> const& less)
{
    return ChangeList(name, /*id=*/0, [&](Scenes& scenes) {
        std::stable_sort(scenes.begin(), scenes.end(), less);
        for (Item& scene : scenes)
            std::stable_sort(scene.shots.begin(), scene.shots.end(), less);
    });
}

void ShotList::Open(Scenes scenes)
{
    for (Item& scene : scenes)
        GiveIDs(scene);
    mVersions = {{++mLastNumber, L"", 0, std::move(scenes)}};
    mSavedNumber = mLastNumber;
    GoTo(0, 0);
}

void ShotList::GoTo(std::size_t version, int changedID)
{
    mCurrent = version;
    if (changed)
        changed(changedID);
}

void ShotList::GiveIDs(Item& item)
{
    item.id = ++mLastID;
    for (Item& shot : item.shots)
        GiveIDs(shot);
}

} // namespace shotlist
