#include "text/markup.h"

#include <cstdint>
#include <cstdlib>

// What was read can be written, and is the same when it is read again.
extern "C" int LLVMFuzzerTestOneInput(const std::uint8_t* data, std::size_t size)
{
    const QString markup = QString::fromUtf8(reinterpret_cast<const char*>(data), qsizetype(size));
    const text::Flow flow = text::readOrPlain(markup);
    const auto again = text::read(text::write(flow));
    if (!again || text::plainText(*again) != text::plainText(flow))
        std::abort();
    return 0;
}
