"""Tips, and the story that the tutorial tells."""
from rows import lines, named, row, single, text

TIPS = """\
Elements: Cards of a hero's element make that hero stronger.
Friends: A friend's leader fights at your side.
Hand21: A hand of exactly 21 strikes twice as hard.
Overdraw: Over 21 your heroes stumble: stop in time.
Train: Beaten? Train your heroes, and take more of them along.
Water: Water beats fire, fire beats nature, nature beats water.
"""

# Shown by the game: once for each player, and closed by a tap.
SLIDES = """\
tutorial1Room1: Each card wakes the heroes of its colour. Come close to 21, then Strike. Over 21 nobody strikes!
tutorial1Room2: Two at once! Tap the one that you want to strike.
tutorial2Room1: Over 21 nobody strikes: stop in time! An ace is 11, or 1 when that would be too much.
Area1Done: The wood is quiet. Something behind it is not.
Area3: Out of the ice grows a tower. Yesterday it was lower.
Area4: We stand on its roof, and the stairs go on. Who builds up here?
Area4Done: The throne is empty, but the fires burn again. Tap a land and choose Nightmare!
Map5: The trail leads on, further than I can see. Off to Frostmere!
FriendInvite: Somebody lent you a hero! Make friends, and you find each other under Guild.
Fuse1: Two spirits and 5000 gold! Whoever trains with them takes their power.
GuildBossSlide01: A titan walks the land. No hero fells it alone.
Maze1: Who falls in here stays down until this maze ends or your guild heals them. Nobody is lost for good.
PortalEvents1: Three keys open a portal on the map.
PvP1: The arena opens its gates! Others want to measure themselves with you.
RuneUI: Tap a place and give me a rune: it makes me stronger.
Scrolls: Enough scrolls for a lesson! Your leader wants to learn.
Simulation1: You know this way. Send a ticket instead.
Tinkerer: Come to my workshop!
storyslide6: Emberwood has more gates. Whenever heroes join you, take them along: tap Heroes, then Change party!
supercharge1: 21! Everybody strikes, and twice as hard.
"""

OF_LEADER = dict(SpeechBubblePrefab="Left", SpeechBubbleAnchor="LeaderHero")

# Told in a room of the map when somebody first comes there: the answer to how it all began.
TALES = dict(lines("""\
dung5r3: There he lies, who came out of the smoke. He sets us on fire: heal in time!
dung8r1: A market under water, and the lamps are lit. Who buys here?
dung10r3: The lake has opened its eyes. Whom it freezes strikes no more!
dung12r1: All is made of glass here. Also what bites.
dung14r1: From this window one sees the whole valley. Somebody has watched us all the way.
dung15r3: He wears the dusk like a crown. His curse takes our skills: use them first!
dung92r3: Nobody saw who lit the fire. So let's ask Nobody: there he sits!
ndung1r1: I know this gate. But now it looks back.
ndung3r1: These trunks were hollow. Who is knocking in there?
ndung4r1: Who rings the bell? There is no bell!
ndung5r3: The drake? We saw him fall! Somebody wakes them all.
ndung6r1: The ice has healed overnight. We are expected.
ndung7r1: All lanterns are out but one. And that one comes closer.
ndung8r1: The market is open again. Better not ask what they sell.
ndung9r1: The icicles know our names now. They sing them out of tune.
ndung10r3: The lake remembers you. That is an honour, I think.
ndung12r1: Somebody has put all the splinters together again. What patience!
ndung92r3: The throne again, and this time he stands up!
hdung1r1: Worse than a nightmare? There is only one place left.
hdung92r3: This is his last fire. Put it out, and the valley can sleep.
"""))


# Nothing else can be touched until it is done. The client lets go whoever is no longer on that screen.
def only_way(template, screen, **more):
    return dict(PrefabId=f"UI/Tutorial/{template}", AllowAction=False, HighlightScreen=screen, **more)


# The first steps after the first victory: text, the next slide, and the action that ends it, if it is none of a button.
FIRST_STEPS = {
    "storyslide3": ("The road is free, but we must guard it. Choose who goes on with you!", "", None, {}),
    "PartyEdit": ("Others want to come along. Tap Change party!", "PartyEdit2", "PartyEdit", only_way("PartyEditSlide", "HeroCollection", MaxLevel=1)),
    "PartyEdit2": ("Tap them to take them along, then Party ready.", "", "PartyEditFinish", {}),
    "Name": ("Well fought! People will talk about it, so you need a name.", "", None, {}),
    "Map1": ("More heroes wait in Emberwood. Let's go on an adventure!", "Map3", "", only_way("AdventureSlide", "MainMenu")),
    "SkillReady": ("My skill is ready: tap me! Every hand that strikes charges it.", "", "SkillReady",
                   dict(Delay=1.2, PrefabId="UI/Tutorial/SkillSlide", HighlightAreas=["LeaderHero"])),  # the rules charge him for it
    "Map3": ("Emberwood, the first gate. Go in!", "", "SelectDungeon2", only_way("GateSlide", "Map", ActivationScreen="Map")),                     # its first dungeon is chosen already
}
# Lessons that the leader gets: after the slide a hand leads to him, and he says the rest.
LESSONS = {"Fuse1": "Tap me, then Train!", "Scrolls": "Tap me, then open Skills!"}
# Numbers of cards: the first hand is 5 + 6 and becomes 21, the next ones are good without it.
FIRST_CARDS = [5, 26, 20, 39, 50, 8, 10, 17, 30, 48, 36, 9, 19]
REPEATED = {"storyslide3", "Name", "Map1"}                                  # who leaves the game before them must see them again

MANNERS = {
    "Area1Done": dict(NextSlideId="Map5"),
    "RuneUI": OF_LEADER, "storyslide6": dict(Blurred=True), "PvP1": dict(Expression="Wink"),
    "tutorial1Room2": dict(ActivationType="GameAction", ActivationId="TargetMonster", AllowAction=True),
    "tutorial2Room1": dict(Expression="Grim"), "supercharge1": dict(Expression="Joy"),
    "Fuse1": dict(Delay=1.2),                                               # after the chest has landed
}


def slide(id, said, **more):
    row("TutorialSlides", **dict(dict(Id=id, PrefabId="UI/Tutorial/TutorialSlide", DialoguePrefab="Menu/Dialogue/DialoguePrefabDialogue", DialogueCharacter="Small",
                                      Expression="Happy", ActivationType="OKButton", CustomTrigger=True), **more))
    named("tutorialslide", id, "", said)
    text(f"tutorialslide.{id}", said)


def slides():
    for id, said in lines(SLIDES):
        slide(id, said, **MANNERS.get(id, {}), **(dict(NextSlideId=f"{id}Way") if id in LESSONS else {}))
    for id, said in LESSONS.items():
        slide(f"{id}Way", "", ActivationType="GameAction", ActivationId="GoToHeroCollection", DialoguePrefab="", NextSlideId=f"{id}Leader",
              **only_way("HeroesSlide", "MainMenuNavigation"))
        slide(f"{id}Leader", said, ActivationType="GameAction", SpeechBubblePrefab="Left", SpeechBubbleAnchor="PartyLeader",
              **only_way("TutorialSlide", "HeroCollection", Delay=0.5))     # while the page still comes
    for room, said in TALES.items():
        slide(room, said, Expression="Worried")
    for id, (said, next, action, more) in FIRST_STEPS.items():
        ends = {} if action is None else dict(ActivationType="GameAction", ActivationId=action, AllowAction=True)
        slide(id, said, NextSlideId=next, CustomTrigger=id not in REPEATED, **{**ends, **more})


def build():
    for id, said in lines(TIPS):
        row("Tips", Id=id)
        text(f"tip.{id}.desc", said)
        text(f"tip.{id}", said)
    slides()
    single("TutorialGlobals", TutorialDungeonIds=["tutorial1", "tutorial2"], TutorialReward=100, TutorialDeck=FIRST_CARDS, RunesUnlockRank=5, EventsUnlockRank=3,
           FuseTutorialHeroIds=["hero5", "hero5"], PvpUnlockRank=8, SuperiorHeroesUnlockRank=11, LiveopsUnlockDungeon="dung3", AdvancedSettingsUnlockRank=5, DynamicEventsUnlockRank=7,
           DailyQuestsUnlockRank=4, HeroAlignmentUnlockRank=10)
