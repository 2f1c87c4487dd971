/*
 * Sets up the application, its alert and the entry screens on top of the fake platform, and
 * answers their web requests from queues. A request is noted with its form, takes the next reply
 * for its method and comes back through the fake HTTP; screens are pushed onto the real view
 * stack, from which show() and current() fetch their mediators. A launch ends in App, which keeps
 * the session for inspection.
 */
#pragma once

#include "entry/entryhost.h"
#include "tests/support/fakeplatform.h"

#include <QUrlQuery>
#include <gtest/gtest.h>

// The screens before a class with everything around them played by the test: it says what the web service
// answers and sees which screen is on view.
struct EntryWorld : FakePlatform
{
    // Stands where a class would start: it keeps the session and pushes a view, so that the stack
    // changes as it does on entering a class.
    struct App final : Application
    {
        using Application::Application;
        void launchSession(const Record& session) override
        {
            launched = session;
            vwAppOptions.pushView(QStringLiteral("LiveClass"), session);
        }
        std::optional<Record> launched;
    };
    struct NoClass final : AlertSession
    {
        bool isKnown() const override { return false; }
        bool canEnd() const override { return false; }
        void setIsAlertOpen(bool) override {}
        void writeLogs(const QString&, bool) override {}
    };

    // Members are built in this order and refer to earlier ones: the alert to app and noClass,
    // addresses to paths, host to nearly everything. Moving one up would hand out something not
    // yet built.
    App app{time};
    NoClass noClass;
    IpadAlert alert{time, app.dispatcher, noClass, [](const QString& key) { return key; }};
    PathUtilty paths{settings};
    CheckDeviceConfig config{device};
    GetPublicIP addresses{http, paths, time, stores};
    std::unique_ptr<GlobalInfo> state = std::make_unique<GlobalInfo>(time, settings);
    // The state is fetched through a function on each use, so a case may replace it between two
    // guests; a stored reference would then dangle.
    EntryHost host{platform,
                   app,
                   alert,
                   addresses,
                   paths,
                   config,
                   [this]() -> GlobalInfo& { return *state; },
                   [](const QString& key) { return key; }};

    // The next answers to each method, in order; the last one stays. Nothing: nobody answers.
    std::map<QString, std::vector<QByteArray>> replies;
    std::vector<std::pair<QString, QString>> asked; // method, and its form as "a=1 b=2"

    EntryWorld()
    {
        config.getDeviceOS();
        config.getDeviceDPI();
        app.isNetConnected = true;
        // Holds this, so a world must stay where it was built.
        http.answer = [this](const HttpRequest& request) -> std::optional<HttpReply> {
            const QString method = QUrlQuery(request.url).queryItemValue("method");
            QStringList form;
            for (const auto& [name, value] : request.form)
                form.append(name + '=' + value);
            // Noted before an answer is chosen, so unanswered requests count as well.
            asked.emplace_back(method, form.join(' '));
            auto& waiting = replies[method];
            if (waiting.empty())
                return HttpReply{};
            // Copied, because erasing the front would pull it from under a reference.
            const QByteArray body = waiting.front();
            // With replies a and b, four requests get a, b, b, b.
            if (waiting.size() > 1)
                waiting.erase(waiting.begin());
            return body.isEmpty() ? HttpReply{} : FakeHttp::page(body);
        };
        registerEntry(host);
        app.facade.startup(app.vwAppOptions);
    }

    QString screen() const
    {
        return app.vwAppOptions.activeView() ? app.vwAppOptions.activeView()->id : QString();
    }
    template <class T>
    T& show(const QString& id, const Value& data = {})
    {
        app.vwAppOptions.pushView(id, data);
        return current<T>();
    }
    // T has to be the mediator of the view on show; otherwise the failure names the screen that is
    // there.
    template <class T>
    T& current() const
    {
        auto* component = qobject_cast<T*>(app.vwAppOptions.activeView()->component());
        EXPECT_TRUE(component) << screen().toStdString();
        return *component;
    }
    int count(const QString& method) const
    {
        return int(std::count_if(asked.begin(), asked.end(),
                                 [&](const auto& call) { return call.first == method; }));
    }
    // Searches from the latest request back; empty when the method was not asked.
    QString lastForm(const QString& method) const
    {
        for (auto call = asked.rbegin(); call != asked.rend(); ++call) {
            if (call->first == method)
                return call->second;
        }
        return {};
    }

    // The status words are capitalised here and lower case elsewhere, so readers have to accept
    // both.
    static QByteArray classReply(const QByteArray& elements, const QByteArray& attributes = "ra='n'")
    {
        return "<r st='OK'><resolveurl st='True'><rl ir='f'><rc " + attributes + ">" + elements +
               "</rc></rl></resolveurl></r>";
    }
    // What is given as more follows the err element, for refusals that also name a class or an
    // attendee.
    static QByteArray refusal(const QByteArray& code, const QByteArray& more = {})
    {
        return "<r st='fail'><err msg='" + code + "'/>" + more + "</r>";
    }
};
