// The same program by Qt.

#include <QApplication>
#include <QPushButton>

#include <cstdlib>

namespace {

class Button : public QPushButton {
public:
    using QPushButton::QPushButton;

private:
    void paintEvent(QPaintEvent* event) override
    {
        QPushButton::paintEvent(event);
        // Ends the process at once, with no destructors, so the event loop in main does not return
        // after a paint.
        std::_Exit(0);
    }
};

} // namespace

int main(int count, char* arguments[])
{
    // Has to precede the application, which picks its platform when it is made.
    qputenv("QT_QPA_PLATFORM", "offscreen");
    QApplication const application(count, arguments);
    QFont font("Roboto");
    font.setPixelSize(11);
    QApplication::setFont(font);

    QWidget window;
    window.resize(800, 600);
    Button button("Start", &window);
    button.setGeometry(10, 10, 80, 20);
    window.show();
    return QApplication::exec();
}
