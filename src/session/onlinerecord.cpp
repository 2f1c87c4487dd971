/*
 * Leaves a framed text record about the user, his client and his connection in the shared object
 * "logInfo". start() waits a second, opens the object and tells this through opened(); write()
 * stores the record two seconds later. Both steps use m_step, the second one taking the place of
 * the first.
 */
#include "session/onlinerecord.h"

#include "base/delimited.h"
#include "base/numbers.h"
#include "session/classtime.h"
#include "shell/globalinfo.h"
#include "shell/userinformation.h"

using namespace Qt::StringLiterals;

void OnlineRecord::start(const Record& ownUser, const Record& addresses, std::function<void()> opened)
{
    auto& scheduler = m_context.platform.scheduler;
    m_step = scheduler.after(1s, [=, this, &scheduler] {
        auto* connection = m_context.main();
        // There is no second try: without a main connection or device details the object is not
        // opened and opened() does not run.
        if (!connection || m_context.user.objUserExtraInfo.isEmpty())
            return;
        m_object = connection->sharedObject(u"logInfo"_s);
        m_step = scheduler.after(2s, [=, this] { write(ownUser, addresses); });
        opened();
    });
}

void OnlineRecord::write(const Record& ownUser, const Record& addresses)
{
    // Time and user id form the key, such as "5000_42" for user 42 at 5000 ms, so a later join
    // adds a record instead of replacing the earlier one.
    if (m_object)
        m_object->set(numberText(m_context.time.timeInMilliSec()) + u'_' +
                          QString::number(m_context.info.UserID),
                      compose(ownUser, addresses));
}

QString OnlineRecord::compose(const Record& ownUser, const Record& addresses) const
{
    const GlobalInfo& info = m_context.info;
    const Record& device = m_context.user.objUserExtraInfo;
    const auto* streaming = m_context.streaming();
    // Readers can only go by position: 8 fields here, 9 from the user record and 7 about device
    // and times make 24. An empty value is appended too, so that the ones after it keep their
    // place.
    QStringList fields{u"online"_s,
                       QString::number(info.UserID),
                       info.UserName,
                       info.UserType(),
                       info.logMark,
                       addresses.text(u"ip"),
                       streaming ? streaming->address() + u'_' + info.getStreamingServerIP()
                                 : addresses.text(u"uri"),
                       addresses.text(u"pageUrl")};
    for (const auto field :
         {u"userAudio", u"userVideo", u"userWriting", u"userAudioDevice", u"userVideoDevice", u"audioStatus",
          u"videoStatus", u"reconnect", u"userBlocked"})
        fields.append(ownUser.text(field));
    fields += {device.text(u"OS"),
               device.text(u"screenResolutionX") + u" X "_s + device.text(u"screenResolutionY"),
               device.text(u"version") + u'(' + device.text(u"debugerVersion") + u')',
               device.text(u"languageClient"),
               device.text(u"userWebBrowser"),
               numberText(m_context.time.timeInMilliSec()),
               addresses.text(u"time")};
    for (QString& field : fields) // names of people and devices may contain anything
        field = delimited::plain(field);
    return delimited::frame(fields);
}
