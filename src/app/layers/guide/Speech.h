#pragma once
#include "src/framework/RichText.h"

// How people speak, in the opening story and in the guided tour.
namespace speech {

/// A page of the story; empty when there is none.
std::string page(const std::string& key);
/// "#1" is the commander, as far as the name goes before its first "_".
void show(RichText&, std::string page);
/// A text box falls into its place, and gets clearer meanwhile.
void dropIn(Node&, Vec2 place, Ease clears = Ease::linear);
void playSound();

}  // namespace speech
