#pragma once

#include <memory>
#include <string>
#include <string_view>

namespace Qor::Platform { class World; }

namespace Qor::Client {

// Words that nobody shall read in names and chats: those of content/blacklist.txt, world.The<WordFilter>().
class WordFilter {
public:
    explicit WordFilter(Platform::World&);
    explicit WordFilter(std::string_view blacklist);                        // between commas; each may be a regular expression
    ~WordFilter();
    bool IsMatch(const std::string& text) const;
    std::string Filter(const std::string& text) const;                      // without them, and without the blank before each
private:
    struct Pattern;
    std::unique_ptr<Pattern> pattern;                                       // none without words
};

}
