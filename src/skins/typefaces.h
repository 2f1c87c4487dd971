#pragma once

#include <QObject>
#include <QtQml/qqmlregistration.h>

// The fonts that the program brings along, so that a text takes the same room on every machine.
class Typefaces : public QObject
{
    Q_OBJECT
    QML_ELEMENT
    QML_SINGLETON
    Q_PROPERTY(QString text READ text CONSTANT)
    Q_PROPERTY(QString icons READ icons CONSTANT)
public:
    explicit Typefaces(QObject* parent = nullptr);

    // Makes them known and takes the text font for everything that names none. A program asks for this as
    // soon as its QGuiApplication stands; the theme only catches up on it.
    static void load();

    static QString text() { return QStringLiteral("Roboto"); }
    static QString icons() { return QStringLiteral("Material Icons"); }
};
