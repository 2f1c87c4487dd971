// Paints every view with sample data to pictures: gallery SAMPLES PICTURES [density] [rtl | portrait]
// A sample is a QML file below the folder SAMPLES, read when the program runs. Any complaint of a view makes
// the program fail, and so does a control that is too small for a finger or a word of ours that is cut short.

#include "app/gallery/samplelogic.h"
#include "shell/texts.h"
#include "skins/typefaces.h"

#include <QDir>
#include <QDirIterator>
#include <QGuiApplication>
#include <QQmlComponent>
#include <QQmlEngine>
#include <QQuickItem>
#include <QQuickWindow>

using namespace Qt::StringLiterals;

static int complaints = 0;

static void countComplaints(QtMsgType type, const QMessageLogContext&, const QString& text)
{
    if (type != QtDebugMsg && type != QtInfoMsg)
        ++complaints;
    fprintf(stderr, "%s\n", qPrintable(text));
}

// A finger needs 44 by 44, which a control may also take around itself.
static bool isTooSmall(const QQuickItem& item)
{
    const QPointF centre = item.boundingRect().center();
    const QPointF reach[]{{-21.9, 0}, {21.9, 0}, {0, -21.9}, {0, 21.9}};
    return item.inherits("QQuickAbstractButton") &&
           !std::all_of(std::begin(reach), std::end(reach),
                        [&](const QPointF& by) { return item.contains(centre + by); });
}

// What people write may be longer than its room; the program's own words may not.
static bool isCutShort(const QQuickItem& item)
{
    const QStringList keys = Texts::bundle().keys();
    return item.property("truncated").toBool() &&
           std::any_of(keys.begin(), keys.end(), [&](const QString& key) {
               return Texts::bundle().text(key) == item.property("text").toString();
           });
}

static void checkControls(const QQuickItem& item, const QString& sample)
{
    if (!item.isVisible())
        return;
    const QString text = item.property("text").toString();
    if (isTooSmall(item))
        qWarning("%s: too small for a finger: \"%s\"", qPrintable(sample), qPrintable(text));
    if (isCutShort(item))
        qWarning("%s: cut short: \"%s\"", qPrintable(sample), qPrintable(text));
    for (const QQuickItem* child : item.childItems())
        checkControls(*child, sample);
}

static bool paint(QQmlEngine& engine, const QString& sample, const QString& picture, const QSize& screen)
{
    QQmlComponent stage(&engine, QUrl(u"qrc:/Stage.qml"_s));
    const std::unique_ptr<QObject> made(
        stage.createWithInitialProperties({{u"width"_s, screen.width()}, {u"height"_s, screen.height()}}));
    auto* const view = qobject_cast<QQuickWindow*>(made.get());
    if (!view) {
        qWarning("%s", qPrintable(stage.errorString()));
        return false;
    }
    view->setProperty("sample", QUrl::fromLocalFile(sample)); // lists open only in a window
    view->show();
    view->requestActivate();
    QCoreApplication::processEvents();
    checkControls(*view->contentItem(), sample);
    return view->grabWindow().save(picture);
}

int main(int argc, char** argv)
{
    const QStringList arguments(argv + 1, argv + argc);
    if (arguments.size() < 2) {
        fprintf(stderr, "gallery SAMPLES PICTURES [density] [rtl | portrait]\n");
        return 2;
    }
    qputenv("QT_SCALE_FACTOR", QByteArray::number(arguments.value(2, u"160"_s).toInt() / 160.0));
    QGuiApplication app(argc, argv);
    qInstallMessageHandler(countComplaints);

    Typefaces::load();
    registerSampleLogic();
    QQmlEngine engine;
    engine.addImportPath(u"qrc:/"_s);
    QQmlComponent look(&engine);
    look.setData("import QtQml; import Classroom.Skins; QtObject { property QtObject theme: Theme }", {});
    const std::unique_ptr<QObject> holder(look.create());
    if (!holder) {
        fprintf(stderr, "%s\n", qPrintable(look.errorString()));
        return 1;
    }
    holder->property("theme").value<QObject*>()->setProperty("animated", false);
    if (arguments.value(3) == "rtl"_L1)
        Texts::bundle().setLocale(u"ar_Arb"_s);

    // The smallest tablet that the program is made for.
    const QSize screen = arguments.value(3) == "portrait"_L1 ? QSize(768, 1024) : QSize(1024, 768);

    const QDir samples(QDir(arguments[0]).absolutePath()), pictures(arguments[1]);
    pictures.mkpath(u"."_s);
    int painted = 0;
    QDirIterator files(samples.path(), {u"*.qml"_s}, QDir::Files, QDirIterator::Subdirectories);
    while (files.hasNext()) {
        const QString file = files.next();
        const QString name = samples.relativeFilePath(file).replace(u'/', u'-').chopped(4);
        if (paint(engine, file, pictures.filePath(name + ".png"_L1), screen))
            ++painted;
        else
            ++complaints;
    }
    printf("%d pictures, %d complaints\n", painted, complaints);
    return painted > 0 && complaints == 0 ? 0 : 1;
}
