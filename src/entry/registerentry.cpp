#include "entry/appoptionsproxy.h"
#include "entry/appoptionviewmvcmediator.h"
#include "entry/classlinkviewmediator.h"
#include "entry/forgetpass.h"
#include "entry/loginviewmediator.h"
#include "entry/parmamsgviewmediator.h"
#include "entry/sessionlistviewmediator.h"

using namespace Qt::StringLiterals;

namespace {

template <class T>
T& addProxy(EntryHost& host)
{
    auto proxy = std::make_unique<T>(host);
    T& made = *proxy;
    host.facade().registerProxy(QString::fromLatin1(T::NAME), std::move(proxy));
    return made;
}

template <class T>
void addView(EntryHost& host, const QString& id)
{
    host.facade().registerView(id, [&host](NavigatorView& view) { return std::make_unique<T>(host, view); });
}

} // namespace

void registerEntry(EntryHost& host)
{
    using namespace NotificationNames;
    auto& classes = addProxy<SessionListProxy>(host);
    auto& link = addProxy<ClassLinkProxy>(host);
    auto& login = addProxy<LoginProxy>(host);
    auto& password = addProxy<ForgetPassProxy>(host);
    auto& social = addProxy<AppOptionsProxy>(host);

    auto& facade = host.facade();
    facade.registerCommand(CALL_LOGIN,
                           [&login](const Notification& n) { login.initiateLoginService(n.as<LoginVO>()); });
    facade.registerCommand(CALL_FBLOGIN_SERVICE,
                           [&social](const Notification&) { social.initiateFBLoginService(); });
    facade.registerCommand(FORGETPASS_CLICKED, [&password](const Notification& n) {
        password.initiateForgetPassService(n.as<ForgotPassVO>());
    });
    facade.registerCommand(CLASSLINK_COMMAND, [&link](const Notification& n) {
        link.initiateLoginService(n.as<ClassLinkVO>());
    });
    facade.registerCommand(CALLCLSLINK_VW_ADD_ATTENDEE,
                           [&link](const Notification&) { link.callClsLinkVwAddAttendee(); });
    facade.registerCommand(CALL_SESSIONLIST_SERVICE, [&classes](const Notification& n) {
        classes.initiateClasslistService(n.as<SessionListVO>(), SessionListProxy::Live);
    });
    facade.registerCommand(SHOW_PAST_CLASSES, [&classes](const Notification& n) {
        classes.initiateClasslistService(n.as<SessionListVO>(), SessionListProxy::Past);
    });
    facade.registerCommand(CALL_LAUNCH_CLASS, [&classes](const Notification& n) {
        classes.launchVCHandler(n.as<SessionListVO>());
    });
    facade.registerCommand(CALL_JOIN_CLASS, [&classes](const Notification& n) {
        classes.JoinClassHandler(n.as<SessionListVO>());
    });

    addView<AppOptionViewMVCMediator>(host, u"AppOptionsViewMVC"_s);
    addView<LoginViewMediator>(host, u"LoginView"_s);
    addView<ClassLinkViewMediator>(host, u"ClassLinkView"_s);
    addView<ForgetPassViewMediator>(host, u"ForgetPassView"_s);
    addView<SessionListViewMediator>(host, u"SessionListView"_s);
    addView<ParmaMsgViewMediator>(host, u"ParmaMsgView"_s);
}
