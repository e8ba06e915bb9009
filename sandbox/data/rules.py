"""Numbers of the battle and of the player's progress: cards, elements, traits, levels, runes."""
import colorsys
import re

from heroes import of_stars
from rows import ELEMENTS, curve, named, row, single, text

SETS = ["Bear", "Lion", "Tortoise", "Dove", "Hornet", "Hawk", "Tiger", "Hare", "Owl", "Hedgehog", "Boar", "Bat"]       # of runes, one for each stat: what a single rune gives is another matter
STATS = ["Health", "Attack", "Defence", "Recovery", "Piercing", "CriticalChance", "CriticalDamage", "Dodge", "Accuracy", "Reflect", "Destroy", "Leech"]
RARITIES = ["Common", "Uncommon", "Rare", "Epic", "Legendary", "Deity"]
QUALITIES = ["Poor", "Normal", "Good", "Superior", "Excellent", "Masterwork"]
ESSENCES = ["Red", "Blue", "Green", "White", "Black"]


def cards():
    """Each element has an ace and the cards 2 to 10: ids 1 to 10 are Fire's, 11 to 20 Water's and so on."""
    for e, element in enumerate(ELEMENTS):
        for value in range(1, 11):
            row("Decks", Id=10 * e + value, Value=11 if value == 1 else value, AltValue=value, Elements=[element],
                Label="A" if value == 1 else str(value), AltLabel=str(value), Count=1)


def elements():
    strong = {"Fire": "Nature", "Water": "Fire", "Nature": "Water", "Light": "Dark", "Dark": "Light"}
    for source in ELEMENTS + ["Chaos"]:
        for target in ELEMENTS + ["Chaos"]:
            effect = "Good" if strong.get(source) == target else "Bad" if strong.get(target) == source and source not in ("Light", "Dark") else "Neutral"
            for attack in ("HeroAttack", "MonsterAttack"):
                row("AttackEffectiveness", Type=attack, SourceElement=source, TargetElement=target, Effectiveness=effect)
    for element in ELEMENTS + ["Chaos"]:
        text(f"element.{element}", element)


TRAITS = {
    "Melee": "Strikes from close by.", "Ranged": "Strikes from afar.", "SpellCaster": "Strikes with magic.", "Healer": "Knows how to heal.",
    "Armored": "Armour stops a part of each blow.", "Piercing": "Has the sharpest points.", "Magical": "Is full of magic.",
    "Divine": "Can't be cursed.", "Undead": "Can't be poisoned.", "Flying": "Is hard to hit, but for archers and those who fly, too.",
    "GodHunter": "Hits the divine harder.", "Dragon": "Has scales, pride and a long memory.", "JellyBody": "Is soft all through.",
    "Shadow": "Is only half here.", "Elemental": "Was born of its element."}


def traits():
    special = {"Armored": dict(DefenceBonus=10), "Flying": dict(TraitDefenceBonus=15, DefenceCounteredWith=["Ranged", "Flying"], StarDefenseBonus=[0]),
               "GodHunter": dict(TargetTrait=["Divine"], TargetDamageBonus=150), "Undead": dict(BlockStates=["Poisoned"]), "Divine": dict(BlockStates=["Cursed"])}
    names = ["Armored", "Divine", "Flying", "Magical", "Mechanical", "Piercing", "Regeneration", "Undead", "SpellCaster", "GodHunter", "Melee", "Ranged", "Dragon",
             "Healer", "Raccoon", "JellyBody", "AcidBody", "ElementPolarization", "Shadow", "Elemental", "LivingElement", "Totem", "AttackTotem", "DefenceTotem",
             "HealingTotem", "BlockingTotem", "CursingTotem", "ElementBlind", "ElementEater", "Immune", "Summon", "SpellResistance"]
    for name in names:
        row("Traits", **dict(dict(Id=name, IconId=f"{name}_Trait", Recovery=1, HealthBonus=1, ArmorBonus=1), **special.get(name, {})))
        words = re.sub("(?<!^)([A-Z])", lambda capital: f" {capital[1].lower()}", name)
        named("trait", name, words, TRAITS.get(name, f"{words} by nature."))


def curves():
    for defence, taken in ((0, 100), (25, 92), (50, 85), (100, 74), (200, 58), (400, 40), (800, 25), (1600, 15)):
        row("PlayerDefences", Defence=defence, DamageTaken=taken)
    for recovery, heal in ((0, 60), (100, 80), (250, 100), (600, 120), (1500, 150), (4000, 200)):
        row("RecDatas", Rec=recovery, HealPct=heal, HealPctBetweenRooms=heal // 5)
    for level in range(1, 61):
        row("PlayerLevelProgression", Level=level, MaxEnergy=29 + level, MaxPartyCost=17 + 2 * level, MaxFriendCount=20 + level, ExperienceRequired=round(34 * level ** 1.4),
            LevelUpEnergyGain=10 + level // 2, FreeChestId="Free", GrandChestId="Grand", GuildFuseRequestExpLimit=150 * level, MaxGuildBossEnergy=5)
    for id, chest in [(f"{stars}Star", 10 + stars) for stars in range(1, 7)] + [(f"{kind}Boss", 20) for kind in ("Early", "Mid", "", "Final", "Tutorial", "Guild")]:
        row("LootChances", Id=id, Nothing=100 - chest, Chest=chest)         # the rules draw neither money nor things


def runes():
    for i, stat in enumerate(STATS):
        row("Runes", Id=stat, Name=stat)
        name = stat.replace("Critical", "Critical ").capitalize()
        text(f"stat.{stat}", name)
        text(f"rune.{stat}.name", name)
        row("RuneSets", Id=stat, RunesRequired=2 if i % 2 else 4, Bonus=10 if i % 2 else 25, ColorValues=[round(255 * part) for part in colorsys.hsv_to_rgb(i * 5 / 12 % 1, 0.5, 1)],
            CraftingEssenceTypes=[ESSENCES[(i + n) % 5] for n in range(4)], CraftingEssenceCounts=[10, 5, 20, 10], DismantleEssences=[ESSENCES[i % 5]])
        named("runeset", stat, SETS[i], f"Wear {2 if i % 2 else 4} of them: {name.lower()} +{10 if i % 2 else 25}%.")
        flat = i < 4                                                        # the four base stats also come as plain amounts
        for kind in ("Absolute", "Percentage") if flat else ("Percentage",):
            first = {"Health": 40, "Attack": 10, "Defence": 5, "Recovery": 10}[stat] if kind == "Absolute" else 2
            row("RuneMainBonuses", Id=stat + kind, **{f"Star{star}": [first * star + max(level, first * star * level // 3) for level in range(10)] for star in range(1, 7)})
            small = first if kind == "Absolute" else 4                      # even the best stays below a main bonus of the highest level
            for rank in range(1, 6):
                least = {quality: max(1, small * (rank + 1) * (q + 3) // 24) for q, quality in enumerate(QUALITIES)}
                row("RuneSecondaryBonuses", Id=f"{stat}{kind}{rank}", **{quality: [value, value * 3 // 2 + 1] for quality, value in least.items()})
    for r, rarity in enumerate(RARITIES):
        row("RuneRarityGlobals", Id=rarity, UpgradeSuccessRates=[100, 100, 90, 80, 70, 60, 50, 40, 30], UpgradeShardTypes=["Rune"] * 6 + ["Soul"] * 3,
            UpgradeShardRequirements=[(r + 1) * n for n in (2, 4, 7, 11, 16, 22, 5, 8, 12)], UpgradeGoldRequirements=[(r + 1) * 150 * n for n in range(1, 10)],
            RemoveCost=200 * (r + 1) ** 2, SecondaryBonusChances=[0, 20, 0, 40, 0, 60, 0, 80, 0, 100], MaxSecondaryBonusCounts=[min(r + 1, 4)] * 6,
            DisenchantShardType="Soul" if r > 2 else "Rune", MinDisenchantShardGain=1 + r, MaxDisenchantShardGain=3 + 2 * r, DisenchantGoldGain=50 * (r + 1),
            TuneCosts=[10, 10, 20, 20, 40, 40, 80, 80, 160, 160], ModificationCosts=[500 * (r + 1) * n for n in range(1, 7)], SecondaryBonusValueModifier=100 + 20 * r)
        text(f"rarity.{rarity}", rarity)
    for q, quality in enumerate(QUALITIES):
        row("RuneQualityGlobals", Id=quality, InitialSecondaryBonuses=min(q // 2, 3), SecondaryBonusCounts=[min((q + n) // 2, 4) for n in range(1, 5)], TuneMaxCharge=100,
            TuneChance=30 + 5 * q, SymbolDrops=[1, 1 + q // 2], EssenceChances=[40 + 10 * q], EssenceDrops=[1, 1 + q])
    for essence in ESSENCES:
        text(f"runeessences.{essence}", f"{essence} essence")
    upgrades = {f"BonusUpgradeChances{k}": [60 - 5 * k, 20, 10 + 2 * k, 6 + 2 * k, 4 + k] for k in range(1, 12)}
    single("RuneGlobals", MainBonusTypes=["Absolute", "Percentage", "Absolute", "Percentage", "Percentage"], SecondaryBonusTypes=["Absolute", "Percentage", "Percentage", "Percentage"],
           MainBonusesSlot1=["Health", "Attack"], MainBonusesSlot2=STATS[:4], MainBonusesSlot3=["Defence", "Recovery"], MainBonusesSlot4=STATS[4:8], MainBonusesSlot5=STATS[8:],
           SecondaryBonuses1=STATS[:4], SecondaryBonuses2=STATS[:4], SecondaryBonuses3=STATS[4:8], SecondaryBonuses4=STATS[8:], HiddenRankChances=[60, 30, 10],
           LowCraftChances=[70, 25, 5], MidCraftChances=[40, 40, 15, 5], HighCraftChances=[0, 40, 40, 15, 5], LowCraftResources=[1000, 10, 0, 1],
           MidCraftResources=[4000, 25, 5, 3], HighCraftResources=[12000, 60, 20, 8], TuneChargeChances=[50, 35, 15], TuneChargeAmounts=[10, 20, 40], **upgrades)


def global_numbers():
    starters = of_stars(2)
    multipliers = dict.fromkeys([
        "PvpAttackingPartySkillDamageMultiplier", "PvpDefendingPartySkillHealMultiplier",
        "PvpDefendingPartySkillShieldMultiplier", "PvpDefendingPartyLeaderSkillCounterMultiplier"], 1.0)
    sides = {f"{name}Percentage{side}": amount for side in ("Player", "Enemy", "PlayerPvp", "EnemyPvp")
             for name, amount in (("ReflectStatDamage", 30), ("DestroyStatDamage", 20), ("LeechStatHeal", 10))}
    caps = {f"{stat}StatMaxValue": 75 if stat != "CriticalDamage" else 300 for stat in STATS[4:]}
    single("Globals", AndroidRatingUrl="https://example.com/rate", IosRatingUrl="https://example.com/rate",
           FrozenTurns=2, PoisonedTurns=3, CursedTurns=2, InitialHeroSelection=starters[:3], InitialCollectedHeroes=starters[3:5], InitialWorldId="world1",
           CollectedHeroLimit=60, CollectionLimitIncrease=5, SuperchargeMultiplier=2, ComboMultipliers=[100, 100, 120, 145, 175, 210], ElementMultipliers=[100, 125, 155, 190],
           ElementCardsForAreaAttack=3, ReshuffleLimit=12, PartySize=5, SoftSummonId="Honor", HardSummonId="Rare", MaterialSummonId="Material",
           ReinforcementSummonId="Reinforcement", MaxFusionSacrifices=5, RandomFriendNames=["Rowan", "Isk", "Petra", "Odo", "Lune"], DrainLifeConversionMh=50,
           DrainLifeConversionHm=50, AchievementDailySlots=["daily1", "daily2", "daily3"], AchievementWeeklySlots=["weekly1", "weekly2"], AchievementMonthlySlots=["monthly1"],
           AchievementPvpSlots=["pvp1"], AchievementDailyHighlight="DailySpender01", AchievementWeeklyHighlight="WeeklySpender01", AchievementMonthlyHighlight="MonthlySpender01",
           AchievementPvpHighlight="PvPAttackWin01", InvalidStrings=["admin", "moderator"], DummyReinforcementHeroIds=starters, FriendCooldownMinutes=60,
           ActivationNotificationHours=[24, 72, 168], AvailableRuneSets=STATS[:6], GrandChestKeyRequirement=10, GrandChestDataId="Grand", FreeChestMax=2, FreeChestDataId="Free",
           TimerChestMax=4, StarChestIds=["Star1", "Star2", "Star3"], StarChestRequirements=[10, 1, 1], GuildCreationGoldCost=5000, GuildFuseRequestCooldownMinutes=480,
           GuildFuseRequestDailyDonations=5, GuildFuseRequestMaxDonationHeroes=5, GuildFuseGuildPointExpRequirement=100, GuildFuse1StarBaseGuildPoints=1,
           GuildFuse2StarBaseGuildPoints=2, GuildFuse3StarBaseGuildPoints=5, GuildFuse4StarBaseGuildPoints=10, AllHeroIds=of_stars(2, 3, 4, 5, 6),
           GuildMaxMemberCount=30, GuildMaxLeaderCount=3, GuildSuggestionCount=10, DungeonContinueGemCost=[30, 60, 120], DungeonContinueGemCostGb=[10, 20, 40],
           GuildBossReinforcementAtkBoost=20, FeaturePvpEnabled=True, PvpSeasonEndBattleTimeLimit=600, PvpDefendingPartyHealthMultiplier=4.0,
           PvpAttackingPartyHealthMultiplier=2.0, PvpDefendingPartyInitialShieldMultiplier=0.5, PvpDefendingPartyShieldRegenerationPctPerTurn=10,
           PvpDefendingPartyTokensPerTurn=1, PvpAttackingPartyTokensPerTurn=1, PvpWinStreakSeasonPointBonuses=[0, 5, 10, 15, 20, 25, 30, 35, 40, 50],
           PvpBonusThresholdPercentage=50, PvpDefendingPartyStrengthMultiplier=9, PvpDefendingPartySkillDamageMultiplier=0.3, PvpRefreshOpponentsGemCost=[5, 10, 15], PvpRefreshOpponentsGoldCost=[0, 500, 1000], PvpAttackingPartyInitialSkillTokensPct=25,
           PvpDefendingPartyInitialSkillTokensPct=25, InitialSkillTokensPct=30, GuildBossInitialSkillTokensPct=50, EventCalendarImages=["Gold"] * 3 + ["FireHero"] * 4,
           UtcOffset=0, TinkererSpeechCounts=[2, 2, 2], RuneShardRarityLimits=[10, 25, 60, 150, 400], SoulShardRarityLimits=[5, 10, 25, 60, 150],
           RuneEssenceRarityLimits=[5, 10, 25, 60, 150], RuneSymbolRarityLimits=[2, 5, 10, 25, 60], LocalNotificationSpreadSeconds=600, GuildBossHidingSeconds=14400,
           SecondsPerEnergy=300, SecondsPerGuildBossEnergy=3600, SecondsPerPvpEnergy=1800, SecondsPerFreeChest=14400, FollowMaxCount=50,
           ShopGroupOrder=["ShopOffer", "Offer", "Bundles", "Gems", "Coins", "Chests", "Boost"], OfferLinkedHeroCardsPopupCooldown=2_000_000_000, VideoAdEnabled=True,
           AwakenRankChances=[70, 25, 5], AwakenGoldCosts=[10000, 25000, 60000], DeathrattleSpawnMaxDepth=2, SummonMaxDepth=1, CursePreventStatuses=["AtkBoosted", "DefBoosted"],
           BlessingPreventStatuses=["AtkDecreased", "DefDecreased"], FeatureMazeEnabled=True, MazeReviveRequestCooldownHours=8, MazeEndBattleTimeLimit=900, MazeStartTimeLimit=0,
           MazeShopFreeRefreshInterval=28800, MazeShopItemCount=6, MazeShopRefreshPrices=[10, 20, 40], MazeUnlockRank=6, MazeShopSpeechCount=2, MazeResetPrices=[50, 100],
           EnergyRefillAmount=50, LootTicketsRefillAmount=20, ThreeStarRareSummonLevelRange=[800, 200], FourStarRareSummonLevelRange=[800, 150, 50],
           FiveStarRareSummonLevelRange=[850, 100, 50], SixStarRareSummonLevelRange=[900, 100], FirstTierLevelRatio=[100] * 10, SecondTierLevelRatio=[100] * 10,
           LootTicketEnergyCostPercentage=100, EnergyRefillCap=10, LootTicketRefillCap=10, FeatureFlags=["DailyQuests", "DynamicEvents", "EvolveCurrency", "HeroFind_HeroInfo", "HeroFind_Altar"], ChestRarityChances=[480, 370, 120, 25], VideoAdDungeonHeroChances=[700, 250, 50],
           DungeonLootTicketCost=1, RandomizeHeroAlignment=True, **multipliers, **sides, **caps,
           **{f"{element}StarterPack": of_stars(2, 3, element=element) for element in ELEMENTS})


def build():
    for part in (cards, elements, traits, curves, runes, global_numbers):
        part()
