"""Heroes: five elements, each with nine families; their abilities, leader skills and what raises them."""
from rows import ELEMENTS, curve, lines, named, row, single, text

# name, forms' titles, first stars, attack type, traits, health, attack, defence, recovery (percent of the usual), ability
FAMILIES = {
    "Fire": [
        ("Brakka", ["Ember Cub", "Ash Prowler", "Cinder Lord"], 2, "Melee", ["Melee"], 95, 115, 90, 80, "Strike"),
        ("Sorrel", ["Kindler", "Flame Singer", "Sun Chorister"], 3, "Spell", ["SpellCaster", "Healer"], 95, 85, 95, 135, "Mend"),
        ("Torvin", ["Forge Hand", "Furnace Knight"], 3, "Melee", ["Armored", "Melee"], 130, 85, 130, 70, "Guard"),
        ("Ysolde", ["Scorch Archer", "Comet Hunter"], 4, "Ranged", ["Ranged", "Piercing"], 85, 125, 80, 90, "Volley"),
    ],
    "Water": [
        ("Marlo", ["Tide Boy", "Wave Dancer", "Storm Caller"], 2, "Melee", ["Melee"], 105, 100, 100, 95, "Strike"),
        ("Nerissa", ["Spring Maid", "River Sage", "Ocean Oracle"], 3, "Spell", ["SpellCaster", "Healer"], 100, 80, 95, 140, "Mend"),
        ("Gundar", ["Ice Warden", "Glacier Marshal"], 3, "Melee", ["Armored", "Melee"], 135, 80, 130, 75, "Guard"),
        ("Pell", ["Frost Needle", "Rime Sniper"], 4, "Ranged", ["Ranged", "Magical"], 85, 120, 85, 95, "Freeze"),
    ],
    "Nature": [
        ("Bramble", ["Thorn Sprout", "Briar Fist", "Wild King"], 2, "Melee", ["Melee"], 110, 100, 100, 90, "Strike"),
        ("Fenna", ["Moss Nurse", "Grove Mother", "World Gardener"], 3, "Spell", ["SpellCaster", "Healer"], 105, 75, 100, 140, "Mend"),
        ("Oakhart", ["Bark Shield", "Root Bastion"], 3, "Melee", ["Armored", "Melee"], 140, 75, 130, 80, "Guard"),
        ("Tamsin", ["Vine Slinger", "Venom Queen"], 4, "Ranged", ["Ranged"], 90, 115, 85, 95, "Poison"),
    ],
    "Light": [
        ("Alder", ["Dawn Squire", "Noon Knight", "Sun Paladin"], 2, "Melee", ["Divine", "Melee"], 105, 100, 110, 95, "Strike"),
        ("Celandine", ["Lamp Bearer", "Star Reader", "High Luminary"], 3, "Spell", ["Divine", "SpellCaster", "Healer"], 95, 90, 95, 135, "Mend"),
        ("Hale", ["Mirror Guard", "Halo Sentinel"], 3, "Melee", ["Armored", "Divine"], 130, 80, 135, 85, "Guard"),
        ("Wren", ["Gleam Scout", "Skyfire Ace"], 4, "Ranged", ["Ranged", "Flying"], 85, 125, 80, 90, "Volley"),
    ],
    "Dark": [
        ("Nyx", ["Alley Shade", "Night Blade", "Void Duchess"], 2, "Melee", ["Shadow", "Melee"], 90, 120, 85, 85, "Strike"),
        ("Morrow", ["Grave Clerk", "Bone Cantor", "Hollow Pope"], 3, "Spell", ["Undead", "SpellCaster"], 100, 95, 90, 120, "Drain"),
        ("Korg", ["Pit Brute", "Abyss Gaoler"], 3, "Melee", ["Armored", "Melee"], 135, 90, 125, 65, "Guard"),
        ("Vesper", ["Hex Weaver", "Curse Matriarch", "Queen of Whispers"], 4, "Spell", ["Magical", "SpellCaster"], 85, 120, 80, 100, "Curse"),
    ],
}

# What people tell of each.
STORIES = dict(lines("""\
Brakka: Born in a cold stove, and hungry ever since.
Sorrel: Sings to the embers until they sing back.
Torvin: Wears what he forges, and sleeps in it.
Ysolde: Once shot down a comet, and kept the tail.
Marlo: Could swim before he could walk.
Nerissa: Knows every spring by its first name.
Gundar: Has not stepped back since the lake froze.
Pell: Breathes out once a day, before the shot.
Bramble: Nobody planted him, and nobody pulls him out.
Fenna: Has a herb for everything, and soup for the rest.
Oakhart: Birds nest in his shield, so he fights with care.
Tamsin: Is polite to snakes, and they to her.
Alder: Polishes his armour until evil looks away.
Celandine: Reads the stars, and corrects their mistakes.
Hale: Stands where others would rather not.
Wren: Has never been seen to land.
Nyx: Knows every door in town, and needs no key.
Morrow: Keeps the list of the dead, in very neat writing.
Korg: Was thrown into the pit. The pit gave him back.
Vesper: Whispers a secret, and by morning it is true.
"""))

MAX_LEVELS = {1: 15, 2: 20, 3: 35, 4: 45, 5: 55, 6: 65}
#                    health       attack     defence   recovery   party cost
USUAL_STATS = {1: ((240, 420), (60, 105), (10, 25), (50, 95), 1),
               2: ((340, 760), (85, 190), (15, 45), (70, 170), 3),
               3: ((520, 1400), (130, 350), (25, 80), (110, 310), 6),
               4: ((820, 2600), (205, 650), (40, 130), (170, 560), 10),
               5: ((1250, 4400), (310, 1100), (60, 200), (260, 960), 15),
               6: ((1850, 7000), (460, 1750), (85, 290), (380, 1500), 21)}

# After how many hands an ability is ready at its first level, and what it does at its first and last one.
ABILITIES = {
    "Strike": (6, dict(Type="OffensiveSingle", DamageMin=400, DamageMax=800, DamageType="PctAtk", Autoplay=True)),
    "Volley": (7, dict(Type="OffensiveArea", DamageMin=220, DamageMax=440, DamageType="PctAtk", Autoplay=True)),
    "Mend": (6, dict(Type="DefensiveArea", HealMin=150, HealMax=350, HealType="PctRec", Autoplay=True)),
    "Guard": (6, dict(Type="DefensiveArea", ShieldMin=400, ShieldMax=900, ShieldType="PctDef", StateDuration=4, Autoplay=True)),
    "Freeze": (7, dict(Type="OffensiveSingle", DamageMin=240, DamageMax=480, DamageType="PctAtk", StateAdd=["Frozen"], StateProb=80, StateDuration=4)),
    "Poison": (7, dict(Type="OffensiveArea", DamageMin=120, DamageMax=240, DamageType="PctAtk", StateAdd=["Poisoned"], StateProb=100,
                       StateDuration=6, StateDamage=5, StateDamageType="Absolute")),     # per cent of the health that is left
    "Drain": (8, dict(Type="TransferringSingle", DamageMin=320, DamageMax=640, DamageType="PctAtk", Autoplay=True)),
    "Curse": (8, dict(Type="OffensiveArea", DamageMin=160, DamageMax=320, DamageType="PctAtk", StateAdd=["AtkDecreased"], StateProb=100,
                      StateDuration=4, AtkMod=-25)),
}
# The game fills in the numbers: {1} is how many times as hard, {2} the health that it gives, {3} the shield.
ABILITY_NAMES = {
    "Strike": ("{0} Cleave", "Hits one enemy {1} times as hard."),
    "Volley": ("{0} Volley", "Hits one enemy and its neighbours {1} times as hard."),
    "Mend": ("{0} Blessing", "Heals some {2} for each hero."),
    "Guard": ("{0} Bulwark", "Shields the party with {3} times the defence for {Duration} turns."),
    "Freeze": ("{0} Lock", "Hits one enemy {1} times as hard; {StateProb}% chance to freeze it."),
    "Poison": ("{0} Venom", "Hits one enemy and its neighbours {1} times as hard, and poisons them for {Duration} turns."),
    "Drain": ("{0} Leech", "Hits one enemy {1} times as hard, and heals the party by half of the damage."),
    "Curse": ("{0} Hex", "Hits one enemy and its neighbours {1} times as hard. They strike {AtkDecrease}% weaker for {Duration} turns."),
}
LEADERS = {"Melee": ("Fury", "AtkBoost", 15, "attack"), "Spell": ("Grace", "RecBoost", 25, "recovery"), "Ranged": ("Focus", "CritChanceBoost", 10, "critical chance")}

# Heroes that other heroes consume. The rules give them by these ids.
EXPERIENCE = {"Dark": [2, 3, 4], "Fire": [5, 6, 7], "Water": [8, 9, 10], "Nature": [11, 12, 13], "Light": [14, 15, 16]}
EVOLUTION = {"Fire": [49, 54, 262], "Water": [50, 55, 263], "Nature": [51, 56, 264], "Light": [52, 57, 265], "Dark": [53, 58, 266]}
AWAKENING = {"AwakenMaterialIds": "Dream", "AwakenConvertIds": "Prism", "AwakenReinforceIds": "Echo",
             "AwakenReinforceSilverIds": "SilverEcho", "AwakenReinforceGoldIds": "GoldEcho"}
AWAKENING_STARS = [3, 4, 5]                                                 # a hero's first, second and third skill ask for so many
POOLS = {"Might": "A skill that strikes harder can wake here.", "Vigour": "A skill that endures more can wake here.", "Fortune": "A skill for a quick start or a quick step can wake here."}


def forms(element, name, titles, first_stars):
    return [(f"{element}{name}{i + 1}", title, first_stars + i) for i, title in enumerate(titles)]


def partners(element, kind):
    """Who casts a great ability, and with whom: the family that has it, and the next one of that element."""
    families = FAMILIES[element]
    index = next((i for i, family in enumerate(families) if family[-1] == kind), 0)
    return [families[i % len(families)] for i in (index, index + 1)]


def said_of_great(kind, partner):
    """What a great ability does: the partner's own one adds its damage, or its shield."""
    said, own, others = ABILITY_NAMES[kind][1], ABILITIES[kind][1], ABILITIES[partner][1]
    if "DamageMin" in own and "DamageMin" in others:
        said = said.replace("{1} times", "more than {1} times")
    return said + " Shields the party." if "ShieldMin" in others and "ShieldMin" not in own else said


def abilities():
    for element in ELEMENTS:
        for kind, (hands, effects) in ABILITIES.items():
            name, description = ABILITY_NAMES[kind]
            pair = partners(element, kind)
            own, partner = ([form[0] for form in forms(element, *family[:3])] for family in pair)
            for id, charge, scale in ((element + kind, [hands, hands, hands - 1, hands - 1, max(hands - 2, 4)], 100), (f"{element}{kind}Combo", [10, 10, 9, 9, 8], 250)):
                effect = {key: value * scale // 100 if key[-3:] in ("Min", "Max") else value for key, value in effects.items()}
                row("Abilities", Id=id, IconId=f"{element}_{kind}", EffectId=f"{kind}Cast", HitEffectId=f"{element}Hit", MaxLevel=5,
                    TokenRequirements=charge, TargetElements=["All"], **(dict(ComboHeroes=own, ComboHeroes2=partner) if scale > 100 else {}),
                    **effect)
                named("ability", id, name.format("Grand " + element if scale > 100 else element), description if scale == 100 else said_of_great(kind, pair[1][-1]))
                text(f"ability.{id}.info", f"Charges with every hand that strikes, and grows with {element.lower()} scrolls.")


    row("Abilities", Id="None", MaxLevel=1, TokenRequirements=[100])
    named("ability", "None", "No skill", "")


def leader_skills():
    for element in ELEMENTS:
        for word, field, amount, stat in LEADERS.values():
            for rank in range(1, 4):
                id = f"{element}{word}{rank}"
                row("Skills", Id=id, IconId=f"{element}_{word}", Elements=[element], **{field: amount * rank})
                gain = f"+{amount * rank}%" if field == "CritChanceBoost" else f"{amount * rank}% more"
                named("skill", id, f"{element} {word} {'I' * rank}", f"{element} heroes have {gain} {stat}.")
    row("Skills", Id="None")                                                # of a party without a friend
    named("skill", "None", "No skill", "")
    for id in ("Permafrost1", "Permafrost2", "FireToFire1", "FireToFire2"):
        row("Skills", Id=id, IconId="Water_Skill" if "frost" in id else "Fire_Skill", StateAdd=["Frozen" if "frost" in id else "Burning"], Duration=4)
        named("skill", id, "Permafrost" if "frost" in id else "Fire to fire", "Lingers on those who strike the leader.")


def heroes():
    index = 0
    for element in ELEMENTS:
        for name, titles, first_stars, attack_type, traits, health, attack, defence, recovery, ability in FAMILIES[element]:
            family = forms(element, name, titles, first_stars)
            for i, (id, title, stars) in enumerate(family):
                index += 1
                usual_health, usual_attack, usual_defence, usual_recovery, cost = USUAL_STATS[stars]
                scaled = lambda usual, percent: [value * percent // 100 for value in usual]
                (h0, h1), (a0, a1), (d0, d1), (r0, r1) = (scaled(usual_health, health), scaled(usual_attack, attack),
                                                         scaled(usual_defence, defence), scaled(usual_recovery, recovery))
                last = i + 1 == len(family)
                row("Heroes", Id=id, Index=index, HealthMin=h0, HealthMax=h1, AttackMin=a0, AttackMax=a1, DefenceMin=d0, DefenceMax=d1,
                    RecoveryMin=r0, RecoveryMax=r1, LeaderSkill=f"{element}{LEADERS[attack_type][0]}{min(i + 1, 3)}", Traits=traits,
                    AttackType=attack_type, Elements=[element], Abilities=[element + ability], ComboAbilities=[f"{element}{ability}Combo"],
                    Cost=cost, Stars=stars, NextForm="" if last else family[i + 1][0], PreviousForm="" if i == 0 else family[i - 1][0],
                    EvolveMaterialIds=[] if last else [f"hero{EVOLUTION[element][min(max(stars - 2, 0), 2)]}", f"random{max(stars - 1, 2)}"],
                    EvolveMaterialCounts=[] if last else [1 + i, 2], EvolveCostTrack="Usual", CaptureLootId="Usual" if stars >= 5 else "", PvpTurnDelay=2,
                    CriticalChance=5, CriticalMult=50, Accuracy=0, DodgeChance=5 if attack_type == "Ranged" else 0,
                    PortraitId=id, Location=f"Found where {element.lower()} rules.",
                    **{f"AwakenSkillPoolSlot{slot}": pool for slot, (pool, needed) in enumerate(zip(POOLS, AWAKENING_STARS), 1) if family[-1][2] >= needed})    # locked until it has the stars
                named("hero", id, f"{name}, {title}", STORIES[name])


def materials():
    index = 200
    for element in ELEMENTS:
        for purpose, ids, titles in (("Exp", EXPERIENCE, ["Spark", "Wisp", "Beacon"]), ("Evolve", EVOLUTION, ["Seed", "Heart", "Crown"])):
            for number, title, stars in zip(ids[element], titles, (3, 4, 5)):
                index += 1
                material(f"hero{number}", index, element, stars, f"{element} {title}", IsExpMonster=purpose == "Exp", IsEvolveMaterial=purpose == "Evolve")
    for list_name, kind in AWAKENING.items():
        ids = [f"{kind}{stars + 1}" for stars in AWAKENING_STARS]            # players keep these ids from when each had a star more
        single("Globals", **{list_name: ids})
        for id, stars in zip(ids, AWAKENING_STARS):
            index += 1
            material(id, index, "Light", stars, f"{kind.replace('Echo', ' Echo').strip()} {'★' * stars}", IsSacrifice=True)
    index += 1
    material("GoldIdol", index, "Light", 3, "Golden Idol", IsSacrifice=True, CustomSellTrackId="Gold")
    material("hero118", index + 1, "Light", 1, "Wanderer")                  # stands for a player who isn't known yet
    material("Moonstone", 0, "Light", 4, "Moonstone", CaptureLootId="Usual")        # bosses leave it as dust; whole it comes only with a film


def material(id, index, element, stars, name, **kind):
    row("Heroes", Id=id, Index=index, HealthMin=50, HealthMax=50, AttackMin=10, AttackMax=10, DefenceMin=1, DefenceMax=1, RecoveryMin=1, RecoveryMax=1,
        LeaderSkill=f"{element}Fury1", AttackType="Melee", Elements=[element], Abilities=["None"], ComboAbilities=["None"], Cost=1, Stars=stars,
        EvolveCostTrack="Usual", PvpTurnDelay=3, PortraitId=f"{element}Spirit{stars}", Location="Chests and events", **kind)
    named("hero", id, name, "Worth more to others than on its own.")


def awaken_skills():
    effects = {"Might": [("Edge", "AtkBoost", 5, "Strikes {AtkBoost}% harder."), ("Eye", "CriticalChanceBoost", 4, "Critical chance +{CriticalChanceBoost}%.")],
               "Vigour": [("Heart", "HealthBoost", 6, "Health +{HealthBoost}%."), ("Skin", "DamageReduction", 3, "Takes {DamageReduction}% less damage.")],
               "Fortune": [("Breath", "SkillEnergy", 1, "Starts charged as if after {SkillEnergy} more hands."), ("Step", "DodgeBoost", 4, "Dodges {DodgeBoost}% more often.")]}
    for pool, skills in effects.items():
        for name, field, amount, description in skills:
            kind = "Absolute" if field in ("CriticalChanceBoost", "DodgeBoost") else "Pct"  # a share of 5% is nothing
            for i, rank in enumerate(("Bronze", "Silver", "Gold")):
                id = f"{pool}{name}"
                row("AwakenSkills", Id=id, PoolId=pool, Rank=rank, Range="Self", Elements=["All"], Chance=100, BoostType=kind, IconId=f"{pool}_{name}",
                    SkillEnergyType="Initial" if field == "SkillEnergy" else "None", HandCond="None", ResistDeathType="Pct", **{field: amount * (i + 1)})
                said = description.replace("{SkillEnergy} more hands", "one more hand") if amount * (i + 1) == 1 else description
                named("awakenskill", f"{id}.{rank}", f"{pool} of the {name}", said)
        named("awakenskillpool", pool, pool, POOLS[pool])
    for rank in ("Bronze", "Silver", "Gold"):
        text(f"awakenrank.{rank}", rank)


def progress():
    for level, experience in enumerate(curve(75, 3000, 65), 1):
        gives = {f"GiveExp{count}Star": round(12 * stars ** 1.7 * (1 + level / 6)) for stars, count in enumerate(COUNTS, 1)}
        row("HeroLevelProgression", Level=level, ExperienceRequired=experience, **gives, **{f"Exp{key}": value * 3 for key, value in gives.items()})
        row("HeroSellTracks", Level=level, **{f"Sell{count}Star": 25 * stars ** 3 + 10 * stars * level for stars, count in enumerate(COUNTS, 1)})
    row("HeroCustomSellTracks", Id="Gold", **{f"Sell{count}Star": 5000 * stars for stars, count in enumerate(COUNTS, 1)})
    row("EvolveTracks", Id="Usual", EvolveCosts=[500, 1000, 8000, 30000, 100000], EvolveCurrencyCosts=[0, 0, 20, 60, 150], PremiumEvolveCurrencyCosts=[0, 0, 0, 5, 20])
    row("HeroCaptureLoots", Id="Usual", EvolveCurrencyChance=70, EvolveCurrencyMin=4, EvolveCurrencyMax=11, PremiumEvolveCurrencyChance=20,
        PremiumEvolveCurrencyMin=1, PremiumEvolveCurrencyMax=4, GoldChance=10, GoldMin=20, GoldMax=80)
    single("HeroGlobals", **{f"{count}StarMaxLevel": MAX_LEVELS[stars] for stars, count in enumerate(COUNTS, 1)},
           **{f"{count}StarPvpPoints": 2 * stars for stars, count in enumerate(COUNTS, 1)},
           **{f"{count}StarReviveHealRequired": 500 * stars for stars, count in enumerate(COUNTS, 1)})
    alignments = {"ha1": ("Balanced", 100, 100, 100, 100), "ha2": ("Fierce", 95, 110, 95, 100), "ha3": ("Sturdy", 110, 95, 105, 95),
                  "ha4": ("Gentle", 100, 95, 100, 110), "ha5": ("Wary", 95, 100, 112, 98)}
    for id, (name, health, attack, defence, recovery) in alignments.items():
        row("HeroAlignments", Id=id, Type=name, Health=health, Attack=attack, Defence=defence, Recovery=recovery)
        named("heroalignment", id, name, f"Health {health}%, attack {attack}%, defence {defence}%, recovery {recovery}%")


def recipes():
    for element in ELEMENTS:
        for stars in (3, 4, 5):
            row("HeroCraftDatas", Id=f"{element.lower()}{stars}", PieceCount=20 * (stars - 1), GoldCost=1000 * stars ** 2,
                HeroIds=[id for family in FAMILIES[element] for id, _, form_stars in forms(element, *family[:3]) if form_stars == stars])
            named("herocraft", f"{element}{stars}", f"Any {element.lower()} hero, {stars}★", "Who will it be?")
        champion = f"{element}{FAMILIES[element][3][0]}2"
        row("HeroCraftDatas", Id=champion, PieceCount=80, GoldCost=25000, HeroIds=[champion])
        named("herocraft", champion, "{0}", "Pieces of one and the same hero.")
        named("superiorhero", champion, "{0}", "{0}")
        row("SuperiorHeroDatas", Id=champion, GoldCost=50000, MaterialIds=[f"{element}{FAMILIES[element][3][0]}1_2", f"{element.lower()}4_3"], Active=element != "Dark",
            EvolveCurrencyCost=100, PremiumEvolveCurrencyCost=10)
    row("HeroCraftDatas", Id="DarkNyx3", PieceCount=60, GoldCost=16000, HeroIds=["DarkNyx3"])     # the maze sells her pieces
    named("herocraft", "DarkNyx3", "{0}", "Pieces of one and the same hero.")
    for stars in (3, 4, 5):
        row("HeroCraftDatas", Id=f"random{stars}", PieceCount=15 * (stars - 1), GoldCost=800 * stars ** 2, HeroIds=of_stars(stars))
        named("herocraft", f"random{stars}", f"Any hero, {stars}★", "Who will it be?")


def of_stars(*stars, element=None):
    return [hero["Id"] for hero in all_rows() if hero["Stars"] in stars and element in (None, hero["Elements"][0])]


def all_rows():
    from rows import tables
    return [hero for hero in tables["Heroes"] if 0 < hero["Index"] < 200]


COUNTS = ["One", "Two", "Three", "Four", "Five", "Six"]


def build():
    abilities()
    leader_skills()
    heroes()
    materials()
    awaken_skills()
    progress()
    recipes()
