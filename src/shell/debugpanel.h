#pragma once

#include <QString>

// The hidden panel on which components write diagnostics while a class runs. It goes with its text when the
// session state goes. CustomDebugger is the one that users see.
class DebugPanel
{
public:
    virtual ~DebugPanel() = default;
    virtual void setText(const QString& text, bool append = true) = 0;
    virtual void setP2PText(const QString& text) = 0;
    virtual void clearDebuggerText() = 0;
    virtual bool isShown() const = 0;
    virtual void setShown(bool shown) = 0; // above everything else
};
