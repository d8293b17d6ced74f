// The scripted user's hand in a program: does what tests/drive asks for, through the same events as a person's.
#pragma once
#include <QtWidgets>

class QLocalSocket;

namespace ui {

/// A window that paints its content itself, such as the lab window.
struct PaintedWindow {
    std::function<QWidget *()> widget = [] { return nullptr; }; // takes keys and clicks; null while it is closed
    std::function<QPoint(QPoint)> place{};                      // of a point of the picture in the widget
    std::function<bool(const QString &)> shows{};               // a text
    std::function<bool(QPoint, int)> hasColour{};               // a point, by palette index
    std::function<bool()> dropsClicks = [] { return false; };   // while a command runs
};

/// Make one after the QApplication. It does nothing unless the program was started by tests/drive.
class ScriptedUser : public QObject {
public:
    explicit ScriptedUser(PaintedWindow window = {});
    bool plays() const { return driver; }

private:
    using Act = std::function<void()>;
    /// Looks whether the command can be done now: gives what to do, or the reason to wait.
    QString look(const QStringList &command, Act &act) const;
    QString pick(QWidget *control, const QString &choice, Act &act) const;
    QString press(QWidget *in, const QString &button, Act &act) const;
    void answer(const QString &reason);

    PaintedWindow window;
    QLocalSocket *driver = nullptr;
};

} // namespace ui
