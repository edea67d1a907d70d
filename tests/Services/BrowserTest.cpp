#include "Services/Browser/Browser.h"

#include <gtest/gtest.h>

TEST(Browser, OpensSecurePagesAndTheStoreOnly) {
    for (auto address :
         {"https://example.org", "https://example.org/help?from=game&id=7#lives", "market://details?id=lantern", "itms-apps://apps/1"})
        EXPECT_TRUE(Browser::MayOpen(address)) << address;
    for (auto address :
         {"", "https://", "https:///etc/passwd", "http://example.org", "file:///etc/passwd", "javascript:alert(1)", "--help", "HTTPS",
          "https://example.org/ --new", "https://example.org/\"; rm -r ~", "https://example.org/`id`", "https://example.org/\n"})
        EXPECT_FALSE(Browser::Open(address)) << address;
}
