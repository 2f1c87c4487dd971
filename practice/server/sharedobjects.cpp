/*
 * Keeps named shared objects, each a set of slots with values, and tells the peers that use them
 * about changes. What clients send comes in through take(); what the server changes itself comes
 * through change(), which apply() and clear() build on. Both ways end in store(), which alone
 * checks the limits, counts the sizes and moves the version on. Values are told to other users
 * only for slots that m_maySee allows them. Objects and waiting openings refer to peers without
 * owning them, so forget() must be called before a peer goes away.
 */
#include "practice/server/sharedobjects.h"

#include "rtmp/amf0.h"

#include <algorithm>

using namespace Qt::StringLiterals;

namespace practice {

namespace {

using rtmp::ObjectEvent;

constexpr qsizetype mostObjects = 1000;
// For names of objects and of slots alike.
constexpr qsizetype longestName = 200;
// A newcomer gets an object in one message, and a message has 16 MB at most.
constexpr qsizetype largestObject = 12 << 20;
// All objects of a class together. What clients write by themselves leaves room for boards and chat.
constexpr qsizetype roomForAll = 96 << 20;
// Measured against the same total as roomForAll. With 40 MB stored, clients can't make anything
// bigger, whoever filled it, while change() still can.
constexpr qsizetype roomForClients = 32 << 20;
constexpr qsizetype slotCost = 100; // of keeping one, however small
constexpr auto slowness = 8s;       // of a server that looks for the chat's history

bool isChat(const QString& object) { return object == "rec_chatall"_L1 || object == "private_all"_L1; }

// An estimate of the cost in memory and in a message. Three bytes is the most that a UTF-16 unit
// needs in UTF-8. A number in slot "page" counts 9 + 12 + 100 = 121.
qsizetype sizeOf(const QString& slot, const Value& value)
{
    QByteArray bytes;
    rtmp::writeAmf(bytes, value);
    return bytes.size() + slot.size() * 3 + slotCost;
}

// An undefined value stands for a removed slot, here and in store().
ObjectEvent changed(const QString& slot, const Value& value)
{
    return value.isUndefined() ? ObjectEvent{ObjectEvent::Remove, slot, {}, {}}
                               : ObjectEvent{ObjectEvent::Change, slot, value, {}};
}

} // namespace

SharedObjects::Object* SharedObjects::object(const QString& name)
{
    // Existing objects are returned before the limits are checked, so a full table refuses only
    // new names. Callers must expect null for those. The objects are held by pointer, so their
    // addresses last while the table grows.
    const auto found = m_objects.constFind(name);
    if (found != m_objects.cend())
        return found->get();
    if (name.isEmpty() || name.size() > longestName || m_objects.size() >= mostObjects)
        return nullptr;
    return m_objects.insert(name, std::make_shared<Object>())->get();
}

void SharedObjects::take(Peer& from, const rtmp::ObjectMessage& message)
{
    Object* const used = object(message.object);
    if (!used)
        return;
    for (const ObjectEvent& event : message.events) {
        // Asked anew for each event, because an earlier one in the same message may have opened or
        // released the object. Whatever a peer sends without having it open is ignored.
        const bool isOpen = std::find(used->users.begin(), used->users.end(), &from) != used->users.end();
        if (event.kind == ObjectEvent::Use)
            use(*used, message.object, from);
        else if (!isOpen)
            continue;
        else if (event.kind == ObjectEvent::Release)
            std::erase(used->users, &from);
        else if (event.kind == ObjectEvent::RequestChange || event.kind == ObjectEvent::RequestRemove)
            write(*used, message.object, event, from);
        else if (event.kind == ObjectEvent::Message) {
            // The sender is among the users and gets its own message back.
            for (Peer* user : used->users)
                user->send({message.object, used->version, true, {event}});
        }
    }
}

void SharedObjects::forget(const Peer& peer)
{
    for (const auto& object : std::as_const(m_objects))
        std::erase(object->users, &peer);
    // An opening that still waits refers to the peer as well.
    std::erase_if(m_patient, [&](const Patient& each) { return each.peer == &peer; });
}

void SharedObjects::use(Object& object, const QString& name, Peer& peer)
{
    if (!m_habits[Habit::chatHistoryLate] || !isChat(name)) {
        open(object, name, peer);
        return;
    }
    // Nothing removes an entry when its time has come, so those already served are swept out here.
    std::erase_if(m_patient, [](const Patient& each) { return !each.served.active(); });
    // Runs later and holds references: the object stays where it is in m_objects, and for the peer
    // forget() has to clear the entry in time.
    const auto serve = [this, &object, name, &peer] { open(object, name, peer); };
    m_patient.push_back({&peer, m_scheduler.after(slowness, serve)});
}

void SharedObjects::open(Object& object, const QString& name, Peer& peer)
{
    // Opening twice must not list a peer twice, or it would get every change double. It still gets
    // the whole content again.
    std::erase(object.users, &peer);
    object.users.push_back(&peer);
    tellAll(object, name, peer, true);
}

void SharedObjects::tellAll(const Object& object, const QString& name, Peer& peer, bool isOpening) const
{
    using Entry = QHash<QString, Slot>::const_iterator;
    // Iterators are sorted instead of copies, so the values aren't duplicated.
    std::vector<Entry> entries;
    entries.reserve(size_t(object.content.size()));
    for (auto entry = object.content.cbegin(); entry != object.content.cend(); ++entry)
        entries.push_back(entry);
    // A newcomer applies scroll positions in the order in which they come, and a page's position holds only
    // when the tab has been turned before.
    const bool byName = name == "tabScroll_Fso"_L1;
    // Other objects are told in the order in which their slots were first stored, which a hash
    // doesn't keep.
    std::sort(entries.begin(), entries.end(), [byName](const Entry& a, const Entry& b) {
        return byName ? a.key() < b.key() : a->place < b->place;
    });

    rtmp::ObjectMessage content{name, object.version, true, {}};
    content.events.reserve(entries.size() + 2);
    if (isOpening)
        content.events.push_back({ObjectEvent::UseSuccess, {}, {}, {}});
    // Makes the receiver drop what it has, so content that is told again replaces the old instead
    // of mixing with it.
    content.events.push_back({ObjectEvent::Clear, {}, {}, {}});
    for (const Entry& entry : entries) {
        if (m_maySee(peer, name, entry.key()))
            content.events.push_back({ObjectEvent::Change, entry.key(), entry->value, {}});
    }
    peer.send(content);
}

// Each write becomes a message of its own: a client that writes null and then the value wants both to be
// seen.
void SharedObjects::write(Object& object, const QString& name, const ObjectEvent& event, Peer& writer)
{
    // Undefined when the slot doesn't exist yet; a refusal then tells the writer to remove it.
    const Value before = object.content.value(event.name).value;
    const Value value = event.kind == ObjectEvent::RequestRemove ? Value() : event.value;
    // Permission comes first, since store() already changes the object when it succeeds.
    if (!m_mayWrite(writer, name, event.name, before, value) ||
        !store(object, event.name, value, roomForClients)) {
        // The writer has changed its own copy already, so it is sent the old value to go back to.
        // The others hear nothing.
        writer.send({name, object.version, true, {changed(event.name, before)}});
        return;
    }
    const ObjectEvent success{ObjectEvent::Success, event.name, {}, {}};
    for (Peer* user : object.users) {
        if (!m_maySee(*user, name, event.name))
            continue;
        // The writer of a value gets only a confirmation, as it has the value. A removal is told
        // to the writer in the same form as to the others.
        const bool accept = user == &writer && !value.isUndefined();
        user->send({name, object.version, true, {accept ? success : changed(event.name, value)}});
    }
}

bool SharedObjects::store(Object& object, const QString& slot, const Value& value, qsizetype room)
{
    const auto known = object.content.constFind(slot);
    const qsizetype size = value.isUndefined() ? 0 : sizeOf(slot, value);
    // Only the difference counts: replacing 150 by 121 gives -29. Removing a slot gives back its
    // whole size, and removing an unknown one gives 0.
    const qsizetype growth = size - (known == object.content.cend() ? 0 : known->size);
    const bool fits = object.size + growth <= largestObject && m_size + growth <= room;
    // Whatever doesn't grow passes even above the limit, so a client can still shrink or remove
    // things when the room is used up.
    if ((growth > 0 && !fits) || slot.size() > longestName)
        return false;
    object.size += growth;
    m_size += growth;
    ++object.version;
    if (value.isUndefined()) {
        object.content.remove(slot);
        return true;
    }
    auto& stored = object.content[slot];
    // Places start at 1, so 0 marks a slot just created. Overwriting keeps the place; a slot that
    // was removed and written again goes to the end, as lastPlace never goes back.
    if (stored.place == 0)
        stored.place = ++object.lastPlace;
    stored.value = value;
    stored.size = size;
    return true;
}

void SharedObjects::change(const QString& name, const std::vector<Change>& changes)
{
    Object* const changedObject = object(name);
    if (!changedObject)
        return;
    std::vector<ObjectEvent> events;
    for (const Change& change : changes) {
        // The server's own changes aren't put to m_mayWrite, and may use the larger room. A change
        // that doesn't fit is left out while the rest go on; one marked as kept is stored without
        // being told.
        if (store(*changedObject, change.name, change.value, roomForAll) && !change.kept)
            events.push_back(changed(change.name, change.value));
    }
    // Unlike write(), this puts all changes into one message for each user, less the slots hidden
    // from that user.
    for (Peer* user : changedObject->users) {
        rtmp::ObjectMessage message{name, changedObject->version, true, {}};
        std::copy_if(events.begin(), events.end(), std::back_inserter(message.events),
                     [&](const ObjectEvent& event) { return m_maySee(*user, name, event.name); });
        // With the habit on, a change to the chat brings its whole content again, but only to
        // users who may see some part of the change.
        if (!message.events.empty() && m_habits[Habit::chatToldAgain] && isChat(name))
            tellAll(*changedObject, name, *user, false);
        else if (!message.events.empty())
            user->send(message);
    }
}

void SharedObjects::apply(const BoardUpdates& updates)
{
    for (const BoardUpdate& update : updates)
        change(update.object, update.changes);
}

void SharedObjects::clear(const QString& name, const QString& except)
{
    std::vector<Change> removals;
    // The removals are gathered first and go through change(), so that sizes and version stay
    // right and users are told.
    if (const auto object = m_objects.value(name)) {
        for (const QString& slot : object->content.keys()) {
            if (slot != except)
                removals.push_back({slot, {}});
        }
    }
    change(name, removals);
}

Value SharedObjects::value(const QString& name, const QString& slot) const
{
    // Looks without creating, unlike object(); an unknown name or slot gives an undefined value.
    const auto object = m_objects.value(name);
    return object ? object->content.value(slot).value : Value();
}

Value SharedObjects::newest(const QString& name) const
{
    const auto object = m_objects.value(name);
    // An empty object must be caught here, because there would be no largest element to read from.
    if (!object || object->content.isEmpty())
        return {};
    // The slot that was added last, not the one written last: after adding a and b and then
    // overwriting a, this is still b.
    return std::ranges::max_element(object->content, {}, &Slot::place)->value;
}

} // namespace practice
