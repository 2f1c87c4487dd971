/*
 * Checks what the client finds out about its device and about the person who enters a class. The
 * platform is a fake, so each test sets the screen, the system or the stores first and then lets
 * the code read them. enter() passes an input record through UserInformation, which fills both its
 * own record and GlobalInfo; what it finds in a store decides whether somebody comes back under
 * the old ids.
 */
#include "shell/checkdeviceconfig.h"
#include "shell/globalinfo.h"
#include "shell/userinformation.h"
#include "tests/support/fakeplatform.h"

#include <QTemporaryFile>
#include <gtest/gtest.h>

using namespace Qt::StringLiterals;

namespace {

struct Device : testing::Test
{
    // Comes first, because the members below are built on it.
    FakePlatform outside;
    CheckDeviceConfig config{outside.device};
    GlobalInfo info{outside.time, outside.settings};
    UserInformation user{outside.device, config};

    Record enter(const Record& input)
    {
        user.getUserInfo(input, info);
        return user.userInformationObj;
    }
};

} // namespace

TEST_F(Device, fallsIntoOneOfThreeDensities)
{
    // Both edges belong to the middle density: 200 and 280 fall into it, 199 and 281 just outside.
    for (const auto& [dpi, density] : {std::pair(199, 160), {200, 240}, {280, 240}, {281, 320}}) {
        outside.device.screenDpi = dpi;
        config.getDeviceDPI();
        EXPECT_EQ(config.GetDPIType(), density) << dpi;
    }
}

TEST_F(Device, namesItsSystemOnAndroidByTheBuildProperties)
{
    outside.device.os = u"android"_s;
    config.getDeviceOS();
    EXPECT_EQ(config.operatingSystem(), u"Android null null"_s) << "the file was never read";

    QTemporaryFile file;
    ASSERT_TRUE(file.open());
    // The line that starts with # is skipped, and so is the brand, which has one further on. A
    // value ends at the next equals sign, so "13=beta" gives 13, and it keeps its leading blank,
    // which is why the expected name has two blanks before "Tab 8". The carriage returns do not
    // get into the values. Of the two CPU lines the list counts.
    file.write("# net.bt.name=Comment\r\n"
               "net.bt.name=Android\r\n"
               "ro.build.version.release=13=beta\r\n"
               "ro.product.model= Tab 8\r\n"
               "ro.product.cpu.abi=one\n"
               "ro.product.cpu.abilist=two,three\n"
               "ro.product.brand=Some # with a remark\n"
               "unknown.key=1\n");
    // Closed so that the text is on disk when the reader opens the file by name; the file itself
    // lasts as long as the object.
    file.close();
    NativeDeviceInfo reader(config.properties, file.fileName());
    int heard = 0;
    reader.on<PropertiesParsed>(&outside.device, [&] { ++heard; });
    // Listeners are told before parse() returns, so they have to be there already.
    reader.parse();
    EXPECT_EQ(heard, 1);
    EXPECT_EQ(config.operatingSystem(), u"Android 13  Tab 8"_s);
    EXPECT_EQ(config.properties.value(u"PRODUCT_CPU"_s), u"two,three"_s);
    EXPECT_TRUE(config.properties.value(u"PRODUCT_BRAND"_s).isNull());
}

TEST_F(Device, describesWhoEntersTheClass)
{
    // A missing type makes a presenter, but an empty one an attendee. "none" as an id becomes the
    // number -1, while "77" stays text. Only a name of nothing but blanks is replaced; blanks
    // around a name stay.
    const struct
    {
        const char* why;
        Record input;
        QStringView field;
        Value value;
    } rows[] = {
        {"presenter", {{u"userType"_s, u"Presenter"_s}}, u"userType", u"p"_s},
        {"no type", {}, u"userType", u"p"_s},
        {"an empty type", {{u"userType"_s, u""_s}}, u"userType", u"a"_s},
        {"no static id", {{u"userStaticID"_s, u"none"_s}}, u"userStaticID", -1},
        {"an id goes on as it came", {{u"userStaticID"_s, u"77"_s}}, u"userStaticID", u"77"_s},
        {"a name of blanks", {{u"userName"_s, u"  "_s}}, u"userName", u"Guest"_s},
        {"a name keeps its blanks", {{u"userName"_s, u" Ann "_s}}, u"userName", u" Ann "_s},
        {"a nameless one is marked", {{u"userName"_s, u"none"_s}}, u"userNameStatus", u"-1"_s},
        {"no udt", {}, u"udt", {}},
        {"the system", {}, u"OS", u"Linux 6.1"_s},
    };
    for (const auto& row : rows)
        EXPECT_EQ(enter(row.input).value(row.field), row.value) << row.why;

    // An unknown type counts as attendee. The missing code is the text "-1" in info and the number
    // -1 in the extra record.
    enter({{u"userCode"_s, u"none"_s}, {u"userType"_s, u"x"_s}});
    EXPECT_EQ(info.UserCode, u"-1"_s);
    EXPECT_EQ(info.UserType(), u"a"_s);
    EXPECT_EQ(user.objUserExtraInfo.value(u"userCode"), Value(-1));
}

TEST_F(Device, comesBackWithTheIdsOfTheSameClassAndRole)
{
    info.localSessionInfo = &outside.stores.open(u"VC_iPadVc"_s);
    // The key is the class and the role, the value the server's id and the user's id with "|²|"
    // between them. The attendee below has the same class but another key, and so finds nothing.
    info.localSessionInfo->set(u"500_p"_s, u"17|²|205"_s);
    const Record presenter = enter({{u"sessionID"_s, u"500"_s}, {u"userType"_s, u"p"_s}});
    EXPECT_TRUE(presenter.flag(u"reconnect"));
    EXPECT_EQ(presenter.value(u"userServerID"), Value(u"17"_s));
    EXPECT_EQ(presenter.value(u"userID"), Value(u"205"_s));

    const Record attendee = enter({{u"sessionID"_s, u"500"_s}, {u"userType"_s, u"a"_s}});
    EXPECT_FALSE(attendee.flag(u"reconnect"));
    EXPECT_EQ(attendee.value(u"userServerID"), Value(u"-1"_s));
    EXPECT_FALSE(attendee.contains(u"userID"));
}

TEST_F(Device, tellsNobodyTheIdsOfSomebodyElse)
{
    LocalStore& store = outside.stores.open(u"VC_iPadVc"_s);
    info.localSessionInfo = &store;
    const auto person = [](const QString& name, const QString& account) {
        return Record{{u"sessionID"_s, u"500"_s},
                      {u"userType"_s, u"a"_s},
                      {u"userName"_s, name},
                      {u"userStaticID"_s, account}};
    };
    // Without an account the name decides who somebody is; with one the account decides, and the
    // name may change.
    const struct
    {
        const char* why;
        Record first, second;
        bool isSame;
    } rows[] = {
        {"who comes back", person(u"Ann"_s, u"none"_s), person(u"Ann"_s, u"none"_s), true},
        {"the next guest", person(u"Ann"_s, u"none"_s), person(u"Ben"_s, u"none"_s), false},
        {"another account of that name", person(u"Ann"_s, u"7"_s), person(u"Ann"_s, u"8"_s), false},
        {"an account with a new name", person(u"Ann"_s, u"7"_s), person(u"Anna"_s, u"7"_s), true},
    };
    for (const auto& row : rows) {
        enter(row.first);
        // This record holds neither name nor account, so whose ids they are is taken from the
        // enter() before it.
        user.rememberIds({{u"userServerID"_s, u"17"_s}, {u"userID"_s, 205}, {u"userType"_s, u"a"_s}}, store);
        const Record second = enter(row.second);
        EXPECT_EQ(second.flag(u"reconnect"), row.isSame) << row.why;
        EXPECT_EQ(second.text(u"userServerID"), row.isSame ? u"17"_s : u"-1"_s) << row.why;
        EXPECT_EQ(second.contains(u"userID"), row.isSame) << row.why;
    }
}

TEST_F(Device, marksAPersonInLogsThatOthersReadWithoutSayingWhoItIs)
{
    const auto mark = [&](const QString& account, LocalStore& store) {
        enter({{u"sessionID"_s, u"500"_s}, {u"userName"_s, u"Ann"_s}, {u"userStaticID"_s, account}});
        return user.logMark(store);
    };
    // The name is Ann throughout, so the marks can differ only by the account or by what each
    // store keeps.
    LocalStore &here = outside.stores.open(u"logMark"_s), &elsewhere = outside.stores.open(u"other tablet"_s);
    const QString ann = mark(u"7"_s, here);
    EXPECT_EQ(mark(u"7"_s, here), ann);
    EXPECT_NE(mark(u"8"_s, here), ann);
    EXPECT_NE(mark(u"7"_s, elsewhere), ann) << "or whoever tries all ids would find hers";
}
