#pragma once

#include <QObject>

// How one control of the bar stands.
struct BarControl
{
    Q_GADGET
    Q_PROPERTY(bool shown MEMBER shown)
    Q_PROPERTY(bool enabled MEMBER enabled)
    Q_PROPERTY(bool selected MEMBER selected)
public:
    bool shown = false;
    bool enabled = false;
    bool selected = false;
    bool operator==(const BarControl&) const = default;
};
