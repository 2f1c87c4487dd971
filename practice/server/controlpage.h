#pragma once

#include "practice/server/web.h"

namespace practice {

class PracticeRoom;

// The test controls as web pages: POST /control/VERB with form fields. A field "sc" chooses the class.
WebReply direct(PracticeRoom& room, const WebRequest& request);

} // namespace practice
