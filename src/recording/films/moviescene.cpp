#include "recording/films/moviescene.h"

#include "base/numbers.h"

using namespace Qt::StringLiterals;

namespace recording {

namespace {

constexpr QRectF usualBox(106, 79, 600, 450);
constexpr QRectF boxFromTab(200, 200, 600, 450); // of films that only the tab tells of

bool isOneOf(const QString& action, QStringView letters)
{
    return action.size() == 1 && letters.contains(action[0]);
}

} // namespace

bool MovieScene::concerns(const QString& recordKind) const
{
    return kind == LiveVideo ? recordKind == u"lv" : recordKind == u"vPlayer" || recordKind == u"yPlayer";
}

void MovieScene::begin(const Tab& tab)
{
    // Some addresses were written with a sign before them.
    QString running = tab.text("vu");
    if (running.indexOf(u"http"_s) == 1)
        running.remove(0, 1);
    if (running.isEmpty() || !concerns(tab.text("vs"))) {
        if (kind == Movies) // only its own record ends a live video
            turnTo({}, tab.start);
        return;
    }
    if (name == tab.text("vn"))
        return; // it goes on
    turnTo(tab.text("vn"), tab.start);
    if (address.isEmpty()) {
        address = running;
        box = boxFromTab;
    }
    isForeign = tab.text("vs") == u"yPlayer";
    const QString action = tab.text("va"); // the last one, which may have closed it
    isShown = action != u"c" && action != u"mi";
    stand(action != u"c" && tab.text("st") != u"paused", readNumber(tab.text("k")).value_or(0), tab.start);
}

// The one before stops. Who comes back to a film finds it as it was left.
void MovieScene::turnTo(const QString& film, Time time)
{
    if (!name.isEmpty())
        m_others[name] = {address, box, placeAt(time), isShown};
    const Board board = m_others.value(film, {{}, usualBox});
    name = film;
    address = board.address;
    box = board.box;
    place = board.place;
    since = time;
    isShown = board.isShown;
    isPlaying = false;
}

void MovieScene::apply(const EventRecord& record)
{
    if (!concerns(record.kind()) || record.name().isEmpty())
        return;
    const QString action = record.text("a");
    if (record.name() != name) {
        if (action == u"c")
            return; // another one has taken its place long ago
        turnTo(record.name(), record.time());
        isForeign = record.kind() == u"yPlayer";
    }
    if (address.isEmpty())
        address = record.text("u"); // the first one holds
    if (action == u"z")             // repeats what is known already
        return;
    const bool keepsPlace = action == u"mi" && !record.has("k");
    const double second = keepsPlace ? double(placeAt(record.time()).count()) / 1000 : record.number("k");
    if (action != u"l") { // that one only brings it back into sight
        box = QRectF(record.number("x", usualBox.x()), record.number("y", usualBox.y()),
                     std::clamp(record.number("w", 650) - 50, 50.0, 4000.0),
                     std::clamp(record.number("h", usualBox.height()), 40.0, 4000.0));
        stand(playsAfter(record), second, record.time());
    } else if (kind == LiveVideo)
        stand(true, second, record.time());
    isShown = action != u"c" && action != u"mi";
}

bool MovieScene::playsAfter(const EventRecord& record) const
{
    const QString action = record.text("a"), state = record.text("st");
    if (action == u"c")
        return false;
    if (kind == LiveVideo) // nobody can stop it
        return true;
    if (state == u"playing" || state == u"paused")
        return state == u"playing";
    if (action == u"k")
        return isPlaying && record.number("d") - 1 < record.number("k");
    return action == u"p" || (isOneOf(action, u"dmrx") ? state.isEmpty() : action == u"mi" && isPlaying);
}

void MovieScene::stand(bool playing, double second, Time time)
{
    constexpr double longest = 1e6;
    isPlaying = playing;
    place = Time(qint64(std::clamp(second, 0.0, longest) * 1000));
    since = time;
}

} // namespace recording
