#include "practice/studio/sharedscreen.h"

#include "media/standins.h"

#include <QPainter>
#include <cmath>

namespace practice::sharedscreen {

namespace {

constexpr int lineHeight = 18;

// Lines of a text that nobody needs to read. A machine without a display may have no fonts.
void paintText(QPainter& painter, QRect page, int scrolled)
{
    painter.setClipRect(page);
    for (int line = 0; line < 60; ++line) {
        const int y = page.top() + 30 + line * lineHeight - scrolled;
        const bool isTitle = line % 12 == 0;
        int x = page.left() + 40;
        for (int word = 0; word < (isTitle ? 3 : 11); ++word) {
            const int width = 20 + (line * 7 + word * 13) % 40;
            if (x + width > page.right() - 40 || (line % 12 == 11 && word > 4))
                break;
            painter.fillRect(x, y, width, isTitle ? 10 : 5, isTitle ? QColor(0x1a4f8b) : QColor(0x555555));
            x += width + 8;
        }
    }
    painter.setClipping(false);
}

} // namespace

QImage paint(QSize wanted, std::chrono::milliseconds time)
{
    QImage image(wanted, QImage::Format_RGB32);
    image.fill(QColor(0x3b6ea5));
    QPainter painter(&image);
    painter.scale(double(wanted.width()) / size.width(), double(wanted.height()) / size.height());
    const QRect page(60, 30, 840, 480);
    painter.fillRect(page, Qt::white);
    paintText(painter, page, int(time.count() / 1000 % 20) * lineHeight); // moves on each second
    painter.fillRect(QRect(60, 14, 840, 22), QColor(0xdddddd));
    for (const int button : {0, 1, 2})
        painter.fillRect(QRect(868 - 20 * button, 19, 12, 12), QColor(0x888888));
    const QImage camera = media::StandIns::paint({160, 120}, time); // with the clock
    painter.drawImage(QPoint(730, 380), camera);
    return image;
}

QPoint pointer(std::chrono::milliseconds time)
{
    const double turn = double(time.count()) / 1500;
    return {int(size.width() / 2 + 350 * std::sin(turn)),
            int(size.height() / 2 + 190 * std::sin(1.7 * turn))};
}

} // namespace practice::sharedscreen
