// The moving picture of the About box: photons run into a shield, one of them comes through.
#pragma once
#include <QWidget>

class MovingPicture : public QWidget {
public:
    MovingPicture();

protected:
    void paintEvent(QPaintEvent *) override;

private:
    static constexpr int frames = 28;
    int frame = 0;
};
