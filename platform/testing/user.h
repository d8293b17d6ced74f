// The scripted user's hand in a program: does what tests/drive asks for, through the same events as a person's.
#pragma once
#include <QtWidgets>

class QLocalSocket;

namespace ui {

/// A window that paints its content itself, such as the lab window.
struct PaintedWindow {
    std::function<QWidget *()> widget = [] { return nullptr; }; // takes keys and clicks; null while it is closed
    std::function<QPoint(QPoint)> place{};                      // of a point of the picture in the widget
    struct Text {
        QPoint at;
        QString text;
    };
    std::function<QList<Text>()> texts = [] { return QList<Text>(); }; // what can be read in the picture, newest last
    std::function<bool(QPoint, int)> hasColour{};                      // a point, by palette index
    std::function<bool()> dropsClicks = [] { return false; };          // while a command runs
};

/// He also says what there is to do: "state" gives the open windows with their controls, the menu items that are not
/// grey, and the texts of the painted window with their places, as JSON.
/// Make one after the QApplication. It does nothing unless the program was started by tests/drive.
class ScriptedUser : public QObject {
public:
    explicit ScriptedUser(PaintedWindow window = {});
    bool plays() const { return driver; }

private:
    using Act = std::function<void()>;
    /// Looks whether the command can be done now: gives what to do, or the reason to wait.
    QString look(const QStringList &command, Act &act) const;
    QString inLabWindow(const QStringList &command, Act &act) const;
    QString inDialog(const QStringList &command, Act &act) const;
    QString pick(QWidget *control, const QString &choice, Act &act) const;
    QString press(QWidget *in, const QString &button, Act &act) const;
    void answer(const QString &reason);
    QString state() const;

    PaintedWindow window;
    QLocalSocket *driver = nullptr;
};

} // namespace ui
