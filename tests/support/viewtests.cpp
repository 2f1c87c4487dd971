// Runs the tst_*.qml files of the folder that -input names.

#include "skins/typefaces.h"

#include <QQmlEngine>
#include <QtQuickTest>

class ViewTests : public QObject
{
    Q_OBJECT
public slots:
    void applicationAvailable() { Typefaces::load(); }
    void qmlEngineAvailable(QQmlEngine* engine) { engine->addImportPath(QStringLiteral("qrc:/")); }
};

QUICK_TEST_MAIN_WITH_SETUP(views, ViewTests)
#include "viewtests.moc"
