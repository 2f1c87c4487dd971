/*
 * Runs one classmate from the command line. The script is read completely before anything is sent;
 * its steps start when the class is joined. The exit code is 0 after the last step, 1 for unusable
 * arguments or an unusable script, and 2 when the classmate is not let in or put out.
 */
#include "base/eventloopscheduler.h"
#include "net/networkhttpclient.h"
#include "practice/classmate/script.h"
#include "rtmp/tcptransport.h"

#include <QCommandLineParser>
#include <QCoreApplication>
#include <QFile>
#include <QTextStream>

using namespace Qt::StringLiterals;
using namespace practice;

int main(int argc, char** argv)
{
    QCoreApplication app(argc, argv);
    QCommandLineParser options;
    options.setApplicationDescription(u"Somebody else in a class of the practice classroom.\n\n"
                                      "A script has one step on each line:\n"_s +
                                      Script::help());
    options.addHelpOption();
    options.addPositionalArgument(u"link"_s, u"The class link."_s);
    options.addOptions({{u"script"_s, u"What to do; without one, stay."_s, u"file"_s},
                        {u"name"_s, u"Under which name."_s, u"name"_s, u"Mia"_s},
                        {u"rtmp"_s, u"Port of the media server."_s, u"port"_s, u"1935"_s}});
    options.process(app);

    QTextStream out(stdout), errors(stderr);
    // showHelp() ends the program, so the link is certain to be there further down.
    if (options.positionalArguments().size() != 1)
        options.showHelp(1);
    // The default is a script itself and goes through the same reader as a file.
    QString text = u"stay"_s;
    if (options.isSet(u"script"_s)) {
        QFile file(options.value(u"script"_s));
        if (!file.open(QFile::ReadOnly)) {
            errors << file.fileName() << ": " << file.errorString() << Qt::endl;
            return 1;
        }
        text = QString::fromUtf8(file.readAll());
    }
    QString problem;
    const auto script = Script::read(text, problem);
    if (!script) {
        errors << problem << Qt::endl;
        return 1;
    }

    // Destroyed in reverse order: the runner goes before the mate and the client it works with,
    // and the scheduler last.
    EventLoopScheduler scheduler;
    NetworkHttpClient http(scheduler);
    Classmate mate(scheduler, {http, rtmp::tcpConnector(scheduler), options.value(u"rtmp"_s).toInt()});
    ScriptRunner runner(scheduler, mate, http);
    runner.onDone = [&] {
        // leave() doesn't call onOut, so the exit code stays 0.
        mate.leave();
        QCoreApplication::exit(0);
    };
    mate.onJoined = [&] {
        out << "joined as " << mate.id() << Qt::endl;
        runner.run(*script);
    };
    mate.onOut = [&](const QString& reason) {
        errors << "out: " << reason << Qt::endl;
        QCoreApplication::exit(2);
    };
    mate.join(options.positionalArguments().front(), options.value(u"name"_s));
    return QCoreApplication::exec();
}
