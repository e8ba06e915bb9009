#include "client/battle/monster_field.h"

#include "client/battle/battle_controls.h"
#include "client/battle/battle_monster.h"
#include "client/dungeon/dungeon.h"
#include "client/shell/client_handler.h"
#include "client/ui/lists/element_field.h"
#include "client/visuals/hero_handler.h"
#include "engine/battle/battle_engine.h"
#include "engine/battle/room.h"
#include "engine/config/monster_data.h"
#include "platform/content/content.h"
#include "platform/ui/screen.h"

namespace Qor::Client {

using namespace Platform;
using Engine::BattleMonsterId;
using Engine::MonsterType;

static constexpr float RowWidth = 590;                                      // the display's

MonsterField::MonsterField(BattleClient& battle) : BattlePart(battle) {
    auto& figure = world.The<Content>().Make(MonsterView::Of[0], battle.Owner());
    // The name has to be set before Bind runs, because Bind searches the figure for "HealthBar"
    // and dereferences what it finds.
    world.The<Content>().Make(HealthBarView::Of[0], figure).Name = "HealthBar";
    standIn = Bind(figure);
    standIn->Owner().SetActive(false);
}
MonsterField::~MonsterField() = default;

BattleMonster& MonsterField::Bind(Object& figure) {
    auto& monster = figure.GetOrAdd<BattleMonster>();
    monster.View.Bind(figure);
    monster.Bar.Bind(*figure.Search("HealthBar"));
    // With the pivot at the bottom middle, the figure's position is where it stands, and the left
    // edge of its Rect is negative. ArrangeTouchAreas builds on that.
    figure.SetPivot({0.5f, 0});                                             // its feet
    return monster;
}

BattleMonster& MonsterField::Make(const BattleMonsterId& id) const {
    auto& kind = rules.GetMonsterData(id);
    auto& figure = hub.HeroHandler->InstantiateBattleMonsterLayoutLarge(kind.LargePortraitId, kind.Type);
    // The room must be set by now: Filling assigns it before the first call.
    figure.SetParent(*room);
    figure.Name = id.StringValue();
    return Bind(figure);
}

Running MonsterField::Fill(int32_t index) { return battle.Start(Filling(index)); }

Routine MonsterField::Filling(int32_t index) {
    Clear();
    room = battle.Dungeon->Room(index);
    ids = rules.LiveAndUnspawnedMonsters();
    auto& row = room->Search("MonsterField")->GetOrAdd<ElementField>();
    row.Init(RowWidth);
    // The loop walks a copy, because the routine is suspended between monsters and Clear can empty
    // ids in the meantime.
    for (auto& id : std::vector(ids)) {
        auto& monster = Make(id);
        monster.Init(battle, id);
        monster.SetAttackType(rules.GetMonsterAttackType(id));
        monster.Touched.Add(*this, [this, id] { battle.BattleControls->Touch(id); });
        row.AddElement(monster.Owner());
        monsters.Set(id, monster);
        RefreshMonsterTokens(id);
        // Making a figure is spread out, one monster per step, so that a full room isn't built in
        // one go.
        co_yield Nothing;
    }
    Arrange(row);
}

// Hundredths of the field's width: all fit side by side, and the great ones tower above them.
// In a crowd they close up, so that each is still large enough to be known and met.
void MonsterField::ChooseSizes(size_t sideBySide) {
    static constexpr int32_t great = 54;
    static constexpr float greatHeight = 206;                               // before it is scaled
    static constexpr float least = 222;                                     // from its feet to its hat, as shown
    // Up to three monsters get 30 each; four get 98 / 4 = 24 and five get 19. The lower bound of 1
    // avoids a division by zero when nobody is alive.
    int32_t usual = std::min(30, 98 / std::max(int32_t(sideBySide), 1));
    for (auto& [id, monster] : monsters) {
        auto element = monster ? monster->Owner().InChildren<FieldElement>(true) : nullptr;
        if (!element) continue;
        auto type = rules.GetMonsterData(id).Type;
        bool isGreat = type != MonsterType::Normal && type != MonsterType::PvP;
        // The factor by which the usual width scales the figure: at 30 and an original width of
        // 300 it is 177 / 300 = 0.59.
        float shrunk = float(usual) / 100 * RowWidth / element->OriginalWidth;
        // The least height is meant as shown, so it is divided by the scale first: 222 / 0.59
        // gives about 376 before scaling. Taller figures keep their own height.
        element->OriginalHeight = isGreat ? greatHeight : std::max(element->OriginalHeight, least / shrunk);
        element->SetSize(isGreat ? great : usual);
    }
}

// Who has not spawned yet takes no place of its own: it stands where it will come from.
void MonsterField::Arrange(ElementField& row) {
    auto state = rules.State();
    for (auto& [id, monster] : monsters)
        if (monster) monster->Owner().SetActive(state.HasMonsterSpawned(id));
    // Only the living count here; those yet to spawn share a place with another and must not make
    // the row narrower.
    ChooseSizes(rules.LiveMonsters().size());
    row.Reposition(1);
    // Needs the positions that Reposition has just set, and must precede PutBehind, which copies
    // the finished touch areas.
    ArrangeTouchAreas();
    auto live = rules.LiveMonsters();
    // Each call moves a figure to the end of its siblings, so the one moved last ends up nearest.
    // Going backwards makes that the first of the list.
    for (auto& id : std::views::reverse(live)) PutMonsterInFront(id);       // the first of them is the nearest
    for (auto& id : rules.LiveMonsters())
        for (auto& behind : rules.Room()->GetSummonableMonstersBehind(id)) PutBehind(behind, id);
    for (auto& [id, monster] : monsters)
        if (monster) monster->Owner().SetActive(false);                     // until it appears
}

// Each is touched on its own figure, as far as the middle to its neighbour.
void MonsterField::ArrangeTouchAreas() {
    struct Side {
        Platform::Object* Area;
        float X, Left, Right;
    };
    std::vector<Side> row;
    // The living must be listed from left to right, as each figure is later compared only with the
    // entries just before and after it.
    for (auto& id : rules.LiveMonsters()) {
        auto* found = monsters.Find(id);
        if (!found || !*found) continue;
        auto& figure = (*found)->Owner();
        float x = figure.AnchoredPosition().X;
        row.push_back({&(*found)->View.TouchArea->Owner(), x, x + figure.Rect().Min.X, x + figure.Rect().Max().X});
    }
    for (size_t i = 0; i < row.size(); i++) {
        auto& [area, x, left, right] = row[i];
        // Neighbours at 100 and 300 meet at 200: the left one's area ends there at the latest, and
        // the right one's begins no earlier.
        if (i > 0) left = std::max(left, (row[i - 1].X + x) / 2);
        if (i + 1 < row.size()) right = std::min(right, (x + row[i + 1].X) / 2);
        area->SetSize({right - left, area->Size().Y});
        // The place is relative to the figure, hence the subtraction of x. A figure at 300 with
        // bounds 200 and 380 gets a width of 180 and an offset of 290 - 300 = -10. The height
        // stays as it was.
        area->SetAnchoredPosition({(left + right) / 2 - x, area->AnchoredPosition().Y});
    }
}

void MonsterField::PutBehind(const BattleMonsterId& monster, const BattleMonsterId& other) {
    auto &own = Find(monster), &front = Find(other);
    own.Owner().SetAnchoredPosition(front.Owner().AnchoredPosition());
    auto &area = own.View.TouchArea->Owner(), &place = front.View.TouchArea->Owner();
    area.SetSize({place.Size().X, area.Size().Y});
    area.SetAnchoredPosition({place.AnchoredPosition().X, area.AnchoredPosition().Y});
}

void MonsterField::Clear() {
    for (auto& [id, monster] : monsters)
        if (monster) monster->Owner().Destroy();
    monsters.Clear();
    ids.clear();
}

// Takes the figure away but leaves the id in ids, which goes on listing the dead until the room is
// cleared.
void MonsterField::Remove(const BattleMonsterId& monster) {
    if (auto* found = monsters.Find(monster); found && *found) (*found)->Owner().Destroy();
    monsters.Erase(monster);
}

BattleMonster& MonsterField::Find(const BattleMonsterId& monster) const {
    auto* found = monsters.Find(monster);
    // Both tests are needed: the id may be absent, or its entry may hold an empty reference.
    return found && *found ? **found : *standIn;
}

const std::vector<BattleMonsterId>& MonsterField::Ids() const { return ids; }
Vec3 MonsterField::PlaceOf(const BattleMonsterId& monster) const {
    auto* found = monsters.Find(monster);
    // The fallback dereferences room, so this must not be called before a room has been filled.
    auto& place = found && *found ? (*found)->Owner() : *room;
    return world.The<Screen>().PixelsOf(place.Layer(), place.ToWorld(place.Rect().Center()));
}

Object& MonsterField::ItemField() const { return *room->Search("ItemField"); }
void MonsterField::RefreshMonsterTokens(const BattleMonsterId& monster) { Find(monster).RefreshTokens(); }
void MonsterField::RefreshMonsterStatusProgress(const BattleMonsterId& monster) { Find(monster).RefreshStatusProgression(); }

void MonsterField::PutMonsterInFront(const BattleMonsterId& monster) {
    auto& figure = Find(monster).Owner();
    if (figure.Parent()) figure.SetSiblingIndex(figure.Parent()->ChildCount());
}

void MonsterField::ShowShieldIcon(const BattleMonsterId& monster, float left) {
    // Further blocks by the same monster change nothing until ForgetShieldIcons empties this list.
    if (std::ranges::count(shieldIconShown, monster)) return;
    shieldIconShown.push_back(monster);
    auto& icon = Find(monster).DefenceBar();
    float width = icon.Owner().Parent()->Size().X;
    auto place = icon.Owner().Place();
    // Insetting one side moves the middle of what is left to the wanted fraction. For 0.75 the
    // left inset is half the width and the right one 0, so the middle lies at three quarters; for
    // 0.25 it is the other way round.
    place.Inset.Left = std::max(0.0f, 2 * left - 1) * width;                // from its middle
    place.Inset.Right = std::max(0.0f, 1 - 2 * left) * width;
    icon.Owner().SetPlace(place);
    icon.SetTrigger("Trigger");
}

}
