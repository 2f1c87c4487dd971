#pragma once

#include "recording/playback/track.h"
#include "text/flow.h"

#include <QAbstractListModel>
#include <QHash>
#include <QQuickTextDocument>
#include <QtQml/qqmlregistration.h>
#include <map>

namespace recording {

// What was said in a past class until the moment that is shown: pages from before its tab, and the lines of
// the tab. As a list for views it begins with the newest line. Who jumps into a long chat finds its end, and
// the rest page by page.
class ChatContainer final : public QAbstractListModel, public Track
{
    Q_OBJECT
    QML_ELEMENT
    QML_UNCREATABLE("the recording brings it")
    Q_PROPERTY(bool hasMore READ hasMore NOTIFY pagesChanged)
public:
    static constexpr size_t page = 100;

    // Of the recording, by the names that tabs use. One without a node could not be loaded: then `missing`
    // stands in its place.
    using Documents = QHash<QString, XmlNode>;
    ChatContainer(const Documents& documents, const QString& missing);

    void open(const Tab& tab) override;
    void apply(const EventRecord& record) override;
    void show(Time now) override;
    void beginAnew() override { m_isJumping = true; }
    QString describe() const override; // also what is still to be paged to

    bool hasMore() const { return m_hidden > 0; }
    Q_INVOKABLE void moreMsgs_loadHandler();
    // Views can't show formatted text from outside as it stands: it is written into their document.
    Q_INVOKABLE void write(int row, QQuickTextDocument* document) const;

    int rowCount(const QModelIndex& parent = {}) const override;
    QVariant data(const QModelIndex& index, int role) const override;
    QHash<int, QByteArray> roleNames() const override;

signals:
    void pagesChanged();
    void newestShown(); // the list begins anew

private:
    using Lines = std::vector<text::Flow>;
    const Lines& pageOf(const QString& document);
    text::Flow line(int row) const;
    int rows(size_t hidden) const;
    size_t hiddenAfterPage(size_t hidden) const;

    const Documents& m_documents;
    const Lines m_missing;
    std::map<QString, Lines> m_pages;         // by the names of their documents, once they have been read
    std::vector<const text::Flow*> m_earlier; // from before the tab
    std::vector<QString> m_lines;             // of the tab, as they were recorded
    size_t m_shown = 0;                       // of them; the others follow with show()
    size_t m_hidden = 0;                      // of those the oldest, and with them all that is earlier
    bool m_isOpening = false, m_isJumping = false;
};

} // namespace recording
