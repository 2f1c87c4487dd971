#include "device/settings.h"

#include "base/numbers.h"

#include <QFile>

QString Settings::text(const QString& name, const QString& fallback) const
{
    const QString value = m_values.value(name);
    return value.isEmpty() ? fallback : value;
}

int Settings::number(const QString& name, int fallback) const { return readInt(text(name), fallback); }

bool Settings::flag(const QString& name) const { return text(name) == u"1" || text(name) == u"true"; }

bool Settings::load(const QString& file)
{
    QFile source(file);
    if (!source.open(QIODevice::ReadOnly | QIODevice::Text))
        return false;
    while (!source.atEnd()) {
        const QString line = QString::fromUtf8(source.readLine()).trimmed();
        const auto mark = line.indexOf(u'=');
        if (mark > 0 && !line.startsWith(u'#'))
            set(line.left(mark).trimmed(), line.mid(mark + 1).trimmed());
    }
    return true;
}
