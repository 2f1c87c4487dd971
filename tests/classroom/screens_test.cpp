#include "skins/skintable.h"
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

QQuickItem* findItem(QQuickItem* item, const std::function<bool(const QQuickItem&)>& matches)
{
    if (!item->isVisible())
        return nullptr;
    if (matches(*item))
        return item;
    for (auto* child : item->childItems()) {
        if (auto* found = findItem(child, matches))
            return found;
    }
    return nullptr;
}

// The window of the program with a live class in it.
class Stage : public QQuickView
{
public:
    Stage(PlayedClass& played, const QSize& size) : m_played(played)
    {
        engine()->addImportPath(u"qrc:/"_s);
        QQmlComponent look(engine());
        look.setData("import QtQml; import Classroom.Skins; QtObject { property QtObject theme: Theme }", {});
        const std::unique_ptr<QObject> holder(look.create());
        holder->property("theme").value<QObject*>()->setProperty("animated", false);

        setResizeMode(SizeRootObjectToView);
        resize(size);
        setInitialProperties({{u"played"_s, QVariant::fromValue(played.view.get())},
                              {u"alert"_s, QVariant::fromValue(&played.alert)},
                              {u"notices"_s, QVariant::fromValue(&played.notices)}});
        setSource(QUrl::fromLocalFile(QStringLiteral(CLASSROOM_TEST_FOLDER "/Stage.qml")));
        show();
        settle();
    }
    void settle()
    {
        QCoreApplication::processEvents();
        m_played.time.advance(500ms);
        QCoreApplication::processEvents();
    }
    void tap(const QPointF& place)
    {
        QTest::mouseClick(this, Qt::LeftButton, {}, place.toPoint());
        settle();
    }
    // The first control with this property or, given a text, with this name.
    QPointF find(const char* property, const QString& value = {})
    {
        auto* item = findItem(rootObject(), [&](const QQuickItem& each) {
            const QVariant found = each.property(property);
            return found.isValid() && (value.isEmpty() || found.toString() == value) &&
                   !each.inherits("QQuickText");
        });
        EXPECT_TRUE(item) << property << value.toStdString();
        return item ? item->mapToScene(item->boundingRect().center()) : QPointF();
    }

private:
    PlayedClass& m_played;
};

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

    void paint(PlayedClass& played, const QString& name)
    {
        Stage stage(played, GetParam());
        paint(stage, name);
    }
    void paint(Stage& stage, const QString& name)
    {
        ASSERT_EQ(stage.status(), QQuickView::Ready) << complaints.join(u'\n').toStdString();
        const QImage picture = stage.grabWindow();
        QStringList cut;
        findCutTexts(*stage.rootObject(), QRectF({0, 0}, GetParam()), cut);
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
        PlayedClass early;
        early.enterClass(-754000);
        paint(early, u"early"_s);
    }
    {
        PlayedClass attendee(u"a"_s);
        attendee.held = false;
        attendee.classmates = {u"Ben Carter"_s, u"Carla Rossi"_s};
        attendee.enterClass();
        paint(attendee, u"attendee"_s);
        attendee.mainServer().callClient(u"VideoAccessFromPresenter"_s,
                                         {Record{{u"clientID"_s, 7}, {u"controlType"_s, "video"}}, ""});
        paint(attendee, u"consent"_s);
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
    presenter.time.advance(5s); // until the clock has gone
    presenter.streamingServer().callClient(u"onBWDone"_s, {900});
    presenter.streamingServer().callClient(
        u"updateLatencyMeter"_s, {730, "112.4", "98.1", "1000", "2000", "0", "0", "09:10", "0|0|0"});
    presenter.view->quality()->tapIcon();
    paint(presenter, u"connection"_s);
    presenter.view->quality()->tapIcon();

    presenter.view->container()->panels.wbContainer.clickToggle();
    presenter.time.advance(1s);
    paint(presenter, u"board-maximized"_s);
    presenter.view->container()->panels.wbContainer.clickToggle();
    presenter.time.advance(1s);

    presenter.view->bar()->tapSessionTime();
    {
        Stage stage(presenter, GetParam());
        stage.tap(stage.find("entries"));
        paint(stage, u"extend-time"_s);
    }
    presenter.view->extendTime()->cancel();

    presenter.view->btnEndSession_clickHandler();
    paint(presenter, u"exit"_s);
    presenter.alert.removeComp();

    presenter.mainServer().drop();
    paint(presenter, u"connection-lost"_s);
}

INSTANTIATE_TEST_SUITE_P(Tablets, Screens,
                         testing::Values(QSize(1024, 768), QSize(1366, 1024), QSize(1280, 800),
                                         QSize(768, 1024)));

TEST(Touch, reachesTheWindowsOfTheClass)
{
    Typefaces::load();
    PlayedClass played;
    played.enterClass();
    Stage stage(played, {1024, 768});
    ClassroomPanels& panels = played.view->container()->panels;
    const auto text = [](const char* key) { return Texts::bundle().text(QString::fromLatin1(key)); };

    stage.tap(stage.find("text", text("maximize")));
    EXPECT_TRUE(panels.wbContainer.isMaximized());
    stage.tap(stage.find("text", text("restore")));
    EXPECT_FALSE(panels.wbContainer.isMaximized());

    stage.tap(stage.find("text", text("LMTTAttList")));
    LiteWindowBox& list = panels.attendeeListContainer;
    ASSERT_TRUE(list.isShown());
    const QRectF before = list.rectangle();
    const QPoint title = (before.topLeft() + QPointF(60, 15)).toPoint();
    QTest::mousePress(&stage, Qt::LeftButton, {}, title);
    QTest::mouseMove(&stage, title + QPoint(-100, 30));
    QTest::mouseRelease(&stage, Qt::LeftButton, {}, title + QPoint(-100, 30));
    EXPECT_EQ(list.rectangle(), before.translated(-100, 30));
    EXPECT_TRUE(list.isShown());

    stage.tap({100, 600}); // beside it
    EXPECT_FALSE(list.isShown());
}

TEST(Touch, answersAnOfferWhileTheClassWaits)
{
    Typefaces::load();
    PlayedClass played(u"a"_s);
    played.enterClass(-60000);
    Stage stage(played, {1024, 768});
    played.mainServer().callClient(
        u"VideoAccessFromPresenter"_s,
        {Record{{u"clientID"_s, 7}, {u"controlType"_s, "video"}, {u"isTransferControl"_s, "true"}}, ""});
    stage.settle();
    stage.tap(stage.find("text", Texts::bundle().text(u"allowLabel"_s)));
    EXPECT_TRUE(played.mainServer().lastCall(u"TransferControl"_s));
    EXPECT_FALSE(played.view->acceptor()->state());
}

TEST(Touch, leavesTheClassWithoutAWordOfComplaint)
{
    Typefaces::load();
    complaints.clear();
    const auto before = qInstallMessageHandler(collect);
    for (const bool waits : {false, true}) {
        PlayedClass played(u"a"_s);
        played.enterClass(waits ? -60000 : 60000);
        Stage stage(played, {1024, 768});
        QObject::connect(played.view.get(), &VirtualClassView::left, &stage, [&stage] {
            stage.rootObject()->setProperty("played", QVariant::fromValue<VirtualClassView*>(nullptr));
        });
        stage.tap(stage.find("text", Texts::bundle().text(waits ? u"backLabel"_s : u"DVExitClass"_s)));
        if (!waits)
            stage.tap(stage.find("text", played.alert.firstLabel()));
        EXPECT_EQ(played.timesLeft, 1);
    }
    qInstallMessageHandler(before);
    EXPECT_TRUE(complaints.isEmpty()) << complaints.join(u'\n').toStdString();
}

TEST(Touch, extendsNothingWhileTheConnectionIsLost)
{
    Typefaces::load();
    PlayedClass played;
    played.enterClass();
    played.view->bar()->tapSessionTime();
    Stage stage(played, {1024, 768});
    const auto label = [](const char* key) { return Texts::bundle().text(QString::fromLatin1(key)); };
    const QPointF okButton = stage.find("text", label("okLabel"));
    played.mainServer().drop();
    stage.tap(okButton);
    EXPECT_TRUE(played.view->extendTime()->isOpen());
    stage.tap(stage.find("text", label("cancelLabel")));
    EXPECT_FALSE(played.view->extendTime()->isOpen());
}

TEST(Touch, showsTheUsersOwnSwitchesAsTheyStandWhileTheConnectionIsLost)
{
    Typefaces::load();
    FakeWindows fakes;
    PlayedClass played(u"a"_s, fakes.makers());
    played.enterClass();
    Stage stage(played, {1024, 768});
    const auto pictures = [&](const char* key) {
        const QString name = Texts::bundle().text(QString::fromLatin1(key));
        const auto* tool = findItem(stage.rootObject(), [&](const QQuickItem& each) {
            return each.property("text").toString() == name;
        });
        return tool ? tool->property("look").value<SkinLook>().pictures : QStringList();
    };
    const char* const switches[] = {"AVaudControls", "AVvidControls", "toolRaiseHand"};
    QList<QStringList> before, after;
    for (const char* key : switches)
        before.append(pictures(key));
    EXPECT_FALSE(before.contains(QStringList()));
    played.mainServer().drop();
    stage.settle();
    ASSERT_FALSE(played.view->bar()->isConnected());
    for (const char* key : switches)
        after.append(pictures(key));
    EXPECT_EQ(after, before);

    played.connect();
    played.join(60000);
    stage.settle();
    stage.tap(stage.find("text", Texts::bundle().text(u"toolRaiseHand"_s)));
    EXPECT_NE(pictures("toolRaiseHand"), before.last()) << "it is up, and can't be raised again at once";
}
