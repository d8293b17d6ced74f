// Start of a companion program.
#pragma once
#include "platform/testing/user.h"
#include <QApplication>
#include <QPainter>

/// Shows the main form and stays until it closes. `paintIcon` has 64 x 64 pixels.
template <class Form> int runCompanion(int argc, char **argv, const char *name, void (*paintIcon)(QPainter &)) {
    // As Orvant does: where Wayland runs, Qt sometimes crashes behind a file dialog, or waits for itself at the end.
    if (!qEnvironmentVariableIsSet("QT_QPA_PLATFORM")) qputenv("QT_QPA_PLATFORM", "xcb;wayland");
    QApplication program(argc, argv);
    QApplication::setApplicationName(name);

    QPixmap icon(64, 64);
    icon.fill(Qt::transparent);
    QPainter painter(&icon);
    painter.setRenderHint(QPainter::Antialiasing);
    paintIcon(painter);
    painter.end();
    QApplication::setWindowIcon(icon);

    ui::ScriptedUser user;
    Form form;
    form.show();
    return QApplication::exec();
}
