#pragma once

#include "device/platform.h"
#include "media/engine.h"
#include "media/standins.h"

#include <map>

// Stores in memory. Secret ones are kept apart, so that a test can look for what lies in the clear.
class FakeStores final : public Stores
{
public:
    // writes counts calls of set(), even with an unchanged value. remove() and clear() leave it
    // alone.
    class Store final : public LocalStore
    {
    public:
        Value value(const QString& key) const override { return content.value(key); }
        void set(const QString& key, const Value& value) override
        {
            content.set(key, value);
            ++writes;
        }
        void remove(const QString& key) override { content.remove(key); }
        void clear() override { content.clear(); }
        QStringList keys() const override { return content.keys(); }

        Record content;
        int writes = 0;
    };
    // A store comes into being when its name is first asked for. The references handed out stay
    // valid as others are added, which std::map promises.
    Store& open(const QString& name) override { return plain[name]; }
    Store& secret(const QString& name) override { return secrets[name]; }

    std::map<QString, Store> plain;
    std::map<QString, Store> secrets;
};

class FakeDevice final : public DeviceInfo
{
public:
    QString os;
    QString description = QStringLiteral("Linux 6.1");
    int screenDpi = 160;
    QString languageCode = QStringLiteral("en");
    QString properties = QStringLiteral("/nowhere");
    QList<NetworkInterface> network{{QStringLiteral("wifi"), true}};

    // The list is replaced before the signal, so that whoever asks interfaces() in answer to it
    // gets the new one.
    void change(const QList<NetworkInterface>& interfaces)
    {
        network = interfaces;
        emit networkChanged();
    }

    QString osCode() const override { return os; }
    QString osDescription() const override { return description; }
    int dpi() const override { return screenDpi; }
    QString language() const override { return languageCode; }
    QString propertyFile() const override { return properties; }
    double freeMemory() const override { return 1e9; }
    double usedMemory() const override { return 2e8; }
    double privateMemory() const override { return 1e8; }
    QList<NetworkInterface> interfaces() const override { return network; }
};

class FakeSystem final : public System
{
public:
    QStringList opened; // in the browser
    bool hasBrowser = true;
    bool isAwake = false;
    bool hasQuit = false;

    // The address is noted even when hasBrowser is false, so a test can see a failed attempt too.
    bool openInBrowser(const QString& address) override
    {
        opened.append(address);
        return hasBrowser;
    }
    void keepAwake(bool on) override { isAwake = on; }
    void quit() override { hasQuit = true; }
};

// A machine in somebody's hand, before servers that others may use as well.
struct FakeMachine
{
    FakeMachine(Scheduler& time, HttpClient& web, rtmp::ConnectionMaker connections)
        : hardware(time), engine(media::makeEngine(time, web, hardware)),
          platform{time, web, stores, device, system, settings, std::move(connections), *engine}
    {}
    // Makes the connection maker on the same scheduler as the rest, so that one clock drives them
    // all.
    FakeMachine(Scheduler& time, HttpClient& web, const rtmp::Connector& mediaServers)
        : FakeMachine(time, web, rtmp::connectionMaker(time, mediaServers))
    {}

    // The order of these members counts. They are built from top to bottom: engine needs hardware,
    // and platform takes the engine and everything above it. They go in reverse, so platform is
    // gone before what it was made from.
    FakeStores stores;
    FakeDevice device;
    FakeSystem system;
    Settings settings;
    media::StandIns hardware;
    std::unique_ptr<media::Engine> engine;
    Platform platform;
};
