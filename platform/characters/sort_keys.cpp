#include "platform/dialogs/sort_keys.h"

#include "platform/base/locale.h"

#include <cstdint>
#include <memory>
#include <unicode/coll.h>

namespace platform {

void MakeSortKeys(std::vector<std::string>& names)
{
    auto const* const locale = GetLocaleName("LC_COLLATE");
    UErrorCode status = U_ZERO_ERROR;
    std::unique_ptr<icu::Collator> const order(
        icu::Collator::createInstance(icu::Locale::createCanonical(locale ? locale : ""), status));
    if (!order)
        return;
    order->setAttribute(UCOL_NUMERIC_COLLATION, UCOL_ON, status);
    std::vector<std::uint8_t> key(256);
    for (auto& name : names) {
        auto const text = icu::UnicodeString::fromUTF8(name);
        auto const write = [&] {
            return order->getSortKey(text, key.data(), static_cast<std::int32_t>(key.size()));
        };
        auto size = static_cast<std::size_t>(write());
        if (size > key.size()) {
            key.resize(size);
            write();
        }
        name.assign(key.begin(), key.begin() + static_cast<std::ptrdiff_t>(size));
    }
}

} // namespace platform
