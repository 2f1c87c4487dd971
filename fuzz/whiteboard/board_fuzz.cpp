// Records as any peer may write them, one a line ("slot=value"), shown on a canvas and painted. What stands
// above an empty line is there when the tab is opened, the rest comes later.
#include "tests/whiteboard/support/board.h"

#include <QGuiApplication>
#include <QPainter>

extern "C" int LLVMFuzzerTestOneInput(const std::uint8_t* data, std::size_t size)
{
    static int count = 1;
    static char name[] = "board_fuzz";
    static char* arguments[] = {name, nullptr};
    static QGuiApplication application(count, arguments);

    practice::MemoryClass all;
    Board board(all, QStringLiteral("1"));
    for (const QString& line :
         QString::fromUtf8(reinterpret_cast<const char*>(data), qsizetype(size)).split(u'\n')) {
        if (line.isEmpty())
            all.time.settle();
        else
            all.objects.set(QStringLiteral("tab_3"), line.section(u'=', 0, 0), line.section(u'=', 1));
    }
    all.time.advance(2s);
    board.drag({{120, 120}, {200, 250}});
    QImage picture(400, 400, QImage::Format_ARGB32_Premultiplied);
    QPainter painter(&picture);
    display::paint(painter, *board.canvas, picture.rect());
    return 0;
}
