#pragma once

#include "base/events.h"
#include "base/scheduler.h"
#include "shell/camerasettings.h"
#include "shell/classfields.h"
#include "shell/configurationfields.h"
#include "shell/connectionfields.h"
#include "shell/debugpanel.h"
#include "shell/entryfields.h"
#include "shell/events.h"
#include "shell/mediafields.h"
#include "shell/peerfields.h"
#include "shell/userfields.h"

// The one session state: what the subsystems know together about the user, the class and the way there. It
// begins anew when a class is left. Its events stand in shell/events.h; the fields in the headers above.
//
// Each group of fields is written by one folder, which its header names; everybody else reads it. What
// several folders have to say is said by the calls of this class and of UserFields.
class GlobalInfo final : public EventTarget,
                         public UserFields,
                         public EntryFields,
                         public ConfigurationFields,
                         public CameraSettings,
                         public ConnectionFields,
                         public PeerFields,
                         public ClassFields,
                         public MediaFields
{
public:
    using MakePanel = std::function<std::unique_ptr<DebugPanel>()>;

    // For the code that puts a class session together. Everybody else gets the state in his constructor, and
    // nobody keeps it beyond the class.
    static GlobalInfo& getInstance();
    static void destroyInstance();

    explicit GlobalInfo(Scheduler& scheduler, const Settings& settings, MakePanel makePanel = {});
    ~GlobalInfo() override;

    void removeGlInfoObjects(); // before destroyInstance(): lets go of what belongs to others

    void configure(const ConfigurationFields& told);
    void configure(const CameraSettings& told);

    bool HasWrittingControl() const { return m_mayWrite; }
    void setHasWrittingControl(bool mayWrite);
    void DisconnectedSilently(); // the main connection is lost
    // By some ids a client enters as their owner. Logs that don't go to the server alone say this instead.
    QString inLog(const QString& id) const { return getTxtLogs() ? id : logMark; }
    const QString& WritingDirection() const { return m_direction; }
    void changeWrittingDirection(const QString& direction = QStringLiteral("ltr")); // "ltr" or "rtl"
    void languageChanged();
    void SetIsAlertOpen(bool open) { m_alertOpen = open; } // by whoever asks, and by the alert when it closes
    bool GetIsAlertOpen() const { return m_alertOpen; }
    QString FocusChild = QStringLiteral("wb"); // the input of the whiteboard that has the keyboard

    // Diagnostics. The panel comes a moment after the state; until then what is written to it is lost.
    void custumDebuggerHandler(); // shows or hides it
    DebugPanel* debugger() const { return m_panel.get(); }
    void debug(const QString& line) const;

private:
    bool m_mayWrite = false;
    bool m_alertOpen = false;
    QString m_direction = QStringLiteral("ltr");
    std::unique_ptr<DebugPanel> m_panel;
    Timer m_makePanel;
};
