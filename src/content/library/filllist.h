#pragma once

#include "net/xml.h"

#include <QAbstractListModel>

// The folders of the library as the rows that can be seen now: below an open folder come its subfolders. A
// folder that was open when its parent was closed comes back open.
class FillList final : public QAbstractListModel
{
    Q_OBJECT
public:
    struct Folder
    {
        QString l;          // label, as the library knows it: its path is made of these
        QString fid;        // id
        bool hasFc = false; // the operator's own folders tell no number of files
        int fc = 0;         // files in it
        int depth = 0;      // of the first row 0
        Folder* parent = nullptr;
        std::vector<std::unique_ptr<Folder>> children;
        bool isOpen = false;
    };

    void fill(const XmlNode& reply); // everything is closed again
    const Folder& at(int row) const { return *m_rows[size_t(row)]; }
    void toggle(int row);

    int rowCount(const QModelIndex& parent = {}) const override
    {
        return parent.isValid() ? 0 : int(m_rows.size());
    }
    QVariant data(const QModelIndex& index, int role) const override;
    QHash<int, QByteArray> roleNames() const override;

private:
    enum Role { Label = Qt::UserRole, Depth, Count, HasChildren, IsOpen };
    void openNode(int row);
    void closeNode(int row);

    Folder m_root; // no folder: holds the top ones
    std::vector<Folder*> m_rows;
};
