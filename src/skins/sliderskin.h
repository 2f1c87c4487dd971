#pragma once

#include <QColor>
#include <QObject>
#include <QtQml/qqmlregistration.h>

// The bars that a player's slider draws beneath its thumb: how much has played, and behind it how much has
// arrived. The player pushes both; every slider of the same kind shows them.
class SliderSkin : public QObject
{
    Q_OBJECT
    QML_ELEMENT
    QML_UNCREATABLE("SkinTable has one for each kind of slider")
    Q_PROPERTY(double progress READ progress NOTIFY changed)
    Q_PROPERTY(double buffer READ buffer NOTIFY changed)
    Q_PROPERTY(QColor progressColour READ progressColour CONSTANT)
    Q_PROPERTY(QColor bufferColour READ bufferColour CONSTANT)
    Q_PROPERTY(QString thumb READ thumb CONSTANT)
    Q_PROPERTY(bool hasTip READ hasTip CONSTANT)
public:
    static SliderSkin& recording(); // the scrubber of a past class
    static SliderSkin& speaker();   // the position of a shared film
    static SliderSkin& volume();    // its loudness, which has no second bar

    // In per cent. Nothing is kept before a first slider of this kind has been laid out.
    Q_INVOKABLE void setSliderValue(double percent);
    Q_INVOKABLE void setBufferSliderValue(double percent);
    Q_INVOKABLE void measured() { m_isMeasured = true; }

    double progress() const { return m_progress; }
    double buffer() const { return m_buffer; }
    QColor progressColour() const { return m_look.progress; }
    QColor bufferColour() const { return m_look.buffer; }
    QString thumb() const { return m_look.thumb; }
    bool hasTip() const { return m_look.hasTip; }

signals:
    void changed();

private:
    struct Look
    {
        QColor progress, buffer;
        QString thumb; // a skin
        bool hasTip = false, hasBuffer = true;
    };
    explicit SliderSkin(const Look& look) : m_look(look) {}
    void set(double& bar, double percent);

    const Look m_look;
    double m_progress = 0, m_buffer = 0;
    bool m_isMeasured = false;
};
