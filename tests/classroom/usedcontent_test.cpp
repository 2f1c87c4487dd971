#include "classroom/usedcontent.h"

#include "tests/support/fakeconnection.h"

#include <gtest/gtest.h>

using namespace Qt::StringLiterals;

TEST(UsedContent, knowsAFileWhateverItsLabelSays)
{
    const struct
    {
        QString label, state;
        bool isUsed;
    } rows[] = {{u"Areas"_s, u"true"_s, true},
                {u"Areas in m² and km²"_s, u"true"_s, true}, // older clients leave the mark in it
                {u"Areas in m²"_s, u"false"_s, false}};
    for (const auto& row : rows) {
        ManualScheduler time;
        FakeServer server(time);
        const auto connection = server.maker()();
        server.connections[0]->accept();
        const QString path = u"http://h.test/areas.pdf"_s;
        server.objects.set(u"contentUsed_fso"_s, path,
                           u"²d²myUserId7²²"_s + row.label + u"²pdf²0²²"_s + row.state + u"²²false²"_s +
                               path + u"²²²1767600000000²"_s);
        UsedContent used;
        used.open(connection.get());
        time.settle();
        EXPECT_EQ(used.contains({.fileSource = path}), row.isUsed) << row.label.toStdString();
    }
}
