#include "base/delimited.h"
#include "base/numbers.h"

#include <cmath>
#include <cstdint>

// Reads every field of a record in every way, and reads again what is written of its numbers.
extern "C" int LLVMFuzzerTestOneInput(const std::uint8_t* data, std::size_t size)
{
    const delimited::Fields fields(QString::fromUtf8(reinterpret_cast<const char*>(data), qsizetype(size)));
    for (qsizetype i = 0; i <= fields.count(); ++i) {
        fields.integer(i);
        fields.flag(i);
        const double number = fields.number(i);
        const QString text = numberText(number);
        const auto again = readNumber(text);
        if (!again || (*again != number && !std::isnan(number)) || text.contains(u'e'))
            __builtin_trap();
        numberText(number, int(i % 8));
    }
    if (delimited::Fields(delimited::frame(fields.all())).count() != fields.count() + 2)
        __builtin_trap();
    return 0;
}
