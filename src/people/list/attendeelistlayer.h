#pragma once

#include "classroom/windows.h"
#include "people/list/attendees.h"
#include "people/list/handover.h"

namespace people {

// The list of those who are in the class. A presenter, or who leads a group, hands controls over from it; a
// presenter sees and answers the raised hands.
class AttendeeListLayer final : public QObject, public IAttendeeList
{
    Q_OBJECT
    QML_ELEMENT
    QML_UNCREATABLE("the classroom makes its list")
    Q_PROPERTY(people::Attendees* attendees READ attendees CONSTANT)
    Q_PROPERTY(QString title READ title NOTIFY titleChanged)
    Q_PROPERTY(people::AttendeeRow me READ me NOTIFY changed)
    Q_PROPERTY(bool handsOver READ handsOver NOTIFY changed)            // the rows have controls
    Q_PROPERTY(QString raisedHands MEMBER m_raisedHands NOTIFY changed) // empty: none, or not for this user
    Q_PROPERTY(bool raisedHandsOnly MEMBER m_raisedHandsOnly NOTIFY changed)
    Q_PROPERTY(int selected READ selected NOTIFY selectedChanged)
    Q_PROPERTY(QString notice MEMBER m_notice NOTIFY changed)
public:
    struct Surroundings
    {
        Scheduler& scheduler;
        std::function<QString(const QString& key)> textOf;
        QString desktopApp;
    };
    AttendeeListLayer(std::unique_ptr<ListHost> host, Surroundings around);

    QUrl view() const override;
    QUrl titleView() const override;
    QObject* object() override { return this; }
    void loadAttendeeList(const Record& clientDetails) override;
    void updateMyName(const QString& name) override;
    void ownUserChanged(); // the server has changed this user's record in place
    Q_INVOKABLE void showRaiseHandView() override { setFilter(true); }
    void setEnableDisableRhBtn(const QString& count) override;
    void classBegan() override { emit titleChanged(); }

    Q_INVOKABLE void tapControl(int row, const QString& controlType); // gives it, or takes it back
    Q_INVOKABLE void select(int row, bool on);
    Q_INVOKABLE void acknowledge(); // the selected ones
    Q_INVOKABLE void showEverybody() { setFilter(false); }

signals:
    void changed();
    void titleChanged();
    void selectedChanged();

private:
    void setFilter(bool raisedHandsOnly);
    Viewer viewer() const;
    void listChanged();
    void somebodyLeft() { m_handover.left(); }
    void show(const QString& notice);

    QString title() const; // with their number once the class has begun
    Attendees* attendees() { return &m_attendees; }
    AttendeeRow me() const { return AttendeeRow::readOwn(m_myInfo, m_viewer); }
    bool handsOver() const { return m_viewer.handsOver; }
    int selected() const { return m_raisedHandsOnly ? int(m_attendees.selected().size()) : 0; }

    const std::unique_ptr<ListHost> m_host;
    const Surroundings m_around;
    Viewer m_viewer;
    Attendees m_attendees;
    Handover m_handover{*m_host, m_around.scheduler, m_around.desktopApp};
    Record m_myInfo;
    QString m_raisedHands;
    bool m_raisedHandsOnly = false;
    QString m_notice;
    Timer m_hideNotice, m_showEverybody;
};

// For the code that puts a class together.
std::unique_ptr<IAttendeeList> makeAttendeeList(const WindowContext& context);

} // namespace people
