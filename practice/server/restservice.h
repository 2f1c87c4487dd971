#pragma once

#include "practice/server/pastclasses.h"
#include "practice/server/school.h"
#include "practice/server/socialnetwork.h"
#include "practice/server/web.h"

class QXmlStreamWriter;

namespace practice {

// The web service: every method by its name, with form fields in and XML out.
class RestService
{
public:
    RestService(School& school, const SocialNetwork& network, const PastClasses& past,
                const Addresses& addresses)
        : m_school(school), m_network(network), m_past(past), m_addresses(addresses)
    {}
    WebReply answer(const QString& method, const QHash<QString, QString>& form);

    static WebReply failure(const QString& method, const QString& code);

private:
    // Writes what stands inside the method's element; returns an error code, or nothing when all is well.
    using Form = QHash<QString, QString>;
    QString authenticate(const Form& form, QXmlStreamWriter& xml);
    QString signInSocially(const Form& form, QXmlStreamWriter& xml);
    QString sendPassword(const Form& form, QXmlStreamWriter& xml);
    QString listClasses(const Form& form, QXmlStreamWriter& xml, bool past);
    QString launch(const Form& form, QXmlStreamWriter& xml);
    void writeRecording(const Lesson& lesson, QXmlStreamWriter& xml) const;
    QString resolveLink(const Form& form, QXmlStreamWriter& xml);
    QString findRecording(const Form& form, QXmlStreamWriter& xml);
    QString countView(const Form& form, QXmlStreamWriter& xml);
    QString addAttendee(const Form& form, QXmlStreamWriter& xml);
    QString findStreamingServer(const Form& form, QXmlStreamWriter& xml);
    QString beginClass(const Form& form, QXmlStreamWriter& xml);
    QString endClass(const Form& form, QXmlStreamWriter& xml);

    void writeAccount(const Account& account, QXmlStreamWriter& xml) const;
    void writeRow(const Lesson& lesson, const Account* account, QXmlStreamWriter& xml) const;
    void writeEntry(const Lesson& lesson, bool asPresenter, const Account* account, const QString& guestName,
                    QXmlStreamWriter& xml) const;
    QString mediaServer() const; // as it stands in an answer
    QString obstacle(Lesson& lesson, bool forPresenter) const;

    School& m_school;
    const SocialNetwork& m_network;
    const PastClasses& m_past;
    QMap<QString, int> m_views; // of recordings, by the class's code
    const Addresses& m_addresses;
};

} // namespace practice
