#pragma once

#include "practice/archive/pastclass.h"

#include <QHash>
#include <QPointF>
#include <QRectF>
#include <QSizeF>

namespace practice {

struct Person
{
    QString id, name;
    int colour = 0; // 0xRRGGBB, of the pen and in the chat
    int look = 0;   // before the camera
};

// Writes a past class, in the order in which it went. Drawing and writing take their time; everything else
// happens at once.
class Diary
{
public:
    using Time = std::chrono::milliseconds;

    enum Slides { AsPictures, AsOlderFilms };
    explicit Diary(const QString& web = {}, Slides slides = AsPictures);
    PastClass finish(Time length);

    void at(Time time); // what follows happens then, or as soon as the hands are free
    void wait(Time time) { m_now += time; }
    int count() const { return m_count; } // of the records so far

    // What comes on show.
    void openBoard(const QString& name, const QString& board);
    void openSlides(const QString& name, const QString& address, const QString& type, int slide);
    void openPages(const QString& name, const QString& address, int page);
    void turnTo(int slide, int step = 0, const QString& way = QStringLiteral("new"), int steps = 0);
    void scrollTo(int page, double zoom = 1, int rotation = 0); // the first one is 0

    PastStream& speak(const Person& person, std::chrono::seconds from, std::chrono::seconds to,
                      Scene scene = Scene::Camera);
    void share(const QString& name, std::chrono::seconds length, const QString& type = QStringLiteral("flv"));
    QString film(const QString& name, std::chrono::seconds length); // that others can be shown; its address

    void say(const Person& person, const QString& words); // in the chat

    struct Ink
    {
        int line = -1, width = 3, fill = -1; // colours; -1 for none
    };
    // Everything on a board has a name, by which it is replaced and removed.
    QString draw(const Person& person, const QString& kind, QRectF box, const Ink& ink,
                 const Attributes& more = {}, const QString& text = {});
    QString stroke(const Person& person, const QString& kind, const std::vector<QPointF>& points,
                   const Ink& ink);
    void write(const Person& person, const QString& words, QPointF corner, double height, const Ink& ink);
    QString type(const Person& person, const QString& words, QRectF box, const Ink& ink);
    void move(const QString& name, QPointF by); // on a board; it stays where it is in the pile
    void remove(const QString& kind, const QString& name);

    void point(const Person& person, QPointF place, bool clicks = false);
    void stopPointing(const Person& person);

    void note(const QString& kind, const Attributes& attributes, const QString& text = {});

private:
    void open(const QString& name, const QString& board, Attributes attributes);
    QString nextName(const Person& person);
    std::pair<QString, QString> onTop();
    void place(Attributes& attributes, const char* x, const char* y, QPointF point) const;

    PastClass m_past;
    QString m_web;
    Time m_now{0};
    bool m_isScaled = false;
    QSizeF m_canvas;
    int m_slide = -1; // to which everything drawn now belongs
    int m_names = 0;
    QHash<QString, int> m_piles; // how high they are, by board
    int m_count = 0;
};

} // namespace practice
