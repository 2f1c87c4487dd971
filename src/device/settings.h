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
    QStringList unknown() const;    // names that were set, and that nobody asks for: misspelled ones

private:
    QHash<QString, QString> m_values;
};
