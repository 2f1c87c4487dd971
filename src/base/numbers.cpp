#include "base/numbers.h"

#include <QByteArray>
#include <charconv>
#include <cmath>
#include <limits>

namespace {

QString special(double value)
{
    if (std::isnan(value))
        return QStringLiteral("NaN");
    return value > 0 ? QStringLiteral("Infinity") : QStringLiteral("-Infinity");
}

// The standard library of Android and iOS has no from_chars() for fractions. Qt's way takes four times as
// long.
std::optional<double> readFraction(const char* first, const char* last)
{
    double value = 0;
#ifdef __cpp_lib_to_chars
    const auto end = std::from_chars(first, last, value);
    const bool isRead = end.ec == std::errc() && end.ptr == last;
#else
    bool isRead = false;
    value = QByteArrayView(first, last).toDouble(&isRead);
#endif
    return isRead ? std::optional(value) : std::nullopt;
}

} // namespace

QString numberText(double value)
{
    if (!std::isfinite(value))
        return special(value);
    if (value == 0)
        return QStringLiteral("0"); // also for -0
    char buffer[400];               // the largest double has 309 digits, the smallest 324 decimals and more
    const auto end = std::to_chars(buffer, buffer + sizeof buffer, value, std::chars_format::fixed);
    if (end.ec != std::errc())
        return QStringLiteral("0");
    return QString::fromLatin1(buffer, end.ptr - buffer);
}

QString numberText(double value, int decimals)
{
    if (!std::isfinite(value))
        return special(value);
    const double scale = std::pow(10.0, decimals);
    const double scaled = std::abs(value) * scale;
    if (scaled > 1e14) // nothing left to round, and the lift below would reach the last digit
        return QString::number(value, 'f', decimals);
    // Binary fractions such as 1.005 lie just below the half that was written; the tiny lift gives back what
    // was meant.
    const double rounded =
        std::floor(scaled * (1 + 4 * std::numeric_limits<double>::epsilon()) + 0.5) / scale;
    return QString::number(value < 0 && rounded > 0 ? -rounded : rounded, 'f', decimals);
}

std::optional<double> readNumber(QStringView text)
{
    const QByteArray bytes = text.trimmed().toLatin1();
    if (bytes.isEmpty())
        return {};
    if (bytes == "NaN")
        return std::numeric_limits<double>::quiet_NaN();
    if (bytes == "Infinity" || bytes == "-Infinity")
        return (bytes[0] == '-' ? -1 : 1) * std::numeric_limits<double>::infinity();
    const char* first = bytes.data() + (bytes[0] == '+' ? 1 : 0);
    const char* last = bytes.data() + bytes.size();
    if (first == last || !(*first == '-' || *first == '.' || (*first >= '0' && *first <= '9')))
        return {};
    return readFraction(first, last);
}

int clampToInt(double value, int fallback)
{
    if (std::isnan(value))
        return fallback;
    if (value >= double(std::numeric_limits<int>::max()))
        return std::numeric_limits<int>::max();
    if (value <= double(std::numeric_limits<int>::min()))
        return std::numeric_limits<int>::min();
    return int(value);
}

int readInt(QStringView text, int fallback)
{
    const auto value = readNumber(text);
    return value ? clampToInt(*value, fallback) : fallback;
}
