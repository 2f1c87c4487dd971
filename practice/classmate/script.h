#pragma once

#include "practice/classmate/pen.h"

#include <deque>
#include <optional>

namespace practice {

// What a classmate does, one step on each line, from top to bottom:
//     pen 0xD32F2F 4          colour and width, and perhaps a fill colour
//     stroke freehand 100,100 200,160 300,100
//     shape ellipse 400,100 520,200
//     wait 1.5
// The complete list stands in the table of script.cpp. "#" begins a comment.
class Script
{
public:
    struct Step
    {
        QString verb;
        QStringList words;
        std::vector<QPointF> points; // x,y among the words
    };
    // Nothing when a line makes no sense; then problem() names it.
    static std::optional<Script> read(const QString& text, QString& problem);
    static QString help();

    std::deque<Step> steps;
};

// Runs a script for a classmate who is in the class.
class ScriptRunner
{
public:
    ScriptRunner(Scheduler& scheduler, Classmate& mate, HttpClient& http)
        : m_scheduler(scheduler), m_mate(mate), m_http(http), m_pen(mate)
    {}
    void run(Script script);
    std::function<void()> onDone;

private:
    friend struct Verbs;
    void next();
    void draw(const Script::Step& stroke, size_t point);
    void ask(const QString& control);

    Scheduler& m_scheduler;
    Classmate& m_mate;
    HttpClient& m_http;
    Pen m_pen;
    Script m_script;
    std::unique_ptr<rtmp::SharedObject> m_hands; // that are raised
    Timer m_pause;
    Timer m_hand; // draws
};

} // namespace practice
