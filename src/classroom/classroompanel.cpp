#include "classroom/classroompanel.h"

ClassroomPanel::ClassroomPanel(Scheduler& scheduler, const QString& title, Kind kind)
    : LiteWindowBox(scheduler), m_kind(kind)
{
    titleText = title;
    topBarHeight = 40; // room for fingers
    loaderVisible = false;
    allowDrag = kind == Floating || kind == Hanging;
    if (kind == Docked)
        return;
    allowMaximize = false;
    allowShadow = true;
    hideWindowBox();
}
