#include "display/tiledpicture.h"
#include "tests/recording/board/pastboard.h"

#include <QGuiApplication>

// The records of a tab as any recording may hold them, played one after the other. Whoever jumps to the end
// must see the same.
extern "C" int LLVMFuzzerTestOneInput(const uint8_t* data, size_t size)
{
    static int argc = 1;
    static char name[] = "fuzz";
    static char* argv[] = {name, nullptr};
    static const bool offscreen = qputenv("QT_QPA_PLATFORM", "offscreen");
    static const QGuiApplication app(argc, argv);
    Q_UNUSED(offscreen)

    const auto root =
        XmlNode::read(QByteArray(reinterpret_cast<const char*>(data), qsizetype(size)), XmlNode::Kept);
    if (!root || root->children("t").empty())
        return 0;
    PastBoard played(*root), jumped(*root);
    display::TiledPicture picture(played.canvas(), [] {});
    played.board->viewChanged(0, 0, 400, 300);
    jumped.board->viewChanged(0, 0, 400, 300);
    for (const recording::EventRecord& record : played.tab().records) {
        played.goTo(int(record.time().count() % 1'000'000));
        picture.update({0, 0, 400, 300});
        played.host.time.advance(1s);
    }
    constexpr int end = 2'000'000'000;
    played.goTo(end);
    jumped.goTo(end);
    played.host.time.advance(2min);
    jumped.host.time.advance(2min);
    if (played.board->describe() != jumped.board->describe())
        abort();
    return 0;
}
