#pragma once

#include <QMetaEnum>
#include <QObject>
#include <bitset>
#include <optional>

namespace practice {
Q_NAMESPACE

// What is left to each server, to older clients and to those who record: this classroom has one way by
// itself, and each of these is another that is as good. The README beside this folder says what they mean.
enum class Habit {
    timersWithoutClassTime,
    newcomersUntoldTime,
    countOverMeetings,
    filmsTimedFromZero,
    marksInTexts,
    usersAsList,
    streamsByUser,
    withoutGroups,
    longerChatRecords,
    chatToldAgain,
    chatHistoryLate,
    lastPrivateWordsOnly,
    streamsWithoutServer,
    picturesFromTheNextKeyFrame,
    moveKeepsTheStamp,
    removalEmptiesTheSlot,
    groupBehindItsMembers,
    tabDeletedWithTheNextAction,
    soundAfterSlide,
    webServiceMoved,
    lettersToldByHeader,
    serversOnTheirOwnLines,
    addressesOnTheirOwnLines,
    documentsInWindows1252,
    emptyDocuments,
    emptyFields,
    filmServerOfItsOwn,
    filmsByStreamAddress,
    lastFilmsRepeated,
    namesInPreviousContent,
    otherPictureEndings,
    shapesInGroupN,
    speakersByKindOfStream,
    streamsWithoutDuration,
    unknownResources,
    untoldEnds,
    whiteLeftEmpty,
    count // none
};
Q_ENUM_NS(Habit)

// What stands between the people of a school and the media servers.
enum class Wall {
    none,
    without1935,      // that port is closed
    silentPorts,      // 1935 and 80 swallow whatever comes
    onlyWebRequests,  // only the tunnel passes
    onlyTheLastTunnel // the one at port 443; everything else is swallowed
};
Q_ENUM_NS(Wall)

template <class Enum>
std::optional<Enum> named(const QString& name)
{
    bool isKnown = false;
    const auto value = QMetaEnum::fromType<Enum>().keyToValue(name.toLatin1().constData(), &isKnown);
    return isKnown ? std::optional(Enum(value)) : std::nullopt;
}

class Habits
{
public:
    static const Habits& none()
    {
        static const Habits habits;
        return habits;
    }
    static std::optional<Habit> named(const QString& name)
    {
        const auto habit = practice::named<Habit>(name);
        return habit == Habit::count ? std::nullopt : habit;
    }

    bool operator[](Habit habit) const { return m_taken[size_t(habit)]; }
    void take(Habit habit, bool on = true) { m_taken[size_t(habit)] = on; }
    void takeAll(bool on = true) { on ? void(m_taken.set()) : void(m_taken.reset()); }

private:
    std::bitset<size_t(Habit::count)> m_taken;
};

} // namespace practice
