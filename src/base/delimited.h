#pragma once

#include <QString>
#include <QStringList>

// Texts of several fields joined by "²": shared-object slots, log lines and much of what peers exchange.
// In a framed record the mark also stands before the first and after the last field: "²a²b²".
namespace delimited {

inline constexpr QChar mark{0x00B2};

QString join(const QStringList& fields);  // a²b
QString frame(const QStringList& fields); // ²a²b²

// What stands between the marks. People write some into texts; millions of them would only cost time and
// memory, and read as an empty record.
QStringList split(const QString& record);

// Free text must not break the record that carries it: the mark becomes a plain "2".
QString plain(QString text);
QString asPower(QString text); // where people calculate: "5²" becomes "5^2", and not 52

// Every element between marks; a framed record gives an empty first and last one, so that field n is element
// n. Elements past the end read as empty text: older peers send fewer fields.
class Fields
{
public:
    explicit Fields(const QString& record) : m_elements(split(record)) {}
    qsizetype count() const { return m_elements.size(); }
    QString text(qsizetype index) const { return m_elements.value(index); }
    // A text of somebody who let the mark into it, from its first element to before the next field's.
    QString text(qsizetype first, qsizetype end) const
    {
        return m_elements.mid(first, end - first).join(mark);
    }
    double number(qsizetype index, double fallback = 0) const;
    int integer(qsizetype index, int fallback = 0) const;
    bool flag(qsizetype index) const { return text(index) == QLatin1String("true"); }
    const QStringList& all() const { return m_elements; }

private:
    QStringList m_elements;
};

} // namespace delimited
