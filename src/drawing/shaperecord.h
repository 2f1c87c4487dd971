#pragma once

#include <QString>
#include <optional>

// One shape as it travels between the boards of a class: fifteen fields in a framed text. What the server
// stores has the action and its time stamp behind them.
struct ShapeRecord
{
    QString userId; // who wrote the record last
    QString parentId;
    quint32 index = 0; // place among the canvas's children, or among the members of its group
    QString type;
    QString uniqueName;
    QString start; // x:y
    QString end;
    QString shapeRatios;
    double rotation = 0;
    quint32 lineSize = 1;
    double lineColor = 0;
    double fillColor = 0xFFFFFF;
    QString groupName = QStringLiteral("noGroup");
    QString members = QStringLiteral("Empty");
    QString deleted = QStringLiteral("false");

    bool operator==(const ShapeRecord&) const = default;
};

struct StoredRecord : ShapeRecord
{
    QString action;
    double timeStamp = 0;

    bool operator==(const StoredRecord&) const = default;
};

QString writeRecord(const ShapeRecord& record);
ShapeRecord asWritten(ShapeRecord record); // as everybody reads it then

// Older peers write "²" inside a text as it was typed. The fields in front of the text are counted from the
// left and those behind it from the right, so that the text alone takes what is too much.
std::optional<ShapeRecord> readRecord(const QString& text);
std::optional<StoredRecord> readStoredRecord(const QString& text);

// Equal for records that show the same. The points of a stroke don't count: the server writes them.
size_t contentHash(const ShapeRecord& record);
std::optional<size_t> contentOf(const ShapeRecord& record); // none when it takes its shape away

bool isStroke(const QString& type);         // "freehand", "hl" and "eraser" grow while they are drawn
bool isGrowing(const StoredRecord& record); // a stroke that somebody is drawing
bool isInGroup(const QString& groupName);   // "noGroup" and nothing mean the canvas
quint32 readUnsigned(const QString& text);  // out of range is the highest
