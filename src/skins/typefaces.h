#pragma once

#include <QFont>
#include <QObject>
#include <QtQml/qqmlregistration.h>
#include <deque>
#include <map>

// The fonts that the program brings along, so that a text takes the same room on every machine.
class Typefaces : public QObject
{
    Q_OBJECT
    QML_ELEMENT
    QML_SINGLETON
    Q_PROPERTY(QString text READ text CONSTANT)
    Q_PROPERTY(QString icons READ icons CONSTANT)
    Q_PROPERTY(int turn MEMBER m_turn NOTIFY turned)
public:
    explicit Typefaces(QObject* parent = nullptr);

    // Makes them known and takes the text font for everything that names none. A program asks for this as
    // soon as its QGuiApplication stands; the theme only catches up on it.
    static void load();

    static QString text() { return QStringLiteral("Roboto"); }
    static QString icons() { return QStringLiteral("Material Icons"); }

    // Others may write in any script. To find a font for a new one takes some milliseconds, and again in each
    // size, and a list shows many texts at once. One that has to wait for the next turns of the event loop is
    // an ellipsis until then; who binds to `turn` asks again. Letters that no font can write are boxes.
    Q_INVOKABLE QString shown(const QString& words, const QFont& font, int turn);

signals:
    void turned();

private:
    struct Search
    {
        QFont font;
        char32_t letter;
        bool& isDone;
    };
    bool isFound(const QFont& font, char32_t letter);
    void search();
    void goOn();

    std::map<QFont, std::map<QChar::Script, bool>> m_scripts; // whether the search for one is done
    std::deque<Search> m_searches;
    int m_searched = 0; // in this turn
    int m_turn = 0;
};
