#pragma once

#include <QString>

// Messages travel as formatted text. This client writes one plain paragraph; others write links and pictures
// of smileys too.
namespace people {

QString markupOf(const QString& typed);

// What the reader sees. Nothing in it is ever taken for markup again.
QString convertIntoPlainText(QStringView markup);

} // namespace people
