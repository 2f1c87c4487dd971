#include "device/filestores.h"

#include "device/sealing.h"
#include "device/wholefile.h"

#include <QCborArray>
#include <QCborMap>
#include <QCborStreamReader>
#include <QCborStreamWriter>
#include <QDir>
#include <QMap>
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

// What changed since the whole was written, as it stands behind it in the file.
QByteArray changeOf(const QString& key, const Value& value)
{
    QCborArray change{key};
    if (!value.isUndefined())
        change.append(toCbor(value));
    return QCborValue(change).toCbor();
}

constexpr qint64 littleChanges = 16 << 10; // are never worth a new whole

} // namespace

// A whole, and behind it each change since then: a store grows with every class that its tablet has entered,
// and a change must not cost more for that. Secret ones stay small and are sealed as a whole.
class FileStores::File final : public LocalStore
{
public:
    File(FileStores& stores, const QString& path, bool isSecret)
        : m_stores(stores), m_path(path), m_isSecret(isSecret)
    {
        QFile file(path);
        if (!file.open(QIODevice::ReadOnly))
            return;
        QByteArray bytes = file.readAll();
        if (isSecret) {
            const QByteArray key = stores.key();
            m_isLocked = key.isEmpty();
            bytes = m_isLocked ? QByteArray() : sealing::open(bytes, key);
        }
        read(bytes);
    }

    Value value(const QString& key) const override { return m_content.value(key); }
    QStringList keys() const override { return m_content.keys(); }
    void set(const QString& key, const Value& value) override
    {
        m_content[key] = value;
        write(key, value);
    }
    void remove(const QString& key) override
    {
        if (m_content.remove(key) > 0)
            write(key, {});
    }
    void clear() override
    {
        m_content.clear();
        writeWhole();
    }
    void writeWhole()
    {
        if (m_isSecret) {
            writeSecret();
            return;
        }
        const QByteArray bytes = whole();
        m_wholeSize = m_size = ::writeWhole(m_path, bytes, forThisUserOnly) ? bytes.size() : 0;
    }

private:
    void read(const QByteArray& bytes)
    {
        qint64 end = 0;
        bool isCutOff = false;
        const auto next = [&] {
            QCborStreamReader reader(bytes.constData() + end, bytes.size() - end);
            const QCborValue item = QCborValue::fromCbor(reader); // or what there is of it
            isCutOff = reader.lastError() != QCborError::NoError;
            end += reader.currentOffset();
            return item;
        };
        for (const auto& [key, value] : next().toMap())
            m_content.insert(key.toString(), fromCbor(value));
        m_wholeSize = end;
        while (end < bytes.size()) {
            const QCborArray change = next().toArray();
            if (isCutOff || change.isEmpty())
                return; // the power went while it was written: with the next change all is written anew
            if (change.size() > 1)
                m_content[change.first().toString()] = fromCbor(change.at(1));
            else
                m_content.remove(change.first().toString());
        }
        m_size = end;
    }
    void write(const QString& key, const Value& value)
    {
        if (m_isSecret || m_size == 0 || m_size > 2 * m_wholeSize + littleChanges) {
            writeWhole();
            return;
        }
        const QByteArray change = changeOf(key, value);
        QFile file(m_path);
        if (file.open(QIODevice::ReadWrite | QIODevice::ExistingOnly) && file.size() == m_size &&
            file.seek(m_size) && file.write(change) == change.size() && file.flush()) {
            m_size += change.size();
            return;
        }
        writeWhole();
    }
    QByteArray whole() const
    {
        QByteArray bytes;
        QCborStreamWriter writer(&bytes);
        writer.startMap(quint64(m_content.size()));
        for (auto each = m_content.cbegin(); each != m_content.cend(); ++each) {
            writer.append(each.key());
            toCbor(each.value()).toCbor(writer);
        }
        writer.endMap();
        return bytes;
    }
    void writeSecret()
    {
        if (m_isLocked)
            return;
        if (m_content.isEmpty()) {
            QFile::remove(m_path);
            return;
        }
        if (!m_stores.m_key) {
            m_stores.writeSecretsSoon();
            return;
        }
        const QByteArray& key = *m_stores.m_key;
        // What it said before must not count again: it may name somebody who has signed out.
        if (!key.isEmpty() && !::writeWhole(m_path, sealing::seal(whole(), key), forThisUserOnly))
            QFile::remove(m_path);
    }

    FileStores& m_stores;
    QString m_path;
    bool m_isSecret;
    bool m_isLocked = false; // what is on the disk stays, and what is set lasts as long as the program
    QMap<QString, Value> m_content;
    qint64 m_wholeSize = 0, m_size = 0; // of the file; 0 asks for a new whole
};

FileStores::FileStores(const QString& folder, std::function<QByteArray()> loadKey)
    : m_folder(folder), m_loadKey(std::move(loadKey))
{
    QDir().mkpath(folder);
    // The mark by which backup programs know what to leave out.
    QFile mark(QDir(folder).filePath(QStringLiteral("CACHEDIR.TAG")));
    if (mark.open(QIODevice::WriteOnly | QIODevice::NewOnly))
        mark.write("Signature: 8a477f597d28d172789f06886806bc55\n");
    // Whoever has to be asked for it is asked before the first screen, and only if there is something to
    // read.
    if (!QDir(folder).entryList({QStringLiteral("*.sealed")}, QDir::Files).isEmpty())
        key();
}

FileStores::~FileStores() { writeSecrets(); }

const QByteArray& FileStores::key()
{
    if (!m_key)
        m_key = m_loadKey();
    return *m_key;
}

// To get the key the user may have to be asked, and whoever remembers something is in the middle of it.
void FileStores::writeSecretsSoon()
{
    if (std::exchange(m_hasSecretsToWrite, true))
        return;
    QMetaObject::invokeMethod(
        &m_life, [this] { writeSecrets(); }, Qt::QueuedConnection);
}

void FileStores::writeSecrets()
{
    if (!m_hasSecretsToWrite)
        return;
    key(); // events go on while the user is asked
    m_hasSecretsToWrite = false;
    for (const auto& [name, file] : m_files) {
        if (name.second)
            file->writeWhole();
    }
}

LocalStore& FileStores::store(const QString& name, bool secret)
{
    auto& file = m_files[{name, secret}];
    if (!file) {
        const QString path = QDir(m_folder).filePath(
            QString::fromLatin1(QUrl::toPercentEncoding(name, {}, ".")) + (secret ? ".sealed" : ".store"));
        file = std::make_unique<File>(*this, path, secret);
    }
    return *file;
}
