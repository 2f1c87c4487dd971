/*
 * Runs the modal alert as a table-driven dialog. `show` looks up the form of the question by its
 * name and takes labels from it; a press looks up the same form again, closes the alert and then
 * raises the form's event on the dispatcher. `parent_name` is what links the two steps, so it has
 * to stay unchanged while the alert is open. Closing by `removeComp` drops the timer and the tie
 * to the asker along with the alert.
 */
#include "shell/notices/alert.h"

#include "base/delimited.h"

using namespace Qt::StringLiterals;

namespace {

using Raise = void (*)(const EventTarget&);

// Turns an event type into a plain function pointer, so that the table below can hold it.
template <class Answer>
void answer(const EventTarget& dispatcher)
{
    dispatcher.raise<Answer>();
}

// One kind of question. A null function means that the button just closes the alert.
struct Form
{
    QLatin1StringView parentName;
    QLatin1StringView firstKey;
    QLatin1StringView secondKey; // none when empty
    Raise first;
    Raise second;
};

constexpr auto sessionEnd = "SessionEnd"_L1;
constexpr auto endSession = "vcEndSession"_L1;

const Form plainForm{{}, "continueLabel"_L1, {}, nullptr, nullptr};
const Form forms[] = {
    {sessionEnd, "continueLabel"_L1, {}, answer<ExitSessionAnswer>, nullptr},
    {"automaticSignOut"_L1, "continueLabel"_L1, {}, answer<AutomaticSignOutAnswer>, nullptr},
    {endSession, "DVExitClass"_L1, "MNUend"_L1, answer<ExitSessionAnswer>, answer<EndSessionAnswer>},
    {"vcExitSession"_L1, "yesLabel"_L1, "noLabel"_L1, answer<ExitSessionAnswer>, nullptr},
    {"SessionListView_btnSignOut"_L1, "yesLabel"_L1, "noLabel"_L1, answer<SignOutAnswer>, nullptr},
    {"vcExitRecording"_L1, "yesLabel"_L1, "noLabel"_L1, answer<ExitRecordingAnswer>, nullptr},
    {"deleteWhiteBoardDecision"_L1, "yesLabel"_L1, "noLabel"_L1, answer<DeleteWhiteboardAnswer>, nullptr},
    {"addToSession"_L1, "yesLabel"_L1, "noLabel"_L1, answer<AddToSessionAnswer>, nullptr},
};

// An empty or unknown name gets the plain form: one button and no event.
const Form& formOf(const QString& parentName)
{
    for (const Form& form : forms) {
        if (parentName == form.parentName)
            return form;
    }
    return plainForm;
}

} // namespace

IpadAlert::IpadAlert(Scheduler& scheduler, const EventTarget& dispatcher, AlertSession& session,
                     TextOf textOf, QObject* parent)
    : QObject(parent), m_scheduler(scheduler), m_dispatcher(dispatcher), m_session(session),
      m_textOf(std::move(textOf))
{}

void IpadAlert::show(const QString& message, const QString& secondMessage, const QString& parentName,
                     const QObject* asker)
{
    // A claim or an open alert for the end of the session beats a plain notice; a named question
    // still replaces it.
    if (parentName.isEmpty() && parent_name == sessionEnd)
        return;
    // Comes before the new values are stored, because closing clears the name and cancels the
    // timer.
    removeComp();

    const Form& form = formOf(parentName);
    parent_name = parentName;
    m_message = message;
    m_secondMessage = message.isEmpty() ? QString() : secondMessage;
    m_firstLabel = m_textOf(form.firstKey);
    m_secondLabel = form.secondKey.isEmpty() ? QString() : m_textOf(form.secondKey);
    m_open = true;
    if (asker)
        m_askerGone = connect(asker, &QObject::destroyed, this, &IpadAlert::removeComp);
    // The end of a session doesn't wait for the user: after three seconds it acts as if the first
    // button had been pressed.
    if (parentName == sessionEnd)
        m_continue = m_scheduler.after(sessionEndDelay, [this] { pressFirst(); });
    emit changed();
}

void IpadAlert::removeComp()
{
    // Leaves the name alone while nothing is open, since it may be a claim for an alert still to
    // come.
    if (!m_open)
        return;
    m_open = false;
    // Otherwise the end of an earlier asker would close a later alert, and the timer would press
    // its button.
    disconnect(m_askerGone);
    m_continue.cancel();
    parent_name.clear();
    m_session.setIsAlertOpen(false);
    emit changed();
}

bool IpadAlert::secondEnabled() const { return parent_name != endSession || m_session.canEnd(); }

bool IpadAlert::closesOutside() const { return parent_name == endSession; }

void IpadAlert::pressFirst()
{
    if (!m_open)
        return;
    // Has to come before the flag is reset, because the flag decides whether the answer is logged.
    logAnswer(4100, m_firstLabel);
    const Form& form = formOf(parent_name);
    if (!parent_name.isEmpty())
        isExitBttnClicked = false;
    // The answer may open the next alert: this one has to be gone by then.
    removeComp();
    if (form.first)
        form.first(m_dispatcher);
}

void IpadAlert::pressSecond()
{
    // With "vcEndSession" the second button is there but does nothing while the session can't be
    // ended.
    if (!m_open || m_secondLabel.isEmpty() || !secondEnabled())
        return;
    logAnswer(4101, m_secondLabel);
    const Form& form = formOf(parent_name);
    isExitBttnClicked = false;
    removeComp();
    if (form.second)
        form.second(m_dispatcher);
}

void IpadAlert::pressOutside()
{
    if (!closesOutside())
        return;
    isExitBttnClicked = false;
    removeComp();
}

void IpadAlert::logAnswer(int code, const QString& label)
{
    if (isExitBttnClicked && m_session.isKnown())
        m_session.writeLogs(delimited::join({u"udd"_s, QString::number(code), u"|%1|"_s.arg(label)}), true);
}

QSizeF IpadAlert::boxSize(double labelWidth, double labelHeight) const
{
    // The order decides: the end-session question keeps its fixed size even with a second message.
    if (closesOutside())
        return {300, 120};
    if (!m_secondMessage.isEmpty())
        return {380, 190};
    // Up to 360 the label sets the width, from 361 on it is 420. A height of 60 gives 160; from 90
    // on it stays at 190.
    return {labelWidth + 60 > 420 ? 420 : labelWidth, qMin(labelHeight + 100, 190.0)};
}
