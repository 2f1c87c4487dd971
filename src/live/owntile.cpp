#include "live/owntile.h"

#include "live/owndevices.h"
#include "live/videoroster.h"
#include "session/controlslayer.h"
#include "session/events.h"
#include "shell/globalinfo.h"
#include "shell/texts.h"

using namespace Qt::StringLiterals;

OwnTileLook ownTileLook(const OwnTileFacts& facts)
{
    const ControlRecord& status = facts.status;
    // After a join the record is about nothing yet, and later perhaps about his right to write.
    const bool hasVideo = status.may(Medium::Picture) && !status.isAbout(Medium::Voice);
    const bool isVideo = facts.hasCamera && (hasVideo || status.isAbout(Medium::Picture));
    OwnTileLook look;
    if (!status.sends(Medium::Picture))
        look.picture = OwnTileLook::Stopped;
    else if (isVideo)
        look.picture = OwnTileLook::Running;
    look.isLarge = facts.isMaximized
                       ? facts.isChosen && look.picture == OwnTileLook::Running
                       : !facts.hasOthers && isVideo && status.state(Medium::Picture) != ControlRecord::Never;
    return look;
}

OwnTile::OwnTile(const Uses& uses) : m_uses(uses), m_tile(uses.roster.stack.own())
{
    const auto takeId = [this] { m_tile.id = QString::number(m_uses.services.info.UserID); };
    takeId();
    m_tile.setName(m_uses.services.texts.text(u"alYou"_s));
    QObject::connect(m_uses.devices.get(), &OwnDevices::pictureChanged, &m_tile,
                     [&tile = m_tile, &devices = *m_uses.devices] { tile.setOwnPicture(devices.picture()); });

    ControlsLayer& controls = m_uses.controls;
    controls.on<session::GetUpdatedUserID>(m_life, takeId);
    controls.on<session::VideoControlTransfer>(m_life, [this] { m_uses.roster.countOwnVideo(true); });
    controls.on<session::AvSync>(m_life, [this] { statusChanged(); });
    // By now the publisher has tried the camera, and the record says whether there is a picture.
    controls.on<session::UpdateIconsOfControlBar>(m_life, [this] { statusChanged(); });
    controls.on<session::ControlTakeBack>(m_life, [this](const session::ControlTakeBack& event) {
        taken();
        if (event.control.isAbout(Medium::Picture))
            m_uses.roster.countOwnVideo(false);
    });
    controls.on<session::BlockedByPresenterForLiveVideo>(m_life, [this] {
        taken();
        m_uses.roster.countOwnVideo(false);
    });
}

void OwnTile::leave() { m_uses.controls.off(m_life); }

OwnTileLook OwnTile::update()
{
    VideoRoster& roster = m_uses.roster;
    const OwnTileLook look = ownTileLook({.status = m_uses.controls.audioVideoGlobalObj,
                                          .hasCamera = m_uses.devices->hasCamera(),
                                          .hasOthers = roster.stack.hasUsers(),
                                          .isMaximized = roster.isMaximized(),
                                          .isChosen = roster.idOfBigContainerGlobal() == m_tile.id});
    if (look.picture == OwnTileLook::Stopped)
        m_tile.showStopped(m_uses.services.texts.text(u"DVYouStoppedVid"_s));
    else if (look.picture == OwnTileLook::Running)
        m_tile.start();
    if (look.isLarge)
        roster.showOnTop(m_tile);
    return look;
}

void OwnTile::statusChanged()
{
    if (update().picture == OwnTileLook::Running)
        m_uses.roster.inset.setMyContainerToDefault();
}

void OwnTile::taken()
{
    m_uses.roster.hideOwn();
    m_uses.roster.closeCPUsrInfoAlrt();
}

void OwnTile::joined()
{
    const bool mayBeSeen = m_uses.services.info.HasVideoControl;
    if (!mayBeSeen)
        taken();
    m_uses.roster.countOwnVideo(mayBeSeen);
}
