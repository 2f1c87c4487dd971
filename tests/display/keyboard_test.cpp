#include "display/treeitem.h"

#include "figures.h"

#include <QQuickWindow>
#include <QTest>
#include <gmock/gmock.h>

using namespace display;
using testing::ElementsAre;

namespace {

// Takes text, and the focus when it is pressed.
struct Writer : Node, TextInput
{
    using Node::Node;
    QString text;

    TextInput* textInput() override { return this; }
    void inputMethod(const QInputMethodEvent& event) override { text += event.commitString(); }
    QVariant inputMethodQuery(Qt::InputMethodQuery query, const QVariant& argument) const override
    {
        if (query == Qt::ImCursorPosition)
            return argument;
        return query == Qt::ImCursorRectangle ? QVariant(QRectF(5, 5, 1, 10)) : QVariant();
    }
};

// A board with a writer and a plain shape on it, and a log of what each of them hears.
struct Keys : testing::Test
{
    QQuickWindow window;
    QQuickItem* other = new QQuickItem(window.contentItem());
    TreeItem* item = new TreeItem(window.contentItem());
    NodePtr root = blockNode("board", {0, 0, 200, 150}, Qt::white);
    std::shared_ptr<Writer> writer = std::make_shared<Writer>("writer");
    NodePtr shape = blockNode("shape", {0, 0, 40, 40});
    std::vector<std::string> heard;
    Qt::Key used = Qt::Key_Delete;
    Lifetime life;

    Keys()
    {
        window.resize(200, 150);
        item->setSize({200, 150});
        writer->draw(block({0, 0, 40, 40}));
        writer->setPosition({100, 20});
        root->add(shape);
        root->add(writer);
        for (const NodePtr& node : {root, shape, NodePtr(writer)}) {
            node->on<KeyPressed>(life, [this, name = node->name().toStdString()](const KeyPressed& event) {
                heard.push_back(name + ' ' + QKeySequence(event.key).toString().toStdString());
                if (event.key == used)
                    event.stop();
            });
            node->on<FocusGained>(
                life, [this, name = node->name().toStdString()] { heard.push_back(name + " focused"); });
            node->on<FocusLost>(
                life, [this, name = node->name().toStdString()] { heard.push_back(name + " left"); });
        }
        writer->on<PointerPressed>(life, [this](const PointerPressed& event) {
            takeFocus(*writer);
            event.stop();
        });
        item->setTree({root});
        window.show();
        window.requestActivate();
        EXPECT_TRUE(QTest::qWaitForWindowActive(&window));
    }
    void tap(int x, int y) { QTest::mouseClick(&window, Qt::LeftButton, {}, {x, y}); }
    std::vector<std::string> take() { return std::exchange(heard, {}); }
    bool type(Qt::Key key)
    {
        QKeyEvent event(QEvent::KeyPress, key, {});
        event.ignore();
        QCoreApplication::sendEvent(&window, &event);
        return event.isAccepted();
    }
};

} // namespace

TEST_F(Keys, goToTheFocusedNodeAndRiseFromThere)
{
    tap(110, 30);
    EXPECT_TRUE(type(Qt::Key_Delete));
    EXPECT_FALSE(type(Qt::Key_Back));
    EXPECT_THAT(take(), ElementsAre("writer focused", "writer Del", "writer Back", "board Back"));
    tap(10, 10);
    type(Qt::Key_Back);
    EXPECT_THAT(take(), ElementsAre("writer left", "board Back"));
    tap(110, 30);
    root->remove(*writer);
    take();
    type(Qt::Key_Back);
    EXPECT_THAT(take(), ElementsAre("board Back"));
}

TEST_F(Keys, thatNobodyElseUsesComeToTheBoardThatIsSeen)
{
    other->forceActiveFocus();
    EXPECT_TRUE(type(Qt::Key_Delete));
    EXPECT_THAT(take(), ElementsAre("board Del"));
    EXPECT_FALSE(type(Qt::Key_Back));
    take();

    for (QQuickItem* focused : {other, static_cast<QQuickItem*>(item)}) {
        focused->forceActiveFocus();
        item->setVisible(false);
        EXPECT_FALSE(type(Qt::Key_Delete));
        item->setVisible(true);
    }
    other->setFlag(QQuickItem::ItemAcceptsInputMethod); // a field for text
    other->forceActiveFocus();
    EXPECT_FALSE(type(Qt::Key_Delete));
    EXPECT_THAT(take(), testing::IsEmpty());
}

// His field may be switched off or go while he writes, and the keyboard may come back here by itself.
TEST_F(Keys, ofWhoeverWroteElsewhereComeBackOnlyWhenHeTouchesTheBoard)
{
    const struct
    {
        const char* name;
        std::function<void(QQuickItem* field)> event;
    } rows[] = {
        {"gives up the keyboard", [](QQuickItem* field) { field->setFocus(false); }},
        {"is switched off", [](QQuickItem* field) { field->setEnabled(false); }},
        {"goes", [](QQuickItem* field) { delete field; }},
        {"hands the keyboard to the board", [this](QQuickItem*) { item->forceActiveFocus(); }},
    };
    for (const auto& row : rows) {
        SCOPED_TRACE(row.name);
        tap(110, 30);
        auto* const field = new QQuickItem(window.contentItem());
        field->setFlag(QQuickItem::ItemAcceptsInputMethod);
        field->forceActiveFocus();
        row.event(field);
        take();
        EXPECT_FALSE(type(Qt::Key_Delete));
        EXPECT_NE(window.focusObject(), item);
        EXPECT_THAT(take(), testing::IsEmpty());
        tap(110, 30);
        EXPECT_TRUE(type(Qt::Key_Delete));
        EXPECT_THAT(take(), ElementsAre("writer focused", "writer Del"));
    }
}

TEST_F(Keys, leaveAFocusedNodeWhileAnotherItemHasThem)
{
    tap(110, 30);
    other->forceActiveFocus();
    item->forceActiveFocus();
    EXPECT_THAT(take(), ElementsAre("writer focused", "writer left", "writer focused"));
}

TEST_F(Keys, letInputMethodsWriteIntoTheFocusedNode)
{
    const auto accepts = [&] { return item->inputMethodQuery(Qt::ImEnabled).toBool(); };
    EXPECT_FALSE(accepts());
    tap(110, 30);
    EXPECT_TRUE(accepts());
    QInputMethodEvent event;
    event.setCommitString(QStringLiteral("é"));
    QCoreApplication::sendEvent(window.focusObject(), &event);
    EXPECT_EQ(writer->text, QStringLiteral("é"));

    item->setContentX(20);
    root->setScale(2, 2);
    EXPECT_EQ(item->inputMethodQuery(Qt::ImCursorRectangle).toRectF(), QRectF(190, 50, 2, 20));
    EXPECT_EQ(item->inputMethodQuery(Qt::ImCursorPosition, QPointF(190, 50)).toPointF(), QPointF(5, 5));

    root->remove(*writer);
    window.grabWindow();
    EXPECT_FALSE(accepts());
}
