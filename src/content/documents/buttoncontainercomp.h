#pragma once

#include "base/events.h"

#include <QObject>
#include <QtQml/qqmlregistration.h>

// What the bar over a document tells its owner. Listeners read the bar.
namespace pagebar {

struct ChangePageNo
{
    static constexpr auto name = "changePageNo";
};
struct RotBtnClick // all pages turn a quarter to the right
{
    static constexpr auto name = "rotBtnClick";
};
struct ChangeZoomValue
{
    static constexpr auto name = "changeZoomValue";
};

} // namespace pagebar

// The controls of a document: page, zoom and rotation. The bar keeps the numbers and says which buttons make
// sense; what they do to the document is its owner's affair.
class ButtonContainerComp : public QObject, public EventTarget
{
    Q_OBJECT
    QML_ELEMENT
    QML_UNCREATABLE("a board makes it for its documents")
    Q_PROPERTY(int currentPage READ getCurrentPage NOTIFY changed)
    Q_PROPERTY(int totalPages READ getTotalPages NOTIFY changed)
    Q_PROPERTY(bool canGoBack READ canGoBack NOTIFY changed)
    Q_PROPERTY(bool canGoOn READ canGoOn NOTIFY changed)
    Q_PROPERTY(bool canShrink READ canShrink NOTIFY changed)
    Q_PROPERTY(bool canGrow READ canGrow NOTIFY changed)
    Q_PROPERTY(bool canRotate READ canRotate NOTIFY changed)
    Q_PROPERTY(QString zoomText READ zoomText NOTIFY changed)
    Q_PROPERTY(bool shown READ isShown NOTIFY changed)
    Q_PROPERTY(bool enabled READ isEnabled NOTIFY changed)
public:
    using QObject::QObject;

    Q_INVOKABLE void firstBtn() { turnTo(1); }
    Q_INVOKABLE void prvBtn() { turnTo(m_page - 1); }
    Q_INVOKABLE void nxtBtn() { turnTo(m_page + 1); }
    Q_INVOKABLE void lastBtn() { turnTo(m_pages); }
    Q_INVOKABLE void zoomInBtn(); // smaller: more of the page comes into view
    Q_INVOKABLE void zoomOutBtn();
    Q_INVOKABLE void fitSizeBtn();
    Q_INVOKABLE void rotAllBtn();

    int getCurrentPage() const { return m_page; }
    int getTotalPages() const { return m_pages; }
    void setPage(int page, int pages); // a page beyond the last one is the last
    double getZoomValue() const { return m_zoom; }
    void setZoomValue(double zoom);
    // How the view changed last: "z" by a step of the zoom, "f" to fit, "fz" otherwise. Others store it.
    const QString& getZoomType() const { return m_zoomType; }
    void setZoomType(const QString& type) { m_zoomType = type; }

    bool canGoBack() const { return m_pages != 1 && m_page > 1; }
    bool canGoOn() const { return m_pages != 1 && (m_page <= 1 || m_page != m_pages); }
    bool canShrink() const { return m_zoom > step; }
    bool canGrow() const { return m_zoom < largest; }
    bool canRotate() const { return m_canRotate; }
    void setCanRotate(bool can);
    QString zoomText() const;
    bool isShown() const { return m_isShown; }
    bool isEnabled() const { return m_isEnabled; }
    void setShown(bool shown);
    void setEnabled(bool enabled); // for who may write

signals:
    void changed();

private:
    static constexpr double step = 0.25, largest = 4;
    void turnTo(int page);
    void zoomTo(double zoom, const QString& type);

    int m_page = 0;
    int m_pages = 0;
    double m_zoom = 1;
    QString m_zoomType = QStringLiteral("fz");
    bool m_canRotate = true;
    bool m_isShown = false;
    bool m_isEnabled = false;
};
