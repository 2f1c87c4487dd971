#include "session/consentrequest.h"

void ConsentRequest::close() {}
