#pragma once

#include <QObject>
#include <memory>

namespace recording {
class Recording;
}

// The whole player of past classes, with a lesson of the practice classroom.
class SampleRecording : public QObject
{
    Q_OBJECT
    Q_PROPERTY(QObject* recording READ recording CONSTANT)
public:
    SampleRecording();
    ~SampleRecording() override;

    Q_INVOKABLE void load(); // until then it shows that it loads
    Q_INVOKABLE void jump(int second);
    Q_INVOKABLE void wait(int ms);

private:
    struct Class;
    QObject* recording() const;

    std::unique_ptr<Class> m_class;
};
