#pragma once

#include "base/value.h"

#include <QAbstractListModel>

// An observable list of shared records. Views bind to the roles, which are fields of the records by name; a
// dot reaches into a record inside ("userInfo.userName" becomes the role userName). Components listen to the
// model's signals.
class RecordList : public QAbstractListModel
{
    Q_OBJECT
    Q_PROPERTY(int count READ count NOTIFY countChanged)
public:
    explicit RecordList(const QStringList& fields = {}, QObject* parent = nullptr);

    int count() const { return int(m_records.size()); }
    Record at(int index) const { return m_records.at(size_t(index)); }
    const std::vector<Record>& records() const { return m_records; }
    template <class Predicate>
    int indexWhere(Predicate matches) const
    {
        for (size_t i = 0; i < m_records.size(); ++i) {
            if (matches(m_records[i]))
                return int(i);
        }
        return -1;
    }

    void append(const Record& record) { insert(count(), record); }
    void insert(int index, const Record& record);
    void replace(int index, const Record& record);
    void removeAt(int index);
    void assign(std::vector<Record> records);
    void clear() { assign({}); }
    void changed(int index); // a field of this record was changed in place
    void refresh();          // any of them may have changed

    int rowCount(const QModelIndex& parent = {}) const override;
    QVariant data(const QModelIndex& index, int role) const override;
    QHash<int, QByteArray> roleNames() const override;

signals:
    void countChanged();

private:
    QList<QStringList> m_paths;
    std::vector<Record> m_records;
};

QVariant toVariant(const Value& value); // for views: texts, numbers, flags, lists and maps
