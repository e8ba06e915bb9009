/*
 * Fills two screens with fixed values: one runs a progress bar and then gives way to the other,
 * which lists dungeons by difficulty. Start is the entry of both components and writes texts into
 * named parts below its owner. On the map, the dropdown's value goes through FillList to FillRow,
 * which builds a row for each entry of the constant table and binds its buttons; these lead on to
 * Show, Ask or Select. Touching a place writes its name and opens the selector again.
 */
#include "client/ui/lists/u_scroll_list.h"
#include "client/ui/widgets/progress_bar.h"
#include "platform/content/animator.h"
#include "platform/content/content.h"
#include "platform/ui/dropdown.h"
#include "tools/samples/samples.h"

namespace Qor::Samples {

using namespace Platform;

class LoadingSample : public Component {
public:
    void Start() override {
        Write(Owner(), "Tip", "Cards of a hero's element wake the hero. Come close to 21, but never pass it.");
        Run(Load());
    }
private:
    Routine Load() {
        auto& bar = *At(Owner(), "Progress").Get<Client::ProgressBar>();
        bar.UseText = false;
        static constexpr const char* steps[] = {"Lighting the torches ...", "Waking the heroes ...", "Shuffling the cards ..."};
        for (int step = 0; step < 3; step++) {
            Write(Owner(), "Message", steps[step]);
            bar.SetInstant(float(step), 3, 0);
            // Part grows by the share of 0.7 seconds that the last frame took, so the pace does
            // not hang on the frame rate: at 60 frames a second it gains about 0.024 a frame, and
            // the three steps last some 2.1 seconds.
            for (float part = 0; part < 1; part += Time().Delta / 0.7f) {
                bar.SetInstant(float(step) + part, 3, 0);
                co_yield Nothing;
            }
        }
        // Stays last, because Show destroys the children of Screens, this screen among them.
        Show(World(), "Map");
    }
};

// Power and Energy are the values for the lowest difficulty; FillRow derives the others. Element,
// Second and Sight become pieces of part and sprite names, so they must match the row template and
// the pictures.
struct SampleDungeon {
    const char *Name, *Element, *Second, *Sight;
    int Power, Energy;
    bool Completed, Locked;
};
static constexpr SampleDungeon dungeons[] = {
    {"Ashen Gate", "Fire", "", "FireVolcano", 120, 3, true, false},
    {"Cinder Hollow", "Fire", "Dark", "FireRuins", 180, 3, true, false},
    {"The Drowned Chapel of Saint Maren", "Water", "", "WaterChapel", 260, 4, true, false},
    {"Thornwood Crossing", "Nature", "Light", "NatureForest", 310, 4, false, false},
    {"Sunspire Terrace", "Light", "", "LightTower", 420, 5, false, false},
    {"Gloomhold", "Dark", "Chaos", "DarkCastle", 510, 5, false, true},
    {"The Shattered Court", "Chaos", "", "ChaosCrystal", 640, 6, false, true},
};

class MapSample : public Component {
public:
    void Start() override {
        FillBar();
        Write(Owner(), "AreaName", "Emberfall Valley");
        Write(Owner(), "AvailableRuneSets",
              "Rune sets: <color=#ff9a7a>Fury</color>, <color=#8cc8ff>Tide</color>, <color=#9be38a>Growth</color>");
        Write(Owner(), "AvailableRuneQuality", "Max quality: Superior");
        World().The<Content>().Make("Samples/RunePreview", At(Owner(), "RunePreview"));
        auto& dropdown = *At(Owner(), "DifficultySelector/Dropdown").Get<Dropdown>();
        dropdown.SetOptions({{"Normal", ""}, {"Nightmare", ""}, {"Hell", ""}});
        // The value indexes the difficulties in FillRow, so the options must keep the order and
        // number of that array.
        dropdown.OnChange.Add(*this, [this](int32_t value) { FillList(value); });
        FillList(0);
        AddPlaces();
        OnTouch(Owner(), "WorldButton", *this, [this] { ShowSelector(false); });
        ShowSelector(true);
        OnTouch(Owner(), "MapOverlay", *this, [this] { ShowSelector(false); });
    }
private:
    void FillBar() {
        auto& bar = At(Owner(), "PlayerInfo");
        // Only the first entry names std::pair: the element type is deduced from it, and the
        // braced entries are converted to that type.
        for (auto [name, text] :
             {std::pair("Name", "Aldric"), {"Level", "27"}, {"EnergyAmount", "18/24"}, {"GoldAmount", "12.4k"}, {"GemsAmount", "385"}})
            Write(bar, name, text);
        At(bar, "ExperienceMeter").Get<Client::ProgressBar>()->SetInstant(62, 100, 0);
    }
    void AddPlaces() {
        auto& overlay = At(Owner(), "MapOverlay");
        for (auto [name, place] :
             {std::pair("Emberfall Valley", Vec2{-130, 190}), {"Frostmere", {120, 350}}, {"The Sunken Isles", {-100, 500}}}) {
            auto& marker = World().The<Content>().Make("Samples/Place", Owner());
            marker.SetSiblingIndex(overlay.SiblingIndex());
            marker.Name = name;
            marker.SetRectangle({0.5f, 0}, {0.5f, 0}, {0.5f, 0.5f}, place, {210, 100});
            Write(marker, "Name", name);
            marker.Get<Button>()->OnClick.Add(*this, [this, name = std::string(name)] {
                Write(Owner(), "AreaName", name);
                ShowSelector(true);
            });
        }
    }
    void ShowSelector(bool shown) {
        At(Owner(), "DungeonSelector").SetActive(shown);
        At(Owner(), "MapOverlay").SetActive(shown);
    }
    void FillList(int32_t difficulty) {
        auto& list = *At(Owner(), "DungeonList").Get<Client::UScrollList>();
        list.Clear();
        for (auto& dungeon : dungeons) {
            auto& row = World().The<Content>().Make("Menu/DungeonListItem", World().Workshop);
            FillRow(row, dungeon, difficulty);
            list.Add(row);
        }
    }
    void FillRow(Object& row, const SampleDungeon& dungeon, int32_t difficulty) {
        static constexpr const char* difficulties[] = {"Normal", "Nightmare", "Hell"};
        row.Name = dungeon.Name;
        Write(row, "Name", dungeon.Name);
        // Difficulty counts from 0: Gloomhold on Nightmare, with 1, shows 510 * 2 = 1020 power and
        // 5 + 1 = 6 energy.
        Write(row, "Recommended", Format("Rec. power: {0}", dungeon.Power * (difficulty + 1)));
        Write(row, "EnergyCost", Format("{0}", dungeon.Energy + difficulty));
        Paint(row, "Illustration/Image", dungeon.Sight + std::string("_Illustration"));
        At(row, std::string("Backgrounds/Normal/") + dungeon.Element).SetActive(true);
        // Cinder Hollow switches on Normal/Fire and then Multicolor/Dark as well; a Second without
        // characters adds nothing.
        if (*dungeon.Second) At(row, std::string("Backgrounds/Multicolor/") + dungeon.Second).SetActive(true);
        At(row, std::string("Difficulty/") + difficulties[difficulty]).SetActive(true);
        At(row, "Completed").SetActive(dungeon.Completed && !difficulty);
        At(row, "Locked").SetActive(dungeon.Locked);
        // Compares addresses, which works because dungeon is a reference into the table; a copy
        // would match nothing. Each refill thus marks Thornwood Crossing again, whatever was
        // selected before.
        row.Get<Animator>()->SetBool("Selected", &dungeon == &dungeons[3]);
        row.Get<Button>()->OnClick.Add(*this, [this, &row, &dungeon] { Select(row, dungeon); });
        OnTouch(row, "GoButton", *this, [this, &dungeon] {
            // Stored before Show, so that it is in place when the battle screen is built.
            World().The<Journey>().Element = dungeon.Element;
            Show(World(), "Battle");
        });
        OnTouch(row, "SimulateButton", *this, [this, &dungeon] {
            Ask(World(), "Middle_Ok", "Simulated", Format("Your heroes went through {0} and brought back 240 gold.", dungeon.Name));
        });
    }
    void Select(Object& row, const SampleDungeon& dungeon) {
        if (dungeon.Locked) return Ask(World(), "Middle_Ok", dungeon.Name, "This dungeon opens at rank 30.");
        // Sets the flag on each row, not just on the touched one, so that the earlier choice is
        // cleared in the same pass.
        for (auto& other : row.Parent()->Children()) other->Get<Animator>()->SetBool("Selected", other.Get() == &row);
        row.Get<Animator>()->SetTrigger("Select");
    }
};

void RegisterMenuSamples(Types& t) {
    t.Add<LoadingSample>("LoadingSample");
    t.Add<MapSample>("MapSample");
}

}
