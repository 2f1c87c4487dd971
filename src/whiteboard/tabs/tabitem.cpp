#include "whiteboard/tabs/tabitem.h"

#include "base/delimited.h"
#include "base/numbers.h"

#include <algorithm>

using namespace Qt::StringLiterals;

std::optional<StoredTab> readTab(const QString& slot)
{
    QStringList fields = slot.split(delimited::mark);
    if (fields.size() < 7)
        return {};
    // Older clients let the mark into a label. The flag behind it tells how far that has pushed the rest.
    const auto isFlag = [](const QString& field) {
        return field.compare("true"_L1, Qt::CaseInsensitive) == 0 ||
               field.compare("false"_L1, Qt::CaseInsensitive) == 0;
    };
    const auto flag = std::find_if(fields.begin() + 6, fields.end(), isFlag);
    if (const qsizetype surplus = flag == fields.end() ? 0 : flag - fields.begin() - 6; surplus > 0) {
        const QString label = fields.mid(4, surplus + 1).join(delimited::mark);
        fields.remove(4, surplus);
        fields[4] = label;
    }
    const auto text = [&](int index, const QString& fallback) {
        const QString field = fields.value(index);
        return field.isEmpty() ? fallback : field;
    };
    StoredTab tab;
    tab.userId = fields[1];
    tab.uniqueId = readInt(fields[3], -1);
    tab.label = fields[4];
    tab.backgroundColor = readNumber(fields[5]).value_or(0xFFFFFF);
    tab.isDeleted = fields[6].toLower() != "false"_L1;
    tab.contentType = text(8, u"wb"_s);
    tab.contentPath = fields.value(9);
    tab.contentIdentifier = text(10, u"none"_s);
    tab.contentVer = text(13, u"-1"_s);
    tab.contentW = text(14, u"-1"_s);
    tab.contentH = text(15, u"-1"_s);
    constexpr int highest = 1'000'000'000; // beyond it somebody made the id up, and none would be left
    return tab.uniqueId < 0 || tab.uniqueId > highest ? std::nullopt : std::optional(tab);
}

TabAction readTabAction(const QString& slot)
{
    const delimited::Fields fields(slot);
    return {fields.integer(1, -1), fields.integer(2), fields.text(3).toLower()};
}

ValueList tabCall(const TabItem& tab, const TabAction& action, const QString& permission)
{
    const QString head =
        delimited::frame({tab.userId, u"wb"_s, QString::number(tab.uniqueId), delimited::plain(tab.label),
                          numberText(tab.backgroundColor), action.code == "d"_L1 ? u"true"_s : u"false"_s});
    return {head,         action.actedOn,  action.selected, action.code,
            permission,   tab.contentType, tab.contentPath, tab.contentIdentifier,
            u"noId"_s,    u"noName"_s,     tab.contentVer,  tab.contentW,
            tab.contentH, u"-1"_s};
}
