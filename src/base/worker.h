#pragma once

#include <functional>

// Does long work beside the event loop, one piece after the other, so that nothing stands still meanwhile.
// What is not done when the worker goes is dropped.
class Worker
{
public:
    using Task = std::function<void()>;
    virtual ~Worker() = default;
    virtual void run(Task work, Task then) = 0; // `then` comes back to the event loop
};
