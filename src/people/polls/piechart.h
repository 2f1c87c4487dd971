#pragma once

#include <QQuickPaintedItem>

namespace people {

// Votes as wedges, clockwise from the top, each with the number and the colour of its option.
class PieChart : public QQuickPaintedItem
{
    Q_OBJECT
    QML_ELEMENT
    Q_PROPERTY(QList<int> votes READ votes WRITE setVotes NOTIFY changed)
    Q_PROPERTY(QList<QColor> colours MEMBER m_colours NOTIFY changed)   // of the options
    Q_PROPERTY(int chosen READ chosen WRITE setChosen NOTIFY changed)   // this wedge stands out; 0: none
    Q_PROPERTY(qreal opened READ opened WRITE setOpened NOTIFY changed) // 0 to 1: how far it has unfolded
public:
    explicit PieChart(QQuickItem* parent = nullptr);

    void paint(QPainter* painter) override;
    Q_INVOKABLE int optionAt(qreal x, qreal y) const; // 0 beside the pie

    const QList<int>& votes() const { return m_votes; }
    int chosen() const { return m_chosen; }
    qreal opened() const { return m_opened; }
    void setVotes(const QList<int>& votes) { set(m_votes, votes); }
    void setChosen(int option) { set(m_chosen, option); }
    void setOpened(qreal opened) { set(m_opened, opened); }

signals:
    void changed();

private:
    template <class T>
    void set(T& field, const T& value)
    {
        if (field == value)
            return;
        field = value;
        update();
        emit changed();
    }
    int total() const;
    qreal radius() const;

    QList<int> m_votes;
    QList<QColor> m_colours;
    int m_chosen = 0;
    qreal m_opened = 1;
};

} // namespace people
