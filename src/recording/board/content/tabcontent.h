#pragma once

#include "display/node.h"
#include "recording/playback/playback.h"

namespace recording {

// What lies beneath the shapes of a tab: a presentation or a document. Records only say what is wanted; what
// that takes is loaded when it is shown.
class TabContent
{
public:
    virtual ~TabContent() = default;

    virtual void open(const Tab& tab) = 0; // as it was when the tab came on show
    virtual void apply(const EventRecord& record) = 0;
    virtual void show() = 0;
    void beginAnew() { m_triesAgain = true; }

    virtual display::NodePtr picture() const = 0;
    virtual QSizeF paperSize() const = 0;
    virtual QRectF area() const { return {{}, paperSize()}; } // of the paper and what reaches beyond it
    virtual double zoom(QSizeF view) const;                   // a slide is seen whole
    virtual std::optional<int> slide() const { return {}; }   // whose shapes belong to the picture
    virtual bool isLaidOut() const { return true; }           // its size is known
    virtual double stride() const { return 0; }               // from one page's top to the next, on the paper
    virtual double rise() const { return 0; }                 // of the class's page above its place
    virtual void showPart(const QRectF& /*seen*/) {}          // of the paper
    virtual void lookAt(double /*top*/) {}                    // people have scrolled there
    virtual QObject* controls() { return nullptr; }           // with which people turn to another part

    virtual bool isLoading() const = 0;
    virtual QString problem() const = 0; // what people are told when something can't be had
    std::function<void()> onChanged;

    static std::unique_ptr<TabContent> make(Playback& playback, const Tab& tab); // none for a plain board

protected:
    bool m_triesAgain = true; // what could not be had may be there by now
};

} // namespace recording
