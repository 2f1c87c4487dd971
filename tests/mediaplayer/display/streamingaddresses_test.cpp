#include "mediaplayer/display/streamingaddresses.h"

#include "device/settings.h"
#include "tests/support/printing.h"

#include <gtest/gtest.h>

using namespace Qt::StringLiterals;
using namespace mediaplayer;

TEST(StreamingAddresses, nameTheServerAndTheStreamOfAFile)
{
    Settings settings;
    settings.set(u"mediaServer"_s, u"media.test"_s);
    settings.set(u"protectedMedia"_s, u"rtmp://safe.test/cfx/st/"_s);
    StreamingAddresses addresses(settings);
    addresses.setOrganisation(u"rtmp://school.test/cfx/st/"_s);
    addresses.setOperator(u"rtmp://operator.test/cfx/st/"_s);

    const struct
    {
        const char* why;
        QString file, address;
    } rows[] = {
        {"no storage is known yet", u"https://elsewhere.test/a/Talk.mov"_s,
         u"rtmp://media.test/cfx/st/Talk"_s},
        {"the organisation's", u"http://os.files.test/a\\b\\clip.flv"_s,
         u"rtmp://school.test/cfx/st/flv:clip"_s},
        {"the operator's, safely", u"https://s.files.test/a/Lecture.MP4"_s,
         u"rtmp://operator.test/cfx/st/mp4:Lecture.mp4"_s},
        {"the protected one", u"https://ps.files.test/Clip.f4v"_s, u"rtmp://safe.test/cfx/st/mp4:Clip.f4v"_s},
        {"nowhere: as the one before", u"Tune.mp3"_s, u"rtmp://safe.test/cfx/st/Tune"_s},
        {"a folder's dot is no ending", u"http://os.files.test/v1.2/Tune"_s,
         u"rtmp://school.test/cfx/st/Tune"_s},
        {"a name with dots", u"http://os.files.test/Week 1.2.mp4"_s,
         u"rtmp://school.test/cfx/st/mp4:Week 1.2.mp4"_s},
        {"without any dot it is taken as it is", u"media\\Tune"_s,
         u"rtmp://school.test/cfx/st/media\\Tune"_s},
    };
    for (const auto& row : rows)
        EXPECT_EQ(addresses.of(row.file), row.address) << row.why;
}
