#pragma once

#include <QString>

// The mediator registered as "ClassLinkViewMediator" takes class links from outside while its screen is on
// view.
class LinkTaker
{
public:
    virtual ~LinkTaker() = default;
    virtual void invokeAppHandler(const QString& linkWithoutScheme) = 0;
};
