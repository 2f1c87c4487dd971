#pragma once

#include <QString>

// A name within a sentence, whatever alphabet it is written in. Without this a sentence that begins with a
// foreign name runs in the direction of the name, its full stop at the wrong end.
inline QString isolated(const QString& name) { return QChar(0x2068) + name.simplified() + QChar(0x2069); }

// A name that somebody else has written, no longer than anybody reads. Names stand in many places, and a long
// one, or one that mixes many alphabets, takes long to lay out.
QString readName(const QString& name);

// Marks above a letter pile up, and hundreds of them reach over what others have written. No language needs
// more than a few on one letter; the rest is dropped.
QString withoutPiles(const QString& text);
