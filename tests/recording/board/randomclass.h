/*
 * Makes the records of an invented class as XML text, for tests that need many mixed events. The
 * events are spread over a length of time, a draw from 0 to 99 picks the kind of each, and
 * whatever is no stroke, pointer, ground or slide change becomes a shape. One generator feeds all
 * choices, including those a caller makes with upTo(), so an additional draw changes everything
 * after it, while a fixed seed repeats the same class from run to run.
 */
#pragma once

#include <QByteArray>
#include <random>

// Several people draw, write, point and clean up at random, on a board or on slides that they turn.
class RandomClass
{
public:
    RandomClass(unsigned seed, int slides = 0) : m_random(seed), m_slides(slides) {}

    QByteArray records(int count, int length) // evenly over the time
    {
        QByteArray all;
        // The product is formed in 64 bits so that many records over a long time do not overflow.
        // With 3000 records over 60000 ms, record i is at 20 * i.
        for (int i = 0; i < count; ++i)
            all += "<s" + attribute("t", int(qint64(i) * length / count)) + record(i) + "some words</s>";
        return all;
    }
    // Gives 0 to most - 1. It needs a positive argument, as it takes a remainder.
    int upTo(int most) { return int(m_random() % unsigned(most)); }

private:
    QByteArray record(int i)
    {
        const int what = upTo(100);
        // Twenty records in a row share one stroke name, and only the first can carry a="f".
        // Records 40 to 59 use f2, which has a beginning only if record 40 happens to be a stroke,
        // so moves without a beginning are common.
        if (what < 25)
            return kind(what % 2 ? "freehand" : "hl") + name("f", i / 20) +
                   attribute("a", i % 20 ? "m" : "f") + point("") + colours() + '>';
        if (what < 30)
            return kind("p") + attribute("n", upTo(3)) + point("") + (what == 29 ? " clk=\"1\">" : ">");
        if (what == 30)
            return kind("cc") + attribute("c", upTo(0xFFFFFF)) + '>';
        if (what == 31)
            return kind("g") + attribute("h", upTo(2) ? "true" : "false") + '>';
        // Without slides, 32 to 34 fall through and become shapes.
        if (what < 35 && m_slides > 0)
            return kind("slideChange") + attribute("sn", upTo(m_slides)) + '>';
        return shape();
    }
    QByteArray shape()
    {
        static const QByteArrayList kinds{"rectangle", "ellipse",      "cone",   "cylinder", "graph",
                                          "triangle",  "text",         "smiley", "freehand", "hl",
                                          "eraser",    "textLanguage", "group",  "line",     "wedge"};
        const int width = 20 + upTo(200), height = 20 + upTo(200);
        // With only 150 names, later shapes often replace earlier ones. One in five names a group,
        // made from a shape's name by turning n= into g=, so it can meet a group that exists. One
        // in eight is a removal.
        return kind(kinds[upTo(int(kinds.size()))]) + name("n", upTo(150)) + attribute("cx", upTo(800)) +
               attribute("cy", upTo(600)) + attribute("w", width) + attribute("h", height) +
               attribute("sx", -width / 2) + attribute("sy", -height / 2) + point("rc") + point("ne") +
               attribute("nsx", "0.5") + attribute("nsy", "0.5") + colours() + attribute("r", upTo(360)) +
               attribute("ry", "0.2") + attribute("src", "winkSmiley") + attribute("p", "1,2,2,3") +
               attribute("l",
                         m_slides ? "-.5,0,.4,.3,-.2,-.5,.5,.5,.3,-.1" : "-20,0,15,20,-5,-30,40,40,50,-20") +
               (upTo(5) ? QByteArray() : name("n", upTo(150)).replace(" n=", " g=")) +
               (upTo(8) ? ">" : " d=\"true\">");
    }

    static QByteArray attribute(const char* name, const QByteArray& value)
    {
        return ' ' + QByteArray(name) + "=\"" + value + '"';
    }
    static QByteArray attribute(const char* name, int value)
    {
        return attribute(name, QByteArray::number(value));
    }
    static QByteArray kind(const QByteArray& kind) { return attribute("s", kind); }
    QByteArray colours() { return attribute("lc", upTo(0xFFFFFF)) + attribute("fc", upTo(0xFFFFFF)); }
    // In pixels, or with a prefix only as a part of the slide.
    QByteArray point(const QByteArray& prefix)
    {
        const int x = upTo(800), y = upTo(600);
        const QByteArray parts = prefix.isEmpty() ? "ns" : prefix;
        return (prefix.isEmpty() ? attribute("sx", x) + attribute("sy", y) : QByteArray()) +
               attribute(parts + 'x', QByteArray::number(x / 800.)) +
               attribute(parts + 'y', QByteArray::number(y / 600.));
    }
    QByteArray name(const QByteArray& letter, int number) const
    {
        const QByteArray name = letter + QByteArray::number(number);
        // With 3 slides, n7 becomes 1_n7_1. The number alone decides the slide, so a name stays on
        // one slide.
        return attribute("n", m_slides ? "1_" + name + '_' + QByteArray::number(number % m_slides) : name);
    }

    std::mt19937 m_random;
    const int m_slides;
};
