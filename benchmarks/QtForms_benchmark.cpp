// The same form by a toolkit that has grown for decades. Left out where Qt is not installed.

#include "FormTexts.h"
#include "QtApplication.h"

#include <QCheckBox>
#include <QImage>
#include <QLabel>
#include <QPushButton>
#include <QRadioButton>
#include <benchmark/benchmark.h>

#include <memory>

namespace {

using benchmarks::GetQtApplication;

// Rows of a label, a check box, a radio button and a push button, on a page that Fill creates and
// Empty destroys. The window stays, so its creation isn't timed.
class QtForm {
public:
    QtForm()
    {
        QFont font("Roboto");
        font.setPixelSize(11);
        GetQtApplication().setFont(font);
        mWindow.resize(kWidth, kHeight);
        mWindow.show();
    }

    void Fill(Texts texts)
    {
        int const first = GetFirstNumber(texts);
        // Owned here although the window is its parent: a QWidget that is deleted takes itself off
        // its parent, so it isn't deleted twice.
        mPage = std::make_unique<QWidget>(&mWindow);
        mPage->resize(kWidth, kHeight);
        for (int row = 0; row < kRows; ++row) {
            RowTexts const rowTexts(first + row);
            Add<QLabel>(rowTexts.label, row, 0);
            Add<QCheckBox>(rowTexts.box, row, 1)->setChecked(row % 2);
            auto* const radio = Add<QRadioButton>(rowTexts.radio, row, 2);
            // Radio buttons under one parent exclude each other by default, which would leave just
            // one of them checked.
            radio->setAutoExclusive(false);
            radio->setChecked(row % 2);
            Add<QPushButton>(rowTexts.button, row, 3);
        }
        // Needed because a child added to a window that is already visible stays hidden until it
        // is shown.
        mPage->show();
    }
    void Empty() { mPage.reset(); }

    void Paint() { mPage->render(&mImage, QPoint(), QRegion(), QWidget::DrawChildren); }

private:
    template <class Control> Control* Add(std::wstring const& text, int row, int column)
    {
        // The page is the parent and deletes the control, so the raw pointer is just for setting
        // it up.
        auto* const control = new Control(QString::fromStdWString(text), mPage.get());
        control->setGeometry(
            GetColumnX(column), row * kRowHeight, control->sizeHint().width(), kControlHeight);
        return control;
    }

    QWidget mWindow;
    std::unique_ptr<QWidget> mPage;
    QImage mImage{kWidth, kHeight, QImage::Format_ARGB32_Premultiplied};
};

void FillFormByQt(benchmark::State& state, Texts texts)
{
    // Must come before the form: its QWidget member is built ahead of the constructor's body, and
    // a QWidget needs the application to exist.
    GetQtApplication();
    QtForm form;
    for ([[maybe_unused]] auto _ : state) {
        form.Fill(texts);
        form.Empty();
    }
}
BENCHMARK_CAPTURE(FillFormByQt, SeenTexts, Texts::kSeen)->Unit(benchmark::kMicrosecond);
BENCHMARK_CAPTURE(FillFormByQt, NewTexts, Texts::kNew)->Unit(benchmark::kMicrosecond);

void PaintFormByQt(benchmark::State& state)
{
    GetQtApplication();
    QtForm form;
    form.Fill(Texts::kSeen);
    for ([[maybe_unused]] auto _ : state)
        form.Paint();
}
BENCHMARK(PaintFormByQt)->Unit(benchmark::kMicrosecond);

} // namespace
