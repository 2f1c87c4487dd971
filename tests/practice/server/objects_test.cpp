/*
 * Opens shared objects as the clients of a class, writes to them and compares what comes back.
 * Seen turns each sync into one line of text, so a test opens an object, writes, lets the time
 * settle until the answer is there and then looks at the lines. Whether a write is accepted
 * depends on the object, on the user ids in slot and value, on the controls that the writer holds,
 * and on the size. Other tests check what a newcomer or another client gets to see.
 */
#include "visit.h"

namespace {

// The sync handler holds a pointer to this object, so a Seen has to stay where it was constructed
// and must not be moved.
struct Seen
{
    // A first sync that brings the slot a with the text x becomes the line first a="x", and an
    // accepted write to it becomes "a accepted". Several changes in one sync share a line, which
    // lets tests check how writes were grouped.
    Seen(Classmate& mate, const QString& name) : object(mate.main().sharedObject(name))
    {
        object->onSync = [this](const rtmp::Sync& sync) {
            QString line = sync.first ? u"first"_s : QString();
            for (const auto& change : sync.changes) {
                // The kind of the change is the index into this list, so its order has to follow
                // that of the enumeration.
                static const QStringList kinds{u"="_s, u" accepted"_s, u" removed"_s, u" refused"_s};
                line += u' ' + change.slot + kinds[change.kind];
                if (change.kind == rtmp::SlotChange::Changed)
                    line += object->value(change.slot).describe();
            }
            lines.append(line.trimmed());
        };
    }
    std::unique_ptr<rtmp::SharedObject> object;
    QStringList lines;
};

} // namespace

TEST_F(InClass, sharedObjectsTellTheWriterAndTheOthersOnceForEachWrite)
{
    Seen ann1(ann.mate, u"vcStatus"_s);
    time.settle();
    // A null first makes the same value arrive again.
    ann1.object->set(u"ssbtnclicked"_s, nullptr);
    ann1.object->set(u"ssbtnclicked"_s, u"2²1"_s);
    time.settle();
    // Petra opens the object after both writes, so her first sync has the final value and no trace
    // of the null, while Ann got one answer for each write.
    Seen petra1(petra.mate, u"vcStatus"_s);
    time.settle();
    EXPECT_EQ(ann1.lines, QStringList({u"first"_s, u"ssbtnclicked accepted"_s, u"ssbtnclicked accepted"_s}));
    EXPECT_EQ(petra1.lines, QStringList({u"first ssbtnclicked=\"2²1\""_s}));
    petra1.object->remove(u"ssbtnclicked"_s);
    time.settle();
    EXPECT_EQ(ann1.lines.last(), "ssbtnclicked removed");
}

TEST_F(InClass, clientsWriteWhatIsTheirs)
{
    // Ann writes in all rows. Where an object takes writes from attendees, her id has to be in the
    // slot or the value, and a raised hand needs it in both: her value in Petra's slot is refused.
    // The rows for pages, polls, films and the like are refused even in her own name, since she
    // holds no control. The order matters for logInfo: the same line is accepted once and refused
    // the second time.
    const QString own = QString::number(ann.mate.id()), other = QString::number(petra.mate.id());
    const struct
    {
        QString object, slot, value;
        bool accepted;
    } rows[] = {{u"fsoUpBwInfo"_s, own, u"x"_s, true},
                {u"fsoUpBwInfo"_s, other, u"x"_s, false},
                {u"logInfo"_s, u"12_"_s + own, u"x"_s, true},
                {u"logInfo"_s, u"12_"_s + own, u"again"_s, false},
                {u"vcStatus"_s, u"noRespSixty"_s, own + u"²video²0"_s, true},
                {u"vcStatus"_s, u"noRespSixty"_s, other + u"²video²0"_s, false},
                {u"raiseHand_fso"_s, u"rh_"_s + own, u'²' + own + u"²Ann²1²on²"_s, true},
                {u"raiseHand_fso"_s, u"rh_"_s + other, u'²' + own + u"²Ann²1²on²"_s, false},
                {u"raiseHand_fso"_s, u"rh_"_s + other, u'²' + other + u"²Petra²1²on²"_s, false},
                {u"tab_0"_s, u"s_1"_s, u"x"_s, false},
                {u"rec_poll"_s, u"pblRsltToAtt"_s, u"1"_s, false},
                {u"rec_MediaList"_s, u"ml_1_1"_s, u'²' + own + u"²mp²"_s, false},
                {u"rec_receivingFSO"_s, u"1"_s, u'²' + own + u'²' + own + u"²max²"_s, false},
                {u"videoSizeFSO"_s, u"1"_s, u'²' + own + u"²add²"_s + own + u'²', false},
                {u"rec_AdobeSS"_s, own + u"_5"_s, u'²' + own + u"²Ann²²²5²On²5²75²70²10²300²j²"_s, false},
                {u"mine"_s, u"anything"_s, u"x"_s, true},
                {u"mine"_s, u"large"_s, QString(13 << 20, u'x'), false}};
    for (const auto& row : rows) {
        // Opened anew for each row, so the last line is the answer to the write of this row.
        Seen seen(ann.mate, row.object);
        time.settle();
        seen.object->set(row.slot, row.value);
        time.settle();
        // Only the start of the value goes into the message, because one of them is 13 << 20
        // characters long.
        EXPECT_EQ(seen.lines.last(), row.slot + (row.accepted ? u" accepted"_s : u" refused"_s))
            << row.object.toStdString() << ' ' << row.value.left(20).toStdString();
    }
}

TEST_F(InClass, whoHasWritingControlDrivesTheFilmsInHisOwnName)
{
    // Set before the grant, so that Ann's client takes the control when it is offered.
    ann.mate.offers = Classmate::Offers::Accept;
    room.grant(u"Ann"_s, u"writing"_s);
    time.settle();
    const QString own = u'²' + QString::number(ann.mate.id()) + u"²mp²"_s;
    const QString other = u'²' + QString::number(petra.mate.id()) + u"²mp²"_s;
    Seen seen(ann.mate, u"rec_MediaList"_s);
    time.settle();
    // The progress may be written again and again, but ml_1_1 only once, even in the same name.
    // ml_1_2 fails because its value carries Petra's id. The writes go out without a pause, and
    // still each gets a line of its own, in order.
    for (const auto& [slot, value] :
         {std::pair(u"ml_1_1"_s, own), std::pair(u"progress"_s, own), std::pair(u"progress"_s, own),
          std::pair(u"cv"_s, u"film"_s), std::pair(u"ml_1_2"_s, other), std::pair(u"ml_1_1"_s, own)})
        seen.object->set(slot, value);
    time.settle();
    EXPECT_EQ(seen.lines.mid(1),
              QStringList({u"ml_1_1 accepted"_s, u"progress accepted"_s, u"progress accepted"_s,
                           u"cv accepted"_s, u"ml_1_2 refused"_s, u"ml_1_1 refused"_s}));
}

TEST_F(InClass, whoHoldsAControlMayFillTheBoardsOfOthersAndNobodyElseEndsThat)
{
    // For the id 7 and the status On this gives the slot 7_5 and a value that starts with
    // ²7²x²²²5²On².
    const auto share = [](const Classmate& mate, const QString& status) {
        const QString id = QString::number(mate.id());
        return std::pair(id + u"_5"_s, u"²%1²x²²²5²%2²5²75²70²10²300²j²"_s.arg(id, status));
    };
    Seen petras(petra.mate, u"rec_AdobeSS"_s), anns(ann.mate, u"rec_AdobeSS"_s);
    // Settles before writing too, so that lines caused by others have arrived and the last one
    // belongs to this write. Cutting off the slot turns "7_5 accepted" into "accepted".
    const auto write = [&](Seen& seen, const std::pair<QString, QString>& record) {
        time.settle();
        seen.object->set(record.first, record.second);
        time.settle();
        return seen.lines.last().section(u' ', 1);
    };
    EXPECT_EQ(write(petras, share(petra.mate, u"On"_s)), "accepted");
    EXPECT_EQ(write(anns, share(ann.mate, u"Off"_s)), "refused") << "Petra is still sharing";
    petra.mate.leave();
    EXPECT_EQ(write(anns, share(ann.mate, u"Off"_s)), "accepted") << "nobody else can end it";

    // The video control lets Ann share, but only under her own id. It also opens rec_receivingFSO
    // to her, which refuses her without a control in the table above.
    ann.mate.offers = Classmate::Offers::Accept;
    room.grant(u"Ann"_s, u"video"_s);
    EXPECT_EQ(write(anns, share(petra.mate, u"On"_s)), "refused") << "in somebody else's name";
    EXPECT_EQ(write(anns, share(ann.mate, u"On"_s)), "accepted");
    Seen arrangement(ann.mate, u"rec_receivingFSO"_s);
    EXPECT_EQ(write(arrangement, {u"1"_s, u"x"_s}), "accepted");
}

TEST_F(InClass, nobodyFillsTheMemoryWithObjects)
{
    // Each text has 5 << 20 characters. Six of them make 30 << 20 and are accepted, a seventh
    // would make 35 << 20, so the limit lies between. The values count on after their Seen is gone
    // at the end of each turn.
    const QString text(5 << 20, u'x');
    int accepted = 0;
    for (int i = 0; i < 12; ++i) {
        Seen seen(ann.mate, u"mine_%1"_s.arg(i));
        time.settle();
        seen.object->set(u"a"_s, text);
        time.settle();
        accepted += seen.lines.last() == "a accepted"_L1 ? 1 : 0;
    }
    EXPECT_EQ(accepted, 6);

    // What is given back can be used again.
    Seen first(ann.mate, u"mine_0"_s), last(ann.mate, u"mine_11"_s);
    time.settle();
    first.object->remove(u"a"_s);
    time.settle();
    last.object->set(u"a"_s, text);
    time.settle();
    EXPECT_EQ(last.lines.last(), "a accepted");
}

TEST_F(InClass, aNewcomerGetsTheTurnsOfPagesBeforeTheirPlaces)
{
    // The page is scrolled first and turned second, yet the newcomer must get r0 before s0, both
    // within the one first sync.
    const auto scroll = [&](const QString& action) {
        const QString id = QString::number(petra.mate.id());
        petra.mate.call(u"TabCreation.vantel7_0.ScrollTabContent"_s,
                        {u'²' + id + u"²content_0²"_s, 0, u"scrl"_s, 0.0, 0.5, action, 1, 90, 1.0, u"z"_s});
    };
    scroll(u"s"_s);
    scroll(u"rt"_s);
    time.settle();
    Seen seen(ann.mate, u"tabScroll_Fso"_s);
    time.settle();
    ASSERT_EQ(seen.lines.size(), 1);
    EXPECT_THAT(seen.lines[0].toStdString(), testing::ContainsRegex("^first r0=.* s0="));
}

TEST_F(InClass, showsEachOnlyTheOwnLinesOfTheLog)
{
    const QString own = QString::number(ann.mate.id()), other = QString::number(petra.mate.id());
    // The place for the user id differs: with the id 7 the slots are 12_7 in logInfo and logs_7_12
    // in rec_c1.
    for (const auto& [log, names] : {std::pair(u"logInfo"_s, u"12_%1"_s), {u"rec_c1"_s, u"logs_%1_12"_s}}) {
        SCOPED_TRACE(qPrintable(log));
        Seen petras(petra.mate, log), anns(ann.mate, log);
        time.settle();
        petras.object->set(names.arg(other), u"x"_s);
        anns.object->set(names.arg(own), u"x"_s);
        time.settle();
        EXPECT_EQ(anns.lines, QStringList({u"first"_s, names.arg(own) + u" accepted"_s}));
        // By now both lines are stored, so opening the log again shows that the first sync is
        // filtered as well as the later ones.
        Seen later(petra.mate, log);
        time.settle();
        EXPECT_EQ(later.lines, QStringList(u"first "_s + names.arg(other) + u"=\"x\""_s));
    }
}
