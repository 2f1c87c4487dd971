#pragma once

#include "base/asked.h"
#include "content/library/contentlibproxy.h"
#include "content/library/customtreenew.h"
#include "content/library/rhslist.h"

// The library in which a presenter looks for what he wants to show: walks through its folders, searches it
// and adds one file to the class. What becomes of the file is the class's affair.
class ContentLibMediator final : public QObject
{
    Q_OBJECT
    QML_ELEMENT
    QML_UNCREATABLE("a class makes it")
    Q_PROPERTY(CustomTreeNew* tree READ tree CONSTANT)
    Q_PROPERTY(RHSList* list READ list CONSTANT)
    Q_PROPERTY(bool busy READ isBusy NOTIFY changed)
    Q_PROPERTY(bool foldersMissing READ areFoldersMissing NOTIFY changed)
    Q_PROPERTY(bool refreshShown READ isRefreshShown NOTIFY changed)
    Q_PROPERTY(Content content READ content NOTIFY changed)
    Q_PROPERTY(bool canAdd READ canAdd NOTIFY changed) // a file is chosen
    Q_PROPERTY(QString searchText READ searchText NOTIFY searchTextChanged)
public:
    enum Content { Nothing, Files, NoResult, EmptyLibrary, Unreachable };
    Q_ENUM(Content)

    // The class knows what was shown in it before.
    struct Class
    {
        std::function<bool(const ContentInfo&)> isUsed;
        std::function<void(const ContentInfo&)> add;
        std::function<void()> askToAddAgain; // whoever agrees calls addAgain()
    };
    ContentLibMediator(HttpClient& http, const ContentLibProxy::Account& account, RHSList::TextOf textOf,
                       ContentLibProxy::WriteLogs writeLogs, Class theClass);

    void openAgain(); // as it was left, with the files that are there now
    Q_INVOKABLE void search(const QString& text);
    Q_INVOKABLE void refresh();
    Q_INVOKABLE void add();
    Q_INVOKABLE void cancel();
    Q_INVOKABLE void back() { emit Back2VC(); }
    void addAgain();

    CustomTreeNew* tree() { return &m_tree; }
    RHSList* list() { return &m_list; }
    bool isBusy() const { return m_files.isAsking(); }
    bool areFoldersMissing() const { return m_folders.hasFailed() && !m_folders.answer(); }
    bool isRefreshShown() const;
    Content content() const;
    bool canAdd() const { return m_canAdd; }
    const QString& searchText() const { return m_question.searchText; }

signals:
    void changed();
    void searchTextChanged(); // by the library: the box follows
    void Back2VC();

private:
    void load();
    void openFolder();
    void requestPage();
    void hearFolders(const ContentLibProxy::Reply& reply);
    void hearFiles(const ContentLibProxy::Reply& reply);

    const ContentLibProxy::WriteLogs m_writeLogs;
    const Class m_class;
    ContentLibProxy m_proxy;
    CustomTreeNew m_tree;
    RHSList m_list;
    Asked<QString> m_folders; // tells how the first one is called
    Asked<Content> m_files;
    ContentLibVO m_question;
    std::optional<QString> m_lastClickedFolder = QString();
    bool m_isSearch = false;
    bool m_canAdd = false;
    ContentInfo m_chosen;
    ContentInfo m_asked; // the file of the question whether to add it again
};
