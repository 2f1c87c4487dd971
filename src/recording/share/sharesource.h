#pragma once

#include "recording/documents/configuration.h"

namespace recording {

// Where a recorded screen lies, as its path tells: on one of three kinds of media server, or as a file.
struct ShareSource
{
    QString server; // empty: a file
    QString name;   // of the stream, or the file's address

    // Nothing when nobody knows its server.
    static std::optional<ShareSource> find(const QString& path, const Configuration& configuration,
                                           bool playsFiles);
    bool operator==(const ShareSource&) const = default;
};

QString getSSVideoURL(const QString& path); // the name under which a media server has it

} // namespace recording
