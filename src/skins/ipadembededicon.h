#pragma once

#include <QString>

// The pictures built into the program, by the names under which views and shapes ask for them. In QML:
// Picture { name: "btnErrorIcon" }.
namespace IPadEmbededIcon {

QString file(const QString& name); // vector drawing, for QSvgRenderer or an image reader

// The quality meter for a connection's latency in milliseconds.
QString meterFor(double latency);
// The icon of a whiteboard tab by its content's type: "wb", ".doc" …; empty when the type has none.
QString tabIconFor(const QString& contentType);
// The drawing of a smiley shape: "winkSmiley", "thumbUpSmiley" …; empty when there is no such smiley.
QString smileyFor(const QString& shapeType);

} // namespace IPadEmbededIcon
