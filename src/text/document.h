#pragma once

#include "text/flow.h"

#include <QTextDocument>

class QTextCharFormat;

namespace text {

// A flow laid out in a column, with a margin around it.
class Document
{
public:
    explicit Document(const Flow& flow = {}) { setFlow(flow); }

    void setFlow(const Flow& flow); // what was done before can't be undone
    void become(const Flow& flow);  // the same, but only what differs is exchanged
    Flow flow() const;              // each span says all of its looks
    void setWidth(double width);    // of the column, for lines that wrap
    void setWraps(bool wraps);
    bool wraps() const { return m_wraps; }
    void setRightToLeft(bool rightToLeft);
    bool isRightToLeft() const { return m_isRightToLeft; }
    void setMargin(double margin); // around the text, 10 at first
    bool isEmpty() const { return m_text.isEmpty(); }
    QSizeF size() const { return m_text.size(); }
    void lineLooksChanged() { m_text.markContentsDirty(0, 1); } // Qt forgets to lay out the first line then

    QTextDocument& text() { return m_text; }
    const QTextDocument& text() const { return m_text; }

private:
    void compose();

    QTextDocument m_text;
    Format m_format;
    std::vector<std::pair<QString, QString>> m_others; // what else was said of the whole text
    double m_width = 200;
    double m_margin = 10;
    bool m_wraps = true;
    bool m_isRightToLeft = false;
};

void fill(QTextDocument& document, const Flow& flow); // loads nothing that the flow names
QTextCharFormat charFormat(const Format& format);
Format formatOf(const QTextCharFormat& format);

} // namespace text
