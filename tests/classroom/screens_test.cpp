#include "skins/typefaces.h"
#include "tests/classroom/fakewindows.h"
#include "tests/classroom/playedclass.h"

#include <QDir>
#include <QQmlContext>
#include <QQmlEngine>
#include <QQuickItem>
#include <QQuickView>
#include <QTest>

namespace {

QStringList complaints;
void collect(QtMsgType type, const QMessageLogContext&, const QString& text)
{
    if (type != QtDebugMsg && type != QtInfoMsg)
        complaints.append(text);
}

// Texts that don't fit where they stand.
void findCutTexts(const QQuickItem& item, const QRectF& window, QStringList& found)
{
    if (!item.isVisible() || item.opacity() == 0)
        return;
    const QString text = item.property("text").toString();
    if (item.property("truncated").toBool() ||
        (item.inherits("QQuickText") && !text.isEmpty() &&
         !window.adjusted(-1, -1, 1, 1).contains(item.mapRectToScene(item.boundingRect()))))
        found.append(text);
    for (const auto* child : item.childItems())
        findCutTexts(*child, window, found);
}

QQuickItem* findItem(QQuickItem* item, const char* property)
{
    if (item->property(property).isValid())
        return item;
    for (auto* child : item->childItems()) {
        if (auto* found = findItem(child, property))
            return found;
    }
    return nullptr;
}

// Every state of the live class, painted in the sizes of the tablets that it has to look well on. With
// CLASSROOM_PICTURES set to a folder the pictures stay there.
class Screens : public testing::TestWithParam<QSize>
{
protected:
    Screens()
    {
        Typefaces::load();
        complaints.clear();
        m_before = qInstallMessageHandler(collect);
    }
    ~Screens() override { qInstallMessageHandler(m_before); }

    using Act = std::function<void(QQuickView&)>;
    void paint(PlayedClass& played, const QString& name, const Act& act = {})
    {
        QQuickView window;
        window.engine()->addImportPath(u"qrc:/"_s);
        QQmlComponent look(window.engine());
        look.setData("import QtQml; import Classroom.Skins; QtObject { property QtObject theme: Theme }", {});
        const std::unique_ptr<QObject> holder(look.create());
        ASSERT_TRUE(holder) << look.errorString().toStdString();
        holder->property("theme").value<QObject*>()->setProperty("animated", false);

        window.setResizeMode(QQuickView::SizeRootObjectToView);
        window.resize(GetParam());
        window.setInitialProperties({{u"played"_s, QVariant::fromValue(played.view.get())},
                                     {u"alert"_s, QVariant::fromValue(&played.alert)},
                                     {u"notices"_s, QVariant::fromValue(&played.notices)}});
        window.setSource(QUrl::fromLocalFile(QStringLiteral(CLASSROOM_TEST_FOLDER "/Stage.qml")));
        ASSERT_EQ(window.status(), QQuickView::Ready) << complaints.join(u'\n').toStdString();
        window.show();
        QCoreApplication::processEvents();
        if (act)
            act(window);
        played.time.advance(500ms);
        QCoreApplication::processEvents();

        const QImage picture = window.grabWindow();
        QStringList cut;
        findCutTexts(*window.rootObject(), QRectF({0, 0}, GetParam()), cut);
        EXPECT_TRUE(cut.isEmpty()) << name.toStdString() << ": " << cut.join(u" / "_s).toStdString();
        EXPECT_TRUE(complaints.isEmpty())
            << name.toStdString() << ": " << complaints.join(u'\n').toStdString();
        const QString folder = qEnvironmentVariable("CLASSROOM_PICTURES");
        if (!folder.isEmpty())
            picture.save(QDir(folder).filePath(u"%1-%2.png"_s.arg(name).arg(GetParam().width())));
    }

private:
    QtMessageHandler m_before;
};

} // namespace

TEST_P(Screens, showEachStateWhole)
{
    {
        PlayedClass loading;
        loading.enter();
        loading.time.advance(300ms);
        paint(loading, u"loading"_s);
    }
    {
        PlayedClass waiting(u"a"_s);
        waiting.held = false;
        waiting.enterClass(-754000);
        paint(waiting, u"waiting"_s);
    }
    {
        PlayedClass attendee(u"a"_s);
        attendee.held = false;
        attendee.classmates = {u"Ben Carter"_s, u"Carla Rossi"_s};
        attendee.enterClass();
        paint(attendee, u"attendee"_s);
    }
    {
        FakeWindows fakes;
        const ClassroomWindows all = fakes.makers();
        ClassroomWindows cameras;
        cameras.video = all.video;
        cameras.publisher = all.publisher;
        PlayedClass publishing(u"p"_s, cameras);
        publishing.enterClass();
        fakes.video->show(1);
        paint(publishing, u"echo"_s);
        publishing.view->bar()->okEchoAdvice();
        ControlsLayer::getInstance().raise<session::LowBandwidthAlert>();
        paint(publishing, u"slow-camera"_s);
        publishing.view->notices()->closeCPAlrt();
        publishing.view->bar()->showUserCtrlInfo(u"DVAudioOff"_s, 2500ms);
        paint(publishing, u"notice"_s);
    }
    PlayedClass presenter;
    presenter.classmates = {u"Ben Carter"_s, u"Carla Rossi"_s, u"David Okafor"_s, u"Emma Lindqvist"_s};
    presenter.enterClass(10 * 60000);
    presenter.view->bar()->okEchoAdvice();
    paint(presenter, u"presenter"_s);
    presenter.view->bar()->tapAttendees();
    paint(presenter, u"attendees"_s);
    presenter.view->bar()->tapAttendees();
    presenter.view->quality()->tapIcon();
    paint(presenter, u"connection"_s);
    presenter.view->quality()->tapIcon();

    presenter.view->container()->panels.wbContainer.clickToggle();
    presenter.time.advance(1s);
    paint(presenter, u"board-maximized"_s);
    presenter.view->container()->panels.wbContainer.clickToggle();
    presenter.time.advance(1s);

    presenter.view->bar()->tapSessionTime();
    paint(presenter, u"extend-time"_s, [](QQuickView& window) {
        auto* picker = findItem(window.rootObject(), "entries");
        ASSERT_TRUE(picker);
        QTest::mouseClick(&window, Qt::LeftButton, {}, picker->mapToScene({20, 20}).toPoint());
    });
    presenter.view->extendTime()->cancel();

    presenter.view->btnEndSession_clickHandler();
    paint(presenter, u"exit"_s);
    presenter.alert.removeComp();

    presenter.mainServer().drop();
    paint(presenter, u"connection-lost"_s);
}

INSTANTIATE_TEST_SUITE_P(Tablets, Screens,
                         testing::Values(QSize(1024, 768), QSize(1366, 1024), QSize(1280, 800), QSize(768, 1024)));
