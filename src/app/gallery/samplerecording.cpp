/*
 * Runs the whole player of past classes on a practice platform whose clock moves only when wait()
 * advances it. Loading and jumping are handed to the player itself.
 */
#include "app/gallery/samplerecording.h"

#include "practice/machine/practiceplatform.h"
#include "recording/screen/recording.h"

using namespace Qt::StringLiterals;

// The order of the fields matters: the code comes from the room inside outside, and the player is
// built on its platform.
struct SampleRecording::Class
{
    PracticePlatform outside;
    const QString code = outside.room.addPastClass(practice::pastlessons::triangles()).plan().code;
    recording::Recording recording{outside.platform, recording::makeParts};
};

SampleRecording::SampleRecording() : m_class(std::make_unique<Class>()) {}
SampleRecording::~SampleRecording() = default;

QObject* SampleRecording::recording() const { return &m_class->recording; }

void SampleRecording::load()
{
    m_class->recording.LoadResourses(practice::Addresses().web + "/recordings/"_L1 + m_class->code,
                                     m_class->code);
    // Loading needs time to pass, so a simulated second follows at once.
    wait(1000);
}

// The slider counts in milliseconds, so second 90 becomes 90000.
void SampleRecording::jump(int second) { m_class->recording.changeSliderValueHandler(second * 1000); }
void SampleRecording::wait(int ms) { m_class->outside.time.advance(std::chrono::milliseconds(ms)); }
