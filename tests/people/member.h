#pragma once

#include "people/classlink.h"
#include "practice/classmate/classmate.h"
#include "practice/server/practiceroom.h"
#include "tests/support/printing.h"

#include <gtest/gtest.h>

using namespace Qt::StringLiterals;

// Somebody in a class of the practice classroom, for the windows that a test gives him. He comes back after
// each lost connection when the test says so.
class Member : public people::ClassLink
{
public:
    Member(Scheduler& scheduler, practice::PracticeRoom& room, rtmp::Connector connector, const QString& link,
           const QString& name)
        : mate(scheduler, {room.http(), std::move(connector)}), m_link(link), m_name(name)
    {
        mate.onCall = [this](const QString& method, const ValueList& arguments) {
            if (method == "LoadClientInfoFromServer"_L1)
                meet(arguments.at(1).toRecord());
            else if (method == "OnlineMessage"_L1)
                add(arguments.front().toRecord());
            else if (method == "OFFLineMessage"_L1)
                remove(arguments.front().toRecord());
        };
    }
    void enter() { mate.join(m_link, m_name); }

    bool call(const QString& method, const ValueList& arguments) override
    {
        if (mate.isIn())
            mate.call(method, arguments);
        return mate.isIn();
    }
    std::unique_ptr<rtmp::SharedObject> sharedObject(const QString& name) override
    {
        return mate.isIn() ? mate.main().sharedObject(name) : nullptr;
    }
    int userId() const override { return mate.id(); }
    QString userName() const override { return mate.self().text(u"userName"); }
    bool isPresenter() const override { return mate.self().text(u"userType") == "p"_L1; }
    std::shared_ptr<RecordList> participants() const override { return m_others; }

    practice::Classmate mate;

private:
    void meet(const Record& everybody)
    {
        m_others = std::make_shared<RecordList>(QStringList{u"userInfo.userName"_s});
        for (qsizetype i = 0; i < everybody.size(); ++i)
            add(everybody.valueAt(i).toRecord());
    }
    void add(const Record& details)
    {
        remove(details);
        const Record user = details.record(u"user");
        if (user.integer(u"userID") != userId())
            m_others->append(Record{{u"userInfo"_s, user}});
    }
    void remove(const Record& details)
    {
        const int row = m_others->indexWhere([&](const Record& entry) {
            return sameId(entry.record(u"userInfo").value(u"userID"),
                          details.record(u"user").value(u"userID"));
        });
        if (row >= 0)
            m_others->removeAt(row);
    }

    const QString m_link, m_name;
    std::shared_ptr<RecordList> m_others;
};
