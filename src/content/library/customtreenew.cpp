#include "content/library/customtreenew.h"

#include "base/writing.h"

using namespace Qt::StringLiterals;

void CustomTreeNew::treeXmlReceiver(const XmlNode& reply)
{
    rootName = reply.child("i").attribute("l");
    m_rows.fill(reply);
    m_selected = 0;
    emit changed();
}

void CustomTreeNew::clearSelection()
{
    m_selected = -1;
    emit changed();
}

void CustomTreeNew::tap(int row)
{
    if (row < 0 || row >= m_rows.rowCount())
        return;
    const FillList::Folder& folder = m_rows.at(row);
    m_rows.toggle(row);
    m_selected = selectedNodeIndex = row;
    folderID = folder.fid;
    currentFolder = readName(folder.l);
    getIsTavContent = !folder.hasFc && row > 0;
    folderName = nameOf(folder);
    emit changed();
    emit nodeClicked();
}

// The labels from below the root, joined by backslashes.
QString CustomTreeNew::pathOf(const FillList::Folder& folder) const
{
    QString path = folder.l;
    for (const auto* above = folder.parent; above; above = above->parent) {
        if (above->l != rootName)
            path = above->l + u'\\' + path;
    }
    return path;
}

QString CustomTreeNew::nameOf(const FillList::Folder& folder) const
{
    return !folder.children.empty() && folder.l == rootName ? QString() : pathOf(folder);
}
