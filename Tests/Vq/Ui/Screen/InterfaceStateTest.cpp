#include <gtest/gtest.h>

#include "Vq/Ui/Screen/UiInterfaceState.h"

TEST(InterfaceState, APageThatReplacesAnotherKeepsTheWayOn) {
    enum { START, FORM, OTHER_FORM, DONE, PAGES };
    UiInterfaceState pages(PAGES, FORM);
    pages.SetForwardOf(FORM, DONE);
    pages.SetBackOf(OTHER_FORM, START);
    EXPECT_FALSE(pages.Change(FORM));

    EXPECT_TRUE(pages.Change(OTHER_FORM));
    EXPECT_EQ(pages.GoForward(), DONE);
    EXPECT_EQ(pages.GoBack(), OTHER_FORM);
    EXPECT_EQ(pages.GoBack(), START);
    EXPECT_EQ(pages.GoForward(), OTHER_FORM);
}
