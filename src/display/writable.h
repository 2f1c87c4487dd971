#pragma once

#include <QChar>

namespace display {

// Whether any font on this machine can write the script. Where none can, Qt draws boxes, but only after it
// has opened every font, and it does so again for each size: tell it not to look.
bool isWritable(QChar::Script script);

} // namespace display
