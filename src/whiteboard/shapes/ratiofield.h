#pragma once

#include <QStringView>

// The ratio string of a record: fields joined by "~&~". The first four are the corners of the box relative to
// the canvas; what follows depends on the kind of shape.
QStringView ratioField(QStringView ratios, int index); // null when there are fewer fields

// A proportion of a figure. Records of peers may lack it or hold nonsense; then it is what a new shape has.
double readProportion(QStringView ratios, int index, double ofNewShape);
