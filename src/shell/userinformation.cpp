/*
 * Builds the two records that describe the user and his device to the server, and remembers the
 * ids that the server gives him. getUserInfo comes first: it makes the connect record anew,
 * settles who the person is in m_person and adds ids remembered from an earlier join. rememberIds
 * later writes the server's ids into the same record and into the store, where the next
 * getUserInfo finds them. logMark also rests on m_person.
 */
#include "shell/userinformation.h"

#include "device/deviceinfo.h"
#include "device/sealing.h"
#include "device/stores.h"
#include "shell/checkdeviceconfig.h"
#include "shell/globalinfo.h"

#include <QGuiApplication>
#include <QLibraryInfo>
#include <QMessageAuthenticationCode>
#include <QScreen>

using namespace Qt::StringLiterals;

namespace {

// The text "none" counts as absent, but an empty text does not; callers that care about that test
// it themselves.
bool isMissing(const Value& value) { return value.isNothing() || value.toText() == "none"_L1; }

Value orMinusOne(const Value& value) { return isMissing(value) ? Value(-1) : value; }

// Narrows any role to two: "Presenter" gives "p", "student" gives "a".
QString userType(const Value& claimed)
{
    const QString type = claimed.toText(u"p"_s).toLower();
    return type == "p"_L1 || type == "presenter"_L1 ? u"p"_s : u"a"_s;
}

// Under one key for each class and role, and beside it whose they are.
QString keyOfIds(const QString& sessionId, const QString& userType) { return sessionId + u'_' + userType; }
// For class 12 entered as presenter, the ids are under "12_p" and their owner under "12_p_person".
QString keyOfPerson(const QString& idsKey) { return idsKey + "_person"_L1; }
// rememberIds joins with this and addRememberedIds splits by it: "345|²|78" is server id 345 and
// user id 78. With another separator, entries already stored would no longer split into two.
const QString betweenIds = u"|²|"_s;

} // namespace

void UserInformation::getUserInfo(const Record& input, GlobalInfo& info)
{
    const Value code = orMinusOne(input.value(u"userCode"));
    const QString type = userType(input.value(u"userType"));
    const QString os = m_config.operatingSystem();
    const bool isNameless =
        isMissing(input.value(u"userName")) || input.text(u"userName").trimmed().isEmpty();
    info.UserCode = code.toText();
    info.setUserType(type);

    // Assigning a whole new record also drops the ids of the class before, so userID is absent
    // until addRememberedIds or rememberIds sets it.
    userInformationObj = {{u"sessionID"_s, input.value(u"sessionID")},
                          {u"isSessionUpdated"_s, input.value(u"isSessionUpdated")},
                          {u"userType"_s, type},
                          {u"userStaticID"_s, orMinusOne(input.value(u"userStaticID"))},
                          {u"ip"_s, input.value(u"ip")},
                          {u"poolName"_s, input.value(u"poolName")}};
    // The field is left out altogether when the session record has none, unlike its neighbours,
    // which are set in any case.
    if (!input.value(u"udt").isNothing())
        userInformationObj.set(u"udt", input.value(u"udt"));
    const std::pair<QStringView, Value> rest[] = {
        {u"userNameStatus", isNameless ? u"-1"_s : u"0"_s},
        {u"userName", isNameless ? Value(u"Guest"_s) : input.value(u"userName")},
        {u"userVideo", "false"},
        {u"userAudio", "false"},
        {u"userWriting", "false"},
        {u"OS", os},
        {u"audioStatus", ""},
        {u"videoStatus", ""},
        {u"groupName", "Group"},
        {u"groupID", "-1"},
        {u"groupUserType", type},
        {u"userBlocked", "0"},
        {u"userRaisehand", "0"},
        {u"userKickedoff", "1"},
        {u"inProgress", "0"},
        {u"userAudioDevice", input.value(u"userAudioDevice")},
        {u"userVideoDevice", input.value(u"userVideoDevice")},
        {u"userSettings", input.value(u"userSettings")},
    };
    for (const auto& [key, value] : rest)
        userInformationObj.set(key, value);
    const QString account = orMinusOne(input.value(u"userStaticID")).toText();
    // Must follow the loop, which sets userName. Somebody without an account is known by his name
    // alone, so nameless users all count as the same person, "Guest".
    m_person = account.isEmpty() || account == "-1"_L1 ? userInformationObj.text(u"userName") : account;
    // Needs both sessionID and userType in the record and m_person, so it can't move further up.
    addRememberedIds(info);

    const QScreen* screen = QGuiApplication::primaryScreen();
    // QScreen gives device-independent pixels; 400 by 800 at a ratio of 2 is reported as 800 by
    // 1600. Without a screen, the empty QSize reports -1 for both.
    const QSize size = screen ? screen->size() * screen->devicePixelRatio() : QSize();
    objUserExtraInfo = {{u"userCode"_s, code},
                        {u"screenResolutionX"_s, size.width()},
                        {u"screenResolutionY"_s, size.height()},
                        {u"OS"_s, os},
                        {u"version"_s, QString::fromLatin1(qVersion())},
                        {u"debugerVersion"_s, QLibraryInfo::isDebugBuild()},
                        {u"languageClient"_s, m_device.language()},
                        {u"userWebBrowser"_s, "Not Available"},
                        {u"userPortNum"_s, "1935"}};
}

void UserInformation::rememberIds(const Record& user, LocalStore& store)
{
    // The current record gets the ids at once, so a reconnect within the class sends them without
    // reading the store.
    userInformationObj.set(u"userServerID", user.value(u"userServerID"));
    userInformationObj.set(u"userID", user.value(u"userID"));
    // The role is the one the server reports, so the ids are found again only by an entry in that
    // same role.
    const QString key = keyOfIds(userInformationObj.text(u"sessionID"), user.text(u"userType").toLower());
    store.set(key, user.text(u"userServerID") + betweenIds + user.text(u"userID"));
    store.set(keyOfPerson(key), m_person);
}

QString UserInformation::logMark(LocalStore& store) const
{
    const QString key = u"key"_s;
    // Made once and then kept: 32 random bytes as 64 hex digits. If the entry is lost, the same
    // person gets a different mark. The name "key" can't clash with the stored ids, whose keys
    // contain an underscore.
    if (store.value(key).toText().isEmpty())
        store.set(key, QString::fromLatin1(sealing::randomBytes(32).toHex()));
    // The hex digits themselves, not the bytes they stand for, are the HMAC key. The mark is the
    // first 16 digits of the result, or 64 bits.
    return QString::fromLatin1(QMessageAuthenticationCode::hash(m_person.toUtf8(),
                                                                store.value(key).toText().toLatin1(),
                                                                QCryptographicHash::Sha256)
                                   .toHex()
                                   .left(16));
}

// The ids that the server gave at the last join of this class, in the same role. Several people may share
// this device: by somebody else's ids one would take his place.
void UserInformation::addRememberedIds(const GlobalInfo& info)
{
    const QString key = keyOfIds(userInformationObj.text(u"sessionID"), userInformationObj.text(u"userType"));
    const LocalStore* const store = info.localSessionInfo;
    // Without a store, or when the person recorded beside the ids is another, the user enters as
    // new.
    const bool isOwn = store && store->value(keyOfPerson(key)).toText(m_person) == m_person;
    const Value remembered = isOwn ? store->value(key) : Value();
    // Splitting an empty text still gives one empty element, so first() is valid even with nothing
    // remembered.
    const QStringList ids = remembered.toText().split(betweenIds);
    const QString serverId = ids.first(), userId = ids.value(1);
    userInformationObj.set(u"reconnect", !remembered.isNothing());
    userInformationObj.set(u"maxVideoCount", maxVideoCount);
    userInformationObj.set(u"userServerID", remembered.isNothing() ? u"-1"_s : serverId);
    // An entry without the separator holds a server id only; userID is then left out instead of
    // being sent empty.
    if (ids.size() > 1)
        userInformationObj.set(u"userID", userId);
}
