#include "vemtra/moving_picture.h"
#include <QPainter>
#include <QTimer>

MovingPicture::MovingPicture() {
    setObjectName("ProgramIcon");
    setFixedSize(140, 50);
    auto *Timer1 = new QTimer(this);
    connect(Timer1, &QTimer::timeout, this, [this] {
        frame = (frame + 1) % frames;
        update();
    });
    Timer1->start(150);
}

void MovingPicture::paintEvent(QPaintEvent *) {
    QPainter painter(this);
    painter.setRenderHint(QPainter::Antialiasing);
    painter.scale(2, 2);
    painter.setPen(Qt::NoPen);
    painter.setBrush(QColor(120, 130, 145));
    painter.drawRect(28, 0, 14, 25);

    struct Photon {
        double start, height, end; // where it is at frame 0, and how far it gets
    };
    painter.setPen(QPen(QColor(220, 60, 30), 1.4, Qt::SolidLine, Qt::RoundCap));
    for (Photon photon : {Photon{0, 5, 31}, Photon{-8, 12.5, 70}, Photon{-15, 20, 36}}) {
        const double head = photon.start + 3.4 * frame;
        if (head > 0 && head < photon.end)
            painter.drawLine(QPointF(head - 6, photon.height), QPointF(head, photon.height));
    }
}
