#pragma once

#include "base/value.h"

#include <optional>

// One tab of the whiteboard, as it stands in the list and as it travels.
struct TabItem
{
    int uniqueId = 0;
    QString label;
    double backgroundColor = 0xFFFFFF;
    QString contentType = QStringLiteral("wb");       // of a document its ending: ".pdf"
    QString contentPath = QStringLiteral("somePath"); // of a document that is still on its way too
    QString contentIdentifier = QStringLiteral("none");
    QString contentVer = QStringLiteral("-1");
    QString contentW = QStringLiteral("-1");
    QString contentH = QStringLiteral("-1");
    QString userId; // who wrote it last

    bool operator==(const TabItem&) const = default;
};

// What the server keeps of a tab. Nothing for a text that is none.
struct StoredTab : TabItem
{
    bool isDeleted = false;
};
std::optional<StoredTab> readTab(const QString& slot);

// What is done to a tab, and which one everybody sees then.
struct TabAction
{
    int actedOn = -1;
    int selected = 0;
    QString code; // "a" added, "s" selected, "d" deleted, "r" renamed, "c" coloured, "cd" content complete

    bool operator==(const TabAction&) const = default;
};
TabAction readTabAction(const QString& slot);

// The arguments of the call with which a client tells it to the server.
ValueList tabCall(const TabItem& tab, const TabAction& action, const QString& permission);
