#pragma once

#include <QHash>
#include <QStringList>

// Every address, port and host of the program, by name. Later sources win: built-in defaults, then a settings
// file, then the command line.
class Settings
{
public:
    QString text(const QString& name, const QString& fallback = {}) const; // for what nobody set
    int number(const QString& name, int fallback = 0) const;
    bool flag(const QString& name) const; // "1" or "true"
    void set(const QString& name, const QString& value) { m_values.insert(name, value); }
    bool load(const QString& file); // lines of name=value; # begins a comment
    // What was set and can't be meant: names that nobody asks for, and name=value where no address of the web
    // stands.
    QStringList unknown() const;
    QStringList noAddresses() const;

private:
    QHash<QString, QString> m_values;
};
