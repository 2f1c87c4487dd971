/*
 * Shows one message at a time in one of four forms. The show methods first hide what stands there,
 * then store the values of their form and pass through `present`, which sets the form last of all
 * to be announced. `box` works out the place afterwards from the form and those stored values. A
 * timed message that meets its own kind is the exception: it just swaps the text.
 */
#include "shell/notices/msgstrip.h"

#include <algorithm>

MsgStrip::MsgStrip(Scheduler& scheduler, int density, QObject* parent)
    : QObject(parent), m_scheduler(scheduler), m_density(density),
      m_newText(scheduler, [this] { emit changed(); })
{}

void MsgStrip::showTopAlignMsg(const QString& text, bool isError, double width, const QString& icon)
{
    hideInformativeMsg();
    m_error = isError;
    m_width = width;
    present(TopStrip, text, icon);
}

void MsgStrip::showTextualMsg(const QString& text, bool central, Scheduler::Duration time)
{
    // Keeps the strip on view while its text changes, for instance in a countdown; `m_newText`
    // announces the new text.
    if (m_form == Timed && m_central == central) { // it stands there already, and may count something
        m_text = text;
        m_newText.ask();
    } else {
        hideInformativeMsg();
        m_central = central;
        present(Timed, text, {});
    }
    m_hide = m_scheduler.after(time, [this] { hideInformativeMsg(); });
}

void MsgStrip::showMsgWithHeading(const QString& heading, double y, double width, const QString& icon)
{
    hideInformativeMsg();
    m_y = y;
    m_width = width;
    present(Heading, heading, icon);
}

void MsgStrip::showInfoMsgWithHeading(const QString& heading, const QString& description, const QString& icon)
{
    hideInformativeMsg();
    m_description = description;
    present(Information, heading, icon);
}

void MsgStrip::hideInformativeMsg()
{
    if (m_form == None)
        return;
    // Otherwise the time of an earlier message would hide the next one.
    m_hide.cancel();
    m_form = None;
    emit changed();
}

void MsgStrip::setTryEnabled(bool enabled)
{
    m_tryEnabled = enabled;
    emit changed();
}

void MsgStrip::present(Form form, const QString& text, const QString& icon)
{
    m_form = form;
    m_text = text;
    m_icon = icon;
    emit changed();
}

// Densities other than 240 and 320 take the first value.
double MsgStrip::byDensity(double at160, double at240, double at320) const
{
    return m_density == 320 ? at320 : m_density == 240 ? at240 : at160;
}

QRectF MsgStrip::box(const QSizeF& screen, double textWidth, double labelHeight) const
{
    switch (m_form) {
    case None:
        break;
    case TopStrip: {
        // Without an icon the caller's width counts, not the screen's: 400 at density 240 gives x
        // 34, y 7, width 365, height 42.
        if (m_icon.isEmpty())
            return {34, byDensity(1, 7, 10), m_width - 35, byDensity(40, 42, 44)};
        constexpr double corner = 56; // of the screen, with the way back
        // Leaves both corners free. On a screen 1024 wide, 400 at density 240 gives min(548, 912)
        // = 548, at x 238.
        const double width = std::min(m_width + byDensity(0, 148, 300), screen.width() - 2 * corner);
        return {(screen.width() - width) / 2, 8, width, byDensity(40, 40, 45)};
    }
    case Timed: {
        // A text of 360 gets 395, one of 361 gets 420.
        const double width = textWidth + 60 > 420 ? 420 : textWidth + 35;
        const double height = labelHeight + 15 > 150 ? byDensity(150, 160, 180) : labelHeight + 15;
        if (m_central)
            return {(screen.width() - width) / 2, (screen.height() - height) / 2, width, height};
        // Sits flush with the bottom: a height of 50 on a screen of 600 gives y 557 and height 43.
        return {0, screen.height() - (height - 7), width, height - 7};
    }
    case Heading:
        return {0, m_y, m_width > 0 ? m_width : screen.width(), byDensity(120, 130, 140)};
    case Information: {
        const double width = 0.82 * screen.width();
        const double height = byDensity(240, 260, 280);
        // A third of the free height goes above the box: 800 high at density 160 leaves 560, so y
        // is 184.8.
        return {(screen.width() - width) / 2, 0.33 * (screen.height() - height), width, height};
    }
    }
    return {};
}
