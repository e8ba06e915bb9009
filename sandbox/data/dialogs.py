"""Dialogs, toasts, the pop-ups of info buttons, and what the device notifies of."""
import re

from rows import ELEMENTS, lines, named, row, tables, text, texts
from words import STATUSES

# What the game asks.
QUESTIONS = """\
AskForFeedback: Would you tell us why?
AskForRating: Do you like it here?
AskForRatingConfirm: Tell others?
BuyEventEntry: One more run for {0} gems?
ChestSlotsFull: No place for another chest. Until there is, neither dungeons nor raids bring one. Go on anyway?
ChestSlotsFullPvP: No place for another chest. Until there is, neither dungeons nor raids bring one. Go on anyway?
ContinueExistingGame: A game of yours was found: {0}. Go on with it in place of this one?
DailyReward.ExtraConfirmation: Take one more reward for {0} gems?
Dungeon.Death: Rise again for {0} gems, with full health? If you give up, all that you found is lost.
Dungeon.MazePartyLock: The party can't be changed until the maze ends. Go in?
Dungeon.NoEventEntriesLeft.Buy: All runs of today are used. Buy one more for {0} gems?
Dungeon.NoItems: There is room for another potion. Go in anyway?
Dungeon.NoReinforcement: No friend comes along. Go in anyway?
Dungeon.HeroesFull: No room for more heroes. Add {1} places for {0} gems?
DynamicEvent.GemShop.Confirmation: {0}
DynamicEvent.Shop.Confirmation: {0}
Evolve.PartySizeLimitWarning: The new form is too costly for a party of yours, and will leave it. Evolve all the same?
EnergyRequired: This way takes {2} energy, and you have {1}. It comes back with time. Get {3} more for {0} gems?
EnergyRequiredFirst: This way takes {2} energy, and you have {1}. It comes back with time. Get {3} more for {0} gems?
Friends.CancelInvite: Take the invitation to {0} back?
Friends.Deny: Turn {0} down?
Friends.Invite: A good companion! Friends lend their skill, too, but rest after each fight. Ask for friendship?
Friends.Remove: Say farewell to {0}?
Fusion.SacrificeIsAwakenMaterial: {0}You could awaken a hero instead. Go on?
GivingUpDungeon: All that you found will be lost. Leave?
GivingUpDungeon.Closing: The fight is given up, and all that you found will be lost.
GivingUpDungeon.Maze: Flight costs a fifth of the party's full health. If it has no more than that, it falls. Leave?
Guild.Demote: Make {0} a member again?
Guild.FuseRequest.LargeDonation: {0}That is more than was asked for. Give it all?
Guild.Kick: Send {0} away?
Guild.Leave: Your friends there will miss you. {0}
Guild.Overdue: No word has come about your guild yet. Connect anew and see? You never pay twice.
Guild.Promote: Make {0} a leader?
GuildBoss.Appear: The titan stirs again on the map. Go there?
GuildBossEnergyRequired: This fight takes {2} Titan's Breath, and you have {0}. Get {1} more?
GuildBoss.Death: The titan was stronger. Rise again for {0} gems? If you give up, the breath is spent and there is no prize, but its wounds stay until it hides.
IncreaseHeroLimit: Make room for {1} more heroes for {0} gems?
LootTicketsRequired: Your loot tickets are used up. Get {3} more?
LootTicketsRequiredFirst: Your loot tickets are used up. Get {3} more?
Maze.RequestRevive: Ask the guild to heal {1}? You may ask once in {0} hours.
Maze.RequestRevive.NotGuildMember: Only guild members get help. Go to the guilds now?
Maze.Reset: Start again for {0} gems? The heroes stand again, and the way begins at its first door.
MazeShop.RefreshFree: New goods?
MazeShop.RefreshGems: New goods for {0} gems?
Portal.UnlockConfirmation: Open for {0} minutes? It takes {1} keys.
Portal.UnlockConfirmation.Entries: Open for {0} runs? It takes {1} keys.
PvP.GivingUpMatch: Who gives up has lost. Give up?
PvPEnergyRequired: Your passes are used up. One comes back every half hour. Get {1} more?
Settings.LanguageRestart: {0} comes with the next start. Leave the game now?
ResetHeroFilters: Show all heroes again?
Rune.Bind: Taking it off again costs {0} gold.
Rune.Disenchant: This can't be undone.
Rune.MultiDisenchant: This can't be undone.
Rune.Reset: {0} loses its small bonuses, and the new ones may be worse.
Rune.Sacrifice: {0} will be gone, whatever comes of it.
Rune.Unbind: Remove the rune for {0} gold?
Rune_DestroyAttachedWarning: A hero wears this rune. Take it apart all the same?
Rune_ReplaceExistingWarning: Taking off the rune that is there costs {0} gold. Go on?
Sacrifice.Dear: {0}Whoever leaves you never comes back. Let go?
SellHeroes.ContainsPartyHeroes: Some of them fight in your parties. Sell them anyway?
Shop.ChestTimer.Renew: The oil is used up. Buy more for {0} days?
Shop.Confirm: Spend {0} gems?
Shop.PartySize.Renew: The banner is worn out. Raise a new one for {0} days?
VideoAd.Preview: Watch a short film for a gift?
"""
# What it tells.
NOTICES = """\
Achievement.Completed: {0}: done!
Achievement.Progress: {0}: {1}/{2}
Awaken.Convert.Empty: There is nothing to change.
Awaken.InvalidSacrifice: This one can't help.
Awaken.NoSacrifice: Somebody must give their dreams.
Awaken.Reinforce.Empty: There is nothing to reinforce.
Awaken.Reinforce.TooHighRank: The skill is too strong for this.
Awaken.SacrificeNotOwned: You have no such hero.
AwakenSkill.ComingSoon: Still asleep.
AwakenSkill.Locked: Awakes with {0} stars.
Chest.NotEnoughKeys: This chest wants more keys.
Chest.NotEnoughStars: This chest wants more stars from the map.
CopyToClipboard: Copied: {0}
DailyQuest.Completed: {0}: done!
DailyQuest.Progress: {0}: {1}/{2}
Default: {0}
Difficulty.Hell: The same way, but it burns.
Difficulty.Nightmare: The same way, but it dreams badly.
Dungeon.NoEventEntriesLeft: All runs of today are used.
Dungeon.PartyEmpty: A party needs at least one hero.
Events.ComingSoon: Soon.
Events.Unlock: The portals on the map are open!
Evolve.MazePartySizeLimitWarning: The new form will not fit into the maze party.
Evolve.PartySizeLimitWarningNoHeroes: The new form will not fit into its party.
Evolve_HeroLevelInsufficient: Only a hero of the highest level can evolve.
Evolve_HeroNot_Evolvable: This is the hero's last form.
Evolve_NotEnoughCurrency: You need {0} more moondust.
Evolve_NotEnoughGold: You need {0} more gold.
Evolve_NotEnoughPremiumCurrency: You need {0} more stardust.
ExceedPartyCost: This party would cost {0}, and you can lead {1}.
Follow.Limit: You follow enough people.
Follow.Success: You find them under Following, beside your friends.
Friends.Accept.Error: {0}
Friends.Full: Your list of friends is full.
Friends.Invite.Error: {0}
Friends.Invite.Success: {0} has your invitation.
Friends.Invited.FullSelf: Your list of friends is full.
FriendSkill.Unavailable: Only friends lend their skill.
Fusion.MaxSacrifices: No more than {0} at once.
Fusion_MaxLevel: This hero has the highest level.
Fusion_NoTargetHero: Choose who gets the power.
Fusion_NotEnoughGold: You need {0} more gold.
Fusion_NotEnoughHeroes: Choose who gives the power.
Guild.ApproveRequest.AlreadyMember: They are in already.
Guild.ApproveRequest.GuildFull: The guild is full.
Guild.ApproveRequest.InAnotherGuild: They joined another guild.
Guild.ApproveRequest.RequestExpired: The request is too old.
Guild.Demote.TargetNotLeader: They don't lead.
Guild.DenyRequest.AlreadyMember: They are in already.
Guild.DenyRequest.RequestExpired: The request is too old.
Guild.FuseRequest: Ask the guild for help
Guild.FuseRequest.AlreadyCompleted: All help has come.
Guild.FuseRequest.AlreadyDonated: You helped already.
Guild.Info.NoPublicGuildState: Nobody knows this guild.
Guild.Join.AlreadyMember: You are in a guild already.
Guild.Join.GuildFull: The guild is full.
Guild.Join.GuildNotOpen: This guild isn't open to everybody.
Guild.Join.RequiredRankNotMet: Come back when you are stronger.
Guild.Join.Success: Welcome to the guild!
Guild.NotLeader: Only leaders may do this.
Guild.Promote.AlreadyLeader: They lead already.
Guild.Promote.TooManyLeaders: There are leaders enough.
Guild.Request.AlreadyInGuild: You are in a guild already.
Guild.Request.AlreadyMember: You are in already.
Guild.Request.EmptyId: Which guild?
Guild.Request.EmptyMessage: Write a few words.
Guild.Request.GuildFull: The guild is full.
Guild.Request.JoinRequestsNotAllowed: This guild takes nobody in.
Guild.Request.RequestAlreadySent: They have your letter already.
Guild.Request.RequiredRankNotMet: Come back when you are stronger.
Guild.Request.Success: The guild will read your letter.
Guild.Request.TryAgain: Try again later.
GuildBoss.Hiding: The titan hides.
GuildBoss.Unlock: A titan walks the land.
Hero.Favorited: As long as the heart is red, this hero can't be given away.
Item.DecreasedRec: This would be wasted.
Item.HealthFull: This would be wasted.
Item.NoElementMatch: This would be wasted.
Item.NoSkill: This would be wasted.
Item.StatusNotSet.Burning: Nobody needs this now.
Item.StatusNotSet.Corrupted: Nobody needs this now.
Item.StatusNotSet.Cursed: Nobody needs this now.
Item.StatusNotSet.Frozen: Nobody needs this now.
Item.StatusNotSet.Poisoned: Nobody needs this now.
Item.StatusNotSet.Stunned: Nobody needs this now.
Item.TokensFull: This would be wasted.
Liveops.NoActiveEvents: No event is going on any more.
MaxSkillLevel: There is nothing left to learn.
Maze.Dungeon.Completed: Nothing is left here.
Maze.Dungeon.Locked: One door after the other.
Maze.Dungeon.MazeEnded: The maze has closed.
Maze.EndBattleTimeLimit: There is no time left for another fight.
Maze.EndingOrEnded: The maze is closing.
Maze.GuildRewardReceived: {0} has explored a wing of the maze. Your share waits in the guild.
Maze.NoActiveMaze: There is no maze now.
Maze.ProcessingStart: The mirrors are still moving.
Maze.RequestRevive.ActiveRequest: You asked for somebody already.
Maze.RequestRevive.Cooldown: Ask again in {0}.
Maze.RequestRevive.HeroNotDead: This hero is well.
Maze.RequestRevive.HeroNotOwned: This hero is gone.
Maze.RequestRevive.NotAllowed: Not yet.
Maze.RequestRevive.Sending: Asking for help …
Maze.ReviveClaim.InvalidHero: This hero is gone.
Maze.ReviveClaim.NoRequest: You asked for nothing.
Maze.ReviveClaim.NotInGuild: Only guild members get help.
Maze.ReviveDonate.AlreadyDonated: You helped already.
Maze.ReviveDonate.Claimed: All help has come.
Maze.ReviveDonate.ItemsEquipped: These potions are packed for battle.
Maze.ReviveDonate.NoItem: Choose a potion.
Maze.ReviveDonate.NoRequest: Nobody asks for help any more.
Maze.ReviveDonate.NotEnoughItems: You have no such potion left.
Maze.ReviveDonate.OwnRequest: Others have to help you.
Maze.ReviveDonationReceived: {0} helps your heroes.
Maze.ReviveDonationReceivedCompleted: Your hero is healed, and waits for you in the guild.
Maze.ReviveProgress: {0}% healed
MazeParty.DeadHeroes: Somebody in this party has fallen.
MazeParty.Locked: This party is locked.
MazeShop.BoughtHero: Welcome, {0}!
MazeShop.BoughtHeroPieces: {1}: {0} pieces are yours.
MazeShop.HeroPieceInfo: {0} pieces of {1}. With enough of them you can make this hero.
MazeShop.RandomElementHeroPieceInfo: {0} pieces of {1} heroes of {2}. Luck chooses whose.
MazeShop.RandomHeroPieceInfo: {0} pieces of {1} heroes. Luck chooses whose.
MazeShop.UniversalHeroPieceInfo: {0} pieces that fit any {1} hero.
NameNotValid: This name can't be used.
NotEnoughEventPoints: This costs {0} tokens and you have {1}.
NotEnoughEvolveCurrency: You need more moondust.
NotEnoughGold: You don't have the gold for this.
NotEnoughGuildPoints: This costs {0} guild points and you have {1}.
NotEnoughHeroPieces: {0} takes {1} pieces, and you have {2}.
NotEnoughHonor: This costs {0} honor and you have {1}.
NotEnoughMazePoints: This costs {0} maze points and you have {1}.
NotEnoughPremiumEvolveCurrency: You need more stardust.
NotEnoughPvPPoints: This costs {0} arena points and you have {1}.
NotEnoughRandomElementHeroPieces: This takes {2} {0} {1} pieces, and you have {3}.
NotEnoughRandomHeroPieces: This takes {1} {0} pieces, and you have {2}.
NotEnoughRuneEssence: This is missing: {0}
NotEnoughRuneStones: You need more of the stones counted in red.
NotEnoughRuneSymbols: You need more of the signs counted in red.
NotEnoughScrolls: You need more of these scrolls. Chests hold some, and the workshop makes better ones out of plain ones.
NotEnoughShards: You need more of the shards counted in red.
Party.Empty: A party needs at least one hero.
Party.Empty.Battle: A party needs at least one hero.
Party.MaxParties: You can't lead more parties.
Party.NoLeader: Somebody must lead.
Party.NoLeader.Battle: Somebody must lead.
Party.TooLarge: These heroes cost more than you can lead.
Party.TooLarge.Battle: A party costs more than you can lead. Change it first.
PartyFull: No place is free.
Portal.NotEnoughKeys: This takes {0}, and you have {1}.
Portal.TooLowRank: From level {0}
PvP.BattleEnterFailed.Timeout: Your rival did not come. The pass is used up.
PvP.SeasonEndBattleTimeLimit: The season is about to end.
PvP.Unlock: The arena opens its gates.
PvPParty.Empty.Battle: Choose who fights in the arena.
PvPParty.NoLeader.Battle: Somebody must lead in the arena.
PvPParty.TooLarge.Battle: A party costs more than you can lead. Change it first.
PvPShop.SeasonLimit.ElementSummon: Sold out until the next season.
PvPShop.SeasonLimit.Hero: Sold out until the next season.
PvPShop.SeasonLimit.HeroPieces: Sold out until the next season.
PvPShop.SeasonLimit.Item: Sold out until the next season.
PvPShop.SeasonLimit.PortalKey: Sold out until the next season.
PvPShop.SeasonLimit.RuneStone: Sold out until the next season.
Resources: You received
Rewards: You received
Rune.Convert.NoBonuses: Nothing to change.
Rune.Convert.SelectBonuses: Choose a bonus.
Rune.DisenchantResult: You got {0} {0:shard|shards}.
Rune.Enchant.NoBonuses: This rune has no bonuses.
Rune.Enchant.NotEnoughSacrifices: Choose a rune to give up: {0}.
Rune.Enchant.SelectBonuses: Choose a bonus.
Rune.ModificationLimit: The rune can't bear more.
Rune.ModificationLimitWarning: It can change {0} more {0:time|times}, and you chose {1} {1:bonus|bonuses}.
Rune.ResetModifications.NotEnoughSacrifices: Choose a rune to give up: level {0}, {1}, {2}.
Rune_Upgrade_Failed: It cracked, but it held.
Rune_Upgrade_NotEnoughShards: This takes {0} of the shards counted in red.
Rune_Upgrade_Success: The rune shines brighter.
Server.IdleDisconnect: You were away for long.
Server.Shutdown: The servers rest for a while.
Shop.ChestTimer: Two chests can open at once now.
Shop.ChestTimer.End: The oil is used up.
Shop.DailyGems: Your tree bears {0} gems today.
Shop.DailyGems.First: Your tree is planted. It bears gems for {1} days.
Shop.DailyGems.Last: The last {0} gems of this tree.
Shop.PartySize: Your parties may grow.
Shop.PartySize.End: The banner is worn out.
Shop.PurchaseFailed: {0}
Shop.UnclaimedPurchases: Your purchase has arrived: {1} {1:gem|gems}.
Shop.UnclaimedPurchases2: Your purchase has arrived.
SocialSignedOut: You are signed out.
Summon.NotEnoughCurrency: You can't pay for this summon.
Summon_MaximumHeroes: You have no room for more heroes.
SuperiorHeroes.InvalidSacrifices: These heroes are not the right ones.
SuperiorHeroes.NotActive: Nobody has seen this hero yet.
SuperiorHeroes.NotEnoughSacrifices.Element: It takes {0} {1} {2} heroes, and you chose {3}.
SuperiorHeroes.NotEnoughSacrifices.Random: It takes {0} {1} heroes, and you chose {2}.
SuperiorHeroes.NotEnoughSacrifices.Specific: It takes {0} of {1}, and you chose {2}.
SuperiorHeroes.TooManySacrifices: That is enough.
Tinkerer.Items.NotEnoughMaterials: You need more of the potions counted in red.
Tinkerer.Scrolls.NotEnoughMaterials: You need more of the scrolls counted in red.
Tutorial.OpenChest: Open your chest first.
"""
# Dialogs with a template of their own, Notifications/<id>, whose parts the client fills.
OWN_TEMPLATES = """\
GuildBoss.GuildRewards: Your guild stood here:
LevelUp: You have reached level {0}.
NotEnoughGems: This costs {0} {0:gem|gems}, and you have {1}.
NotEnoughGemsBattle: This costs {0} {0:gem|gems}, and you have {1}.
PvP.LeagueUnlockRewards: A new league!
PvP.SeasonEndRewards: The season has ended.
PvP.SeasonStart: A new season! All trophies are counted anew.
Shop.Buy: It works for {2} days.
Shop.Offer.Info: Look what there is!
Top.Rewards: You received
VideoAd.Reward: Thank you for watching!
"""

OWN_LOOKS = {"DynamicEvent.Shop.Confirmation": "DynamicEvent.Shop.Confirmation", "DynamicEvent.GemShop.Confirmation": "DynamicEvent.Shop.Confirmation",
             "Friends.Invite": "Friends.Invite", "Dungeon.Death": "Dungeon.Death",
             "Dungeon.HeroesFull": "GemsOrElse", "GuildBossEnergyRequired": "EnergyPack", "PvPEnergyRequired": "EnergyPack",
             "Rune.Disenchant": "Rune.Disenchant", "Rune.MultiDisenchant": "Rune.Disenchant", "Rune.DisenchantResult": "Rune.DisenchantResult"}
# What is lost for good when the player agrees: their answers say what they do, and the red one does it.
LOSSES = {"Guild.Leave": ("Leave", "Stay"), "Guild.Kick": ("Send away", "Keep"), "Friends.Remove": ("Farewell", "Keep"),
          "GivingUpDungeon": ("Leave", "Stay"), "GivingUpDungeon.Closing": ("Close the game", "Stay"), "GivingUpDungeon.Maze": ("Leave", "Stay"),
          "PvP.GivingUpMatch": ("Give up", "Fight on"),
          "SellHeroes.ContainsPartyHeroes": ("Sell", "Keep"), "Sacrifice.Dear": ("Let go", "Keep"), "Fusion.SacrificeIsAwakenMaterial": ("Go on", "Keep"),
          "Guild.FuseRequest.LargeDonation": ("Give", "Keep"), "Rune_DestroyAttachedWarning": ("Take apart", "Keep"),
          "Rune.Disenchant": ("Take apart", "Keep"), "Rune.MultiDisenchant": ("Take apart", "Keep"), "Rune.Sacrifice": ("Use up", "Keep"),
          "Rune.Reset": ("Reset", "Keep")}
TYPES = {
    "GemConfirmation": ["Dungeon.Death", "Dungeon.HeroesFull", "GuildBoss.Death", "BuyEventEntry", "Maze.Reset", "MazeShop.RefreshGems",
                        "LootTicketsRequired", "LootTicketsRequiredFirst"],
    "EnergyConfirmation": ["EnergyRequired", "EnergyRequiredFirst"],
    "YesNo": ["Shop.Buy", "NotEnoughGemsBattle"],
    "YesNoCancel": ["AskForRating", "NotEnoughGems", "GuildBossEnergyRequired", "PvPEnergyRequired"],
    "Timed": ["Achievement.Completed", "Achievement.Progress", "DailyQuest.Completed", "DailyQuest.Progress", "CopyToClipboard", "Friends.Invite.Success"],
}

# What an info button says.
INFOS = """\
Ability.Description: {0}
ActorStatus.Cursed.Immune: Can't be cursed.
ActorStatus.ExtraInfo1: {0} {1}, {2} turns
ActorStatus.ExtraInfo2: {0} {1} turns
ActorStatus.Frozen.Immune: Can't be frozen.
ActorStatus.Poisoned.Immune: Can't be poisoned.
ActorStatus.Stunned.Immune: Can't be stunned.
AlchemicalStoneUsed: Draws bonuses of a rune anew
AreaLocked: First finish {0}.
AwakenSkill.ComingSoon: A skill will soon sleep here.
AwakenSkill.Info: {0}: {1}
AwakenSkill.Locked: Opens when the hero has {1}★.
ChaosEnergy: Titan's Breath, for fights with the titan
Chest: Full of promises
ChestSlot: A victory can put a chest here.
ComboHeroCard: The combo needs this hero in the party.
ComboSkill: Several heroes strike as one.
Difficulty.Hell: First finish the way before.
Difficulty.Hell.ComingSoon: Soon
Difficulty.Nightmare: First finish the way before.
Difficulty.Nightmare.ComingSoon: Soon
DungeonInfo.Monster: {0}: {1}
DynamicEventCurrencyInfo: From chests and quests
DynamicEventCurrencyUsed: For the event: {0}
DynamicEventCustomInfo: {0}
DynamicEventGemInfo: Costs gems
Energy: Opens dungeons, and comes back with time.
Events.ComingSoon: Soon
Events.Unlock: From level {0}
EvolveCurrencyUsed: Moondust, for heroes who evolve
FriendSkill.Unavailable: Only friends lend it: {0}
Gems: Buy nearly everything.
GemsUsed: Gems, which buy nearly everything
Gold: Pays for runes, potions and training.
GoldUsed: Gold, for runes, potions and training
GrandKey: Keys, of which ten open a grand chest
Guild.FuseRequest: {0}
GuildBoss.NoSeason: The titan sleeps.
GuildBoss.Unlock: You have to go further to meet the titan.
GuildPointsUsed: Guild points, for the guild's shop
HeroAbility: {0}
HeroAbilityDefault: Grows with scrolls.
HeroAlignment: {0}
HeroPiece.Random: Hero pieces: {0}
HeroPiece.Random.Element: Hero pieces: {0}, {1}
HeroPiece.RandomElement: Hero pieces: {0}, {1}
HeroPiece.Specific: Pieces: {0}
HeroPiece.Universal: {0} pieces, which fit every hero of that rarity
HeroSmallInfo: {0}, {1}
Honor: Calls heroes.
HonorSummon: An honor summon: it calls a hero
HonorUsed: Honor, for summons
LootTicketsUsed: Loot tickets: the loot without the way
Events.Day: {0}: {1}
Maze.ComingSoon: Soon
Maze.Leaderboard.Progress: Since {0}.{1}.{2}, {3} h {4} min
Maze.GuildReward: Wings of the maze explored:{0}
Maze.ReviveRequest: Give potions, heal a hero.
Maze.Unlock: From level {0}
MazePointsUsed: Maze points, for the shop of the maze
PartySize: What the heroes of a party may cost together.
PlayerEnergy: Energy, which opens dungeons
PlayerLevel: {0} of {1} experience points. Your id is {2}.
PlayerInfo.Fort: A higher fort makes its defenders stronger.
PortalKeysUsed: Keys, which open portals
PremiumEvolveCurrencyUsed: Stardust, for the highest forms
PvP.ComingSoon: Soon
PvP.TraitBoost: {0}: +{1}%
PvP.Unlock: From level {0}
PvP.WinStreak: Victories in a row make your party stronger.
PvPEnergy: Arena passes, for raids
PvpPointsUsed: Arena points, for the arena's shop
RareSummon: A rare summon: it calls a hero with three stars or more
Rune.UpgradeCost.RuneShard: From runes taken apart
Rune.UpgradeCost.SoulShard: From runes taken apart
RuneEssence: {0}: {1}
RuneEssenceUsed: Rune essence, for new runes
RuneShards: From runes taken apart
RuneShardsUsed: Rune shards, for stronger runes
RuneSymbol: Sign of the {0}
RuneSymbolUsed: Rune signs, for new runes
Runes: A rune, which makes a hero stronger
Scrolls: Scrolls, which teach heroes their skills
SelectRuneSetTip: First choose a set.
Skill.UnknownFailure: {0}
SoulShards: From runes taken apart
SoulShardsUsed: Soul shards, for stronger runes
SpiritualStoneUsed: Gives a rune new small bonuses
SuperiorHero.ComingSoon: Nobody knows this face.
SuperiorHeroes.Unlock: From level {0}
VideoAd.VideoAvailableIn: The next one in {0}
VideoAd.VideoNotAvailable: None today
"""
# Why a charged ability can't be used.
SKILL_STATES = """\
Cursed: The curse must go first.
Frozen: The ice must melt first.
Stunned: Everything is still spinning.
NotAllHeroesReady: The others are still charging.
CannotManipulateCardsBeforeDeal: Deal first.
Already21: The hand is perfect.
AlreadyUsedThisTurn: Once in a turn.
"""
# What only monsters do.
SPECIAL_SKILLS = """\
Stun: Its blows stun.
Enrage: Gets furious when it is hurt.
Freeze: Its blows freeze.
Curse: Its blows curse.
DrainLife: Steals the health that it takes.
Regeneration: Heals a little every turn.
Poison: Its blows poison the party.
Corrupt: Its blows corrupt the party.
Burn: Its blows set the party on fire.
"""
# What the stats do whose names don't say it.
STATS = dict(lines("""\
Piercing: Blows ignore a larger part of the defence.
Reflect: More often, the hero strikes back with a part of the blow.
Destroy: More often, a blow also destroys a part of the health that is left.
Leech: More often, a blow also heals the party by a part of its damage.
"""))
BEATS = {"Fire": "Nature", "Nature": "Water", "Water": "Fire", "Light": "Dark", "Dark": "Light"}

DEVICE = """\
activation1: Your heroes ask for you.
activation2: Something stirs in the dungeon.
bossEnergyFull: The titan is waiting.
bossEventComplete: The titan sleeps, and left something.
chestUnlocked: A chest has opened.
dailyQuests: New quests for a new day.
dailyRewardAvailable: Today's reward is here.
energyFull: Your heroes are ready to go.
forgotChestUnlock: No chest is being opened.
freeChestAvailable: A free chest is waiting.
gemsAvailable: Your tree bears gems.
"""


# What the declining button says where "No" says too little.
DECLINED = {"NotEnoughGems": "To the shop", "GuildBossEnergyRequired": "To the shop", "PvPEnergyRequired": "To the shop",
            "NotEnoughGemsBattle": "Not now", "Dungeon.Death": "Give up", "Dungeon.HeroesFull": "My heroes", "GuildBoss.Death": "Give up", "Shop.Buy": "Not now"}

# The heading of a dialog: its own, or what it is about, by the first word of its id.
TITLES = dict(lines("""\
Achievement.Completed: Done!
Achievement.Progress: Progress
DailyQuest.Completed: Done!
DailyQuest.Progress: Progress
Dungeon.Death: The party has fallen
Friends.Invite: A new friend?
GivingUpDungeon.Closing: Close the game?
Guild.Leave: Leave the guild?
GuildBoss.Appear: The titan is back
GuildBoss.Death: The party has fallen
GuildBoss.GuildRewards: The titan sleeps
Hero.Favorited: Favourite
Rune.Bind: Put it on?
Rune.Disenchant: Take it apart?
Rune.DisenchantResult: Taken apart
Rune.MultiDisenchant: Take them apart?
Rune.Reset: Reset
Rune.Sacrifice: Use the rune up?
Rune.Unbind: Take it off?
Rune_DestroyAttachedWarning: It is worn
Rune_ReplaceExistingWarning: The place is taken
"""))
THEMES = dict(lines("""\
AskForFeedback: Your opinion
AskForRating: Your opinion
AskForRatingConfirm: How nice!
Awaken: Dreams
AwakenSkill: Dreams
BuyEventEntry: One more run
Chest: Chests
ChestSlotsFull: Chests
ChestSlotsFullPvP: Chests
ContinueExistingGame: Welcome back
CopyToClipboard: Copied
DailyReward: Daily gifts
Default: By the way
Difficulty: The way
Dungeon: Before you go
DynamicEvent: Buy it?
EnergyRequired: Energy
EnergyRequiredFirst: Energy
Events: Portals
Evolve: Evolving
ExceedPartyCost: The party
Follow: Friends
FriendSkill: Friends
Friends: Friends
Fusion: Training
GivingUpDungeon: Give up?
Guild: The guild
GuildBoss: The titan
GuildBossEnergyRequired: The titan
Hero: Heroes
HeroPieces: Not enough
IncreaseHeroLimit: More room
Item: Potions
LevelUp: Level up!
Liveops: News
LootTicketsRequired: Loot tickets
LootTicketsRequiredFirst: Loot tickets
MaxSkillLevel: Skills
Maze: The maze
MazeParty: The maze
MazeShop: The maze's shop
NameNotValid: Your name
Party: The party
PartyFull: The party
Portal: Portals
PvP: The arena
PvPEnergyRequired: The arena
PvPParty: The arena
PvPShop: The arena's shop
ResetHeroFilters: Filters
Resources: For you
Rewards: For you
Rune: Runes
Sacrifice: A farewell?
SellHeroes: Sell them?
Server: The connection
Settings: Language
Shop: The shop
SocialSignedOut: Game account
Summon: Summon
SuperiorHeroes: The altar
Tinkerer: The workshop
Top: For you
Tutorial: One after the other
VideoAd: A short film
"""))


def title(id):
    missing = re.search("NotEnough(?!Heroes|Sacrifices$)(Gems|Gold|Honor|Scrolls|Shards)?", id)          # those still have to be chosen
    if missing:
        return f"Not enough {(missing[1] or '').lower()}".strip()
    return TITLES.get(id) or THEMES[re.split("[._]", id)[0]]


def dialogs():
    type_of = {id: type for type, ids in TYPES.items() for id in ids}
    for list, usual in ((QUESTIONS, "YesNo"), (NOTICES, "Ok"), (OWN_TEMPLATES, "Ok")):
        for id, said in lines(list):
            type = type_of.get(id, usual)
            own = id if list is OWN_TEMPLATES else OWN_LOOKS.get(id, "Loss" if id in LOSSES else "Note" if type == "Timed" else None)
            row("Notifications", Id=id, NotificationPosition="Top" if type == "Timed" else "Middle", NotificationType=type, NotificationHide="Both",
                HasCustomPrefab=bool(own), CustomPrefabId=own or "", DialogLayer=type != "Timed", EnableBlur=type != "Timed",
                ForceBackButton=type == "Ok")
            named("notification", id, title(id), said)
            text(f"notification.{id}.title", title(id))
            agreed, declined = LOSSES.get(id, ("Not now" if id == "Shop.Offer.Info" else "Yes" if usual == "YesNo" else "OK", DECLINED.get(id, "No")))
            text(f"notification.{id}.yeslabel", agreed)
            text(f"notification.{id}.nolabel", declined)


def info(id, said, **more):
    row("Infos", Id=id, InfoPosition="Automatic", **more)
    text(f"info.{id}.desc", said)


def infos():
    for id, said in lines(INFOS):
        info(id, said)
    for state, reason in lines(SKILL_STATES):
        info(f"Skill.{state}", reason)
    for skill, said in lines(SPECIAL_SKILLS):
        info(f"SpecialSkills.{skill}", said)
    for status, what in STATUSES.items():
        info(f"ActorStatus.{status}", f"{what[0].upper()}{what[1:]}.")
    for set in tables["RuneSets"]:
        stat, explained = texts[f"stat.{set['Id']}".lower()].lower(), STATS.get(set["Id"], "")
        for part in ("Bonus", "SecondaryBonus"):
            info(f"Rune.{part}.{set['Id']}", explained or f"Raises {stat}.")
        info(f"Rune.RuneSet.{set['Id']}", f"{set['RunesRequired']} of them on one hero raise {stat}. {explained}".strip())
    for craft in ("Low", "Mid", "High"):
        info(f"Rune.CraftChances.{craft}", "{0}", HasCustomPrefab=True)
    for element in ELEMENTS:
        fears = next(other for other, beaten in BEATS.items() if beaten == element)
        info(f"Element.{element}", f"Beats {BEATS[element].lower()} and fears {fears.lower()}.")
    for trait in tables["Traits"]:
        info(f"Traits.{trait['Id']}", texts[f"trait.{trait['Id']}.desc".lower()])
    for item in tables["Items"]:
        info(f"Potions {item['Id']}", "Drink it in battle")


def device():
    for id, said in lines(DEVICE):
        row("LocalNotifications", Id=id, Title="Your heroes", Body=said, Prio=1)
        text(f"localnotification.{id}.title", "Your heroes")
        text(f"localnotification.{id}.body", said)


def build():
    for part in (dialogs, infos, device):
        part()
