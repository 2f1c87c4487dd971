#pragma once

#include <QByteArray>
#include <random>

// A tab in which several people have drawn, written, pointed and cleaned up at random.
inline QByteArray randomClass(std::mt19937& random, int records, int length)
{
    const auto upTo = [&random](int most) { return int(random() % unsigned(most)); };
    const auto number = [](int value) { return QByteArray::number(value); };
    const auto attribute = [](const char* name, const QByteArray& value) {
        return ' ' + QByteArray(name) + "=\"" + value + '"';
    };
    const QByteArrayList kinds{"rectangle", "ellipse",      "cone",   "cylinder", "graph",
                               "triangle",  "text",         "smiley", "freehand", "hl",
                               "eraser",    "textLanguage", "group",  "line",     "wedge"};
    QByteArray tab = "<t>";
    for (int i = 0; i < records; ++i) {
        QByteArray record = "<s" + attribute("t", number(int(qint64(i) * length / records)));
        const int what = upTo(100);
        const QByteArray name = "n" + number(upTo(150));
        QByteArray content;
        if (what < 25) { // somebody draws
            record += attribute("s", what % 2 ? "freehand" : "hl") + attribute("n", "f" + number(i / 20)) +
                      attribute("a", i % 20 ? "m" : "f") + attribute("sx", number(upTo(800))) +
                      attribute("sy", number(upTo(600))) + attribute("lc", number(upTo(0xFFFFFF)));
        } else if (what < 30) {
            record += attribute("s", "p") + attribute("n", number(upTo(3))) +
                      attribute("sx", number(upTo(800))) + attribute("sy", number(upTo(600)));
            if (what == 29)
                record += attribute("clk", "1");
        } else if (what == 30) {
            record += attribute("s", "cc") + attribute("c", number(upTo(0xFFFFFF)));
        } else if (what == 31) {
            record += attribute("s", "g") + attribute("h", upTo(2) ? "true" : "false");
        } else {
            const int width = 20 + upTo(200), height = 20 + upTo(200);
            record += attribute("s", kinds[upTo(int(kinds.size()))]) + attribute("n", name) +
                      attribute("cx", number(upTo(800))) + attribute("cy", number(upTo(600))) +
                      attribute("w", number(width)) + attribute("h", number(height)) +
                      attribute("sx", number(-width / 2)) + attribute("sy", number(-height / 2)) +
                      attribute("lc", number(upTo(0xFFFFFF))) + attribute("fc", number(upTo(0xFFFFFF))) +
                      attribute("r", number(upTo(360))) + attribute("ry", "0.2") +
                      attribute("src", "winkSmiley") + attribute("p", "1,2,2,3") +
                      attribute("l", "-20,0,15,20,-5,-30,40,40,50,-20");
            if (upTo(5) == 0)
                record += attribute("g", "n" + number(upTo(150)));
            if (upTo(8) == 0)
                record += attribute("d", "true");
            content = "some words";
        }
        tab += record + ">" + content + "</s>";
    }
    return tab + "</t>";
}
