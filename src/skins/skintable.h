#pragma once

#include "skins/sliderskin.h"

#include <QStringList>
#include <QtQml/qqmlregistration.h>

// What a skin shows in one state of its control.
struct SkinLook
{
    Q_GADGET
    Q_PROPERTY(QStringList pictures MEMBER pictures)
    Q_PROPERTY(double opacity MEMBER opacity)
    Q_PROPERTY(bool busy MEMBER busy)
    Q_PROPERTY(bool lit MEMBER lit)
    Q_PROPERTY(bool turns MEMBER turns)
public:
    QStringList pictures; // for Picture, the lowest first
    double opacity = 1;   // of the whole control
    bool busy = false;    // a wheel turns above all else
    bool lit = false;     // stands on the accent, as what is open or chosen does
    bool turns = false;   // points the other way where one writes from right to left

    bool operator==(const SkinLook&) const = default;
};

// The measures of a call-out, in layout units.
struct CallOutLook
{
    Q_GADGET
    Q_PROPERTY(double arrowWidth MEMBER arrowWidth)
    Q_PROPERTY(double arrowHeight MEMBER arrowHeight)
    Q_PROPERTY(double frame MEMBER frame)
    Q_PROPERTY(bool shadow MEMBER shadow)
public:
    double arrowWidth = 0;  // along the edge of the box
    double arrowHeight = 0; // away from it
    double frame = 0;       // around the content
    bool shadow = false;
};

// The looks of the controls that are pictures. A skin is named as itself or as the style that screens give to
// their control; an unknown one shows nothing.
class SkinTable : public QObject
{
    Q_OBJECT
    QML_ELEMENT
    QML_SINGLETON
    Q_PROPERTY(SliderSkin* recordingSlider READ recordingSlider CONSTANT)
    Q_PROPERTY(SliderSkin* speakerSlider READ speakerSlider CONSTANT)
    Q_PROPERTY(SliderSkin* volumeSlider READ volumeSlider CONSTANT)
public:
    enum State {
        Up,
        Over,
        Down,
        Disabled,
        UpAndSelected,
        OverAndSelected,
        DownAndSelected,
        DisabledAndSelected
    };
    Q_ENUM(State)

    // A finger doesn't hover, and a mouse is to see what a finger sees: no control is ever "over".
    Q_INVOKABLE static State stateOf(bool enabled, bool down, bool selected);
    Q_INVOKABLE static SkinLook look(const QString& skin, State state);
    Q_INVOKABLE static QStringList skins();
    Q_INVOKABLE static CallOutLook callOut(const QString& skin, int dpi);

private:
    static SliderSkin* recordingSlider() { return &SliderSkin::recording(); }
    static SliderSkin* speakerSlider() { return &SliderSkin::speaker(); }
    static SliderSkin* volumeSlider() { return &SliderSkin::volume(); }
};
