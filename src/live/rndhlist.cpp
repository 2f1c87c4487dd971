#include "live/rndhlist.h"

using namespace Qt::StringLiterals;

void RndHList::addNextElement(const QString& userName, const QString& userID)
{
    arrListImg.append(Record{{u"userName"_s, userName}, {u"userID"_s, userID}, {u"enabled"_s, true}});
    emit changed();
    if (count() == 2)
        raise<IncreaseWidth>();
}

void RndHList::removeElement(const QString& userName, const QString& userID)
{
    const int index = arrListImg.indexWhere([&](const Record& entry) {
        return entry.text(u"userName") == userName && entry.text(u"userID") == userID;
    });
    if (index < 0)
        return;
    arrListImg.removeAt(index);
    emit changed();
    if (count() == 1)
        raise<DecreaseWidth>();
}

void RndHList::rename(const QString& userID, const QString& userName)
{
    for (Record entry : arrListImg.records()) {
        if (entry.text(u"userID") == userID)
            entry.set(u"userName", userName);
    }
    arrListImg.refresh();
}

void RndHList::setFocusOnItem(const QString& userID)
{
    for (Record entry : arrListImg.records())
        entry.set(u"enabled", entry.text(u"userID") != userID);
    arrListImg.refresh();
}

void RndHList::choose(int index)
{
    if (index < 0 || index >= count())
        return;
    const Record entry = arrListImg.at(index);
    setFocusOnItem(entry.text(u"userID"));
    raise(ShowVideo{entry.text(u"userID"), entry.text(u"userName")});
}
