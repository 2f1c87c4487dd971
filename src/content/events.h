#pragma once

// People wait for a page or slide that comes slowly, or no more. Pictures of cameras can wait meanwhile:
// where all of them share a line, they tear the voices.
struct ContentAwaited
{
    static constexpr auto name = "contentAwaited";
    bool isAwaited = false;
};
