/*
 * Runs a table of changes against a draft, which decides whether a newly set value may replace
 * what people have typed. Each case starts with 5 shown, types 7 over it, applies its change and
 * compares what is shown, what would come back and whether the value still counts as typed. Entry
 * holds the shown value itself and asks the draft before overwriting it.
 */
#include "zylui/controls/Draft.h"

namespace zylui::controls {

namespace {

// The plainest thing that people type into
struct Entry {
    // The draft learns that something was typed but not what, so the number has to be handed over
    // later, as Accept(e.shown) does.
    void Type(int value)
    {
        shown = value;
        draft.Type();
    }
    // A false result leaves the shown value alone: with 7 typed over 5, the owner's repeated 5
    // changes nothing, while a 6 gets through.
    void Set(int value, SetBy by)
    {
        if (draft.Set(value, by, /*answersPeople=*/false))
            shown = value;
    }

    int shown = 5;
    Draft<int> draft;
};

} // namespace

TEST(DraftTest, KeepsWhatIsTypedAndKnowsWhatComesBack)
{
    struct {
        char const* name;
        std::function<void(Entry&)> change; // once people have typed 7 over 5
        int shown, comesBack;
        bool isTyped;
    } const cases[] = {
        {"nothing", [](Entry&) {}, 7, 5, true},
        {"the owner shows the same again", [](auto& e) { e.Set(5, SetBy::kOwner); }, 7, 5, true},
        {"the owner has news", [](auto& e) { e.Set(6, SetBy::kOwner); }, 6, 6, false},
        {"news, and people type on",
            [](auto& e) {
                // The 6 becomes the fallback at once, so after typing 9 it is 6 that comes back,
                // not 5.
                e.Set(6, SetBy::kOwner);
                e.Type(9);
            },
            9, 6, true},
        {"the owner corrects it", [](auto& e) { e.Set(6, SetBy::kAnswer); }, 6, 5, true},
        {"the owner refuses it", [](auto& e) { e.Set(5, SetBy::kAnswer); }, 5, 5, true},
        {"people choose", [](auto& e) { e.Set(8, SetBy::kPeople); }, 8, 5, false},
        {"people choose, and the owner shows the same again",
            [](auto& e) {
                // A choice ends the typing but does not become the fallback, which stays 5. The
                // repeated 5 is then no news and leaves 8 standing.
                e.Set(8, SetBy::kPeople);
                e.Set(5, SetBy::kOwner);
            },
            8, 5, false},
        {"the owner learns something else", [](auto& e) { e.draft.SetKnown(4); }, 7, 4, true},
        {"people accept it and type on",
            [](auto& e) {
                // Accepting makes the shown 7 the fallback for whatever is typed next.
                e.draft.Accept(e.shown);
                e.Type(9);
            },
            9, 7, true},
        {"people accept it and type on, and the owner shows it again",
            [](auto& e) {
                e.draft.Accept(e.shown);
                e.Type(9);
                e.Set(7, SetBy::kOwner);
            },
            9, 7, true},
        {"people accept it, then there is news",
            [](auto& e) {
                e.draft.Accept(e.shown);
                e.Set(6, SetBy::kOwner);
            },
            6, 6, false},
        {"the owner adds something",
            [](auto& e) { e.draft.Amend([](int& known) { known += 10; }); }, 7, 15, true},
    };
    for (auto const& c : cases) {
        SCOPED_TRACE(c.name);
        Entry entry;
        entry.draft.Begin(entry.shown);
        entry.Type(7);
        c.change(entry);
        EXPECT_EQ(entry.shown, c.shown);
        EXPECT_EQ(entry.draft.GetFallback(), c.comesBack);
        EXPECT_EQ(entry.draft.IsTyped(), c.isTyped);
    }
}

} // namespace zylui::controls
