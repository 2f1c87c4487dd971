#include "session/servercalls.h"

Value ServerCalls::call(const QString& name, const ValueList& arguments) const
{
    const auto handler = m_handlers.value(name);
    return handler ? handler(arguments) : Value();
}
