/*
 * Stands between the participants and the view of their list: it holds what the view shows and
 * passes the user's taps on. Participants come in through m_attendees, whose signals update the
 * title and the selection, and go on to m_handover, which gives controls and takes them back.
 * loadAttendeeList() has to come first, as the viewer, the presenter checks and the own row rest
 * on the record it stores.
 */
#include "people/list/attendeelistlayer.h"

using namespace Qt::StringLiterals;

namespace people {

AttendeeListLayer::AttendeeListLayer(std::unique_ptr<ListHost> host, Surroundings around)
    : m_host(std::move(host)), m_around(std::move(around))
{
    for (const auto change : {&QAbstractItemModel::rowsInserted, &QAbstractItemModel::rowsRemoved})
        connect(&m_attendees, change, this, &AttendeeListLayer::listChanged);
    connect(&m_attendees, &QAbstractItemModel::modelReset, this, &AttendeeListLayer::listChanged);
    connect(&m_attendees, &QAbstractItemModel::dataChanged, this, &AttendeeListLayer::selectedChanged);
    // For those who come later; loadAttendeeList() does the same for those already there.
    connect(&m_attendees, &QAbstractItemModel::rowsInserted, this,
            [this](const QModelIndex&, int first, int last) {
                for (int row = first; row <= last; ++row)
                    m_handover.expect(m_attendees.user(row));
            });
    m_handover.onTooManyVideos = [this] { show(m_around.textOf(u"DVLiveVidNotAllowed"_s)); };
}

QUrl AttendeeListLayer::view() const { return QUrl(u"qrc:/Classroom/AttendeeList/AttendeeListView.qml"_s); }

QUrl AttendeeListLayer::titleView() const
{
    return QUrl(u"qrc:/Classroom/AttendeeList/AttendeeListTitle.qml"_s);
}

void AttendeeListLayer::loadAttendeeList(const Record& clientDetails)
{
    // The order matters: the old expectations go before new ones are added, and viewer() reads the
    // m_myInfo that is set just before it.
    m_handover.forget();
    m_myInfo = clientDetails.record(u"user");
    m_viewer = viewer();
    m_raisedHandsOnly = false;
    m_attendees.follow(m_host->participants(), m_myInfo, m_viewer);
    // If the same list is loaded twice, the unique connection keeps somebodyLeft() from running
    // twice for one removal. Qt can't compare lambdas for this, so it has to be a member function.
    connect(m_host->participants().get(), &QAbstractItemModel::rowsRemoved, this,
            &AttendeeListLayer::somebodyLeft, Qt::UniqueConnection);
    for (int row = 0; row < m_attendees.rowCount(); ++row)
        m_handover.expect(m_attendees.user(row));
    emit changed();
}

Viewer AttendeeListLayer::viewer() const
{
    return {isPresenter(m_myInfo) || leadsGroup(m_myInfo), m_around.desktopApp};
}

// Another group has other people, and who leads it has their controls.
void AttendeeListLayer::ownUserChanged()
{
    m_viewer = viewer();
    m_attendees.setViewer(m_viewer);
    emit changed();
    emit titleChanged();
}

void AttendeeListLayer::updateMyName(const QString& name)
{
    m_myInfo.set(u"userName", name);
    emit changed();
}

void AttendeeListLayer::listChanged()
{
    if (m_raisedHandsOnly && m_attendees.rowCount() == 0) // once the list has finished its change
        m_showEverybody = m_around.scheduler.after(0ms, [this] { showEverybody(); });
    emit titleChanged();
    emit selectedChanged();
}

void AttendeeListLayer::show(const QString& notice)
{
    m_notice = notice;
    m_hideNotice = m_around.scheduler.after(5000ms, [this] {
        m_notice.clear();
        emit changed();
    });
    emit changed();
}

QString AttendeeListLayer::title() const
{
    const QString title = m_around.textOf(m_raisedHandsOnly ? u"DVRaiseHandList"_s : u"LMTTAttList"_s);
    return m_host->isSessionOn() ? u"%1 (%2)"_s.arg(title).arg(m_attendees.rowCount()) : title;
}

void AttendeeListLayer::setEnableDisableRhBtn(const QString& count)
{
    if (!isPresenter(m_myInfo))
        return;
    // Both "0" and " 0 " become an empty text, which stands for no hands; " 3 " becomes "3".
    m_raisedHands = count.trimmed() == "0"_L1 ? QString() : count.trimmed();
    emit changed();
}

void AttendeeListLayer::setFilter(bool raisedHandsOnly)
{
    if (!isPresenter(m_myInfo))
        return;
    // Set before the filter changes the rows, because listChanged() and title() read it when the
    // model tells of the change.
    m_raisedHandsOnly = raisedHandsOnly;
    m_attendees.setFilter(raisedHandsOnly);
    emit titleChanged();
    emit changed();
}

void AttendeeListLayer::tapControl(int row, const QString& controlType)
{
    const Record user = m_attendees.user(row);
    // read() expects a whole entry, so the user is wrapped as one. What the wrapping lacks, such
    // as "isNotResponding", affects the picture but not the controls.
    const AttendeeRow shown = AttendeeRow::read(Record{{u"userInfo"_s, user}}, m_viewer);
    const ControlIcon& control = controlType == "video"_L1   ? shown.video
                                 : controlType == "audio"_L1 ? shown.audio
                                                             : shown.writing;
    // While a control of this row is changing, none of them takes taps, so a second tap does
    // nothing.
    if (control.takesTaps && control.isHeld)
        m_handover.takeBackControl(user, controlType);
    else if (control.takesTaps)
        m_handover.transferControl(user, controlType);
}

void AttendeeListLayer::select(int row, bool on) { m_attendees.select(row, on); }

// Each answer changes the list.
void AttendeeListLayer::acknowledge()
{
    for (const Record& user : m_attendees.selected())
        raise(AcknowledgeAttendeeRequest{user.text(u"userID"), user.text(u"userName")});
    // With nobody selected no request is raised, and a presenter just returns to the full list.
    setFilter(false);
}

} // namespace people
