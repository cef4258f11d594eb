// A program that ends as soon as its first button is painted.

#include "../ViewWindow.h"

#include "zylui/controls/UI_TextButton.h"

#include <cstdlib>

namespace {

using namespace zylui;

class Button : public controls::UI_TextButton {
public:
    void UI_Draw(drawbot::Drawbot* drawbot) const override
    {
        UI_TextButton::UI_Draw(drawbot);
        std::_Exit(0);
    }
};

} // namespace

int main()
{
    benchmarks::Window window;
    auto const button = window.Fill(new Button);
    button->SetText(L"Start");
    button->UI_SetLocalRectF({10, 10, 90, 30});
    window.desk.Run();
}
