#pragma once

#include <QSizeF>

// Measures that the classroom and its windows share.
namespace places {

constexpr qreal rightPanelWidth = 244; // videos and chat, beside the board
constexpr qreal boardWidth(const QSizeF& classroom) { return classroom.width() - rightPanelWidth - 6; }
constexpr QSizeF film(const QSizeF& classroom) // unless somebody has pushed the player aside
{
    return {boardWidth(classroom), 0.8 * classroom.height()};
}

} // namespace places
