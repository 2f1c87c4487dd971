#pragma once

#include <QObject>
#include <QtQml/qqmlregistration.h>

// A row of consecutive page numbers between "previous" and "next", which move the row along.
class PagingComponent : public QObject
{
    Q_OBJECT
    QML_ELEMENT
    QML_UNCREATABLE("a list makes it for its pages")
    Q_PROPERTY(QList<int> numbers READ numbers NOTIFY changed)
    Q_PROPERTY(int currentPage READ currentPage NOTIFY changed)
    Q_PROPERTY(bool hasArrows READ hasArrows NOTIFY changed) // not all numbers can be seen
    Q_PROPERTY(bool isNextButtonEnabled READ isNextButtonEnabled NOTIFY changed)
    Q_PROPERTY(bool isPrevButtonEnabled READ isPrevButtonEnabled NOTIFY changed)
public:
    void CreateDisplay(int total, int perPage, int numbersShown);

    Q_INVOKABLE void OnNextMouseClick() { move(1); }
    Q_INVOKABLE void OnPrevMouseClick() { move(-1); }
    Q_INVOKABLE void tapNumber(int page);

    QList<int> numbers() const;
    int currentPage() const { return m_current; }
    bool hasArrows() const { return m_pages > m_shown; }
    bool isNextButtonEnabled() const { return hasArrows() && m_start + m_shown - 1 < m_pages; }
    bool isPrevButtonEnabled() const { return hasArrows() && m_start > 1; }

signals:
    void changed();
    void pageClicked(); // another page is the current one

private:
    void move(int by);

    int m_pages = 0;
    int m_shown = 0;
    int m_start = 1;
    int m_current = 1;
};
