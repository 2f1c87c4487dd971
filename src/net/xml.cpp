#include "net/xml.h"

#include <QRegularExpression>
#include <QStringDecoder>
#include <cstring>
#include <pugixml.hpp>
#include <sstream>

using namespace Qt::StringLiterals;

struct XmlNode::Document
{
    pugi::xml_document xml;
};

namespace {

pugi::xml_node node(void* internal) { return pugi::xml_node(static_cast<pugi::xml_node_struct*>(internal)); }

// Older documents say in their first line in which letters they are written, or leave that to the header of
// the answer in which they come. Those are of the set that older servers write.
QByteArray inUtf8(const QByteArray& text)
{
    static const QRegularExpression declaration(R"(^<\?xml[^>]*\sencoding\s*=\s*["']([\w.:-]+)["'])"_L1);
    const auto match =
        declaration.match(QString::fromLatin1(text.first(std::min<qsizetype>(text.size(), 200))));
    QByteArray name = match.captured(1).toLatin1();
    const bool isInBytes = text.startsWith('<') && !text.first(2).contains('\0');
    if (name.isEmpty() && isInBytes && !QUtf8StringView(text).isValidUtf8())
        name = "windows-1252";
    if (name.isEmpty() || name.toLower().startsWith("utf"))
        return text;
    QStringDecoder decoder(name.constData());
    return decoder.isValid() ? QString(decoder(text)).toUtf8() : text;
}

} // namespace

std::optional<XmlNode> XmlNode::read(const QByteArray& written, Spaces spaces)
{
    const QByteArray text = inUtf8(written);
    const auto document = std::make_shared<Document>();
    const unsigned options = pugi::parse_default | (spaces == Kept ? pugi::parse_ws_pcdata : 0u);
    const auto result =
        document->xml.load_buffer(text.constData(), size_t(text.size()), options,
                                  text.isSharedWith(written) ? pugi::encoding_auto : pugi::encoding_utf8);
    const auto root = document->xml.document_element();
    if (!result || !root)
        return {};
    XmlNode made;
    made.m_document = document;
    made.m_node = root.internal_object();
    return made;
}

QString XmlNode::name() const { return QString::fromUtf8(node(m_node).name()); }

QString XmlNode::text() const
{
    struct Collector : pugi::xml_tree_walker
    {
        QString text;
        bool for_each(pugi::xml_node& n) override
        {
            if (n.type() == pugi::node_pcdata || n.type() == pugi::node_cdata)
                text += QString::fromUtf8(n.value());
            return true;
        }
    } collector;
    node(m_node).traverse(collector);
    return collector.text;
}

QString XmlNode::content() const
{
    const auto element = node(m_node);
    if (!element.find_child([](const pugi::xml_node& n) { return n.type() == pugi::node_element; }))
        return text();
    std::ostringstream written;
    element.print(written, "", pugi::format_raw);
    return QString::fromStdString(written.str());
}

QString XmlNode::attribute(const char* name, const QString& fallback) const
{
    const auto attribute = node(m_node).attribute(name);
    return attribute ? QString::fromUtf8(attribute.value()) : fallback;
}

bool XmlNode::hasAttribute(const char* name) const { return bool(node(m_node).attribute(name)); }

XmlNode XmlNode::at(void* internal) const
{
    XmlNode made;
    if (internal) {
        made.m_document = m_document;
        made.m_node = internal;
    }
    return made;
}

XmlNode XmlNode::child(const char* name) const { return at(node(m_node).child(name).internal_object()); }

XmlNode XmlNode::descendant(const char* name) const
{
    return at(node(m_node)
                  .find_node([name](const pugi::xml_node& n) { return std::strcmp(n.name(), name) == 0; })
                  .internal_object());
}

std::vector<XmlNode> XmlNode::children(const char* name) const
{
    std::vector<XmlNode> found;
    for (const auto& child : node(m_node).children()) {
        if (child.type() == pugi::node_element && (!name || std::strcmp(child.name(), name) == 0))
            found.push_back(at(child.internal_object()));
    }
    return found;
}
