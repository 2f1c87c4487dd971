/*
 * Holds the user's texts as properties that QML can bind to. setLocale reads the English bundle,
 * lays the chosen locale over it and writes the result into the map, from which text() and
 * missingFile() read.
 */
#include "shell/texts.h"

#include <QFile>
#include <QQmlEngine>

using namespace Qt::StringLiterals;

namespace {

const QString english = u"en_Eng"_s;

// Lines of key=text; # begins a comment.
QHash<QString, QString> readBundle(const QString& locale)
{
    QHash<QString, QString> texts;
    QFile file(u":/texts/%1.txt"_s.arg(locale));
    if (!file.open(QIODevice::ReadOnly))
        return texts;
    for (const QString& line : QString::fromUtf8(file.readAll()).split(u'\n')) {
        // Only the first "=" divides: "a=b=c" gives key "a" and text "b=c". Lines without "=" or
        // with nothing before it are skipped, and blanks are kept.
        const auto mark = line.indexOf(u'=');
        if (mark > 0 && !line.startsWith(u'#'))
            texts.insert(line.left(mark), line.mid(mark + 1));
    }
    return texts;
}

} // namespace

// Reads the file-level constant `english`, so bundle() must not be called first from a static
// initialiser elsewhere.
Texts::Texts() : QQmlPropertyMap(this, nullptr) { setLocale(english); }

Texts& Texts::bundle()
{
    static Texts texts;
    return texts;
}

Texts* Texts::create(QQmlEngine*, QJSEngine*)
{
    // Without this the QML engine would take ownership of the singleton and delete an object with
    // static storage.
    QQmlEngine::setObjectOwnership(&bundle(), QQmlEngine::CppOwnership);
    return &bundle();
}

void Texts::setLocale(const QString& locale)
{
    if (m_locale == locale)
        return;
    m_locale = locale;
    QHash<QString, QString> texts = readBundle(english);
    // The locale's texts must come second, because insert overwrites equal keys; what it lacks
    // stays English.
    texts.insert(readBundle(locale));
    for (auto text = texts.cbegin(); text != texts.cend(); ++text)
        insert(text.key(), text.value());
}

QString Texts::text(const QString& key) const { return contains(key) ? value(key).toString() : key; }

QString Texts::missingFile(const QString& title, const QString& contact) const
{
    const QString problem = text(u"slideMissing"_s).arg(title);
    // The title is already filled in and is not passed through arg() again, so a "%1" in it stays
    // as typed.
    return contact.isEmpty() ? problem : problem + u' ' + text(u"contactAt"_s).arg(contact);
}
