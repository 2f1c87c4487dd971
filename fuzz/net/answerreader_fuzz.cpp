/*
 * Gives the same bytes to one reader whole and to another in two halves, and traps if state,
 * status or body differ. After a failure the bodies aren't compared.
 */
#include "net/answerreader.h"

// Wherever the bytes are cut, the answer is the same.
extern "C" int LLVMFuzzerTestOneInput(const unsigned char* data, size_t size)
{
    const QByteArray bytes(reinterpret_cast<const char*>(data), qsizetype(size));
    AnswerReader whole, cut;
    whole.add(bytes);
    cut.add(bytes.left(bytes.size() / 2));
    cut.add(bytes.mid(bytes.size() / 2));
    const bool isSame = whole.state() == cut.state() && whole.status() == cut.status();
    if (!isSame || (whole.state() != AnswerReader::Failed && whole.takeBody() != cut.takeBody()))
        __builtin_trap();
    return 0;
}
