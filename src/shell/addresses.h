#pragma once

#include <QString>

class Settings;

// Where the operator's services are. A setting with the service's own name gives its whole address;
// "webService" and "mediaServer" move all the others at once, as for a trial on one machine.
namespace addresses {

bool isServiceKnown(const Settings& settings); // or else nobody can sign in or enter a class
QString web(const Settings& settings, const QString& name, const QString& path);
QString media(const Settings& settings, const QString& name, const QString& path); // rtmp://
QString mediaServer(const Settings& settings);                                     // the host alone
QString support(const Settings& settings); // whom messages name for help; empty: nobody

} // namespace addresses
