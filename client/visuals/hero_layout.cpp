/*
 * Draws hero cards, cards for hero pieces, and a place where cards take turns. A HeroLayout knows
 * only an id and a set of callbacks: ResetHeroLayoutSmall stores both and must come first, and
 * Refresh then asks the callbacks again whenever something has changed. HeroElement, on the same
 * object, tells what a touch has found, and takes its state from the card's callbacks on each
 * refresh. HeroFlipper keeps one card for each kind and moves them between the Workshop and its
 * two faces.
 */
#include "client/visuals/hero_layout.h"

#include "client/shell/client_handler.h"
#include "client/shell/scene_tools.h"
#include "client/ui/tap.h"
#include "client/ui/widgets/progress_bar.h"
#include "client/visuals/hero_handler.h"
#include "client/visuals/hero_layout_callbacks.h"
#include "client/visuals/hero_stars.h"
#include "client/visuals/icons.h"
#include "client/visuals/info_client.h"
#include "engine/config/config.h"
#include "engine/config/hero_data.h"
#include "engine/foundation/noise.h"
#include "engine/game/game.h"
#include "engine/game/metagame.h"
#include "engine/player/hero_collection.h"
#include "engine/player/player.h"
#include "engine/rules/map/maze_engine.h"
#include "platform/content/animator.h"
#include "platform/scene/pools.h"
#include "platform/scene/view.h"
#include "platform/ui/button.h"
#include "platform/ui/text.h"

namespace Qor::Client {

using namespace Engine;
using namespace Platform;

// --- what a touch finds ------------------------------------------------------------------------------------------------

void HeroElement::InitElement(std::string newId, HeroElementFunctions function) {
    // On a card this has to follow ResetHeroLayoutSmall, which writes its own Id and sets the
    // function back to None.
    Id = std::move(newId);
    ElementFunction = function;
    SetState(ElementStates::Normal);
    if (function == HeroElementFunctions::Battle)
        if (auto abilities = Owner().Search("Abilities")) abilities->SetActive(false);
    // A friend's cards can't be tapped. ResetHeroLayoutSmall makes the button interactable again
    // when the card is used for something else.
    if (auto button = Owner().InChildren<Button>(true)) button->Interactable = function != HeroElementFunctions::FriendCollection;
    // The refresh asks the callbacks for the state, so on a card the Normal set above lasts only
    // if they agree. Before the first reset the card has no callbacks and the call does nothing.
    if (auto card = Owner().Get<HeroLayout>()) card->Refresh();
}

// Brings the children under "States" in line with the field, whatever the template had switched
// on.
void HeroElement::Awake() { SetState(state); }

void HeroElement::SetState(ElementStates newState) {
    state = newState;
    if (auto states = Owner().Search("States")) ShowMember(*states, state);
}

// --- the card ----------------------------------------------------------------------------------------------------------

struct HeroLayout::Parts : View {
    // Every part is optional, because templates with different parts share this class, such as the
    // menu card and the mystery card. Code that uses a part has to test it first, or go through
    // Show, which does.
    Link<Image> PortraitImage{*this, "PortraitImage", Optional}, ElementImage{*this, "ElementImage", Optional},
        SingleColorImage{*this, "SingleColorImage", Optional}, CardType{*this, "CardType", Optional}, SixStarGlow{*this, "SixStarGlow", Optional};
    Link<Object> States{*this, "States", Optional}, ElementPlace{*this, "ElementPlace", Optional}, Stars{*this, "Stars", Optional},
        Abilities{*this, "Abilities", Optional}, IsNew{*this, "IsNew", Optional}, PartyLeader{*this, "PartyLeader", Optional},
        PartyMember{*this, "PartyMember", Optional}, Favorite{*this, "Favorite", Optional}, PowerIcon{*this, "PowerIcon", Optional},
        Selected{*this, "Selected", Optional}, SelectedCheck{*this, "SelectedCheck", Optional}, Marker{*this, "Marker", Optional},
        MarkerDot{*this, "MarkerDot", Optional},
        InactiveOverlay{*this, "InactiveOverlay", Optional}, OverLimit{*this, "OverLimit", Optional},
        MazeOverlay{*this, "MazeOverlay", Optional}, BoostIconHigh{*this, "BoostIconHigh", Optional},
        BoostIcon{*this, "BoostIcon", Optional}, BoostIconLow{*this, "BoostIconLow", Optional}, ProgressBars{*this, "ProgressBars", Optional};
    Link<Text> Power{*this, "Power", Optional}, Level{*this, "Level", Optional}, InUseText{*this, "InUseText", Optional},
        PartyText{*this, "PartyText", Optional}, PartySize{*this, "PartySize", Optional}, MarkerCount{*this, "MarkerCount", Optional},
        MazeText{*this, "MazeText", Optional};
    Link<Button> MazeButton{*this, "MazeButton", Optional};
    Link<ProgressBar> MainProgressBar{*this, "MainProgressBar", Optional}, SubProgressBar{*this, "SubProgressBar", Optional};
};

// For a part that is an object of its own. The overload below takes links to components and
// switches the object that they sit on.
static void Show(const Link<Object>& part, bool shown) {
    if (part) part->SetActive(shown);
}
template<class T>
static void Show(const Link<T>& part, bool shown) {
    if (part) part->Owner().SetActive(shown);
}

// The links are made here but stay unbound until the first ResetHeroLayoutSmall.
HeroLayout::HeroLayout() : parts(std::make_unique<Parts>()) {}
// Defined here, where Parts is a complete type, since destroying it through its owning pointer
// needs that.
HeroLayout::~HeroLayout() = default;

void HeroLayout::ResetHeroLayoutSmall(const QorId& newId, const HeroDataId& base, bool heroElement,
                                      std::shared_ptr<HeroLayoutCallbacks> newCallbacks, int32_t index, int32_t filteredCount) {
    // The id is what the callbacks are asked about, while base is the kind that gives portrait and
    // glow. Both id and callbacks have to be in place before Refresh below.
    id = newId;
    callbacks = std::move(newCallbacks);
    // Binds once in the life of the card, which goes through the pool and is reset many times. The
    // maze tap is registered once too, and still serves later heroes, because Tell reads the id
    // and callbacks at the time of the tap.
    if (!*parts) {
        parts->Bind(Owner());
        if (parts->MazeButton) OnTap(*parts->MazeButton, [this] { Tell(&HeroLayoutCallbacks::OnMazeClick); });
    }
    if (auto button = Owner().InChildren<Button>(true)) {
        // Undoes what InitElement may have switched off in an earlier use of the card.
        button->Interactable = true;
        OnTap(*button, [this] { Tell(&HeroLayoutCallbacks::OnClick); });
    }
    auto& metagame = ClientHandler::Of(World())->Game.Metagame();
    auto sprite = Format("{0}_Portrait", PortraitOf(metagame, base));
    // Both images get the same sprite, and ShowElement picks the one to be seen by whether the
    // hero is visible.
    if (parts->PortraitImage) parts->PortraitImage->Sprite = sprite;
    if (parts->SingleColorImage) parts->SingleColorImage->Sprite = sprite;
    if (parts->SixStarGlow) parts->SixStarGlow->Color = World().The<LocalHeroData>().PlasmaColor(base);
    Show(parts->Abilities, false);
    // Without heroElement none is added, but one that the card already has is still kept up to
    // date.
    HeroElement = heroElement ? Owner().GetOrAdd<Client::HeroElement>() : Owner().Get<Client::HeroElement>();
    if (HeroElement) {
        HeroElement->Id = id.IsEmpty() ? base.StringValue() : id.StringValue();
        // Whoever wants another function calls InitElement after this reset.
        HeroElement->ElementFunction = HeroElementFunctions::None;
    }
    Refresh();
    auto limit = metagame.Player.HeroCollection().CollectionLimit();
    // The heroes that a filter hides count towards the limit too. With a limit of 100 and a
    // filteredCount of 3, index 97 is marked, as 97 + 3 = 100, and index 96 is not. A negative
    // index never is. Refresh doesn't repeat this, so a change of the limit needs another reset.
    Show(parts->OverLimit, index >= 0 && callbacks->ShowOverLimit(id) && index + filteredCount >= limit);
}

// The member pointer chooses the callback, and one that is empty is skipped. The copied pointer
// also keeps the callbacks alive while one of them runs, even if it resets this card.
void HeroLayout::Tell(std::function<void(const QorId&, Object&)> HeroLayoutCallbacks::*tap) {
    auto asked = callbacks;                                                 // what follows may give the card to another hero
    auto touched = id;
    if (auto& call = (*asked).*tap) call(touched, Owner());
}

// Redraws what depends on the callbacks. The portrait, the colour of the glow and the mark for the
// limit are set by ResetHeroLayoutSmall alone.
void HeroLayout::Refresh() {
    if (!callbacks) return;
    ShowMarks();
    ShowTexts();
    ShowElement();
    ShowMaze();
    ShowProgress();
}

void HeroLayout::ShowMarks() {
    auto& ask = *callbacks;
    bool isLeader = ask.IsPartyLeader(id), isInUse = ask.IsInUse(id);
    auto recommended = ask.Recommended(id);
    Show(parts->PartyLeader, isLeader);
    Show(parts->PartyMember, ask.IsPartyMember(id) && !isInUse);             // else the reason says so
    Show(parts->Selected, ask.GetElementState(id) == ElementStates::Selected);
    Show(parts->Favorite, ask.IsFavorite(id) && !isLeader);                 // both stand in the same corner
    Show(parts->BoostIconHigh, recommended == HeroRecommended::HighlyPositive);
    Show(parts->BoostIcon, recommended == HeroRecommended::Positive);
    Show(parts->BoostIconLow, recommended == HeroRecommended::Negative);
    Show(parts->IsNew, ask.IsNew(id));
    int32_t count = ask.MarkerCount(id);
    bool isNumbered = ask.ShowMarkerCount(id);
    // A count of 3 shows the numbered marker if numbers are wanted, else the dot, which a hero in
    // use doesn't get. A count of 0 shows neither.
    Show(parts->Marker, count > 0 && isNumbered);
    Show(parts->MarkerDot, count > 0 && !isNumbered && !isInUse);           // a grey one tells nothing
    if (parts->MarkerCount) parts->MarkerCount->SetText(count);
    if (!parts->SelectedCheck) return;
    constexpr float belowMarker = 24;                                       // both stand in the same corner
    auto place = parts->SelectedCheck->Place();
    // Written in both cases, because the card would otherwise keep the inset of 24 after its
    // marker has gone. The dot doesn't move the check.
    place.Inset.Top = count > 0 && isNumbered ? belowMarker : 0;
    parts->SelectedCheck->SetPlace(place);
}

void HeroLayout::ShowTexts() {
    auto& ask = *callbacks;
    // The getter is asked only if the text exists and is shown, so it needn't cope with heroes for
    // whom the text is off.
    auto write = [&](const Link<Text>& text, bool shown, auto& getText) {
        Show(text, shown);
        if (text && shown) text->SetText(getText(id));
    };
    bool hasPower = ask.IsPowerActive(id);
    write(parts->Power, hasPower, ask.GetPowerText);
    Show(parts->PowerIcon, hasPower);
    // Has to be a named variable, since write takes its getter by non-const reference and a
    // temporary lambda wouldn't bind. The label comes first, then the level.
    auto getLevel = [&](const QorId& hero) { return Format("{0} {1}", ask.GetLevelLabel(hero), ask.GetLevelText(hero)); };
    write(parts->Level, ask.IsLevelActive(id), getLevel);
    write(parts->PartySize, ask.IsPartySizeActive(id), ask.GetPartySizeText);
    if (parts->InUseText) parts->InUseText->SetText(ask.GetInUseText(id));
    if (parts->PartyText) parts->PartyText->SetText(ask.GetPartyText(id));
    bool hasStars = ask.IsStarsActive(id);
    Show(parts->Stars, hasStars);
    int32_t stars = ask.GetStars(id);
    // Depends on the number of stars and not on whether the row is shown, so a card that hides its
    // stars can still glow.
    Show(parts->SixStarGlow, stars == 6 && ask.IsVisible(id));
    // GetMaxStars may be empty, and then the stars are their own maximum: 3 stars are drawn as 3
    // of 3, but as 3 of 5 if it returns 5.
    if (parts->Stars && hasStars) RefreshStars(*parts->Stars, stars, ask.GetMaxStars ? ask.GetMaxStars(id) : stars);
}

void HeroLayout::ShowElement() {
    auto& ask = *callbacks;
    auto element = ask.GetElement(id);
    // The same parent holds the grounds of the elements and those of the states, so it is asked
    // twice, with a value of each enumeration.
    if (parts->States) {
        ShowMember(*parts->States, First(element));                         // the card's ground
        ShowMember(*parts->States, ask.GetElementState(id));
    }
    if (HeroElement) HeroElement->SetState(ask.GetElementState(id));
    bool isElementSeen = ask.IsElementActive(id) && element != Elements::None;
    // Where the image has a place around it, the place is switched and the image left as it is.
    // Otherwise the image is switched itself.
    if (parts->ElementPlace) Show(parts->ElementPlace, isElementSeen);
    else Show(parts->ElementImage, isElementSeen);
    if (parts->ElementImage && isElementSeen) parts->ElementImage->Sprite = ElementIcon(element);
    auto cardType = ask.GetCardType(id);
    Show(parts->CardType, !cardType.empty());
    if (parts->CardType && !cardType.empty()) parts->CardType->Sprite = CardTypeIcon(cardType);
    bool isVisible = ask.IsVisible(id);
    // A template without the single-coloured image has nothing to put in the portrait's stead, so
    // the portrait stays as it is even for a hero who isn't visible.
    if (parts->SingleColorImage) {
        Show(parts->PortraitImage, isVisible);
        Show(parts->SingleColorImage, !isVisible);
    }
}

void HeroLayout::ShowMaze() {
    auto& ask = *callbacks;
    auto state = ask.GetMazeState(id);
    // The state in the maze goes before being in use. A revived hero who is also in use gets the
    // maze overlay, not the inactive one, and isn't grey.
    bool isInUse = ask.IsInUse(id) && state == MazeHeroState::Normal;
    Show(parts->InactiveOverlay, isInUse);
    Show(parts->MazeOverlay, state != MazeHeroState::Normal);
    SetGray(isInUse || state == MazeHeroState::Dead);
    if (parts->MazeText) parts->MazeText->SetText(ask.GetMazeText(id));
    if (!parts->MazeButton) return;
    auto& maze = *ClientHandler::Of(World())->Game.Metagame().MazeEngine;
    // A dead hero's button is blocked while a revive request is active. In other states, Reviving
    // among them, it can be tapped.
    parts->MazeButton->Interactable = state != MazeHeroState::Dead || !maze.GetActiveReviveRequest();
    if (auto clips = parts->MazeButton->Owner().Get<Animator>()) {
        // Both flags are written each time, so a card that passes to another hero doesn't keep the
        // old clip's state. For Normal and Dead both are false.
        clips->SetBool("RequestCompleted", state == MazeHeroState::Revived);
        clips->SetBool("RequestActive", state == MazeHeroState::Reviving);
    }
}

void HeroLayout::ShowProgress() {
    bool isShown = callbacks->ShowProgressBar(id);
    Show(parts->ProgressBars, isShown);
    // The fills are asked for only when there is a bar to take them. The second bar is filled only
    // on cards that have the main one.
    if (!isShown || !parts->MainProgressBar) return;
    auto [main, sub] = callbacks->GetProgressBarFills(id);
    parts->MainProgressBar->SetInstant(main, 1, 0);
    if (parts->SubProgressBar) parts->SubProgressBar->SetInstant(sub, 1, 0);
}

// Applies to the whole card through a group on its root, which is added when first needed.
// ShowMaze calls this with false as well, which takes the grey off a reused card.
void HeroLayout::SetGray(bool gray) { Owner().GetOrAdd<VisibilityGroup>().Gray = gray; }

// --- pieces ------------------------------------------------------------------------------------------------------------

void HeroPieceLayout::Show(const HeroPiece& piece, const Engine::Metagame& metagame) {
    bool isHero = piece.Type == HeroPieceType::Hero, isUniversal = piece.Type == HeroPieceType::Universal;
    // The piece of a certain hero takes its stars from the tables, where the hero has to exist;
    // the other types carry theirs in the piece.
    int32_t stars = isHero ? metagame.Conf.heroes.At(piece.Hero).Stars : piece.Stars;
    bool isOfElement = piece.Type == HeroPieceType::RandomElement;          // the others may be of any
    auto element = isHero ? metagame.Conf.heroes.At(piece.Hero).Elements : isOfElement ? piece.Element : Elements::None;
    auto rarity = metagame.GetLocalization(Format("rarity.{0}", Rarity(stars)));
    // Skips parts that the template lacks. With an empty sprite just the visibility changes and
    // the picture stays.
    auto set = [&](std::string_view name, bool shown, const std::string& sprite = "") {
        auto part = Owner().Search(name);
        if (!part) return;
        part->SetActive(shown);
        if (auto image = part->Get<Image>(); image && !sprite.empty()) image->Sprite = sprite;
    };
    set("HeroPortrait", isHero, isHero ? Format("{0}_Portrait", PortraitOf(metagame, piece.Hero)) : "");
    set("RandomPortrait", !isHero && !isUniversal);
    set("UniversalPortrait", isUniversal);
    set("PieceIcon", true, isHero ? "Piece" : Format(isUniversal ? "{0}UniversalPiece" : "{0}RandomPiece", Rarity(stars)));
    // Pieces without an element pass None here, so the ground of an element shown earlier isn't
    // kept by mistake.
    if (auto ground = Owner().Search("States")) ShowMember(*ground, First(element));
    set("RarityCard", !isHero);
    if (auto back = Owner().Search("RarityCard")) ShowMember(*back, Rarity(stars));
    set("ElementImage", element != Elements::None, ElementIcon(element));
    // The row has six places whatever the piece, so 4 stars are drawn as 4 of 6.
    if (auto row = Owner().Search("Stars")) RefreshStars(*row, stars, 6);
    set("SixStarGlow", isHero && stars == 6);
    if (auto glow = Owner().Search("SixStarGlow")) glow->GetOrAdd<Image>().Color = World().The<LocalHeroData>().PlasmaColor(piece.Hero);

    auto info = Owner().Get<InfoButton>();
    if (!info) return;
    info->InfoId = InfoDataId(isHero        ? "HeroPiece.Specific"
                              : isUniversal ? "HeroPiece.Universal"
                              : isOfElement ? "HeroPiece.RandomElement"
                                            : "HeroPiece.Random");
    // The variables form an ordered list that has to fit the text chosen above: the hero's name
    // for a certain hero, rarity and then element for a random piece of an element, and the rarity
    // alone for the other two.
    if (isHero) info->DescriptionVariables = {metagame.Conf.heroes.At(piece.Hero).Name()};
    else if (isOfElement) info->DescriptionVariables = {rarity, metagame.GetLocalization(Format("element.{0}", element))};
    else info->DescriptionVariables = {rarity};
}

// --- a card that turns -------------------------------------------------------------------------------------------------

void HeroFlipper::SetHeroes(std::vector<HeroDataId> newHeroes) {
    heroes = std::move(newHeroes);
    // Forgets the hero of the last list, so that ShuffleHeroes doesn't turn the new order round on
    // its account.
    current = {};
    // Cards outlive a change of the list, so just the kinds that are new get one. A kind that
    // stands twice in the list shares a single card.
    for (auto& hero : heroes)
        if (std::ranges::none_of(cards, [&](auto& card) { return card.first == hero; })) cards.emplace_back(hero, MakeCard(hero));
    if (Shuffle) ShuffleHeroes();
    // Turn indexes the list directly, hence the test. A new list starts on the first face.
    if (!heroes.empty()) Turn(0, 1);
}

Ref<HeroLayout> HeroFlipper::MakeCard(const HeroDataId& hero) {
    auto& hub = *ClientHandler::Of(World());
    auto card = hub.HeroHandler->InstantiateMenuHeroLayoutSmall();
    auto callbacks = std::make_shared<HeroLayoutCallbacks_herodata>(hub.Game.Metagame());
    callbacks->IsStarsActive = callbacks->IsElementActive = [](auto&) { return true; };
    card->ResetHeroLayoutSmall(hero, hero, true, callbacks);
    // Needs the element that the reset above adds when its third argument is true, and has to
    // follow it, because the reset sets the function to None.
    card->HeroElement->InitElement(hero.StringValue(), HeroElementFunctions::MonsterPreview);
    // Stays hidden until Turn puts it on a face.
    card->Owner().SetActive(false);
    return card;
}

void HeroFlipper::ShuffleHeroes() {
    auto& metagame = ClientHandler::Of(World())->Game.Metagame();
    // The order depends on the length of the list and on the time of the current frame, so later
    // shuffles of the same list can differ.
    metagame.NewPlayerNoise()[int32_t(heroes.size())][Format("{0}", World().Time.Delta)].Shuffle(heroes);
    // If B was shown last and the shuffle gives B, A, C, the list is reversed to C, A, B.
    if (!heroes.empty() && heroes.front() == current) std::ranges::reverse(heroes);       // never the same twice in a row
}

void HeroFlipper::InitNextFlip() {
    // With a single hero there is nothing to turn to, and the card stays.
    if (heroes.size() < 2) return;
    size_t next = currentIndex + 1;
    // Of 3 heroes, index 2 is followed by 0. The shuffle waits for this point, so that a round
    // goes through the whole list before the order changes.
    if (next == heroes.size()) {
        next = 0;
        if (Shuffle) ShuffleHeroes();
    }
    // The next card goes on the face that isn't in use now, so the one being turned away keeps its
    // picture.
    Turn(next, face == 1 ? 2 : 1);
}

void HeroFlipper::Turn(size_t index, int32_t newFace) {
    currentIndex = index;
    face = newFace;
    // Set even if the face has no place, since ShuffleHeroes compares against it.
    current = heroes[index];
    auto& place = newFace == 1 ? HeroParent : HeroParent2;
    if (!place) return;
    // The flipper's own cards have to leave the place before DespawnChildren empties it, or they
    // would go too, and they are needed again in the next round.
    for (auto& [hero, card] : cards) {                                      // others wait for their turn
        if (!card || card->Owner().Parent() != place.Get()) continue;
        card->Owner().SetActive(false);
        card->Owner().SetParent(World().Workshop);
    }
    DespawnChildren(*place);
    // The search always finds an entry, because SetHeroes made one for each hero in the list and
    // shuffling only changes the order. The card in it may be gone, which the next line tests.
    auto shown = std::ranges::find(cards, current, [](auto& card) { return card.first; })->second;
    if (!shown) return;
    shown->Owner().SetParent(*place);
    ScaleToParent(shown->Owner());
    shown->Owner().SetActive(true);
}

// Most cards may be waiting in the Workshop and not under this object, so they are handed back to
// the pool one by one.
void HeroFlipper::OnDestroy() {
    for (auto& [hero, card] : cards)
        if (card) card->Owner().GetOrAdd<PooledInstance>().Despawn();
}

}
