#include "recording/share/sharescene.h"

using namespace Qt::StringLiterals;

namespace recording {

namespace {

bool isOpening(const QString& action) { return action == "d"_L1 || action == "m"_L1 || action == "l"_L1; }

} // namespace

void ShareScene::begin(const Tab& tab)
{
    const QString path = tab.text("vu"), action = tab.text("va");
    if (tab.text("vs") != "screen"_L1 || path.isEmpty())
        return;
    if (action.isEmpty() || action == "c"_L1 || action == "mi"_L1)
        share.reset();
    else if (!share || share->path != path)
        share = {path, readTime(tab.text("vt")), {}};
}

// Several records may tell of the same share; it runs from the first on.
void ShareScene::apply(const EventRecord& record)
{
    if (record.kind() != "screen"_L1)
        return;
    const QString action = record.text("a"), path = record.text("u");
    if (action.isEmpty() || action == "c"_L1)
        share.reset();
    else if (isOpening(action) && !path.isEmpty() && (!share || share->path != path))
        share = {path, record.time(), readTime(record.text("duration")) * 1000}; // told in seconds
}

} // namespace recording
