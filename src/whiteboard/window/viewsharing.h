#pragma once

#include "whiteboard/workspace/boardhost.h"

#include <QHash>

// The view of the board that the class shares: where each tab is scrolled to, and for documents page, zoom
// and rotation. Whoever may write leads; his changes go out, and those of the others come in.
class ViewSharing
{
public:
    explicit ViewSharing(BoardHost& host) : m_host(host) {}

    struct View
    {
        double across = 0, down = 0; // the corner of the view, as parts of the content
        int page = 0;                // from 1; 0 where there are none
        double zoom = 1;
        bool operator==(const View&) const = default;
    };
    void createContentSyncMethod(); // opens what is shared; again after each reconnection
    void disconnectFso() { m_shared.reset(); }
    bool isOpen() const { return m_shared != nullptr; }

    // `type` says how the view changed: "z" by its zoom or by hand, "f" to fit, "fz" by a page button.
    void shareView(int tab, const View& view, const QString& type, int rotation = 0);
    void shareRotation(int tab, const View& view, const QString& type, int rotation);

    std::optional<View> viewOf(int tab) const;
    int rotationOf(int tab) const { return m_rotations.value(tab); } // in degrees; grows beyond 360

    std::function<void(int tab)> onView;     // somebody else has moved it
    std::function<void(int tab)> onRotation; // … or turned its pages

private:
    void send(int tab, const View& view, const QString& action, int rotation, const QString& type);
    void hear(const rtmp::Sync& sync);

    BoardHost& m_host;
    std::unique_ptr<rtmp::SharedObject> m_shared;
    bool m_isFirst = true;
    QHash<int, View> m_views; // by tab
    QHash<int, int> m_rotations;
};
