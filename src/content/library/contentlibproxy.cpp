#include "content/library/contentlibproxy.h"

#include <QRandomGenerator>
#include <QUrl>

using namespace Qt::StringLiterals;

namespace {

const auto library = "contentlibrary"_L1;
const auto search = "contentsearch"_L1;

} // namespace

ContentLibProxy::ContentLibProxy(HttpClient& http, const Account& account, WriteLogs writeLogs)
    : m_http(http), m_account(account), m_writeLogs(std::move(writeLogs))
{}

HttpRequest ContentLibProxy::question(QLatin1StringView method, const Parameters& parameters) const
{
    QString address = m_account.ContentAPIBasePath + "?method="_L1 + method + "&sc="_L1 + m_account.SessionID;
    for (const auto& [name, value] : parameters)
        address += u'&' + name + u'=' + QString::fromLatin1(QUrl::toPercentEncoding(value));
    return {.method = HttpRequest::Post, .url = QUrl(address), .changesNothing = true};
}

void ContentLibProxy::initiateContentLibService()
{
    m_files.cancel();
    m_firstIsNext = true;
    const Parameters parameters{
        {"t"_L1, u"folder"_s}, {"a"_L1, m_account.AccountNo}, {"u"_L1, m_account.UserCode}};
    m_folders = m_http.send(question(library, parameters), [this](const HttpReply& reply) {
        const Reply folders = reply.ok() ? XmlNode::read(reply.body) : std::nullopt;
        const bool isAnswered = reply.outcome == HttpReply::Answered;
        if (!isAnswered)
            m_writeLogs(1402, {});
        onFolders(folders);
        if (!m_firstIsNext)
            return;
        if (!isAnswered) { // nor would it tell the files
            onFiles({});
            return;
        }
        askForFiles(library, {{"t"_L1, u"files"_s},
                              {"a"_L1, m_account.AccountNo},
                              {"u"_L1, m_account.UserCode},
                              {"i"_L1, u"1"_s},
                              {"d"_L1, {}},
                              {"c"_L1, u"all"_s}});
    });
}

void ContentLibProxy::initiateServiceCallForFileStructure(const ContentLibVO& question)
{
    askForFiles(library, {{"t"_L1, u"files"_s},
                          {"a"_L1, m_account.AccountNo},
                          {"u"_L1, m_account.UserCode},
                          {"i"_L1, QString::number(question.pageNo)},
                          {"d"_L1, question.folderClicked},
                          {"c"_L1, u"all"_s},
                          {"fid"_L1, question.folderId}});
}

void ContentLibProxy::initiateSearchContentLibService(const ContentLibVO& question)
{
    m_writeLogs(1404, {question.searchText});
    // The random number keeps caches from answering.
    askForFiles(search, {{"a"_L1, m_account.AccountNo},
                         {"u"_L1, m_account.UserCode},
                         {"i"_L1, {}},
                         {"t"_L1, question.searchText},
                         {"rn"_L1, QString::number(QRandomGenerator::global()->generateDouble(), 'f', 16)}});
}

void ContentLibProxy::initiateSearchCallForPageFileStructure(const ContentLibVO& question)
{
    askForFiles(search, {{"a"_L1, m_account.AccountNo},
                         {"u"_L1, m_account.UserCode},
                         {"i"_L1, QString::number(question.pageNo)},
                         {"t"_L1, question.searchText}});
}

void ContentLibProxy::askForFiles(QLatin1StringView method, const Parameters& parameters)
{
    m_firstIsNext = false;
    m_files = m_http.send(question(method, parameters), [this](const HttpReply& reply) {
        const Reply files = reply.ok() ? XmlNode::read(reply.body) : std::nullopt;
        if (reply.outcome != HttpReply::Answered)
            m_writeLogs(1402, {});
        else if (reply.ok() && !files)
            m_writeLogs(1407, {});
        onFiles(files);
    });
}
