#pragma once

#include <QSet>
#include <QString>

// A letter of each script that there is, most of which no font has.
inline QString letterOfEachScript()
{
    QString text;
    QSet<QChar::Script> scripts;
    for (char32_t letter = 0; letter < 0x20000; ++letter) {
        const auto script = QChar::script(letter);
        if (!QChar::isLetter(letter) || scripts.contains(script))
            continue;
        scripts.insert(script);
        text += QString::fromUcs4(&letter, 1);
    }
    return text;
}
