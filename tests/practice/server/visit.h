#pragma once

#include "practice/classmate/classmate.h"
#include "practice/server/practiceroom.h"

#include <gmock/gmock.h>

using namespace practice;
using namespace Qt::StringLiterals;

// Somebody in the class of a test, and what their client was told.
struct Visit
{
    Visit(Scheduler& scheduler, PracticeRoom& room) : mate(scheduler, {room.http(), room.connector()})
    {
        mate.onCall = [this](const QString& method, const ValueList& arguments) {
            heard.emplace_back(method, arguments);
        };
        mate.onOut = [this](const QString& reason) { outBecause = reason; };
    }
    QStringList methods() const
    {
        QStringList names;
        for (const auto& call : heard)
            names.append(call.first);
        return names;
    }
    // The arguments of the last call of this name; empty when there was none.
    ValueList last(const QString& method) const
    {
        for (auto call = heard.rbegin(); call != heard.rend(); ++call) {
            if (call->first == method)
                return call->second;
        }
        return {};
    }
    void forget() { heard.clear(); }

    Classmate mate;
    std::vector<std::pair<QString, ValueList>> heard;
    QString outBecause;
};

// A class with its presenter and an attendee in it.
class InClass : public testing::Test
{
protected:
    InClass()
    {
        petra.mate.join(room.presenterLink(), {});
        time.settle();
        ann.mate.join(room.attendeeLink(), u"Ann"_s);
        time.settle();
    }
    ManualScheduler time;
    PracticeRoom room{time};
    Visit petra{time, room};
    Visit ann{time, room};
};
