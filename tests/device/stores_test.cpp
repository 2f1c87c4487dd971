#include "device/filestores.h"
#include "device/settings.h"

#include <QDir>
#include <QFile>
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

} // namespace

TEST(FileStores, keepWhatWasWrittenAcrossStarts)
{
    const QTemporaryDir folder;
    const QByteArray key = loadStoreKey(folder.path(), false);
    const Value value(Record{{"name", "Änn²"}, {"ids", ValueList{1, "2", true, nullptr}}});
    {
        FileStores stores(folder.path(), key);
        stores.open("../../userNameSo").set("42", value);
        stores.open("b").set("gone", 1);
        stores.open("b").remove("gone");
        stores.secret("login").set("pd", "correct horse");
    }
    FileStores stores(folder.path(), loadStoreKey(folder.path(), false));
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
    const QByteArray key = loadStoreKey(folder.path(), false);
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

TEST(FileStores, keepTheLastWordThatFoundRoom)
{
    const QTemporaryDir folder;
    const QByteArray key = loadStoreKey(folder.path(), false);
    {
        FileStores stores(folder.path(), key);
        stores.open("ids").set("class", "7");
        stores.secret("login").set("pd", "x");
        const FullDisk disk;
        stores.open("ids").set("class", "8");
        stores.secret("login").clear();
    }
    FileStores stores(folder.path(), key);
    EXPECT_EQ(stores.open("ids").value("class"), Value("7"));
    EXPECT_EQ(stores.secret("login").value("pd"), Value("x"));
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
