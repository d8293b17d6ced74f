// Controls of the companion programs.
#pragma once
#include <QAbstractButton>
#include <QBoxLayout>
#include <QButtonGroup>
#include <QGroupBox>

/// The control under the name by which forms and the scripted user find it.
template <class Control> Control *named(const QString &name, Control *control) {
    control->setObjectName(name);
    return control;
}

/// A titled frame with choices below each other, numbered from 0, of which one is taken.
class RadioGroup : public QGroupBox {
public:
    RadioGroup(const QString &name, const QString &title, const QStringList &items);
    int itemIndex() const { return choices.checkedId(); }
    void setItemIndex(int item) { choices.button(item)->setChecked(true); }
    void placeBeside(int item, QWidget *field) { rows[item]->insertWidget(1, field); }

    QButtonGroup choices; // its signal idToggled tells of a new choice

private:
    QList<QHBoxLayout *> rows;
};
