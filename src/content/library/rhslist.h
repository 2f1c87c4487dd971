#pragma once

#include "base/recordlist.h"
#include "content/library/pagingcomponent.h"
#include "net/xml.h"

// The file that the presenter has chosen.
struct ContentInfo
{
    QString fileName;
    QString fileType;   // the extension
    QString fileSource; // its address, or its path in the library
    QString fileVersion = QStringLiteral("-1");
    QString fileWidth = QStringLiteral("-1");
    QString fileHeight = QStringLiteral("-1");
};

// The files of a folder, or those that a search found, page by page. Only a file that is ready can be chosen,
// and one that has just been added not again.
class RHSList final : public QObject
{
    Q_OBJECT
    QML_ELEMENT
    QML_UNCREATABLE("the library makes it")
    Q_PROPERTY(QAbstractListModel* files READ files CONSTANT)
    Q_PROPERTY(PagingComponent* paging READ paging CONSTANT)
    Q_PROPERTY(QString header READ header NOTIFY changed)
    Q_PROPERTY(QString fileCount READ fileCount NOTIFY changed)
    Q_PROPERTY(QString message READ message NOTIFY changed)
    Q_PROPERTY(bool pagingNeeded READ isPagingNeeded NOTIFY changed)
    Q_PROPERTY(Pull pull READ pull NOTIFY changed)
public:
    using TextOf = std::function<QString(const QString& key)>;
    enum Pull { None, Previous, More }; // what letting go will bring
    Q_ENUM(Pull)

    explicit RHSList(TextOf textOf);

    // What the next reply is about.
    void showFolder(const QString& label, bool isRoot, bool isTavContent);
    void showSearch(const QString& text);
    void setRootName(const QString& name) { m_rootName = name; }

    enum class Content { Files, NoResult, EmptyLibrary };
    Content fileXmlReceiver(const XmlNode& reply);

    Q_INVOKABLE void tapFile(int index);
    void removeItemSelection(bool markAdded);

    // The list under the finger, by how far it is scrolled; beyond its ends when it is pulled. It reaches no
    // farther than what it shows when all of its files can be seen.
    Q_INVOKABLE void moveList(double scroll, double end);
    Q_INVOKABLE void releaseList();

    QAbstractListModel* files() { return &m_files; }
    PagingComponent* paging() { return &m_paging; }
    int st_Page() const { return m_paging.currentPage(); }
    const QString& header() const { return m_header; }
    QString fileCount() const { return m_isTavContent ? QString() : QString::number(m_total); }
    const QString& message() const { return m_message; }
    bool isPagingNeeded() const { return m_isPagingNeeded; }
    Pull pull() const { return m_pull; }

signals:
    void changed();
    void pageClickedEvent();
    void addContent(const ContentInfo& file); // chosen, not added yet

private:
    void readPages(const XmlNode& pages);
    void startListing();

    const TextOf m_textOf;
    RecordList m_files;
    PagingComponent m_paging;
    QString m_rootName;
    QString m_searchText; // null while a folder is listed
    QString m_folder;     // its label; empty for the root
    bool m_isTavContent = false;
    bool m_isNewListing = true; // its first reply tells the number of pages
    QString m_header;
    QString m_message;
    int m_total = 0;
    bool m_isPagingNeeded = false;
    int m_chosen = -1;
    Pull m_pull = None;
};
