#pragma once

#include <QImage>

// The pictures built into the program, by name. In QML: Picture { name: "btnErrorIcon" }.
namespace IPadEmbededIcon {

// Drawn once, 256 wide. Empty when there is no such picture.
QImage image(const QString& name);

// The picture of a smiley shape: "winkSmiley", "thumbUpSmiley" …; empty when there is no such smiley.
QString smileyFor(const QString& shapeType);

} // namespace IPadEmbededIcon
