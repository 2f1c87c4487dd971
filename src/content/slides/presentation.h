#pragma once

#include "content/contenthosts.h"

#include <QByteArray>
#include <optional>

// What the document of a presentation tells about it. The slides are pictures beside the document.
struct Presentation
{
    static constexpr int mostSlides = 10'000; // whatever a document says

    struct Slide
    {
        QString title;
        QString file;       // part of the picture's name
        int steps = 0;      // of its animation, by clicks
        int lastFrame = 0;  // the same for older documents,
        int animations = 0; // which tell it in another way
    };
    std::vector<Slide> slides;
    QString thumbBase;          // where the pictures lie while the file is being converted
    QString firstImage;         // the address of the first one, in older documents
    bool hasAnimations = false; // older documents only
    bool isInDoubt = false;     // the conversion reports a failure: its status has to be asked for

    static std::optional<Presentation> read(const QByteArray& document);
};

// Where the pictures of a presentation lie, by the address of its document.
struct SlideAddresses
{
    enum Layout { Older, Newer }; // "2" and "3"
    Layout layout = Older;
    bool isBeingConverted = false;
    QString document;
    QString ending; // of every picture's name, such as "_960,720.jpg"

    QString of(int index, const Presentation& presentation, const ContentHosts& hosts) const;

private:
    QString olderBase(const Presentation& presentation, const ContentHosts& hosts) const;
};
