#pragma once

#include "text/flow.h"

// The markup in which formatted text travels and is recorded:
//
//     <TextFlow fontFamily="Arial"><p><span fontWeight="bold">5 m&#178;</span> of <tab/>grass</p></TextFlow>
//
// A chat message is written as "<p><span>" + escaped(typed) + "</span></p>" and shown as
// plainText(readOrPlain(received)), or span by span where its links and pictures count.
namespace text {

// Elements and attributes that nobody knows are skipped and their text is kept; the root may have any name or
// be missing. Nothing for what is no markup at all: elements that never end or cross each other, document
// types.
std::optional<Flow> read(QStringView markup);
Flow readOrPlain(QStringView markup); // the same, but what is no markup is itself the text

// Holds neither "²" nor "~&~", whatever was typed: those part the records in which it travels.
QString write(const Flow& flow);
QString escaped(QStringView text); // typed text as it stands between two tags

} // namespace text
