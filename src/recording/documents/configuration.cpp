/*
 * Reads a recording's settings from XML into plain values: the base addresses of its parts, its
 * share servers by their keys, and the list of its resources.
 */
#include "recording/documents/configuration.h"

using namespace Qt::StringLiterals;

namespace recording {

Configuration Configuration::read(const XmlNode& root)
{
    // Trimmed because the rest of an address is joined on directly: a line break after the base
    // would end up in its middle.
    const auto address = [&](const char* name) { return root.child(name).text().trimmed(); };
    Configuration read;
    read.documents = address("httpbasepath");
    read.streams = address("rtmpbasepath");
    read.olderShares = address("rtmpjavapath");
    read.pngPictures = address("httppnggifpath");
    read.jpgPictures = address("httpjpgpath");
    // Of servers with the same key the last one stays.
    for (const XmlNode& server : root.child("rs").children("n"))
        read.shareServers.insert(server.attribute("k"), {server.attribute("h"), server.attribute("r")});
    return read;
}

std::vector<Resource> Resource::readAll(const XmlNode& root)
{
    std::vector<Resource> list;
    for (const XmlNode& entry : root.children("resourse")) { // spelled so by whoever writes the lists
        const QString type = entry.attribute("type");
        list.push_back({entry.attribute("name"), entry.attribute("path").replace(u'\\', u'/'),
                        type == u"jpg"_s || type == u"png"_s || type == u"gif"_s});
    }
    return list;
}

} // namespace recording
