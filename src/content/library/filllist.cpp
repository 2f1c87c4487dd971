#include "content/library/filllist.h"

#include "base/numbers.h"
#include "base/writing.h"

namespace {

constexpr int deepest = 30; // whatever a reply says

std::vector<std::unique_ptr<FillList::Folder>> read(const XmlNode& parent, FillList::Folder* above, int depth)
{
    std::vector<std::unique_ptr<FillList::Folder>> folders;
    if (depth > deepest)
        return folders;
    for (const XmlNode& node : parent.children()) {
        auto folder = std::make_unique<FillList::Folder>();
        folder->l = node.attribute("l");
        folder->fid = node.attribute("fid");
        folder->hasFc = node.hasAttribute("fc");
        folder->fc = readInt(node.attribute("fc"));
        folder->depth = depth;
        folder->parent = above;
        folder->children = read(node, folder.get(), depth + 1);
        folders.push_back(std::move(folder));
    }
    return folders;
}

void collect(const FillList::Folder& folder, std::vector<FillList::Folder*>& rows)
{
    for (const auto& child : folder.children) {
        rows.push_back(child.get());
        if (child->isOpen)
            collect(*child, rows);
    }
}

} // namespace

void FillList::fill(const XmlNode& reply)
{
    beginResetModel();
    m_rows.clear();
    m_root.children = read(reply, nullptr, 0);
    collect(m_root, m_rows);
    endResetModel();
}

void FillList::toggle(int row)
{
    if (at(row).children.empty())
        return;
    if (at(row).isOpen)
        closeNode(row);
    else
        openNode(row);
    emit dataChanged(index(row), index(row));
}

void FillList::openNode(int row)
{
    Folder& folder = *m_rows[size_t(row)];
    std::vector<Folder*> below;
    collect(folder, below);
    beginInsertRows({}, row + 1, row + int(below.size()));
    m_rows.insert(m_rows.begin() + row + 1, below.begin(), below.end());
    folder.isOpen = true;
    endInsertRows();
}

void FillList::closeNode(int row)
{
    Folder& folder = *m_rows[size_t(row)];
    std::vector<Folder*> below;
    collect(folder, below);
    beginRemoveRows({}, row + 1, row + int(below.size()));
    m_rows.erase(m_rows.begin() + row + 1, m_rows.begin() + row + 1 + int(below.size()));
    folder.isOpen = false;
    endRemoveRows();
}

QVariant FillList::data(const QModelIndex& index, int role) const
{
    const Folder& folder = at(index.row());
    switch (role) {
    case Label:
        return readName(folder.l);
    case Depth:
        return folder.depth;
    case Count:
        return folder.hasFc ? u'(' + QString::number(folder.fc + int(folder.children.size())) + u')'
                            : QString();
    case HasChildren:
        return !folder.children.empty();
    case IsOpen:
        return folder.isOpen;
    default:
        return {};
    }
}

QHash<int, QByteArray> FillList::roleNames() const
{
    return {{Label, "label"},
            {Depth, "depth"},
            {Count, "count"},
            {HasChildren, "hasChildren"},
            {IsOpen, "isOpen"}};
}
