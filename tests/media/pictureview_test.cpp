#include "media/pictureview.h"

#include <QQuickWindow>
#include <gtest/gtest.h>

using namespace media;

// Left half red, right half blue, twice as wide as high.
TEST(PictureView, fitsCropsAndMirrors)
{
    QImage image(200, 100, QImage::Format_RGB32);
    image.fill(Qt::red);
    for (int y = 0; y < 100; ++y)
        std::fill_n(reinterpret_cast<QRgb*>(image.scanLine(y)) + 100, 100, qRgb(0, 0, 255));
    Picture picture;
    QQuickWindow window;
    window.resize(200, 200);
    window.setColor(Qt::white);
    PictureView view(window.contentItem());
    view.setSize({200, 200});
    view.setPicture(&picture);
    window.show();
    const auto colors = [&] {
        const QImage shown = window.grabWindow();
        QStringList seen;
        for (const QPoint point : {QPoint(5, 5), QPoint(5, 100), QPoint(195, 100)})
            seen.append(shown.pixelColor(point).name());
        return seen.join(u' ').toStdString();
    };
    EXPECT_EQ(colors(), "#ffffff #ffffff #ffffff");
    picture.show(image);
    EXPECT_EQ(colors(), "#ffffff #ff0000 #0000ff");
    EXPECT_EQ(view.contentRect(), QRectF(0, 50, 200, 100));
    EXPECT_EQ(picture.wantedSize(), QSize(200, 100));
    view.setProperty("mirrored", true);
    EXPECT_EQ(colors(), "#ffffff #0000ff #ff0000");
    view.setProperty("fillMode", PictureView::Crop);
    EXPECT_EQ(colors(), "#0000ff #0000ff #ff0000");
    picture.clear();
    EXPECT_EQ(colors(), "#ffffff #ffffff #ffffff");
}
