/*
 * Builds the painted faces of buttons and boxes as lists of layers, each with its own gradient.
 * SkinFace::of picks a builder by the name of the skin and hands it the state; several builders
 * start from a Stack, change its parts to suit the state and let Stack::face turn it into layers.
 * The result is then tinted with the chrome colour, except for the two skins that SkinFace::of
 * handles before it looks into the table. Nothing is painted here, and the table of builders is
 * all that is kept between calls.
 */
#include "skins/skinface.h"

#include <QMap>

#include <functional>

using namespace Qt::StringLiterals;

namespace {

using enum SkinTable::State;
using State = SkinTable::State;

bool isOver(State state) { return state == Over || state == OverAndSelected; }
bool isDown(State state) { return state == Down || state == DownAndSelected; }
// Relies on the order of the enum: the selected states have to come after all the others.
bool isSelected(State state) { return state >= UpAndSelected; }

// QColor ignores the alpha byte of a QRgb, so 0x182133 comes out opaque and the opacity has to be
// given separately.
QColor ink(QRgb colour, double alpha = 1)
{
    QColor result(colour);
    result.setAlphaF(float(alpha));
    return result;
}
constexpr QRgb white = 0xFFFFFF, black = 0, dark = 0x182133;

QGradientStops blend(const QColor& top, const QColor& bottom) { return {{0, top}, {1, bottom}}; }
// Gives two stops even for one colour, because press() and some skins change border[0] and
// border[1] separately.
QGradientStops even(const QColor& colour) { return blend(colour, colour); }

// The layers that the labelled faces have in common, in the order in which they lie. Without paint a layer is
// absent.
struct Stack
{
    QGradientStops shadow = blend(ink(dark, 0), ink(dark, 0.12));
    QGradientStops fill = even(ink(white));
    double highlight = 0.33; // a line of light along the upper edge
    QGradientStops highlightStroke = even(ink(white, 0.2));
    double sunken = 0; // how dark the two strokes inside the border are
    QGradientStops border = even(ink(dark, 0.5));

    // Sets what pressed faces have in common. Of the border only the upper stop gets darker; the
    // lower one stays at 0.5 unless the skin changes it afterwards, as blue() and plain() do.
    // Highlight and sunken are overwritten, so a skin's own values for a pressed face must come
    // after this call.
    void press()
    {
        highlight = 0.12;
        highlightStroke.clear();
        sunken = 0.25;
        border[0].second.setAlphaF(0.6375f);
    }
    SkinFace face() const;
};

SkinFace Stack::face() const
{
    const QColor light = ink(white, highlight), none = ink(white, 0);
    // With sunken at 0.25 the outer stroke goes from 0.25 to about 0.083 and the inner one from
    // 0.083 to about 0.028. At 0 both are empty and are left out below.
    const auto strokes = [](double strength) {
        return strength > 0 ? blend(ink(dark, strength), ink(dark, strength / 3)) : QGradientStops();
    };
    // The highlight is a filled box, but its stops at 0.05 and 0.051 lie so close together that
    // the light ends sharply below the upper twentieth.
    const FaceLayer all[]{
        {u"shadow"_s, shadow},
        {u"fill"_s, fill, 1},
        {u"lowlight"_s, {{0.9, ink(black, 0)}, {1, ink(black, 0.06)}}, 1},
        {u"highlight"_s, {{0, light}, {0.05, light}, {0.051, none}, {1, none}}, 1},
        {u"highlightStroke"_s, highlightStroke, 2, 1},
        {u"hldownstroke1"_s, strokes(sunken), 2, 2},
        {u"hldownstroke2"_s, strokes(sunken / 3), 4, 3},
        {u"border"_s, border, 1, 1},
    };
    SkinFace face;
    std::copy_if(std::begin(all), std::end(all), std::back_inserter(face.layers),
                 [](const FaceLayer& layer) { return !layer.paint.isEmpty(); });
    return face;
}

SkinFace green(State state)
{
    Stack stack;
    stack.fill = blend(ink(0x1C8050), ink(0x19764A));
    if (isOver(state))
        stack.highlight = 0.22;
    if (isDown(state)) {
        stack.press();
        stack.shadow = blend(ink(0x494848, 0), ink(0x494848, 0.5));
    }
    return stack.face();
}

SkinFace blue(State state)
{
    Stack stack;
    stack.shadow.clear();
    stack.highlightStroke.clear();
    stack.fill = blend(ink(0x2C61D6), ink(0x2457C9));
    if (isOver(state) || isDown(state))
        stack.fill = blend(ink(0x1A5FA4), ink(0x2F6FB7));
    if (isOver(state))
        stack.highlight = 0.22;
    if (isDown(state)) {
        stack.press();
        stack.border[1].second.setAlphaF(0.6375f);
    }
    return stack.face();
}

SkinFace alert(State state)
{
    Stack stack;
    stack.shadow.clear();
    if (isOver(state)) {
        stack.highlight = 0.22;
        stack.fill = {{0, ink(white)}, {0.5, ink(0xF9FAFC)}, {0.75, ink(0xF3F5F9)}, {1, ink(0xEDF0F6)}};
        stack.highlightStroke.append({0.5, ink(white, 0.3)});
        stack.border[0].second.setAlphaF(0.55f);
    }
    if (isDown(state))
        stack.press();
    return stack.face();
}

// A push button that is nothing in particular.
SkinFace plain(State state)
{
    Stack stack;
    if (isOver(state))
        stack.highlight = 0.22;
    if (isDown(state)) {
        stack.press();
        stack.border[1].second.setAlphaF(0.85f);
    }
    return stack.face();
}

SkinFace previousChat(State state)
{
    SkinFace face = plain(state);
    // The fill has index 1 because plain() keeps its shadow. If the shadow were cleared there,
    // this would recolour the lowlight instead.
    QGradientStops& fill = face.layers[1].paint;
    if (isOver(state))
        fill = blend(ink(0xBBBDBD), ink(white));
    if (isDown(state))
        fill = blend(ink(0xAAAAAA), ink(0x929496));
    return face;
}

// A button of a bar: the selected one stays pressed in.
SkinFace barButton(State state, Qt::Edges round)
{
    Stack stack;
    if (isOver(state) || isSelected(state)) {
        stack.fill = blend(ink(0xBBBDBD), ink(state == OverAndSelected ? 0x8E8F90 : 0x9FA0A1));
        stack.highlight = 0.22;
        stack.highlightStroke = even(ink(white, isOver(state) ? 0.22 : 0.33));
    }
    // The order of these steps matters: DownAndSelected first gets the fill of a selected button
    // and then that of a pressed one, and the 0.25 that press() gives to sunken is lowered to 0.08
    // after it.
    if (isDown(state)) {
        stack.press();
        stack.fill = blend(ink(0xAAAAAA), ink(0x929496));
        stack.shadow = round ? blend(ink(white, 0), ink(white, 0.5)) : even(ink(white, 0.5));
    }
    if (isDown(state) || isSelected(state)) {
        stack.sunken = 0.08;
        stack.border = blend(ink(dark, 0.6375), ink(dark, 0.85));
    }
    SkinFace face = stack.face();
    face.round = round;
    return face;
}

// Only touching and pressing change the box. UpAndSelected looks like Up, since no mark is drawn
// here.
SkinFace checkBox(State state)
{
    const bool down = isDown(state), over = isOver(state);
    SkinFace face;
    auto& layers = face.layers;
    layers.append(
        {u"shadow"_s, down ? blend(ink(white, 0), ink(white, 0.57)) : blend(ink(dark, 0), ink(dark, 0.12))});
    layers.append({u"fill"_s,
                   down   ? blend(ink(0xAAAAAA), ink(0x929496))
                   : over ? blend(ink(0xBBBDBD), ink(0x9FA0A1))
                          : even(ink(white)),
                   1});
    layers.append({u"highlightFill"_s, even(ink(white, down ? 0 : 0.33)), 1});
    if (down) {
        // Four strokes, each 1 wide, at insets 2, 3, 4 and 5 with opacities 0.16, 0.12, 0.08 and
        // 0.04: the shade fades towards the middle.
        for (int ring = 0; ring < 4; ++ring)
            layers.append({u"pressed%1"_s.arg(ring + 1), even(ink(dark, 0.16 - 0.04 * ring)), 2.0 + ring, 1});
    } else {
        layers.append({u"highlightStroke"_s,
                       over ? blend(ink(white, 0.33), ink(white, 0.0396)) : even(ink(white, 0.5)), 2, 1});
    }
    layers.append(
        {u"border"_s, down ? blend(ink(dark, 0.6375), ink(dark, 0.85)) : even(ink(dark, 0.55)), 1, 2});
    return face;
}

// A labelled button of the poll forms, flat while it is pressed.
SkinFace pollButton(State state)
{
    const bool lit = isOver(state) || isDown(state);
    SkinFace face;
    if (!isDown(state))
        face.layers.append({u"dsfBg"_s, blend(ink(dark, 0), ink(dark, 0.25))});
    face.layers.append({u"background"_s,
                        lit ? even(ink(0x559ED5))
                            : QGradientStops{{0, ink(0xFFFFFF)},
                                             {0.4, ink(0xF6F8FB)},
                                             {0.6, ink(0xEDF0F6)},
                                             {1, ink(0xE1E6EE)}},
                        1});
    return face;
}

// What lies behind the picture of a radio button while nobody has chosen or touches it.
SkinFace pictureRadio(State state) { return {{{u"fillId"_s, even(ink(0xE8E8E8, state == Up ? 1 : 0))}}}; }

// A touch button in one colour, lit from above until it is pressed.
SkinFace touch(State state, const QColor& colour)
{
    // Moves a part 70 percent of the way to 255: 204 becomes 204 + 36 = 240.
    const auto lit = [](int part) { return part + qRound(0.7 * (255 - part)); };
    const QColor light(lit(colour.red()), lit(colour.green()), lit(colour.blue()));
    SkinFace face;
    if (state == Down) {
        face.layers = {{u"fill"_s, even(colour), 1},
                       {u"downBorder"_s, blend(ink(dark, 0.25), ink(dark, 0.1)), 2, 2},
                       {u"downBorder"_s, even(ink(dark, 0.75)), 1, 1}};
    } else {
        face.layers = {{u"fill"_s, {{0, light}, {0.5, colour}, {1, colour}}, 1},
                       {u"upBorder"_s, even(ink(dark, 0.5)), 1, 1}};
    }
    return face;
}

// These names also stand in the table of skintable.cpp, which gives the opacity for each state.
// BtnDefaultSkin and PollButtonSkin are answered by SkinFace::of before it looks here.
const QMap<QString, std::function<SkinFace(State)>>& table()
{
    static const QMap<QString, std::function<SkinFace(State)>> faces{
        {u"BtnGreenSkin"_s, green},
        {u"BtnBlueSkin"_s, blue},
        {u"BttnIpadAlertSkin"_s, alert},
        {u"ButtonSkin"_s, plain},
        {u"PreviousChatBtnSkin"_s, previousChat},
        {u"FirstBtnBarSkin"_s, [](State state) { return barButton(state, Qt::LeftEdge); }},
        {u"MiddleBtnBarSkin"_s, [](State state) { return barButton(state, {}); }},
        {u"LastBtnSkin"_s, [](State state) { return barButton(state, Qt::RightEdge); }},
        {u"ChkBoxSkin"_s, checkBox},
        {u"MultilineRadioButtonSkin"_s, checkBox}, // as round as it is large
        {u"SparkRadioButtonSkin"_s, pictureRadio},
    };
    return faces;
}

// As if a lamp in that colour shone on it. The plain chrome is daylight.
QColor tinted(const QColor& colour, const QColor& chrome)
{
    // A lamp of 204 leaves a part as it is and one of 102 halves it. A lamp of 255 turns 200 into
    // 250, and 220 into 275, which is capped at 255. Black stays black.
    const auto part = [](int base, int lamp) { return std::min(255, base * lamp / 0xCC); };
    return QColor(part(colour.red(), chrome.red()), part(colour.green(), chrome.green()),
                  part(colour.blue(), chrome.blue()), colour.alpha());
}

} // namespace

// Takes names of skins only, not the style names that SkinTable::look translates: BtnBlueSkin has
// a face, btnBlueStyle has none. An unknown name gives a face without layers, for which
// LayeredFace paints nothing.
SkinFace SkinFace::of(const QString& skin, SkinTable::State state, const QColor& chrome)
{
    // Here chrome is already the button's own colour; tinting the result as below would apply it
    // twice.
    if (skin == "BtnDefaultSkin"_L1)
        return touch(state, chrome);
    if (skin == "PollButtonSkin"_L1)
        return pollButton(state); // in its own colours only
    const auto drawn = table().constFind(skin);
    if (drawn == table().cend())
        return {};
    SkinFace face = (*drawn)(state);
    for (FaceLayer& layer : face.layers)
        for (QGradientStop& stop : layer.paint)
            stop.second = tinted(stop.second, chrome);
    return face;
}
