#include "base/delimited.h"

#include "base/numbers.h"

using namespace Qt::StringLiterals;

namespace delimited {

QString join(const QStringList& fields) { return fields.join(mark); }

QString frame(const QStringList& fields) { return mark + fields.join(mark) + mark; }

QStringList split(const QString& record)
{
    constexpr qsizetype mostMarks = 10'000;
    return record.count(mark) > mostMarks ? QStringList{QString()} : record.split(mark);
}

QString plain(QString text) { return text.replace(mark, u'2'); }

QString asPower(QString text) { return text.replace(mark, "^2"_L1); }

double Fields::number(qsizetype index, double fallback) const
{
    return readNumber(text(index)).value_or(fallback);
}

int Fields::integer(qsizetype index, int fallback) const { return readInt(text(index), fallback); }

} // namespace delimited
