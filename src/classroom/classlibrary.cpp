#include "classroom/classlibrary.h"

#include "classroom/windows.h"
#include "session/controlslayer.h"
#include "shell/globalinfo.h"
#include "shell/notices/alert.h"
#include "shell/texts.h"

using namespace Qt::StringLiterals;

namespace {

struct Way
{
    int logCode;
    enum { Tab, Canvas, Player } to = Tab;
};

Way wayOf(const QString& type)
{
    static const QHash<QString, Way> ways{{u"flv"_s, {1568, Way::Player}},
                                          {u"mp3"_s, {1569, Way::Player}},
                                          {u"wma"_s, {1570, Way::Player}},
                                          {u"avi"_s, {1571, Way::Player}},
                                          {u"wav"_s, {1572, Way::Player}},
                                          {u"wmv"_s, {1573, Way::Player}},
                                          {u"mpeg"_s, {1574, Way::Player}},
                                          {u"mov"_s, {1575, Way::Player}},
                                          {u"mp4"_s, {1586, Way::Player}},
                                          {u"swf"_s, {1576, Way::Canvas}},
                                          {u"ppt"_s, {1577}},
                                          {u"pptx"_s, {1578}},
                                          {u"pps"_s, {1579}},
                                          {u"ppsx"_s, {1580}},
                                          {u"doc"_s, {1581}},
                                          {u"docx"_s, {1582}},
                                          {u"rtf"_s, {1583}},
                                          {u"xls"_s, {1584}},
                                          {u"xlsx"_s, {1585}},
                                          {u"pdf"_s, {1587}}};
    return ways.value(type, {1500});
}

} // namespace

ClassLibrary::ClassLibrary(const SessionServices& services, ControlsLayer& controls, IWhiteboard& whiteboard,
                           IMedia& player)
    : m_services(services), m_controls(controls), m_whiteboard(whiteboard), m_player(player)
{
    services.dispatcher.on<AddToSessionAnswer>(this, [this] {
        if (m_library)
            m_library->addAgain();
    });
}

void ClassLibrary::showContentLib_clickHandler()
{
    m_used.open(m_services.info.FMSConnection);
    if (m_library)
        m_library->openAgain();
    else
        make();
    m_isOpen = true;
    emit changed();
}

void ClassLibrary::make()
{
    const GlobalInfo& info = m_services.info;
    m_library = std::make_unique<ContentLibMediator>(
        m_services.platform.http,
        ContentLibProxy::Account{info.ContentAPIBasePath, info.SessionID, info.AccountNo, info.UserCode},
        [&texts = m_services.texts](const QString& key) { return texts.text(key); },
        [this](int code, const QStringList& fields) { m_controls.log(code, fields); },
        ContentLibMediator::Class{[this](const ContentInfo& file) { return m_used.contains(file); },
                                  [this](const ContentInfo& file) { addToSessionHandler(file); },
                                  [this] {
                                      m_services.alert.show(m_services.texts.text(u"DVWantLoadAgain"_s), {},
                                                            u"addToSession"_s);
                                  }});
    connect(m_library.get(), &ContentLibMediator::Back2VC, this, &ClassLibrary::back2VCHandler);
}

void ClassLibrary::connectionLost()
{
    m_used.close();
    back2VCHandler();
}

void ClassLibrary::back2VCHandler()
{
    m_isOpen = false;
    emit changed();
}

void ClassLibrary::addToSessionHandler(const ContentInfo& file)
{
    const QString type = file.fileType.toLower();
    const LibraryFile given{file.fileName,    type,           file.fileSource,
                            file.fileVersion, file.fileWidth, file.fileHeight};
    const Way way = wayOf(type);
    if (way.to == Way::Player)
        m_player.addFileFromContentLibrary(given);
    else if (way.to == Way::Canvas)
        m_whiteboard.renderImage(given);
    else
        m_whiteboard.addContent(given);
    m_controls.log(way.logCode, {type, file.fileSource.toLower(), file.fileName.toLower()});
    if (!m_used.contains(file))
        m_used.add(file, m_services.platform.scheduler.wallClock());
}
