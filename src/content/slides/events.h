#pragma once

// What a player of slides tells the window around it. Listeners read the player.
namespace slides {

struct SlideChange // the user has chosen another slide
{
    static constexpr auto name = "SlideChangeEvent";
};
struct ResizeSlide
{
    static constexpr auto name = "ResizeSlide";
};
struct Error // its document can't be had
{
    static constexpr auto name = "ErrorEvent";
};

} // namespace slides
