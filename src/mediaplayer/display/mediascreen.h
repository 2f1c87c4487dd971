#pragma once

#include "media/picture.h"

#include <QPointer>
#include <QtQml/qqmlregistration.h>

namespace mediaplayer {

// What stands where the film is seen: its picture, the sign of a sound, a wait, or what went wrong; and
// whether the bars lie over it.
class MediaScreen : public QObject
{
    Q_OBJECT
    QML_ELEMENT
    QML_UNCREATABLE("a player has one")
    Q_PROPERTY(media::Picture* picture READ picture NOTIFY changed)
    Q_PROPERTY(bool isBusy READ isBusy NOTIFY changed)
    Q_PROPERTY(bool isSound READ isSound NOTIFY changed)
    Q_PROPERTY(QString error READ error NOTIFY changed)
    Q_PROPERTY(bool canTryAgain READ canTryAgain NOTIFY changed)
    Q_PROPERTY(QString title READ title NOTIFY changed)
    Q_PROPERTY(QSizeF area READ area WRITE setArea NOTIFY areaChanged)
    Q_PROPERTY(bool showsTopBar READ showsTopBar NOTIFY changed)
    Q_PROPERTY(bool showsBottomBar READ showsBottomBar NOTIFY changed)
public:
    media::Picture* picture() const { return m_picture; }
    bool isBusy() const { return m_isBusy || m_isLate; }
    bool isSound() const { return m_isSound; }
    const QString& error() const { return m_error; }
    bool canTryAgain() const { return m_canTryAgain; }
    const QString& title() const { return m_title; }
    QSizeF area() const { return m_area; } // that there is for a film
    bool showsTopBar() const { return m_showsTopBar; }
    bool showsBottomBar() const { return m_showsBottomBar; }

    void setPicture(media::Picture* picture) { change(m_picture, QPointer(picture)); }
    void setBusy(bool busy) { change(m_isBusy, busy); }
    void setLate(bool late) { change(m_isLate, late); } // it plays, and the others are further on
    void setSound(bool sound) { change(m_isSound, sound); }
    void setArea(const QSizeF& area);
    void setTitle(const QString& label); // as much of it as there is room for
    // Instead of a film: its controls go until it comes back.
    void showError(const QString& text, bool canTryAgain = false);
    void hideError();
    Q_INVOKABLE void toggleBars(); // not while there is nothing to see behind them

signals:
    void changed();
    void areaChanged();

private:
    template <class T>
    void change(T& value, const T& now)
    {
        if (std::exchange(value, now) != now)
            emit changed();
    }

    QPointer<media::Picture> m_picture;
    bool m_isBusy = false;
    bool m_isLate = false;
    bool m_isSound = false;
    QString m_error;
    bool m_canTryAgain = false;
    QString m_title;
    QSizeF m_area;
    bool m_showsTopBar = true;
    bool m_showsBottomBar = true;
};

} // namespace mediaplayer
