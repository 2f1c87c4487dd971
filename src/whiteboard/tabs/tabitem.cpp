/*
 * Translates between the delimited text in which a tab is stored and the structures the whiteboard
 * works with. Reading splits a slot, repairs a label that was torn apart, and then fills in
 * defaults for what is missing. Writing puts the tab, the action and the permission into one
 * argument list, whose order is fixed.
 */
#include "whiteboard/tabs/tabitem.h"

#include "base/delimited.h"
#include "base/numbers.h"
#include "base/writing.h"

#include <algorithm>

using namespace Qt::StringLiterals;

namespace {

// Of a stored tab; the first is empty.
enum Field {
    UserId = 1,
    Id = 3,
    Label,
    Colour,
    IsDeleted,
    ContentType = 8,
    ContentPath,
    Identifier,
    Version = 13,
    Width,
    Height
};

// Older clients let the mark into a label. The flag behind it tells how far that has pushed the rest.
void joinLabel(QStringList& fields)
{
    const auto isFlag = [](const QString& field) {
        return field.compare("true"_L1, Qt::CaseInsensitive) == 0 ||
               field.compare("false"_L1, Qt::CaseInsensitive) == 0;
    };
    const auto flag = std::find_if(fields.begin() + int(IsDeleted), fields.end(), isFlag);
    // With one mark in the label, its halves are fields 4 and 5, the colour is 6 and the flag 7.
    // The surplus is 7 - 6 = 1, so two fields are joined and one is removed, which puts the colour
    // back at 5. Without a flag nothing moves.
    const qsizetype surplus = flag == fields.end() ? 0 : flag - fields.begin() - IsDeleted;
    const QString label = fields.mid(Label, surplus + 1).join(delimited::mark);
    fields.remove(Label, surplus);
    fields[Label] = label;
}

} // namespace

std::optional<StoredTab> readTab(const QString& slot)
{
    QStringList fields = delimited::split(slot);
    // The label repair and the direct accesses below need the fields up to the flag.
    if (fields.size() <= IsDeleted)
        return {};
    joinLabel(fields);
    const auto text = [&](Field field, const QString& fallback) {
        const QString found = fields.value(field);
        return found.isEmpty() ? fallback : found;
    };
    StoredTab tab;
    tab.userId = fields[UserId];
    tab.uniqueId = readInt(fields[Id], -1);
    tab.label = readName(fields[Label]);
    tab.backgroundColor = readNumber(fields[Colour]).value_or(0xFFFFFF);
    // Anything but "false" counts as deleted, an unreadable flag too.
    tab.isDeleted = fields[IsDeleted].toLower() != "false"_L1;
    tab.contentType = text(ContentType, u"wb"_s);
    tab.contentPath = fields.value(ContentPath);
    tab.contentIdentifier = text(Identifier, u"none"_s);
    tab.contentVer = text(Version, u"-1"_s);
    tab.contentW = text(Width, u"-1"_s);
    tab.contentH = text(Height, u"-1"_s);
    constexpr int highest = 1'000'000'000; // beyond it somebody made the id up, and none would be left
    // An unreadable id has become -1 and ends here as well. The upper bound also keeps id + 1
    // within an int.
    return tab.uniqueId < 0 || tab.uniqueId > highest ? std::nullopt : std::optional(tab);
}

TabAction readTabAction(const QString& slot)
{
    const delimited::Fields fields(slot);
    return {
        .actedOn = fields.integer(1, -1), .selected = fields.integer(2), .code = fields.text(3).toLower()};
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
