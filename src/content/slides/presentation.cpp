#include "content/slides/presentation.h"

#include "base/numbers.h"
#include "base/writing.h"
#include "net/xml.h"

#include <algorithm>

using namespace Qt::StringLiterals;

std::optional<Presentation> Presentation::read(const QByteArray& document)
{
    const auto root = XmlNode::read(document);
    if (!root)
        return {};
    Presentation made;
    const XmlNode properties = root->child("properties");
    made.thumbBase = properties.child("thumbbasepath").text().trimmed();
    made.hasAnimations =
        properties.child("animations").text().trimmed().compare("true"_L1, Qt::CaseInsensitive) == 0;
    QString status;
    for (const XmlNode& list : root->children("slides")) {
        for (const XmlNode& slide : list.children("slide")) {
            if (made.slides.size() == mostSlides)
                break;
            const XmlNode animations = slide.child("animations");
            if (made.slides.empty())
                made.firstImage = slide.child("slideimage").text().trimmed();
            status += slide.attribute("slidestatus");
            made.slides.push_back(
                {.title = readName(slide.child("title").text().simplified()),
                 .file = slide.attribute("file"),
                 .steps = std::max(1, readInt(animations.attribute("clkcount"))) - 1,
                 .lastFrame = std::max(0, readInt(slide.child("totalframes").text())) - 2,
                 .animations = made.hasAnimations ? int(animations.children("animation").size()) + 1 : 0});
        }
    }
    made.isInDoubt = status == "f"_L1;
    return made;
}

QString SlideAddresses::of(int index, const Presentation& presentation, const ContentHosts& hosts) const
{
    const QString number = QString::number(index + 1);
    if (layout == Older)
        return olderBase(presentation, hosts) + "-slide"_L1 + number + ending;
    if (isBeingConverted)
        return hosts.inScheme(hosts.folderAddress(presentation.thumbBase)) + "slide"_L1 + number + ending;
    const auto& slides = presentation.slides;
    return document.chopped(4) + u'-' +
           (size_t(index) < slides.size() ? slides[size_t(index)].file : number) + ending;
}

// Beside "abc_presentationinfo.xml" the pictures are called after the first one that it names: "abc-slide1…".
QString SlideAddresses::olderBase(const Presentation& presentation, const ContentHosts& hosts) const
{
    const QString base = document.chopped(4);
    if (!document.contains("_presentationinfo"_L1))
        return base;
    const QString image = presentation.firstImage.section(u'/', -1);
    const QString name = image.left(std::max<qsizetype>(0, image.lastIndexOf("slide"_L1) - 1));
    return hosts.inScheme(name.isEmpty() ? base.left(base.lastIndexOf(u'_'))
                                         : base.left(base.lastIndexOf(u'/') + 1) + name);
}
