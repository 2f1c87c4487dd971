#pragma once

#include "base/events.h"
#include "net/http.h"
#include "net/xml.h"

class PathUtilty;

struct ServiceResult // resultStatus and resultData of the object that raised it
{
    static constexpr auto name = "serviceResult";
};

// One call of the web service. The answer is an event, once for each call; when the object goes first, there
// is none.
class ServiceUtility : public EventTarget
{
public:
    using Fields = QList<std::pair<QString, QString>>;

    ServiceUtility(HttpClient& http, const PathUtilty& paths, const Scheduler& clock)
        : m_http(http), m_paths(paths), m_clock(clock)
    {}

    // Only "POST" sends anything. `query` is added to the address, `form` travels in the body.
    void initiateHttpService(const QString& httpMethod, const QString& method = {}, const Fields& query = {},
                             const Fields& form = {});
    // For what must reach the server though nobody waits for the answer any more.
    void initiateDetached(const QString& method, const Fields& form);

    int resultStatus = 0; // 1: resultData is the reply, whatever it says; 0: there is none
    XmlNode resultData;

private:
    HttpRequest request(const QString& method, const Fields& query, const Fields& form) const;

    HttpClient& m_http;
    const PathUtilty& m_paths;
    const Scheduler& m_clock;
    HttpCall m_call;
};

// The envelope of every reply.
namespace reply {

enum class Status { Ok, Fail, Neither };
Status status(const XmlNode& root);
XmlNode method(const XmlNode& root, const char* name); // what the method gave; none unless its st is "true"
QString errorCode(const XmlNode& root);                // of a failure, a single word

} // namespace reply
