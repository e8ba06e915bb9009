#pragma once

#include "client/screens/client_base.h"

namespace Qor::Client {

class DailyQuestsClient : public ClientBase {
public:
    explicit DailyQuestsClient(MetaClient& meta);
    ~DailyQuestsClient() override;
    static void RegisterTypes(Platform::Types& types);

    void TryOpenQuestMenu();                                                // the quests, or the achievements where there are no quests
private:
    struct Parts;
    const std::unique_ptr<Parts> parts;
};

}
