#include "app/painter.h"

#include <QOffscreenSurface>
#include <QOpenGLContext>
#include <QOpenGLFunctions>
#include <QQuickWindow>

namespace {

bool hasGraphicsCard()
{
    QOffscreenSurface surface;
    surface.create();
    QOpenGLContext context;
    if (!context.create() || !context.makeCurrent(&surface))
        return false;
    const QByteArray name(reinterpret_cast<const char*>(context.functions()->glGetString(GL_RENDERER)));
    context.doneCurrent();
    constexpr const char* processors[] = {"llvmpipe", "softpipe", "Software Rasterizer", "SwiftShader"};
    return std::none_of(std::begin(processors), std::end(processors),
                        [&](const char* one) { return name.contains(one); });
}

} // namespace

void choosePainter()
{
    if (qEnvironmentVariableIsEmpty("QT_QUICK_BACKEND") && !hasGraphicsCard())
        QQuickWindow::setGraphicsApi(QSGRendererInterface::Software);
}
