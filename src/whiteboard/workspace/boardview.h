#pragma once

#include <QPointF>
#include <QSizeF>
#include <QString>
#include <functional>

// The frame through which the canvas is seen.
struct BoardView
{
    QString name = QStringLiteral("content_0"); // "content_" and the tab's id: the parent in every record
    QPointF scrollPosition;
    QSizeF size;
    QSizeF contentSize;

    void scrollTo(QPointF position)
    {
        scrollPosition = position;
        if (onScroll)
            onScroll();
    }
    std::function<void()> onScroll; // the canvas moved it
};
