#include "Surroundings.h"

namespace zylui::drawbot {

namespace {

class NoSurroundings final : public Surroundings { };

NoSurroundings const noSurroundings;
Surroundings const* surroundings = &noSurroundings;

} // namespace

Surroundings const& Surroundings::Get()
{
    return *surroundings;
}

void Surroundings::Set(Surroundings const& now)
{
    surroundings = &now;
}

} // namespace zylui::drawbot
