// Runs the tst_*.qml files of the folder that -input names.

#include "skins/typefaces.h"

#include <QGuiApplication>
#include <QQmlContext>
#include <QQmlEngine>
#include <QStyleHints>
#include <QtQuickTest>

class ViewTests : public QObject
{
    Q_OBJECT
public slots:
    void applicationAvailable()
    {
        Typefaces::load();
        setPatience(3'600'000); // a busy machine must not turn a tap into a finger that rests
    }
    void qmlEngineAvailable(QQmlEngine* engine)
    {
        engine->addImportPath(QStringLiteral("qrc:/"));
        engine->rootContext()->setContextProperty(QStringLiteral("fingers"), this);
    }
    // How many milliseconds a finger rests until it holds what lies beneath it.
    void setPatience(int ms) { QGuiApplication::styleHints()->setMousePressAndHoldInterval(ms); }
};

QUICK_TEST_MAIN_WITH_SETUP(views, ViewTests)
#include "viewtests.moc"
