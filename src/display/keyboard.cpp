/*
 * Steers keys to one focused node of a tree and tells nodes when they gain or lose them. A wish
 * for the focus rises from a node to the root, where the constructor's listener notes it and calls
 * focus. endPress relies on that note, so beginPress has to come before the nodes hear of a press.
 */
#include "display/keyboard.h"

#include <QGuiApplication>
#include <QInputMethod>

namespace display {

void takeFocus(Node& node) { node.raiseUpwards(FocusWanted(node.shared_from_this())); }

void leaveFocus(Node& node) { node.raiseUpwards(FocusWanted(nullptr)); }

Keyboard::Keyboard(NodePtr root) : m_root(std::move(root))
{
    m_root->on<FocusWanted>(m_life, [this](const FocusWanted& event) {
        m_wasAsked = true;
        focus(event.node);
    });
    m_root->on<TextInputChanged>(m_life, [this] { changed(Qt::ImQueryInput); });
}

Keyboard::~Keyboard()
{
    // Cleared first: giving up the focus below may still tell the node, but no longer calls the
    // owner back.
    onInputChanged = nullptr;
    focus(nullptr);
}

bool Keyboard::press(int key, const QString& text, Qt::KeyboardModifiers held)
{
    const KeyPressed event(key, text, held);
    receiver()->raiseUpwards(event);
    return event.stopped();
}

void Keyboard::focus(const NodePtr& node)
{
    const NodePtr before = m_focused.lock();
    if (node == before)
        return;
    if (m_isActive && textInput())
        QGuiApplication::inputMethod()->commit(); // what is half composed belongs to this text
    // Set before either node is told, so that a handler that moves the focus in turn starts from
    // the new state.
    m_focused = node;
    if (before && m_isActive)
        before->raise<FocusLost>();
    if (node && m_isActive && m_focused.lock() == node) // whoever lost it may have given it to somebody else
        node->raise<FocusGained>();
    changed(Qt::ImQueryAll);
}

void Keyboard::endPress()
{
    if (!m_wasAsked)
        focus(nullptr);
}

NodePtr Keyboard::focused() const
{
    // A node taken out of the tree counts as unfocused while it is away, though m_focused still
    // remembers it.
    const NodePtr node = m_focused.lock();
    return node && node->isInside(*m_root) ? node : nullptr;
}

TextInput* Keyboard::textInput() const
{
    const NodePtr node = focused();
    return node ? node->textInput() : nullptr;
}

void Keyboard::setActive(bool active)
{
    if (active == m_isActive)
        return;
    m_isActive = active;
    const NodePtr node = focused();
    if (node && active)
        node->raise<FocusGained>();
    else if (node)
        node->raise<FocusLost>();
}

NodePtr Keyboard::receiver() const
{
    const NodePtr node = focused();
    return node ? node : m_root;
}

void Keyboard::changed(Qt::InputMethodQueries what) const
{
    if (onInputChanged)
        onInputChanged(what);
}

} // namespace display
