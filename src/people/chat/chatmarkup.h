#pragma once

#include "text/flow.h"

// Messages travel as formatted text. This client writes one plain paragraph; others write links and pictures
// of smileys too.
namespace people {

QString markupOf(const QString& typed);

// Characters of one message that are laid out, whatever somebody's client sends.
constexpr qsizetype longestText = 5000;

// What the reader sees: smileys as characters, and of a link the address where it leads.
text::Flow convertIntoFlow(QStringView markup);
// The same of one message without its looks. Nothing in it is ever taken for markup again.
QString convertIntoPlainText(QStringView markup);

} // namespace people
