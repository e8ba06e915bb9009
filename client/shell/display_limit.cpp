/*
 * Derives from the name of a graphics chip how wide a picture it should draw, and stores the
 * resolution that follows. HorizontalLimit takes the first two numbers in the name as model and
 * submodel and looks them up by chip family. RecordResolution applies the result to the real
 * display and keeps its proportions.
 */
#include "client/shell/display_limit.h"

#include "core/log.h"

#include <cmath>
#include <regex>

namespace Qor::Client {

namespace {

struct Chip {
    int32_t Model = 0, SubModel = 0;
    std::string Name;                                                       // in small letters
    bool Has(const char* part) const { return Name.find(part) != std::string::npos; }
};

struct Step {
    int32_t LastModel, Limit;
};

// Steps must rise by LastModel, because the first one that reaches the model wins: Adreno 320 is
// past 309 and gets 900. Model 0 means that the name held no number.
int32_t LimitOf(int32_t model, std::initializer_list<Step> steps) {         // 0 above the last
    if (model == 0) return 0;
    for (auto& step : steps)
        if (model <= step.LastModel) return step.Limit;
    return 0;
}

int32_t LimitOf(const Chip& chip) {
    if (chip.Has("adreno")) return LimitOf(chip.Model, {{309, 720}, {320, 900}, {330, 1024}, {420, 1080}, {530, 1440}});
    if (chip.Name.starts_with("intel")) return chip.Has("baytrail") ? 900 : 0;
    if (chip.Has("mali")) {
        int32_t cores = chip.SubModel;
        // "mali-t760 mp6" has model 760 and submodel 6, so it gets 1440.
        int32_t small = cores > 7 ? 1600 : cores >= 6 ? 1440 : 1080, large = cores > 11 ? 1600 : cores >= 6 ? 1440 : 1080;
        return LimitOf(chip.Model, {{624, 720}, {720, 1080}, {760, small}, {830, 1080}, {880, large}});
    }
    if (chip.Has("powervr")) {
        if (chip.Has("rogue han") || chip.Has("rogue hood")) return 1080;
        switch (chip.Model) {
        case 6100: return 720;
        case 6200: case 6230: case 6400: case 6430: return 1080;
        case 6630: return 1440;
        default: return 0;
        }
    }
    if (chip.Has("vivante")) return chip.Model <= 7600 ? 720 : 0;
    return 0;
}

}

int32_t HorizontalLimit(std::string graphics, int32_t nativeWidth) {
    Chip chip{.Name = std::move(graphics)};
    // Has compares with small letters. The sign passes as unsigned char because tolower isn't
    // defined for negative values.
    std::ranges::transform(chip.Name, chip.Name.begin(), [](unsigned char sign) { return char(std::tolower(sign)); });
    static const std::regex number("\\d+");
    auto found = std::sregex_iterator(chip.Name.begin(), chip.Name.end(), number);
    for (auto* part : {&chip.Model, &chip.SubModel})
        if (found != std::sregex_iterator()) *part = TryParseNumber<int32_t>((found++)->str()).value_or(0);
    WriteLog(LogLevel::Debug, "client", Format("Device: {0} Model: {1}, SubModel: {2}", chip.Name, chip.Model, chip.SubModel));
    int32_t limit = LimitOf(chip);
    // Applies only below 15/16 of the native width: 1440 counts on a display of 1920, but not on
    // one of 1536. The wide type keeps the products from overflowing.
    bool saves = int64_t(limit) * 768 < int64_t(nativeWidth) * 720;         // else it is not worth a blurred picture
    ClientLog.Debug(saves ? "Horizontal limit: {0}" : "Horizontal limit(not applied): {0}", limit);
    return saves ? limit : 0;
}

float PictureDetail(int32_t memory) {
    constexpr int32_t little = 512;
    return memory <= little ? 0.5f : 1;
}

void RecordResolution(Platform::Preferences& preferences, const std::string& graphics, Platform::Vec2 pixels) {
    int32_t native = int32_t(pixels.X), nativeHeight = int32_t(pixels.Y);
    ClientLog.Debug("Screen Width: {0} Screen Height: {1}", native, nativeHeight);
    int32_t limit = HorizontalLimit(graphics, native);
    // 2560x1440 with a limit of 1080 gives 607.5 lines, rounded up to 608.
    int32_t width = limit > 0 ? std::min(native, limit) : native, height = int32_t(std::ceil(float(width * nativeHeight) / float(native)));
    preferences.SetInt("initresx", width);
    preferences.SetInt("initresy", height);
    if (width != native) ClientLog.Debug("Change res: {0}x{1} -> {2}x{3}", native, nativeHeight, width, height);
}

}
