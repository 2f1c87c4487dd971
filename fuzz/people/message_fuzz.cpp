#include "people/chat/chatmarkup.h"
#include "people/chat/chatrecord.h"

#include <cstdlib>

// A message as anybody may write it. What this client makes of it others read in the same way.
extern "C" int LLVMFuzzerTestOneInput(const uint8_t* data, size_t size)
{
    using namespace people;
    const ChatRecord record =
        ChatRecord::read(QString::fromUtf8(reinterpret_cast<const char*>(data), qsizetype(size)));
    const QString words = convertIntoPlainText(record.markup);
    if (words.size() > 2 * longestText)
        abort(); // a smiley may be longer than its code
    if (ChatRecord::read(record.text()).conversation() != record.conversation())
        abort();
    return 0;
}
