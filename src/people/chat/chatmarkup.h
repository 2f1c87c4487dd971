#pragma once

#include "text/flow.h"

// Messages travel as formatted text. This client writes one plain paragraph; others write links and pictures
// of smileys too.
namespace people {

QString markupOf(const QString& typed);

// What the reader sees: smileys as characters, and of a link the address where it leads.
text::Flow convertIntoFlow(QStringView markup);
// The same without its looks. Nothing in it is ever taken for markup again.
QString convertIntoPlainText(QStringView markup);

} // namespace people
