// A duel by simple rules of its own: cards wake the heroes of their element, and the nearer to 21, the harder they strike.
#include "client/ui/widgets/progress_bar.h"
#include "engine/foundation/hand.h"
#include "platform/content/animator.h"
#include "platform/content/content.h"
#include "platform/draw/corridor.h"
#include "platform/ui/button.h"
#include "platform/ui/screen.h"
#include "tools/samples/samples.h"

#include <cstring>
#include <random>

namespace Qor::Samples {

using namespace Platform;
using Engine::Card;
using Engine::Elements;
using Engine::Hand;

// The last character of a name is a digit that belongs to the portrait's name. AddHeroes cuts it
// off for the player, so Alder1 is shown as Alder, and a name without a digit would lose a letter.
struct SampleHero {
    const char* Name;
    Engine::Elements Element;
    int Strength;
};
static constexpr SampleHero party[] = {
    {"Alder1", Elements::Light, 14}, {"Nerissa3", Elements::Water, 18}, {"Fenna2", Elements::Nature, 16}, {"Torvin2", Elements::Fire, 23}};

// Turns is the number of rounds from one attack to the next and must be at least 1: StrikeBack
// counts down before it compares with 0, so a 0 would become -1 and bring no attack.
struct SampleMonster {
    const char* Name;
    Engine::Elements Element;
    int Health, Strength, Turns;
};
// A room with a single monster counts as a boss room and gets a larger portrait and another health
// bar. Monsters point into this table, and Play works out a room's number from its address here.
static const std::vector<std::vector<SampleMonster>> rooms{
    {{"Slime", Elements::Water, 40, 12, 2}, {"Goblin", Elements::Nature, 55, 20, 3}},
    {{"Skeleton", Elements::Light, 60, 24, 2}, {"Wraith", Elements::Dark, 80, 30, 3}, {"Imp", Elements::Fire, 45, 18, 1}},
    {{"Dragon", Elements::Fire, 260, 60, 3}}};

// Start builds the scene and sets Play going, which leads from room to room and runs one Turn
// after another until the monsters or the party are beaten. The routines wait for each other, so
// the steps of a battle come strictly in order. Buttons only leave a note in choice or chosen,
// which Turn and Target read when they need it. Update runs beside all this and moves nothing but
// the cards.
class BattleSample : public Component {
public:
    void Start() override;
    void Update() override;
    // The dungeon hangs below the world's root and not below this object, so it has to be removed
    // separately.
    void OnDestroy() override {
        if (dungeon) dungeon->Destroy();
    }
private:
    struct Hero {
        const SampleHero* Row;
        Ref<Object> Look;
        bool Awake = false;
    };
    struct Monster {
        const SampleMonster* Row;
        Ref<Object> Look, Bar;
        int Health, Turns;
    };
    struct OnTable {
        Ref<Object> Look;
        float Turned = 0;                                                   // from its back to its face
    };
    enum class Choice { None, Hit, Stand };

    Object& Make(std::string_view id, std::string_view parent) { return World().The<Content>().Make(id, At(Owner(), parent)); }
    void AddDungeon();
    void AddHeroes();
    void AddMonsters(const std::vector<SampleMonster>& rows);
    void PlaceRoom();
    void Choose(Choice value) { choice = value; }
    // Turn lets the buttons answer only while it waits for a choice, not while cards fly or heroes
    // strike.
    void ShowChoices(bool shown) {
        for (auto* name : {"HitButton", "StandButton"}) At(Owner(), name).Get<Button>()->Interactable = shown;
    }
    void ShowHit(std::string_view effect, const Object& over) {
        auto& made = Make(Format("Effects/Abilities/HitEffects/{0}HitEffect", effect), "FeedbackTexts");
        // The monster stands in the dungeon but the effect lies in the flat layout, so its place
        // is converted to pixels first.
        made.SetPosition(World().The<Screen>().PixelsOf(over.Layer(), over.ToWorld({0, 10, 0})));
    }
    static void ShowTurns(const Object& bar, int turns) {
        Write(bar, "TurnsUntilAttack", Format("{0}", turns));
        At(bar, "Turns").Get<Animator>()->SetInt("Turns", turns);
    }
    void ShowHand();
    void ShowNumber(std::string_view kind, const Object& over, int number);
    void ShowHealth(int value);
    void Wake(Engine::Elements element);
    void Rest();
    Monster* Target();

    Routine Play();
    Routine Travel(float from, float to);
    Routine Turn();
    Routine Draw();
    Routine ClearCards(std::string trigger);
    Routine Strike();
    Routine StrikeBack();

    static constexpr int fullHealth = 400;
    // The fixed seed deals the same cards in every battle.
    std::mt19937 random{7};
    std::vector<Hero> heroes;
    std::vector<Monster> monsters;
    std::vector<OnTable> cards;
    Ref<Object> light21, chosen, dungeon, room;
    Ref<SpaceCamera> camera;
    Hand hand;
    Choice choice = Choice::None;
    int health = fullHealth, gold = 0;
    float roomPlace = 1;                                                    // of the party, along the dungeon
};

static constexpr float tableHeight = 0.47f;                                 // of the display
static const Vec3 eye{0, 3, 0};

void BattleSample::AddDungeon() {
    dungeon = World().Root.AddChild("Dungeon");
    // One tile more than there are rooms: the party halts in the middle of the third of four tiles
    // and still has corridor ahead.
    for (size_t i = 0; i <= rooms.size(); i++) {
        auto& tile = World().The<Content>().Make(Format("Dungeon/{0}Tile", World().The<Journey>().Element), *dungeon);
        tile.SetLocalPosition({0, 0, float(i) * Corridor::Length});
    }
    auto& eyes = dungeon->AddChild("DungeonCamera");
    eyes.SetLocalPosition(eye);
    eyes.SetLocalRotation(Quat::Looking({0, -0.12f, 1}));
    camera = eyes.Add<SpaceCamera>();
    camera->View = {{0, tableHeight}, {1, 1 - tableHeight}};
    camera->Fog = SceneSettings().FogColor;
}

// The camera walks through the dungeon, and the monsters of the next room wait at the end of its way.
Routine BattleSample::Travel(float from, float to) {
    // The way takes one second for 16 units, starting and ending gently: after a quarter of the
    // time, 0.0625 * 2.5 or about 16 % is done, after half of it 50 %. The swaying of the steps
    // fades out at both ends. The loop stops short of the end, so the last line puts the camera
    // exactly there.
    float length = (to - from) / 16;
    for (float time = 0; time < length; time += Time().Delta) {
        float part = time / length, way = part * part * (3 - 2 * part);
        camera->Owner().SetLocalPosition(eye + Vec3(0, 0.09f * std::sin(time * 9) * std::sin(part * 3.14f), from + (to - from) * way));
        co_yield Nothing;
    }
    camera->Owner().SetLocalPosition(eye + Vec3(0, 0, to));
}

void BattleSample::Start() {
    // The dungeon comes first because it brings the camera, which AddMonsters and PlaceRoom need.
    // Play comes last, when heroes, bars and buttons are ready.
    AddDungeon();
    AddHeroes();
    ShowHealth(fullHealth);
    At(Owner(), "Mana Progress Bar").Get<Client::ProgressBar>()->SetInstant(0, 21, 0);
    Write(Owner(), "GoldAmount", "0");
    OnTouch(Owner(), "HitButton", *this, [this] { Choose(Choice::Hit); });
    OnTouch(Owner(), "StandButton", *this, [this] { Choose(Choice::Stand); });
    OnTouch(Owner(), "MenuButton/Button", *this, [&world = World()] {
        // The answer holds on to the world alone, so it does not need this battle to be there
        // still.
        Ask(world, "Middle_YesNo", "Leave the battle?", "What you have found so far stays here.", [&world](auto& button) {
            if (button == "YesButton") Show(world, "Map");
        });
    });
    World().The<Screen>().Resized.Add<&BattleSample::PlaceRoom>(*this);
    Run(Play());
}

void BattleSample::AddHeroes() {
    for (auto& row : party) {
        auto& look = Make("Heroes/UILayouts/BattleHeroUILayoutPrefab", "HeroField");
        std::string element = NameOf(row.Element);
        At(look, "States/" + element).SetActive(true);
        Paint(look, "HeroPortrait", Format("{0}{1}_Portrait", element, row.Name));
        Paint(look, "Power/Element", element);
        Write(look, "Strength", Format("{0}", row.Strength));
        look.Get<Button>()->OnClick.Add(*this, [this, &row, element] {
            Ask(World(), "Middle_Ok", std::string(row.Name, std::strlen(row.Name) - 1),
                Format("Wakes when a card of {0} is drawn, and strikes with {1}.", element, row.Strength));
        });
        heroes.push_back({&row, look});
    }
}

// They stand where the camera sees them in their own size when it has arrived.
void BattleSample::PlaceRoom() {
    if (!room) return;
    room->SetSize(World().The<Screen>().CanvasSize() * Vec2(1, 1 - tableHeight));
    // Reckoned from roomPlace and not from where the camera is now, so a resize during the walk
    // leaves the monsters at its end.
    room->SetPosition(eye + Vec3(0, 0, roomPlace) + camera->Owner().Forward() * camera->CanvasDistance());
}

void BattleSample::AddMonsters(const std::vector<SampleMonster>& rows) {
    if (room) room->Destroy();
    monsters.clear();
    room = dungeon->AddChild("MonsterField");
    room->SetLayer(Layer::Heroes);
    room->SetLocalScale(Vec3(1, 1, 1) * CanvasUnit);
    room->SetRotation(camera->Owner().Rotation());
    PlaceRoom();
    // Centres the row: two monsters get the columns -0.5 and 0.5, which is 95 to the left and
    // right, and a single one gets 0.
    float column = -float(rows.size() - 1) / 2;
    for (auto& row : rows) {
        bool boss = rows.size() == 1;
        auto& look = World().The<Content>().Make("Heroes/UILayouts/BattleMonsterLargeUILayoutPrefab", *room);
        look.SetRectangle({0.5f, 0}, {0.5f, 0}, {0.5f, 0.5f}, {column++ * 190, 142}, {180, 260});
        std::string element = NameOf(row.Element);
        auto& portrait =
            World().The<Content>().Make(Format("HeroLargePortraits/{0}{1}_LargePortrait", element, row.Name), At(look, "HeroPortrait"));
        if (boss) portrait.SetLocalScale({1.5f, 1.5f, 1});
        auto& bar = World().The<Content>().Make(boss ? "Heroes/UILayouts/BossHealthBar" : "Heroes/UILayouts/HealthBar", look);
        bar.SetActive(false);
        At(bar, "Element/" + element).SetActive(true);
        bar.Get<Client::ProgressBar>()->SetInstant(float(row.Health), float(row.Health), 0);
        ShowTurns(bar, row.Turns);
        At(look, "TouchArea").Get<Button>()->OnClick.Add(*this, [this, &look] {
            // Only a wish: Target follows it while this monster lives.
            chosen = look;
            look.Get<Animator>()->SetTrigger("SpellAttack");
        });
        look.Get<Animator>()->SetTrigger("Appear");
        monsters.push_back({&row, look, bar, row.Health, row.Turns});
    }
}

// Cards glide to their places in the fan and turn over on their way.
void BattleSample::Update() {
    // Here room is the height of the card field, not the member. The exponential makes the glide
    // independent of the frame rate: a sixtieth of a second covers about 14 % of the remaining
    // way, and two half steps cover as much as one whole.
    float room = At(Owner(), "CardField").Size().Y, size = std::min(room / 210, 0.85f), part = 1 - std::exp(-9 * Time().Delta);
    for (size_t i = 0; i < cards.size(); i++) {
        auto& card = cards[i];
        if (!card.Look) continue;
        float place = float(i) - float(cards.size() - 1) / 2;
        // Up to three cards lie 150 apart, four 140 and seven 80, all times size, so that the fan
        // stays within its width. The outer ones hang lower: with four cards, place 1.5 sinks by
        // 6.75.
        Vec2 to{place * size * std::min(150.0f, 560 / float(cards.size())), -place * place * 3};
        card.Look->SetAnchoredPosition(card.Look->AnchoredPosition() + (to - card.Look->AnchoredPosition()) * part);
        card.Look->SetLocalRotation(Quat::Euler({0, 0, -place * 3}));
        // A turn takes about 0.29 seconds, just within the 0.3 that Draw waits before it wakes the
        // heroes. The width shrinks to nothing at 0.5 and grows again, and the sides are exchanged
        // there, where the card is too narrow to show it.
        card.Turned = std::min(card.Turned + Time().Delta * 3.5f, 1.0f);
        card.Look->SetLocalScale({size * std::abs(1 - 2 * card.Turned), size, 1});
        bool face = card.Turned > 0.5f;
        At(*card.Look, "BG").SetActive(!face);
        At(*card.Look, "FG").SetActive(face);
        At(*card.Look, "Info").SetActive(face);
    }
}

Routine BattleSample::Play() {
    for (auto& row : rooms) {
        ShowChoices(false);
        // The new place must be set before AddMonsters, which puts the room there. The second room
        // has index 1, so the party goes to one and a half corridor lengths, and start keeps where
        // it comes from.
        float start = std::exchange(roomPlace, float(&row - rooms.data()) * Corridor::Length + Corridor::Length / 2);
        AddMonsters(row);
        co_await Travel(start, roomPlace);
        for (auto& monster : monsters) monster.Bar->SetActive(true);
        co_yield WaitSeconds(0.3f);
        while (Target() && health > 0) co_await Turn();
        if (health <= 0) break;
    }
    auto& world = World();
    Ask(world, "Middle_Ok", health > 0 ? "Victory!" : "Defeat",
        health > 0 ? Format("Your heroes bring back {0} gold.", gold) : "Your heroes need a rest.",
        [&world](auto&) { Show(world, "Map"); });
}

Routine BattleSample::Turn() {
    hand = Hand();
    co_await Draw();
    co_await Draw();
    while (hand.BestValue() < Hand::Limit) {
        // Without this the last Hit would still stand and draw another card at once.
        Choose(Choice::None);
        ShowChoices(true);
        while (choice == Choice::None) co_yield Nothing;
        ShowChoices(false);
        if (choice == Choice::Stand) break;
        co_await Draw();
    }
    co_yield WaitSeconds(0.4f);
    if (hand.BestValue() == Hand::Limit) {
        light21 = Make("Effects/Got21OverlayEffect", "CardField");
        light21->SetSiblingIndex(1);                                        // behind the cards
        for (auto& card : cards) card.Look->Get<Animator>()->SetTrigger("Super");
        co_yield WaitSeconds(0.9f);
    }
    // A hand above the limit costs the heroes their strike, even those awake, but the monsters
    // still have their turn.
    if (hand.BestValue() > Hand::Limit) {
        co_yield WaitSeconds(0.35f);
        co_await ClearCards("Burst");
    } else {
        // Strike comes before ClearCards, which empties the hand that the damage is reckoned from.
        co_await Strike();
        co_await ClearCards("Use");
    }
    if (light21) light21->Destroy();
    Rest();
    co_await StrikeBack();
}

Routine BattleSample::Draw() {
    static constexpr Engine::Elements elements[] = {Elements::Fire, Elements::Water, Elements::Nature, Elements::Light};
    // Gives 2 to 11, each as likely as the others. 11 is the ace, which carries 1 as its second
    // value.
    int value = int(random() % 10) + 2;
    bool ace = value == 11;
    Card card(value, ace ? 1 : value, elements[random() % 4], ace ? "A" : Format("{0}", value), ace ? "1" : "");
    hand = hand.AddCard(card, false);

    auto& look = Make("GameCardLayout", "CardField");
    World().The<Content>().Make("Deck/GameCard" + card.Label, At(look, "Graphics"));
    Write(look, "Value", card.Label);
    Write(look, "AltValue", card.AltLabel);
    Paint(look, "Token", NameOf(card.Elements));
    // The card starts up on the right, and once it is in the list Update brings it to its place.
    look.SetRectangle({0.5f, 0.5f}, {0.5f, 0.5f}, {0.5f, 0.5f}, {420, 120}, {140, 196});
    cards.push_back({look});
    co_yield WaitSeconds(0.3f);
    Wake(card.Elements);
    ShowHand();
    co_yield WaitSeconds(0.2f);
}

void BattleSample::ShowHand() {
    int value = hand.BestValue();
    auto& rim = At(Owner(), "Mana Progress Bar");
    auto& clips = *rim.Get<Animator>();
    Write(rim, "Text", Format("{0}", value));
    clips.SetInt("Hand", value);
    clips.SetTrigger(value > Hand::Limit ? "Overcharge" : value == Hand::Limit ? "Supercharge" : "Idle");
    clips.SetTrigger("Change");
    // The rim is full at 21, so a hand of 24 fills it no further while the text still says 24.
    rim.Get<Client::ProgressBar>()->SetFillAmount(float(std::min(value, 21)), 21, true);
}

void BattleSample::Wake(Engine::Elements element) {
    for (auto& hero : heroes) {
        if (hero.Row->Element != element) continue;
        // A second card of the same element makes the hero bounce again but not strike twice.
        hero.Awake = true;
        hero.Look->Get<Animator>()->SetBool("HasMana", true);
        hero.Look->Get<Animator>()->SetTrigger("ManaBounce");
    }
}

void BattleSample::Rest() {
    for (auto& hero : heroes) {
        hero.Awake = false;
        hero.Look->Get<Animator>()->SetBool("HasMana", false);
    }
}

Routine BattleSample::ClearCards(std::string trigger) {
    for (auto& card : cards) card.Look->Get<Animator>()->SetTrigger(trigger);
    float length = trigger == "Use" ? 0.3f : 0.6f;
    co_yield WaitSeconds(length);
    for (auto& card : cards) card.Look->Destroy();
    cards.clear();
    hand = Hand();
    ShowHand();
}

BattleSample::Monster* BattleSample::Target() {
    Monster* first = nullptr;
    for (auto& monster : monsters) {
        // A fallen monster is passed over even when it was chosen, so the choice need not be
        // cleared. Then the first one alive is taken, and null means that the room is won.
        if (monster.Health <= 0) continue;
        if (monster.Look == chosen) return &monster;
        if (!first) first = &monster;
    }
    return first;
}

void BattleSample::ShowNumber(std::string_view kind, const Object& over, int number) {
    auto& text = Make("Effects/FeedbackEffects/FeedbackMessages/" + std::string(kind), "FeedbackTexts");
    text.Get<Text>()->SetText(Format("{0}", number));
    text.SetPosition(World().The<Screen>().PixelsOf(over.Layer(), over.ToWorld({0, 60, 0})));
}

Routine BattleSample::Strike() {
    for (auto& hero : heroes) {
        // Asked anew for each hero, since the one before may have felled the last target. The
        // pointer holds through the waits, because the list changes only between rooms.
        auto* target = Target();
        if (!hero.Awake || !target) continue;
        hero.Look->Get<Animator>()->SetTrigger("Melee");
        co_yield WaitSeconds(0.2f);
        bool full = hand.BestValue() == Hand::Limit;
        // Whole numbers, rounded down: strength 18 with a hand of 17 gives 306 / 14 = 21, and with
        // a full 21 it gives 378 / 10 = 37.
        int damage = hero.Row->Strength * hand.BestValue() / (full ? 10 : 14);
        target->Health = std::max(target->Health - damage, 0);
        target->Look->Get<Animator>()->SetTrigger(target->Health > 0 ? "TakeDamage" : "Die");
        target->Bar->Get<Client::ProgressBar>()->SetFillAmount(float(target->Health), float(target->Row->Health), true);
        ShowHit(hero.Row->Element == Elements::Water ? "Spell" : "Melee", *target->Look);
        ShowNumber(full ? "CriticalHit" : "Damage", *target->Look, damage);
        if (target->Health == 0) {
            gold += target->Row->Health * 2;
            Write(Owner(), "GoldAmount", Format("{0}", gold));
        }
        co_yield WaitSeconds(0.35f);
    }
    co_yield WaitSeconds(0.3f);
}

void BattleSample::ShowHealth(int value) {
    // Also sets the health, and keeps it from falling below 0, so callers pass the new value and
    // not the loss.
    health = std::max(value, 0);
    At(Owner(), "Health Progress Bar").Get<Client::ProgressBar>()->SetFillAmount(float(health), fullHealth, true);
}

Routine BattleSample::StrikeBack() {
    for (auto& monster : monsters) {
        if (monster.Health <= 0) continue;
        // With two turns a monster goes from 2 to 1 in the first round and attacks in the second.
        // The count is set back before it is shown, so the display returns to 2 without a 0.
        bool attacks = --monster.Turns == 0;
        if (attacks) {
            monster.Look->Get<Animator>()->SetTrigger("Attack");
            co_yield WaitSeconds(0.45f);
            for (auto& hero : heroes) hero.Look->Get<Animator>()->SetTrigger("TakeDamage");
            ShowNumber("Damage", At(Owner(), "HeroField"), monster.Row->Strength);
            ShowHealth(health - monster.Row->Strength);
            co_yield WaitSeconds(0.4f);
            monster.Turns = monster.Row->Turns;
        }
        ShowTurns(*monster.Bar, monster.Turns);
    }
}

void RegisterBattleSample(Types& t) { t.Add<BattleSample>("BattleSample"); }

}
