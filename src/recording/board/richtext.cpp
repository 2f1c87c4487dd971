#include "recording/board/richtext.h"

#include "text/document.h"
#include "text/markup.h"

#include <QAbstractTextDocumentLayout>
#include <QPainter>

using namespace Qt::StringLiterals;

namespace recording {

namespace {

constexpr qsizetype longestText = 10000; // characters that are laid out, whatever a record holds

class RichText final : public display::Painted
{
public:
    RichText(const QString& markup, const QRectF& box, double size)
        : m_markup(markup), m_box(box), m_size(size)
    {}

    // The letters here may be a little larger than where it was written.
    QRectF bounds() const override { return m_box.adjusted(0, 0, besides, m_box.height() / 2 + below); }

    void paint(QPainter& painter, const QRectF& part) const override
    {
        if (!m_document)
            compose();
        painter.save();
        painter.setClipRect(bounds() & part, Qt::IntersectClip);
        painter.translate(m_box.topLeft());
        QAbstractTextDocumentLayout::PaintContext context;
        context.clip = part.translated(-m_box.topLeft());
        context.palette.setColor(QPalette::Text, Qt::black);
        m_document->text().documentLayout()->draw(&painter, context);
        painter.restore();
    }

    QString describe() const override { return u"text "_s + m_markup; }

private:
    static constexpr double besides = 10, below = 15; // as in the class: the column is wider than its box

    void compose() const
    {
        text::Flow flow = text::read(m_markup).value_or(text::Flow());
        text::cutAfter(flow, longestText);
        if (!flow.format.family)
            flow.format.family = u"Arial"_s;
        if (!flow.format.size)
            flow.format.size = m_size;
        m_document = std::make_unique<text::Document>();
        m_document->setWidth(m_box.width() + besides);
        m_document->setFlow(flow);
    }

    QString m_markup;
    QRectF m_box;
    double m_size;
    mutable std::unique_ptr<text::Document> m_document;
};

} // namespace

display::Operation richText(const QString& markup, const QRectF& box, double size)
{
    return std::make_shared<RichText>(markup, box, size);
}

} // namespace recording
