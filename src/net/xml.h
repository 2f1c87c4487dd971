#pragma once

#include <QByteArray>
#include <QString>
#include <memory>
#include <optional>
#include <vector>

// Reads the documents of web services as they come: a missing element reads as empty text, entities from
// outside are never fetched. A node keeps its document alive.
class XmlNode
{
public:
    XmlNode() = default; // no node; everything about it is empty

    enum Spaces { Dropped, Kept }; // between two elements
    // The root element; nothing when this is no XML.
    static std::optional<XmlNode> read(const QByteArray& text, Spaces spaces = Dropped);

    explicit operator bool() const { return m_document != nullptr; }
    QString name() const;
    QString text() const;    // of the element and what it holds
    QString content() const; // its text; of an element that holds others, the whole element as it is written
    QString attribute(const char* name, const QString& fallback = {}) const;
    bool hasAttribute(const char* name) const;
    XmlNode child(const char* name) const;                           // the first of this name
    XmlNode descendant(const char* name) const;                      // the first at any depth
    std::vector<XmlNode> children(const char* name = nullptr) const; // elements only

private:
    struct Document;
    XmlNode at(void* internal) const;
    std::shared_ptr<const Document> m_document;
    void* m_node = nullptr;
};
