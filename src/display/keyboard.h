#pragma once

#include "display/input.h"

#include <QVariant>

class QInputMethodEvent;

namespace display {

// A node that takes text: keyboards on the screen and everything that composes letters work on it. Points and
// rectangles are in the node's own coordinates.
class TextInput
{
public:
    virtual void inputMethod(const QInputMethodEvent& event) = 0;
    virtual QVariant inputMethodQuery(Qt::InputMethodQuery query, const QVariant& argument) const = 0;

protected:
    ~TextInput() = default;
};

// Rises to the keyboard of the tree: see takeFocus.
struct FocusWanted : Rising
{
    static constexpr auto name = "focusWanted";
    explicit FocusWanted(NodePtr who) : node(std::move(who)) {}
    NodePtr node;
};
// Rises when caret, selection or text of the focused node have changed, so that input methods follow.
struct TextInputChanged : Rising
{
    static constexpr auto name = "textInputChanged";
};
// Told to the node that gets or loses the keys. They don't rise.
struct FocusGained
{
    static constexpr auto name = "focusGained";
};
struct FocusLost
{
    static constexpr auto name = "focusLost";
};

// Without effect in a tree that no keyboard serves.
void takeFocus(Node& node);
void leaveFocus(Node& node); // nobody in particular has it then

// Brings keys to the focused node, from which they rise to its parents. Without one they belong to the root.
class Keyboard
{
public:
    explicit Keyboard(NodePtr root);
    ~Keyboard();

    bool press(int key, const QString& text, Qt::KeyboardModifiers held); // whether somebody used it

    void focus(const NodePtr& node); // nullptr: nobody in particular
    // Around the press of a pointer: unless it gives somebody the focus, it takes it from who had it.
    void beginPress() { m_wasAsked = false; }
    void endPress();
    NodePtr focused() const;
    TextInput* textInput() const; // of the focused node; none for one that takes no text
    // The view has the keys of the window, or somebody else has them. The focus stays where it is meanwhile.
    void setActive(bool active);

    std::function<void(Qt::InputMethodQueries)> onInputChanged;

private:
    NodePtr receiver() const;
    void changed(Qt::InputMethodQueries what) const;

    NodePtr m_root;
    std::weak_ptr<Node> m_focused;
    bool m_isActive = true;
    bool m_wasAsked = false;
    Lifetime m_life;
};

} // namespace display
