#include "media/pictureview.h"

#include <QQuickWindow>
#include <QSGImageNode>

namespace media {

PictureView::PictureView(QQuickItem* parent) : QQuickItem(parent)
{
    setFlag(ItemHasContents);
    connect(this, &PictureView::looksChanged, this, [this] {
        lay();
        update();
    });
}

PictureView::~PictureView() { setPicture(nullptr); }

void PictureView::setPicture(Picture* picture)
{
    if (picture == m_picture)
        return;
    if (m_picture) {
        m_picture->disconnect(this);
        m_picture->forget(this);
    }
    m_picture = picture;
    if (m_picture) {
        connect(m_picture, &Picture::changed, this, &PictureView::takePicture);
        connect(m_picture, &Picture::sizeChanged, this, &PictureView::lay);
        connect(m_picture, &QObject::destroyed, this, &PictureView::takePicture);
    }
    lay();
    takePicture();
    emit pictureChanged();
}

void PictureView::takePicture()
{
    m_isNew = true;
    update();
}

void PictureView::lay()
{
    const QSizeF size = m_picture ? QSizeF(m_picture->size()) : QSizeF();
    QRectF content;
    if (!size.isEmpty()) {
        content.setSize(size.scaled(
            boundingRect().size(), m_fillMode == Fit ? Qt::KeepAspectRatio : Qt::KeepAspectRatioByExpanding));
        content.moveCenter(boundingRect().center());
    }
    if (content != std::exchange(m_content, content))
        emit contentRectChanged();
    if (m_picture)
        m_picture->want(pixels(), this);
}

// Graphics hardware enlarges for nothing, and takes small pictures sooner. All else scales better before.
QSize PictureView::pixels() const
{
    const QSize natural = m_picture->size();
    if (!window() || !isVisible() || m_content.isEmpty())
        return {};
    const QSize shown = (m_content.size() * window()->effectiveDevicePixelRatio()).toSize();
    const bool hasHardware = window()->rendererInterface()->graphicsApi() != QSGRendererInterface::Software;
    return hasHardware && shown.width() > natural.width() ? natural : shown;
}

void PictureView::geometryChange(const QRectF& now, const QRectF& before)
{
    QQuickItem::geometryChange(now, before);
    lay();
    update();
}

void PictureView::itemChange(ItemChange change, const ItemChangeData& data)
{
    QQuickItem::itemChange(change, data);
    if (change == ItemVisibleHasChanged || change == ItemSceneChange ||
        change == ItemDevicePixelRatioHasChanged)
        lay();
}

QSGNode* PictureView::updatePaintNode(QSGNode* old, UpdatePaintNodeData*)
{
    auto* node = static_cast<QSGImageNode*>(old);
    if (!m_picture || m_picture->image().isNull() || m_content.isEmpty()) {
        delete node;
        return nullptr;
    }
    const QImage& image = m_picture->image();
    if (!node) {
        node = window()->createImageNode();
        node->setOwnsTexture(true);
        m_isNew = true;
    }
    if (std::exchange(m_isNew, false))
        node->setTexture(window()->createTextureFromImage(image, QQuickWindow::TextureIsOpaque));
    const QRectF seen = m_content.intersected(boundingRect());
    const double scale = image.width() / m_content.width();
    const QRectF part(QPointF(seen.topLeft() - m_content.topLeft()) * scale, seen.size() * scale);
    node->setFiltering(QSGTexture::Linear);
    node->setSourceRect(part.intersected(image.rect()));
    node->setTextureCoordinatesTransform(m_isMirrored ? QSGImageNode::MirrorHorizontally
                                                      : QSGImageNode::NoTransform);
    node->setRect(seen);
    return node;
}

} // namespace media
