#include "client/visuals/scene_scripts.h"

#include "core/setting.h"
#include "platform/content/content.h"
#include "platform/draw/renderer.h"
#include "platform/scene/world.h"
#include "platform/storage/files.h"

#include <cmath>
#include <numbers>

namespace Qor::Client {

using namespace Platform;

void SetImageFillPercentage::LateUpdate() {
    progress = animate ? progress + (fillPercentage - progress) * 0.2f : fillPercentage;
    if (auto image = Owner().Get<Image>()) image->SetFill(progress);
}

Color ColorContainer::GetColor(int32_t index) const {
    return Colors.empty() ? Color{} : Colors[size_t(std::clamp(index, 0, int32_t(Colors.size()) - 1))];
}

Running coinAttract::Initiate(int32_t maxParticles) { return Coroutines().Start("Fly", FlyAll(maxParticles)); }

Routine coinAttract::FlyAll(int32_t count) {
    constexpr float between = 0.1f;
    if (Owner().ChildCount() == 0) co_return;
    auto& model = Owner().Child(0);
    float first = std::max(0.0f, 0.3f - 0.03f * float(count));
    std::vector<std::pair<Ref<Object>, Vec2>> pieces;
    for (int32_t i = 0; i < count; i++) {
        float angle = float(i) * 2.4f;                                      // evenly around the middle
        Vec2 start = Vec2(std::cos(angle), std::sin(angle)) * (spread * std::sqrt(float(i + 1) / float(count)));
        auto& piece = World().The<Content>().Copy(model, Owner());
        piece.Slide(start);
        piece.SetActive(true);
        pieces.emplace_back(piece, start);
    }
    model.SetActive(false);
    float end = first + lifeTime + between * float(std::max(count - 1, 0));
    for (float passed = 0; passed < end; passed += World().Time.Delta) {
        for (size_t i = 0; i < pieces.size(); i++) {
            auto& [piece, start] = pieces[i];
            float way = std::clamp((passed - first - between * float(i)) / lifeTime, 0.0f, 1.0f);
            float eased = way * way * way * (way * (way * 6 - 15) + 10);
            if (!piece) continue;
            piece->Slide(start + (target.XY() - start) * eased);
            if (way >= 1) piece->SetActive(false);
        }
        co_yield Nothing;
    }
    Owner().Destroy();
}

void Trail::LateUpdate() {
    auto head = Owner().Position();
    if (!hasMoved) tail = head;
    hasMoved = true;
    float kept = std::exp(-World().Time.Delta / lifeTime);
    tail = head + (tail - head) * kept;
    Vec2 way = (tail - head).XY();
    if (!Owner().Pose) Owner().Pose = std::make_unique<Pose>();
    Owner().Pose->Turn = std::atan2(way.X, way.Y) * 180 / std::numbers::pi_v<float>;
    if (auto image = Owner().Get<Image>(); image && !colors.empty()) image->Color = colors.front();
}

void Vx_ModelRotator::OnEnable() {
    if (!ResetOnEnable) return;
    if (!Owner().Pose) Owner().Pose = std::make_unique<Pose>();
    Owner().Pose->Turn = ResetRotation;
}

void Vx_ModelRotator::LateUpdate() {
    if (!Owner().Pose) Owner().Pose = std::make_unique<Pose>();
    Owner().Pose->Turn -= speedZ * World().Time.Delta;
}

void circularMotion::Update() {
    timeCounter += World().Time.Delta * speed;
    Owner().SetLocalPosition(Vec2(std::cos(timeCounter) * width, std::sin(timeCounter) * height));
}

void FollowFillAmount::LateUpdate() {
    if (!Target) return;
    auto& bar = Target->Owner();
    Owner().SetLocalPosition(Vec2(bar.Rect().Min.X + bar.Size().X * Target->Fill(), Owner().LocalPosition().Y));
}

void CAptureGif::Start() { Run(Capture()); }

Routine CAptureGif::Capture() {
    for (int32_t i = 1; i <= noOfFrames; i++) {
        co_yield EndOfFrame();
        ReplaceFile(DataFolder("qor") / ScreenshotDir / Format("{0}{1}.png", ScreenshotPrefix, i), Shot(World()).ToPng());
    }
}

}
