#pragma once

#include "base/events.h"

#include <QtQml/qqmlregistration.h>

// Presses on the title bar whose effect lies with the whiteboard.
struct AddWB
{
    static constexpr auto name = "addWB";
};
struct DeleteWB
{
    static constexpr auto name = "deleteWB";
};
struct UndoPressed
{
    static constexpr auto name = "btnUndo";
};
struct RedoPressed
{
    static constexpr auto name = "btnRedo";
};
struct TabListPressed
{
    static constexpr auto name = "hGpTablistNum";
    qreal x; // the middle of the button in the window
};

// What the title bar of the whiteboard offers: the name of the tab, tabs to list, add and delete, undo and
// redo.
class WhiteboardTitle : public QObject, public EventTarget
{
    Q_OBJECT
    QML_ELEMENT
    QML_UNCREATABLE("the whiteboard has one")
    Q_PROPERTY(QString titleText MEMBER titleText NOTIFY changed)
    Q_PROPERTY(QString contentIcon READ contentIcon NOTIFY changed)
    Q_PROPERTY(bool isUndoButtonSelected MEMBER isUndoButtonSelected NOTIFY changed)
    Q_PROPERTY(bool isRedoButtonSelected MEMBER isRedoButtonSelected NOTIFY changed)
    Q_PROPERTY(bool isTabButtonSelected MEMBER isTabButtonSelected NOTIFY changed)
    Q_PROPERTY(bool isTabListEnabled MEMBER isTabListEnabled NOTIFY changed)
    Q_PROPERTY(bool isDeleteEnabled MEMBER isDeleteEnabled NOTIFY changed)
    Q_PROPERTY(bool HasWritingControl MEMBER HasWritingControl NOTIFY changed)
    Q_PROPERTY(QString txtTablistNum MEMBER txtTablistNum NOTIFY changed)
public:
    // After changing one of these call update().
    QString titleText;
    bool isUndoButtonSelected = false; // there is something to undo, and this user may
    bool isRedoButtonSelected = false;
    bool isTabButtonSelected = false; // the list of tabs hangs open
    bool isTabListEnabled = false;
    bool isDeleteEnabled = false; // there are several tabs
    bool HasWritingControl = false;
    QString txtTablistNum = QStringLiteral("1");
    void update() { emit changed(); }

    const QString& contentIcon() const { return m_contentIcon; }
    void setContentType(const QString& type); // one without an icon leaves the last one
    static QString iconFor(const QString& type);

    Q_INVOKABLE void clickDelete() { raise<DeleteWB>(); }
    Q_INVOKABLE void clickAdd() { raise<AddWB>(); }
    Q_INVOKABLE void clickUndo() { raise<UndoPressed>(); }
    Q_INVOKABLE void clickRedo() { raise<RedoPressed>(); }
    Q_INVOKABLE void clickTabList(qreal x) { raise(TabListPressed{x}); }

signals:
    void changed();

private:
    QString m_contentIcon = QStringLiteral("dashboard");
};
