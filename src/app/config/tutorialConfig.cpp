/*
 * Holds the script of the opening story as data: a list of steps in playing order, some of which
 * carry a list of entries. An entry is either pages of speech by one speaker or a timeline, and
 * small builders make both so that the script reads like a play. The two longest scripts are named
 * lists, which the step list copies.
 */
#include "src/app/config/tutorialConfig.h"

namespace tutorialConfig {

// Who speaks. The captain stands on the left, his crew and whoever calls on the right.
using Pages = std::vector<std::string>;
// Sets no `rightflag`, unlike the others who speak. A speaker stays unless told how to leave.
static Entry captain(Pages pages, Entry::Leaving leaving = Entry::stays) {
  return {.icon = "jq_txk01", .strArray = std::move(pages), .endDispear = leaving};
}
// The one place that sets `rightflag`. `leaving` has no default here because each speaker's own
// builder passes it on.
static Entry right(const char* icon, Pages pages, Entry::Leaving leaving) {
  return {.icon = icon, .rightflag = true, .strArray = std::move(pages), .endDispear = leaving};
}
static Entry navigator(Pages pages, Entry::Leaving leaving = Entry::stays) {
  return right("jq_txk02", std::move(pages), leaving);
}
static Entry mother(Pages pages, Entry::Leaving leaving = Entry::stays) {
  return right("jq_txk03", std::move(pages), leaving);
}
static Entry rasp(Pages pages, Entry::Leaving leaving = Entry::stays) {
  return right("jq_txk04", std::move(pages), leaving);
}
static Entry thimble(Pages pages, Entry::Leaving leaving = Entry::stays) {
  return right("jq_txk05", std::move(pages), leaving);
}
// Fills `animName`, where `goesOn` fills `loopAnim`; neither has a speaker or pages.
static Entry shows(const char* timeline) { return {.animName = timeline}; }
static Entry goesOn(const char* timeline) { return {.loopAnim = timeline}; }
// Differs from `shows` by also naming a node. It serves the two choices, gender and name.
static Entry asks(const char* timeline) { return {.animName = timeline, .animNode = "node_tutorail_talk"}; }

// Before each timeline the last speaker leaves by `panel` or `both`. Keep that when inserting
// lines.
static const std::vector<Entry> robbery{
    captain({"s3_1"}),
    thimble({"s3_2", "s3_3"}, Entry::both),
    shows("t2"),
    captain({"s3_4"}),
    thimble({"s3_5", "s3_6", "s3_7"}, Entry::panel),
    captain({"s3_8"}, Entry::panel),
    shows("t3"),
    thimble({"s3_9"}),
    captain({"s3_10"}, Entry::both),
    shows("t4"),
    rasp({"s3_11"}),
    captain({"s3_12"}),
    rasp({"s3_13"}),
    captain({"s3_14"}),
    rasp({"s3_15"}),
    captain({"s3_16", "s3_17", "s3_18"}),
    rasp({"s3_19"}, Entry::both),
    thimble({"s3_20"}),
    captain({"s3_21"}, Entry::both),
    shows("t5"),
    captain({"s3_22"}),
    thimble({"s3_23", "s3_24", "s3_25"}),
    captain({"s3_26", "s3_27"}, Entry::both),
    navigator({"s3_28"}),
    captain({"s3_29", "s3_30"}),
    navigator({"s3_31", "s3_32"}),
    captain({"s3_33"}, Entry::both),
    shows("t6"),
    captain({"s3_34", "s3_35"}),
    thimble({"s3_36"}),
    captain({"s3_37"}),
    thimble({"s3_38"}),
    captain({"s3_39"}),
    thimble({"s3_40"}, Entry::both),
    shows("t7"),
};
// The keys that end in # all stand between the choice of gender and that of the name, so keep them
// there when moving lines.
static const std::vector<Entry> birth{
    goesOn("t2"),
    navigator({"s5_1", "s5_2"}),
    captain({"s5_3", "s5_4"}),
    navigator({"s5_5"}),
    captain({"s5_6"}),
    navigator({"s5_7"}, Entry::both),
    shows("t3"),
    goesOn("t2"),
    captain({"s5_8"}),
    asks("gender_select"),
    mother({"s5_9#"}),
    captain({"s5_10#", "s5_11#"}),
    mother({"s5_12#"}),
    captain({"s5_13#"}),
    mother({"s5_14#"}),
    captain({"s5_15#"}),
    asks("name_select"),
    captain({"s5_16"}),
    mother({"s5_17"}, Entry::both),
};

// Must stay below `robbery` and `birth`: globals of one file are initialised in the order of their
// definition, and this list copies both. The number in a text key is the step's place counted from
// 1, so the third step speaks the s3 texts. `tutorial_story3` and `tutorial_story4` each come
// twice, the second time starting from a later timeline.
const std::vector<Step> stepArray{
    {Step::TutorialStoryView, "tutorial_story0", "sub_ani", "sound/tutorial.mp3"},
    {Step::TutorialStoryView, "tutorial_story1", "sub_ani"},
    {Step::TutorialStoryLayer, "tutorial_story2", "t1", "", false, robbery},
    {Step::TutorialStoryLayer, "tutorial_story4", "t1", "", true, {captain({"s4_1"}, Entry::panel), shows("t2")}},
    {Step::TutorialStoryLayer, "tutorial_story3", "t1", "sound/tutorial1.mp3", false, birth},
    {Step::TutorialStoryLayer,
     "tutorial_story4",
     "t3",
     "",
     false,
     {captain({"s6_1"}), mother({"s6_2"}, Entry::panel), captain({"s6_3"}, Entry::panel), shows("t4")}},
    {Step::TutorialStoryLayer,
     "tutorial_story3",
     "t5",
     "",
     true,
     {mother({"s7_1", "s7_2"}, Entry::panel), shows("t4")}},
    {Step::TutorialStoryView, "tutorial_story5", "sub_ani"},
    {Step::TutorialStoryView, "tutorial_storyend", "sub_ani"},
};

}  // namespace tutorialConfig
