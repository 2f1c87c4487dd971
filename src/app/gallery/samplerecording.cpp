#include "app/gallery/samplerecording.h"

#include "practice/server/practiceroom.h"
#include "recording/screen/recording.h"
#include "tests/support/fakeplatform.h"

using namespace Qt::StringLiterals;

struct SampleRecording::Class
{
    FakePlatform outside;
    practice::PracticeRoom room{outside.time};
    std::unique_ptr<media::Engine> media = media::makeEngine(outside.time, room.http(), outside.hardware);
    Platform platform{outside.time,
                      room.http(),
                      outside.stores,
                      outside.device,
                      outside.system,
                      outside.settings,
                      [this] { return rtmp::makeConnection(outside.time, room.connector()); },
                      *media};
    const QString code = room.addPastClass(practice::pastlessons::triangles()).plan().code;
    recording::Recording recording{platform, recording::makeParts};
};

SampleRecording::SampleRecording() : m_class(std::make_unique<Class>()) {}
SampleRecording::~SampleRecording() = default;

QObject* SampleRecording::recording() const { return &m_class->recording; }

void SampleRecording::load()
{
    m_class->recording.LoadResourses(practice::Addresses().web + "/recordings/"_L1 + m_class->code,
                                     m_class->code);
    wait(1000);
}

void SampleRecording::jump(int second) { m_class->recording.changeSliderValueHandler(second * 1000); }
void SampleRecording::wait(int ms) { m_class->outside.time.advance(std::chrono::milliseconds(ms)); }
