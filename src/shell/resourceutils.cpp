/*
 * Turns the operator's language number into a locale, loads its texts and sets the writing
 * direction to match. The chosen locale is kept here as the fallback for the next call, and
 * listeners are told last, when texts and direction already agree.
 */
#include "shell/resourceutils.h"

#include "device/deviceinfo.h"
#include "shell/globalinfo.h"
#include "shell/texts.h"

using namespace Qt::StringLiterals;

namespace {

// A locale added here also needs its text file, or its texts come in English, and an entry in
// isRightToLeft if it is written that way.
const QHash<QString, QString> locales = {
    {u"1"_s, u"en_Eng"_s},    {u"2"_s, u"sp_Spain"_s},  {u"3"_s, u"pt_Port"_s},     {u"4"_s, u"gh_Bru"_s},
    {u"5"_s, u"th_Thai"_s},   {u"6"_s, u"ch_Chn"_s},    {u"7"_s, u"rs_Rsn"_s},      {u"21"_s, u"ar_Arb"_s},
    {u"40"_s, u"cz_Czech"_s}, {u"44"_s, u"du_Dutch"_s}, {u"59"_s, u"pr_Per"_s},     {u"63"_s, u"fr_Fre"_s},
    {u"70"_s, u"gr_Ger"_s},   {u"74"_s, u"gr_Greek"_s}, {u"80"_s, u"it_Italian"_s}, {u"92"_s, u"ms_MY"_s},
    {u"97"_s, u"pl_Pol"_s},   {u"126"_s, u"sv_SE"_s},   {u"131"_s, u"tr_Turk"_s},
};

const QHash<QString, QString> deviceLanguages = {
    {u"en"_s, u"1"_s}, {u"es"_s, u"2"_s}, {u"pt"_s, u"3"_s}, {u"zh"_s, u"6"_s}, {u"ru"_s, u"7"_s}};

bool isRightToLeft(const QString& locale)
{
    return locale == "gh_Bru"_L1 || locale == "ar_Arb"_L1 || locale == "pr_Per"_L1;
}

} // namespace

void ResourceUtils::loadLanguage(const QString& index, GlobalInfo& info)
{
    // For "0", a device language "es" gives "2" and then "sp_Spain". A language without an entry
    // gives an empty index, which no locale has, so the next line keeps the current one.
    const QString wanted = index == "0"_L1 ? deviceLanguages.value(m_device.language().toLower()) : index;
    m_locale = locales.value(wanted, m_locale);
    m_texts.setLocale(m_locale);
    const QString direction = isRightToLeft(m_locale) ? u"rtl"_s : u"ltr"_s;
    if (info.WritingDirection() != direction)
        info.changeWrittingDirection(direction);
    info.languageChanged();
}
