/*
 * Turns the text of a script into steps and plays them one after another for a classmate. One
 * table holds for each verb its usage, the fewest words and points, and a function that acts and
 * returns how long the step takes. read() checks lines against that table, so run functions may
 * index the words and points it demands without looking again. next() takes the front step, runs
 * it and sets a timer for the following one. A stroke also goes on by itself under a second timer
 * while the first one waits.
 */
#include "practice/classmate/script.h"

#include "base/delimited.h"
#include "base/numbers.h"

#include <QMap>

using namespace Qt::StringLiterals;

namespace practice {

namespace {

constexpr auto betweenPoints = 30ms; // as fast as a hand draws
constexpr auto betweenSteps = 50ms;

// Base 0 lets the prefix decide: "0xD32F2F" becomes 13840175, "4" stays 4. What is no whole
// unsigned number, such as "1.5" or "-1", goes to readNumber(), and what that can't read counts as
// 0.
double number(const QString& word)
{
    bool isHexadecimal = false;
    const uint value = word.toUInt(&isHexadecimal, 0);
    return isHexadecimal ? value : readNumber(word).value_or(0);
}

// The comma is asked for by itself, so that a plain number such as "4" stays a word. "200,160"
// becomes the point (200, 160).
std::optional<QPointF> readPoint(const QString& word)
{
    const auto x = readNumber(word.section(u',', 0, 0)), y = readNumber(word.section(u',', 1));
    return word.contains(u',') && x && y ? std::optional(QPointF(*x, *y)) : std::nullopt;
}

// "up|down" in a usage: no other word will do.
bool isOffered(const QString& word, const QString& usage)
{
    // The second word of the usage lists the choices: "hand up|down" gives two, and "left" is
    // refused. A single entry, as in "wait SECONDS", is only a placeholder, so whatever stands
    // there passes.
    const QStringList offered = usage.section(u' ', 1, 1).split(u'|');
    return offered.size() == 1 || offered.contains(word);
}

} // namespace

// ScriptRunner has this struct as its friend. The functions in the table reach m_pen and m_mate
// only because they are written inside a member of it.
struct Verbs
{
    using Run = Scheduler::Duration (*)(ScriptRunner&, const Script::Step&); // how long it takes
    struct Verb
    {
        // Serves three ends: a line of the help, the hint after a bad line, and the choices that
        // isOffered() reads. A change of its second word therefore changes what scripts may say.
        const char* usage;
        qsizetype words; // at least, beside the points
        size_t points;
        Run run;
    };
    static const QMap<QString, Verb>& all();
    // The shared object is opened at the first hand and kept in m_hands for later ones. Lowering
    // doesn't remove the entry: it writes the same key again with "0" in place of "1".
    static void raiseHand(ScriptRunner& runner, bool up)
    {
        const QString id = QString::number(runner.m_mate.id());
        if (!runner.m_hands)
            runner.m_hands = runner.m_mate.main().sharedObject(u"raiseHand_fso"_s);
        runner.m_hands->set("rh_"_L1 + id,
                            delimited::frame({id, delimited::plain(runner.m_mate.self().text(u"userName")),
                                              up ? u"1"_s : u"0"_s, u"on"_s}));
    }
};

const QMap<QString, Verbs::Verb>& Verbs::all()
{
    using Step = const Script::Step&;
    // A QMap keeps its keys sorted, so help() and the list of possible verbs come in alphabetical
    // order, whatever the order here.
    static const QMap<QString, Verb> verbs{
        {u"wait"_s,
         {"wait SECONDS", 1, 0,
          [](ScriptRunner&, Step step) {
              return Scheduler::Duration(qint64(number(step.words[0]) * 1000));
          }}},
        {u"take"_s,
         {"take writing", 1, 0,
          [](ScriptRunner& to, Step step) {
              to.ask(step.words[0]);
              return Scheduler::Duration(500ms);
          }}},
        {u"tab"_s,
         {"tab NUMBER", 1, 0,
          [](ScriptRunner& to, Step step) {
              to.m_pen.tab = int(number(step.words[0]));
              return Scheduler::Duration(0);
          }}},
        {u"pen"_s,
         {"pen COLOUR WIDTH [FILL]", 2, 0,
          [](ScriptRunner& to, Step step) {
              to.m_pen.color = number(step.words[0]);
              to.m_pen.width = quint32(number(step.words[1]));
              // A fill left out is set to -1 again, so that it isn't carried over from an earlier
              // pen step.
              to.m_pen.fill = step.words.size() > 2 ? number(step.words[2]) : -1;
              return Scheduler::Duration(0);
          }}},
        {u"stroke"_s,
         {"stroke freehand|hl|eraser X,Y X,Y …", 1, 2,
          [](ScriptRunner& to, Step step) {
              to.m_pen.begin(step.words[0], step.points.front());
              to.draw(step, 1);
              // Must outlast draw(), or the next step would meet an unfinished stroke. With three
              // points the last one is drawn after 60 ms, and the next step comes after 3 * 30 +
              // 50 = 140 ms.
              return Scheduler::Duration(betweenPoints * step.points.size() + betweenSteps);
          }}},
        {u"shape"_s,
         {"shape KIND X,Y X,Y", 1, 2,
          [](ScriptRunner& to, Step step) {
              to.m_pen.draw(step.words[0], step.points[0], step.points[1]);
              return Scheduler::Duration(betweenSteps);
          }}},
        {u"text"_s,
         {"text X,Y X,Y WORDS", 1, 2,
          [](ScriptRunner& to, Step step) {
              // Points are taken out of the line wherever they stand, and the remaining words are
              // joined by single blanks, however many the script had between them.
              to.m_pen.write(step.words.join(u' '), step.points[0], step.points[1]);
              return Scheduler::Duration(betweenSteps);
          }}},
        {u"samples"_s,
         {"samples [ADDRESS …]    (one shape of every kind, and these pictures)", 0, 0,
          [](ScriptRunner& to, Step step) {
              to.m_pen.drawSamples(step.words);
              return Scheduler::Duration(betweenSteps);
          }}},
        {u"move"_s,
         {"move X,Y    (the last one, by so much)", 0, 1,
          [](ScriptRunner& to, Step step) {
              to.m_pen.moveLast(step.points[0]);
              return Scheduler::Duration(betweenSteps);
          }}},
        {u"remove"_s,
         {"remove    (the last one)", 0, 0,
          [](ScriptRunner& to, Step) {
              to.m_pen.removeLast();
              return Scheduler::Duration(betweenSteps);
          }}},
        {u"pointer"_s,
         {"pointer [X,Y]    (away without a place)", 0, 0,
          [](ScriptRunner& to, Step step) {
              to.m_pen.pointTo(step.points.empty() ? QPointF(-1, -1) : step.points[0]);
              return Scheduler::Duration(betweenSteps);
          }}},
        {u"say"_s,
         {"say WORDS", 1, 0,
          [](ScriptRunner& to, Step step) {
              to.m_mate.say(step.words.join(u' '));
              return Scheduler::Duration(betweenSteps);
          }}},
        {u"hand"_s,
         {"hand up|down", 1, 0,
          [](ScriptRunner& to, Step step) {
              raiseHand(to, step.words[0] == "up"_L1);
              return Scheduler::Duration(betweenSteps);
          }}},
        {u"offers"_s,
         {"offers accept|refuse|ignore    (of camera and microphone)", 1, 0,
          [](ScriptRunner& to, Step step) {
              using Offers = Classmate::Offers;
              // Refuse can stand for the rest, since isOffered() has let through only the three
              // words of the usage.
              to.m_mate.offers = step.words[0] == "accept"_L1   ? Offers::Accept
                                 : step.words[0] == "ignore"_L1 ? Offers::Ignore
                                                                : Offers::Refuse;
              return Scheduler::Duration(0);
          }}},
        {u"screen"_s,
         {"screen on|off [WIDTH,HEIGHT]    (shares it, with a pointer that moves)", 1, 0,
          [](ScriptRunner& to, Step step) {
              // The size is written like a point: "screen on 1280,720" arrives as (1280, 720).
              // "0,0" counts as no size, just as if it were left out.
              const QPoint corner = step.points.empty() ? QPoint() : step.points[0].toPoint();
              if (step.words[0] != "on"_L1)
                  to.m_mate.closeScreen();
              else if (corner.isNull())
                  to.m_mate.shareScreen();
              else
                  to.m_mate.shareScreen({corner.x(), corner.y()});
              return Scheduler::Duration(betweenSteps);
          }}},
        {u"videos"_s,
         {"videos max|click|upd|ful|ver|nor|res USER    (how all arrange them, and whose is big)", 2, 0,
          [](ScriptRunner& to, Step step) {
              to.m_mate.arrangeVideos(step.words[0], step.words[1]);
              return Scheduler::Duration(betweenSteps);
          }}},
        {u"stay"_s, {"stay    (until the class is over)", 0, 0, nullptr}},
        {u"leave"_s,
         {"leave", 0, 0,
          [](ScriptRunner& to, Step) {
              to.m_mate.leave();
              return Scheduler::Duration(betweenSteps);
          }}},
    };
    return verbs;
}

QString Script::help()
{
    QStringList lines;
    for (const auto& verb : Verbs::all())
        lines.append("  "_L1 + QString::fromUtf8(verb.usage));
    return lines.join(u'\n');
}

std::optional<Script> Script::read(const QString& text, QString& problem)
{
    Script script;
    int count = 0;
    // Blank lines and comments are counted too, so that the number in the problem is the one an
    // editor shows.
    for (const QString& line : text.split(u'\n')) {
        ++count;
        Step step;
        // A comment within a line needs a blank before its "#". Without one the sign belongs to
        // the word. A line that begins with "#" isn't cut here but skipped below by its first
        // word.
        for (const QString& word : line.section(u" #"_s, 0, 0).simplified().split(u' ', Qt::SkipEmptyParts)) {
            if (step.verb.isEmpty())
                step.verb = word;
            else if (const auto point = readPoint(word))
                step.points.push_back(*point);
            else
                step.words.append(word);
        }
        if (step.verb.isEmpty() || step.verb.startsWith(u'#'))
            continue;
        const auto verb = Verbs::all().constFind(step.verb);
        const bool isKnown = verb != Verbs::all().cend();
        const QString usage =
            isKnown ? QString::fromUtf8(verb->usage) : QStringList(Verbs::all().keys()).join(u", "_s);
        // The order matters: verb may be looked into only once it is known. A line without words
        // gives isOffered() an empty word, which passes where the usage has no choices.
        if (!isKnown || step.words.size() < verb->words || step.points.size() < verb->points ||
            !isOffered(step.words.value(0), usage)) {
            // All three texts go into one call of arg(), which fills them in at once. In a chain
            // of calls, a "%2" in the script's own line would be taken for a place to fill.
            problem = u"Line %1 makes no sense: %2\nPossible: %3"_s.arg(QString::number(count),
                                                                        line.trimmed(), usage);
            // One bad line refuses the whole script, and the steps read before it are dropped with
            // it.
            return std::nullopt;
        }
        script.steps.push_back(std::move(step));
    }
    return script;
}

void ScriptRunner::run(Script script)
{
    m_script = std::move(script);
    m_pause = m_scheduler.after(0ms, [this] { next(); });
}

void ScriptRunner::next()
{
    if (m_script.steps.empty()) {
        // Called from a copy, so that the function stays alive even if it sets another onDone or
        // destroys this runner.
        if (const auto report = onDone)
            report();
        return;
    }
    // Taken out of the queue before it runs, so that the step at the front is always one that
    // hasn't begun.
    const Script::Step step = std::move(m_script.steps.front());
    m_script.steps.pop_front();
    // Without a run function no timer is set. The script then rests at this step: later steps
    // don't run and onDone isn't called.
    if (const auto run = Verbs::all()[step.verb].run) // "stay" has none
        m_pause = m_scheduler.after(run(*this, step), [this] { next(); });
}

// Adds one point and sets the timer for the next, up to the last, which finishes the stroke. The
// step is copied into each timer, since the one in next() is gone by then. begin() has already
// used point 0, so this starts at 1 and needs at least two points.
void ScriptRunner::draw(const Script::Step& stroke, size_t point)
{
    m_hand = m_scheduler.after(betweenPoints, [this, stroke, point] {
        m_pen.extend(stroke.points[point]);
        if (point + 1 < stroke.points.size())
            draw(stroke, point + 1);
        else
            m_pen.finish();
    });
}

// In a real class the presenter hands it over. Here nobody may be there to do it.
void ScriptRunner::ask(const QString& control)
{
    // The path begins with a slash, so it replaces whatever path the service's address has and
    // keeps only its host and port.
    m_http.sendDetached({.method = HttpRequest::Post,
                         .url = QUrl(m_mate.service()).resolved(QUrl(u"/control/grant"_s)),
                         .form = {{u"sc"_s, m_mate.entry().text(u"sc")},
                                  {u"user"_s, QString::number(m_mate.id())},
                                  {u"control"_s, control}}});
}

} // namespace practice
