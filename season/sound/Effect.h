#pragma once

#include "Desk.h"
#include "Score.h"

// One sound of an effect: a note, a tone or noise. synth.cpp tells how it is written.
void PlayEffect(Desk& desk, const Words& words, uint32_t seed);
