#include "shell/globalinfo.h"
#include "shell/resourceutils.h"
#include "shell/texts.h"
#include "tests/support/fakeplatform.h"

#include <QFile>
#include <QQmlComponent>
#include <QQmlEngine>
#include <gtest/gtest.h>

using namespace Qt::StringLiterals;

namespace {

struct Language : testing::Test
{
    ~Language() override { Texts::bundle().setLocale(u"en_Eng"_s); }

    FakePlatform outside;
    GlobalInfo info{outside.time, outside.settings};
    ResourceUtils languages{Texts::bundle(), outside.device};
};

QStringList keysOf(const QString& locale)
{
    QFile file(u":/texts/%1.txt"_s.arg(locale));
    EXPECT_TRUE(file.open(QIODevice::ReadOnly)) << qPrintable(locale);
    QStringList keys;
    for (const QString& line : QString::fromUtf8(file.readAll()).split(u'\n')) {
        if (!line.isEmpty() && !line.startsWith(u'#'))
            keys.append(line.section(u'=', 0, 0));
    }
    return keys;
}

} // namespace

TEST_F(Language, switchesLocaleAndDirectionAndTellsEachTime)
{
    QStringList events;
    info.on<DirectionChange>(&outside.device, [&] { events.append(info.WritingDirection()); });
    info.on<LanguageChange>(&outside.device, [&] { events.append(languages.selectedLanguage()); });

    const struct
    {
        const char* why;
        QString index;
        QString device;
        QStringList events;
    } rows[] = {
        {"English is in force already", u"1"_s, {}, {u"en_Eng"_s}},
        {"Arabic turns the direction", u"21"_s, {}, {u"rtl"_s, u"ar_Arb"_s}},
        {"the next one runs the same way", u"4"_s, {}, {u"gh_Bru"_s}},
        {"Portuguese turns it back", u"3"_s, {}, {u"ltr"_s, u"pt_Port"_s}},
        {"no such index", u"8"_s, {}, {u"pt_Port"_s}},
        {"the device's language", u"0"_s, u"ru"_s, {u"rs_Rsn"_s}},
        {"a language that we don't have", u"0"_s, u"xu"_s, {u"rs_Rsn"_s}},
    };
    for (const auto& row : rows) {
        events.clear();
        outside.device.languageCode = row.device;
        languages.loadLanguage(row.index, info);
        EXPECT_EQ(events, row.events) << row.why;
    }
}

TEST_F(Language, changesTheTextsOfAViewThatIsShown)
{
    QQmlEngine engine;
    engine.addImportPath(u"qrc:/"_s);
    QQmlComponent component(&engine);
    component.setData(
        "import QtQml; import Classroom.Shell; QtObject { property string label: Texts.yesLabel }", {});
    const std::unique_ptr<QObject> view(component.create());
    ASSERT_TRUE(view) << qPrintable(component.errorString());
    EXPECT_EQ(view->property("label"), u"Yes"_s);
    languages.loadLanguage(u"21"_s, info);
    EXPECT_EQ(view->property("label"), u"نعم"_s);
    languages.loadLanguage(u"97"_s, info);
    EXPECT_EQ(view->property("label"), u"Yes"_s) << "a text that a locale lacks comes in English";
}

TEST_F(Language, hasNoTextWithoutItsEnglishOne)
{
    const QStringList english = keysOf(u"en_Eng"_s);
    EXPECT_EQ(QSet<QString>(english.begin(), english.end()).size(), english.size()) << "a key stands twice";
    for (const QString& key : keysOf(u"ar_Arb"_s))
        EXPECT_TRUE(english.contains(key)) << qPrintable(key);
}
