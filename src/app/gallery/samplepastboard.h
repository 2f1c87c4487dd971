#pragma once

#include <QObject>
#include <memory>

namespace recording {
class RecordedBoard;
}

// The whiteboard of a past class of the practice classroom, at one of its moments.
class SamplePastBoard : public QObject
{
    Q_OBJECT
    Q_PROPERTY(QObject* board READ board NOTIFY opened)
public:
    SamplePastBoard();
    ~SamplePastBoard() override;

    Q_INVOKABLE void openLesson(int second);
    Q_INVOKABLE void openEverything(int second); // one of every kind
    Q_INVOKABLE void openOlderSlides(int second);
    Q_INVOKABLE void lose(const QString& page) { m_lost = page; } // of the web, from now on

signals:
    void opened();

private:
    struct Class;
    QObject* board() const;
    void open(std::unique_ptr<Class> past, int second);

    std::unique_ptr<Class> m_class;
    QString m_lost;
};
