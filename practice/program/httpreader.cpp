/*
 * Cuts whole requests out of bytes that arrive in pieces of whatever size. add() collects them,
 * and next() first reads a head, keeps it in m_request while the body is still coming, and then
 * hands over both. The caller should ask next() until it gives nothing, since one add() may
 * complete several requests. Nothing can mean "not yet" or "refused", and refusal() tells which. A
 * refusal is final for the connection.
 */
#include "practice/program/httpreader.h"

#include <QList>
#include <algorithm>

namespace practice {

namespace {

constexpr qsizetype largestHead = 16 << 10;
constexpr qsizetype largestBody = 1 << 20;

bool isToken(const QByteArray& text)
{
    static const QByteArray others = "!#$%&'*+-.^_`|~";
    return !text.isEmpty() && std::all_of(text.begin(), text.end(), [](char c) {
        return (c >= '0' && c <= '9') || (c >= 'a' && c <= 'z') || (c >= 'A' && c <= 'Z') ||
               others.contains(c);
    });
}

// Plus signs turn into blanks before the percent codes are read, so that a coded plus survives:
// "a+b%2Bc" becomes "a b+c".
QString decoded(QByteArray text)
{
    return QString::fromUtf8(QByteArray::fromPercentEncoding(text.replace('+', ' ')));
}

} // namespace

QHash<QString, QString> readForm(const QByteArray& encoded)
{
    QHash<QString, QString> fields;
    for (const QByteArray& field : encoded.split('&')) {
        // Only the first "=" divides: "a=b=c" gives "b=c" for "a". A field without one gets an
        // empty value, and of two with the same name the last stays.
        const qsizetype mark = field.contains('=') ? field.indexOf('=') : field.size();
        if (!field.isEmpty())
            fields.insert(decoded(field.left(mark)), decoded(field.mid(mark + 1)));
    }
    return fields;
}

void HttpReader::add(const QByteArray& bytes)
{
    if (!m_refusal)
        m_buffer += bytes;
}

// Returns nullopt so that next() and readHead() can refuse and leave in one statement, though
// their results differ in type.
std::nullopt_t HttpReader::refuse(int status, const QByteArray& reason)
{
    m_refusal = {status, reason};
    m_buffer.clear();
    m_request.reset();
    m_keepsConnection = false;
    return std::nullopt;
}

std::optional<WebRequest> HttpReader::next()
{
    if (m_refusal)
        return std::nullopt;
    if (!m_request) {
        const qsizetype end = m_buffer.indexOf("\r\n\r\n");
        // The second half stops a head that never ends: without it the buffer would grow as long
        // as bytes came.
        if (end > largestHead || (end < 0 && m_buffer.size() > largestHead))
            return refuse(431, "The head is too large");
        if (end < 0)
            return std::nullopt;
        const auto body = readHead(m_buffer.left(end));
        if (!body)
            return std::nullopt;
        m_bodySize = *body;
        m_buffer.remove(0, end + 4);
    }
    if (m_buffer.size() < m_bodySize)
        return std::nullopt;
    m_request->body = m_buffer.left(m_bodySize);
    // Every body is read as a form, whatever its content type. The raw bytes stay in body.
    m_request->form = readForm(m_request->body);
    m_buffer.remove(0, m_bodySize);
    // The exchange leaves m_request empty, so that the next call begins with a new head. Merely
    // moving from it would leave it set.
    return std::exchange(m_request, std::nullopt);
}

std::optional<qsizetype> HttpReader::readHead(const QByteArray& head)
{
    QList<QByteArray> lines = head.split('\n');
    // Every line must end in CR LF. Only the last has no CR, because next() cut the head just
    // before it.
    for (QByteArray& line : lines) {
        if (line.endsWith('\r'))
            line.chop(1);
        else if (&line != &lines.last())
            return refuse(400, "A line without its end");
    }
    const QList<QByteArray> words = lines.takeFirst().split(' ');
    if (words.size() != 3 || (words[2] != "HTTP/1.1" && words[2] != "HTTP/1.0"))
        return refuse(400, "No HTTP/1.1 request");
    if (words[0] != "GET" && words[0] != "POST")
        return refuse(501, "GET and POST only");
    // Has to exist before readTarget(), which writes path and query into it. If a later field is
    // refused, refuse() takes it away again.
    m_request = WebRequest{.isPost = words[0] == "POST"};
    if (!readTarget(words[1]))
        return refuse(400, "No path");

    // HTTP/1.1 stays open by default and 1.0 doesn't. A "Connection" field below can change
    // either.
    m_keepsConnection = words[2] == "HTTP/1.1";
    std::optional<qsizetype> size;
    for (const QByteArray& line : lines) {
        const qsizetype mark = line.indexOf(':');
        const QByteArray name = line.left(mark).toLower();
        const QByteArray value = line.mid(mark + 1).trimmed();
        if (mark < 0 || !isToken(name))
            return refuse(400, "A field without a name");
        if (name == "transfer-encoding")
            return refuse(501, "The body must come whole");
        // Only browsers send it, for the pages of strangers too. No page has business here.
        if (name == "origin")
            return refuse(403, "Not for web pages");
        if (name == "authorization" && value.startsWith("Bearer "))
            m_request->token = QString::fromLatin1(value.sliced(7));
        if (name == "connection")
            m_keepsConnection = value.toLower() != "close";
        if (name != "content-length")
            continue;
        const bool isNumber = !value.isEmpty() && std::all_of(value.begin(), value.end(),
                                                              [](char c) { return c >= '0' && c <= '9'; });
        // A second length is refused even if it equals the first. Digits alone are allowed, since
        // toLongLong() would also take "+5".
        if (!isNumber || size)
            return refuse(400, "No clear length");
        // Nine digits always fit the conversion. Leading zeros count among them.
        if (value.size() > 9 || value.toLongLong() > largestBody)
            return refuse(413, "The body is too large");
        size = value.toLongLong();
    }
    return size.value_or(0);
}

bool HttpReader::readTarget(const QByteArray& target)
{
    const qsizetype mark = target.contains('?') ? target.indexOf('?') : target.size();
    m_request->path = QString::fromUtf8(QByteArray::fromPercentEncoding(target.left(mark)));
    if (mark < target.size())
        m_request->query = readForm(target.mid(mark + 1));
    // The slash is looked for before decoding, so "%2Fa" is no path. The zero character is looked
    // for afterwards, since "%00" only then becomes one.
    return target.startsWith('/') && !m_request->path.contains(QChar(u'\0'));
}

} // namespace practice
