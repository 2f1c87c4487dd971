/*
 * Feeds one description to the slide player, under two addresses and two versions each, and to the
 * document player. The faked web answers every .xml address with the fuzzer's bytes and all others
 * with a small valid picture, and time is moved on by hand after each request.
 */
#include "content/documents/sparkcontentplayer.h"
#include "content/slides/slideloadcontainermob.h"
#include "tests/content/contentweb.h"

#include <QGuiApplication>

// What any host may send as the description of a presentation or a document. Its pictures are there.
extern "C" int LLVMFuzzerTestOneInput(const uint8_t* data, size_t size)
{
    // Qt keeps references to these for as long as the application lives, so they are static like
    // it. Statics are set up in order, which puts the platform in place before the application.
    static int argc = 1;
    static char name[] = "fuzz";
    static char* argv[] = {name, nullptr};
    static const bool offscreen = qputenv("QT_QPA_PLATFORM", "offscreen");
    static const QGuiApplication app(argc, argv);
    Q_UNUSED(offscreen)

    static const QByteArray picture = ContentWeb::picture({60, 45});
    const QByteArray description(reinterpret_cast<const char*>(data), qsizetype(size));
    ContentWeb web;
    web.http.answer = [&](const HttpRequest& request) {
        return FakeHttp::page(request.url.path().endsWith(u".xml") ? description : picture);
    };
    for (const char* address :
         {"http://host/playerlocal/id/folder/file.xml", "http://host/abc_presentationinfo.xml"}) {
        for (const char* version : {"2", "3"}) {
            SlideLoadContainerMob slides(
                web.settings,
                {QString::fromLatin1(address), QString::fromLatin1(version), QStringLiteral("_960,720.jpg")});
            slides.initPlayer({400, 300});
            web.time.advance(5s);
            // Without any slides the first index is -1.
            slides.showSlide({slides.slideCount() - 1, 3, 2, 1});
            web.time.advance(5s);
            slides.slides();
        }
    }
    SparkContentPlayer pages(web.settings);
    pages.loadXml(QStringLiteral("http://host/pages.xml"));
    web.time.advance(1s);
    // The number of pages is read once, before the first is loaded. With fewer than two pages, 2
    // lies beyond the end.
    for (const int page : {1, pages.getTotalSlides(), 2}) {
        pages.loadPageNo(page);
        web.time.advance(1s);
    }
    return 0;
}
