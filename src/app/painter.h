#pragma once

// Before the first window. Where there is no graphics card the processor would compute what OpenGL asks for,
// and ink would come late: there Qt's own painter takes its place. QT_QUICK_BACKEND says otherwise.
void choosePainter();
