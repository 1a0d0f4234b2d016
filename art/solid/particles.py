"""Sparks, trails and glitter, a row each: file, and what differs from the usual."""
import os
import xml.etree.ElementTree as ET

from common.sheet import RES

USUAL = dict(image='fx_dot.png', max=40, seconds=-1, rate=20, life='0.8 0.2', angle='90 20', speed='60 20', gravity='0 0', area='4 4', size='16 4',
             endSize='2 0', color='#FFFFFFFF', endColor='#FFFFFF00', spin='0 0', additive=1, position='free')
SYSTEMS = {
    'map/png/ui_par_exp': dict(rate=60, max=60, life='0.6 0.15', speed='12 10', angle='90 180', size='26 8', color='#8CFFB0FF', endColor='#20C06000'),
    'map/png/ui_par_power': dict(rate=60, max=60, life='0.6 0.15', speed='12 10', angle='90 180', size='26 8', color='#FFD880FF', endColor='#FF7A1800'),
    'map/png/robot_idle_eff_par': dict(image='fx_smoke.png', additive=0, rate=1.2, max=6, life='2.4 0.4', speed='16 4', angle='80 10', area='14 4', size='10 3', endSize='30 4', color='#C8DCFF90', endColor='#C8DCFF00', spin='20 20', position='follow'),
    'map/png/city_trail_hint': dict(rate=45, max=80, life='1.1 0.2', speed='3 3', angle='90 180', size='18 4', color='#70E0FFE0', endColor='#2060FF00'),
    'map/png/robot_mining': dict(image='fx_shard.png', additive=0, rate=46, max=60, life='0.55 0.15', speed='110 40', angle='90 55', gravity='0 -330', area='8 3', size='11 4', endSize='5 2', color='#C890FFFF', endColor='#7A30E0FF', spin='0 360'),
    'battle/plist/ui_par_freebuild_button': dict(image='fx_star.png', rate=14, max=30, life='0.9 0.3', speed='26 12', angle='90 60', area='34 14', size='20 8', color='#FFE890FF', endColor='#FF9A2000', spin='0 90', position='follow'),
    'battle/plist/ui_par_repairstation': dict(image='fx_plus.png', rate=2.2, max=14, life='2.6 0.3', speed='48 8', angle='90 6', area='50 8', size='30 6', endSize='16 4', color='#48E89CFF', endColor='#48E89C00', position='follow'),
    'ui/UI_anim/city_res_producebuff': dict(rate=16, max=40, life='1.4 0.3', speed='48 12', angle='90 4', area='56 16', size='14 5', color='#FFE070FF', endColor='#FF8A2000', position='follow'),
    'anim/task_reward_par': dict(image='fx_star.png', seconds=.25, rate=200, max=60, life='0.9 0.3', speed='190 80', angle='90 180', gravity='0 -160', size='26 10', endSize='6 2', color='#FFF0A0FF', endColor='#FF6AC000', spin='0 180', position='follow'),
    'map/png/city_fire': dict(rate=26, max=40, life='0.9 0.3', speed='46 14', angle='90 16', area='12 5', size='30 8', endSize='8 4', color='#FFC860FF', endColor='#E0200000', position='follow'),
    'map/png/map_battle_eff': dict(rate=34, max=40, life='0.6 0.2', speed='90 50', angle='90 180', area='60 40', size='52 20', endSize='10 4', color='#FFC860FF', endColor='#FF5A1800', position='follow'),
    'battle/skill/ship_fire': dict(rate=24, max=30, life='0.6 0.2', speed='50 20', angle='90 40', area='20 12', size='34 10', endSize='10 4', color='#FFC860FF', endColor='#E0200000', position='follow'),
    'battle/skill/ship_smoke': dict(image='fx_smoke.png', additive=0, rate=9, max=18, life='1.4 0.4', speed='60 20', angle='90 20', area='16 10', size='26 8', endSize='70 14', color='#58607890', endColor='#20243000', spin='0 60'),
    'battle/ship/self_missile_bullettrail': dict(image='fx_smoke.png', rate=90, max=70, life='0.6 0.15', speed='5 5', angle='90 180', area='2 2', size='20 4', endSize='34 8', color='#FF9C5068', endColor='#50201000', spin='0 90'),
    'battle/ship/tropedo_bullettrail': dict(rate=50, max=40, life='0.5 0.15', speed='8 8', angle='90 180', area='5 5', size='20 4', color='#90FFB8D0', endColor='#20A06000'),
    'map/png/citywarp_start1': dict(seconds=4.8, rate=70, max=120, life='1 0.3', speed='190 60', angle='90 5', area='70 20', size='16 6', color='#C8F4FFFF', endColor='#2070FF00', position='follow'),
    'map/png/citywarp_start2': dict(image='fx_star.png', seconds=4.8, rate=40, max=70, life='0.8 0.2', speed='40 20', angle='90 180', area='130 60', size='22 8', color='#FFFFFFFF', endColor='#40A0FF00', spin='0 180', position='follow'),
    'map/png/citywarp_end1': dict(image='fx_star.png', seconds=4.8, rate=50, max=90, life='1.1 0.4', speed='260 110', angle='90 180', gravity='0 -60', size='28 10', color='#E8FAFFFF', endColor='#2070FF00', spin='0 240', position='follow'),
    'map/png/citywarp_end2': dict(image='fx_smoke.png', additive=0, seconds=4.8, rate=12, max=30, life='1.6 0.4', speed='60 30', angle='90 180', area='60 30', size='50 20', endSize='120 30', color='#8CC8FF70', endColor='#3060C000', position='follow'),
    'ui/UI_particle/story_steam': dict(image='fx_smoke.png', additive=0, rate=7, max=30, life='1.7 0.4', speed='46 12', angle='104 12', area='6 4', size='16 5', endSize='58 12', color='#FFFFFFB0', endColor='#FFFFFF00', spin='20 30', position='follow'),
    'ui/UI_particle/story_fire': dict(rate=42, max=60, life='0.8 0.2', speed='120 30', angle='75 18', area='24 12', size='74 18', endSize='12 6', color='#FFC860FF', endColor='#E0200000', position='follow'),
    'ui/UI_particle/story_dust': dict(rate=5, max=40, life='6 1', speed='9 5', angle='60 180', area='300 300', size='5 2', endSize='4 1', color='#FFE0B0A0', endColor='#FFE0B000', position='follow'),
    'ui/UI_particle/story_landing': dict(image='fx_smoke.png', additive=0, seconds=.35, rate=160, max=60, life='1.7 0.5', speed='150 60', angle='90 85', gravity='0 -40', area='110 10', size='60 20', endSize='170 40', color='#B08070D0', endColor='#8A606000', spin='0 40', position='follow'),
}


def make():
    for name, row in SYSTEMS.items():
        path = os.path.join(RES, name + '.plist')
        os.makedirs(os.path.dirname(path), exist_ok=True)
        with open(path, 'w') as f:
            f.write(ET.tostring(ET.Element('Particles', {k: str(v) for k, v in {**USUAL, **row}.items()}), encoding='unicode') + '\n')
