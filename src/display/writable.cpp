#include "display/writable.h"

#include <QFile>
#include <QRawFont>
#include <algorithm>
#include <array>
#include <fontconfig/fontconfig.h>
#include <map>

namespace display {

namespace {

// Qt writes these only with a font that says how their letters join. The names under which fonts say so begin
// like this.
const std::map<QChar::Script, QByteArrayList> joined = {
    {QChar::Script_Syriac, {"syrc"}},
    {QChar::Script_Thaana, {"thaa"}},
    {QChar::Script_Devanagari, {"dev"}},
    {QChar::Script_Bengali, {"beng", "bng"}},
    {QChar::Script_Gurmukhi, {"gur"}},
    {QChar::Script_Gujarati, {"gujr", "gjr"}},
    {QChar::Script_Oriya, {"ory"}},
    {QChar::Script_Tamil, {"taml", "tml"}},
    {QChar::Script_Telugu, {"tel"}},
    {QChar::Script_Kannada, {"knd"}},
    {QChar::Script_Malayalam, {"mlym", "mlm"}},
    {QChar::Script_Sinhala, {"sinh"}},
    {QChar::Script_Khmer, {"khmr"}},
    {QChar::Script_Nko, {"nko"}},
};

bool joins(FcPattern* font, const QByteArray& script)
{
    FcChar8 *scripts = nullptr, *file = nullptr;
    if (FcPatternGetString(font, FC_CAPABILITY, 0, &scripts) != FcResultMatch ||
        FcPatternGetString(font, FC_FILE, 0, &file) != FcResultMatch)
        return false;
    // The list also holds the scripts for which the font only places marks, and that isn't enough for Qt.
    constexpr double anySize = 16;
    return QByteArrayView(reinterpret_cast<const char*>(scripts)).contains("otlayout:" + script) &&
           QRawFont(QFile::decodeName(reinterpret_cast<const char*>(file)), anySize)
               .fontTable("GSUB")
               .contains(script);
}

bool hasFontFor(const QByteArrayList& names)
{
    const auto knows = [&](FcPattern* font) {
        return std::ranges::any_of(names, [&](const QByteArray& name) { return joins(font, name); });
    };
    return std::ranges::any_of(std::array{FcSetSystem, FcSetApplication}, [&](FcSetName set) {
        const FcFontSet* fonts = FcConfigGetFonts(nullptr, set);
        return fonts && std::any_of(fonts->fonts, fonts->fonts + fonts->nfont, knows);
    });
}

} // namespace

bool isWritable(QChar::Script script)
{
    static std::map<QChar::Script, bool> known;
    const auto names = joined.find(script);
    if (names == joined.end())
        return true;
    const auto [answer, isNew] = known.try_emplace(script);
    if (isNew)
        answer->second = hasFontFor(names->second);
    return answer->second;
}

} // namespace display
