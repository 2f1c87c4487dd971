/*
 * Calls each function that the two layers offer to their servers with values of many wrong kinds
 * and with varying numbers of arguments, both before and after joining a class. It passes if
 * nothing crashes and a later join still works.
 */
#include "tests/session/testclass.h"

#include <cmath>

// Servers are trusted with what they say, never with how they say it.
TEST(ServerCalls, standAnythingThatAServerSends)
{
    // The right shape with wrong contents: text for the ID, and a list for the name.
    const Record nested{{u"user"_s, Record{{u"userID"_s, "x"}, {u"userName"_s, ValueList{1, 2}}}}};
    const Value junk[] = {{},
                          nullptr,
                          "",
                          "²|²",
                          -1e300,
                          std::nan(""),
                          INFINITY,
                          true,
                          Record(),
                          nested,
                          ValueList{nested, nullptr, 7},
                          QByteArray(100, 'x')};
    for (const bool joined : {false, true}) {
        TestClass test;
        test.connect();
        if (joined)
            test.join({TestClass::person(8, u"Ben"_s)});
        const auto callAll = [&](const ServerCalls& calls, const ValueList& arguments) {
            for (const auto& name : calls.names())
                calls.call(name, arguments);
            test.time.advance(100ms);
        };
        for (const auto& value : junk) {
            // Round brackets make the list hold that many copies of the value; zero copies give a
            // call without arguments.
            for (size_t count : {0, 1, 3, 8}) {
                callAll(test.controls.serverCalls(), ValueList(count, value));
                callAll(test.streamingLayer.serverCalls(), ValueList(count, value));
            }
        }
        // And it still lets people in.
        test.join({TestClass::person(9, u"Cat"_s)});
        // The new list replaces the old one, so Ben must be gone in the second round.
        EXPECT_EQ(test.names(), QStringList("Cat"));
        // Whatever the junk has set going gets time to run before the session is destroyed.
        test.time.advance(5min);
    }
}
