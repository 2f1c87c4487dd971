/*
 * Computes where the cameras stand, either in a grid of equal cells or as one large tile with a
 * strip of small ones, by plain arithmetic on the given area and without any state.
 */
#include "recording/voices/tilelayout.h"

namespace recording {

namespace {

constexpr double frame = 5;
constexpr double spacing = 6;
constexpr double spareOfCell = 5;
constexpr QSizeF smallTile(120, 90);

QSizeF fitted(QSizeF area, int columns, QSizeF cell, bool isWide)
{
    const double ratio = isWide ? 16. / 9 : 4. / 3;
    const double widthAtFullHeight = cell.height() * ratio;
    // Full height is taken if the cell is over 20 wider than it is high and the columns still fit
    // side by side; otherwise the tile gets the full width.
    const bool fillsHeight =
        cell.width() - 80 > cell.height() - 60 && columns * widthAtFullHeight + spacing <= area.width();
    return fillsHeight ? QSizeF(widthAtFullHeight, cell.height())
                       : QSizeF(cell.width(), cell.width() / ratio);
}

} // namespace

std::vector<QRectF> tileLayout(int count, QSizeF area, bool isWide)
{
    const QSizeF grid = area - QSizeF(2 * frame, 2 * frame);
    const int columns = count > 1 ? 2 : 1;
    // Rounded up: 3 cameras need (3 + 1) / 2 = 2 rows. With 0 cameras the loop, which divides by
    // rows, does not run.
    const int rows = (count + columns - 1) / columns;
    std::vector<QRectF> tiles;
    for (int i = 0; i < count; ++i) {
        // Three cameras in 650 by 490 get cells of 315 by 235, and at 4:3 tiles of about 313 by
        // 235.
        const QSizeF cell(grid.width() / columns - spareOfCell, grid.height() / rows - spareOfCell);
        QRectF tile({}, fitted(grid, columns, cell, isWide));
        tile.moveCenter({frame + (i % columns) * (cell.width() + spacing) + cell.width() / 2,
                         frame + (i / columns) * (cell.height() + spacing) + cell.height() / 2});
        tiles.push_back(tile);
    }
    return tiles;
}

QRectF bigTile(QSizeF area, bool hasStrip)
{
    return {0, 0, area.width() - (hasStrip ? smallTile.width() + spacing : 0), area.height()};
}

QRectF stripTile(int index, QSizeF area)
{
    return {QPointF(area.width() - smallTile.width(), index * (smallTile.height() + spacing)), smallTile};
}

} // namespace recording
