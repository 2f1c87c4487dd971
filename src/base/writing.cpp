#include "base/writing.h"

#include <QSet>

QString readName(const QString& name)
{
    constexpr qsizetype longest = 200;
    constexpr qsizetype mostScripts = 6; // Japanese alone has three, and Latin letters among them
    QSet<QChar::Script> scripts;
    for (qsizetype at = 0; at < name.size();) {
        const bool isPair = name[at].isHighSurrogate() && at + 1 < name.size();
        const char32_t letter =
            isPair ? QChar::surrogateToUcs4(name[at], name[at + 1]) : char32_t(name[at].unicode());
        const qsizetype end = at + (isPair ? 2 : 1);
        if (const auto script = QChar::script(letter); script > QChar::Script_Common)
            scripts.insert(script);
        if (end > longest || scripts.size() > mostScripts)
            return withoutPiles(name.left(at));
        at = end;
    }
    return withoutPiles(name);
}

QString withoutPiles(const QString& text)
{
    constexpr int most = 8;
    QString kept;
    kept.reserve(text.size());
    int marks = 0;
    for (const char32_t letter : text.toUcs4()) {
        const auto kind = QChar::category(letter);
        if (kind == QChar::Mark_NonSpacing || kind == QChar::Mark_Enclosing)
            ++marks;
        else if (kind != QChar::Other_Format) // nobody sees those
            marks = 0;
        if (marks <= most)
            kept += QChar::fromUcs4(letter);
    }
    return kept;
}
