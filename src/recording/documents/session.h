#pragma once

#include "recording/documents/eventrecord.h"

namespace recording {

// A whiteboard, a presentation or a document, and what happened while it was on show. A tab may come on show
// several times; each time counts as one.
struct Tab
{
    XmlNode node; // its attributes tell what was there already when it came on show
    int index = 0;
    QString name;
    Time start{0}, end{0};
    std::vector<EventRecord> records; // in the order of time

    enum Content { Board, Presentation, Document };
    Content content = Board;
    QString source;          // the address of the presentation's or document's own description
    bool isScaled = false;   // positions are fractions of the slide
    QString previousContent; // the document with the records of what the tab held already
    QString chat;            // "chat_3": three documents with the chat before it

    bool has(const char* attribute) const { return node.hasAttribute(attribute); }
    QString text(const char* attribute) const { return node.attribute(attribute); }
    int whole(const char* attribute, int otherwise = 0) const;
};

// A recorded class: its tabs in the order in which the class saw them.
struct Session
{
    enum Kind { Chat, Audio, Video }; // what there is beside the board
    Kind kind = Video;
    Time length{0};
    bool isWide = false;         // cameras are 16:9, otherwise 4:3
    bool isZoomed = false;       // pages are 880 wide instead of 1600
    bool hasNewerSlides = false; // presentations are pictures; older ones are films of their own
    QString logo;
    std::vector<Tab> tabs;

    // Where it doesn't say when it ended, or when a tab did, the tabs and their records tell.
    static Session read(const XmlNode& root);
    // The place in `tabs` of the one that is on show then. Where one ends the next begins; a gap between two
    // belongs to the later one. -1 only without any tabs.
    int tabAt(Time time) const;
    Time nextShown(Time time) const; // when there is a tab to see: `time`, or after a gap
};

} // namespace recording
