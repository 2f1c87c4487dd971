#include "base/value.h"

#include "base/numbers.h"

#include <algorithm>
#include <cmath>
#include <limits>

using namespace Qt::StringLiterals;

namespace {

// Small records are searched in order; only large ones pay for an index.
constexpr qsizetype indexedFrom = 32;
const Value nothing;

} // namespace

struct Record::Data
{
    std::vector<std::pair<QString, Value>> fields;
    QHash<QString, qsizetype> index;

    void reindex()
    {
        index.clear();
        if (qsizetype(fields.size()) < indexedFrom)
            return;
        for (qsizetype i = 0; i < qsizetype(fields.size()); ++i)
            index.insert(fields[size_t(i)].first, i);
    }
};

Record::Record() : m_data(std::make_shared<Data>()) {}

Record::Record(std::initializer_list<std::pair<QString, Value>> fields) : Record()
{
    for (const auto& [key, value] : fields)
        set(key, value);
}

qsizetype Record::find(QStringView key) const
{
    if (!m_data->index.isEmpty())
        return m_data->index.value(key.toString(), -1);
    const auto& fields = m_data->fields;
    const auto found =
        std::find_if(fields.begin(), fields.end(), [&](const auto& f) { return f.first == key; });
    return found == fields.end() ? -1 : found - fields.begin();
}

const Value& Record::value(QStringView key) const
{
    const auto at = find(key);
    return at < 0 ? nothing : m_data->fields[size_t(at)].second;
}

QString Record::text(QStringView key, const QString& fallback) const { return value(key).toText(fallback); }
double Record::number(QStringView key, double fallback) const { return value(key).toNumber(fallback); }
int Record::integer(QStringView key, int fallback) const { return value(key).toInt(fallback); }
bool Record::flag(QStringView key, bool fallback) const { return value(key).toFlag(fallback); }
Record Record::record(QStringView key) const { return value(key).toRecord(); }
bool Record::contains(QStringView key) const { return find(key) >= 0; }

void Record::set(QStringView key, Value value)
{
    const auto at = find(key);
    if (at >= 0) {
        m_data->fields[size_t(at)].second = std::move(value);
        return;
    }
    m_data->fields.emplace_back(key.toString(), std::move(value));
    const auto size = qsizetype(m_data->fields.size());
    if (size == indexedFrom)
        m_data->reindex();
    else if (size > indexedFrom)
        m_data->index.insert(m_data->fields.back().first, size - 1);
}

void Record::remove(QStringView key)
{
    const auto at = find(key);
    if (at < 0)
        return;
    m_data->fields.erase(m_data->fields.begin() + at);
    m_data->reindex();
}

void Record::clear()
{
    m_data->fields.clear();
    m_data->index.clear();
}

qsizetype Record::size() const { return qsizetype(m_data->fields.size()); }
const QString& Record::keyAt(qsizetype index) const { return m_data->fields[size_t(index)].first; }
const Value& Record::valueAt(qsizetype index) const { return m_data->fields[size_t(index)].second; }

QStringList Record::keys() const
{
    QStringList keys;
    for (const auto& field : m_data->fields)
        keys.append(field.first);
    return keys;
}

Record Record::copy() const
{
    Record copy;
    *copy.m_data = *m_data;
    return copy;
}

bool operator==(const Record& a, const Record& b)
{
    return a.m_data == b.m_data || a.m_data->fields == b.m_data->fields;
}

QString Value::toText(const QString& fallback) const
{
    if (const auto* text = get<QString>())
        return *text;
    if (const auto* number = get<double>())
        return numberText(*number);
    if (const auto* flag = get<bool>())
        return *flag ? QStringLiteral("true") : QStringLiteral("false");
    if (const auto* xml = get<Xml>())
        return xml->text;
    return fallback;
}

double Value::toNumber(double fallback) const
{
    if (const auto* number = get<double>())
        return *number;
    if (const auto* text = get<QString>())
        return readNumber(*text).value_or(fallback);
    if (const auto* flag = get<bool>())
        return *flag ? 1 : 0;
    if (const auto* date = get<Date>())
        return date->milliseconds;
    return fallback;
}

int Value::toInt(int fallback) const
{
    return clampToInt(toNumber(std::numeric_limits<double>::quiet_NaN()), fallback);
}

bool Value::toFlag(bool fallback) const
{
    if (const auto* flag = get<bool>())
        return *flag;
    if (const auto* text = get<QString>())
        return text->compare(QLatin1String("true"), Qt::CaseInsensitive) == 0;
    if (const auto* number = get<double>())
        return *number != 0;
    return fallback;
}

Record Value::toRecord() const
{
    if (const auto* record = get<Record>())
        return *record;
    Record numbered; // some servers write their maps as arrays
    for (const Value& value : toList())
        numbered.set(QString::number(numbered.size()), value);
    return numbered;
}

ValueList Value::toList() const
{
    if (const auto* list = get<ValueList>())
        return *list;
    ValueList values;
    if (const auto* record = get<Record>()) {
        for (qsizetype i = 0; i < record->size(); ++i)
            values.push_back(record->valueAt(i));
    }
    return values;
}

namespace {

QString describeWithin(const Value& value, int depth)
{
    if (depth > 32)
        return QStringLiteral("…");
    if (value.isUndefined())
        return QStringLiteral("undefined");
    if (value.isNull())
        return QStringLiteral("null");
    if (const auto* text = value.get<QString>())
        return u'"' + *text + u'"';
    if (const auto* record = value.get<Record>()) {
        QStringList fields;
        for (qsizetype i = 0; i < record->size(); ++i)
            fields.append(record->keyAt(i) + u": "_s + describeWithin(record->valueAt(i), depth + 1));
        return u'{' + fields.join(u", "_s) + u'}';
    }
    if (const auto* list = value.get<ValueList>()) {
        QStringList items;
        for (const auto& item : *list)
            items.append(describeWithin(item, depth + 1));
        return u'[' + items.join(u", "_s) + u']';
    }
    if (const auto* bytes = value.get<QByteArray>())
        return u"bytes("_s + QString::fromLatin1(bytes->toHex()) + u')';
    return value.toText(numberText(value.toNumber()));
}

} // namespace

QString Value::describe() const { return describeWithin(*this, 0); }

bool sameId(const Value& a, const Value& b)
{
    const auto* x = a.get<double>();
    const auto* y = b.get<double>();
    if (x && y)
        return *x == *y;
    const QString left = a.toText(), right = b.toText();
    if (left.isEmpty() || right.isEmpty())
        return false;
    if (left == right)
        return true;
    const auto p = readNumber(left), q = readNumber(right);
    return p && q && *p == *q;
}
