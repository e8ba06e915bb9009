#pragma once

#include "client/shell/game_messages.h"
#include "engine/config/config.h"
#include "engine/config/product_data.h"
#include "engine/rules/shop/offer_engine.h"
#include "sandbox/game_data.h"
#include "sandbox/requests.h"
#include "tests/support/game_run.h"

// A game whose requests are answered as the sandbox server does, with its other players. The server's clock is that of the game.
struct AnsweredRun : GameRun {
private:
    std::function<int64_t()> realTime = Qor::Sandbox::Now;
public:
    Qor::Client::GameMessages Messages{Game};
    Qor::Sandbox::Neighbours Neighbours;
    std::string ServerState = World.FirstState;                             // the player as the server has him
    bool LineIsDown = false;                                                // requests wait until it is back
    std::function<bool(Qor::Sandbox::ServerMessage&)> OnTheWay = [](auto&) { return true; };       // what comes may be changed; false: it gets lost

    explicit AnsweredRun(const std::string& player = "veteran", const PlayerChange& change = {})
        : GameRun(player, change), Neighbours(StartServer(), *World.Login->Config, World.Player().Id().StringValue()),
          answered(World.Requests.All.size()) {
        World.Login->AuthReply->Guild = Neighbours.Guild;
        for (auto& greeting : Neighbours.Greet(World.Player().State())) Messages.OnMessage(greeting.Id, greeting.Record);
        BetweenPolls = [this] { Answer(); };
    }
    ~AnsweredRun() override { Qor::Sandbox::Now = realTime; }

    void Answer() {
        while (!LineIsDown && answered < World.Requests.All.size()) {
            auto request = World.Requests.All[answered++];
            Deliver(Qor::Sandbox::TakeRequest(request.MessageId, request.Bytes, ServerState, Neighbours));
        }
    }
    void LiveOn() {                                                         // as the server does every few seconds
        Deliver(Neighbours.LiveOn(Qor::Pb::Read<Qor::Pb::Game::PlayerState>(ServerState)));
    }
    void OpenStore() {                                                      // it sells all that costs money, offers too
        for (auto& product : Game.Configs().Products)
            if (product->Type == Qor::Engine::ProductType::Money) World.Store.Sell(product);
        Game.Metagame().OfferEngine->UpdateOffers();
    }
private:
    void Deliver(Qor::Sandbox::Answers answers) {
        for (auto& answer : answers)
            if (OnTheWay(answer)) Messages.OnMessage(answer.Id, answer.Record);
    }
    Qor::Sandbox::Neighbours::Messages StartServer() {
        Qor::Sandbox::Now = [this] { return World.Clock.Now; };
        return Qor::Sandbox::Messages();
    }
    size_t answered;
};
