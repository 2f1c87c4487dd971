#pragma once

#include "device/stores.h"

// People without an account share one user id. The name that a guest once gave is kept on the device.
namespace guest {

inline const QString id = QStringLiteral("1645");

QString name(Stores& stores); // empty when none was given
void rememberName(Stores& stores, const QString& name);
void forgetName(Stores& stores);
Record user(const QString& name);

} // namespace guest
