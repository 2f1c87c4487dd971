#pragma once

#include "drawing/shaperecord.h"

#include <QStringList>
#include <deque>
#include <vector>

// What this user has written and the server has not given back yet. A line can die without a word: what is
// written on it looks well here, and has reached nobody.
class Unconfirmed
{
public:
    struct Change
    {
        ShapeRecord record;
        QString action;
        std::optional<size_t> before; // the content that everybody saw; none: there was no such shape
    };
    void sent(Change change);
    void finished(const ShapeRecord& stroke); // with all its points, which went out one by one

    // The server takes everything in the order in which it was sent: what was sent before has arrived, too.
    void cameBack(const ShapeRecord& own);
    quint64 count() const { return m_count; } // of all that was sent
    void arrived(quint64 count);              // so many of them

    void othersWrote(const ShapeRecord& record); // while this user's own change was on its way

    // What has not come back is lost, unless the next connection shows that it did arrive.
    void connectionLost();
    QStringList lostOn() const;                            // the parents in the records, one for each tab
    std::vector<Change> takeLost(const QString& parentId); // the newest of each shape, in their order
    void moveLost(const QString& parentId, const QString& toParentId);

private:
    struct Sent
    {
        Change change;
        size_t content;
        quint64 number;
    };
    std::deque<Sent> m_sent;
    std::vector<Change> m_lost;
    quint64 m_count = 0;
};
