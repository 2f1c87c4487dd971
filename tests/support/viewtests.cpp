// Runs the tst_*.qml files of the folder that -input names.

#include "skins/typefaces.h"

#include <QGuiApplication>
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
        QGuiApplication::styleHints()->setMousePressAndHoldInterval(1); // nobody waits for a finger that rests
    }
    void qmlEngineAvailable(QQmlEngine* engine) { engine->addImportPath(QStringLiteral("qrc:/")); }
};

QUICK_TEST_MAIN_WITH_SETUP(views, ViewTests)
#include "viewtests.moc"
