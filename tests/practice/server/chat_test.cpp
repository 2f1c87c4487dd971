/*
 * Speaks in a practice class through the calls that real chat clients use and checks what is kept.
 * Each test sends with say, which lets the time settle, and then looks with read, which opens the
 * shared object anew. The receiver decides which call carries the words, and public and private
 * words end up in separate objects.
 */
#include "visit.h"

#include "base/delimited.h"

namespace {

class Chatting : public InClass
{
protected:
    // The record claims the name Queen whoever speaks, so the stored name shows that the server
    // put the true one in its place.
    void say(Visit& who, const QString& to, const QString& words, const QString& type = u"m"_s)
    {
        const QString id = QString::number(who.mate.id());
        const QString record = delimited::frame({id, u"Queen"_s, words, to, {}, u"0"_s, type, {}, {}});
        if (to == "-1"_L1)
            who.mate.call(u"ChatManager.vantel7_0.SendChat"_s, {record, type});
        else
            who.mate.call(u"ChatManager.vantel7_0.SendPrivateChat"_s, {record, id, to, type});
        time.settle();
    }
    // What a client that comes in now finds: who said what.
    QStringList read(Visit& who, const QString& name)
    {
        const auto object = who.mate.main().sharedObject(name);
        time.settle();
        QStringList lines;
        for (const QString& slot : object->slotNames()) {
            const delimited::Fields fields(object->value(slot).toText());
            EXPECT_EQ(fields.count(), name == "rec_chatall"_L1 ? 12 : 11);
            lines.append(fields.text(2) + u": "_s + fields.text(3));
        }
        return lines;
    }
};

} // namespace

TEST_F(Chatting, keepsWhatIsSaidUnderTheSpeakersTrueName)
{
    say(ann, u"-1"_s, u"hello"_s);
    say(petra, u"-1"_s, u"welcome"_s);
    EXPECT_EQ(read(ann, u"rec_chatall"_s), QStringList({u"Ann: hello"_s, u"Petra Stone: welcome"_s}));
}

TEST_F(Chatting, privateWordsReachNobodyElse)
{
    Visit ben(time, room);
    ben.mate.join(room.attendeeLink(), u"Ben"_s);
    time.settle();
    const auto open = ben.mate.main().sharedObject(u"private_all"_s);
    int heard = 0;
    open->onSync = [&](const rtmp::Sync& sync) { heard += int(sync.changes.size()); };
    say(ann, QString::number(petra.mate.id()), u"psst"_s);
    say(ann, QString::number(ben.mate.id()), u"pupils have no secrets"_s);
    EXPECT_EQ(heard, 0);
    EXPECT_EQ(read(ben, u"private_all"_s), QStringList());
    EXPECT_EQ(read(petra, u"private_all"_s), QStringList(u"Ann: psst"_s));
}

TEST_F(Chatting, thePresenterSilencesAttendees)
{
    // Ann tries the same types that Petra uses below, publicly and privately. They must leave no
    // line behind, or the list at the end would be longer.
    for (const QString& type : {u"d"_s, u"td"_s}) {
        say(ann, u"-1"_s, {}, type);
        say(ann, QString::number(petra.mate.id()), {}, type);
    }
    EXPECT_EQ(read(petra, u"private_all"_s), QStringList());
    // Petra's own commands are kept as lines without words. "but" follows her d and "and" follows
    // the block, so neither is kept.
    say(petra, u"-1"_s, {}, u"d"_s);
    say(ann, u"-1"_s, u"but"_s);
    say(petra, u"-1"_s, {}, u"e"_s);
    room.block(u"Ann"_s);
    say(ann, u"-1"_s, u"and"_s);
    EXPECT_EQ(read(ann, u"rec_chatall"_s), QStringList({u"Petra Stone: "_s, u"Petra Stone: "_s}));
}
