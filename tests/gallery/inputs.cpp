#include "Config.h"
#include "Gallery.h"
#include "gui/button/OptionSwitcherCustomLayout.h"
#include "gui/components/AgreementBox.h"
#include "gui/components/CircleAvatar.h"
#include "gui/components/PageSelector.h"
#include "gui/components/Preloader.h"
#include "gui/components/ScrollPanel.h"
#include "gui/components/SearchBar.h"
#include "gui/components/selector/MultiSelector.h"
#include "gui/components/selector/Selector.h"
#include "gui/components/textEditors/TitleTextEditor.h"
#include "gui/input/InputWithPrompt.h"
#include "gui/input/TextComposer.h"
#include "gui/lightbox/UI.h"
#include "gui/progress/ProgressNavigator.h"
#include "gui/progress/StrenghtIndicator.h"
#include "platform/Picture.h"
#include "platform/Stage.h"
#include "sys/assets/makeIcon.h"
#include "sys/toastMessage/ToastMessage.h"

#include <QJsonObject>

namespace {
int fingers(double count) { return int(count * Config::FINGER_SIZE()); }
int column(const GalleryBoard& board) { return board.viewWidth() - 2 * Config::MARGIN(); }

template <class T> std::shared_ptr<T> addInput(GalleryBoard& board, const QString& label, const QString& mode)
{
    const auto input = make<T>();
    input->setParams(label, mode);
    input->setWidth(std::min(fingers(3.2), column(board)));
    input->activate();
    board.keep(input);
    board.add(input->view());
    return input;
}

void fillInputs(GalleryBoard& board)
{
    board.row("Input: label, text, password, with a limit broken");
    addInput<Input>(board, "First name", Input::MODE_INPUT);
    addInput<Input>(board, "First name", Input::MODE_INPUT)->setValue("Maria Magdalena");
    addInput<Input>(board, "Password", Input::MODE_PASSWORD)->setValue("secret");
    const auto amount = addInput<Input>(board, "Amount", Input::MODE_DIGIT_DECIMAL);
    amount->setMaxValue(100);
    amount->setValue("250");
    amount->setIncorrect(true);

    board.row("Rounded, bottom line, without a frame, with an info box, with a prompt");
    addInput<Input>(board, "Rounded", Input::MODE_INPUT)->setRoundBG(true);
    const auto line = addInput<Input>(board, "Bottom line", Input::MODE_INPUT);
    line->setDownBorder(true);
    line->setRoundBG(false);
    const auto bare = addInput<Input>(board, "Without a frame", Input::MODE_INPUT);
    bare->setBorderVisibility(false);
    bare->setRoundBG(false);
    const auto phone = addInput<Input>(board, "Phone number", Input::MODE_PHONE);
    phone->setInfoBox({.text = "+41"});
    addInput<InputWithPrompt>(board, "", Input::MODE_PHONE)->setLabelText("Phone or wallet number");

    board.row("Title editor");
    const auto title = make<TitleTextEditor>();
    title->setValue("The old boys");
    title->draw(column(board));
    title->activate();
    board.add(title, column(board), Input::inputHeight());

    board.row("Search bar: at rest, searching");
    for (const SearchBar::Mode mode : {SearchBar::MODE_REST, SearchBar::MODE_ACTIVATE}) {
        const auto bar = make<SearchBar>();
        bar->view()->graphics().beginFill(AppTheme::RED_MEDIUM);
        bar->view()->graphics().drawRect(0, 0, column(board), Config::TOP_BAR_HEIGHT());
        bar->setSize(column(board), Config::TOP_BAR_HEIGHT());
        bar->activate();
        board.keep(bar);
        board.add(bar->view(), column(board));
        bar->setMode(mode);
    }
    ToastMessage::setStage(Stage::current());
    ToastMessage::display("The message was copied. It is so long that it takes more than one line of the toast.");
}

ChipSelector::Items categories()
{
    ChipSelector::Items items;
    int total = 3;
    for (const char* name : {"Finance", "Travel", "Law", "Sports and games", "Health", "Cooking"})
        items.push_back(make<SelectorItemData>("", QJsonObject {{"name", name}, {"total", total *= 4}}));
    return items;
}

void fillSelectors(GalleryBoard& board)
{
    board.row("Selector");
    const auto one = make<Selector>();
    one->setGap(fingers(0.15));
    one->setDataProvider({make<SelectorItemData>("Hour", "h"), make<SelectorItemData>("Day", "d"),
        make<SelectorItemData>("Month", "m"), make<SelectorItemData>("For ever", "e")});
    one->setMaxWidth(column(board));
    one->activate();
    board.add(one);

    board.row("Multi-selector");
    const auto several = make<MultiSelector>();
    several->setGap(fingers(0.15));
    several->setDataProvider(categories());
    several->setMaxWidth(column(board));
    several->setSelectedIndexes({1, 3});
    several->activate();
    board.add(several);

    board.row("Progress, strength");
    const auto progress = make<ProgressNavigator>();
    progress->setStepsCount(5);
    progress->selectStep(2);
    const int room = ProgressNavigator::selectedCircleRadius();
    progress->setSize(column(board) - 2 * room, fingers(1));
    const auto holder = make<Sprite>();
    holder->graphics().beginFill(0x222533);
    holder->graphics().drawRect(0, 0, column(board), fingers(1));
    progress->setX(room);
    holder->addChild(progress);
    board.add(holder);
    for (const int level : {1, 3, 6}) {
        const auto strength = make<StrenghtIndicator>();
        strength->setWidth(fingers(1.5));
        strength->setStrenghtLevel(level);
        board.add(strength);
    }

    board.row("Page dots, spinner, avatars, row with own places");
    const auto dots = make<PageSelector>();
    dots->setData({"a", "b", "c"});
    dots->select("b");
    board.add(dots);
    const auto spinner = make<Preloader>();
    spinner->show();
    const auto place = make<Sprite>();
    spinner->setPosition(fingers(0.5), fingers(0.5));
    place->addChild(spinner);
    board.add(place, fingers(1), fingers(1));
    const auto avatar = make<CircleAvatar>();
    avatar->setData(nullptr, fingers(0.5));
    board.add(avatar);
    const auto secret = make<CircleAvatar>();
    secret->setData(nullptr, fingers(0.5), {.secret = true});
    board.add(secret);
    const auto row = make<OptionSwitcherCustomLayout>();
    row->iconPosition = fingers(0.6);
    row->textPosition = fingers(1.2);
    row->create({
        .width = column(board),
        .icon = makeIcon(IconId::LockIcon, fingers(0.4), fingers(0.4)),
        .label = "Notifications",
    });
    row->activate();
    board.add(row, column(board));

    board.row("Agreement, scroll panel");
    const auto agreement = make<AgreementBox>();
    QString text;
    for (int i = 0; i < 30; ++i)
        text += "I agree that this talk is recorded and kept. ";
    agreement->setText(text);
    agreement->setSize(column(board) / 2 - Config::MARGIN(), fingers(3));
    agreement->activate();
    board.add(agreement, column(board) / 2 - Config::MARGIN(), fingers(3));
    const auto panel = make<ScrollPanel>();
    panel->setBackgroundColor(AppTheme::GREY_LIGHT);
    for (int i = 0; i < 8; ++i) {
        const auto input = make<Input>();
        input->setParams(QString("Field %1").arg(i + 1));
        input->setWidth(fingers(2));
        input->view()->setPosition(Config::MARGIN(), i * fingers(1));
        input->activate();
        panel->addObject(input);
        board.keep(input);
    }
    panel->setWidthAndHeight(column(board) / 2 - Config::MARGIN(), fingers(3));
    panel->enable();
    panel->scrollToPosition(fingers(2));
    board.keep(panel);
    board.add(panel->view(), panel->getWidth(), fingers(3));
}

void fillComposer(GalleryBoard& board)
{
    const auto composer = make<TextComposer>();
    composer->setSize(int(Stage::current()->width()), int(Stage::current()->height()));
    Stage::current()->addChild(composer);
    composer->show({}, "Compose message", "Happy birthday, dear Anna! Buy yourself something nice that lasts.");
    board.keep(composer);
}

const GalleryPage inputs {"inputs", &fillInputs};
const GalleryPage selectors {"selectors", &fillSelectors};
const GalleryPage composer {"composer", &fillComposer};
}
