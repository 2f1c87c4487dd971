#pragma once

#include "session/layercontext.h"

class BitRateControl;

// The same user came into the class from another place: this client leaves and says why.
class SignOut
{
public:
    SignOut(const LayerContext& context, BitRateControl& bitRate);
    void signOut();

private:
    void AllreadyLogedIn(const Value&);
    void CreateMessage(const Value&);
    static void tell(IpadAlert& alert, const Texts& texts);

    const LayerContext& m_context;
    BitRateControl& m_bitRate;
};
