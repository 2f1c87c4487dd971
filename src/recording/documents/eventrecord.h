#pragma once

#include "net/xml.h"

#include <chrono>

namespace recording {

using Time = std::chrono::milliseconds; // since the recording's beginning
Time readTime(const QString& text);     // 0 for what is no time

// One thing that happened in a class: somebody drew a shape, wrote a line, turned a slide. What a record says
// is read when it is needed; one that lacks something is as good as the others.
class EventRecord
{
public:
    explicit EventRecord(XmlNode node);

    const QString& kind() const { return m_kind; }
    Time time() const { return m_time; }
    QString name() const { return text("n"); } // of what it is about

    bool has(const char* attribute) const { return m_node.hasAttribute(attribute); } // an empty one counts
    QString text(const char* attribute) const { return m_node.attribute(attribute); }
    double number(const char* attribute, double otherwise = 0) const; // when it is absent or no number
    int whole(const char* attribute, int otherwise = 0) const;
    QString content() const { return m_node.content(); }
    QString markup() const; // formatted text, which stands there escaped or as an element

    static std::vector<EventRecord> readAll(const XmlNode& parent); // in the order of time

private:
    XmlNode m_node;
    QString m_kind;
    Time m_time;
};

} // namespace recording
