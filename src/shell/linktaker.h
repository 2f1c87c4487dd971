#pragma once

#include <QString>

// A screen that follows class links from outside while it is on view.
class LinkTaker
{
public:
    virtual ~LinkTaker() = default;
    virtual void invokeAppHandler(const QString& linkWithoutScheme) = 0;
};
