#pragma once

#include <QString>

class ClassTime;

// Which of two records of a layout is the newer one, by the names of their slots. A slot is called after the
// time of the class at which it was written; what can't be such a time counts as older, sorted as text.
QString newerSlot(const QString& one, const QString& other, const ClassTime& now);
