#pragma once

#include "people/classlink.h"
#include "practice/classmate/classmate.h"
#include "practice/server/practiceroom.h"

#include <gtest/gtest.h>

using namespace Qt::StringLiterals;

// Somebody in a class of the practice classroom, for the windows that a test gives him.
class Member : public people::ClassLink
{
public:
    Member(practice::Classmate& mate, practice::PracticeRoom& room) : m_mate(mate), m_room(room) {}

    bool call(const QString& method, const ValueList& arguments) override
    {
        if (m_mate.isIn())
            m_mate.call(method, arguments);
        return m_mate.isIn();
    }
    std::unique_ptr<rtmp::SharedObject> sharedObject(const QString& name) override
    {
        return m_mate.isIn() ? m_mate.main().sharedObject(name) : nullptr;
    }
    int userId() const override { return m_mate.id(); }
    QString userName() const override { return m_mate.self().text(u"userName"); }
    bool isPresenter() const override { return m_mate.self().text(u"userType") == "p"_L1; }
    std::shared_ptr<RecordList> participants() const override
    {
        auto others = std::make_shared<RecordList>(QStringList{u"userInfo.userName"_s});
        for (const auto& user : m_room.classroom().audience().users) {
            if (user->isOnline() && user->id != userId())
                others->append(Record{{u"userInfo"_s, user->record}});
        }
        return others;
    }

private:
    practice::Classmate& m_mate;
    practice::PracticeRoom& m_room;
};
