#include "device/filestores.h"
#include "device/settings.h"
#include "device/storekey.h"

#include <QDir>
#include <QFile>
#include <QRegularExpression>
#include <QTemporaryDir>
#include <csignal>
#include <gtest/gtest.h>
#include <sys/resource.h>

namespace {

QByteArray everythingIn(const QString& folder)
{
    QByteArray bytes;
    for (const auto& name : QDir(folder).entryList(QDir::Files)) {
        QFile file(folder + '/' + name);
        EXPECT_TRUE(file.open(QIODevice::ReadOnly));
        bytes += name.toUtf8() + file.readAll();
    }
    return bytes;
}

// No file of this program can grow any more, as on a disk that is full.
class FullDisk
{
public:
    FullDisk()
    {
        getrlimit(RLIMIT_FSIZE, &m_usual);
        const rlimit none{0, m_usual.rlim_max};
        setrlimit(RLIMIT_FSIZE, &none);
    }
    ~FullDisk()
    {
        setrlimit(RLIMIT_FSIZE, &m_usual);
        std::signal(SIGXFSZ, m_told);
    }

private:
    rlimit m_usual;
    void (*m_told)(int) = std::signal(SIGXFSZ, SIG_IGN);
};

class Keyring final : public SecretService
{
public:
    std::optional<QByteArray> read(const QString& entry) override
    {
        if (state == Refuses)
            return {};
        return state == Open ? entries.value(entry) : QByteArray();
    }
    bool write(const QString& entry, const QByteArray& secret) override
    {
        if (state == Unlocks)
            state = Open; // the user was asked for its password
        if (state == Open)
            entries[entry] = secret;
        return state == Open;
    }
    void remove(const QString& entry) override { entries.remove(entry); }

    enum { Open, Locked, Unlocks, Refuses } state = Open;
    QHash<QString, QByteArray> entries;
};

} // namespace

TEST(FileStores, keepWhatWasWrittenAcrossStarts)
{
    const QTemporaryDir folder;
    const auto key = [&] { return loadStoreKey(folder.path()); };
    const Value value(Record{{"name", "Änn²"}, {"ids", ValueList{1, "2", true, nullptr}}});
    {
        FileStores stores(folder.path(), key);
        stores.open("../../userNameSo").set("42", value);
        stores.open("b").set("gone", 1);
        stores.open("b").remove("gone");
        stores.secret("login").set("pd", "correct horse");
    }
    FileStores stores(folder.path(), key);
    EXPECT_EQ(stores.open("../../userNameSo").value("42"), value);
    EXPECT_TRUE(stores.open("b").keys().isEmpty());
    EXPECT_EQ(stores.secret("login").value("pd"), Value("correct horse"));
    EXPECT_TRUE(stores.open("login").value("pd").isUndefined());
    EXPECT_FALSE(everythingIn(folder.path()).contains("correct horse"));
    EXPECT_EQ(QFile::permissions(folder.path() + "/key") & (QFile::ReadGroup | QFile::ReadOther),
              QFile::Permissions());
}

TEST(FileStores, startEmptyWhenASecretFileWasChanged)
{
    const QTemporaryDir folder;
    const auto key = [&] { return loadStoreKey(folder.path()); };
    FileStores(folder.path(), key).secret("login").set("pd", "x");
    QFile file(folder.path() + "/login.sealed");
    ASSERT_TRUE(file.open(QIODevice::ReadWrite));
    QByteArray sealed = file.readAll();
    sealed.back() = char(sealed.back() ^ 1); // a fixed byte would now and then be the right one
    file.seek(0);
    file.write(sealed);
    file.close();
    FileStores stores(folder.path(), key);
    EXPECT_TRUE(stores.secret("login").keys().isEmpty());
}

// On a full disk nobody stays signed in who has signed out.
TEST(FileStores, keepTheLastWordThatFoundRoomButNoOldSecret)
{
    const QTemporaryDir folder;
    const auto key = [&] { return loadStoreKey(folder.path()); };
    {
        FileStores stores(folder.path(), key);
        stores.open("ids").set("class", "7");
        stores.secret("login").set("pd", "x");
        stores.secret("other").set("pd", "x");
    }
    {
        FileStores stores(folder.path(), key);
        const FullDisk disk;
        stores.open("ids").set("class", "8");
        stores.secret("login").set("signOut", "true");
        stores.secret("other").clear();
    }
    FileStores stores(folder.path(), key);
    EXPECT_EQ(stores.open("ids").value("class"), Value("7"));
    EXPECT_TRUE(stores.secret("login").keys().isEmpty());
    EXPECT_TRUE(stores.secret("other").keys().isEmpty());
}

TEST(FileStores, askForTheKeyWhenThereIsASecretAndOnlyOnce)
{
    const QTemporaryDir folder;
    int asked = 0;
    const auto refuse = [&] {
        ++asked;
        return QByteArray();
    };
    {
        FileStores stores(folder.path(), refuse);
        stores.open("ids").set("class", "7");
        stores.secret("login").clear();
        EXPECT_TRUE(stores.secret("login").value("pd").isUndefined());
        EXPECT_EQ(asked, 0);
        stores.secret("login").set("pd", "x");
        stores.secret("login").set("un", "y");
        EXPECT_EQ(asked, 0) << "in the middle of what the user does";
    }
    EXPECT_EQ(asked, 1);
}

// A tablet enters thousands of classes in its life.
TEST(FileStores, writeAChangeAsQuicklyInALargeStore)
{
    const QTemporaryDir folder;
    const auto noKey = [] { return QByteArray(); };
    const QString path = folder.filePath("ids.store");
    {
        FileStores stores(folder.path(), noKey);
        for (int i = 0; i < 9000; ++i)
            stores.open("ids").set(QString::number(i), QString(i % 7, 'x'));
        const qint64 before = QFile(path).size();
        stores.open("ids").set("new", 1);
        stores.open("ids").remove("8");
        EXPECT_GT(QFile(path).size(), before);
        EXPECT_LT(QFile(path).size(), before + 50);
        for (int i = 0; i < 90'000; ++i)
            stores.open("ids").set("again", i);
        EXPECT_LT(QFile(path).size(), 5 * before) << "what counts no more goes";
    }
    const auto check = [&] {
        FileStores stores(folder.path(), noKey);
        const auto& ids = stores.open("ids");
        EXPECT_EQ(ids.keys().size(), 9001);
        EXPECT_TRUE(ids.value("8").isUndefined());
        EXPECT_EQ(ids.value("8999"), Value("xxxx"));
        EXPECT_EQ(ids.value("again"), Value(89'999));
    };
    check();
    QFile file(path); // the power goes in the middle of a change
    ASSERT_TRUE(file.open(QIODevice::Append));
    file.write("\x82\x65wh");
    file.close();
    check();
    FileStores(folder.path(), noKey).open("ids").set("again", 89'999);
    check();
}

// The power may go, or the disk be full, at any of its bytes.
TEST(FileStores, keepTheOldWordWhenTheNewOneWasCutOff)
{
    const QTemporaryDir folder;
    const auto noKey = [] { return QByteArray(); };
    const QString path = folder.filePath("ids.store");
    FileStores(folder.path(), noKey).open("ids").set("class", "7");
    const qint64 before = QFile(path).size();
    const Value value(Record{{"id", "8"}, {"names", ValueList{"Ann", 2}}});
    FileStores(folder.path(), noKey).open("ids").set("class", value);
    for (qint64 size = QFile(path).size(); size >= before; --size) {
        const bool isWhole = size == QFile(path).size();
        ASSERT_TRUE(QFile::resize(path, size));
        EXPECT_EQ(FileStores(folder.path(), noKey).open("ids").value("class"), isWhole ? value : Value("7"))
            << size - before;
    }
}

TEST(FileStores, forgetNoSignInWhenTheKeyringIsLockedOnce)
{
    for (const auto state : {Keyring::Locked, Keyring::Unlocks, Keyring::Refuses}) {
        const QTemporaryDir folder;
        Keyring keyring;
        const auto start = [&] {
            return FileStores(folder.path(), [&] { return loadStoreKey(folder.path(), &keyring); });
        };
        start().secret("login").set("pd", "correct horse");
        keyring.state = state;
        {
            FileStores locked = start();
            EXPECT_EQ(locked.secret("login").keys().isEmpty(), state != Keyring::Unlocks);
            if (state != Keyring::Unlocks)
                locked.secret("login").set("pd", "for this time");
        }
        keyring.state = Keyring::Open;
        EXPECT_EQ(start().secret("login").value("pd"), Value("correct horse")) << state;
        EXPECT_FALSE(QFile::exists(folder.filePath("key")));
        EXPECT_FALSE(everythingIn(folder.path()).contains("for this time"));
        EXPECT_EQ(keyring.entries.size(), 1);
    }
}

TEST(Settings, areThoseThatTheirPageExplains)
{
    QFile page(SETTINGS_PAGE);
    ASSERT_TRUE(page.open(QIODevice::ReadOnly));
    Settings settings;
    settings.set("webServise", "https://class.example");
    static const QRegularExpression row("^\\| (`.*?) \\|"), name("`([A-Za-z]+)`");
    qsizetype explained = 0;
    while (!page.atEnd()) {
        for (auto names = name.globalMatch(row.match(page.readLine()).captured(1)); names.hasNext();
             ++explained)
            settings.set(names.next().captured(1), "x");
    }
    EXPECT_GT(explained, 40);
    EXPECT_EQ(settings.unknown(), QStringList{"webServise"});
}

TEST(Settings, takeTheLastWord)
{
    const QTemporaryDir folder;
    QFile file(folder.filePath("trial"));
    ASSERT_TRUE(file.open(QIODevice::WriteOnly));
    file.write("# all on this machine\nservice = http://127.0.0.1:8080/a?b=c\nports=1\nports=2\n=x\n");
    file.close();
    Settings settings;
    settings.set("ports", "1935");
    EXPECT_TRUE(settings.load(file.fileName()));
    EXPECT_EQ(settings.text("service"), "http://127.0.0.1:8080/a?b=c");
    EXPECT_EQ(settings.number("ports"), 2);
    EXPECT_EQ(settings.number("missing", 7), 7);
    EXPECT_FALSE(settings.load(folder.filePath("none")));
}
