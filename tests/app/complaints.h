#pragma once

#include <QStringList>
#include <utility>

// What views complain of while it lives.
class Complaints
{
public:
    Complaints() : m_usual(qInstallMessageHandler(listen)) { all() = {}; }
    ~Complaints() { qInstallMessageHandler(m_usual); }
    Complaints(const Complaints&) = delete;
    Complaints& operator=(const Complaints&) = delete;

    static QStringList& all()
    {
        static QStringList complaints;
        return complaints;
    }

private:
    static void listen(QtMsgType, const QMessageLogContext&, const QString& text)
    {
        // Pictures lie on hosts that don't exist here.
        if (text.startsWith(QLatin1String("qrc:")) && !text.contains(QLatin1String("QML Image")))
            all().append(text);
    }

    QtMessageHandler m_usual;
};
