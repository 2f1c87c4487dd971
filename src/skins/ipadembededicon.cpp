#include "skins/ipadembededicon.h"

#include <QStringList>

using namespace Qt::StringLiterals;

QString IPadEmbededIcon::file(const QString& name) { return u":/pictures/%1.svg"_s.arg(name); }

QString IPadEmbededIcon::meterFor(double latency)
{
    if (latency < 500)
        return u"btnFourGreen"_s;
    if (latency < 3000)
        return u"btnThreeGreen"_s;
    if (latency < 7000)
        return u"btnTwoGreen"_s;
    return latency < 10000 ? u"btnOneGreen"_s : u"btnNoGreen"_s;
}

QString IPadEmbededIcon::tabIconFor(const QString& contentType)
{
    const QString type = contentType.toLower();
    if (type == "wb"_L1)
        return u"iconWb"_s;
    if (type == ".doc"_L1 || type == ".docx"_L1 || type == ".rtf"_L1)
        return u"iconDoc"_s;
    if (type == ".xls"_L1 || type == ".xlsx"_L1)
        return u"iconXls"_s;
    if (type == ".pdf"_L1)
        return u"iconPdf"_s;
    return type.contains("pp"_L1) ? u"iconPpt"_s : QString();
}

QString IPadEmbededIcon::smileyFor(const QString& shapeType)
{
    static const QStringList order{
        u"winkSmiley"_s,    u"smileSmiley"_s,   u"bigSmileSmiley"_s,  u"tongueSmiley"_s,
        u"shockedSmiley"_s, u"thinkSmiley"_s,   u"sadSmiley"_s,       u"roundEyeSmiley"_s,
        u"wavyLipSmiley"_s, u"goggleSmiley"_s,  u"angrySmiley"_s,     u"weepingSmiley"_s,
        u"starSmiley"_s,    u"thumbUpSmiley"_s, u"thumbDownSmiley"_s, u"clapSmiley"_s,
    };
    const auto index = order.indexOf(shapeType);
    return index < 0 ? QString() : u"logoClass%1"_s.arg(index + 1);
}
