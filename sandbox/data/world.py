"""The map: four areas with their dungeons, the monsters that live there, the tutorial, the maze, events and the guild's titan."""
from heroes import EVOLUTION, EXPERIENCE, FAMILIES, forms
from rows import ELEMENTS, named, row, seasons, single, tables, text
from story import TALES

# kind of monster: name, health, strength, defence (percent of the usual), turns between attacks, size, traits
KINDS = {
    "Imp": ("Imp", 80, 90, 0, 2, 1, ["Melee"]),
    "Slime": ("Slime", 120, 70, 0, 2, 1, ["JellyBody"]),
    "Wraith": ("Wraith", 85, 120, 0, 3, 1, ["Undead", "Shadow"]),
    "Skeleton": ("Skeleton", 95, 100, 0, 2, 1, ["Undead"]),
    "Watcher": ("Watcher", 90, 110, 0, 3, 1, ["Magical"]),
    "Golem": ("Golem", 180, 130, 160, 3, 2, ["Armored", "Elemental"]),
    "Dragon": ("Dragon", 240, 115, 140, 3, 3, ["Dragon", "Flying"]),
}
# What a usual monster has on each step of the world's way; an area is two steps. From the second area on it is dangerous.
HEALTH = [620, 800, 1050, 1360, 1770, 2250, 2650, 4000, 6400, 8300, 10500, 13500, 17000]
STRENGTH = [240, 390, 1380, 1400, 1400, 1400, 1420, 2100, 3200, 3700, 4200, 4900, 5800]
# The power of a party that wins there more often than not when the battle plays itself. Measured: whoever changes the monsters measures again.
# The boss of an area takes a fifth more.
POWER = [260, 350, 900, 1050, 1250, 1350, 1550, 1900, 2400, 3200, 3900, 4500, 5500]
TIERS = len(HEALTH) - 1
BOSS_FEATS = ["Boss01", "Boss02", "Boss03"]                                # they count the great ones of the story
BOSS_NAMES = ["The Burning Drake", "The Pale Serpent", "The Dusk Dragon", "Nobody"]
BOSS_TYPES = ["EarlyBoss", "MidBoss", "FinalBoss", "FinalBoss"]
WAY_CHESTS = {f"{rarity}ChestId": f"Way{rarity}" for rarity in ("Common", "Rare", "Epic", "Legendary")}       # open in minutes
BOSS_SKILLS = ["Burn", "Freeze", "Curse", "Stun"]

# area: its dungeons' names and the element of each; the boss waits in the last one
AREAS = [
    ("Emberwood", "A wood that smoulders since the last comet.",
     [("Charred Gate", "Fire"), ("Creek of Sparks", "Water"), ("Hollow Trunks", "Nature"), ("Soot Chapel", "Dark"), ("The Drake's Nest", "Fire")]),
    ("Frostmere", "A lake that forgot how to thaw.",
     [("Cracking Shore", "Water"), ("Lantern Isles", "Light"), ("Sunken Market", "Dark"), ("Singing Icicles", "Water"), ("The Pale Serpent", "Water")]),
    ("Duskspire", "A tower that grows one storey every night.",
     [("Crooked Stairs", "Dark"), ("Garden of Glass", "Nature"), ("Hall of Suns", "Light"), ("The Last Window", "Fire"), ("Crown of Dusk", "Dark")]),
    ("Hollow Sky", "Where the tower ends, somebody went on building.",
     [("Stair of Clouds", "Light"), ("The Falling Bridge", "Water"), ("Nobody's Throne", "Nature")]),
]
EVENT_SCENES = {"Light": "treasury", "Fire": "drillhall", "Nature": "drillhall"}
NUMBERS = [*range(1, 16), 27, 62, 92]                                       # the rules open portals, the workshop and more with the last three


def usual(tier):
    """Health, strength and defence of a monster of this tier, before its kind counts."""
    return HEALTH[tier], STRENGTH[tier], 2 + 3 * tier


def captive(element, kind, tier):
    """Whom a monster was before, and how likely it remembers: slimes are spirits that train or, in between and further on, evolve heroes. The
    others are one of four families, which come again in their next forms."""
    if kind == "Slime":
        return f"hero{EVOLUTION[element][min(max(tier - 5, 0) // 2, 2)] if tier > 5 or tier in (2, 4) else EXPERIENCE[element][0]}", 35
    place = tier + list(KINDS).index(kind)
    hero, titles, first_stars, *_ = FAMILIES[element][(place + 1) % 4]
    form = min(place // 4, len(titles) - 1, 4 - first_stars)
    return forms(element, hero, titles, first_stars)[form][0], {2: 10, 3: 12, 4: 9}[first_stars + form]


def monster(id, element, kind, tier, name, **changes):
    title, health, strength, defence, delay, size, traits = KINDS[kind]
    usual_health, usual_strength, usual_defence = usual(tier)
    bulk = changes.pop("bulk", 1)
    hero, chance = captive(element, kind, tier)
    row("Monsters", **dict(dict(
        Id=id, Stars=min(1 + tier // 2, 6), Level=1 + tier * 4, Size=size, Health=round(usual_health * bulk * health / 100),
        AreaStrength=round(usual_strength * strength / 100), DrainStrength=round(usual_strength * strength / 150),
        Defence=round(usual_defence * defence / 100), TurnDelay=delay, XPGain=5 + 3 * tier, Elements=[element], Traits=traits,
        LargePortraitId=f"{element}{kind}", PortraitId=f"{element}{kind}", CaptureId=hero,
        ChanceToCaptureNew=chance, CaptureLevelRange=[1, 3 + tier], Type="Normal", CriticalChance=4, CriticalMult=50,
        DodgeChance=10 if "Shadow" in traits else 0), **changes))
    named("monster", id, name)


def inhabitants(tier, place="", **changes):
    """All kinds of each element, and the pools from which rooms draw them."""
    for element in ELEMENTS:
        for kind in KINDS:
            monster(f"{place}{element}{kind}{tier}", element, kind, tier, f"{element} {KINDS[kind][0]}", **changes)
        row("MonsterPools", Id=f"{place}{element}{tier}", MonsterIds=[f"{place}{element}{kind}{tier}" for kind in ("Imp", "Slime", "Wraith", "Skeleton", "Watcher")])


def monsters():
    for tier in range(TIERS + 1):
        inhabitants(tier)
    abilities = {
        "BossRoar": dict(Type="OffensiveArea", DamageMin=20, DamageMax=20, DamageType="PctAtk", StateAdd=["AtkDecreased"], StateProb=100, StateDuration=4, AtkMod=-20),    # on each hero
        "BossShell": dict(Type="DefensiveSingle", ShieldMin=10000, ShieldMax=10000, ShieldType="PctDef", StateDuration=4, MonsterFlags=["ActivateAtSpawn"]),
        "BossCall": dict(Type="Support", MonsterFlags=["SpawnAlly"]),
    }
    for id, effects in abilities.items():
        row("Abilities", **dict(Id=id, IconId="Dark_Ability", MaxLevel=1, TokenRequirements=[100], TargetElements=["All"]) | effects)
        name, description = {"BossRoar": ("Roar", "Hits the whole party, and weakens its blows by 20%."),
                             "BossShell": ("Scales", "A shield protects it from the first blow on."),
                             "BossCall": ("Call", "Calls another monster to its side.")}[id]
        named("ability", id, name, description)
        text(f"ability.{id}.info", description)
    specials = {"Stun": "Stunned", "Enrage": "Enraged", "Freeze": "Frozen", "Curse": "Cursed", "DrainLife": "None", "Regeneration": "None", "Poison": "Poisoned",
                "Corrupt": "Corrupted", "Burn": "Burning"}
    for id, status in specials.items():
        row("SpecialSkills", Id=id, ActorStatus=[status], Duration=4, DamagePct=10, HitEffectId=f"{id}Hit", SelfHitEffectId=f"{id}Self")


def room(id, tier, elements, count, type="Area01", **more):
    row("Rooms", **dict(dict(Id=id, MinLevel=1 + 4 * tier, MaxLevel=(1 + 4 * tier) * count, MaxEnemies=count, MonsterPool=[f"[{element}{tier}]" for element in elements],
                        Type=type, TutorialSlideId=id if id in TALES else ""), **more))
    text(f"room.{id}.name", "Another room")


def dungeon(id, name, element, tier, rooms, **more):
    row("Dungeons", **dict(dict(
        Id=id, Element=[element], IllustrationId=f"{element}_Illustration", DungeonSceneBundle="winterforest-scenes", DungeonSceneId="corridor", Rooms=rooms,
        ExpGain=50 + 25 * tier, EnergyCost=3 + tier // 3, RecommendedPower=POWER[tier],
        RareMonsters=[f"{element}Golem{tier}"], RareChances=[100], ChanceToAppear=[10], RuneSetIds=["Health", "Attack", "Defence"],
        RuneQualityChances=[600, 300, 100], CompletionGoldReward=100 + 100 * tier, BattleChestGoldReward=50 + 40 * tier,
        CommonChestId="BattleCommon", RareChestId="BattleRare", EpicChestId="BattleEpic", LegendaryChestId="BattleLegendary"), **more))
    named("dungeon", id, name, "Who goes in comes out richer, or not at all.")
    text(f"dungeon.{id}.chesttitle", f"Chest of {name}")


def campaign():
    area_ids, step = [], 0
    given_up = [hero["Id"] for hero in tables["Heroes"] if hero.get("IsSacrifice")]     # dreams, prisms, echoes and the idol
    faces = {hero["Id"]: hero["PortraitId"] for hero in tables["Heroes"]}
    stages = {"DungeonIds": ("", 0, 2.5), "NightmareDungeonIds": ("n", 6, 4), "HellDungeonIds": ("h", 9, 4)}       # first tier, and after how many dungeons the next one comes

    def next_id(prefix, step, ends_area):
        """Where a victory leads. Beside that, the rules open an area's nightmare with the next area, and its hell when its nightmare leads no
        further. No area comes after the last one, so the story's end leads into a nightmare itself."""
        if not prefix and step == len(NUMBERS):
            return f"ndung{NUMBERS[step - len(AREAS[-1][2])]}"
        return f"{prefix}dung{NUMBERS[step]}" if not prefix or not ends_area else ""

    for index, (area, description, places) in enumerate(AREAS):
        lists = {field: [] for field in stages}
        for place, element in places:
            number = NUMBERS[step]
            step += 1
            boss = place is places[-1][0]
            for field, (prefix, first, length) in stages.items():
                tier = min(first + int((step - 1) / length), TIERS)
                id = f"{prefix}dung{number}"
                rooms = [f"{id}r{n}" for n in range(1, 4 if number > 2 else 3)]
                guests = lambda n: [element, ELEMENTS[(ELEMENTS.index(element) + number + n) % 5]]      # others in each room, so that there is more to find
                for n, room_id in enumerate(rooms):
                    last = boss and n + 1 == len(rooms)
                    if last:
                        boss_id = f"{prefix}Boss{index + 1}"
                        monster(boss_id, element, "Dragon", tier, BOSS_NAMES[index], bulk=3.1, Type=BOSS_TYPES[index], TurnDelay=2, SpecialProb=20,
                                SpecialSkills=[BOSS_SKILLS[index]], Ability=["BossRoar", "BossShell"], CaptureId="Moonstone", ChanceToCaptureNew=100,
                                StatusResistance=["Stunned", "Frozen"], AchievementIds=BOSS_FEATS)
                        room(room_id, tier, [element], 1, BOSS_TYPES[index], MonsterPool=[], DefinedMonsters=[boss_id, f"{element}Imp{tier}"])
                    else:
                        room(room_id, tier, guests(n), 1 if number == 1 and n == 0 else min(2 + n, 3), f"Area{index + 1:02}")
                rare = f"{id}Golem"                                         # with the face of whoever is caught in it
                hero, chance = captive(element, "Golem", tier)
                if prefix:                                                  # whoever comes again sometimes meets what awakened skills take
                    hero, chance = given_up[(step - 1) % len(given_up)], 25
                monster(rare, element, "Golem", tier, f"{element} Golem", CaptureId=hero, ChanceToCaptureNew=chance, PortraitId=faces[hero])
                chest = "FirstVictory" if boss else "" if prefix else "WayCommon" if index < 2 else "WayRare"        # no first victory is for nothing
                dungeon(id, place, element, tier, rooms, DungeonSceneId=area.replace(" ", "").lower(), NextDungeonId=next_id(prefix, step, boss),
                        OneTimeChestId=chest, RareMonsters=[rare], EnergyCost=3 + tier // 3,
                        RecommendedPower=POWER[tier] * 6 // 5 if boss else POWER[tier], **({} if prefix == "h" else WAY_CHESTS))
                lists[field].append(id)
        id = f"area{index + 1}"
        area_ids.append(id)
        shown = "" if index == 1 else f"Show{id}"                           # the last change counts: here that the first area is done
        row("Areas", Id=id, MapTrigger=shown, CompletionTrigger=f"Complete{id}", NormalRuneQualityChances=[700, 250, 50],
            NightmareRuneQualityChances=[400, 400, 150, 50], HellRuneQualityChances=[200, 350, 250, 150, 50], **lists,
            **[dict(CompletionSlideDataId="Area1Done", CompletionSlideDelay=1), dict(TriggerDissolve="fog2", DissolveDelay=1), dict(SlideDataId="Area3", SlideDelay=1),
               dict(SlideDataId="Area4", SlideDelay=1, CompletionSlideDataId="Area4Done", CompletionSlideDelay=1)][index])
        named("area", id, area, description)
        text(f"area.{id}.chestname", f"Chest of {area}")
    row("Worlds", Id="world1", AreaIds=area_ids)


def tutorial():
    monster("RoadSlime", "Fire", "Slime", 0, "Fire Slime", bulk=1.4)
    monster("RoadDrake", "Fire", "Dragon", 0, "The Burning Drake", bulk=1.4, Type="EarlyBoss", TurnDelay=2, AreaStrength=400, CaptureId="", AchievementIds=BOSS_FEATS)
    monster("MillImp", "Dark", "Imp", 0, "Dark Imp", bulk=0.5, AreaStrength=60)                     # a hero alone can win here, too
    monster("MillClerk", "Dark", "Skeleton", 0, "The Grave Clerk", bulk=0.5, AreaStrength=75, CaptureId="DarkMorrow1", ChanceToCaptureNew=100)
    rooms = {"tutorial1r1": ["RoadSlime"], "tutorial1r2": ["RoadDrake", "FireImp0"], "tutorial2r1": ["MillImp"], "tutorial2r2": ["MillImp", "MillClerk"]}
    for id, monsters in rooms.items():
        room(id, 0, [], len(monsters), "EarlyBoss" if "RoadDrake" in monsters else f"TutorialDungeon{id[8]}", DefinedMonsters=monsters,
             **(dict(PostDrawSlideId="SkillReady") if id == "tutorial2r2" else dict(TutorialSlideId=f"{id[:-2]}Room{id[-1]}")))
    for number, (name, element) in enumerate([("The Burning Road", "Fire"), ("Behind the Mill", "Dark")], 1):
        id = f"tutorial{number}"
        dungeon(id, name, element, 0, [f"{id}r1", f"{id}r2"], DungeonSceneId="emberwood" if number == 1 else "corridor", EnergyCost=0, ExpGain=40 * (number - 1), NextDungeonId="tutorial2" if number == 1 else "dung1",
                BattleChestGoldReward=0, RareMonsters=[], RareChances=[], ChanceToAppear=[], OneTimeChestId="Tutorial" if number == 2 else "",
                **{f"{kind}ChestId": "Tutorial" if number == 2 else "" for kind in ("Common", "Rare", "Epic", "Legendary")})


def maze():
    # Health and strength in the first hall, in the second and so on, in percent of the usual. Nobody heals between the doors: so whoever the maze
    # opens for can win the first hall, and a veteran the last one.
    guarded = [(85, 36), (120, 45), (160, 54), (210, 66), (350, 115)]
    halls = ["Whispering Hall", "Hall of Masks", "Sunken Gallery", "Glass Stairs", "Throne of Mirrors"]
    sections = []
    for section, (hall, element) in enumerate(zip(halls, ELEMENTS), 1):
        dungeons = []
        tier = 1 + section
        # nobody is caught: the maze's results don't tell of it; all are equally bulky, as the halls trade places
        inhabitants(tier, "Maze", CaptureId="", bulk=HEALTH[2] / HEALTH[tier])
        guards, bosses = [f"[Maze{any}{tier}]" for any in ELEMENTS], [f"Maze{any}Dragon{tier}" for any in ELEMENTS]     # each maze chooses two elements
        for number in range(1, 4):
            id = f"maze{section}x{number}"
            room(f"{id}r1", tier, [], 3, "MazeStart")
            dungeon(id, f"{hall} {number}", element, tier, [f"{id}r1"], DungeonSceneId="maze", EnergyCost=0, IsMazeDungeon=True, CommonChestId="", RareChestId="",
                    EpicChestId="", LegendaryChestId="", BattleChestGoldReward=0, OverrideMonsterPool=guards, OverrideAllowMinions=True,
                    OverrideDefinedMonsters=bosses if number == 3 else [], RareMonsters=[f"Maze{element}Golem{tier}"])
            dungeons.append(id)
        id = f"section{section}"
        sections.append(id)
        row("Sections", Id=id, DungeonIds=dungeons, MonsterPools=[f"[Maze{element}{tier}]"] * 3, BossIds=["", "", f"Maze{element}Dragon{tier}"],
            AllowMinions=[False, False, True], SuggestedTraits=["Armored", "Healer"])
        named("section", id, hall, "Its guards change with every maze.")
        health, strength = guarded[section - 1]
        doors = {"HealthMultipliers": (health, 5), "AreaStrengthMultipliers": (strength, 3), "DefenceMultipliers": (100 + 15 * section, 10),
                 "BossHealthMultipliers": (health * 3 // 2, 5), "BossAreaStrengthMultipliers": (strength, 3), "BossDefenceMultipliers": (120 + 15 * section, 10)}
        row("MazeMonsterMultipliers", Section=section, **{field: [percent + more * n for n in range(3)] for field, (percent, more) in doors.items()})
        row("MazeRewards", Tier=section, MazePoints=[40 * section, 60 * section], RandomPieceStars=3, RandomPieceAmount=[2, 3],
            UniversalPieceChance=10, SectionMazePoints=[20, 25], SectionRandomPieceStars=3, SectionRandomPieceAmount=[1, 2],
            SectionUniversalPieceChance=5, SectionGuildMazePoints=10, SectionGuildGems=5)
    for id, start, end in seasons("maze"):
        row("Mazes", Id=id, RandomSeed="first turn left" if id == "maze1" else id, SectionIds=sections, EndDate=f"{end:%Y-%m-%d} 00:00:00", Elements=ELEMENTS,
            ShuffleSections=[False, True, True, True, False], RewardTiers=[1, 2, 3, 4, 5], StartDateMs=int(start.timestamp()) * 1000, EndDateMs=int(end.timestamp()) * 1000)
        named("maze", id, "The Mirror Maze", "It changes when nobody looks.")
    row("Mazes", Id="maze0", RandomSeed="turn back", SectionIds=sections, EndDate="2017-01-01 00:00:00", Elements=ELEMENTS,
        ShuffleSections=[False, True, True, True, False], RewardTiers=[1, 2, 3, 4, 5], StartDateMs=1451606400000, EndDateMs=1483228800000)
    named("maze", "maze0", "The First Maze", "Nobody found the way out.")
    row("MazeShopItems", Id="nyx", Stars=2, Price=300, Chance=20, HeroDataIds=["DarkNyx1"])
    for stars, price, chance in ((3, 120, 60), (4, 400, 30), (5, 1200, 10)):
        row("MazeShopItems", Id=f"pieces{stars}", Stars=stars, Price=price, Chance=chance, HeroPieces=[f"random{stars}_5"])
    for pieces, stars, price in (("universal3", 3, 160), ("water4", 4, 450), ("DarkNyx3", 4, 350)):
        row("MazeShopItems", Id=f"pieces-{pieces}", Stars=stars, Price=price, Chance=20, HeroPieces=[f"{pieces}_5"])


def events():
    for id, name, element, start, end, finds in (("GoldRush", "Gold Rush", "Light", "Mon-00:00:00", "Thu-00:00:00", "for much gold"),
                                                 ("Training", "Training Grounds", "Fire", "Thu-00:00:00", "Mon-00:00:00", "for spirits")):
        dungeons = []
        for number, tier in enumerate((1, 4, 8), 1):
            dungeon_id = f"{id.lower()}{number}"
            pool, boss = [f"[{element}{tier}]"], [f"{element}Golem{tier}"]
            if id == "Training":                                            # nobody goes home without a spirit, a better one further on
                monster(f"Teacher{tier}", element, "Slime", tier, f"{element} Slime", CaptureId=f"hero{EXPERIENCE[element][number - 1]}", ChanceToCaptureNew=100)
                row("MonsterPools", Id=f"Teachers{tier}", MonsterIds=[f"Teacher{tier}"])
                pool = [f"[Teachers{tier}]"]
                boss.append(f"Teacher{tier}")
            room(f"{dungeon_id}r1", tier, [], 2, "EventStart", MonsterPool=pool)
            room(f"{dungeon_id}r2", tier, [], 2, "EventBoss", MonsterPool=pool, DefinedMonsters=boss)
            dungeon(dungeon_id, f"{name} {'I' * number}", element, tier, [f"{dungeon_id}r1", f"{dungeon_id}r2"], DungeonSceneId=EVENT_SCENES[element], CompletionGoldReward=(1000 if id == "GoldRush" else 400) * number)
            dungeons.append(dungeon_id)
        row("Events", Id=id, DungeonIds=dungeons, PrefabId="EventDungeons", Weekly=True, StartDate=start, EndDate=end, Layout="TopLeft", Entries=3, GemEntries=2,
            GemEntryCosts=[20, 40], DungeonUnlockRanks=[3, 9, 13])
        named("event", id, name, f"Three runs a day, {finds}.")
        text(f"event.{id}.calendarinfo", f"{name}, {finds}")
    monster("Driller", "Nature", "Slime", 5, "Nature Slime", CaptureId=f"hero{EXPERIENCE['Nature'][1]}", ChanceToCaptureNew=50)
    row("MonsterPools", Id="Drillers", MonsterIds=["Driller"])
    for id, name, element, key, tier, pool, gold in (("gold_portal", "Vault of Coins", "Light", "GoldKey", 8, "Light8", 2500),
                                                     ("xp_portal", "Hall of Drills", "Nature", "TrainingKey", 5, "Drillers", 1000)):
        room(f"{id}r1", tier, [], 3, "EventStart", MonsterPool=[f"[{pool}]"])
        dungeon(id, name, element, tier, [f"{id}r1"], DungeonSceneId=EVENT_SCENES[element], EnergyCost=0, CompletionGoldReward=gold)
        row("PortalEvents", Id=id, DungeonIds=[id], PrefabId="PortalDungeons", KeyId=key, KeysRequired=3, Active=True, Entries=3, DungeonUnlockRanks=[tier + 4])
        named("portalevent", id, name, "Opens for three runs.")
        text(f"portalevent.{id}.bonusdrop.desc", "Opens for three runs; monsters join you more often now.")
        row("PortalKeys", Id=key, IconId=f"{'Gold' if element == 'Light' else 'Nature'}_Key", Time=60)
        named("portalkey", key, f"{{0:Key|Keys}} to the {name}", "Three of them open the portal.")
    room("titanr1", 6, ["Dark"], 1, "GuildStart", MonsterPool=[], DefinedMonsters=["Titan1"])
    dungeon("titan", "The Sleepless Titan", "Dark", 6, ["titanr1"], DungeonSceneId="titan", IsGuildBossDungeon=True, EnergyCost=1, CommonChestId="", RareChestId="", EpicChestId="",
            LegendaryChestId="", BattleChestGoldReward=0)
    for number in (1, 2, 3):
        monster(f"Titan{number}", "Dark", "Golem", 5 + number, "The Sleepless Titan", bulk=12 * number, AreaStrength=round(usual(5 + number)[1] * 2.3), Type="GuildBoss", CaptureId="", SpecialProb=10, Ability=["BossRoar"])
    tiers = [1, 3, 6, 10, 21, 28, 35, 43, 50]
    for kind in ("Personal", "Guild"):
        for tier, worth in zip(tiers, tiers if kind == "Personal" else reversed(tiers)):        # more victories, or a better rank
            row("GuildBossRewards", Id=f"{kind}{tier}", Gold=200 * worth, Gems=worth, Honor=10 * worth, RuneShards=worth, RareSummons=worth // 20,
                ChestId="BattleEpic" if worth == 50 else "")
    for id, start, end in seasons("titan"):
        row("GuildBossEvents", Id=id, DungeonId="titan", PrefabId="GuildBoss", StartDate=f"{start:%Y-%m-%d %H:%M:%S}", EndDate=f"{end:%Y-%m-%d %H:%M:%S}", Layout="TopRight",
            MonsterIds=["Titan1", "Titan2", "Titan3"], StatMultiplier=0.05, PersonalRewardTiers=[f"Personal{tier}" for tier in tiers], PersonalTierLevels=tiers,
            GuildRewardTiers=[f"Guild{tier}" for tier in tiers], GuildRewardTierLevels=tiers, RewardHeroId="DarkVesper1", RewardHeroTiers=[5, 9],
            **{f"Tier{tier}ItemIds": ["HealLarge"] for tier in tiers[1:]})
        named("guildbossevent", id, "The Sleepless Titan", "The whole guild must sing it to sleep.")


def build():
    monsters()
    campaign()
    tutorial()
    maze()
    events()
    room("arenar1", 1, ["Light"], 5, "PvPStart", MonsterPool=[])
    dungeon("arena01", "Arena", "Light", 1, ["arenar1"], DungeonSceneId="fort", EnergyCost=1, CommonChestId="", RareChestId="", EpicChestId="", LegendaryChestId="", BattleChestGoldReward=0)
