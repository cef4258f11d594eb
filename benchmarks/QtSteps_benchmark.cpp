// The steps of Steps_benchmark.cpp by a toolkit that has grown for decades. Left out where Qt is
// not installed.

#include "QtApplication.h"
#include "StepTexts.h"

#include <QClipboard>
#include <QComboBox>
#include <QLineEdit>
#include <QListWidget>
#include <QMouseEvent>
#include <QPainter>
#include <QPlainTextEdit>
#include <QPushButton>
#include <QSlider>
#include <QWindow>
#include <benchmark/benchmark.h>

#include <algorithm>

namespace {

using namespace benchmarks;

// Input comes through the window, as the desktop reports it.
class QtScene {
public:
    // Sets the font for the whole application before any widget is placed. A size in pixels does
    // not depend on the resolution of the screen.
    explicit QtScene(QSize size = {kStepWidth, kStepHeight})
    {
        QFont font("DejaVu Sans");
        font.setPixelSize(12);
        GetQtApplication().setFont(font);
        window.resize(size);
    }

    // A widget made without a parent goes into the window, and one made with a parent stays there,
    // its frame counted from that parent's corner. Either way its parent deletes it, so the
    // reference holds no longer than the scene. Call this before Show, as Qt does not show
    // children that are added to a visible parent.
    template <class Widget> Widget& Place(Widget* widget, QRect const& frame)
    {
        if (!widget->parent())
            widget->setParent(&window);
        widget->setGeometry(frame);
        return *widget;
    }
    // Has to come before any input: windowHandle() gives null until the window has been created,
    // which show() sees to.
    void Show()
    {
        window.show();
        window.activateWindow();
        Paint();
    }
    static void Paint() { QApplication::processEvents(); }

    // Sends the event to the window and not to a widget, so that Qt's own search for the widget
    // under the point is part of the step. held is what is down after the event: the left button
    // for a press, nothing for its release. A move has no button that caused it.
    void SendMouse(QEvent::Type type, QPoint at, Qt::MouseButtons held = Qt::NoButton)
    {
        bool const isMove = type == QEvent::MouseMove;
        QMouseEvent event(type, at, at, window.mapToGlobal(at),
            isMove ? Qt::NoButton : Qt::LeftButton, held, Qt::NoModifier);
        QApplication::sendEvent(window.windowHandle(), &event);
    }
    void Click(QPoint at)
    {
        // The move comes first, as with a real mouse, so the widget under the point is entered
        // before it is pressed.
        SendMouse(QEvent::MouseMove, at);
        SendMouse(QEvent::MouseButtonPress, at, Qt::LeftButton);
        SendMouse(QEvent::MouseButtonRelease, at);
        Paint();
    }
    void Press(int key, QString const& text = {})
    {
        // Sends both halves of the key stroke and paints once after them. Keys that write nothing,
        // such as arrows, come without a text.
        for (auto const type : {QEvent::KeyPress, QEvent::KeyRelease}) {
            QKeyEvent event(type, key, Qt::NoModifier, text);
            QApplication::sendEvent(window.windowHandle(), &event);
        }
        Paint();
    }
    void Type(int letter) { Press(Qt::Key_A + letter % 26, QString(QChar('a' + letter % 26))); }

    // Comes before the scene's window
    QApplication& application = GetQtApplication();
    QWidget window;
};

// Forty rows of 25 buttons fill 1200 by 800 pixels and leave the slider free below them. Button 27
// stands at 27 % 25 * 48 = 96 across and 27 / 25 * 20 = 20 down.
QSlider& PlaceButtonsAndSlider(QtScene& scene)
{
    for (int i = 0; i < kButtons; ++i)
        scene.Place(
            new QPushButton("Clip"), {i % kButtonsInRow * 48, i / kButtonsInRow * 20, 46, 18});
    auto& slider = scene.Place(new QSlider(Qt::Horizontal), {400, 820, 500, 20});
    slider.setRange(0, 100);
    slider.setValue(50);
    scene.Show();
    return slider;
}

void StepToNextButtonByQt(benchmark::State& state)
{
    QtScene scene;
    PlaceButtonsAndSlider(scene);
    int i = 0;
    for ([[maybe_unused]] auto _ : state) {
        // Starts at button 1 and goes round to 0 after the last. The point lies 20 and 8 pixels
        // inside a button of 46 by 18, so each further move leaves one button and enters another.
        i = (i + 1) % kButtons;
        scene.SendMouse(
            QEvent::MouseMove, {i % kButtonsInRow * 48 + 20, i / kButtonsInRow * 20 + 8});
        scene.Paint();
    }
}
BENCHMARK(StepToNextButtonByQt)->Unit(benchmark::kMicrosecond);

void StepOfSliderBesideButtonsByQt(benchmark::State& state)
{
    QtScene scene;
    PlaceButtonsAndSlider(scene);
    // 650 is the middle of the slider, where its handle stands at value 50 of 100, so the press
    // takes hold of the handle and not of the groove.
    scene.SendMouse(QEvent::MouseMove, {650, 830});
    scene.SendMouse(QEvent::MouseButtonPress, {650, 830}, Qt::LeftButton);
    int i = 0;
    for ([[maybe_unused]] auto _ : state) {
        // Step 1 goes to 417, step 68 to 886 and step 69 back to 413. The points stay between 410
        // and 889, within the slider, and the button is reported as held throughout.
        scene.SendMouse(QEvent::MouseMove, {410 + ++i * 7 % 480, 830}, Qt::LeftButton);
        scene.Paint();
    }
    scene.SendMouse(QEvent::MouseButtonRelease, {650, 830});
}
BENCHMARK(StepOfSliderBesideButtonsByQt)->Unit(benchmark::kMicrosecond);

void StepOfLetterInFieldByQt(benchmark::State& state)
{
    QtScene scene;
    auto& field = scene.Place(new QLineEdit, {10, 820, 300, 22});
    scene.Show();
    scene.Click({100, 830});
    int i = 0;
    for ([[maybe_unused]] auto _ : state) {
        // Emptying before each 25th letter keeps the text at 25 letters or fewer, however many
        // iterations run. It is timed together with that letter.
        if (++i % 25 == 0)
            field.clear();
        scene.Type(i);
    }
}
BENCHMARK(StepOfLetterInFieldByQt)->Unit(benchmark::kMicrosecond);

// Sets the text before the window is shown, so that its first layout and picture are done before
// the loop. The click gives the keys to the text and puts the cursor near its top, with most of
// the lines behind it.
QPlainTextEdit& PlaceNotes(QtScene& scene)
{
    auto& notes = scene.Place(new QPlainTextEdit, {10, 10, 800, 600});
    notes.setPlainText(QString::fromStdWString(GetLines()));
    scene.Show();
    scene.Click({100, 100});
    return notes;
}

void StepOfLetterInLongTextByQt(benchmark::State& state)
{
    QtScene scene;
    PlaceNotes(scene);
    int i = 0;
    for ([[maybe_unused]] auto _ : state)
        scene.Type(++i);
}
// The count is fixed because each step makes the text longer, so figures from runs of different
// lengths would not be alike.
BENCHMARK(StepOfLetterInLongTextByQt)->Iterations(200)->Unit(benchmark::kMicrosecond);

void StepOfLineAddedToLongTextByQt(benchmark::State& state)
{
    QtScene scene;
    auto& notes = PlaceNotes(scene);
    // Brings the end into view. appendPlainText follows new lines just when the view is already at
    // the bottom, so without this they would be added out of sight.
    notes.moveCursor(QTextCursor::End);
    scene.Paint();
    int i = 0;
    for ([[maybe_unused]] auto _ : state) {
        notes.appendPlainText(QString("Encoded frame %1").arg(++i));
        scene.Paint();
    }
}
BENCHMARK(StepOfLineAddedToLongTextByQt)->Iterations(200)->Unit(benchmark::kMicrosecond);

void StepOfPastedLinesByQt(benchmark::State& state)
{
    QtScene scene;
    auto& notes = PlaceNotes(scene);
    QApplication::clipboard()->setText(QString::fromStdWString(GetLines(state.range(0))));
    for ([[maybe_unused]] auto _ : state) {
        // Selecting everything makes the paste replace the text, so from the second step on the
        // old and the new text have the same length.
        notes.selectAll();
        notes.paste();
        scene.Paint();
    }
}
BENCHMARK(StepOfPastedLinesByQt)->Arg(500)->Arg(50'000)->Unit(benchmark::kMicrosecond);

void StepThroughMenuByQt(benchmark::State& state)
{
    QtScene scene;
    auto& popup = scene.Place(new QComboBox, {100, 100, 160, 22});
    for (int i = 0; i < kMenuItems; ++i)
        popup.addItem(QString("Frame %1").arg(i));
    popup.setCurrentIndex(3);
    scene.Show();
    for ([[maybe_unused]] auto _ : state) {
        // Paints once with the menu open and once after it has closed, so a step holds both
        // pictures.
        popup.showPopup();
        scene.Paint();
        popup.hidePopup();
        scene.Paint();
    }
}
BENCHMARK(StepThroughMenuByQt)->Unit(benchmark::kMicrosecond);

// The click gives the list the keyboard and picks a row near the top, from which the arrow key
// goes on.
void PlaceClips(QtScene& scene)
{
    auto& list = scene.Place(new QListWidget, {10, 10, 400, 600});
    for (int i = 0; i < kClips; ++i)
        list.addItem(QString("Clip %1").arg(i));
    scene.Show();
    scene.Click({100, 100});
}

void StepOfWheelOverListByQt(benchmark::State& state)
{
    constexpr int kNotch = 120;

    QtScene scene;
    PlaceClips(scene);
    for ([[maybe_unused]] auto _ : state) {
        // Qt counts angles of the wheel in eighths of a degree, so 120 is a notch of 15 degrees,
        // and a negative one scrolls down. The empty third argument reports no distance in pixels.
        QWheelEvent event({100, 100}, scene.window.mapToGlobal(QPoint(100, 100)), {}, {0, -kNotch},
            Qt::NoButton, Qt::NoModifier, Qt::NoScrollPhase, /*inverted=*/false);
        QApplication::sendEvent(scene.window.windowHandle(), &event);
        scene.Paint();
    }
}
BENCHMARK(StepOfWheelOverListByQt)->Iterations(300)->Unit(benchmark::kMicrosecond);

void StepOfArrowInListByQt(benchmark::State& state)
{
    QtScene scene;
    PlaceClips(scene);
    for ([[maybe_unused]] auto _ : state)
        scene.Press(Qt::Key_Down);
}
// The 300 strokes cannot reach the last of 10000 rows, so each of them moves the current row.
BENCHMARK(StepOfArrowInListByQt)->Iterations(300)->Unit(benchmark::kMicrosecond);

// As people write one for Qt: it repaints what has changed.
class QtMeter : public QWidget {
public:
    explicit QtMeter(QWidget* parent)
        : QWidget(parent)
    {
        // Promises Qt that paintEvent covers the whole widget, so Qt does not clear it before.
        // paintEvent has to go on filling the full rectangle first.
        setAttribute(Qt::WA_OpaquePaintEvent);
    }

    // Turns an amplitude into a place from 0 to 1 on a scale of 48 decibels: 1 gives 1, 0.1 gives
    // 1 - 20 / 48 = 0.58, and zero or less gives 0. A rise shows at once, while a fall is held to
    // kFall a call.
    void SetLevel(float amplitude)
    {
        // 20 decibels a second at 30 calls a second: 20 / 48 / 30 is about 0.014 a call, or 5.6
        // pixels of a meter 400 high.
        constexpr float kRange = 48, kFall = 20 / kRange / 30;
        float const position =
            amplitude > 0 ? std::clamp(1 + 20 * std::log10(amplitude) / kRange, 0.f, 1.f) : 0;
        // Asks for a repaint of just the strip between the old and the new top, with a pixel to
        // spare on both sides: from 100 to 110 it is 12 rows from 99 on. Equal tops ask for none.
        int const before = GetTop();
        mLevel = std::max(position, mLevel - kFall);
        int const after = GetTop();
        if (before != after)
            update(0, std::min(before, after) - 1, width(), std::abs(before - after) + 2);
    }

    void paintEvent(QPaintEvent*) override
    {
        // With a height of 400, caution is 150 and warning is 25. On the scale of 48 decibels
        // these lie 18 and 3 below the full level.
        int const caution = height() * 3 / 8, warning = height() / 16, top = GetTop();
        QPainter painter(this);
        painter.fillRect(rect(), QColor(30, 30, 30));
        auto const fill = [&](int from, int to, QColor color) {
            // Cuts a band off at the top of the level and leaves it out if nothing remains. For a
            // top of 100 the green band is whole, the yellow one goes from 100 to 150 and there is
            // no red.
            if (int const start = std::max(top, from); start < to)
                painter.fillRect(QRect(2, start, width() - 4, to - start), color);
        };
        fill(caution, height(), {40, 160, 50});
        fill(warning, caution, {245, 200, 50});
        fill(0, warning, {220, 60, 40});
    }

private:
    // Rows count downwards, so level 0 gives the full height, with nothing filled, and level 1
    // gives row 0.
    int GetTop() const { return int(float(height()) * (1 - mLevel)); }

    float mLevel = 0;
};

void StepOfMetersByQt(benchmark::State& state)
{
    auto const strips = static_cast<int>(state.range(0));
    QtScene scene({strips * kStripWidth, kStripHeight});
    std::vector<QtMeter*> meters;
    for (int i = 0; i < strips; ++i) {
        auto& strip = scene.Place(new QWidget, {i * kStripWidth, 0, kStripWidth - 2, kStripHeight});
        scene.Place(new QPushButton("M", &strip), {4, 10, 24, 20});
        scene.Place(new QPushButton("S", &strip), {30, 10, 24, 20});
        scene.Place(new QLineEdit("0", &strip), {4, 40, 50, 20});
        scene.Place(new QSlider(Qt::Vertical, &strip), {4, 70, 16, 400});
        for (int const left : {24, 40})
            meters.push_back(&scene.Place(new QtMeter(&strip), {left, 70, 14, 400}));
    }
    scene.Show();
    int picture = 0;
    for ([[maybe_unused]] auto _ : state) {
        ++picture;
        // SetLevel merely marks what has changed, and the one Paint afterwards draws the marked
        // parts of the meters together.
        for (std::size_t i = 0; i < meters.size(); ++i)
            meters[i]->SetLevel(GetBeat(i, picture));
        scene.Paint();
    }
}
BENCHMARK(StepOfMetersByQt)->Arg(kStrips)->Arg(4 * kStrips)->Unit(benchmark::kMicrosecond);

} // namespace
