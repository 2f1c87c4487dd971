#include "device/filestores.h"

#include "device/sealing.h"
#include "device/wholefile.h"

#include <QCborArray>
#include <QCborMap>
#include <QCborValue>
#include <QDir>
#include <QUrl>

namespace {

QCborValue toCbor(const Value& value, int depth = 0)
{
    if (value.isUndefined() || depth > 16)
        return QCborValue(QCborValue::Undefined);
    if (const auto* text = value.get<QString>())
        return *text;
    if (const auto* flag = value.get<bool>())
        return *flag;
    if (const auto* number = value.get<double>())
        return *number;
    if (const auto* bytes = value.get<QByteArray>())
        return *bytes;
    if (const auto* list = value.get<ValueList>()) {
        QCborArray array;
        for (const auto& item : *list)
            array.append(toCbor(item, depth + 1));
        return array;
    }
    if (const auto* record = value.get<Record>()) {
        QCborMap map;
        for (qsizetype i = 0; i < record->size(); ++i)
            map.insert(record->keyAt(i), toCbor(record->valueAt(i), depth + 1));
        return map;
    }
    return QCborValue(nullptr);
}

Value fromCbor(const QCborValue& cbor)
{
    if (cbor.isString())
        return cbor.toString();
    if (cbor.isBool())
        return cbor.toBool();
    if (cbor.isInteger() || cbor.isDouble())
        return cbor.toDouble();
    if (cbor.isByteArray())
        return cbor.toByteArray();
    if (cbor.isArray()) {
        ValueList list;
        for (const auto& item : cbor.toArray())
            list.push_back(fromCbor(item));
        return list;
    }
    if (cbor.isMap()) {
        Record record;
        for (const auto& field : cbor.toMap())
            record.set(field.first.toString(), fromCbor(field.second));
        return record;
    }
    return cbor.isNull() ? Value(nullptr) : Value();
}

} // namespace

class FileStores::File final : public LocalStore
{
public:
    // Without a path it lasts as long as the program.
    File(const QString& path, const QByteArray& key) : m_path(path), m_key(key)
    {
        QFile file(path);
        if (path.isEmpty() || !file.open(QIODevice::ReadOnly))
            return;
        const QByteArray bytes = file.readAll();
        m_content =
            fromCbor(QCborValue::fromCbor(key.isEmpty() ? bytes : sealing::open(bytes, key))).toRecord();
    }

    Value value(const QString& key) const override { return m_content.value(key); }
    QStringList keys() const override { return m_content.keys(); }
    void set(const QString& key, const Value& value) override
    {
        m_content.set(key, value);
        write();
    }
    void remove(const QString& key) override
    {
        m_content.remove(key);
        write();
    }
    void clear() override
    {
        m_content.clear();
        write();
    }

private:
    void write()
    {
        if (m_path.isEmpty())
            return;
        const QByteArray bytes = toCbor(m_content).toCbor();
        writeWhole(m_path, m_key.isEmpty() ? bytes : sealing::seal(bytes, m_key), forThisUserOnly);
    }

    QString m_path;
    QByteArray m_key;
    Record m_content;
};

FileStores::FileStores(const QString& folder, const QByteArray& key) : m_folder(folder), m_key(key)
{
    QDir().mkpath(folder);
    // The mark by which backup programs know what to leave out.
    QFile mark(QDir(folder).filePath(QStringLiteral("CACHEDIR.TAG")));
    if (mark.open(QIODevice::WriteOnly | QIODevice::NewOnly))
        mark.write("Signature: 8a477f597d28d172789f06886806bc55\n");
}

FileStores::~FileStores() = default;

LocalStore& FileStores::store(const QString& name, bool secret)
{
    auto& file = m_files[{name, secret}];
    if (!file) {
        const QString path = QDir(m_folder).filePath(
            QString::fromLatin1(QUrl::toPercentEncoding(name, {}, ".")) + (secret ? ".sealed" : ".store"));
        const bool isLocked = secret && m_key.isEmpty();
        file = std::make_unique<File>(isLocked ? QString() : path, secret ? m_key : QByteArray());
    }
    return *file;
}
