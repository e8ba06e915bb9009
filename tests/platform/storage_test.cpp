/*
 * Checks that files are replaced whole and that preferences survive a normal end, a kill and
 * damage. Save writes everything, while SaveChanges only appends lines for what changed, and
 * opening reads the lines in order, so later ones win, and writes the file afresh. Failures of
 * Preferences go to the log, which the tests count, whereas ReplaceFile throws.
 */
#include "platform/storage/files.h"
#include "platform/storage/preferences.h"
#include "tests/support/fresh_folder.h"
#include "tests/support/log_lines.h"

#include <gtest/gtest.h>

using namespace Qor;
using namespace Qor::Platform;
namespace fs = std::filesystem;

namespace {

struct StorageTest : testing::Test {
    FreshFolder folder;
    fs::path file = folder / "data" / "preferences";
    LogLines errors;
};

TEST_F(StorageTest, ReplacesAFileAsAWhole) {
    EXPECT_EQ(ReadFile(file), std::nullopt);
    ReplaceFile(file, "first");
    // The length is given because the text holds a zero byte, at which a plain literal would end.
    ReplaceFile(file, std::string_view("second\0\n", 8));
    EXPECT_EQ(ReadFile(file), std::string("second\0\n", 8));
    EXPECT_EQ(fs::status(file).permissions(), fs::perms::owner_read | fs::perms::owner_write);

    // The new content is first written under this name, so a folder there makes the write fail
    // before the old file is touched.
    fs::create_directory(file.string() + ".new");                           // nothing can be written beside it
    EXPECT_THROW(ReplaceFile(file, "third"), std::system_error);
    EXPECT_EQ(ReadFile(file), std::string("second\0\n", 8));
}

TEST_F(StorageTest, PreferencesOutlastTheProgram) {
    // Holds the characters that separate fields and lines, the escape character itself, also at
    // the very end, and a byte that is not valid UTF-8. It serves as both key and value.
    const std::string odd = "a\tb\\n\nc \xff\\";
    {
        Preferences preferences(file);
        preferences.SetString("name", "Ada");
        preferences.SetString(odd, odd);
        preferences.SetInt("count", -7);
        preferences.SetInt("gone", 1);
        preferences.Save();
        EXPECT_TRUE(ReadFile(file));
        // Deleted after Save, so only the write at the end of the block can carry it to the next
        // start.
        preferences.Delete("gone");
    }
    Preferences preferences(file);
    EXPECT_EQ(preferences.GetString("name"), "Ada");
    EXPECT_EQ(preferences.GetString(odd), odd);
    EXPECT_EQ(preferences.GetInt("count"), -7);
    // A text is not taken for a number, so the fallback is returned.
    EXPECT_EQ(preferences.GetInt("name", 3), 3);
    EXPECT_EQ(preferences.GetString("absent", "x"), "x");
    EXPECT_FALSE(preferences.Has("gone"));
    EXPECT_TRUE(errors.empty());
}

TEST_F(StorageTest, ChangesOutlastAProgramThatIsKilled) {
    auto killed = std::make_unique<Preferences>(file);                      // its end comes after the next one's start
    killed->SetString("name", "Ada");
    killed->SetInt("count", 1);
    killed->SaveChanges();
    killed->SetInt("count", 2);
    killed->Delete("name");
    killed->SaveChanges();
    // The second batch follows the first, and a deletion gets a line of its own, without which the
    // name would come back on reading.
    EXPECT_EQ(ReadFile(file), "number\tcount\t1\ntext\tname\tAda\nnumber\tcount\t2\ngone\tname\t\n");
    {
        Preferences next(file);
        EXPECT_EQ(next.GetInt("count"), 2);
        EXPECT_FALSE(next.Has("name"));
        // Read while next is still alive, so it was opening that shortened the file.
        EXPECT_EQ(ReadFile(file), "number\tcount\t2\n");
    }
    ReplaceFile(file, "number\tcount\t2\nnumber\tcou");                    // the last line was cut off
    Preferences next(file);
    next.SetInt("other", 3);
    next.SaveChanges();
    // The cut-off line is gone, so the new one does not run on from its remains.
    EXPECT_EQ(ReadFile(file), "number\tcount\t2\nnumber\tother\t3\n");

    fs::remove(file);
    next.SetInt("other", 4);
    next.SaveChanges();                                                     // said once, not in every frame
    next.SetInt("other", 5);
    next.SaveChanges();
    // One for the line that was cut off and one for the missing file, though two saves failed on
    // it. SaveChanges does not create the file again, but Save does, from what is in memory.
    EXPECT_EQ(errors.size(), 2u);
    next.Save();
    EXPECT_EQ(ReadFile(file), "number\tcount\t2\nnumber\tother\t5\n");
}

TEST_F(StorageTest, ADamagedFileKeepsWhatCanBeRead) {
    ReplaceFile(file, "text\tid\tab-12\nnumb?r\tx\t1\n\nnumber\ty\t1z\nnumber\tz\t5\nte");
    Preferences preferences(file);
    EXPECT_EQ(preferences.GetString("id"), "ab-12");
    EXPECT_EQ(preferences.GetInt("z"), 5);
    EXPECT_FALSE(preferences.Has("x") || preferences.Has("y"));
    // One each for the unknown kind, the empty line, the number with a letter behind it and the
    // cut-off end.
    EXPECT_EQ(errors.size(), 4u);

    fs::remove(file);
    fs::create_directory(file);                                             // the file cannot be written: said, not thrown
    preferences.SetInt("z", 6);
    preferences.Save();
    EXPECT_EQ(errors.size(), 5u);
}

}
