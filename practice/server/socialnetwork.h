#pragma once

#include "practice/server/school.h"
#include "practice/server/web.h"

namespace practice {

// A social network with one member, to try signing in through it. Nobody else's account can be entered this
// way.
class SocialNetwork
{
public:
    explicit SocialNetwork(School& school) : m_school(school) {}

    WebReply dialog(const WebRequest& request); // the page on which the member agrees or not
    WebReply profile(const WebRequest& request) const;
    const Account* owner(const QString& accessToken) const; // none when the network gave out no such token

private:
    const Account& member();

    School& m_school;
    const Account* m_member = nullptr;
    QStringList m_tokens;
};

} // namespace practice
