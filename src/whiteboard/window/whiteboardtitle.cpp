#include "whiteboard/window/whiteboardtitle.h"

using namespace Qt::StringLiterals;

void WhiteboardTitle::setContentType(const QString& type)
{
    if (const QString icon = iconFor(type); !icon.isEmpty())
        m_contentIcon = icon;
    emit changed();
}

QString WhiteboardTitle::iconFor(const QString& type)
{
    if (type == "wb"_L1 || type == "somepath"_L1 || type.isEmpty())
        return u"dashboard"_s;
    if (type == ".xls"_L1 || type == ".xlsx"_L1)
        return u"grid_on"_s;
    if (type.contains("pp"_L1, Qt::CaseInsensitive))
        return u"slideshow"_s;
    if (type == ".pdf"_L1)
        return u"picture_as_pdf"_s;
    if (type == ".png"_L1 || type == ".jpg"_L1 || type == ".jpeg"_L1 || type == ".gif"_L1)
        return u"image"_s;
    const bool isText = type == ".doc"_L1 || type == ".docx"_L1 || type == ".rtf"_L1;
    return isText ? u"description"_s : QString();
}
