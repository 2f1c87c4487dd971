#pragma once

#include "app/program.h"
#include "practice/machine/practiceplatform.h"
#include "skins/typefaces.h"

#include <QQmlApplicationEngine>
#include <QQmlComponent>
#include <QQuickItem>
#include <QQuickWindow>
#include <QTest>
#include <gtest/gtest.h>

// The whole client in its window, before the practice classroom.
class Tablet : public PracticePlatform
{
public:
    explicit Tablet(const QString& os = {})
    {
        device.os = os;
        Typefaces::load();
        program.start();
        views.addImportPath("qrc:/");
        // Animations run on the time of the wall, which stands still here.
        QQmlComponent look(&views);
        look.setData("import QtQml; import Classroom.Skins; QtObject { property QtObject theme: Theme }", {});
        const std::unique_ptr<QObject> holder(look.create());
        holder->property("theme").value<QObject*>()->setProperty("animated", false);
        views.setInitialProperties({{"program", QVariant::fromValue(&program)}});
        views.load(QUrl("qrc:/Classroom/App/Main.qml"));
        window = qobject_cast<QQuickWindow*>(views.rootObjects().value(0));
        EXPECT_TRUE(window);
        wait(1s);
    }

    void wait(Scheduler::Duration duration)
    {
        for (auto left = duration; left > 0ms; left -= 20ms) {
            time.advance(20ms);
            QCoreApplication::processEvents();
        }
        QCoreApplication::sendPostedEvents(nullptr, QEvent::DeferredDelete);
    }

    // What shows this text, or has it as its label.
    QQuickItem* find(const QString& text) const { return findBelow(window->contentItem(), text); }
    static QString text(const QString& key) { return Texts::bundle().text(key); }
    bool shows(const QString& text) const { return find(text) != nullptr; }
    void tap(const QString& text)
    {
        auto* item = find(text);
        ASSERT_TRUE(item) << "nothing on " << screen().toStdString() << " says " << text.toStdString();
        tap(item);
    }
    void tap(QQuickItem* item)
    {
        const QPoint middle = item->mapToScene({item->width() / 2, item->height() / 2}).toPoint();
        QTest::mouseClick(window, Qt::LeftButton, {}, middle);
        wait(200ms);
    }
    void press(Qt::Key key)
    {
        QTest::keyClick(window, key);
        wait(200ms);
    }
    // A finger that goes down here, moves and lets go without a swing.
    void drag(const QPoint& from, int down)
    {
        QTest::mousePress(window, Qt::LeftButton, {}, from);
        constexpr int steps = 20;
        for (int i = 1; i <= steps; ++i) {
            QTest::mouseMove(window, from + QPoint(0, down * i / steps));
            wait(20ms);
        }
        QTest::mouseRelease(window, Qt::LeftButton, {}, from + QPoint(0, down));
        wait(1s);
    }
    void type(const QString& text)
    {
        for (const QChar letter : text)
            QTest::keyClick(window, letter.toLatin1());
        wait(40ms);
    }
    // The system hands over the presenter's link, which only the class-link screen follows.
    void enterClass()
    {
        emit system.linkReceived("openclassroom-invites://" + room.presenterLink());
        wait(8s);
        ASSERT_EQ(screen(), "VirtualClassView");
        if (!program.alert()->isOpen())
            tap(text("okLabel")); // he is heard, so he is told about echo
    }
    QString screen() { return program.navigator()->activeView()->id; }

    Program program{platform};
    QQmlApplicationEngine views;
    QQuickWindow* window = nullptr;

private:
    static QQuickItem* findBelow(QQuickItem* item, const QString& text)
    {
        if (!item->isVisible() || item->opacity() == 0)
            return nullptr;
        const auto children = item->childItems();
        for (auto child = children.rbegin(); child != children.rend(); ++child) {
            if (auto* found = findBelow(*child, text))
                return found;
        }
        return item->property("text").toString() == text && item->isEnabled() ? item : nullptr;
    }
};
