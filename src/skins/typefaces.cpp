#include "skins/typefaces.h"

#include "display/writable.h"

#include <QDirIterator>
#include <QFontDatabase>
#include <QFontMetricsF>
#include <QGuiApplication>
#include <algorithm>

using namespace Qt::StringLiterals;

namespace {

bool isWritable(char32_t letter) { return display::isWritable(QChar::script(letter)); }

QString withBoxes(const QList<uint>& letters)
{
    QString shown;
    for (const char32_t letter : letters) {
        if (isWritable(letter))
            shown += QString::fromUcs4(&letter, 1);
        else if (!QChar::isMark(letter))
            shown += u'□';
    }
    return shown;
}

} // namespace

Typefaces::Typefaces(QObject* parent) : QObject(parent) { load(); }

void Typefaces::load()
{
    static const bool loaded = [] {
        for (QDirIterator fonts(u":/typefaces"_s); fonts.hasNext();)
            QFontDatabase::addApplicationFont(fonts.next());
        QFont::insertSubstitutions(text(), {u"Noto Sans Arabic UI"_s});
        QFont plain(text());
        plain.setPixelSize(16);
        QGuiApplication::setFont(plain);
        return true;
    }();
    Q_UNUSED(loaded);
}

QString Typefaces::shown(const QString& words, const QFont& font, int)
{
    const auto letters = words.toUcs4();
    // Looks at all of them, so that the whole text is there next time.
    const auto missing =
        std::ranges::count_if(letters, [&](char32_t letter) { return !isFound(font, letter); });
    if (missing > 0)
        return u"…"_s;
    return std::ranges::all_of(letters, isWritable) ? words : withBoxes(letters);
}

bool Typefaces::isFound(const QFont& font, char32_t letter)
{
    const QChar::Script script = QChar::script(letter);
    if (script <= QChar::Script_Cyrillic || !isWritable(letter)) // the own font has them, or none
        return true;
    const auto [known, isNew] = m_scripts[font].try_emplace(script, false);
    if (isNew) {
        m_searches.push_back({font, letter, known->second});
        search();
    }
    return known->second;
}

void Typefaces::search()
{
    constexpr int inOneTurn = 6; // more than one honest text needs
    while (!m_searches.empty() && m_searched < inOneTurn) {
        if (m_searched++ == 0)
            QMetaObject::invokeMethod(this, &Typefaces::goOn, Qt::QueuedConnection);
        const Search next = m_searches.front();
        m_searches.pop_front();
        QFontMetricsF(next.font).horizontalAdvance(QString::fromUcs4(&next.letter, 1));
        next.isDone = true;
    }
}

void Typefaces::goOn()
{
    m_searched = 0;
    if (m_searches.empty())
        return;
    search();
    ++m_turn;
    emit turned();
}
