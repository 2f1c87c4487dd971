#pragma once

#include "base/scheduler.h"
#include "content/contenthosts.h"

class HttpClient;
class Worker;

// What a player of slides or pages needs of the class, live or past, that it shows something to.
struct PlayerSettings
{
    Scheduler& scheduler;
    HttpClient& http;
    Worker& worker;
    ContentHosts hosts;
    std::function<void(int code, const QStringList& fields)> writeLogs;
};
