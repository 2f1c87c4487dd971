#pragma once

#include <QQmlPropertyMap>
#include <qqmlregistration.h>

class QJSEngine;
class QQmlEngine;

// Every message that users read, by its key, in the locale in force. Views bind to the keys
// (`Texts.continueLabel`) and follow when the locale changes.
class Texts : public QQmlPropertyMap
{
    Q_OBJECT
    QML_ELEMENT
    QML_SINGLETON
public:
    static Texts& bundle(); // the program's one
    static Texts* create(QQmlEngine*, QJSEngine*);

    void setLocale(const QString& locale); // "en_Eng", "ar_Arb" …
    const QString& locale() const { return m_locale; }

    // A text that the locale lacks comes in English; an unknown key as itself, so that it is noticed.
    QString text(const QString& key) const;
    // That a file can't be shown, and whom to ask about it, where a school has named somebody.
    QString missingFile(const QString& title, const QString& contact) const;

private:
    Texts();
    QString m_locale;
};
