#pragma once

#include "base/events.h"
#include "base/scheduler.h"
#include "shell/events.h"

#include <QColor>
#include <QObject>
#include <QPointF>
#include <QtQml/qqmlregistration.h>

// The colours and the line width of a selected shape; for a rich text box also the style of its text. The
// panel changes no shape: whoever owns it does. No board has one yet: only the gallery shows it.
class PropertyContainer final : public QObject, public EventTarget
{
    Q_OBJECT
    QML_ELEMENT
    QML_UNCREATABLE("a board has one")
    Q_PROPERTY(QColor lineColor READ lineColor NOTIFY refreshed)
    Q_PROPERTY(QColor fillColor READ fillColor NOTIFY refreshed)
    Q_PROPERTY(int LineSize MEMBER LineSize NOTIFY refreshed)
    Q_PROPERTY(int Minimum MEMBER Minimum NOTIFY refreshed)
    Q_PROPERTY(int Maximum MEMBER Maximum NOTIFY refreshed)
    Q_PROPERTY(bool IsBold MEMBER IsBold NOTIFY refreshed)
    Q_PROPERTY(bool IsItalic MEMBER IsItalic NOTIFY refreshed)
    Q_PROPERTY(bool IsUnderLine MEMBER IsUnderLine NOTIFY refreshed)
    Q_PROPERTY(bool IsHighlighted MEMBER IsHighlighted NOTIFY refreshed)
    Q_PROPERTY(int BaseLineShift MEMBER BaseLineShift NOTIFY refreshed)
    Q_PROPERTY(bool ShowFillColor MEMBER ShowFillColor NOTIFY refreshed)
    Q_PROPERTY(bool ShowLineColor MEMBER ShowLineColor NOTIFY refreshed)
    Q_PROPERTY(bool ShowLineSize MEMBER ShowLineSize NOTIFY refreshed)
    Q_PROPERTY(bool ShowTextStyle MEMBER ShowTextStyle NOTIFY refreshed)
    Q_PROPERTY(bool EnableFillColor MEMBER EnableFillColor NOTIFY refreshed)
    Q_PROPERTY(bool EnableLineColor MEMBER EnableLineColor NOTIFY refreshed)
    Q_PROPERTY(bool EnableLineSize MEMBER EnableLineSize NOTIFY refreshed)
public:
    explicit PropertyContainer(Scheduler& scheduler) : m_scheduler(scheduler) {}

    // The owner writes these and calls refresh(). Colours are 0xRRGGBB, -1 for none.
    double LineColor = 0;
    double FillColor = 0;
    int LineSize = 0;
    int Minimum = 1;
    int Maximum = 80;
    bool IsBold = false;
    bool IsItalic = false;
    bool IsUnderLine = false;
    bool IsHighlighted = false;
    int BaseLineShift = 1; // 0 below the line, 1 on it, 2 above
    bool ShowFillColor = true;
    bool ShowLineColor = true;
    bool ShowLineSize = true;
    bool ShowTextStyle = true; // all six of them
    bool EnableFillColor = true;
    bool EnableLineColor = true;
    bool EnableLineSize = true;
    void refresh() { emit refreshed(); }

    void showFor(const QString& shapeType); // only what such a shape has
    void setDefaultIndex(int index);        // one of twenty colours for a new line

    // Where a picker belongs that the user asked for, and which colour he wants to pick.
    QString propertyName;
    QPointF globalPointForColorComponent;

    QColor lineColor() const;
    QColor fillColor() const;
    Q_INVOKABLE void tapFillColor(QPointF corner); // the box's, in the window
    Q_INVOKABLE void tapLineColor(QPointF corner);
    Q_INVOKABLE void changeLineSize(int size);
    Q_INVOKABLE void tapBold();
    Q_INVOKABLE void tapItalic();
    Q_INVOKABLE void tapUnderLine();
    Q_INVOKABLE void tapSuperScript() { shiftBaseLine(2); }
    Q_INVOKABLE void tapSubScript() { shiftBaseLine(0); }
    Q_INVOKABLE void tapHighlight();

signals:
    void refreshed();

private:
    void shiftBaseLine(int shift);

    Scheduler& m_scheduler;
    Timer m_defaultColour;
};
