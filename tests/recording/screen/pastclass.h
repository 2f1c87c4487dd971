#pragma once

#include "recording/screen/recording.h"
#include "tests/support/fakeplatform.h"

// A storage with one recording in it, whose documents a test writes.
struct PastClass : FakePlatform
{
    QHash<QString, QByteArray> documents; // by name
    QStringList asked;

    PastClass()
    {
        http.answer = [this](const HttpRequest& request) { return answer(request.url); };
    }
    HttpReply answer(const QUrl& url)
    {
        const QString file = url.fileName();
        asked += file;
        if (file == QStringLiteral("VCRecConfig1.0.xml"))
            return FakeHttp::page("<c><httpbasepath>http://store/docs/</httpbasepath></c>");
        if (file == QStringLiteral("r7_Embed.xml"))
            return FakeHttp::page(resources());
        return documents.contains(file) ? FakeHttp::page(documents[file]) : FakeHttp::page({}, 404);
    }
    QByteArray resources() const
    {
        QByteArray list = R"(<r><resourse name="photo" path="photo" type="jpg"/>)";
        for (auto it = documents.begin(); it != documents.end(); ++it)
            list += "<resourse name=\"" + it.key().toUtf8() + "\" path=\"" + it.key().toUtf8() + "\"/>";
        return list + "</r>";
    }
};

// Keeps the latest record of each name, as a board does, and what it was asked for.
class FakeTrack final : public recording::Track
{
public:
    explicit FakeTrack(recording::ReadinessGate& gate) : m_gate(gate) {}

    void open(const recording::Tab& tab) override
    {
        ++opened;
        m_shapes.clear();
        m_tab = tab.name;
        if (loadingTime > 0ms)
            loading = m_gate.hold(recording::ReadinessGate::Content);
    }
    void apply(const recording::EventRecord& record) override { m_shapes[record.name()] = record.text("v"); }
    void show(recording::Time now) override
    {
        shown = now;
        isOver = false;
    }
    void end() override { isOver = true; }
    void setMuted(bool muted) override { isMuted = muted; }
    std::optional<recording::Time> time() const override { return streams; }
    std::optional<recording::Time> nextStream(recording::Time) const override { return next; }
    QString describe() const override
    {
        QString text = m_tab;
        for (const auto& [name, value] : m_shapes)
            text += QChar(u' ') + name + QChar(u'=') + value;
        return text;
    }

    std::optional<recording::Time> streams, next;
    std::chrono::milliseconds loadingTime{0};
    recording::ReadinessGate::Hold loading;
    recording::Time shown{-1};
    int opened = 0;
    bool isOver = false;
    bool isMuted = false;

private:
    recording::ReadinessGate& m_gate;
    QString m_tab;
    std::map<QString, QString> m_shapes;
};
