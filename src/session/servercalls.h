#pragma once

#include "base/value.h"

#include <functional>
#include <utility>

// The calls that a media server may make over one of our connections, by name. A call that nobody takes does
// nothing, so that the server never finds a method missing.
class ServerCalls
{
public:
    // The arguments are read as the types of the method; a missing one as empty, 0 or false.
    template <class Object, class Result, class... Arguments>
    void take(const QString& name, Object* object, Result (Object::*method)(Arguments...))
    {
        m_handlers.insert(name, [object, method](const ValueList& given) {
            return invoke(object, method, given, std::index_sequence_for<Arguments...>());
        });
    }

    Value call(const QString& name, const ValueList& arguments) const;
    QStringList names() const { return m_handlers.keys(); }

private:
    template <class Object, class Result, class... Arguments, size_t... Index>
    static Value invoke(Object* object, Result (Object::*method)(Arguments...), const ValueList& given,
                        std::index_sequence<Index...>)
    {
        if constexpr (std::is_void_v<Result>) {
            (object->*method)(read<std::decay_t<Arguments>>(given, Index)...);
            return {};
        } else {
            return (object->*method)(read<std::decay_t<Arguments>>(given, Index)...);
        }
    }
    template <class T>
    static T read(const ValueList& given, size_t index)
    {
        const Value value = index < given.size() ? given[index] : Value();
        if constexpr (std::is_same_v<T, Value>)
            return value;
        else if constexpr (std::is_same_v<T, QString>)
            return value.toText();
        else if constexpr (std::is_same_v<T, double>)
            return value.toNumber();
        else if constexpr (std::is_same_v<T, int>)
            return value.toInt();
        else if constexpr (std::is_same_v<T, bool>)
            return value.toFlag();
        else if constexpr (std::is_same_v<T, Record>)
            return value.toRecord();
        else
            return value.toList(); // ValueList
    }

    QHash<QString, std::function<Value(const ValueList&)>> m_handlers;
};
