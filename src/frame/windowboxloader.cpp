#include "frame/windowboxloader.h"

#include "frame/windowboxevent.h"

#include <cmath>

void WindowBoxLoader::setState(State state)
{
    if (std::exchange(m_state, state) != state)
        emit stateChanged();
}

void WindowBoxLoader::setPercentage(double percentage)
{
    const int whole = int(std::lround(std::clamp(percentage, -100.0, 100.0)));
    if (std::exchange(m_percentage, whole) != whole)
        emit percentageChanged();
}

void WindowBoxLoader::change(QString& text, const QString& now)
{
    if (std::exchange(text, now) != now)
        emit textsChanged();
}

void WindowBoxLoader::tryAgain()
{
    setPercentage(0);
    setProgressLoaderState();
    raise<WindowBoxEvent::TryAgain>();
}
