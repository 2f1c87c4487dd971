#pragma once

#include "base/onceaturn.h"

#include <QObject>
#include <QRectF>
#include <QtQml/qqmlregistration.h>

// A message inside a screen that doesn't block it. Each screen that has messages owns one; it shows one at a
// time, and its view (MsgStripView) fills the screen. Icons are names of IPadEmbededIcon.
class MsgStrip : public QObject
{
    Q_OBJECT
    QML_ELEMENT
    QML_UNCREATABLE("made by the program")
    Q_PROPERTY(Form form READ form NOTIFY changed)
    Q_PROPERTY(QString text READ text NOTIFY changed)
    Q_PROPERTY(QString description READ description NOTIFY changed)
    Q_PROPERTY(QString icon READ icon NOTIFY changed)
    Q_PROPERTY(bool error READ isError NOTIFY changed)
    Q_PROPERTY(bool central READ isCentral NOTIFY changed)
    Q_PROPERTY(bool tryEnabled READ tryEnabled WRITE setTryEnabled NOTIFY changed)
public:
    enum Form { None, TopStrip, Timed, Heading, Information };
    Q_ENUM(Form)

    // The density class of the screen (160, 240 or 320) takes part in the sizes.
    MsgStrip(Scheduler& scheduler, int density, QObject* parent = nullptr);

    // Errors and successes at the top; stays until hidden.
    void showTopAlignMsg(const QString& text, bool isError, double width = 0, const QString& icon = {});
    // In the middle of the screen or in its bottom-left corner; hides itself.
    void showTextualMsg(const QString& text, bool central, Scheduler::Duration time);
    // For an empty or failed list, with a refresh button. Without a width it is as wide as the screen.
    void showMsgWithHeading(const QString& heading, double y = 0, double width = 0, const QString& icon = {});
    // For a screen that waits, with a Try button.
    void showInfoMsgWithHeading(const QString& heading, const QString& description = {},
                                const QString& icon = {});
    void hideInformativeMsg();

    Form form() const { return m_form; }
    const QString& text() const { return m_text; }
    const QString& description() const { return m_description; }
    const QString& icon() const { return m_icon; }
    bool isError() const { return m_error; }
    bool isCentral() const { return m_central; }
    bool tryEnabled() const { return m_tryEnabled; }
    void setTryEnabled(bool enabled);

    // Where the box stands on a screen of this size. The timed form needs its text laid out first: the width
    // of the text in one line, and the height of the label.
    Q_INVOKABLE QRectF box(const QSizeF& screen, double textWidth = 0, double labelHeight = 0) const;

signals:
    void changed();
    void refreshPressed();
    void tryPressed();

private:
    void present(Form form, const QString& text, const QString& icon);
    double byDensity(double at160, double at240, double at320) const;

    Scheduler& m_scheduler;
    const int m_density;
    Form m_form = None;
    QString m_text;
    QString m_description;
    QString m_icon;
    bool m_error = false;
    bool m_central = false;
    bool m_tryEnabled = true;
    double m_width = 0;
    double m_y = 0;
    Timer m_hide;
    OnceATurn m_newText;
};
