/*
 * Builds the inbox list from two sources: vouchers, which are claimed or dismissed, and messages,
 * which are only read and may carry a picture and a link. Opening collects the unread posts,
 * stores their read marks, then draws the list, so that they still look new through later redraws.
 * The state of a voucher lies with the VoucherEngine, the read marks of posts in the preferences.
 * A claim or dismissal draws the whole list again and then refreshes the marker, whose number
 * CountNew works out.
 */
#include "client/screens/chests/inbox.h"

#include "client/screens/chests/rewards.h"
#include "client/screens/chests/voucher_reward.h"
#include "client/screens/meta_client.h"
#include "client/shell/action_blocker.h"
#include "client/shell/client_handler.h"
#include "client/shell/scene_tools.h"
#include "client/shell/screen_handler.h"
#include "client/ui/lists/u_scroll_list.h"
#include "client/ui/tap.h"
#include "client/visuals/marker_manager.h"
#include "core/log.h"
#include "engine/config/quest_data.h"
#include "engine/foundation/clock.h"
#include "engine/foundation/language.h"
#include "engine/game/game.h"
#include "engine/game/metagame.h"
#include "engine/player/player.h"
#include "engine/rules/chests/voucher_engine.h"
#include "platform/content/content.h"
#include "platform/scene/view.h"
#include "platform/storage/preferences.h"
#include "platform/ui/button.h"
#include "platform/ui/open_url.h"
#include "platform/ui/text.h"
#include "protocol/messages.h"

namespace Qor::Client {

using namespace Engine;
using namespace Platform;
using Pb::Game::Voucher;

struct Inbox::Parts : ViewOf<Inbox::Parts> {
    static inline const Strings Of{"Screens/Inbox"};
    Link<Button> CloseButton{*this, "CloseButton"};
    Link<UScrollList> MailList{*this, "MailList"};
    Link<Object> NoMail{*this, "NoMail"};
};

struct Inbox::Letter : ViewOf<Inbox::Letter> {
    static inline const Strings Of{"Menu/InboxListLayout"};
    Link<Text> TitleNew{*this, "TitleNew"}, TitleRead{*this, "TitleRead"}, TimeNew{*this, "TimeNew"}, TimeRead{*this, "TimeRead"},
        DescriptionNew{*this, "DescriptionNew"}, DescriptionRead{*this, "DescriptionRead"};
    Link<Object> HeaderImage{*this, "HeaderImage"}, Buttons{*this, "Buttons"}, Rewards{*this, "Rewards"};
    Link<Image> Picture{*this, "HeaderImage/Image"};
    Link<Button> Touch{*this, ""}, Claim{*this, "ClaimButton"}, Dismiss{*this, "DismissButton"};
};

Inbox::Inbox(MetaClient& client) : ClientBase(client, ScreenType::Inbox), parts(Bound<Parts>()) {
    OnBack(*parts->CloseButton, 100, [this] {
        screens.DisableWindow();
        meta.SetActivityUI("hub");
    });
    hub.MarkerManager->Add("Inbox", [this] { return CountNew(); });
}
Inbox::~Inbox() = default;

static std::string ReadMark(const std::string& post) { return "inbox:read:" + post; }      // shared by all players of the device

bool Inbox::IsRead(const std::string& post) const { return hub.Preferences.GetInt(ReadMark(post)) == 1; }

// A viewed voucher no longer counts, though its letter looks new while it is unclaimed. Two
// unclaimed vouchers, one of them viewed, and one unread post give 2.
int32_t Inbox::CountNew() const {
    auto& mail = *metagame.VoucherEngine;
    auto isNew = [&](auto& voucher) { return voucher->State == Voucher::Status::Unclaimed && !mail.IsVoucherViewed(voucher->Id); };
    auto isUnread = [this](auto& message) { return !IsRead(message->PostId); };
    return int32_t(std::ranges::count_if(mail.Vouchers(), isNew) + std::ranges::count_if(mail.GetActiveInboxMessages(), isUnread));
}

void Inbox::OpenInbox() {
    if (screens.ScreenChangeInProgress()) return;
    screens.GoToScreen(ScreenType::Inbox);
    newPosts.clear();
    for (auto& message : metagame.VoucherEngine->GetActiveInboxMessages())
        if (!IsRead(message->PostId)) {
            // Remembered before the mark is set: from the next line on IsRead says yes, and
            // RefreshInbox could not tell the post from an old one.
            newPosts.insert(message->PostId);
            hub.Preferences.SetInt(ReadMark(message->PostId), 1);
        }
    RefreshInbox();
    parts->MailList->ResetPosition();
    metagame.VoucherEngine->MarkInboxViewed();
    hub.MarkerManager->RefreshAllMarkers("Inbox");
}

void Inbox::RefreshInbox() {
    parts->MailList->Clear();
    for (auto& voucher : metagame.VoucherEngine->Vouchers())
        if (voucher->State != Voucher::Status::Dismissed) AddVoucher(voucher);
    for (auto& message : metagame.VoucherEngine->GetActiveInboxMessages()) {
        Letter letter;
        // A post that became active after the opening is not in newPosts but has no mark either;
        // it looks new as well, and stays unread until the next OpenInbox.
        Add(letter, message->Title, message->Description, message->StartDate, newPosts.contains(message->PostId) || !IsRead(message->PostId));
        // The letter is a local of this loop and the picture may come later, so the callback takes
        // references to the two objects and its own copy of the url.
        auto showPicture = [header = Ref<Object>(*letter.HeaderImage), image = Ref<Image>(*letter.Picture), url = message->ImageUrl] {
            if (!image) return;                                             // the list has been built anew
            image->Sprite = url;
            header->SetActive(true);
        };
        if (meta.TryLoadImageFromUrl(message->ImageUrl, showPicture)) showPicture();
        if (!message->LinkUrl.empty()) OnTap(*letter.Touch, [url = message->LinkUrl] { OpenUrl(url); });
    }
    parts->NoMail->SetActive(parts->MailList->GetItems().empty());
}

// Makes the letter and lists it in its plainest form, without header or buttons; the caller then
// switches on what it needs through the links bound here.
void Inbox::Add(Letter& letter, const std::string& title, const std::string& text, const std::string& date, bool isNew) {
    letter.Bind(world.The<Content>().Make(Letter::Of.front(), world.Workshop));
    for (auto [shown, hidden, words] : {std::tuple(&letter.TitleNew, &letter.TitleRead, &title), {&letter.TimeNew, &letter.TimeRead, &date},
                                        {&letter.DescriptionNew, &letter.DescriptionRead, &text}}) {
        // The tuples are written for a new letter. For a read one the swap makes TitleRead the
        // text that is set and shown, and TitleNew the one hidden.
        if (!isNew) std::swap(shown, hidden);
        (*shown)->SetText(*words);
        (*shown)->Owner().SetActive(true);
        (*hidden)->Owner().SetActive(false);
    }
    letter.HeaderImage->SetActive(false);
    letter.Buttons->SetActive(false);
    parts->MailList->Add(letter.Root());
}

// A letter has room for nine kinds of heroes.
static void LimitHeroes(const Voucher& voucher, std::vector<HeroDataId>& heroes) {
    constexpr size_t most = 9;
    std::vector<HeroDataId> kinds;
    for (auto& hero : heroes)
        if (std::ranges::count(kinds, hero) == 0) kinds.push_back(hero);
    if (kinds.size() <= most) return;
    ClientLog.Warning("Inbox message {0} reward data has {1} heroes, UI only supports 9! Not showing the rest.", voucher.Id, kinds.size());
    // The limit is on kinds, so 12 heroes of 3 kinds all stay. The tenth kind to appear has index
    // 9 and goes with all its copies, while repeats of the first nine remain.
    std::erase_if(heroes, [&](auto& hero) { return std::ranges::find(kinds, hero) - kinds.begin() >= int64_t(most); });
}

void Inbox::AddVoucher(const std::shared_ptr<Voucher>& voucher) {
    // Without a translation in the player's language or in English, the plain message serves as
    // title and as text.
    std::string title = voucher->Message, text = title;
    for (auto& locale : {GetActiveLocale(game.Callbacks.Language()), std::string("EN")}) {
        auto own = std::ranges::find_if(voucher->LocalizedMessage, [&](auto& words) { return std::string(words->Language) == locale; });
        if (own == voucher->LocalizedMessage.end()) continue;
        title = (*own)->Title, text = (*own)->Message;
        break;
    }
    auto reward = VoucherRewardData(*voucher, conf);
    // Unclaimed alone is not enough: a voucher whose reward counts as nothing gets the Dismiss
    // button, so exactly one of the two shows.
    bool isNew = voucher->State == Voucher::Status::Unclaimed, canClaim = isNew && reward.GetFirstRewardCount() > 0;
    Letter letter;
    Add(letter, title, text, voucher->Created ? DateOf(voucher->Created->MillisecondsSinceEpoch).ToString() : "", isNew);
    letter.Buttons->SetActive(true);
    letter.Claim->Owner().SetActive(canClaim);
    letter.Dismiss->Owner().SetActive(!canClaim);
    // Only this copy is cut to what the letter can hold; Claim below gets the full reward, so the
    // heroes left out here still fly in.
    auto shown = reward;
    LimitHeroes(*voucher, shown.HeroIds);
    if (canClaim) meta.Rewards->RefreshRewardItems(*letter.Rewards, shown, {.RefreshType = RewardItemRefreshType::Instantiate, .PrioritizeHeroes = true});
    OnTap(*letter.Claim, [this, id = std::string(voucher->Id), reward] { Claim(id, reward); });
    OnTap(*letter.Dismiss, [this, id = std::string(voucher->Id)] {
        metagame.VoucherEngine->DismissVoucher(id);
        RefreshInbox();
        hub.MarkerManager->RefreshAllMarkers("Inbox");
    });
}

void Inbox::Claim(const std::string& voucher, const RewardData& reward) {
    // The reward is copied once more: the reference belongs to the tap handler of a letter that
    // RefreshInbox clears away.
    metagame.VoucherEngine->ClaimVoucher(voucher, hub.ActionBlocker->Until([this, reward](bool success) {
        // These three follow a failed claim too, so that list and marker match the engine's state
        // either way; only the flight depends on success.
        hub.RefreshPlayerStats();
        RefreshInbox();
        hub.MarkerManager->RefreshAllMarkers("Inbox");
        if (success) meta.Rewards->InstantiateRewardFx(reward);
    }));
}

}
