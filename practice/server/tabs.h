#pragma once

#include "practice/server/sharedobjects.h"

namespace practice {

// Tabs that come from outside the class: content that an uploader's client adds and completes.
class Tabs
{
public:
    explicit Tabs(SharedObjects& objects) : m_objects(objects) {}

    static const QString pending; // the path of content that is still being uploaded
    static const QString failed;  // … that could not be converted

    // The type is "wb" for a plain board, else the file's extension with its dot. Every client goes to the
    // new tab.
    int add(const QString& label, const QString& type = QStringLiteral("wb"), const QString& path = pending,
            const QString& version = QStringLiteral("-1"));
    void complete(int tab, const QString& path);
    void select(int tab);

private:
    void act(int tab, const QString& action);

    SharedObjects& m_objects;
};

} // namespace practice
