/*
 * Checks which parts of the classroom are visible for a given scene. Each scene goes through look,
 * and shown turns the resulting view into one line of names, which is compared with the expected
 * line of its row. A row therefore fails on a part too many as well as on one missing.
 */
#include "classroom/scene.h"

#include <QStringList>
#include <gtest/gtest.h>

using namespace Qt::StringLiterals;

namespace {

// What shows, by name; a button that is only seen and not pressed stands in brackets.
QString shown(const Scene& scene)
{
    // The names are added in a fixed order, which the expected texts have to follow.
    const SceneView view = look(scene);
    QStringList names;
    const auto add = [&](const QString& name, bool isShown) {
        if (isShown)
            names.append(name);
    };
    // A star for a selected button goes inside the brackets: selected but disabled gives (Hand*),
    // selected and enabled gives Hand*. A hidden button adds nothing, whatever its other flags
    // say.
    const auto addButton = [&](const QString& name, const BarControl& button) {
        add((button.enabled ? u"%1%2"_s : u"(%1%2)"_s).arg(name, button.selected ? u"*"_s : QString()),
            button.shown);
    };
    add(u"board"_s, view.board);
    add(u"tools"_s, view.tools);
    add(u"video"_s, view.video);
    add(u"waiting"_s, view.waiting);
    add(u"chat"_s, view.chat);
    addButton(u"Hand"_s, view.raiseHand);
    addButton(u"Messages"_s, view.messages);
    // The number appears just above zero: with a large video, three unread messages give Messages
    // 3, none gives Messages.
    add(QString::number(view.messageCount), view.messageCount > 0);
    addButton(u"Activity"_s, view.boardActivity);
    return names.join(u' ');
}

} // namespace

TEST(Scene, showsWhatFollowsFromWhatIsOpen)
{
    // A row names the fields that differ from the default scene, in the order Scene declares them,
    // as designated initializers require. Several rows set flags that compete: with both video and
    // chat large the chat is what shows, and a large board hides the waiting sign.
    const struct
    {
        Scene scene;
        const char* shows;
    } rows[] = {
        {{}, "board tools chat Hand"},
        {{.videos = 2}, "board tools video chat Hand"},
        {{.isPresenter = true}, "board tools chat"},
        {{.isWaiting = true, .isPresenter = true}, "board tools waiting chat"},
        {{.isBoardLarge = true, .isWaiting = true, .isPresenter = true}, "board tools"},

        {{.isBoardLarge = true, .videos = 1}, "board tools Hand"},
        {{.isBoardLarge = true, .unread = 1}, "board tools Hand Messages 1"},
        {{.isVideoLarge = true}, "video Hand Messages"},
        {{.isVideoLarge = true, .unread = 3}, "video Hand Messages 3"},
        {{.isVideoLarge = true, .isConnected = false}, "video Hand (Messages)"},
        {{.isVideoLarge = true, .isChatLarge = true}, "chat Hand Messages*"},
        {{.isChatLarge = true, .videos = 1}, "chat Hand"},
        {{.isChatLarge = true, .isBoardChanged = true}, "chat Hand Activity"},
        {{.isBoardChanged = true}, "board tools chat Hand"},

        {{.isScreenShared = true}, "board tools chat (Hand)"},
        {{.videos = 1, .isScreenShared = true, .hasSharedPicture = true}, "(Hand) Messages"},
        {{.isScreenShared = true, .hasSharedPicture = true, .unread = 2}, "(Hand) Messages 2"},
        {{.isChatLarge = true, .isScreenShared = true, .hasSharedPicture = true, .isBoardChanged = true},
         "chat (Hand) Messages* (Activity)"},

        {{.isHandUp = true}, "board tools chat Hand*"},
        {{.isHandLocked = true}, "board tools chat (Hand*)"},
        {{.isScreenShared = true, .isHandUp = true}, "board tools chat (Hand*)"},
    };
    // Converted to std::string so that the text itself is compared with the row's characters and a
    // failure prints readably.
    for (const auto& row : rows)
        EXPECT_EQ(shown(row.scene).toStdString(), row.shows);
}
