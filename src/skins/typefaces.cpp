#include "skins/typefaces.h"

#include <QDirIterator>
#include <QFontDatabase>
#include <QGuiApplication>

using namespace Qt::StringLiterals;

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
