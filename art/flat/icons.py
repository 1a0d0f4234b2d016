"""Every icon of the game by frame name. To add one, write a line; `art/build icons` does the rest.

A sheet holds what one moment of the game needs. marks.py says what the calls draw.
"""
from marks import ball, crest, mark, seal, tech, thing, worth

SHEETS = {}
SAME = {}                         # frame name: another one that it shows

RESOURCES = dict(antimatter='antimatter', crystal='crystals', elec='battery', gas='canister', credit='diamond')

# ---------------------------------------------------------------- items and their grounds
items = {f'items_bjk06{letter}': worth(grade) for grade, letter in enumerate('abcdfe', 1)}
items |= dict(
    item_icon_antimatter=thing('antimatter'), item_icon_crystal=thing('crystals'), item_icon_electricity=thing('battery'),
    item_icon_gas=thing('canister'), item_icon_credits=thing('diamond'), item_icon_honor=thing('coin:gold'), item_icon_experience=thing('experience'),
    item_icon_rexbox_crys=thing('crate:crystal'), item_icon_rexbox_elec=thing('crate:elec'), item_icon_rexbox_gas=thing('crate:gas'),
    item_icon_rexbox_anti=thing('crate:antimatter'),
    item_icon_energy1=thing('cells:1'), item_icon_energy2=thing('cells:2'), item_icon_energy3=thing('cells:3'), item_icon_energy4=thing('cells:4'),
    item_icon_energy6=thing('cells:6'),
    item_icon_log1=thing('tablets:1'), item_icon_log2=thing('tablets:2'), item_icon_log3=thing('tablets:3'), item_icon_log4=thing('tablets:4'),
    item_icon_log6=thing('tablets:6'),
    item_icon_medal1=thing('medal:orange'), item_icon_medal2=thing('medal:light'), item_icon_medal3=thing('medal:gold'),
    item_icon_march25=thing('thruster:orange').text('+25%'), item_icon_march50=thing('thruster:purple').text('+50%'),
    item_icon_boost_elec=thing('battery').model('arrow_up', .42, 21, 17), item_icon_boost_gas=thing('canister').model('arrow_up', .42, 21, 17),
    item_icon_boost_crys=thing('crystals').model('arrow_up', .42, 21, 17), item_icon_boost_anti=thing('antimatter').model('arrow_up', .42, 21, 17),
    item_icon_Peace_Shield=thing('dome'), item_icon_AttackBonus=thing('blades'), item_icon_DefenseBonus=thing('shield:blue'),
    item_icon_AntiScout=thing('jammer'), item_icon_False_Army=thing('hologram'), item_icon_energy_recovery_module=thing('module:green'),
    item_icon_Gather_Bonus=thing('drill'), item_icon_move_free=thing('gate:cyan'), item_icon_move_random=thing('gate:gold').text('?', 34, y=-4),
    item_icon_move_alliance=thing('gate:purple'), item_icon_rename=thing('tag'), item_icon_robot=thing('robot'), item_icon_portrait=thing('helmet'),
    item_icon_node_turret=thing('core:red'), item_icon_node_hall=thing('core:gold'), item_icon_recall=thing('turn_back'),
    item_icon_crate1=thing('chest:teal'), item_icon_crate2=thing('chest:blue'), item_icon_crate3=thing('chest:purple'),
    item_icon_crate4=thing('chest:orange'))
items['item_icon_25% Max_March_Boost'] = thing('fleet:3').text('+25%')
for kind, colour, times in (('any', 'blue', '1min 5min 15min 1h 3h 8h 1day'), ('build', 'orange', '5min 1h 3h 8h'), ('repair', 'green', '5min 1h 3h 8h'),
                            ('research', 'purple', '5min 1h 3h 8h'), ('train', 'red', '5min 1h 3h 8h'), ('trap', 'gold', '5min')):
    for time in times.split():
        items[f'item_icon_speed_{kind}_{time}'] = thing(f'watch:{colour}').text(time.replace('min', 'm').replace('day', 'd'))
for name, sign, tint in (('21001', 'robot-helmet', 'white'), ('21002', 'leather-armor', 'orange'), ('21003', 'boots', 'blue'), ('21004', 'compass', 'gold'),
                         ('21005', 'walkie-talkie', 'green'), ('22001', 'captain-hat-profile', 'white'), ('22002', 'sleeveless-jacket', 'red'),
                         ('22003', 'leather-boot', 'gold'), ('22004', 'sextant', 'gold'), ('22005', 'whistle', 'blue')):
    items[f'equip_{name}'] = mark(sign, tint, 76)
SHEETS['ui/Texture/common3'] = items

# ---------------------------------------------------------------- technologies: gold earns, orange builds, red fights, blue guards
science = dict(
    techicon_locked=tech('padlock', 'white', 96),
    techicon_temp_97_64_1=tech('gold-mine', 'gold', 96), techicon_temp_95_64_15=tech('cog', 'orange', 96), techicon_temp_95_64_7=tech('crossed-swords', 'red', 96),
    techicon_temp_76_64_6=tech('shield', 'blue', 96),
    techicon_temp_40_64_10=tech('crystal-growth', 'gold'), techicon_temp_12_64_6=tech('solar-power', 'gold'), techicon_temp_3_64_16=tech('cardboard-box-closed', 'gold'),
    techicon_temp_12_64_8=tech('drill', 'gold'), techicon_temp_76_64_13=tech('ringed-beam', 'gold'), techicon_temp_16_64_13=tech('round-bottom-flask', 'gold'),
    techicon_temp_97_64_15=tech('oil-rig', 'gold'), techicon_temp_48_64_14=tech('atom-core', 'gold'), techicon_temp_84_64_4=tech('radar-sweep', 'gold'),
    techicon_temp_99_64_2=tech('delivery-drone', 'gold'),
    techicon_builder=tech('hammer-nails', 'orange'), techicon_research=tech('microscope', 'orange'), techicon_bays=tech('space-shuttle', 'orange'),
    techicon_cargo=tech('cargo-crate', 'orange'), techicon_repair=tech('lightning-spanner', 'orange'), techicon_upkeep=tech('power-generator', 'orange'),
    techicon_energy=tech('battery-100', 'orange'), techicon_parts=tech('gears', 'orange'),
    techicon_training=tech('interceptor', 'red'), techicon_fleet=tech('star-formation', 'red'), techicon_engine=tech('rocket-thruster', 'red'),
    techicon_formation=tech('rally-the-troops', 'red'), techicon_alien=tech('alien-skull', 'red'), techicon_costs=tech('coins-pile', 'red'),
    techicon_attack1=tech('bullets', 'red'), techicon_attack2=tech('missile-pod', 'red'), techicon_attack3=tech('missile-swarm', 'red'),
    techicon_attack4=tech('laser-blast', 'red'),
    techicon_defense1=tech('dodging', 'purple'), techicon_defense2=tech('layered-armor', 'purple'), techicon_defense3=tech('shield-reflect', 'purple'),
    techicon_defense4=tech('bordered-shield', 'purple'),
    techicon_life1=tech('heart-armor', 'green'), techicon_life2=tech('heart-plus', 'green'), techicon_life3=tech('fire-extinguisher', 'green'),
    techicon_life4=tech('energy-shield', 'green'),
    techicon_wall=tech('defensive-wall', 'blue'), techicon_workshop=tech('anvil', 'blue'), techicon_traps=tech('bunker', 'blue'),
    techicon_funnel=tech('defense-satellite', 'blue'), techicon_phaser=tech('laser-turret', 'blue'), techicon_turret=tech('defence', 'blue'),
    techicon_blaster=tech('ray-gun', 'blue'), techicon_mine=tech('land-mine', 'blue'), techicon_home=tech('player-base', 'blue'),
    techicon_ring=tech('surrounded-shield', 'blue'), techicon_hangar=tech('warehouse', 'blue'), techicon_medic=tech('medical-pack', 'blue'))
SHEETS['ui/Texture/tech'] = science

# ---------------------------------------------------------------- alliance
alliance = dict(
    alliancesciencetb_01=tech('shield', 'blue'), alliancesciencetb_02=tech('team-upgrade', 'green'), alliancesciencetb_03=tech('star-formation', 'red'),
    alliancesciencetb_04=tech('defensive-wall', 'blue'), alliancesciencetb_05=tech('shaking-hands', 'gold'), alliancesciencetb_06=tech('meeple-group', 'gold'),
    _0011_Assembly70=tech('hand', 'green'), _0001_Assembly73=tech('interceptor', 'red'), _0006_Assembly63=tech('frigate', 'red'),
    _0004_Assembly60=tech('cruiser', 'red'), alliancesciencetb_07=tech('destroyer', 'red'), alliancesciencetb_08=tech('compass', 'green'),
    alliancesciencetb_09=tech('cargo-crate', 'gold'), alliancesciencetb_10=tech('coins', 'gold'), alliancesciencetb_11=tech('star-gate', 'purple'),
    alliancesciencetb_12=tech('graduate-cap', 'purple'), alliancesciencetb_13=tech('locked-chest', 'gold'),
    alliancesciencetb_14=tech('surrounded-shield', 'blue'), alliancesciencetb_15=tech('crossed-swords', 'red'), alliancesciencetb_16=tech('fast-forward-button', 'green'),
    alliancesciencetb_17=tech('cash', 'gold'), alliancesciencetb_18=tech('microscope', 'purple'),
    alliance_xtb12=seal('crown', 'gold'), alliance_xtb09=seal('crossed-swords', 'red'), alliance_xtb11=seal('gears', 'blue'), alliance_xtb10=seal('talk', 'green'),
    alliance_messages=tech('talk', 'green'))
BADGES = [('shield', 'blue', 'dark', 'eagle-emblem'), ('shield', 'red', 'orange', 'lion'), ('hexagon', 'purple', 'dark', 'wolf-head'),
          ('banner', 'green', 'dark', 'dragon-head'), ('octagon', 'dark', 'blue', 'shark-bite'), ('diamond', 'red', 'dark', 'scorpion'),
          ('shield', 'purple', 'red', 'raven'), ('banner', 'blue', 'purple', 'ringed-planet'), ('hexagon', 'orange', 'red', 'tiger-head'),
          ('octagon', 'green', 'blue', 'star-formation'), ('shield', 'dark', 'grey', 'crowned-skull')]
alliance |= {f'alliancebadge_p{n:02}': crest(*badge) for n, badge in enumerate(BADGES, 1)}
SHEETS['ui/Texture/alliance'] = alliance

# ---------------------------------------------------------------- base: ring menu, timer bars, tasks
menu = dict(
    bulup_antb01=mark('info'), bulup_antb02=mark('upgrade', 'green'), bulup_antb03=mark('files'), bulup_antb04=mark('up', 'green'),
    bulup_antb05=thing('watch:blue', 56), bulup_antb07=thing('watch:gold', 56).model('diamond', .5, 13, 13), bulup_antb08=thing('fleet:1', 56),
    bulup_antb09=thing('diamond', 56).model('arrow_up', .45, 14, 11), bulup_antb13=tech('missile-swarm', 'red', 96),
    bulup_antb20=mark('lightning-spanner', 'green'), bulup_antb21=thing('missiles', 56), bulup_antb_wall=thing('shield:blue', 56),
    bulup_antb14=thing('crystals', 56).model('arrow_up', .45, 14, 11), bulup_antb10=thing('battery', 56).model('arrow_up', .45, 14, 11),
    bulup_antb18=thing('canister', 56).model('arrow_up', .45, 14, 11), bulup_antb16=thing('antimatter', 56).model('arrow_up', .45, 14, 11),
    bulup_antb15=thing('crystals', 56), bulup_antb11=thing('battery', 56), bulup_antb19=thing('canister', 56), bulup_antb17=thing('antimatter', 56),
    assistance_tb02=thing('crate:crystal', 56), science_xtb03=mark('microscope', 'purple'), dailytask_xtb06=mark('checklist', 'gold'),
    Rescuecenter_xtb08=thing('gate:cyan', 56), wm_antb_09=mark('vertical-banner', 'gold'))
menu['7day_xtb02'] = mark('calendar', 'green')
menu |= {f'bulup_xtb{n}': mark(sign, tint, 34) for n, sign, tint in (
    ('01', 'microscope', 'purple'), ('03', 'hammer-nails', 'gold'), ('06', 'lightning-spanner', 'green'), ('07', 'microscope', 'purple'), ('08', 'cruiser', 'blue'),
    ('09', 'interceptor', 'orange'), ('10', 'frigate', 'green'), ('11', 'destroyer', 'red'), ('12', 'defence', 'gold'), ('13', 'party-flags', 'pink'))}
menu['Rescuecenter_xtb09'] = mark('star-gate', 'cyan', 34)
menu['bulup_upgrade_tip'] = mark('up', 'green', 34)
menu |= {f'Rescuecenter_xtb{n:02}': ball(n + 1) for n in range(6)}
menu |= {f'dailytask_icon_Taskitem_p{n}': icon for n, icon in {
    '01': thing('battery', 64).model('arrow_up', .45, 16, 13), '02': thing('crystals', 64).model('arrow_up', .45, 16, 13), '03': thing('canister', 64).model('arrow_up', .45, 16, 13),
    '04': thing('antimatter', 64).model('arrow_up', .45, 16, 13), '05': mark('alien-skull', 'red', 64), '06': mark('calendar', 'green', 64), '07': thing('tag', 64),
    '08': thing('crate:elec', 64), '09': mark('rally-the-troops', 'blue', 64), '10': mark('shaking-hands', 'gold', 64), '11': thing('coin:gold', 64),
    '12': mark('shopping-cart', 'green', 64), '13': mark('cargo-crate', 'orange', 64), '14': mark('microscope', 'purple', 64), '15': thing('crate:crystal', 64),
    '16': thing('missiles', 64), '17': mark('anvil', 'orange', 64), '18': mark('trophy', 'gold', 64)}.items()}
menu |= {f'rewards_citymap_{name}': thing(f'building:{kind}', 72) for kind, name in enumerate(
    'crystalmine solarplant gasmine antimatter repair commandcenter depot interceptor_depot tropedo_depot curiser_depot destory_depot supplycenter radar '
    'turret market hallofwar prison embassy defense academy clone shield airdrop armory bar teleport dockaddon'.split(), 1)}
SHEETS['png/common_uncompressed'] = menu

# ---------------------------------------------------------------- login and account
SHEETS['ui/Texture/account'] = dict(
    ic_wifi=mark('aerial-signal', 'cyan', 40), ic_server=mark('database', 'cyan', 40), ic_link=mark('linked-rings', 'cyan', 112),
    ic_account=mark('id-card', 'blue', 64), ic_handbook=mark('life-buoy', 'orange', 64), ic_switch=mark('card-exchange', 'cyan', 112),
    ic_newgame=mark('rocket', 'orange', 64))

# ---------------------------------------------------------------- everywhere: resources, classes, bars of the base and the map
common = {f'res_{name}': thing(model, 56) for name, model in RESOURCES.items()}
common |= dict(
    fleetinfo_jztb01=seal('interceptor', 'orange', 40), fleetinfo_jztb04=seal('frigate', 'green', 40), fleetinfo_jztb03=seal('cruiser', 'blue', 40),
    fleetinfo_jztb02=seal('destroyer', 'red', 40), fleetinfo_jztb05=seal('defence', 'purple', 40),
    hint_upgrade_disabl=mark('padlock', 'gold', 64), train_antb01=mark('spaceship', 'blue', 44), wm_xtb_01=mark('star', 'gold', 44),
    top_xtb01=thing('medal:gold', 64).text('1', 22, y=12), top_xtb02=thing('medal:light', 64).text('2', 22, y=12), top_xtb03=thing('medal:orange', 64).text('3', 22, y=12),
    wm_antb_08=mark('house', 'green', 56), wm_antb_10=mark('position-marker', 'gold', 56),
    chat_an08a=mark('conversation', 'gold', 48), chat_an08b=mark('conversation', 'grey', 48),
    ic_clock=thing('watch:blue', 36), ic_power=mark('crossed-swords', 'gold', 32), ic_energy=thing('cells:1', 36), ic_experience=thing('experience', 36),
    ic_lock=mark('padlock', 'white', 40), ic_search=mark('magnifying-glass', 'blue', 40), ic_alert_fleet=mark('incoming-rocket', 'red', 52),
    ic_help=mark('shaking-hands', 'gold', 52), ic_gift=mark('present', 'red', 52), ic_trophy=mark('trophy', 'gold', 52), ic_shop=mark('shopping-cart', 'green', 52),
    ic_target=mark('bullseye', 'gold', 40), ic_globe=mark('world', 'cyan', 40), ic_flag=mark('flying-flag', 'red', 40), ic_gear=mark('cog', 'white', 44), ic_trash=mark('trash-can', 'red', 44),
    ic_share=mark('share', 'blue', 44), ic_write=mark('quill-ink', 'blue', 44), ic_people=mark('meeple-group', 'blue', 44), ic_sound=mark('speaker', 'blue', 44),
    nav_starmap=mark('ringed-planet', 'orange', 84), nav_base=mark('space-needle', 'orange', 84), nav_fleet=mark('spaceship', 'blue', 60), nav_hero=mark('rank-3', 'blue', 60),
    nav_bag=mark('light-backpack', 'blue', 60), nav_alliance=mark('three-friends', 'blue', 60), nav_mail=mark('envelope', 'blue', 60), nav_campaign=mark('galaxy', 'blue', 60),
    wm_map_cjtb04=thing('battery', 44), wm_map_cjtb05=thing('canister', 44), wm_map_cjtb06=thing('crystals', 44),
    wm_map_cjtb08=mark('spaceship', 'orange', 44), wm_map_cjtb09=mark('lightning-spanner', 'green', 44),
    wm_map_xtb01a=seal('mining', 'red', 44), wm_map_xtb01b=seal('mining', 'blue', 44), wm_map_xtb01c=seal('mining', 'green', 44))
SHEETS['ui/Texture/common2'] = common                  # beside the kit

# several tables name the same resource icon, each in its own way
for number, resource in ((5, 'antimatter'), (4, 'crystal'), (1, 'elec'), (3, 'gas')):
    SAME[f'xtb_0{number}'] = f'res_{resource}'
SAME['eml_datb_01'] = 'res_credit'
SAME['wm_map_cjtb07'] = 'res_antimatter'
for number, resource in ((4, 'antimatter'), (3, 'crystal'), (1, 'elec'), (2, 'gas')):
    SAME[f'items_tb0{number}'] = SAME[f'assistance_xtb0{number}'] = f'res_{resource}'
for resource in ('antimatter', 'crystal', 'elec', 'gas'):
    SAME[f'rewards_starmap_{resource}'] = f'res_{resource}'

# ---------------------------------------------------------------- pages that lead to others: red fights, green is for friends, gold is won
SHEETS['ui/Texture/menus'] = {f'menu_{name}': tech(sign, tint, 80) for name, sign, tint in (
    ('messages', 'chat-bubble', 'blue'), ('alliance', 'three-friends', 'green'), ('battles', 'crossed-swords', 'red'), ('events', 'star', 'gold'),
    ('makers', 'present', 'purple'), ('system', 'server-rack', 'blue'), ('gathering', 'crystal-growth', 'purple'), ('aliens', 'alien-skull', 'red'),
    ('siege', 'defensive-wall', 'orange'), ('power', 'crossed-swords', 'gold'), ('kills', 'crosshair', 'red'), ('base', 'space-needle', 'blue'),
    ('level', 'rank-3', 'gold'), ('settings', 'cog', 'blue'), ('badge', 'flying-flag', 'purple'), ('others', 'magnifying-glass', 'blue'),
    ('seen', 'world', 'green'), ('ranking', 'trophy', 'gold'), ('blocked', 'padlock', 'purple'), ('leave', 'exit-door', 'red'),
    ('write', 'quill-ink', 'blue'), ('members', 'meeple-group', 'gold'), ('announcement', 'megaphone', 'purple'), ('tag', 'price-tag', 'green'),
    ('gate', 'star-gate', 'purple'), ('fleets', 'spaceship', 'gold'))}

# ---------------------------------------------------------------- what fills a celebration, as large as it is shown
SHEETS['ui/Texture/trophy'] = dict(trophy_star=mark('star', 'gold', 220), trophy_alliance=mark('three-friends', 'blue', 150))

# ---------------------------------------------------------------- boxes of daily work: closed, opened
SHEETS['ui/Texture/boxes'] = {f'box_{colour}{end}': thing(f'chest:{colour}{state}', 84) for colour in ('teal', 'blue', 'purple', 'gold') for end, state in (('', ''), ('_open', ':open'))}
