#include "support/TreeTest.h"

#include <random>

namespace zylui::controls {

// Beside a plain list that is searched from its start
TEST(OpenedRowsTest, RowsAreFoundHoweverTheyCameAndWent)
{
    constexpr float kStep = 19;

    std::mt19937 random(1);
    auto const choose = [&random](std::size_t count) { return random() % count; };
    OpenedRows rows;
    TreeRows plain;
    auto const check = [&] {
        ASSERT_EQ(rows.size(), plain.size());
        ASSERT_TRUE(std::equal(rows.begin(), rows.end(), plain.begin()));
        ASSERT_TRUE(std::equal(rows.rbegin(), rows.rend(), plain.rbegin(), plain.rend()));
        for (int i = 0; i < 20 && !plain.empty(); ++i) {
            std::size_t const place = choose(plain.size());
            EXPECT_EQ(rows[place], plain[place]);
            EXPECT_EQ(rows.Find(plain[place].get()), place);
            EXPECT_EQ(rows.GetTop(place, kStep), static_cast<float>(place) * kStep);
            EXPECT_EQ(rows.FindAt(static_cast<float>(place) * kStep + 18.5f, kStep), place);
        }
    };

    for (int round = 0; round < 200; ++round) {
        TreeRows added(choose(10) == 0 ? 3000 : choose(4));
        for (auto& row : added)
            row = new UI_MultiColumnTreeRow(/*isOpen=*/false, nullptr);
        std::size_t const place = choose(plain.size() + 1);
        rows.Insert(place, added);
        plain.insert(plain.begin() + std::ptrdiff_t(place), added.begin(), added.end());
        check();

        if (plain.empty())
            continue;
        std::size_t const first = choose(plain.size());
        std::size_t const count = std::min(plain.size() - first, choose(5) == 0 ? 4000 : choose(4));
        TreeRowP const gone = plain[first];
        rows.Erase(first, count);
        plain.erase(
            plain.begin() + std::ptrdiff_t(first), plain.begin() + std::ptrdiff_t(first + count));
        EXPECT_EQ(rows.Find(gone.get()), count > 0 ? OpenedRows::kNone : first);
        check();
    }
    TreeRowP const survivor = plain.front();
    rows.clear();
    EXPECT_EQ(rows.Find(survivor.get()), OpenedRows::kNone);
    EXPECT_EQ(rows.FindAt(0, kStep), OpenedRows::kNone);
}

} // namespace zylui::controls
