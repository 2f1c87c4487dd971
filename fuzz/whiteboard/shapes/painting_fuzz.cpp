/*
 * Cuts the input at each bar into fields, has createShape make a shape from the first one, fills
 * it from the others and paints it half transparent on white paper, then asks it about a point.
 */
#include "display/painting.h"
#include "whiteboard/shapes/shapesouttercontainer.h"

#include <QGuiApplication>
#include <QPainter>

// A shape as any peer may describe it, painted: "type|x|y|x|y|rotation|line size|line colour|fill
// colour|ratios".
extern "C" int LLVMFuzzerTestOneInput(const uint8_t* data, size_t size)
{
    static int argc = 1;
    static char name[] = "fuzz";
    static char* argv[] = {name, nullptr};
    // Has to come before the application is built, since Qt picks its platform then; this one
    // needs no screen.
    static const bool offscreen = qputenv("QT_QPA_PLATFORM", "offscreen");
    static const QGuiApplication app(argc, argv);
    Q_UNUSED(offscreen)

    const QStringList fields =
        QString::fromUtf8(reinterpret_cast<const char*>(data), qsizetype(size)).split(u'|');
    // A field that is missing or is no number counts as 0, so short input still reaches the
    // painting.
    const auto number = [&](int index) { return fields.value(index).toDouble(); };
    ManualScheduler time;
    const auto context = std::make_shared<ShapeContext>(time);
    const ShapePtr shape = createShape(fields.value(0), context);
    if (!shape)
        return 0;
    shape->PrepareShape(QStringLiteral("content_1"), 0, QStringLiteral("9_1"),
                        sharedPoint(number(1), number(2)), sharedPoint(number(3), number(4)),
                        fields.mid(9).join(u'|'), number(5), number(6), number(7), number(8));
    QImage paper(400, 300, QImage::Format_ARGB32_Premultiplied);
    paper.fill(Qt::white);
    QPainter painter(&paper);
    painter.setRenderHint(QPainter::Antialiasing);
    shape->setOpacity(0.5);
    display::paint(painter, *shape, paper.rect());
    shape->hit({100, 100});
    return 0;
}
