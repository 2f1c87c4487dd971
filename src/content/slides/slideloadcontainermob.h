#pragma once

#include "content/events.h"
#include "content/picturerequest.h"
#include "content/playersettings.h"
#include "content/slides/events.h"
#include "content/slides/presentationreader.h"
#include "display/node.h"

#include <QObject>
#include <QSizeF>
#include <QtQml/qqmlregistration.h>

// Plays a presentation: shows one slide at a time, as large as the space that it is given, and lists them
// all. Which slide is shown belongs to the class: its owner hands every change to showSlide(), and tells the
// others what the user has chosen in the list. What can't be had is tried again by itself.
class SlideLoadContainerMob final : public QObject, public EventTarget
{
    Q_OBJECT
    QML_ELEMENT
    QML_UNCREATABLE("a board makes it for its presentation")
    Q_PROPERTY(QString slideTabTextBox READ slideTabTextBox NOTIFY changed)
    Q_PROPERTY(QStringList slides READ slides NOTIFY changed)
    Q_PROPERTY(int selectedSlide READ selectedSlide NOTIFY changed)
    Q_PROPERTY(bool showSlideComp READ showSlideComp NOTIFY changed)
    Q_PROPERTY(bool isCallOutOpen READ isCallOutOpen NOTIFY changed)
    Q_PROPERTY(bool inUse READ isInUse NOTIFY changed)
    Q_PROPERTY(bool isLoading READ isLoading NOTIFY changed)
    Q_PROPERTY(bool isSlideMissing READ isSlideMissing NOTIFY changed)
public:
    struct Document
    {
        QString address;
        QString version;            // "3"; any other value means the older layout
        QString imageEnding;        // of the names of slide pictures
        QSizeF slideSize{960, 720}; // until a slide has come
        bool isConverted = false;   // long ago, though its address may still say otherwise
    };
    SlideLoadContainerMob(const PlayerSettings& settings, const Document& document);

    const display::NodePtr& picture() const { return m_picture; }
    void initPlayer(QSizeF space); // reads the document
    void pptPlayerClear();         // nothing is asked for any more

    // A position in the presentation, as the class shares it.
    struct Position
    {
        int slide = 0, frame = 0, count = 0, animation = 0;
        bool operator==(const Position&) const = default;
    };
    void showSlide(const Position& position);
    const Position& position() const { return m_position; }
    int slideCount() const { return m_reader.slideCount(); } // 0 until the document has come
    void resizeSlide(QSizeF space);
    QSizeF slideSize() const { return m_sourceSize; } // as it lies in picture()
    double scale() const { return m_scale; }          // that fits it into its space

    // The list of slides.
    Q_INVOKABLE void toggleList();
    Q_INVOKABLE void closeList();
    Q_INVOKABLE void pickSlide(int index); // once nobody draws on this one
    void forgetPick();
    Q_INVOKABLE void loadAgain();       // at once, what could not be had
    void setWorkspaceInUse(bool inUse); // somebody draws: the slide must not change under his pen

    QString slideTabTextBox() const;
    QStringList slides() const;
    int selectedSlide() const { return m_position.slide; }
    bool showSlideComp() const { return m_isRead; }
    bool isCallOutOpen() const { return m_isListOpen; }
    bool isInUse() const { return m_inUse; }
    bool isLoading() const { return m_isLoading; }
    bool isSlideMissing() const { return m_isMissing; }
    bool hasFailed() const { return m_hasFailed && !m_isRead; } // there is no slide at all, so far

signals:
    void changed();

private:
    void hearReader();
    bool exists(int slide) const { return slide >= 0 && slide < m_reader.slideCount(); }
    void announce(const Position& position);
    void loadSlide();
    void askForSlide();
    void await(bool isAwaited);
    void showPicture(const drawing::PictureFile& loaded);

    const PlayerSettings m_settings;
    PresentationReader m_reader;
    const bool m_isNewer;
    display::NodePtr m_picture = std::make_shared<display::Node>(QStringLiteral("PresentationPlayer"));
    QImage m_image;
    QSizeF m_sourceSize; // of this slide, and not of the first one that was seen here: all have to agree
    QSizeF m_space;
    double m_scale = 1;

    Position m_position;
    bool m_isRead = false;
    bool m_hasFailed = false; // its document, or its conversion halfway
    bool m_isLoading = false;
    bool m_isMissing = false;
    bool m_isAwaited = false; // comes slowly
    bool m_isListOpen = false;
    bool m_inUse = false;
    std::optional<int> m_picked; // and not shown yet
    PictureRequest m_request;
    GrowingPause m_pause; // until a slide that is missing is tried again
    Timer m_again;
    Timer m_endState;
};
