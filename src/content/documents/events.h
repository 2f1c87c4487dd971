#pragma once

#include <QString>

// What a player of documents tells the window around it.
namespace pages {

struct PlayerLoadComplete // the places of all pages stand
{
    static constexpr auto name = "playerLoadComplete";
};
struct RotateEffectStart
{
    static constexpr auto name = "rotateEffectStart";
};
struct RotateEffectEnd
{
    static constexpr auto name = "rotateEffectEnd";
};
struct Error // of the list of pages
{
    static constexpr auto name = "errorEvent";
    QString errorMessageStr;
    QString eventStatus; // the HTTP status that was no good, if that was it
};
struct FirstSlideError // without it nobody knows how large the pages are
{
    static constexpr auto name = "firstSlideErrorEvent";
    QString errorMessageStr;
};
struct PageShown // its picture has come
{
    static constexpr auto name = "pageShown";
};
struct SlideError
{
    static constexpr auto name = "slideErrorEvent";
    QString slideErrorMessageStr;
};

} // namespace pages
