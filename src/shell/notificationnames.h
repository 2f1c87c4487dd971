/*
 * Gives the notification texts one shared spelling, so that sender and receiver meet on a constant
 * instead of a typed literal. A misspelled constant fails to compile, while a misspelled literal
 * would merely match nothing. The constants are views of string literals: they own no memory, need
 * no set-up at run time and can be used from other static objects. Being inline, they are one
 * object across the sources that include them.
 */
#pragma once

#include <QLatin1StringView>

// The names of the notifications that the screens before a class send each other
// through the facade.
namespace NotificationNames {

using Name = QLatin1StringView;

// Comparison of these views is case-sensitive, and the texts follow no single pattern: "startup",
// "callFBLoginService" and "show_name_view" stand side by side. Don't build a text from the
// constant's name.
inline constexpr Name STARTUP{"startup"};
inline constexpr Name MEDIATE_VIEW{"mediateview"};
inline constexpr Name LOGINVIEW_CLICKED{"loginviewclicked"};
inline constexpr Name CLASSLINK_CLICKED{"classlinkclicked"};
// Compare whole texts, not beginnings: "loginasguest" below is also the start of this one.
inline constexpr Name LOGIN_AS_GUEST_TO_SESSION{"loginasguestto_session"};
inline constexpr Name LOGIN_AS_GUEST_TO_CLASSLINK{"loginasguesttoclasslink"};
inline constexpr Name APPVIEW_TO_SESSION{"appviewtosession"};
inline constexpr Name CALL_FBLOGIN_SERVICE{"callFBLoginService"};
inline constexpr Name FBLOGIN_FAIL_ALERT{"FBloginFailAlert"};
inline constexpr Name FB_ERROR_LOGIN{"FBErrorLogin"};
inline constexpr Name APPVIEW{"appview"};
inline constexpr Name SHOW_APPVIEW{"showappview"};
inline constexpr Name CALL_LOGIN{"calllogin"};
inline constexpr Name LOGIN_UNSUCCESS{"loginunsuccess"};
inline constexpr Name LOAD_FORGETPASSVIEW{"loadforgetpassview"};
inline constexpr Name HIDE_LOGINVIEW{"hideloginview"};
inline constexpr Name SHOW_CLASSLINK{"showclasslink"};
inline constexpr Name LOGIN_TO_SESSION{"logintosession"};
// Begins with the text of LOGIN_TO_SESSION, so a prefix test would take one for the other.
inline constexpr Name LOGIN_TO_SESSION_BY_SIGNIN{"logintosessionbysignin"};
inline constexpr Name LOGIN_TO_PARMAVIEW{"logintoparmaview"};
// The text is shorter than the name suggests; a search for it has to use "logintovirtual".
inline constexpr Name LOGIN_TO_VIRTUALCLASS{"logintovirtual"};
inline constexpr Name BACKBUTTON_FORGETPASS{"backbuttonforgetpass"};
inline constexpr Name FORGETPASS_CLICKED{"forgetpassclicked"};
inline constexpr Name HIDE_FORGETPASS{"hideforgetpass"};
inline constexpr Name WRONGUSERID{"wronguserid"};
inline constexpr Name CLASSLINK_COMMAND{"classlinkcommand"};
inline constexpr Name CALLCLSLINK_VW_ADD_ATTENDEE{"callclslinkvwaddattendee"};
// Spelled with a double l at the end of the first word, unlike UNSUCCESSFUL_CLASSLISTHANDLER.
inline constexpr Name UNSUCCESSFULL_CLASSLINK{"unsuccessfullclasslink"};
inline constexpr Name SHOW_NAME_VIEW{"show_name_view"};
inline constexpr Name SHOW_PARMAVIEW{"show_parmaView"};
inline constexpr Name CLASS_TO_VIRTUALCLASS{"class_to_virtualclass"};
inline constexpr Name SHOW_RECORDINGS_VIEW{"showrecordingsview"};
inline constexpr Name PARMA_TO_VIRTUALCLASS{"parma_to_virtualclass"};
inline constexpr Name PARMA_TO_NAMEVIEW{"parma_to_nameView"};
inline constexpr Name PARMA_REATTEMPT{"parma_reattempt"};
inline constexpr Name SS_TO_PARMAVIEW{"ssToParmaView"};
inline constexpr Name CALL_SESSIONLIST_SERVICE{"callsessionlistservice"};
inline constexpr Name SHOW_PAST_CLASSES{"showpastclasses"};
inline constexpr Name CALL_JOIN_CLASS{"calljoinclass"};
inline constexpr Name CALL_LAUNCH_CLASS{"calllaunchclass"};
inline constexpr Name HIDE_SESSIONVIEW{"hidesessionview"};
inline constexpr Name SHOW_LOGINVIEW{"showloginview"};
inline constexpr Name BIND_LIVE_CLASS{"bindliveclass"};
inline constexpr Name BIND_PAST_CLASS{"bindpastclass"};
inline constexpr Name UNSUCCESSFUL_CLASSLISTHANDLER{"unsuccessfulClasslistHandler"};
inline constexpr Name UNSUCCESS_FVARSLAUNCHHANDLER{"unsuccessfvarslaunchhandler"};
inline constexpr Name ENABLE_LAUNCH_BTN{"enablelaunchbtn"};
inline constexpr Name SHOW_VC_VIEW_FRM_SList{"showvcviewfrmslist"};
inline constexpr Name DEREGISTER{"deregister"};
inline constexpr Name SHOW_SESSIONLIST_VIEW{"showsessionlistview"};
// Written with underscores and a capital V, whereas the similar CLASS_TO_LOGINVIEW is in lower
// case throughout.
inline constexpr Name PARMA_TO_LOGINVIEW{"parma_to_loginView"};
inline constexpr Name CLASS_TO_LOGINVIEW{"classtologinview"};
inline constexpr Name CLASSVIEW_TO_SESSION{"classviewtosession"};
inline constexpr Name SHOW_VC_VIEW_FRM_SS{"enablelaunchbtn"};
inline constexpr Name CLASSLINK_BACK{"classlinkback"};
inline constexpr Name SHOW_INFO_MSG{"showinfomesg"};
inline constexpr Name FORGETPASS_MESG{"forgetpassmesg"};
inline constexpr Name LOGIN_AS_GUEST{"loginasguest"};
inline constexpr Name SESSIONLIST_DATA{"sessionlistdata"};
// Contained in the text of FETCH_PASTCLASS_LIST, so a search by "contains" would find both.
inline constexpr Name FETCH_CLASS_LIST{"classlist"};
inline constexpr Name FETCH_PASTCLASS_LIST{"pastclasslist"};
// Here the text spells out what the name shortens, so looking for one doesn't find the other.
inline constexpr Name REG_SESSIONLIST_VIEW{"registerSessionList"};

} // namespace NotificationNames
