#include "drawing/shaperecord.h"

#include "base/delimited.h"
#include "base/numbers.h"

#include <cmath>

using namespace Qt::StringLiterals;

namespace {

constexpr int fieldCount = 15;
constexpr int textField = 8;

// The elements of the record, field n at place n, whatever the text in the middle holds.
std::optional<QStringList> split(const QString& text, int fieldsBehindRecord)
{
    QStringList elements = delimited::split(text);
    if (elements.size() == 1 || !elements.front().isEmpty())
        return {};
    const qsizetype expected = 1 + fieldCount + fieldsBehindRecord + 1;
    const qsizetype surplus = elements.size() - expected;
    if (surplus > 0) {
        const QString whole = elements.mid(textField, surplus + 1).join(delimited::mark);
        elements.remove(textField, surplus);
        elements[textField] = whole;
    }
    while (elements.size() < expected)
        elements.append(QString());
    return elements;
}

void read(ShapeRecord& record, const QStringList& fields)
{
    record.userId = fields[1];
    record.parentId = fields[2];
    record.index = readUnsigned(fields[3]);
    record.type = fields[4];
    record.uniqueName = fields[5];
    record.start = fields[6];
    record.end = fields[7];
    record.shapeRatios = fields[textField];
    record.rotation = readNumber(fields[9]).value_or(0);
    record.lineSize = readUnsigned(fields[10]);
    record.lineColor = readNumber(fields[11]).value_or(0);
    record.fillColor = readNumber(fields[12]).value_or(-1);
    record.groupName = fields[13];
    record.members = fields[14];
    record.deleted = fields[15];
}

} // namespace

// Markup has a way to write the mark, so the reader sees what was typed; other texts have none.
ShapeRecord asWritten(ShapeRecord record)
{
    QString& text = record.shapeRatios;
    text = record.type == "text"_L1 ? text.replace(delimited::mark, u"&#178;"_s) : delimited::asPower(text);
    return record;
}

QString writeRecord(const ShapeRecord& record)
{
    return delimited::frame({record.userId, record.parentId, QString::number(record.index), record.type,
                             record.uniqueName, record.start, record.end, asWritten(record).shapeRatios,
                             numberText(record.rotation), QString::number(record.lineSize),
                             numberText(record.lineColor), numberText(record.fillColor), record.groupName,
                             record.members, record.deleted});
}

std::optional<ShapeRecord> readRecord(const QString& text)
{
    const auto fields = split(text, 0);
    if (!fields)
        return {};
    ShapeRecord record;
    read(record, *fields);
    return record;
}

std::optional<StoredRecord> readStoredRecord(const QString& text)
{
    const auto fields = split(text, 2);
    if (!fields)
        return {};
    StoredRecord record;
    read(record, *fields);
    record.action = fields->at(16);
    const double stamp = readNumber(fields->at(17)).value_or(0);
    record.timeStamp = std::isfinite(stamp) ? stamp : 0; // the records are sorted by it
    return record;
}

size_t contentHash(const ShapeRecord& record)
{
    return qHashMulti(0, record.userId, record.type, record.start, record.end, record.rotation,
                      record.lineSize, record.lineColor, record.fillColor, record.groupName, record.deleted,
                      isStroke(record.type) ? QString() : record.shapeRatios);
}

std::optional<size_t> contentOf(const ShapeRecord& record)
{
    return record.deleted == "false"_L1 ? std::optional(contentHash(record)) : std::nullopt;
}

bool isStroke(const QString& type) { return type == "freehand"_L1 || type == "hl"_L1 || type == "eraser"_L1; }

bool isGrowing(const StoredRecord& record)
{
    return isStroke(record.type) && (record.action == "draw"_L1 || record.action == "move"_L1);
}

bool isInGroup(const QString& groupName) { return !groupName.isEmpty() && groupName != "noGroup"_L1; }

quint32 readUnsigned(const QString& text)
{
    const double value = readNumber(text).value_or(0);
    if (std::isnan(value))
        return 0;
    constexpr double highest = 0xFFFFFFFF;
    return value < 0 || value > highest ? quint32(highest) : quint32(value);
}
