#include "net/xml.h"
