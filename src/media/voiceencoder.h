#pragma once

#include "media/microphone.h"

#include <QByteArray>

namespace media {

class VoiceEncoder
{
public:
    VoiceEncoder();
    ~VoiceEncoder();
    QByteArray pack(const VoicePiece& piece, int quality); // 0 to 10; may change with every piece

private:
    struct Library;
    std::unique_ptr<Library> m_library;
};

} // namespace media
