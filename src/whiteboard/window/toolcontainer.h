#pragma once

#include "base/events.h"
#include "shell/events.h"
#include "whiteboard/shapes/shapecontext.h"

#include <QColor>
#include <QObject>
#include <QtQml/qqmlregistration.h>

struct FreehandColorEvent
{
    static constexpr auto name = "freehandColorEvent";
};
struct FreehandLineSize
{
    static constexpr auto name = "freehandlinesize";
};

// The drawing tools: which one is in the hand, and the colour and width of the pen. Shapes and canvas read
// the tool where they share it; the whiteboard hears the events.
class ToolContainer final : public QObject, public EventTarget
{
    Q_OBJECT
    QML_ELEMENT
    QML_UNCREATABLE("the whiteboard has one")
    Q_PROPERTY(QString tool READ tool NOTIFY changed)
    Q_PROPERTY(bool isPen READ isPen NOTIFY changed)
    Q_PROPERTY(bool marksWithTaps READ marksWithTaps NOTIFY changed)
    Q_PROPERTY(bool enabled READ isEnabled NOTIFY changed)
    Q_PROPERTY(QColor color READ color NOTIFY changed)
    Q_PROPERTY(QList<QColor> palette READ palette CONSTANT)
    Q_PROPERTY(bool paletteOpen READ isPaletteOpen NOTIFY changed)
    Q_PROPERTY(int lineSize READ ToolLineSize NOTIFY changed)
    Q_PROPERTY(int thinnest READ thinnestLine CONSTANT)
    Q_PROPERTY(int thickest READ thickestLine CONSTANT)
    Q_PROPERTY(int tipSize READ tipSize NOTIFY changed)
    Q_PROPERTY(bool widthShown READ isWidthShown NOTIFY changed)
public:
    explicit ToolContainer(ShapeContext& context);

    QString tool() const { return m_context.ShapeToDraw; }
    bool isPen() const { return tool() == QLatin1StringView("freehand"); }
    bool marksWithTaps() const; // for everybody: a dot, an arrow, a shape that has gone
    bool isEnabled() const { return m_mayWrite && !m_isBlocked; }
    Q_INVOKABLE void toolChange(const QString& tool);
    void writing_changeHandler(bool mayWrite);
    void setBlocked(bool blocked);
    void toolChangedElsewhere() { emit changed(); }

    double ToolLineColor() const { return m_lineColor; }
    QColor color() const { return display::colour(m_lineColor); }
    QList<QColor> palette() const;
    bool isPaletteOpen() const { return m_paletteOpen; }
    Q_INVOKABLE void openPalette();
    Q_INVOKABLE void pickColor(int index);
    Q_INVOKABLE void closePopUps();

    // The width follows a finger that slides up and down. A tap shows it until the next one, to be set there.
    int ToolLineSize() const { return m_lineSize; }
    static int thinnestLine();
    static int thickestLine();
    int tipSize() const; // of the dot that shows the width
    bool isWidthShown() const { return m_widthShown; }
    Q_INVOKABLE void pressWidth(int y);
    Q_INVOKABLE void dragWidth(int y);
    Q_INVOKABLE void releaseWidth();
    Q_INVOKABLE void setWidth(int width);

signals:
    void changed();

private:
    void updateCursor();

    ShapeContext& m_context;
    bool m_mayWrite = false;
    bool m_isBlocked = false;
    double m_lineColor = 0;
    int m_lineSize = 2;
    bool m_paletteOpen = false;
    bool m_widthShown = false;
    bool m_wasWidthShown = false; // before the finger came down
    bool m_isSliding = false;
    int m_lastY = 0;
};
