#pragma once

#include "base/worker.h"
#include "content/contenthosts.h"

class HttpClient;

// Where a board finds what its tabs tell to show.
struct ContentSources
{
    HttpClient& http;
    std::unique_ptr<Worker> worker; // reads the pictures
    ContentHosts slides;
    ContentHosts documents; // lists of pages
    ContentHosts pages;
    QString imageEnding;    // of the names of slide pictures
    QString supportAddress; // for people who can't see a slide
};
