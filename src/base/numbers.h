#pragma once

#include <QString>
#include <optional>

// Numbers as the peers write and read them in texts.

// The shortest text that reads back as the same value, always in fixed notation: 100000, never 1e+05.
// "NaN", "Infinity" and "-Infinity" for what is no number.
QString numberText(double value);

// With a fixed count of decimals, halves rounded away from zero.
QString numberText(double value, int decimals);

// The whole text as a number; nothing when it holds anything else. Blanks around it are allowed.
std::optional<double> readNumber(QStringView text);

// As an integer cut toward zero and clamped to the type's range; the fallback for NaN or no number.
int readInt(QStringView text, int fallback = 0);
int clampToInt(double value, int fallback = 0);
