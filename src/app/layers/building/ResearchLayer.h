#pragma once
#include "gen/tables/technology_data.h"
#include "src/app/data/Research.h"
#include "src/app/Events.h"
#include "src/app/layers/building/BuildingLayer.h"

/// What the pages and dialogs of the Academy share.
class ResearchLayer : public BuildingLayer {
protected:
  static const TechUnit* unitOf(int technology);  // as the store has it now; null: there is none
  static const TechUnit* running();               // under research
  static const Countdown* work();                 // its countdown

  /// An Include of Node/tech_head.xml: what the technology does now and at the next level; null: there is none.
  void showHead(const TechUnit&, const tables::technology_dataRow* next);
  /// Closes by a tap beside the dialog.
  void closesAside();
  void celebrate(const TechnologyChange&);  // a research has ended
};
