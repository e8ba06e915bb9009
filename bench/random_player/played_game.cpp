/*
 * Plays one login of a player by calling the sandbox server directly. In each Frame, requests the
 * game has sent go to the sandbox, its replies wait in answers until they are told to the game,
 * and then one event is polled and started routines are run out. Handle turns events into open
 * Dialogs, a question in Asked or a follow-up action. Settle repeats frames until nothing moves,
 * and whoever drives the player acts between its calls. Offer stands apart and picks heroes to
 * sacrifice.
 */
#include "bench/random_player/played_game.h"

#include "client/reactions/quest_reactions.h"
#include "engine/battle/battle_engine.h"
#include "engine/config/config.h"
#include "engine/config/hero_data.h"
#include "engine/config/product_data.h"
#include "engine/foundation/clock.h"
#include "engine/game/game_exts.h"
#include "engine/messages/actions.h"
#include "engine/messages/game_events.h"
#include "engine/player/hero.h"
#include "engine/player/hero_collection.h"
#include "engine/rules/heroes/hero_engine.h"
#include "engine/rules/heroes/party_engine.h"
#include "engine/rules/map/dungeon_engine.h"
#include "protocol/config.h"
#include "sandbox/game_data.h"
#include "sandbox/requests.h"

#include <stdexcept>

using namespace Qor;
using namespace Qor::Engine;

SmallGame::SmallGame()
    : Config(std::make_shared<Pb::Config::GameConfig>(Pb::Read<Pb::Config::GameConfig>(Sandbox::GameConfigBytes()))),
      Texts(std::make_shared<Pb::Config::L10N>(Pb::Read<Pb::Config::L10N>(Sandbox::TextsBytes()))) {
    // The lambda holds this object's address, so the object must stay in place for as long as the
    // sandbox may ask for the time. A SmallGame made later takes the clock over.
    Sandbox::Now = [this] { return Clock.Now; };
}

PlayedGame::PlayedGame(SmallGame& world, Account account)
    : Server(std::move(account)), World(world), Game({Callbacks, world.Clock, Store, downloader, assets, Requests}) {
    auto reply = std::make_shared<Pb::Messages::S2C_Authenticated>();
    // Read from Server, because account has already been moved from.
    reply->State = std::make_shared<Pb::Game::PlayerState>(Pb::Read<Pb::Game::PlayerState>(Server.State));
    reply->Guild = Server.Others.Copy().Guild;
    reply->LastMessageReceived = reply->InstalledAt = Sandbox::At(world.Clock.Now);
    GameExts::Start(Game);
    Game.ServerAuthenticated(std::move(reply), world.Config, world.Texts);
    Settle();
    for (auto& product : Game.Configs().Products)
        if (product->Type == ProductType::Money) Store.Sell(product);
}

PlayedGame::~PlayedGame() = default;

void PlayedGame::Settle(bool withAnswers) {
    constexpr int patience = 100'000;
    // A frame with news still counts as the first of the four: quiet goes to 0 and the loop makes
    // it 1, so three silent frames must follow. Without any news four frames pass.
    for (int frames = 0, quiet = 0; quiet < 4; frames++, quiet++) {
        if (Frame(withAnswers)) quiet = 0;
        if (frames > patience) throw std::runtime_error("The game never comes to rest.");
    }
    // With no question, dialog or waiting answer, nothing is left that could carry the battle on.
    // Answers held back by withAnswers = false do not count as such a standstill.
    if (Game.BattleEngine() && !Asked && Dialogs.empty() && answers.empty())
        throw std::runtime_error("The battle goes on without the player.");
}

// Looks only at what is open now and runs no frame. Requests not yet taken are not considered, so
// ask after Settle.
bool PlayedGame::IsAtRest() const {
    return !Game.BattleEngine() && Dialogs.empty() && answers.empty() && Store.Wanted.empty() && !IsDeparting &&
           Game.Metagame().DungeonEngine->CurrentDungeonId.IsEmpty() && Game.Metagame().PartyEngine->PartyFriendHero.IsEmpty();
}

bool PlayedGame::Frame(bool withAnswers) {
    bool news = TakeRequests();
    Callbacks.InBattle = Game.BattleEngine() != nullptr;
    if (Callbacks.InBattle) IsDeparting = false;
    // When answers are held back, the server has already dealt with the requests; only the replies
    // wait, for a later Settle that lets them through.
    if (withAnswers && !answers.empty()) {
        Tell(std::exchange(answers, {}));
        news = true;
    }
    if (auto event = Game.PollEvent()) {
        Handle(event);
        news = true;
    }
    // The list is emptied before the routines run, so one that starts another adds it to the fresh
    // list, for the next frame, and does not disturb this loop.
    for (auto& routine : std::exchange(Callbacks.Started, {})) { // however long they want to wait
        while (routine.Step()) {
            auto value = routine.Take();
            if (auto* event = std::get_if<std::shared_ptr<GameEvent>>(&value)) Handle(*event);
        }
        news = true;
    }
    return news;
}

bool PlayedGame::TakeRequests() {
    if (taken == Requests.All.size()) return false;
    while (taken < Requests.All.size()) {
        auto request = Requests.All[taken++];
        std::ranges::move(Sandbox::TakeRequest(request.MessageId, request.Bytes, Server.State, Server.Others),
                          std::back_inserter(answers));
    }
    return true;
}

// The list and its index must be reset together. With taken left at 5 and an empty list,
// TakeRequests would report news in every frame and Settle would run out of patience. Requests not
// yet taken are lost, so settle first.
void PlayedGame::Forget() {
    Requests.All.clear();
    Callbacks.Reports.Take();
    taken = 0;
}

// Goes past the answers queue, so news told from outside overtakes replies still waiting there.
void PlayedGame::Tell(const Sandbox::Answers& told) {
    for (auto& message : told) messages.OnMessage(message.Id, message.Record);
}

// What the client does by itself, and what it shows.
void PlayedGame::Handle(const std::shared_ptr<GameEvent>& event) {
    // Comes first, so an observer sees the event before Dialogs and Asked change.
    OnEvent(*event);
    if (auto* step = dynamic_cast<AchievementProgressionEvent*>(event.get())) Client::CountStep(Game, *step);
    if (auto* info = dynamic_cast<InfoEvent*>(event.get()); info && !info->Calls.empty())
        Dialogs.push_back({info->NotificationId.StringValue(), info->Calls});
    if (auto* info = dynamic_cast<BattleInfoEvent*>(event.get()); info && !info->Calls.empty())
        Dialogs.push_back({info->NotificationId.StringValue(), info->Calls});
    if (auto* slide = dynamic_cast<BattleSlideEvent*>(event.get()); slide && !slide->DisableCalls.empty())
        Dialogs.push_back({slide->SlideId.StringValue(), slide->DisableCalls});
    if (auto* slide = dynamic_cast<TutorialEvent*>(event.get()); slide && !slide->DisableCallbacks.empty())
        Dialogs.push_back({slide->TutorialId.StringValue(), slide->DisableCallbacks});
    // A newer question replaces the older one.
    if (auto asked = std::dynamic_pointer_cast<PlayerActionEvent>(event)) Asked = asked;
    if (auto* bought = dynamic_cast<InAppPurchaseFinishedEvent*>(event.get()); bought && bought->Success)
        GameExts::Send<InAppPurchaseCompleteAction>(Game, [&](auto& action) {
            action.OnSuccessRoutine = bought->OnSuccessRoutine;
            action.OnSuccessAction = bought->OnSuccessAction;
        });
}

// The groups match materials by position, and a group stays short or empty when too few heroes
// fit. Earlier materials choose first, in the order of the collection.
SacrificeGroups Offer(Metagame& rules, const std::vector<HeroSacrificeData>& materials, const HeroId& target) {
    auto fits = [&](const Hero& hero, const HeroSacrificeData& material) {
        // A material of type Hero asks for that very hero, so stars and validity are not checked.
        if (material.Type == HeroSacrificeType::Hero) return hero.HeroDataId == material.HeroDataId;
        bool isOfElement = material.Type != HeroSacrificeType::Element || hero.Elements() == material.Element;
        return isOfElement && hero.HeroData().Stars == material.Stars && rules.HeroEngine->IsValidSacrifice(hero.Id, material.Type);
    };
    SacrificeGroups groups;
    // Starting with the target keeps it from being offered for itself; adding each chosen hero
    // keeps him out of later groups.
    std::vector<HeroId> used = {target};
    for (auto& material : materials) {
        auto& group = groups.emplace_back();
        for (auto& id : rules.Player.HeroCollection().CollectedHeroes()) {
            auto& hero = rules.HeroEngine->GetHero(id);
            if (!fits(hero, material) || int32_t(group.size()) == material.Count || std::ranges::count(used, id) || IsInAnyParty(rules, id)) continue;
            group.push_back(id);
            used.push_back(id);
        }
    }
    return groups;
}
