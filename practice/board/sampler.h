#pragma once

#include "practice/board/boardstorage.h"

namespace practice {

// One shape of every kind. No tool of the client makes most of them, so this is the way to see, try and
// photograph them. Their names go on from what this user has drawn before.
std::vector<ShapeRecord> samples(const QString& user, int tab, const QStringList& pictureAddresses,
                                 quint32 drawnBefore = 0);
QString sampleAction(const ShapeRecord& sample); // with which it is told to a server

// Fills a tab with them, as if user 900 had drawn them.
BoardUpdates sampler(BoardStorage& storage, int tab, const QStringList& pictureAddresses);

} // namespace practice
