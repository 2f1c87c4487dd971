#include "content/library/pagingcomponent.h"

#include <algorithm>

void PagingComponent::CreateDisplay(int total, int perPage, int numbersShown)
{
    m_pages = perPage > 0 ? (total + perPage - 1) / perPage : 0;
    m_shown = std::min(m_pages, numbersShown);
    m_start = m_current = 1;
    emit changed();
}

void PagingComponent::move(int by)
{
    if (by > 0 ? !isNextButtonEnabled() : !isPrevButtonEnabled())
        return;
    m_start += by;
    m_current += by;
    emit changed();
    emit pageClicked();
}

// A number at the edge brings its neighbour into view.
void PagingComponent::tapNumber(int page)
{
    if (page == m_current || !numbers().contains(page))
        return;
    m_current = page;
    if (page == m_start + m_shown - 1 && page < m_pages)
        ++m_start;
    if (page == m_start && page > 1)
        --m_start;
    emit changed();
    emit pageClicked();
}

QList<int> PagingComponent::numbers() const
{
    QList<int> numbers;
    for (int i = 0; i < m_shown; ++i)
        numbers.append(m_start + i);
    return numbers;
}
