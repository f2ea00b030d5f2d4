/*
 * Checks how long pictures live and who shares them. Icons from Assets outlast dispose(),
 * backgrounds are made anew after it, and makeIcon() results stay until a memory warning finds
 * them without a holder. Weak pointers are looked at after Object::freeEnded(), so that objects
 * without holders have had their chance to go.
 */
#include "sys/assets/Assets.h"

#include "platform/Application.h"
#include "sys/assets/makeIcon.h"
#include "sys/imageManager/ImageBitmapData.h"
#include "sys/theme/AppTheme.h"

#include <gtest/gtest.h>

TEST(AssetsTest, iconsAreSharedAndStay)
{
    const auto white = Assets::getAsset(IconId::ICON_LEFT, 0xFFFFFF);
    // One holder's dispose() must not spoil the shared icon: its pixels are still read below.
    white->dispose();
    EXPECT_EQ(Assets::getAsset(IconId::ICON_LEFT, 0xFFFFFF), white);
    const auto own = Assets::getAsset(IconId::ICON_LEFT);
    EXPECT_NE(own, white);
    const QRect visible = own->visibleBox();
    ASSERT_FALSE(visible.isEmpty());
    EXPECT_EQ(white->visibleBox(), visible);
    EXPECT_EQ(white->histogram()[0], white->histogram()[3]);
}

TEST(AssetsTest, aForgottenIconLivesOnForItsHolder)
{
    const auto held = Assets::getAsset(IconId::ICON_LEFT);
    Assets::removeAsset(IconId::ICON_LEFT);
    // The second removal finds no entry and must do nothing.
    Assets::removeAsset(IconId::ICON_LEFT);
    EXPECT_FALSE(held->isDisposed());
    EXPECT_NE(Assets::getAsset(IconId::ICON_LEFT), held);
}

TEST(AssetsTest, backgroundsComeBackAfterTheirHolders)
{
    const auto first = Assets::getBackground(IconId::CHAT_BACK_1);
    EXPECT_GT(first->height(), 500);
    first->dispose();
    const auto second = Assets::getBackground(IconId::CHAT_BACK_1);
    EXPECT_NE(second, first);
    EXPECT_FALSE(second->isDisposed());
    // The first background has already been replaced, so giving it back must leave its successor
    // alone.
    Assets::removeBackground(first);
    EXPECT_FALSE(second->isDisposed());
    Assets::clearBackgrounds();
    EXPECT_TRUE(second->isDisposed());
}

TEST(AssetsTest, whatNobodyHoldsGoesWhenMemoryIsShort)
{
    // Only weak pointers are kept to this icon and the background, so a cache alone carries them
    // through the first freeEnded().
    std::weak_ptr<ImageBitmapData> unused = makeIcon(IconId::IconSend, 64, 64);
    const auto used = makeIcon(IconId::IconSend, 32, 32);
    std::weak_ptr<ImageBitmapData> background = Assets::getBackground(IconId::CHAT_BACK_1);
    Object::freeEnded();
    EXPECT_FALSE(unused.expired() || background.expired());
    Application::onMemoryWarning().call();
    Object::freeEnded();
    EXPECT_TRUE(unused.expired() && background.expired());
    EXPECT_EQ(makeIcon(IconId::IconSend, 32, 32), used);
}

TEST(AssetsTest, largePicturesGoWithTheirHolder)
{
    // The returned pointer ends with this statement, and no cache may keep the picture.
    std::weak_ptr<ImageBitmapData> gone = drawIcon(IconId::IntroBackImage, 100, 300, true);
    Object::freeEnded();
    EXPECT_TRUE(gone.expired());
    for (const IconId id : {IconId::IntroBackImage, IconId::PaymentsBackground})
        for (const QSize box : {QSize(100, 300), QSize(300, 100)}) {
            const auto picture = drawIcon(id, box.width(), box.height(), true);
            EXPECT_EQ(picture->rect().size(), box);
            // Two opposite corners that are not transparent show that the picture fills the box,
            // whether tall or wide.
            EXPECT_TRUE(picture->pixel(0, 0) && picture->pixel(box.width() - 1, box.height() - 1));
        }
}

TEST(AssetsTest, silhouettesTakeTheColourAsked)
{
    const auto icon = makeIcon(IconId::IconSend, 64, 64, AppTheme::RED_MEDIUM);
    EXPECT_EQ(icon, makeIcon(IconId::IconSend, 64, 64, AppTheme::RED_MEDIUM));
    const QPoint centre = icon->rect().center();
    bool found = false;
    // The middle column is searched for one fully opaque pixel, as edges may be blended.
    for (int y = 0; y < icon->height(); ++y)
        found = found || icon->pixel(centre.x(), y) == (0xFF000000 | AppTheme::RED_MEDIUM);
    EXPECT_TRUE(found);
}

TEST(AppThemeTest, paletteAndLetters)
{
    // No argument and an empty text differ: the latter gives 0xC8CCCB below.
    EXPECT_EQ(AppTheme::getColorFromPallete(), 0x924942);
    for (const auto& [text, colour] :
        {std::pair {"A", 0x868277}, {"Anna", 0x607661}, {"null", 0xBDB3A9}, {"", 0xC8CCCB}})
        EXPECT_EQ(AppTheme::getColorFromPallete(QString(text)), colour) << text;
    for (const auto& [text, isSupported] :
        {std::pair {"1", false}, {"Ё", false}, {"ё", true}, {"Z", true}, {"1a", true}, {"я", true}})
        EXPECT_EQ(AppTheme::isLetterSupported(QString::fromUtf8(text)), isSupported) << text;
}
