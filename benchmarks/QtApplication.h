#pragma once

#include <QApplication>

namespace benchmarks {

// The one of this program, which needs no screen
inline QApplication& GetQtApplication()
{
    static int count = 1;
    static char name[] = "benchmarks";
    static char* arguments[] = {name, nullptr};
    static bool const isHeadless = qputenv("QT_QPA_PLATFORM", "offscreen");
    // It can't end after its library has begun to.
    static auto& application = *new QApplication(count, arguments);
    (void)isHeadless;
    return application;
}

} // namespace benchmarks
