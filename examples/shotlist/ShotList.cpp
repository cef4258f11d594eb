/*
 * Keeps the list of scenes and their shots together with its history. Each version is a whole copy
 * of the list, and mCurrent points to the one that counts. Every edit goes through ChangeList,
 * which changes a copy, drops it when nothing is different, and otherwise adds it as the newest
 * version. GoTo then makes it current and tells the listener which item changed. Items are found
 * by id, in scenes and shots alike, so ids must not repeat.
 */
#include "ShotList.h"

#include <algorithm>
#include <cmath>
#include <cwchar>
#include <numeric>
#include <tuple>

namespace shotlist {
namespace {

// An item among these or in one of them, or null
template <class Items> auto FindItem(Items& items, int id) -> decltype(items.data())
{
    for (auto& item : items) {
        if (item.id == id)
            return &item;
        if (auto* const shot = FindItem(item.shots, id))
            return shot;
    }
    return nullptr;
}

// A scene goes with all its shots. An unknown id removes nothing.
void Erase(std::vector<Item>& items, int id)
{
    auto const isGone = [id](Item const& item) { return item.id == id; };
    items.erase(std::remove_if(items.begin(), items.end(), isGone), items.end());
    for (Item& item : items)
        Erase(item.shots, id);
}

// All are scenes, or all are shots.
void Insert(Scenes& scenes, std::vector<Item> const& items, int after)
{
    auto const isIt = [after](Item const& other) { return other.id == after; };
    auto scene = std::find_if(scenes.begin(), scenes.end(),
        [&](Item const& other) { return isIt(other) || FindItem(other.shots, after); });
    // New scenes go behind the scene that is "after" or holds it, so they never split one. If
    // "after" is not found they go to the front.
    if (items.front().isScene) {
        scenes.insert(
            scene == scenes.end() ? scenes.begin() : scene + 1, items.begin(), items.end());
        return;
    }
    // Shots go right behind the shot "after", or to the start of its scene when "after" is the
    // scene itself. If it is nowhere they start the first scene, so there has to be one.
    if (scene == scenes.end())
        scene = scenes.begin();
    auto const shot = std::find_if(scene->shots.begin(), scene->shots.end(), isIt);
    scene->shots.insert(
        shot == scene->shots.end() ? scene->shots.begin() : shot + 1, items.begin(), items.end());
}

} // namespace

// Ids do not count, so moving a scene past one that differs in nothing but its id is no change to
// ChangeList. Shots are compared by this same operator.
bool operator==(Item const& a, Item const& b)
{
    auto const getAll = [](Item const& i) {
        return std::tie(i.isScene, i.name, i.notes, i.color, i.shots, i.seconds, i.state, i.sound);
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
    // Rounded once, before it is split, so that carries come out right: 59.96 gives 600 tenths and
    // "01:00.0", not "00:60.0". Minutes go on past 59, as there are no hours.
    long const tenths = std::lround(seconds * 10);
    wchar_t text[40];
    std::swprintf(
        text, std::size(text), L"%02ld:%02ld.%ld", tenths / 600, tenths / 10 % 60, tenths % 10);
    return text;
}

Item const* ShotList::Find(int id) const
{
    return FindItem(GetScenes(), id);
}

bool ShotList::ChangeList(int id, std::function<void(Scenes&)> const& change)
{
    constexpr std::size_t kMostVersions = 200;

    Scenes scenes = GetScenes();
    change(scenes);
    // Leaving here keeps the versions that can still be redone, as well as sparing an empty step.
    if (scenes == GetScenes())
        return false;
    mVersions.resize(mCurrent + 1); // what was undone is gone
    mVersions.push_back({std::move(scenes), id});
    // Each call adds one version, so dropping the oldest one is enough. The size is read again
    // below because this shifts the places.
    if (mVersions.size() > kMostVersions)
        mVersions.erase(mVersions.begin());
    GoTo(mVersions.size() - 1, id);
    return true;
}

void ShotList::Change(int id, std::function<void(Item&)> const& change)
{
    ChangeList(id, [&](Scenes& scenes) {
        // An id that is not there leaves the copy as it was, and so makes no version.
        if (Item* const item = FindItem(scenes, id))
            change(*item);
    });
}

void ShotList::Remove(int id)
{
    ChangeList(id, [&](Scenes& scenes) { Erase(scenes, id); });
}

bool ShotList::Sort(std::function<bool(Item const&, Item const&)> const& isLess)
{
    return ChangeList(/*id=*/0, [&](Scenes& scenes) {
        // Stable, so equal items keep their order and sorting a sorted list changes nothing and
        // returns false.
        std::stable_sort(scenes.begin(), scenes.end(), isLess);
        for (Item& scene : scenes)
            std::stable_sort(scene.shots.begin(), scene.shots.end(), isLess);
    });
}

void ShotList::Add(std::vector<Item> items, int after)
{
    // Before ChangeList, which is told the id of the last new item. There must be at least one.
    for (Item& item : items)
        GiveIDs(item);
    ChangeList(items.back().id, [&](Scenes& scenes) { Insert(scenes, items, after); });
}

void ShotList::Move(int id, int after)
{
    Item const item = *Find(id);
    // Once a scene is taken out, it and its shots can no longer be found as the place to go to,
    // and Insert would put it at the front.
    if (item.id == after || FindItem(item.shots, after))
        return; // it stays where it is
    ChangeList(id, [&](Scenes& scenes) {
        // Taken out first; the other way round, Erase would remove the new copy as well.
        Erase(scenes, id);
        Insert(scenes, {item}, after);
    });
}

void ShotList::Open(Scenes scenes)
{
    for (Item& scene : scenes)
        GiveIDs(scene);
    int const firstID = scenes.empty() ? 0 : scenes.front().id;
    // Copied before the scenes are moved into the first version. The old versions go, so undo
    // cannot lead back into the list that was open before.
    mSaved = scenes;
    mVersions = {{std::move(scenes), firstID}};
    GoTo(0, firstID);
}

void ShotList::GoTo(std::size_t version, int changedID)
{
    mCurrent = version;
    // Called last, so that a listener who asks for the list already gets the new version.
    if (changed)
        changed(changedID);
}

void ShotList::GiveIDs(Item& item)
{
    // The count goes on when another list is opened, so an id from the old list does not come to
    // mean an item of the new one.
    item.id = ++mLastID;
    for (Item& shot : item.shots)
        GiveIDs(shot);
}

} // namespace shotlist
