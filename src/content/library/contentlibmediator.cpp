#include "content/library/contentlibmediator.h"

using namespace Qt::StringLiterals;

ContentLibMediator::ContentLibMediator(HttpClient& http, const ContentLibProxy::Account& account,
                                       RHSList::TextOf textOf, ContentLibProxy::WriteLogs writeLogs,
                                       Class theClass)
    : m_writeLogs(writeLogs), m_class(std::move(theClass)), m_proxy(http, account, std::move(writeLogs)),
      m_list(std::move(textOf))
{
    m_proxy.onFolders = [this](const ContentLibProxy::Reply& reply) { hearFolders(reply); };
    m_proxy.onFiles = [this](const ContentLibProxy::Reply& reply) { hearFiles(reply); };
    connect(&m_tree, &CustomTreeNew::nodeClicked, this, &ContentLibMediator::openFolder);
    connect(&m_list, &RHSList::pageClickedEvent, this, [this] {
        m_question.pageNo = m_list.st_Page();
        requestPage();
    });
    connect(&m_list, &RHSList::addContent, this, [this](const ContentInfo& file) {
        m_chosen = file;
        m_canAdd = true;
        emit changed();
    });
    load();
}

void ContentLibMediator::load()
{
    m_folders.ask();
    m_files.ask();
    emit changed();
    m_proxy.initiateContentLibService();
}

// What was added may have been deleted from the class since, and is wanted again.
void ContentLibMediator::openAgain()
{
    if (content() != Files || isBusy())
        return;
    requestPage();
    emit changed();
}

void ContentLibMediator::hearFolders(const ContentLibProxy::Reply& reply)
{
    if (reply) {
        m_tree.treeXmlReceiver(*reply);
        m_list.setRootName(m_tree.rootName);
        m_writeLogs(1406, {});
    }
    m_folders.hear(reply ? std::optional(m_tree.rootName) : std::nullopt);
    emit changed();
}

// Whatever comes of a request, the library can be used again.
void ContentLibMediator::hearFiles(const ContentLibProxy::Reply& reply)
{
    if (reply) {
        const auto kind = m_list.fileXmlReceiver(*reply);
        m_files.hear(kind == RHSList::Content::Files      ? Files
                     : kind == RHSList::Content::NoResult ? NoResult
                                                          : EmptyLibrary);
    } else {
        m_files.hear({});
        m_lastClickedFolder.reset(); // a tap on the same folder tries again
    }
    emit changed();
}

ContentLibMediator::Content ContentLibMediator::content() const
{
    if (m_files.hasFailed())
        return Unreachable;
    return m_files.answer() ? *m_files.answer() : Nothing;
}

bool ContentLibMediator::isRefreshShown() const
{
    return !isBusy() && (m_folders.hasFailed() || content() != Files || m_isSearch);
}

void ContentLibMediator::openFolder()
{
    if (m_tree.folderName == m_lastClickedFolder)
        return; // it was only opened or closed
    m_lastClickedFolder = m_tree.folderName;
    if (m_folders.isAsking()) { // new ones would close this one under his finger
        m_proxy.forgetFolders();
        m_folders.hear({});
    }
    m_isSearch = false;
    m_question = {.folderClicked = m_tree.folderName, .folderId = m_tree.folderID};
    emit searchTextChanged();
    m_list.showFolder(m_tree.currentFolder, m_tree.selectedNodeIndex == 0, m_tree.getIsTavContent);
    requestPage();
}

void ContentLibMediator::requestPage()
{
    m_files.ask();
    cancel();
    if (m_isSearch) {
        m_proxy.initiateSearchCallForPageFileStructure(m_question);
        m_writeLogs(1404, {m_question.searchText});
    } else {
        m_proxy.initiateServiceCallForFileStructure(m_question);
        m_writeLogs(1403, {m_question.folderClicked, QString::number(m_question.pageNo)});
    }
}

void ContentLibMediator::search(const QString& text)
{
    const QString wanted = text.trimmed();
    if (wanted.isEmpty())
        return;
    m_lastClickedFolder.reset(); // a tap on it leads back
    m_isSearch = true;
    m_question = {.searchText = wanted};
    emit searchTextChanged();
    m_list.showSearch(wanted);
    m_files.ask();
    cancel();
    m_proxy.initiateSearchContentLibService(m_question);
}

void ContentLibMediator::refresh()
{
    m_isSearch = false;
    m_question = {};
    m_lastClickedFolder = QString();
    emit searchTextChanged();
    m_tree.clearSelection();
    m_list.showFolder({}, true, false);
    cancel();
    m_writeLogs(1405, {});
    load();
}

void ContentLibMediator::cancel()
{
    m_list.removeItemSelection(false);
    m_canAdd = false;
    emit changed();
}

void ContentLibMediator::add()
{
    if (!m_canAdd)
        return;
    const ContentInfo file = m_chosen;
    m_list.removeItemSelection(true);
    m_canAdd = false;
    emit changed();
    if (m_class.isUsed(file)) {
        m_asked = file;
        m_class.askToAddAgain();
    } else {
        m_class.add(file);
    }
}

void ContentLibMediator::addAgain()
{
    if (!m_asked.fileSource.isEmpty())
        m_class.add(std::exchange(m_asked, {}));
}
