#include "practice/habits/habits.h" // what moc writes of it belongs to this library
