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

    void loadSlideInContainer(const QString& address);     // what is missing stays so until it has come
    void waitFor(std::unique_ptr<PictureRequest> request); // its picture is on its way already
    void show(const QImage& picture);
    void unloadLoaders();
    bool isEmpty() const { return !m_request && !m_isShown && !m_isMissing; }
    bool isLoading() const { return m_request != nullptr; }
    bool isShown() const { return m_isShown; }
    bool isMissing() const { return m_isMissing; }
    bool isUnreadable() const { return m_isMissing && !m_mayComeLater; }

    std::function<void(const QString& reason)> onError; // "IOError", or "HTTP Error" before another try
    std::function<void()> onSlow;                       // it comes, but slowly
    std::function<void()> onDone;                       // it has come, or is missing

private:
    void drawPlaceholder();
    display::Figure sheet(QColor colour) const;
    void end(const QImage& picture);
    void miss();
    QRectF box() const
    {
        return {-m_size.width() / 2, -m_size.height() / 2, m_size.width(), m_size.height()};
    }

    const PlayerSettings& m_settings;
    const int m_number;
    const QSizeF m_size;
    const QString m_waiting;
    std::unique_ptr<PictureRequest> m_request; // while it is on its way
    bool m_isMissing = false;
    bool m_mayComeLater = false;
    bool m_isShown = false;
};
