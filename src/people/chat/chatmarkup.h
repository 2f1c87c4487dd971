#pragma once

#include <QString>

// Messages travel as markup. This client writes one paragraph; others write links and pictures of smileys
// too.
namespace people {

QString markupOf(const QString& typed);
QString convertSplChactersToSend(QString text);

// What the reader sees. Nothing in it is ever taken for markup again.
QString convertIntoPlainText(QStringView markup);

} // namespace people
