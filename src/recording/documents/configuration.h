#pragma once

#include "net/xml.h"

#include <QHash>

namespace recording {

// Where the parts of a recording lie. What a base address is joined with follows it directly.
struct Configuration
{
    QString documents;   // httpbasepath
    QString streams;     // rtmpbasepath: cameras, microphones and most shared screens
    QString olderShares; // rtmpjavapath
    QString pngPictures; // httppnggifpath
    QString jpgPictures; // httpjpgpath
    struct ShareServer
    {
        QString files;   // the base of its recordings as files
        QString streams; // the address of its media server
    };
    QHash<QString, ShareServer> shareServers;

    static Configuration read(const XmlNode& root);
};

// One entry of the list of what belongs to a recording.
struct Resource
{
    QString name;
    QString path;
    bool isPicture = false; // loaded by whoever shows it

    static std::vector<Resource> readAll(const XmlNode& root);
};

} // namespace recording
