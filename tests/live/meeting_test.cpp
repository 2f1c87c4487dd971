#include "tests/live/inclass.h"

// Who sees and hears whom, with a real class around the windows.

TEST_F(InClass, aPresenterIsSeenAndHeardFromTheStart)
{
    enterAsPresenter();
    ASSERT_EQ(engine.senders.size(), 1);
    EXPECT_TRUE(engine.senders[0]->camera);
    EXPECT_TRUE(engine.senders[0]->microphone);
    EXPECT_TRUE(video().big()->isOwn());
    EXPECT_TRUE(video().big()->picture());
    EXPECT_TRUE(view().container()->panels.videoContainer.isShown());
}

TEST_F(InClass, somebodyWhoIsGivenACameraTakesTheWindow)
{
    enterAsPresenter();
    ben.join(room.attendeeLink(), u"Ben"_s);
    wait();
    offerTo(ben.id());
    EXPECT_EQ(video().big()->name(), "Ben");
    EXPECT_TRUE(video().isInsetShown());
    ASSERT_EQ(engine.players.size(), 1);
    EXPECT_TRUE(engine.players[0]->wantsVideo);

    ben.leave();
    wait();
    EXPECT_TRUE(video().big()->isOwn());
    EXPECT_TRUE(engine.players.empty());
}
