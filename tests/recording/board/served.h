#pragma once

#include "tests/recording/board/pastboard.h"

#include <QBuffer>

inline QByteArray picture(int width, int height, QColor colour)
{
    QImage image(width, height, QImage::Format_RGB32);
    image.fill(colour);
    QBuffer file;
    image.save(&file, "PNG");
    return file.data();
}

inline constexpr auto deck = "<p><slides><slide/><slide/><slide/></slides></p>";

// Three slides or pages: red, green and blue.
struct Served
{
    explicit Served(PastBoard& past, const char* document) : m_document(document)
    {
        past.host.http.answer = [this](const HttpRequest& request) { return answer(request.url.path()); };
    }
    QSet<QString> missing; // parts of their addresses
    bool isSilent = false;
    QStringList asked;

private:
    std::optional<HttpReply> answer(const QString& path)
    {
        using namespace Qt::StringLiterals;
        asked.append(path);
        if (isSilent)
            return {};
        for (const QString& part : missing) {
            if (path.contains(part))
                return FakeHttp::page({}, 404);
        }
        if (path.endsWith(".xml"_L1))
            return FakeHttp::page(m_document);
        const int number = path.contains("slide1"_L1) || path.contains("/1"_L1)   ? 0
                           : path.contains("slide2"_L1) || path.contains("/2"_L1) ? 1
                                                                                  : 2;
        const QColor colours[] = {Qt::red, Qt::green, Qt::blue};
        return FakeHttp::page(picture(600, 450, colours[number]));
    }
    const char* m_document;
};
