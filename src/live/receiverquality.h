#pragma once

#include "base/scheduler.h"
#include "live/ratemeter.h"
#include "session/services.h"

#include <QSet>

class ControlsLayer;
class SControlsLayer;

// Compares what somebody sends with what arrives of it. When it stays too little, the server is asked that he
// sends less; when even that would be too much for a picture, the picture stops for a while. One for each
// user who is seen or heard. Rates are kbit/s.
class ReceiverQuality
{
public:
    enum class Of { Video, Audio };
    struct Uses
    {
        SessionServices services;
        ControlsLayer& controls;
        SControlsLayer& streaming;
    };
    ReceiverQuality(const Uses& uses, Of of) : m_uses(uses), m_of(of) {}

    // One second, with what the sender's client told about it.
    void controlStreamByQoS(const QString& streamName, const StreamRates& rates, const Record& sender);

    std::function<void(bool paused)> onVideo; // stop the picture, or show it again
    std::function<void()> onNoPicture;        // he sends none, whatever he tells

private:
    struct Second
    {
        double arrives, difference, dropped;
        bool audio, video;
        bool isLate; // all that comes, or the picture alone
    };
    // True once there are too many in a row, which are counted anew then.
    bool countPoorSeconds(const QString& streamName, const Second& now, double sent, bool carries);
    // Of a stream; they aren't judged. True while they last.
    bool countFirstSeconds(const QString& streamName, const Second& now, double sent);
    void askForLess(const Second& now, const Record& sender);
    bool isTooLittleForVideo(const Second& now) const;
    void stopVideo();
    bool isLineFull() const;
    bool isOwnConnectionSlow() const;

    Uses m_uses;
    Of m_of;
    int m_poorReceiverCount = 0;     // counted seconds in a row
    int m_secondsWithoutPicture = 0; // though all that he sends has come
    double m_prevDiff = 0, m_prevSent = 0;
    int m_lessThanSeventyCount = 0; // requests in a row that left too little for a picture
    int m_resumes = 0;
    QSet<QString> m_isWarm; // streams whose first seconds are over
    Timer m_restartTimeOut;
};
