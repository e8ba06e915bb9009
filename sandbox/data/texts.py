"""Dialogs, hints and the story that the tutorial tells."""
import re
from pathlib import Path

from rows import named, row, single, text

# What the game asks. {0}, {1} … are filled by the rules.
QUESTIONS = {
    "NotEnoughGems": "This costs {0} gems and you have {1}. Shall we visit the shop?", "Shop.Confirm": "Spend {0} gems?",
    "NotEnoughGemsBattle": "This costs {0} gems and you have {1}. Buy some more?", "Shop.PartySize.Renew": "The banner is worn out. Raise a new one for {0} days?",
    "Shop.ChestTimer.Renew": "The oil is used up. Buy more for {0} days?",
    "Dungeon.NoEventEntriesLeft.Buy": "All runs of today are used. Buy one more for {0} gems?", "Dungeon.NoItems": "Nobody carries a draught. Go in anyway?",
    "Dungeon.NoReinforcement": "No friend comes along. Go in anyway?", "Dungeon.MazePartyLock": "The party can't be changed until the maze ends. Go in?",
    "Dungeon.Death": "The party has fallen. Rise again for {0} gems?", "GuildBoss.Death": "The titan was stronger. Rise again for {0} gems?",
    "IncreaseHeroLimit": "Make room for more heroes for {0} gems?", "Rune_ReplaceExistingWarning": "The old rune will break. Go on?",
    "Rune_DestroyAttachedWarning": "A hero wears this rune. Break it all the same?", "Rune.Bind": "Bind this rune to the hero?", "Rune.Unbind": "Remove the rune for {0} gold?",
    "Rune.Disenchant": "Break this rune into shards?", "Rune.MultiDisenchant": "Break these runes into shards?", "SellHeroes.ContainsPartyHeroes": "Some of them fight in your parties. Sell them anyway?",
    "Friends.Remove": "Say farewell to {0}?", "Friends.Deny": "Turn {0} down?", "Friends.CancelInvite": "Take the invitation to {0} back?", "Guild.Leave": "Leave your guild?",
    "Guild.Kick": "Send {0} away?", "Guild.Promote": "Make {0} a leader?", "Guild.Demote": "Make {0} a member again?", "Guild.FuseRequest.LargeDonation": "That is more than was asked for. Give it all?",
    "GivingUpDungeon.Maze": "Who leaves now loses this floor. Leave?", "DailyReward.ExtraConfirmation": "Take one more reward for {0} gems?", "ContinueExistingGame": "A game of yours was found: {0}. Go on with it?",
    "Fusion.SacrificeIsAwakenMaterial": "One of them could awaken a hero. Go on?", "Maze.ReviveDonate.ItemsEquipped": "These draughts are packed for battle. Give them anyway?",
    "DynamicEvent.Shop.Confirmation": "Buy this for {0} points?", "DynamicEvent.GemShop.Confirmation": "Buy this for {0} gems?",
}
# What it tells.
NOTICES = {
    "NotEnoughGold": "You don't have the gold for this.", "NotEnoughHonor": "This costs {0} honor and you have {1}.", "NotEnoughScrolls": "You need more {0}.",
    "NotEnoughGuildPoints": "This costs {0} guild points and you have {1}.", "NotEnoughPvPPoints": "This costs {0} arena points and you have {1}.", "NotEnoughEventPoints": "You need more event points.",
    "NotEnoughRuneStones": "You have no such stone left.", "NotEnoughRuneEssence": "You need more essence.", "NotEnoughRuneSymbols": "You need more symbols.",
    "EnergyRequired": "This way costs {0} energy. It comes back with time, or at once for gems.", "EnergyRequiredFirst": "This way costs {0} energy. Rest a little, or refill it.",
    "GuildBossEnergyRequired": "The titan wants {0} of your breath.", "PvPEnergyRequired": "The arena asks for a pass.", "LootTicketsRequired": "You need a loot ticket.", "LootTicketsRequiredFirst": "You need a loot ticket.",
    "Shop.PurchaseFailed": "The purchase failed: {0}", "Shop.UnclaimedPurchases": "A purchase is waiting for you.", "Shop.UnclaimedPurchases2": "Your purchase has arrived.",
    "Shop.DailyGems.First": "Your first {0} gems!", "Shop.DailyGems.Last": "The last {0} gems of this tree.", "Shop.PartySize": "Your parties may grow.", "Shop.PartySize.End": "The banner is worn out.",
    "Shop.DailyGems": "Your tree bears {0} gems today.", "Shop.ChestTimer": "Chests open faster now.", "Shop.ChestTimer.End": "The oil is used up.",
    "Party.Empty": "A party needs at least one hero.", "Party.Empty.Battle": "A party needs at least one hero.", "Party.NoLeader": "Somebody must lead.", "Party.NoLeader.Battle": "Somebody must lead.",
    "Party.TooLarge": "This party costs {0}, and you can lead {1}.", "Party.TooLarge.Battle": "This party costs {0}, and you can lead {1}.", "Party.MaxParties": "You can't lead more parties.", "PartyFull": "No place is free.",
    "ExceedPartyCost": "This party would cost {0}, and you can lead {1}.", "PvPParty.Empty.Battle": "Choose who fights in the arena.", "PvPParty.NoLeader.Battle": "Somebody must lead in the arena.",
    "PvPParty.TooLarge.Battle": "The arena lets fewer in.", "Dungeon.NoEventEntriesLeft": "All runs of today are used.", "Dungeon.HeroesFull": "You have no room for more heroes.", "Dungeon.PartyEmpty": "A party needs at least one hero.",
    "Chest.NotEnoughKeys": "Collect {0} keys for this chest.", "Chest.NotEnoughStars": "Collect {0} stars on the map for this chest.", "Chest.NoFreeChests": "The next one is being packed.",
    "Summon.NotEnoughCurrency": "You can't pay for this call.", "Evolve_HeroLevelInsufficient": "Only a hero of the highest level can evolve.", "Evolve_HeroNot_Evolvable": "This is the hero's last form.",
    "Evolve_NotEnoughGold": "You need {0} more gold.", "Evolve_NotEnoughCurrency": "You need {0} more moondust.", "Evolve_NotEnoughPremiumCurrency": "You need {0} more stardust.",
    "Evolve.PartySizeLimitWarning": "The new form may not fit into its parties.", "Evolve.PartySizeLimitWarningNoHeroes": "The new form will not fit into its party.", "Evolve.MazePartySizeLimitWarning": "The new form will not fit into the maze party.",
    "Fusion_NotEnoughHeroes": "Choose who gives the power.", "Fusion_NotEnoughGold": "You need {0} more gold.", "Fusion_NoTargetHero": "Choose who gets the power.", "Fusion_MaxLevel": "This hero knows everything.",
    "Fusion.MaxSacrifices": "No more than {0} at once.", "Awaken.InvalidSacrifice": "This one can't help.", "Awaken.NoSacrifice": "Somebody must give their dreams.", "Awaken.SacrificeNotOwned": "You have no such hero.",
    "Awaken.Reinforce.TooHighRank": "The skill is too strong for this.", "Awaken.Reinforce.Empty": "There is nothing to reinforce.", "Awaken.Convert.Empty": "There is nothing to change.", "AwakenSkill.Locked": "Awakes with {0} stars.",
    "AwakenSkill.ComingSoon": "Still asleep.", "Rune_Upgrade_Success": "The rune shines brighter.", "Rune_Upgrade_Failed": "It cracked, but it held.", "Rune_Upgrade_NotEnoughShards": "This takes {0} {1} shards.",
    "Rune.DisenchantResult": "You got {0} shards.", "Rune.ModificationLimit": "The rune can't bear more.", "MaxSkillLevel": "There is nothing left to learn.", "Tinkerer.Items.NotEnoughMaterials": "Ingredients are missing.",
    "Tinkerer.Scrolls.NotEnoughMaterials": "Scrolls are missing.", "SuperiorHeroes.InvalidSacrifices": "These heroes are not the right ones.",
    "SuperiorHeroes.NotActive": "Nobody has seen this hero yet.", "SuperiorHeroes.NotEnoughSacrifices.Specific": "It takes {0} of {1}, and you chose {2}.",
    "SuperiorHeroes.NotEnoughSacrifices.Random": "It takes {0} {1} heroes, and you chose {2}.", "SuperiorHeroes.NotEnoughSacrifices.Element": "It takes {0} {1} {2} heroes, and you chose {3}.",
    "NotEnoughEvolveCurrency": "You need more moondust.", "NotEnoughPremiumEvolveCurrency": "You need more stardust.", "NotEnoughShards": "You need more shards.",
    "NotEnoughHeroPieces": "{0} takes {1} pieces, and you have {2}.", "NotEnoughRandomHeroPieces": "This takes {1} {0} pieces, and you have {2}.",
    "NotEnoughRandomElementHeroPieces": "This takes {2} {0} {1} pieces, and you have {3}.", "Summon_MaximumHeroes": "You have no room for more heroes.", "NameNotValid": "This name can't be used.", "HeroPieces.NotEnough": "You need more pieces.",
    "Friends.Full": "Your list of friends is full.", "Friends.Invite": "Invitation for {0}", "Friends.Invite.Success": "{0} will hear of it.", "Friends.Invite.Error": "The pigeon came back with the letter.",
    "Friends.Invited.FullSelf": "Your list of friends is full.", "Friends.Accept.Error": "The pigeon got lost.", "FriendSkill.Unavailable": "Only friends lend their skill.", "Follow.Success": "You follow {0} now.", "Follow.Limit": "You follow enough people.",
    "PvPShop.SeasonLimit.Hero": "Sold out until the next season.", "PvP.Unlock": "The arena opens its gates.", "PvP.LeagueUnlockRewards": "A new league!", "PvP.SeasonEndBattleTimeLimit": "The season is about to end.",
    "PvP.BattleEnterFailed.Timeout": "The opponent did not come.", "GuildBoss.Appear": "The titan stirs again.", "GuildBoss.Hiding": "The titan hides.", "GuildBoss.Unlock": "A titan walks the land.", "GuildBoss.GuildRewards": "Your guild earned this.",
    "Guild.Join.Success": "Welcome to {0}!", "Guild.Request.Success": "The guild will read your letter.", "Guild.Request.TryAgain": "Try again later.", "Guild.Info.NoPublicGuildState": "Nobody knows this guild.",
    "Maze.EndingOrEnded": "The maze is closing.", "Maze.EndBattleTimeLimit": "There is no time left for another fight.", "Maze.ProcessingStart": "The mirrors are still moving.", "Maze.NoActiveMaze": "There is no maze now.",
    "Maze.Dungeon.MazeEnded": "The maze has closed.", "Maze.GuildRewardReceived": "Your guild earned {0}.", "Maze.ReviveDonationReceived": "{0} helps your heroes.", "Maze.ReviveDonationReceivedCompleted": "Your heroes stand again.",
    "Maze.RequestRevive.Sending": "Asking for help …", "Maze.RequestRevive.NotGuildMember": "Only guild members get help.", "Maze.RequestRevive.NotAllowed": "Not yet.", "MazeParty.Locked": "This party is locked.",
    "MazeParty.DeadHeroes": "Somebody in this party has fallen.", "MazeShop.BoughtHero": "Welcome, {0}!", "MazeShop.BoughtHeroPieces": "You got pieces of {0}.", "Achievement.Completed": "{0}", "Achievement.Progress": "{0}",
    "DailyQuest.Completed": "{0}", "DailyQuest.Progress": "{0}", "Rewards": "You received", "Resources": "You received", "Server.Shutdown": "The servers rest for a while.", "Server.IdleDisconnect": "You were away for long.",
    "Events.Unlock": "Events are open!", "Events.ComingSoon": "Soon.", "Difficulty.Nightmare": "The same way, but it dreams badly.", "Difficulty.Hell": "The same way, but it burns.", "SocialSignedOut": "You are signed out.",
    "CopyToClipboard": "Copied.", "Hero.Favorited": "This hero is a favourite.", "Default": "{0}",
    **{f"Guild.{name}": said for name, said in {
        "ApproveRequest.AlreadyMember": "They are in already.", "ApproveRequest.GuildFull": "The guild is full.", "ApproveRequest.InAnotherGuild": "They joined another guild.", "ApproveRequest.RequestExpired": "The request is too old.",
        "DenyRequest.AlreadyMember": "They are in already.", "DenyRequest.RequestExpired": "The request is too old.", "FuseRequest": "Ask the guild for help", "FuseRequest.AlreadyCompleted": "All help has come.",
        "FuseRequest.AlreadyDonated": "You helped already.", "Join.AlreadyMember": "You are in already.", "Join.GuildFull": "The guild is full.", "Join.GuildNotOpen": "The guild asks for a letter.",
        "Join.RequiredRankNotMet": "Come back when you are stronger.", "NotLeader": "Only leaders may do this.", "Promote.AlreadyLeader": "They lead already.", "Promote.TooManyLeaders": "Too many cooks.",
        "Demote.TargetNotLeader": "They don't lead.", "Request.AlreadyInGuild": "You are in a guild.", "Request.AlreadyMember": "You are in already.", "Request.EmptyId": "Which guild?", "Request.EmptyMessage": "Write a few words.",
        "Request.GuildFull": "The guild is full.", "Request.JoinRequestsNotAllowed": "The guild reads no letters.", "Request.RequestAlreadySent": "Your letter is there.", "Request.RequiredRankNotMet": "Come back when you are stronger."}.items()},
}
TYPES = {"NotEnoughGems": "GemConfirmation", "Dungeon.Death": "GemConfirmation", "GuildBoss.Death": "GemConfirmation", "EnergyRequired": "EnergyConfirmation", "EnergyRequiredFirst": "EnergyConfirmation",
         "Achievement.Completed": "Timed", "Achievement.Progress": "Timed", "DailyQuest.Completed": "Timed", "DailyQuest.Progress": "Timed", "CopyToClipboard": "Timed"}


def title(id):
    words = re.findall(r"[A-Z]+(?=[A-Z][a-z])|[A-Z][a-z]*|\d+", id.split(".")[-1].split("_")[-1])
    return " ".join(words).capitalize() or id


def notifications():
    for list, usual in ((QUESTIONS, "YesNo"), (NOTICES, "Ok")):
        for id, said in list.items():
            type = TYPES.get(id, usual)
            row("Notifications", Id=id, NotificationPosition="Top" if type == "Timed" else "Middle", NotificationType=type, Duration=3000 if type == "Timed" else 0,
                NotificationHide="Both", DialogLayer=type != "Timed", EnableBlur=type != "Timed")
            named("notification", id, title(id), said)
            text(f"notification.{id}.title", title(id))
            text(f"notification.{id}.yeslabel", "Yes" if usual == "YesNo" else "OK")
            text(f"notification.{id}.nolabel", "No")
    for id, (heading, body) in {
            "energyFull": ("Rested", "Your heroes are ready to go."), "bossEnergyFull": ("The giant waits", "Your heroes can face him again."),
            "bossEventComplete": ("The giant has gone", "See what your guild has won."), "freeChestAvailable": ("A chest", "A free chest is waiting."),
            "chestUnlocked": ("Click!", "A chest has opened."), "forgotChestUnlock": ("Locked", "Nobody works on your chests."),
            "dailyQuests": ("New tasks", "The quests of the day are there."), "gemsAvailable": ("Gems", "Your gems of the day are there."),
            "dailyRewardAvailable": ("A gift", "Today's reward is waiting."), "activation1": ("It is quiet here", "Your heroes ask for you."),
            "activation2": ("Do you hear it?", "Something stirs in the dungeon.")}.items():
        row("LocalNotifications", Id=id, Title=heading, Body=body, Prio=1)
        text(f"localnotification.{id}.title", heading)
        text(f"localnotification.{id}.body", body)


def hints():
    for id, said in {"Hand21": "A hand of exactly 21 strikes twice as hard.", "Overdraw": "Over 21 your heroes stumble: stop in time.", "Elements": "Cards of a hero's element make that hero stronger.",
                     "Water": "Water beats fire, fire beats nature, nature beats water.", "Friends": "A friend's leader fights at your side."}.items():
        row("Tips", Id=id)
        text(f"tip.{id}.desc", said)
        text(f"tip.{id}", said)
    for id in ("Energy", "Gold", "Gems", "Honor", "PartySize"):
        row("Infos", Id=id, InfoPosition="Automatic")
        named("info", id, title(id), "It never seems to be enough.")
        text(f"info.{id}.title", title(id))


def story():
    slides = {"tutorial1Room1": "Draw cards and come close to 21. Then strike!", "tutorial1Room2": "Two at once. Your heroes hit all that stand in front of them.",
              "tutorial2Room1": "Over 21 nobody strikes. Stop in time!", "tutorial2Room2": "Full energy? Tap a hero to use a skill."}
    for id, said in slides.items():
        row("TutorialSlides", Id=id, PrefabId="TutorialSlide", DialoguePrefab="Dialogue", DialogueCharacter="Small", Expression="Happy", ActivationType="OKButton", CustomTrigger=True)
        named("tutorialslide", id, "", said)
        text(f"tutorialslide.{id}", said)
    single("TutorialGlobals", TutorialDungeonIds=["tutorial1", "tutorial2"], TutorialReward=100, TutorialDeck=[8, 10, 3, 9, 2, 10, 7, 4, 10, 1, 6, 5, 10, 6, 9, 7, 5, 8, 10, 2], RunesUnlockRank=5, EventsUnlockRank=3,
           FuseTutorialHeroIds=["hero5", "hero5"], PvpUnlockRank=8, SuperiorHeroesUnlockRank=20, LiveopsUnlockDungeon="dung3", AdvancedSettingsUnlockRank=5, DynamicEventsUnlockRank=5,
           DailyQuestsUnlockRank=4, HeroAlignmentUnlockRank=10)


def words():
    said = {
        "abbreviation.level": "Lv", "battle.attacking": "Attacking", "battle.attacksin": "Attacks in {0}", "battle.casting": "Casting", "battle.counterattack": "Counter!", "battle.critical_damage": "Critical!",
        "battle.dodged_hit": "Dodged", "battle.effect.burn": "Burning", "battle.effect.corrupt": "Corrupted", "battle.effect.poison": "Poisoned", "battle.effect.shield": "Shield",
        "loading.loading": "Loading …", "loading.validatingbattle": "Counting the cards …", "heroinfo.nocomboskill.description": "This hero fights alone.", "heroinfo.noleaderskill.description": "This hero leads nobody.",
        "heroinfo.noskill.description": "This hero has no skill.", "heroinfo.noskill.name": "No skill", "heropiece.random": "Pieces of a hero with {0} stars", "heropiece.random.element": "Pieces of a {1} hero with {0} stars",
        "heropiece.specific": "Pieces of {0}", "heropiece.universal": "Universal pieces", "levelup.energygained": "Energy +{0}", "levelup.maxenergy": "Most energy: {0}", "levelup.maxfriends": "Most friends: {0}",
        "levelup.maxpartysize": "Party cost: {0}", "playercreation.namevalidation.empty": "Everybody has a name.", "playercreation.namevalidation.invalidstring": "Not this one, please.", "playercreation.namevalidation.valid": "A fine name!",
        "word.and": "and", "word.party": "Party", "word.mazeparty": "Maze party", "word.rank": "Rank", "word.runes": "Runes", "word.unknown": "Unknown", "word.comingsoon": "Soon",
        "abbreviation.days": "d", "abbreviation.hours": "h", "abbreviation.minutes": "m", "abbreviation.seconds": "s", "dailygems.nextin": "The next {0} are ripe in {1}."}
    for error in ("Uninitialized", "StoreDisabled", "PurchaseInProgress", "ProductsNotReceived", "ServiceUnavailable", "BillingUnavailable"):
        said[f"shop.purchase.error.{error}"] = "The merchant is away. Try again later."
    for error in ("InvalidProduct", "ItemUnavailable", "ItemNotOwned", "Developer", "Fatal", "Consume", "Unknown", "ReceiptNotAvailable", "ValidationFailed"):
        said[f"shop.purchase.error.{error}"] = "The merchant shakes his head."
    said |= {"shop.purchase.error.ItemAlreadyOwned": "You have paid already. It is on its way.", "shop.purchase.error.Canceled": "You changed your mind.",
             "shop.purchase.error.UserCanceled": "You changed your mind."}
    for key, value in said.items():
        text(key, value)


def screens():
    """The texts of screens, a file for each theme: "key: text" in each line."""
    for file in sorted((Path(__file__).parent / "texts").glob("*.txt")):
        for line in file.read_text().splitlines():
            key, said = line.split(": ", 1)
            text(key, said)


def build():
    for part in (notifications, hints, story, words, screens):
        part()
