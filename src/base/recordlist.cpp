#include "base/recordlist.h"

RecordList::RecordList(const QStringList& fields, QObject* parent) : QAbstractListModel(parent)
{
    for (const auto& field : fields)
        m_paths.append(field.split(u'.'));
}

void RecordList::insert(int index, const Record& record)
{
    beginInsertRows({}, index, index);
    m_records.insert(m_records.begin() + index, record);
    endInsertRows();
    emit countChanged();
}

void RecordList::replace(int index, const Record& record)
{
    m_records.at(size_t(index)) = record;
    changed(index);
}

void RecordList::removeAt(int index)
{
    beginRemoveRows({}, index, index);
    m_records.erase(m_records.begin() + index);
    endRemoveRows();
    emit countChanged();
}

void RecordList::assign(std::vector<Record> records)
{
    beginResetModel();
    m_records = std::move(records);
    endResetModel();
    emit countChanged();
}

void RecordList::changed(int index) { emit dataChanged(createIndex(index, 0), createIndex(index, 0)); }

void RecordList::refresh()
{
    if (count() > 0)
        emit dataChanged(createIndex(0, 0), createIndex(count() - 1, 0));
}

int RecordList::rowCount(const QModelIndex& parent) const { return parent.isValid() ? 0 : count(); }

QVariant RecordList::data(const QModelIndex& index, int role) const
{
    const int field = role - Qt::UserRole;
    if (!checkIndex(index, CheckIndexOption::IndexIsValid) || field < 0 || field >= m_paths.size())
        return {};
    Value value = m_records[size_t(index.row())];
    for (const auto& key : m_paths[field])
        value = Value(value.toRecord().value(key));
    return toVariant(value);
}

QHash<int, QByteArray> RecordList::roleNames() const
{
    QHash<int, QByteArray> names;
    for (int i = 0; i < m_paths.size(); ++i)
        names.insert(Qt::UserRole + i, m_paths[i].last().toUtf8());
    return names;
}

QVariant toVariant(const Value& value)
{
    if (const auto* text = value.get<QString>())
        return *text;
    if (const auto* number = value.get<double>())
        return *number;
    if (const auto* flag = value.get<bool>())
        return *flag;
    if (const auto* record = value.get<Record>()) {
        QVariantMap map;
        for (qsizetype i = 0; i < record->size(); ++i)
            map.insert(record->keyAt(i), toVariant(record->valueAt(i)));
        return map;
    }
    if (const auto* list = value.get<ValueList>()) {
        QVariantList items;
        for (const auto& item : *list)
            items.append(toVariant(item));
        return items;
    }
    return {};
}
