#pragma once

#include <functional>
#include <string>
#include <vector>

namespace shotlist {

enum State : int { kPlanned, kReady, kShot, kApproved };
constexpr wchar_t const* kStateNames[] = {L"Planned", L"Ready", L"Shot", L"Approved"};

// A scene with its shots, or one of these
struct Item {
    int id = 0; // stays through all changes
    bool isScene = false;
    std::wstring name;
    std::wstring notes;
    unsigned color = 0x8C8C8C; // of its label, as a COLORREF
    std::vector<Item> shots; // of a scene

    // Of a shot
    double seconds = 0;
    int state = kPlanned;
    std::wstring sound; // a file, or none
};
bool operator==(Item const& a, Item const& b); // whatever their IDs

using Scenes = std::vector<Item>;

int GetLastID(Item const& item); // of the last shot in a scene, if there is one
double GetSeconds(Item const& item); // of a scene: of all its shots
std::wstring ToText(double seconds); // "01:04.5"

// What people work on. Each change is a step that can be undone, for which the whole list is kept
// as it was: a thousand shots take less room than one picture.
class ShotList {
public:
    // After each change, undone ones included: the ID of the item that it was about, 0 for many
    std::function<void(int id)> changed;

    Scenes const& GetScenes() const { return mVersions[mCurrent].scenes; }
    Item const* Find(int id) const; // null for none

    // What changes nothing is no step.
    void Change(int id, std::function<void(Item&)> const& change);
    void Remove(int id);
    bool Sort(std::function<bool(Item const&, Item const&)> const& isLess); // false: it was sorted

    // Items go behind another one: a shot behind a scene becomes the first in it, and a scene
    // behind a shot goes behind the whole scene. Behind none they come first. A shot needs a scene.
    void Add(std::vector<Item> items, int after);
    void Move(int id, int after);

    bool CanUndo() const { return mCurrent > 0; }
    bool CanRedo() const { return mCurrent + 1 < mVersions.size(); }
    void Undo() { GoTo(mCurrent - 1, mVersions[mCurrent].changedID); }
    void Redo() { GoTo(mCurrent + 1, mVersions[mCurrent + 1].changedID); }

    void Open(Scenes scenes); // another list, without a past
    void SetSaved() { mSaved = GetScenes(); }
    bool IsSaved() const { return GetScenes() == mSaved; }

private:
    struct Version {
        Scenes scenes;
        int changedID = 0; // by the change that led to it
    };

    bool ChangeList(int id, std::function<void(Scenes&)> const& change);
    void GoTo(std::size_t version, int changedID);
    void GiveIDs(Item& item);

    std::vector<Version> mVersions{1};
    std::size_t mCurrent = 0;
    Scenes mSaved;
    int mLastID = 0;
};

} // namespace shotlist
