/*
 * Turns the input into calls that a classmate sends to a practice room, both over the main
 * connection and over the one for streaming. The class is built once for many inputs, so what
 * earlier calls did to it is still there for the next. Time is settled only after the last call of
 * an input.
 */
#include "practice/classmate/classmate.h"
#include "practice/server/practiceroom.h"
#include "rtmp/amf0.h"
#include "rtmp/bytes.h"

using namespace practice;
using namespace Qt::StringLiterals;

namespace {

// The pieces form one string that is split at spaces, so each piece but the last must end with
// one.
const QStringList methods =
    u"TabCreation.vantel7_0.PlotShapesFso TabCreation.vantel7_0.PlotFreehandFso "
    u"TabCreation.vantel7_0.PlotTabFso "
    "TabCreation.vantel7_0.ScrollTabContent ChatManager.vantel7_0.SendChat "
    "ChatManager.vantel7_0.SendPrivateChat "
    "TransferControl TransferControlSuccessfully TakebackControls TakebackControlsSuccessfully "
    "RequestVideoControlAccess AttendeeDeniedVideoControl UpdateAudioVideoIcons ReceiveStreams UpdateTimer "
    "PollAnswerToPresenter sendExtraUserDetailsToServer controlPublisher BlockAttendeeSuccessfully recData "
    "FMSConnectionMonitor.vantel7_0.connect StreamControlInformation"_s.split(u' ');

// A class whose presenter, user 101, sends what the fuzzer thinks of.
struct Class
{
    Class()
    {
        room.publishPoll(u"Petra Stone"_s, {});
        petra.join(room.presenterLink(), {});
        time.settle();
        if (!petra.isIn())
            qFatal("Nobody is in the class");
    }
    ManualScheduler time;
    PracticeRoom room{time};
    Classmate petra{time, {room.http(), room.connector()}};
};

} // namespace

// Calls, one behind the other: which one, with how many arguments, then the arguments as on the wire.
extern "C" int LLVMFuzzerTestOneInput(const unsigned char* data, size_t size)
{
    static int runs = 0;
    static std::unique_ptr<Class> current;
    // Runs 0, 1000, 2000 and so on get a fresh class, which is ready before the old one goes.
    if (runs++ % 1000 == 0)
        current = std::make_unique<Class>();

    const QByteArray bytes(reinterpret_cast<const char*>(data), qsizetype(size));
    rtmp::ByteReader in(bytes);
    // A call takes at least two bytes, the method and the number of arguments, which is 15 at
    // most.
    while (in.left() > 1) {
        const QString& method = methods[in.u8() % methods.size()];
        ValueList arguments(in.u8() % 16);
        rtmp::AmfReader amf(bytes.size());
        for (Value& argument : arguments)
            argument = amf.read(in);
        // A call whose arguments can't be read isn't sent, but those before it already were.
        if (in.failed())
            break;
        current->petra.call(method, arguments);
        current->petra.streaming().call(method, arguments);
    }
    current->time.settle();
    return 0;
}
