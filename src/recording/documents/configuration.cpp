#include "recording/documents/configuration.h"

using namespace Qt::StringLiterals;

namespace recording {

Configuration Configuration::read(const XmlNode& root)
{
    Configuration read;
    read.documents = root.child("httpbasepath").text();
    read.streams = root.child("rtmpbasepath").text();
    read.olderShares = root.child("rtmpjavapath").text();
    read.pngPictures = root.child("httppnggifpath").text();
    read.jpgPictures = root.child("httpjpgpath").text();
    for (const XmlNode& server : root.child("rs").children("n"))
        read.shareServers.insert(server.attribute("k"), {server.attribute("h"), server.attribute("r")});
    return read;
}

std::vector<Resource> Resource::readAll(const XmlNode& root)
{
    std::vector<Resource> list;
    for (const XmlNode& entry : root.children("resourse")) { // spelled so by whoever writes the lists
        const QString type = entry.attribute("type");
        list.push_back({entry.attribute("name"), entry.attribute("path"),
                        type == u"jpg"_s || type == u"png"_s || type == u"gif"_s});
    }
    return list;
}

} // namespace recording
