"""What the player earns and buys: items, chests, summons, the shop, quests, achievements, the arena."""
import collections
import itertools

from heroes import of_stars
from rows import ELEMENTS, Name, named, row, seasons, single, text
from rules import QUALITIES, RARITIES, STATS
from world import AREAS, NUMBERS

# item: name, description, stars, what it does
ITEMS = {
    "HealSmall": ("Lesser Healing Draught", "Heals some 300 for each hero.", 1, dict(HealAmount=300, Type="Area", CraftingCost=50)),
    "HealLarge": ("Greater Healing Draught", "Heals some 1500 for each hero.", 3, dict(HealAmount=1500, Type="Area", MaterialRequirements=["HealSmall"],
                  MaterialCounts=[3], CraftingCost=200, MazeReviveHeal=1500, MazeReviveGuildPoints=5)),
    "EnergySmall": ("Spark Flask", "Gives a hero the charge of two hands.", 2, dict(TokenAmount=2, Type="Single", CraftingCost=80)),
    "EnergyLarge": ("Thunder Flask", "Charges a hero to the full.", 4, dict(TokenAmount=10, Type="Single", MaterialRequirements=["EnergySmall"], MaterialCounts=[3],
                    CraftingCost=400)),
    "Rage": ("Battle Tonic", "All strike 30% harder for 2 turns.", 3, dict(AtkBoost=30, Duration=4, SetStatus=["AtkBoosted"], Type="Area", CraftingCost=300)),
    "Antidote": ("Bitter Root", "Ends poison, fire and corruption.", 2, dict(ResetStatus=["Poisoned", "Burning", "Corrupted"], Type="Area", CraftingCost=100)),
    "Cleansing": ("Cleansing Draught", "Ends curses, ice and dizziness.", 3, dict(ResetStatus=["Cursed", "Frozen", "Stunned"], Type="Area", CraftingCost=150)),
}


def items():
    for id, (name, description, stars, effects) in ITEMS.items():
        sound = 2 if "ResetStatus" in effects else 3 if "SetStatus" in effects else 1
        row("Items", Id=id, Elements=ELEMENTS, Stars=stars, MaxEquipStack=3, AudioId=sound, **effects)
        named("item", id, name, description)
    for type, materials, cost in (("Skill", [], 200), ("Royal", ["Skill"], 1500), ("Divine", ["Royal"], 6000), ("Combo", ["Royal"], 3000)):
        row("Scrolls", Type=type, MaterialRequirements=materials, MaterialCounts=[4] * len(materials), CraftingCost=cost)
        text(f"scroll.{type}.name", f"{type} scroll")
        text(f"scrolls.{type}", type)


def chest(id, name, story, colour, opened, common, gold, rare=0, **more):
    """So many common and rare finds, gold up to twice as much, and whatever else a row of Chests has."""
    picture = f"{colour}_Chest"
    rares = dict(RareChances=[70] * rare, RarePoolChances=[70, 30], RarePools=["Good", "Great"])
    row("Chests", Id=id, GraphicId=picture, IconId=picture, UnlockType=opened,
        CommonChances=[100] * common, CommonPoolChances=[80, 20], CommonPools=["Simple", "Good"],
        GoldChance=100, GoldMin=gold, GoldMax=2 * gold, **dict(rares, **more))
    text(f"chest.{id}.title", name)
    text(f"chest.{id}.description", story)


def chests():
    pools = {"Simple": dict(ItemChance=50, RuneChance=10, RuneShardChance=25, ScrollChance=15, RuneRarityRange=[1, 2], ScrollTypeRange=[1, 1]),
             "Good": dict(ItemChance=25, RuneChance=25, RuneShardChance=20, SoulShardChance=10, ScrollChance=10, HeroPieceChance=10, RuneRarityRange=[2, 3], ScrollTypeRange=[1, 2]),
             "Great": dict(RuneChance=30, SoulShardChance=20, RuneEssenceChance=15, HonorSummonChance=10, HeroChance=10, HeroPieceChance=10, LootTicketChance=5,
                           RuneRarityRange=[3, 4, 5], ScrollTypeRange=[2, 3])}
    for i, (id, chances) in enumerate(pools.items(), 1):
        row("ChestPools", Id=id, Items=list(ITEMS), RuneRange=[1, 1], RuneShardRange=[2 * i, 6 * i], SoulShardRange=[i, 3 * i], ScrollRange=[1, 1], Heroes=of_stars(i + 1),
            RuneQualityChances=[600, 300, 100], RuneSets=STATS[:6], RuneEssenceRange=[i, 3 * i], HeroPieces=["random3_1_4", "fire4_1_2"], LootTicketRange=[1, 4], **chances)
    for id, stars, hero_chance in (("Epic", 4, 30), ("Legendary", 5, 15)):  # a card of that worth, or better
        row("ChestPools", Id=id, RuneChance=100 - hero_chance, RuneRarityRange=[stars], RuneRange=[1, 1], RuneQualityChances=[0, 0, 500, 300, 150, 50], RuneSets=STATS[:6],
            HeroChance=hero_chance, Heroes=of_stars(stars))
    row("ChestPools", Id="Companion", HeroChance=100, Heroes=["WaterNerissa1", "NatureFenna1"])     # healers, whom a new party lacks

    chest("Free", "Traveller's Chest", "Somebody left it for you.", colour="Nature", opened="Free", common=2, gold=60)
    chest("Grand", "Grand Chest", "Ten keys, and worth every one.", colour="Gold", opened="Key", common=3, rare=2, gold=800,
          KeyCount=10, GemChance=100, GemMin=5, GemMax=15)
    chest("Tutorial", "First Chest", "The first one is never forgotten.", colour="Common", opened="Timer", common=1, rare=1, gold=100,
          UnlockTime=10, PostOpenTutorialId="Map1", RareChances=[100], RarePoolChances=[100], RarePools=["Companion"])

    chest("WayCommon", "Tin Chest", "Light to carry.", colour="Common", opened="Timer", common=2, gold=60,
          UnlockTime=60, AdGoldPercentage=50, AdPool="Simple")
    chest("WayRare", "Brook Chest", "Something splashes inside.", colour="Rare", opened="Timer", common=3, rare=1, gold=180,
          UnlockTime=120, AdGoldPercentage=50, AdPool="Good", HonorChance=100, HonorMin=20, HonorMax=40)
    chest("WayEpic", "Dusk Chest", "Opens quietly, after dark.", colour="Epic", opened="Timer", common=4, rare=2, gold=400,
          UnlockTime=480, AdGoldPercentage=50, AdPool="Good", GemChance=30, GemMin=2, GemMax=10, HonorChance=100, HonorMin=40, HonorMax=80)
    chest("WayLegendary", "Ember Chest", "Warm to the touch.", colour="Legendary", opened="Timer", common=4, rare=4, gold=1000,
          UnlockTime=1200, GemChance=100, GemMin=10, GemMax=40, RareSummonChances=[50])

    chest("BattleCommon", "Iron Chest", "Light to carry.", colour="Common", opened="Timer", common=2, gold=80,
          UnlockTime=900, AdGoldPercentage=50, AdPool="Simple")
    chest("BattleRare", "River Chest", "Something splashes inside.", colour="Rare", opened="Timer", common=3, rare=1, gold=250,
          UnlockTime=2700, AdGoldPercentage=50, AdPool="Good")
    chest("BattleEpic", "Moonlit Chest", "Opens quietly, after dark.", colour="Epic", opened="Timer", common=4, rare=2, gold=700,
          UnlockTime=10800, AdGoldPercentage=50, AdPool="Good", GemChance=30, GemMin=2, GemMax=10)
    chest("BattleLegendary", "Dragon Chest", "Warm to the touch.", colour="Legendary", opened="Timer", common=4, rare=4, gold=2000,
          UnlockTime=28800, GemChance=100, GemMin=10, GemMax=40, RareSummonChances=[50])
    chest("FirstVictory", "Victor's Chest", "Only for those who have beaten a boss.", colour="Water", opened="Timer",
          common=2, rare=2, gold=500, UnlockTime=240, GemChance=100, GemMin=15, GemMax=25, HonorSummonChances=[100],
          HonorChance=100, HonorMin=10, HonorMax=30, PvpPointsChance=100, PvpPointsMin=5, PvpPointsMax=9)

    fallen = "Fell from the sky, with a bump."
    chest("Star1", "Chest of Ten Stars", fallen, colour="Light", opened="Star", common=2, rare=1, gold=300)
    chest("Star2", "Chest of Wandering Stars", fallen, colour="Light", opened="Star", common=3, rare=2, gold=600)
    chest("Star3", "Chest of All Stars", fallen, colour="Light", opened="Star", common=4, rare=3, gold=1200, RareSummonChances=[100])

    chest("ShopSmall", "Merchant's Chest", "The merchant packed it himself.", colour="Rare", opened="Shop", common=3, rare=1, gold=400)
    chest("ShopLarge", "Royal Chest", "Made for a king who never came for it.", colour="Epic", opened="Shop", common=4, rare=4, gold=1500,
          HonorSummonChances=[100, 50], EpicChances=[100], EpicPoolChances=[100], EpicPools=["Epic"],
          LegendaryChances=[100], LegendaryPoolChances=[100], LegendaryPools=["Legendary"])
    text("chest.specialname", "{0} of {1}")


def summons():
    pools = {f"Stars{stars}": of_stars(stars) for stars in (2, 3, 4, 5)}
    pools["Materials"] = [f"hero{n}" for n in (2, 5, 8, 11, 14, 49, 50, 51, 52, 53)]
    pools["Strangers"] = ["FireTorvin1", "WaterGundar1", "NatureOakhart1", "LightHale1", "DarkMorrow1"]     # nobody has met them before the first call
    for id, ids in pools.items():
        row("SummonPools", Id=id, HeroIds=ids)
    legends = [hero for hero in of_stars(4) if hero.endswith("1")]          # first forms; each day another one is featured
    rare = dict(HighlightHeroChance=200, HighlightHeroIds=legends, HighlightFormChances=[0, 0, 0, 900, 100], KarmaLimits=[0, 0, 30])
    for id, name, chosen, chances, more in (
            ("Honor", "Call of Honor", ["Stars2", "Stars3", "Stars4"], [300, 650, 50], dict(FirstPool="Strangers")),
            ("Rare", "Call of Legends", ["Stars3", "Stars4", "Stars5"], [750, 220, 30], dict(FirstPool="Stars4", BundlePools=["Stars4", "Stars5"], BundlePoolChances=[900, 100], **rare)),
            ("Material", "Call of Spirits", ["Materials"], [1000], {}), ("Reinforcement", "Call for Help", ["Stars2"], [1000], {})):
        row("Summon", Id=id, Pools=chosen, PoolChances=chances, **dict(dict(FirstPool=chosen[0]), **more))
        named("summon", id, name, "Who will answer?")
    for element in ELEMENTS:                                                # for points, in the shops of the guild and the arena
        for stars in (3, 4):
            row("SummonPools", Id=f"{element}{stars}", HeroIds=of_stars(stars, element=element))
        row("Summon", Id=f"{element}Summon01", Pools=[f"{element}3", f"{element}4"], PoolChances=[800, 200], FirstPool=f"{element}4")
        named("summon", f"{element}Summon01", f"Call of {element}", "Who will answer?")


def shop():
    prices = {"FullEnergy": (50, 0, 0), "EnergyIncremental": (25, 0, 0), "LootTickets": (40, 0, 0), "LootTicketsIncremental": (20, 0, 0), "IncreaseHeroLimit": (30, 0, 0),
              "DailyReward": (50, 0, 0), "SummonHeroSoft": (0, 0, 100), "SummonHeroHard": (250, 0, 0), "SummonHeroHardBundle": (2250, 0, 0)}
    for id, (gems, gold, honor) in prices.items():
        row("Shop", Id=id, GemCost=gems, GoldCost=gold, HonorCost=honor)
        text(f"shop.{id}.desc", "Worth its price.")
    products = []
    for i, (name, gems, price) in enumerate((("Handful", 80, 0.99), ("Pouch", 500, 4.99), ("Bag", 1200, 9.99), ("Trunk", 2600, 19.99), ("Wagon", 7000, 49.99)), 1):
        products.append((f"gems{i}", f"{name} of Gems", dict(Type="Money", Group="Gems", ReferencePriceUsd=price, RewardGems=gems, HasOneTimeOffer=i == 1, VisualId="Gem"), ""))
    for i, (name, gold, price) in enumerate((("Purse", 5000, 0.99), ("Casket", 25000, 3.99), ("Vault", 120000, 14.99)), 1):
        products.append((f"gold{i}", f"{name} of Gold", dict(Type="Money", Group="Coins", ReferencePriceUsd=price, RewardCredits=gold, VisualId="Gold"), f"{gold}"))
    starter = dict(OfferDays=3, OfferValue="gems3", ShopOfferLimit=1, PackPrefabId="OfferPack", CanBeStarted=True, OfferType="starter", OfferName="Starter", PackGroupId="Starter")
    products += [
        ("starterpack", "Starter Pack", dict(Type="Money", Group="Offer", ReferencePriceUsd=4.99, RewardGems=600, RewardRareSummons=1, RewardHeroes=["FireTorvin1"],
                                             RewardScrolls=[dict(Type="fire_1", Count=3)], RewardItems=[dict(Type="HealLarge", Count=5)], VisualId="Gold_Chest", **starter), "Delivered at once."),
        ("gemtree", "Gem Tree", dict(Type="Money", Group="Bundles", ReferencePriceUsd=4.99, DailyGemReward=40, Days=30, VisualId="Nature_Gem", NotificationId="Shop.Buy"), "40 a day"),
        ("chesttimer", "Clockmaker's Oil", dict(Type="Money", Group="Boost", ReferencePriceUsd=2.99, Days=30, RewardChestTimer=True, VisualId="Clock", NotificationId="Shop.Buy"), "Two chests at once"),
        ("partysize", "War Banner", dict(Type="Money", Group="Boost", ReferencePriceUsd=2.99, Days=30, RewardPartySize=10, VisualId="Guild", NotificationId="Shop.Buy"), "For stronger parties"),
        ("bossenergy", "Titan's Breath", dict(Type="Gems", Group="BossEnergy", PriceGems=40, RewardBossEnergy=5, VisualId="ChaosEnergy"), "5"),
        ("pvpenergy", "Arena Passes", dict(Type="Gems", Group="PvPEnergy", PriceGems=40, RewardPvpEnergy=5, VisualId="PvPEnergy"), "5"),
        ("chestsmall", "Merchant's Chest", dict(Type="Gems", Group="Chests", PriceGems=90, RewardChest="ShopSmall", VisualId="Rare_Chest"), "Gold and more"),
        ("chestlarge", "Royal Chest", dict(Type="Gems", Group="Chests", PriceGems=350, RewardChest="ShopLarge", VisualId="Epic_Chest"), "A legendary find")]
    for id, name, fields, description in products:
        row("Products", Id=id, GooglePlayStoreProductId=f"product.{id}", AppleAppStoreProductId=f"product.{id}", Visible=True, **fields)
        named("product", id, name, description)
        text(f"product.{id}.secdesc", "For {0} days" if "Days" in fields else "")
    single("GuildShopData", HeroDataIds=of_stars(4)[:3], HeroPrices=[600] * 3, ElementSummons=ELEMENTS, ElementSummonPrices=[250] * 5, RuneDataIds=STATS[:3], RunePrices=[300] * 3,
           RuneSetDataId="Health", ItemDataIds=["HealLarge", "Rage"], ItemPrices=[20, 30], HeroPieces=["universal4_5"], HeroPiecePrices=[200])
    single("PvpShopData", HeroDataIds=of_stars(4)[3:5], HeroPrices=[900] * 2, HeroSeasonLimits=[1, 1], ElementSummons=ELEMENTS, ElementSummonPrices=[300] * 5,
           ElementSummonSeasonLimits=[2] * 5, ItemDataIds=["EnergyLarge"], ItemPrices=[40], ItemSeasonLimits=[10], RuneStones=["Alchemical", "Spiritual"], RuneStonePrices=[100, 250],
           RuneStoneSeasonLimits=[5, 3], PortalKeys=["GoldKey"], PortalKeyPrices=[80], PortalKeySeasonLimits=[6], HeroPieces=["random5_3"], HeroPiecePrices=[400], HeroPieceSeasonLimits=[3])


def achievements():
    # A family of steps counts one thing: the rules progress <key>01, <key>02 and so on, up to the first number that is missing.
    # Each step counts anew: what happens before a finished one is collected is nowhere kept, so a sum of all steps would be wrong.
    persistent = {
        "Guardian": ("Rising Star", "Reach level {0}", [5, 10, 20]), "Boss": ("Dragon Tamer", "Defeat a land's boss {0} {0:time|times}", [1, 10, 50]),
        "Merchant": ("Merchant", "Spend {0} gold", [1000, 25000, 500000]), "GemSpender": ("Generous", "Spend {0} gems", [100, 1000]),
        "OpenChest": ("Curious", "Open {0} chests", [5, 50]), "SkillUpgrade": ("Scholar", "Improve {0} skills", [3, 20]), "ItemCrafter": ("Brewer", "Brew {0} potions", [5, 50]),
        "Dungeon": ("Pathfinder", "Finish {0} dungeons", [3, 15, 45]), "EventDungeon": ("Adventurer", "Finish {0} dungeons behind portals", [3, 30]), "PortalDungeon": ("Key Holder", "Finish {0} dungeons that take keys", [3, 30]),
        "Energy": ("Tireless", "Spend {0} energy", [50, 1000]), "InviteFriend": ("Sociable", "Invite {0} {0:friend|friends}", [1, 5]),
        "GuildReinforcement": ("Comrade", "Take {0} guild {0:member|members} along to the titan", [1, 10]),
    }
    last_places = itertools.accumulate(len(places) for _, _, places in AREAS)
    where = {"Boss": dict(InDungeon=True, DungeonIds=[f"dung{NUMBERS[place - 1]}" for place in last_places]), "Dungeon": dict(InDungeon=True), "Energy": dict(InDungeon=True)}
    steps = collections.Counter()

    def step(key, title, task, **fields):
        steps[key] += 1
        id = f"{key}{steps[key]:02}"
        row("Achievements", Id=id, **fields)
        named("achievement", id, title, task)

    for key, (name, task, goals) in persistent.items():
        for n, goal in enumerate(goals, 1):
            step(key, f"{name} {'I' * n}", task, Goal=goal, Type="Persistent", OneTime=True, PrequisiteIds=[] if n == 1 else [f"{key}{n - 1:02}"],
                 NextAchievementId="" if n == len(goals) else f"{key}{n + 1:02}", GemReward=15 * n, GoldReward=200 * n, **where.get(key, {}))
    pools = {"daily1": ("Day of Surprises", "OpenChest", "Open {0} chests today", 3), "daily2": ("Chests", "GainChest", "Find {0} chests today", 2),
             "daily3": ("Honor", "Honor", "Spend {0} honor today", 50), "weekly1": ("Week of Battles", "EventDungeon", "Finish {0} dungeons behind portals this week", 6),
             "weekly2": ("Week of Trade", "Merchant", "Spend {0} gold this week", 20000), "monthly1": ("Month of Valour", "EventDungeon", "Finish {0} dungeons behind portals this month", 30),
             "pvp1": ("Arena points", "PvPPointsGain", "Earn {0} arena points this season", 300)}
    for pool, (name, key, task, goal) in pools.items():
        step(key, name, task, Goal=goal, Type=pool.rstrip("123").capitalize(), PoolId=pool, GoldReward=300, GemReward=3, ExperienceReward=20)
    for type in ("Daily", "Weekly", "Monthly"):
        step(f"{type}Spender", f"{type} Treat", "Spend {0} gems", Goal=200, Type=type, PoolId=f"{type.lower()}highlight", HonorReward=100, OneTime=True)
    step("PvPAttackWin", "Champion of the Season", "Win {0} raids", Goal=10, Type="Pvp", PoolId="pvphighlight", PvpPointReward=100, OneTime=True)


def quests():
    tasks = [("EnterDungeon", "Explorer", "Enter {0} dungeons", 3, "MAP_NEXT"), ("LevelUpHero", "Teacher", "Train heroes {0} times", 2, "HERO_COLLECTION"),
             ("OpenFreeChest", "Early Bird", "Open a free chest", 1, "MAIN_MENU"), ("HonorSummon", "Host", "Make an honor summon in the shop", 1, "SHOP")]
    ids = []
    for task, name, description, count, link in tasks:
        ids.append(task)
        row("DailyQuests", Id=task, TaskType=Name(f"DailyTaskType_{task}"), TaskRequirement=count, DeepLink=link)
        named("dailyquest", task, name, description)
    row("DailyQuests", Id="All", TaskType=Name("DailyTaskType_CompleteAll"))
    named("dailyquest", "All", "A Day Well Spent", "Finish {0} quests")
    for id in ids + ["All"]:
        for rank in range(1, 11):                                           # a little more with each level
            reward = f"Quest{id}{rank}"
            row("Rewards", Id=reward, Gold=150 * rank, Gems=10 if id == "All" else 0, Energy=0 if id == "All" else 5)
            row("DailyQuestRewards", QuestId=id, RewardId=reward, RewardRank=rank)
    row("DailyQuestBatches", Index=1, QuestIds=ids, CompleteAllQuest="All", RefreshDaily=True, BoostIds=["Snack"] * 3)
    text("dailyquestbatch.1.completealldesc", "The prize of the day")
    row("DailyBoosts", Id="Snack", TimerSeconds=14400)
    named("dailyboost", "Snack", "Campfire Snack", "The next one is on the fire.")
    text("dailyboost.snack.claimdesc", "It is ready!")
    row("Rewards", Id="Snack", Energy=10)
    row("DailyBoostRewards", BoostId="Snack", RewardId="Snack", RewardRank=1)
    for day in range(1, 29):                                                # each week brings more; the hero of the month comes last
        kind, more = day % 4, 5 * (day // 7)
        row("DailyRewards", Day=day, Energy=10 + more if kind == 1 else 0, Gems=10 + more if kind == 0 and day < 28 else 0, HonorSummons=1 + day // 15 if kind == 2 and day != 14 else 0,
            RareSummons=1 if day == 14 else 0, ElementHeroIds=[f"hero{n}" for n in (2, 5, 8, 11, 14)] if kind == 3 else [], HeroCount=2 if kind == 3 else 1 if day == 28 else 0)
    for month in range(120):                                                # the last one never ends
        element = ELEMENTS[month % 5]
        row("DailyRewardMonths", Id=f"month{month + 1}", Element=element, HeroId=of_stars(3, element=element)[month % 3],
            StartDate=f"{2026 + month // 12}-{month % 12 + 1:02}-01 00:00:00")
    placements = {"Main_Menu": dict(CooldownMinutes=60, RewardGems=[1, 6], RewardItems=["HealSmall"], ViewsPerCappingPeriod=3, CappingResetHours=24),
                  "Chest_Speedup": dict(SpeedupMinutes=30, CooldownMinutes=10), "Chest_Extra_Reward": dict(TimerSeconds=10, ViewsPerCappingPeriod=5, CappingResetHours=24),
                  "Dungeon_Extra_Card": dict(TimerSeconds=30, ViewsPerCappingPeriod=5, CappingResetHours=24)}
    for id, fields in placements.items():
        row("VideoAds", Id=id, Active=True, CappingResetType=Name("ResetType_Daily"), **fields)


def arena():
    leagues = [("Bronze", "Bronze", 0), ("Silver", "Silver", 400), ("Gold", "Gold", 800), ("Crystal", "Water", 1050), ("Obsidian", "Epic", 1250), ("Eternal", "Chaos", 1400)]        # the best rival has 1080 trophies
    steps = [(group, step) for group in range(len(leagues)) for step in range(3)]
    borders = [unlock + step * (following - unlock) // 30 * 10 for (_, _, unlock), (_, _, following) in zip(leagues, leagues[1:] + [("", "", 1550)]) for step in range(3)] + [1550]
    for index, (group, step) in enumerate(steps):
        id, (name, colour, _) = f"league{index + 1}", leagues[group]
        row("PvpLeagues", Id=id, Index=index, Tier=3 - step, LeagueIcon=f"{colour}League", Trophies=borders[index + 1], UnlockTrophies=borders[index], DemoteTrophies=max(borders[index] - 50, 0),
            KFactor=40, DefeatPercentage=25 * (min(group, 3) + 1), BonusPvpPoints=5 * (group + 1), XpReward=10 + 5 * group, CommonChestId="BattleCommon", RareChestId="BattleRare", EpicChestId="BattleEpic",
            LegendaryChestId="BattleLegendary", UnlockGold=300 * index, UnlockGems=5 * index, UnlockPvpPoints=20 * index, SeasonEndGold=700 * (index + 1),
            SeasonEndGems=10 * (index + 1), SeasonEndPvpPoints=40 * (index + 1), SeasonEndRuneRarity=Name(f"RuneRarity_{RARITIES[group]}"),
            SeasonEndRuneQuality=Name(f"RuneQuality_{QUALITIES[group]}"))
        named("pvpleague", id, f"{name} {'I' * (3 - step)}")
        text(f"pvpleague.{id}.mainleaguename", name)
        text(f"pvpleague.{id}.chestname", f"{name} Season Chest")
    themes = [("Arrows", "Ranged", "Archers fight better."), ("Blades", "Melee", "Blades cut deeper."), ("Spells", "SpellCaster", "Spells hit harder."), ("Wings", "Flying", "Who flies, fights better.")]
    for (id, start, end), (theme, trait, said) in zip(seasons("season"), itertools.cycle(themes)):
        row("PvpSeasons", Id=id, EndDate=f"{end:%Y-%m-%d} 00:00:00", AchievementIds=["PvPPointsGain"], BoostedTraits=[trait], BoostPercentage=10, SeasonEndRuneSet=Name("RuneSetStat_Piercing"),
            EndDateMs=int(end.timestamp()) * 1000, StartDateMs=int(start.timestamp()) * 1000)
        named("pvpseason", id, f"Season of {theme}", said, "description")
    row("PvpSeasons", Id="season0", EndDate="2026-01-01 00:00:00", SeasonEndRuneSet=Name("RuneSetStat_Piercing"), EndDateMs=1767225600000, StartDateMs=1451606400000)
    named("pvpseason", "season0", "First Season", "Everybody was new.", "description")
    for level in range(1, 6):
        row("PvpFort", Level=level, RankRequired=5 * level, Cost=2000 * level ** 2, HealthMultiplier=0.9 + 0.1 * level)
    for tier in range(1, 4):
        row("PvpRewards", Id=f"tier{tier}", Gold=500 * tier, Gems=10 * tier, Honor=50 * tier)


def build():
    for part in (items, chests, summons, shop, achievements, quests, arena):
        part()
