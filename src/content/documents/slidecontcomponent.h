#pragma once

#include "content/picturerequest.h"
#include "content/playersettings.h"
#include "display/node.h"

// The place of one page in a document's column. It holds the page's picture only while the page is near the
// one on view, and turns about its centre.
class SlideContComponent final : public display::Node
{
public:
    SlideContComponent(const PlayerSettings& settings, int number, QSizeF size, const QString& waiting = {});

    void loadSlideInContainer(const QString& address);
    void unloadLoaders();
    bool isLoaded() const { return m_request != nullptr; } // or about to be
    bool isLoading() const { return m_request && !m_isMissing && !m_isShown; }
    bool isMissing() const { return m_isMissing; }

    std::function<void(const QString& reason)> onError; // "IOError", or "HTTP Error" before another try
    std::function<void()> onShown;

private:
    void drawPlaceholder();
    display::Figure sheet(QColor colour) const;
    void show(const drawing::PictureFile& loaded);
    QRectF box() const
    {
        return {-m_size.width() / 2, -m_size.height() / 2, m_size.width(), m_size.height()};
    }

    const PlayerSettings& m_settings;
    const int m_number;
    const QSizeF m_size;
    const QString m_waiting;
    std::unique_ptr<PictureRequest> m_request;
    bool m_isMissing = false;
    bool m_isShown = false;
};
