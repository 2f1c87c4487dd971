#pragma once

#include <QByteArray>
#include <QHash>
#include <QString>
#include <memory>
#include <variant>
#include <vector>

class Value;
using ValueList = std::vector<Value>;

// One shared, ordered, mutable object, as the server sends them about users and controls. Copies are handles
// on the same object: components change it in place and send it on with the fields that they don't know.
class Record
{
public:
    Record();
    Record(std::initializer_list<std::pair<QString, Value>> fields);

    // Absent fields and fields of another kind give the fallback. Numbers read as text and decimal text as
    // number.
    QString text(QStringView key, const QString& fallback = {}) const;
    double number(QStringView key, double fallback = 0) const;
    int integer(QStringView key, int fallback = 0) const;
    bool flag(QStringView key, bool fallback = false) const; // true, "true" in any letter case
    Record record(QStringView key) const;                    // an empty new one when there is none
    const Value& value(QStringView key) const;               // undefined when absent
    bool contains(QStringView key) const;

    void set(QStringView key, Value value);
    void remove(QStringView key);
    void clear();

    qsizetype size() const;
    bool isEmpty() const { return size() == 0; }
    const QString& keyAt(qsizetype index) const;
    const Value& valueAt(qsizetype index) const;
    QStringList keys() const;

    Record copy() const; // a new object with the same values; records inside stay shared
    bool isSame(const Record& other) const { return m_data == other.m_data; }
    friend bool operator==(const Record& a, const Record& b); // the same fields in the same order

private:
    struct Data;
    qsizetype find(QStringView key) const;
    std::shared_ptr<Data> m_data;
};

struct Null
{
    bool operator==(const Null&) const = default;
};
struct Date
{
    double milliseconds = 0; // since 1970, UTC
    bool operator==(const Date&) const = default;
};
struct Xml
{
    QString text;
    bool operator==(const Xml&) const = default;
};

// What the media server's calls and shared objects carry.
class Value
{
public:
    Value() = default; // undefined
    Value(Null null) : m_data(null) {}
    Value(std::nullptr_t) : m_data(Null{}) {}
    Value(bool value) : m_data(value) {}
    Value(double value) : m_data(value) {}
    Value(int value) : m_data(double(value)) {}
    Value(qint64 value) : m_data(double(value)) {}
    Value(QString text) : m_data(std::move(text)) {}
    Value(QStringView text) : m_data(text.toString()) {}
    Value(const char* ascii) : m_data(QString::fromLatin1(ascii)) {}
    Value(Record record) : m_data(std::move(record)) {}
    Value(ValueList list) : m_data(std::move(list)) {}
    Value(QByteArray bytes) : m_data(std::move(bytes)) {}
    Value(Date date) : m_data(date) {}
    Value(Xml xml) : m_data(std::move(xml)) {}

    bool isUndefined() const { return m_data.index() == 0; }
    bool isNull() const { return holds<Null>(); }
    bool isNothing() const { return isUndefined() || isNull(); }
    template <class T>
    bool holds() const
    {
        return std::holds_alternative<T>(m_data);
    }
    template <class T>
    const T* get() const
    {
        return std::get_if<T>(&m_data);
    }

    QString toText(const QString& fallback = {}) const;
    double toNumber(double fallback = 0) const;
    int toInt(int fallback = 0) const;
    bool toFlag(bool fallback = false) const;
    Record toRecord() const;
    ValueList toList() const; // of a record its values: servers name the entries of some lists

    QString describe() const; // like JSON, for tests and logs
    bool operator==(const Value& other) const { return m_data == other.m_data; }

private:
    std::variant<std::monostate, Null, bool, double, QString, Record, ValueList, QByteArray, Date, Xml>
        m_data;
};

// Ids come as numbers or as decimal text and are equal by value. Nothing equals nothing.
bool sameId(const Value& a, const Value& b);
