#include "src/app/config/tutorialConfig.h"

namespace tutorialConfig {

// Who speaks. The captain stands on the left, his crew and whoever calls on the right.
using Pages = std::vector<std::string>;
static Entry captain(Pages pages, Entry::Leaving leaving = Entry::stays) {
  return {.icon = "jq_txk01", .strArray = std::move(pages), .endDispear = leaving};
}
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
static Entry shows(const char* timeline) { return {.animName = timeline}; }
static Entry goesOn(const char* timeline) { return {.loopAnim = timeline}; }
static Entry asks(const char* timeline) { return {.animName = timeline, .animNode = "node_tutorail_talk"}; }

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
    {Step::TutorialStoryView, "tutorial_story5", "sub_ani", "sound/main_city.mp3"},  // which goes on at the base
    {Step::TutorialStoryView, "tutorial_storyend", "sub_ani"},
};

const std::map<std::string, std::string> textArray{
    {"s3_1", "Logbook, day 90. Four hundred boxes aboard. No trouble at all."},
    {"s3_2", "Helm here, Captain. There is a cloud behind us, and it steers."},
    {"s3_3", "Kitchen here. Soup is ready."},
    {"s3_4", "Clouds do not carry guns."},
    {"s3_5", "Lookout here. It is a raider. The Rust Hounds."},
    {"s3_6", "Gunnery here. They have eleven guns. We have one and a half."},
    {"s3_7", "Kitchen here. Shall I cover the soup?"},
    {"s3_8", "Cover the soup."},
    {"s3_9", "Repairs here. We have lost the hot water."},
    {"s3_10", "Call them. I want to see who shoots at a freighter called the Kettle."},
    {"s3_11", "Good evening! Rasp, of the Rust Hounds. This is a robbery."},
    {"s3_12", "No, thank you. We were robbed last week."},
    {"s3_13", "Four hundred boxes, please. I have a list."},
    {"s3_14", "Does your list say what is in them?"},
    {"s3_15", "A whole Base, folded. My customer wants it badly."},
    {"s3_16", "Your customer."},
    {"s3_17", "Those guns are new, Rasp. No Hound ever had the money for new guns."},
    {"s3_18", "Who pays for them?"},
    {"s3_19", "It never gave a name. It has a lovely voice."},
    {"s3_20", "Gunnery here. Both guns are ready. Well, one and a half."},
    {"s3_21", "Then wish him a good evening."},
    {"s3_22", "Did we hit him?"},
    {"s3_23", "Gunnery here. Twice. He has noticed."},
    {"s3_24", "Engine room here. The engine is on fire."},
    {"s3_25", "Fire brigade here. I am on my way."},
    {"s3_26", "Thimble, how many jobs do you have?"},
    {"s3_27", "Never mind. Where is my Navigator?"},
    {"s3_28", "In the hold, dear, on box 212. It is time."},
    {"s3_29", "Time for what?"},
    {"s3_30", "Oh. Now?"},
    {"s3_31", "The little one has heard the guns and wants to see them."},
    {"s3_32", "I have plotted us a course. Down."},
    {"s3_33", "Down is a planet."},
    {"s3_34", "Good. We drop the hold, with the boxes and with all of us."},
    {"s3_35", "The kitchen flies on, with the lights on and the radio talking."},
    {"s3_36", "Radio here. I have recorded myself. I say: one moment, please."},
    {"s3_37", "For how long?"},
    {"s3_38", "Six hours, Captain."},
    {"s3_39", "You are the best crew I ever had."},
    {"s3_40", "I am the only one, Captain. I will fetch the soup."},
    {"s4_1", "Hold on to something! Not to the soup!"},
    {"s5_1", "We have landed. I am still on box 212."},
    {"s5_2", "Thimble has found a leaflet about births. Read it to me."},
    {"s5_3", "'Take one large onion.'"},
    {"s5_4", "This is a recipe."},
    {"s5_5", "Read on. I like your voice."},
    {"s5_6", "'Stir gently, and hum a tune.'"},
    {"s5_7", "Good advice. Here we go!"},
    {"s5_8", "So small, and louder than the alarm."},
    {"s5_9_boy", "It is a boy. He has your antennas."},
    {"s5_9_girl", "It is a girl. She has my braid."},
    {"s5_10_boy", "Hello, my son. Welcome to a box."},
    {"s5_10_girl", "Hello, my daughter. Welcome to a box."},
    {"s5_11_boy", "He looks at our boxes as if they were his."},
    {"s5_11_girl", "She looks at our boxes as if they were hers."},
    {"s5_12_boy", "They are his. Somebody has to run the place one day."},
    {"s5_12_girl", "They are hers. Somebody has to run the place one day."},
    {"s5_13_boy", "He cannot even hold up his helmet."},
    {"s5_13_girl", "She cannot even hold up her helmet."},
    {"s5_14_boy", "Neither could you when I met you. He will learn."},
    {"s5_14_girl", "Neither could you when I met you. She will learn."},
    {"s5_15_boy", "A Commander needs a name. What shall we call him?"},
    {"s5_15_girl", "A Commander needs a name. What shall we call her?"},
    {"s5_16", "<color=255,198,64,255>#1</color>. Short enough to shout in a storm."},
    {"s5_17", "Good night, <color=255,198,64,255>#1</color>. There is a whole Base to unpack."},
    {"s6_1", "Six hours. Rasp is still chasing our kitchen."},
    {"s6_2", "He will come back. So will whoever sends him."},
    {"s6_3", "Then we need a wall. Which box is the wall?"},
    {"s7_1", "Sleep well. One day we shall find out whose lovely voice that is."},
    {"s7_2", "But first, soup."},
};

}  // namespace tutorialConfig
