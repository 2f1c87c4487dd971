#pragma once

#include "entry/preclassmediator.h"

// How the screens say why a link leads into no class. Tested in this order, with the case of the letters.
inline constexpr PreClassMediator::FailureRow linkFailures[] = {
    {"The class is over.", "DVClsOverMsg", 230},
    {"No seats", "DVNoSeats", 340},
    {"The class was", "DVClsNotHeld", 270},
    {"The class has", "DVClsCancelled", 320},
    {"There seems", "DVClsErrorMsg", 460},
    {"This app ", "DVOldVCMsg", 510},
    {"Class not recorded ", "DVNoRec", 410},
    {"There is still time ", "DVTimeToStart", 400},
    {"Recording is in", "DVRecInPorgress", 350},
    {"Recording not", "DVRecNotAvailable", 340},
    {"Recording is unavailable as the class was not held.", "DVRecNotClassUnheld", 420},
    {"Recording is unavailable as the class was cancelled.", "DVRecNotClsCancel", 440},
    {"Recording is not", "DVRecNotAcc", 440},
};
