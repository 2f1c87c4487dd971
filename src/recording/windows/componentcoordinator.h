#pragma once

#include <QRectF>
#include <QStringList>
#include <vector>

namespace recording {

// The row of small bars that minimized windows stand in, and where windows come up that have had no place
// yet.
class ComponentCoordinator
{
public:
    static constexpr double gap = 5; // before the first one

    void minimizeComponent(const QString& name, double width);
    bool isEmpty() const { return m_row.empty(); }
    double getMinimizeCoordinates() const; // where the next one will stand
    struct Removed
    {
        double subtractWidth = 0;
        QStringList names; // of those that stood behind it
    };
    Removed removeMinimizeComponent(const QString& name);

    static QRectF getDefaultRestoreCoordinates(const QString& name);

private:
    struct Entry
    {
        QString name;
        double width;
    };
    std::vector<Entry> m_row;
};

} // namespace recording
