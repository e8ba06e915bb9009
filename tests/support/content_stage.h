#pragma once

#include "client/game/types.h"
#include "platform/content/content.h"
#include "tests/support/stage.h"

#include <gmock/gmock.h>

// A stage with the client's widgets and templates, for what a few lines of content make.
struct ContentStage : testing::Test {
    ::Stage Stage;
    ContentStage() {
        Qor::Client::RegisterClientTypes(Stage.World);
        Stage.World.The<Qor::Platform::Content>().AddFolder("content");
    }
    Qor::Platform::Object& Make(const std::string& test) {                  // a template with the id "Test"
        auto& content = Stage.World.The<Qor::Platform::Content>();
        content.AddFile("test.xml", "<content>" + test + "</content>");
        return content.Make("Test", Stage.Canvas);
    }
};
