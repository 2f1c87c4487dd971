/*
 * Keeps classes, accounts and links in memory and answers who may do what in a class. Classes and
 * accounts are held by pointer, so references handed out stay valid while the lists grow. The
 * links, the presenter's id and the attendees of a class are kept apart from it, under its code;
 * they are created in addLesson(), and for a class that didn't come from there the lookups find
 * only empty values.
 */
#include "practice/server/school.h"

#include <QRandomGenerator>
#include <algorithm>
#include <array>

using namespace Qt::StringLiterals;

namespace practice {

QString secretText()
{
    std::array<quint32, 4> bits;
    QRandomGenerator::system()->fillRange(bits.data(), bits.size());
    // Four numbers of 32 bits make 16 bytes and so 32 hexadecimal digits. fromRawData() only
    // points at bits, and toHex() makes the copy that outlives them.
    return QString::fromLatin1(
        QByteArray::fromRawData(reinterpret_cast<const char*>(bits.data()), sizeof bits).toHex());
}

Lesson& School::addLesson(LessonPlan plan, const Account* presenter)
{
    // The code must be settled first, since the keys are filed under it.
    if (plan.code.isEmpty())
        plan.code = secretText();
    // The account's name replaces a presenter's name given in the plan.
    if (presenter)
        plan.presenter = presenter->name();
    QMap<Link, QString> paths;
    // Each link gets a secret of its own, so knowing the attendee link doesn't help to find the
    // presenter's.
    for (const Link link : {Link::Presenter, Link::Attendee, Link::Recording})
        paths.insert(link, "/class/"_L1 + secretText());
    // Has to happen before the plan is moved into the lesson, as its code is needed here. Without
    // an account the presenter's id is a fresh secret, so no account counts as presenter.
    m_keys.insert(plan.code, {paths, presenter ? presenter->staticId : secretText(), {}});
    return *m_lessons.emplace_back(std::make_unique<Lesson>(m_scheduler, std::move(plan)));
}

Lesson* School::lesson(const QString& code) const
{
    for (const auto& lesson : m_lessons) {
        if (lesson->plan().code == code)
            return lesson.get();
    }
    return nullptr;
}

const Account& School::addAccount(const QString& firstName, const QString& lastName, const QString& password)
{
    const QString login = firstName.toLower() + "@practice.example"_L1;
    // Services know people by this number alone, so it can't be a running one.
    const QString id = QString::number(QRandomGenerator::system()->bounded(100'000'000, 2'000'000'000));
    // A password made up here is the first 15 of 32 hexadecimal digits.
    return *m_accounts.emplace_back(
        std::make_unique<Account>(Account{id, login, password.isEmpty() ? secretText().left(15) : password,
                                          firstName, lastName, secretText()}));
}

template <class Predicate>
const Account* School::findAccount(Predicate matches) const
{
    const auto found =
        std::find_if(m_accounts.begin(), m_accounts.end(), [&](auto& each) { return matches(*each); });
    return found == m_accounts.end() ? nullptr : found->get();
}

const Account* School::account(const QString& id) const
{
    return findAccount([&](const Account& each) { return each.id == id; });
}

const Account* School::signIn(const QString& login, const QString& password) const
{
    return findAccount([&](const Account& each) { return each.login == login && each.password == password; });
}

bool School::hasLogin(const QString& login) const
{
    return findAccount([&](const Account& each) { return each.login == login; });
}

QString School::path(const Lesson& lesson, Link link) const { return m_keys[lesson.plan().code].paths[link]; }

// Compares the whole path with the three links of each class; the key of the one that matches
// tells the role.
std::optional<School::Invitation> School::invitation(const QString& path) const
{
    for (const auto& lesson : m_lessons) {
        const auto& paths = m_keys[lesson->plan().code].paths;
        for (auto known = paths.cbegin(); known != paths.cend(); ++known) {
            if (*known == path)
                return Invitation{lesson.get(), known.key()};
        }
    }
    return std::nullopt;
}

QString School::presenterId(const Lesson& lesson) const { return m_keys[lesson.plan().code].presenterId; }

bool School::isPresenter(const Account& account, const Lesson& lesson) const
{
    return presenterId(lesson) == account.staticId;
}

bool School::isRegistered(const Account& account, const Lesson& lesson) const
{
    return m_keys[lesson.plan().code].attendees.contains(account.id);
}

int School::registrations(const Lesson& lesson) const
{
    return int(m_keys[lesson.plan().code].attendees.size());
}

void School::enrol(const Account& account, const Lesson& lesson)
{
    auto& attendees = m_keys[lesson.plan().code].attendees;
    // Keeps an account from being listed twice, which registrations() relies on when it takes the
    // length of the list as the count.
    if (!attendees.contains(account.id))
        attendees.append(account.id);
}

} // namespace practice
