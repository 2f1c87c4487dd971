#pragma once

#include "base/events.h"
#include "classroom/effect.h"
#include "classroom/litewindowboxevent.h"

#include <QObject>
#include <QRectF>
#include <QtQml/qqmlregistration.h>

// The frame of a window of the class: where it stands, how it is dragged, maximized and restored, and what
// its title bar offers. Whoever owns the window places it and answers the events; WindowFrame.qml shows it.
class LiteWindowBox : public QObject, public EventTarget
{
    Q_OBJECT
    QML_ELEMENT
    QML_UNCREATABLE("the classroom makes its windows")
    Q_PROPERTY(QRectF rectangle READ rectangle NOTIFY moved)
    Q_PROPERTY(qreal opacity READ opacity NOTIFY moved)
    Q_PROPERTY(bool shown READ isShown NOTIFY shownChanged)
    Q_PROPERTY(int order READ order NOTIFY orderChanged)
    Q_PROPERTY(bool maximized READ isMaximized NOTIFY stateChanged)
    Q_PROPERTY(bool toggleSelected READ isToggleSelected NOTIFY stateChanged)
    Q_PROPERTY(bool allowDrag MEMBER allowDrag NOTIFY changed)
    Q_PROPERTY(bool allowMaximize MEMBER allowMaximize NOTIFY changed)
    Q_PROPERTY(bool allowShadow MEMBER allowShadow NOTIFY changed)
    Q_PROPERTY(bool loaderVisible MEMBER loaderVisible NOTIFY changed)
    Q_PROPERTY(QString titleText MEMBER titleText NOTIFY changed)
    Q_PROPERTY(qreal topBarHeight MEMBER topBarHeight NOTIFY changed)
    Q_PROPERTY(bool tabListVisible MEMBER tabListVisible NOTIFY changed)
    Q_PROPERTY(bool undoRedoVisible MEMBER undoRedoVisible NOTIFY changed)
    Q_PROPERTY(bool isUndoButtonSelected MEMBER isUndoButtonSelected NOTIFY changed)
    Q_PROPERTY(bool isRedoButtonSelected MEMBER isRedoButtonSelected NOTIFY changed)
    Q_PROPERTY(bool isTabButtonSelected MEMBER isTabButtonSelected NOTIFY changed)
    Q_PROPERTY(bool isTabListEnabled MEMBER isTabListEnabled NOTIFY changed)
    Q_PROPERTY(bool isDeleteEnabled MEMBER isDeleteEnabled NOTIFY changed)
    Q_PROPERTY(bool HasWritingControl MEMBER HasWritingControl NOTIFY changed)
    Q_PROPERTY(QString txtTablistNum MEMBER txtTablistNum NOTIFY changed)
    Q_PROPERTY(QString contentIcon READ contentIcon NOTIFY changed)
public:
    explicit LiteWindowBox(Scheduler& scheduler, QObject* parent = nullptr);

    // What the owner decides. After changing one of these call update().
    bool allowDrag = true;
    bool allowMaximize = true;
    bool usePredefinedMethods = true; // the toggle moves the window itself; otherwise only the state changes
    bool allowShadow = false;
    bool loaderVisible = true; // until the window has its content
    QString titleText = QStringLiteral("Title");
    qreal topBarHeight = 20;
    QRectF onMaximize{0, 0, 640, 480};
    QRectF restoreCoordinates{0, 0, 400, 300};

    // The row of a window with tabs.
    bool tabListVisible = false;
    bool undoRedoVisible = false;
    bool isUndoButtonSelected = false; // there is something to undo, and this user may
    bool isRedoButtonSelected = false;
    bool isTabButtonSelected = false; // the list of tabs hangs open
    bool isTabListEnabled = false;
    bool isDeleteEnabled = true;
    bool HasWritingControl = false;
    QString txtTablistNum = QStringLiteral("1");
    void update() { emit changed(); }
    void setContentType(const QString& type); // one without an icon leaves the last one
    static QString iconFor(const QString& type);

    QString currentWindowState() const
    {
        return isMaximized() ? QStringLiteral("maximized") : QStringLiteral("normal");
    }
    bool isMaximized() const { return m_maximized; }
    bool isToggleSelected() const { return m_toggleSelected; }
    void selectToggle(bool on);
    QRectF rectangle() const { return m_rectangle; }
    qreal opacity() const { return m_opacity; }
    bool isShown() const { return m_shown; }
    int order() const { return m_order; }
    void setOrder(int order);
    const QString& contentIcon() const { return m_contentIcon; }

    void maximizeWindow(); // of a maximized window: restores it
    void restoreWindow();
    void place(const QRectF& rectangle); // at once, or as the new end of a move that is under way
    void setWindowX(qreal x) { setWindowXAndY(x, m_rectangle.y()); }
    void setWindowY(qreal y) { setWindowXAndY(m_rectangle.x(), y); }
    void setWindowXAndY(qreal x, qreal y);
    void setWindowWidth(qreal width) { setWindowWidthAndHeight(width, m_rectangle.height()); }
    void setWindowHeight(qreal height) { setWindowWidthAndHeight(m_rectangle.width(), height); }
    void setWindowWidthAndHeight(qreal width, qreal height);
    void fadeInEffect();
    void showWindowBox() { setShown(true); }
    void hideWindowBox() { setShown(false); }
    void setShown(bool shown);

    // The user's hand on the title bar; positions are those of the surroundings.
    Q_INVOKABLE void pressTitle(qreal x, qreal y);
    Q_INVOKABLE void dragTitle(qreal x, qreal y);
    Q_INVOKABLE void releaseTitle();
    Q_INVOKABLE void pressToggle();
    Q_INVOKABLE void clickToggle();
    Q_INVOKABLE void clickDelete() { raise<LiteWindowBoxEvent::DeleteWB>(); }
    Q_INVOKABLE void clickAdd() { raise<LiteWindowBoxEvent::AddWB>(); }
    Q_INVOKABLE void clickUndo() { raise<LiteWindowBoxEvent::UndoPressed>(); }
    Q_INVOKABLE void clickRedo() { raise<LiteWindowBoxEvent::RedoPressed>(); }
    Q_INVOKABLE void clickTabList(qreal x) { raise(LiteWindowBoxEvent::TabListPressed{x}); }

signals:
    void moved();
    void shownChanged();
    void orderChanged();
    void stateChanged();
    void changed();

private:
    bool canDrag() const { return allowDrag && !m_maximized; }
    void setState(bool maximized);
    void resizeEnded();
    void letGo();

    Scheduler& m_scheduler;
    QRectF m_rectangle{0, 0, 400, 300};
    qreal m_opacity = 1;
    bool m_shown = true;
    int m_order = 0;
    bool m_maximized = false;
    bool m_toggleSelected = false;
    QString m_contentIcon = QStringLiteral("dashboard");
    std::optional<QPointF> m_grip; // from the window's corner to the finger that drags it
    Effect m_move, m_resize, m_fade;
    Timer m_resizeEnd;
};
