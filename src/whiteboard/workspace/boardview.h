#pragma once

#include <QPointF>
#include <QSizeF>
#include <QString>
#include <functional>
#include <utility>

// The frame through which the canvas is seen.
struct BoardView
{
    // Who brought it where it is: the class, what others draw, or this user himself.
    enum Mover { Class, Others, User };
    Mover movedBy = Class;

    QString name = QStringLiteral("content_0"); // "content_" and the tab's id: the parent in every record
    QPointF scrollPosition;
    QSizeF size;
    QSizeF contentSize;

    void scrollTo(QPointF position, Mover mover)
    {
        scrollPosition = position;
        movedBy = mover;
        if (onScroll)
            onScroll();
    }
    void resizeContent(QSizeF size)
    {
        if (std::exchange(contentSize, size) != size && onResize)
            onResize();
    }
    std::function<bool()> mayBeLed = [] { return true; }; // by what others draw
    std::function<void()> onScroll;                       // it was moved from here
    std::function<void()> onResize;                       // of the content
};
