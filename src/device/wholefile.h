#pragma once

#include <QFileDevice>

// Puts other bytes into a file, all of them: where they can't be written the old file stays, and the log says
// why.
bool writeWhole(const QString& path, const QByteArray& bytes, QFileDevice::Permissions permissions = {});

constexpr QFileDevice::Permissions forThisUserOnly = QFileDevice::ReadOwner | QFileDevice::WriteOwner;
