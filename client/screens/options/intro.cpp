/*
 * Leads a new player through three screens: a story told in pages, the choice of a name and the
 * choice of a first hero. One class serves all three, bound to the first screen and holding views
 * of the other two. Each step ends in a request through GameExts, and the verdicts on names come
 * back through the public methods. Between a request and what follows it, further touches are
 * blocked, so that one step isn't sent twice. In the hero step one index joins the card, the page
 * dot, the configured hero and the description.
 */
#include "client/screens/options/intro.h"

#include "client/screens/meta_client.h"
#include "client/shell/client_handler.h"
#include "client/shell/menu_mix.h"
#include "client/shell/scene_tools.h"
#include "client/shell/ui_screen.h"
#include "client/ui/lists/snap_list.h"
#include "client/ui/tap.h"
#include "client/visuals/effect_handler.h"
#include "client/visuals/hero_handler.h"
#include "client/visuals/hero_stars.h"
#include "client/visuals/icons.h"
#include "engine/config/config.h"
#include "engine/config/globals.h"
#include "engine/config/hero_data.h"
#include "engine/foundation/str.h"
#include "engine/game/game_exts.h"
#include "engine/game/metagame.h"
#include "engine/rules/options/account_engine.h"
#include "platform/audio/audio.h"
#include "platform/content/animator.h"
#include "platform/content/content.h"
#include "platform/draw/font.h"
#include "platform/scene/view.h"
#include "platform/ui/input_field.h"

namespace Qor::Client {

using namespace Engine;
using namespace Platform;

// What the intro shows, page by page: a picture and a sentence.
static constexpr std::pair<const char*, const char*> Pages[] = {
    {"NatureVillage_Illustration", "intro.story1"}, {"FireTower_Illustration", "intro.story2"},
    {"DarkCastle_Illustration", "intro.story3"}, {"LightTemple_Illustration", "intro.story4"}};

struct Intro::Parts : ViewOf<Intro::Parts> {
    static inline const Strings Of{"Screens/Intro"};
    Link<Button> ProceedButton{*this, "ProceedButton"};
    Link<Object> Content{*this, "Content"}, PageCounter{*this, "PageCounter"};
    Link<Image> Picture{*this, "Picture"};
    Link<Text> Story{*this, "Story"};
};

struct Intro::NameParts : ViewOf<Intro::NameParts> {
    static inline const Strings Of{"Screens/PlayerCreation"};
    Link<InputField> Name{*this, "PlayerNameInput"};
    Link<Text> ValidText{*this, "ValidText"};
    Link<Button> Accept{*this, "AcceptButton"};
};

struct Intro::HeroParts : ViewOf<Intro::HeroParts> {
    static inline const Strings Of{"Screens/InitialHeroSelection"};
    Link<SnapList> HeroList{*this, "HeroList"};
    Link<Object> Background{*this, "Background"}, Selector{*this, "HeroSelector"}, PageCounter{*this, "PageCounter"};
    Link<Image> Element{*this, "HeroElement"};
    Link<Text> Name{*this, "HeroName"}, ElementName{*this, "ElementName"}, Story{*this, "HeroStory"};
    Link<Button> Ok{*this, "OKButton"};
};

namespace {

// Bound to one card at a time while FillHeroes fills it, and gone once the card is in the list.
struct FirstHeroCard : ViewOf<FirstHeroCard> {
    static inline const Strings Of{"Intro/FirstHero"};
    Link<Image> Figure{*this, "Figure"}, Element{*this, "ElementImage"};
    Link<Text> Name{*this, "HeroName"};
    Link<Object> Stars{*this, "Stars"};
};

}

// Bound serves the screen this class was built for. The screens for the name and the first hero
// have owners of their own, so their views are made and bound here.
template<class View>
static std::unique_ptr<View> PartsOf(ScreenHandler& screens, ScreenType type) {
    auto view = std::make_unique<View>();
    view->Bind(screens.Screen(type).Owner());
    return view;
}

Intro::Intro(MetaClient& client)
    : ClientBase(client, ScreenType::Intro), parts(Bound<Parts>()), name(PartsOf<NameParts>(screens, ScreenType::PlayerCreation)),
      firstHero(PartsOf<HeroParts>(screens, ScreenType::InitialHeroSelection)) {
    OnTap(*parts->ProceedButton, [this] { NextPage(); }, "");
    // Each time the screen is enabled the story begins again at its first page, with its music.
    screen->Enabled.Add(*this, [this] {
        PlayMusic();
        ShowPage(0);
    });

    // Stays off until HandleCheckPlayerName reports a valid name.
    name->Accept->Interactable = false;
    name->Accept->IsAwaited = true;                                         // the touch on it also ends the writing
    name->ValidText->Owner().SetActive(false);
    // While the player types, a cleaned copy is checked and the field itself is left alone.
    // Writing the copy back here would take away the space after a first word before the second
    // could be typed.
    name->Name->OnChange.Add(*this, [this](std::string typed) {
        TrimAndValidateNameString(typed);
        GameExts::CheckPlayerName(game, typed);
    });
    // When writing ends, the cleaned text does replace the typed one, so the player sees the name
    // that is checked and sent.
    name->Name->OnEndEdit.Add(*this, [this](std::string typed) {
        TrimAndValidateNameString(typed);
        name->Name->SetText(typed, false);
        GameExts::CheckPlayerName(game, typed);
    });
    auto write = [this] { world.The<Input>().Select(name->Name->Owner()); };
    name->Name->OnKeyboardDone.Add(*this, [this, write](auto&) { name->Accept->Click(), write(); });       // it may be none yet
    screens.Screen(ScreenType::PlayerCreation).Enabled.Add(*this, write);
    AllowPlayerName();

    OnTap(*firstHero->Ok, [this] {
        // Whatever card is nearest to the middle at the tap becomes the choice, through ShowHero.
        // If the list has no such card, the last one shown counts.
        if (auto middle = firstHero->HeroList->NearestItem()) ShowHero(firstHero->HeroList->GetIndex(*middle));      // it may still run
        if (chosen.IsEmpty()) return;
        firstHero->Ok->Interactable = false;                                // once, also when the list still glides
        // The button is enabled again in FillHeroes alone, that is, when the selection screen is
        // next enabled.
        GameExts::SelectInitialHero(game, chosen);
    });
    firstHero->HeroList->OnSnapItem.Add(*this, [this](Object& item) { ShowHero(firstHero->HeroList->GetIndex(item)); });
    screens.Screen(ScreenType::InitialHeroSelection).Enabled.Add(*this, [this] { FillHeroes(); });
}
Intro::~Intro() = default;

// --- the story ---

void Intro::PlayMusic() {
    // NextPage takes part of this back when the first page is left: the playlist stops looping and
    // MenuMix replaces BattleMix.
    auto& audio = world.The<Audio>();
    auto& music = audio.Playlist(MainMusic);
    audio.BlendTo(BattleMix, 0);
    music.Change("Story");
    music.FadeTo(1, 0);
    music.Restart();
    audio.Play("BattleIntro", {.Variation = "StartHit"});
}

static void ShowDots(Object& row, size_t count) {                           // one for each page
    while (row.ChildCount() < count) row.World().The<Content>().Make("Menu/PageDot", row);
}

void Intro::ShowPage(size_t index) {
    constexpr double readable = 0.6;                                        // seconds before the next touch counts
    page = index;
    // A page shown at 10.0 ignores touches until 10.6, so a hasty double tap can't skip a page
    // unread.
    mayGoOnAt = world.Time.Now + readable;
    parts->Picture->Sprite = Pages[index].first;
    parts->Story->SetText(Localized(Pages[index].second));
    ShowDots(*parts->PageCounter, std::size(Pages));
    parts->PageCounter->GetOrAdd<PageCounterMain>().SetCounter(int32_t(index));
    parts->Content->GetOrAdd<Animator>().SetTrigger("Next");
}

void Intro::NextPage() {
    // The same time serves as the lock after the last page, where it is set to infinity and no
    // touch passes until ShowPage sets it anew.
    if (world.Time.Now < mayGoOnAt) return;
    auto& audio = world.The<Audio>();
    // The change of sound belongs to leaving the first page and must not happen again on the later
    // ones.
    if (page == 0) {
        audio.Playlist(MainMusic).StopLooping();
        audio.BlendTo(MenuMix, 0);
        audio.Play("IntroSfx", {.Variation = "Intro2Trig"});
    }
    // With four pages the indexes 0 to 2 lead on to 1 to 3; at 3 the test 4 < 4 fails and the
    // tutorial starts.
    if (page + 1 < std::size(Pages)) return ShowPage(page + 1);
    mayGoOnAt = std::numeric_limits<double>::infinity();                    // the last touch counts once
    GameExts::StartTutorial(game);
}

// --- the player's name ---

static bool IsSpace(char32_t character) {
    // Covers the white space of Unicode, not just the blank: the wide space 0x3000 is trimmed too,
    // while 0x200B, just past the range that ends at 0x200A, is not.
    return character == ' ' || (character >= 0x9 && character <= 0xD) || character == 0x85 || character == 0xA0 || character == 0x1680 ||
           (character >= 0x2000 && character <= 0x200A) || character == 0x2028 || character == 0x2029 || character == 0x202F ||
           character == 0x205F || character == 0x3000;
}

void Intro::TrimAndValidateNameString(std::string& text) const {
    // Collects what may stay and remembers where its last visible character ends. From "  Al  B "
    // the two leading spaces are skipped, kept becomes "Al  B " and end is 5, so the result is "Al
    // B". Spaces inside the name stay as typed.
    std::string kept;
    size_t end = 0;                                                         // of the last character that is no space
    for (std::string_view rest = text; !rest.empty();) {
        auto before = rest;
        char32_t character = TakeCharacter(rest);
        // Leading spaces are those before the first kept character, so a space that follows only
        // dropped characters goes as well.
        if (!HasCharacter(character) || (kept.empty() && IsSpace(character))) continue;
        // Copies the bytes TakeCharacter has just consumed: if 5 bytes were left before and 3
        // after, the character had 2.
        kept += before.substr(0, before.size() - rest.size());
        if (!IsSpace(character)) end = kept.size();
    }
    // A text of nothing but spaces or dropped characters leaves end at 0 and becomes empty.
    text = kept.substr(0, end);
}

void Intro::HandleCheckPlayerName(const std::string&, bool isValid, bool isEmpty, const std::string& reason) {
    name->Accept->Interactable = isValid;
    // An empty name can't be accepted either, but it gets no complaint, as the player has yet to
    // write.
    name->ValidText->Owner().SetActive(!isValid && !isEmpty);
    name->ValidText->SetText(reason.empty() ? Localized("playercreation.namevalidation.invalid") : reason);
}

void Intro::HandleChangeDefaultName(const std::string& proposed) {
    name->Name->SetText(proposed, false);
    // The proposal needs a verdict like a typed name; without one the button would keep the state
    // of the previous text.
    GameExts::CheckPlayerName(game, proposed);
}

void Intro::AllowPlayerName() {
    // A tap first puts an empty handler in place of this one and then sends the name, so a second
    // tap sends nothing. Calling this method again restores the sending handler.
    OnTap(*name->Accept, [this] {
        OnTap(*name->Accept, [] {});                                        // until the rules have answered
        GameExts::CreatePlayer(game, name->Name->GetText());
    });
}

// --- the first hero ---

void Intro::FillHeroes() {
    auto& list = *firstHero->HeroList;
    // The screen may be enabled more than once, and without the reset the cards would be added
    // again each time.
    list.Reset();
    for (auto& id : conf.globals->InitialHeroSelection) {
        auto& hero = conf.heroes.At(id);
        auto& card = world.The<Content>().Make("Intro/FirstHero", world.Workshop);
        FirstHeroCard view;
        view.Bind(card);
        view.Figure->Sprite = PortraitOf(metagame, id) + "_Figure";
        view.Element->Sprite = ElementIcon(hero.Elements);
        // The card must have a child named after the hero's first element; that child is switched
        // on.
        card.Search(Format("{0}", First(hero.Elements)))->SetActive(true);
        view.Name->SetText(hero.Name());
        RefreshStars(*view.Stars, hero.Stars, hero.Stars);
        // A touch on a card only moves the list. The choice follows when the list snaps and
        // OnSnapItem calls ShowHero.
        OnTap(card.GetOrAdd<Button>(), [&list, &card] { list.CenterToItem(card); });
        list.AddItem(card);
    }
    ShowDots(*firstHero->PageCounter, conf.globals->InitialHeroSelection.size());
    // A dot's place in its row equals the index of its hero, so no other link between them is
    // kept.
    for (auto& dot : firstHero->PageCounter->Children())
        OnTap(dot->GetOrAdd<Button>(), [&list, index = int32_t(dot->SiblingIndex())] { list.CenterToItem(index); });
    firstHero->Ok->Interactable = true;
    ResetInitialHeroList();
}

void Intro::ResetInitialHeroList() {
    firstHero->HeroList->CenterToItem(0);
    // Called directly so that the choice and the texts are right before the list has come to rest.
    ShowHero(0);
}

void Intro::ShowHero(int32_t index) {
    auto& offered = conf.globals->InitialHeroSelection;
    // An index outside the offer leaves the former choice as it was. The sign is tested first,
    // since a negative number would turn into a huge size_t.
    if (index < 0 || size_t(index) >= offered.size()) return;
    chosen = offered[size_t(index)];
    auto& hero = conf.heroes.At(chosen);
    for (auto& item : firstHero->HeroList->GetItems()) {                    // the others wait in the shade for a touch
        bool isOther = firstHero->HeroList->GetIndex(*item) != index;
        item->GetOrAdd<VisibilityGroup>().Alpha = isOther ? 0.6f : 1;
        // The card in the middle is already chosen, so its button is off; the others take a touch
        // that centres them.
        item->GetOrAdd<Button>().SetEnabled(isOther);
    }
    firstHero->Name->SetText(hero.Name());
    firstHero->ElementName->SetText(Localized(Format("element.{0}", First(hero.Elements))));
    // The description arrives percent-encoded and is decoded before it is shown.
    firstHero->Story->SetText(Str::PercentDecoded(metagame.AccountEngine->GetInitialHeroSelectionDescription(index)));
    firstHero->Element->Sprite = Format("{0}", First(hero.Elements));
    ShowMember(*firstHero->Background, First(hero.Elements));
}

static Routine Choose(Ref<Object> content) {
    // Without an animator the routine ends at once, so whoever waits for it isn't held up.
    if (auto clips = content->Get<Animator>()) co_yield clips->Play("Select");
}
Running Intro::PlayInitialHeroSelection() {
    world.The<Audio>().Play("UIReward", {.Variation = "Hero"});
    hub.EffectHandler->InstantiateAbilityHitEffect(*firstHero->Selector, "initialHeal");
    // The effect sits on the selector, but the clip belongs to the selector's parent. The running
    // routine is returned so that the caller can wait for its end.
    return world.Coroutines.Start("Select", Choose(firstHero->Selector->Parent()), *this);
}

}
