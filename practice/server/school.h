#pragma once

#include "practice/habits/habits.h"
#include "practice/server/lesson.h"

#include <QHash>
#include <QMap>
#include <memory>
#include <optional>
#include <vector>

namespace practice {

struct Account
{
    QString id;
    QString login; // an e-mail address
    QString password;
    QString firstName;
    QString lastName;
    QString staticId; // buys the presenter's rights in a class, so nobody else gets to see it

    QString name() const { return firstName + u' ' + lastName; }
};

// The classes, the people who have an account, and the links that were handed out.
class School
{
public:
    explicit School(const Scheduler& scheduler) : m_scheduler(scheduler) {}

    Habits habits;          // of its servers, and of the older clients in its classes
    Wall wall = Wall::none; // before everybody who comes from outside

    // An empty code is replaced by one that nobody can guess. Classes stay for good.
    Lesson& addLesson(LessonPlan plan, const Account* presenter = nullptr);
    Lesson* lesson(const QString& code) const;
    const std::vector<std::unique_ptr<Lesson>>& lessons() const { return m_lessons; }

    // Empty password: one that nobody can guess, as long as the sign-in form takes it.
    const Account& addAccount(const QString& firstName, const QString& lastName,
                              const QString& password = {});
    const std::vector<std::unique_ptr<Account>>& accounts() const { return m_accounts; }
    const Account* account(const QString& id) const;
    const Account* signIn(const QString& login, const QString& password) const;
    bool hasLogin(const QString& login) const;

    // Every class has a link for its presenter, one for attendees and one to its recording.
    enum class Link { Presenter, Attendee, Recording };
    struct Invitation
    {
        Lesson* lesson = nullptr;
        Link link = Link::Attendee;
    };
    QString path(const Lesson& lesson, Link link) const; // where the link leads on this server
    std::optional<Invitation> invitation(const QString& path) const;

    QString presenterId(const Lesson& lesson) const; // the static id that its presenter enters with
    bool isPresenter(const Account& account, const Lesson& lesson) const;
    bool isRegistered(const Account& account, const Lesson& lesson) const;
    int registrations(const Lesson& lesson) const;
    void enrol(const Account& account, const Lesson& lesson);

private:
    struct Keys
    {
        QMap<Link, QString> paths;
        QString presenterId;
        QStringList attendees; // ids of accounts
    };
    template <class Predicate>
    const Account* findAccount(Predicate matches) const;

    const Scheduler& m_scheduler;
    std::vector<std::unique_ptr<Lesson>> m_lessons;
    std::vector<std::unique_ptr<Account>> m_accounts;
    QHash<QString, Keys> m_keys; // by the class's code
};

QString secretText(); // 128 random bits as hexadecimal text

} // namespace practice
