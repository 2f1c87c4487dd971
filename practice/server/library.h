#pragma once

#include "practice/server/web.h"

namespace practice {

// The account's library: folders and files, and the documents and presentations in it.
class Library
{
public:
    explicit Library(const Addresses& addresses) : m_addresses(addresses) {}

    WebReply list(const WebRequest& request) const; // of the content API, as are searches
    WebReply get(const QString& path) const;        // "/library/…"

    struct File
    {
        QString label;
        QString type; // the extension
        int pages = 1;
        int status = 2; // 2 ready, 0 in work, 3 failed
        QString folder;
    };
    QString address(const File& file) const;
    static const std::vector<File>& files();

private:
    const Addresses& m_addresses;
};

} // namespace practice
