#include "people/polls/pollviewer.h"

namespace people {

void PollViewer::choose(int option)
{
    if (m_isAnswered || option < 1 || option > m_paper.options.size())
        return;
    m_chosen = option;
    emit changed();
}

void PollViewer::submit()
{
    if (canSubmit())
        raise(PollSubmitByAttendee{{.pollAttempted = m_chosen}});
}

void PollViewer::thank()
{
    m_isAnswered = true;
    emit changed();
}

void PollViewer::keepOpen(const QString& because)
{
    m_notice = because;
    emit changed();
}

} // namespace people
