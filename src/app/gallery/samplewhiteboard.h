#pragma once

#include "frame/litewindowbox.h"
#include "practice/board/memoryclass.h"
#include "practice/server/practiceroom.h"
#include "whiteboard/window/propertycontainer.h"
#include "whiteboard/window/whiteboardwindow.h"

// A whiteboard in a class of its own, for samples that show one. Import Classroom.Samples.
class SampleWhiteboard : public QObject
{
    Q_OBJECT
    Q_PROPERTY(WhiteboardWindow* window READ window CONSTANT)
    Q_PROPERTY(LiteWindowBox* frame READ frame CONSTANT)
public:
    SampleWhiteboard();

    WhiteboardWindow* window() { return &m_window; }
    LiteWindowBox* frame() { return &m_frame; }
    Q_INVOKABLE void resize(double width, double height) { m_frame.place({0, 0, width, height}); }
    Q_INVOKABLE void lesson();    // some strokes, as after a few minutes
    Q_INVOKABLE void everyKind(); // one shape of each
    Q_INVOKABLE void addTabs();
    Q_INVOKABLE void texts();                                       // one is being written
    Q_INVOKABLE void openFile(const QString& title, int slide = 0); // of the practice library

private:
    void write(const QString& type, QRectF box, const QString& text);
    void draw(const std::vector<QPointF>& points, int colour, int size);

    practice::MemoryClass m_class;
    practice::PracticeRoom m_room{m_class.time}; // where slides and pages come from
    LiteWindowBox m_frame{m_class.time};
    WhiteboardWindow m_window;
};

// The panel as it looks for a shape of some type.
class SampleProperties : public QObject
{
    Q_OBJECT
    Q_PROPERTY(PropertyContainer* panel READ panel CONSTANT)
public:
    PropertyContainer* panel() { return &m_panel; }
    Q_INVOKABLE void show(const QString& shapeType);

private:
    ManualScheduler m_time;
    PropertyContainer m_panel{m_time};
};
