#pragma once

#include "practice/board/boardstorage.h"

namespace practice {

// Fills a tab with one shape of every kind, as if user 900 had drawn them. No tool of the client makes most
// of them, so this is the way to see, try and photograph them.
BoardUpdates sampler(BoardStorage& storage, int tab, const QStringList& pictureAddresses);

} // namespace practice
