#pragma once

#include "net/http.h"
#include "net/xml.h"

#include <optional>

// What is asked of the library. The screen fills it in and the service reads it.
struct ContentLibVO
{
    QString searchText;
    int pageNo = 1;
    QString folderClicked; // its path
    QString folderId;
};

// Asks the account's library for its folders, the files in them, and what a search finds. A new question
// takes the place of the one before, so that no late answer shows the files of another folder.
class ContentLibProxy
{
public:
    struct Account
    {
        QString ContentAPIBasePath;
        QString SessionID;
        QString AccountNo; // with the user's code it opens the library: no address may be written to a log
        QString UserCode;
    };
    using WriteLogs = std::function<void(int code, const QStringList& fields)>;
    using Reply = std::optional<XmlNode>; // nothing when there is none

    ContentLibProxy(HttpClient& http, const Account& account, WriteLogs writeLogs);

    // The folders, then the files of the first one, unless something else was asked for meanwhile.
    void initiateContentLibService();
    void forgetFolders() { m_folders.cancel(); }
    void initiateServiceCallForFileStructure(const ContentLibVO& question);
    void initiateSearchContentLibService(const ContentLibVO& question);
    void initiateSearchCallForPageFileStructure(const ContentLibVO& question);

    std::function<void(const Reply&)> onFolders;
    std::function<void(const Reply&)> onFiles; // of a folder or a search

private:
    using Parameters = std::vector<std::pair<QLatin1StringView, QString>>;
    HttpRequest question(QLatin1StringView method, const Parameters& parameters) const;
    void askForFiles(QLatin1StringView method, const Parameters& parameters);

    HttpClient& m_http;
    const Account m_account;
    const WriteLogs m_writeLogs;
    HttpCall m_folders, m_files;
    bool m_firstIsNext = false; // its files are asked for once the folders are here
};
