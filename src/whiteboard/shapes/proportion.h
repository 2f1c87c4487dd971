#pragma once

#include <QStringView>

// A proportion of a figure. Records of peers may lack it or hold nonsense; then it is what a new shape has.
double readProportion(QStringView ratios, int index, double ofNewShape);
