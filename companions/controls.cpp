#include "companions/controls.h"
#include <QRadioButton>

RadioGroup::RadioGroup(const QString &name, const QString &title, const QStringList &items)
    : QGroupBox(title) {
    setObjectName(name);
    auto *column = new QVBoxLayout(this);
    for (int item = 0; item < items.size(); ++item) {
        auto *button = new QRadioButton(items[item]);
        choices.addButton(button, item);
        rows += new QHBoxLayout;
        rows[item]->addWidget(button);
        rows[item]->addStretch();
        column->addLayout(rows[item]);
    }
    setItemIndex(0);
}
