#pragma once

#include "content/library/filllist.h"

#include <QtQml/qqmlregistration.h>

// The folder tree of the library. A tap opens or closes a folder and selects it; then the tree knows how the
// library calls it.
class CustomTreeNew : public QObject
{
    Q_OBJECT
    QML_ELEMENT
    QML_UNCREATABLE("the library makes it")
    Q_PROPERTY(QAbstractListModel* rows READ rows CONSTANT)
    Q_PROPERTY(int selectedIndex READ selectedIndex NOTIFY changed)
public:
    void treeXmlReceiver(const XmlNode& reply);
    Q_INVOKABLE void tap(int row);
    void clearSelection();

    QString rootName;
    // Of the folder tapped last.
    QString folderName; // its path, as the library knows it; empty for the root
    QString folderID;
    QString currentFolder; // its label, to be shown
    int selectedNodeIndex = 0;
    bool getIsTavContent = false; // the operator's own: it tells no number of files

    QAbstractListModel* rows() { return &m_rows; }
    int selectedIndex() const { return m_selected; } // -1 for none

signals:
    void changed();
    void nodeClicked();

private:
    QString pathOf(const FillList::Folder& folder) const;
    QString nameOf(const FillList::Folder& folder) const;

    FillList m_rows;
    int m_selected = -1;
};
