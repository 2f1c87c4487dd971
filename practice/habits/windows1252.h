#pragma once

#include <QByteArray>
#include <QString>

namespace practice {

// An XML document in the letters that older servers write, under the declaration that they give it. What this
// set lacks is written by its number.
inline QByteArray inWindows1252(const QByteArray& document, const QByteArray& declaration)
{
    static const QString fromHere =
        QStringLiteral(u"€\x81‚ƒ„…†‡ˆ‰Š‹Œ\x8dŽ\x8f\x90‘’“”•–—˜™š›œ\x9džŸ"); // 0x80
    QByteArray bytes = declaration;
    const QString text = QString::fromUtf8(document);
    for (const uint letter : text.sliced(text.indexOf(QLatin1StringView("?>")) + 2).toUcs4()) {
        const qsizetype place = letter > 0xFF ? fromHere.indexOf(QChar(letter)) : -1;
        if (letter < 0x80 || (letter >= 0xA0 && letter <= 0xFF))
            bytes += char(letter);
        else if (place >= 0)
            bytes += char(0x80 + place);
        else
            bytes += "&#" + QByteArray::number(letter) + ';';
    }
    return bytes;
}

} // namespace practice
