#pragma once

// What the notice at the top of a class says of its two connections. It follows from how both stand at this
// moment, so no order in which they come and go can leave it behind.
enum class Standing { Up, Trying, NeedsUser }; // of a connection
enum class LostNotice { None, Trying, TryAgain };

constexpr LostNotice lostNotice(Standing main, Standing streaming)
{
    if (main == Standing::NeedsUser || streaming == Standing::NeedsUser)
        return LostNotice::TryAgain; // sooner than it does by itself
    return main == Standing::Up && streaming == Standing::Up ? LostNotice::None : LostNotice::Trying;
}
