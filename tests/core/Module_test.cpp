/*
 * Registers a small table of binaries under the address of a local variable that plays the module,
 * then asks for them by name and type. Case does not matter, an @ in the request matches _AT_ in
 * the table, and a registration lasts as long as its ModuleBinaries object.
 */
#include "zylcore/system/Module.h"

#include <gtest/gtest.h>

#include <optional>

namespace zylcore::utility {
namespace {

unsigned char const kPicture[] = {0x89, 'P', 0};
unsigned char const kText[] = {'<'};
ModuleBinary const kTable[] = {
    {L"ICON_AT_2X", L"PNG", kPicture, 3},
    {L"ICON_AT_2X", L"XML", kText, 1},
};

TEST(ModuleTest, BinariesAreFoundByTheNamesThatCallersWrite)
{
    int module = 0, other = 0;
    ModuleBinaries const binaries(&module, kTable, 2);

    std::vector<char> bytes;
    EXPECT_TRUE(GetBinaryFromModule(&module, L"Icon@2x", L"png", bytes));
    EXPECT_EQ(bytes, std::vector<char>(kPicture, kPicture + 3));

    EXPECT_FALSE(GetBinaryFromModule(&module, L"Icon", L"png", bytes));
    EXPECT_FALSE(GetBinaryFromModule(&other, L"Icon@2x", L"png", bytes));
    // Both failed lookups must leave the three bytes of the first one alone.
    EXPECT_EQ(bytes.size(), 3u);

    EXPECT_TRUE(ModuleHasBinary(&module, L"ICON@2X", L"xml"));
    EXPECT_FALSE(ModuleHasBinary(&module, L"Icon@2x", L"txt"));
}

TEST(ModuleTest, AModuleThatGoesTakesItsBinariesAlong)
{
    int module = 0; // and another one that is loaded at the same address
    std::optional<ModuleBinaries> binaries(std::in_place, &module, kTable, 2);
    // emplace() ends the first registration before it makes the second, which has just the XML
    // row, so a PNG found now would be a leftover.
    binaries.emplace(&module, kTable + 1, 1);
    EXPECT_FALSE(ModuleHasBinary(&module, L"Icon@2x", L"png"));
    EXPECT_TRUE(ModuleHasBinary(&module, L"Icon@2x", L"xml"));
}

} // namespace
} // namespace zylcore::utility
