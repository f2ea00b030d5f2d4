/*
 * Puts ready-made controls on gallery pages, each in a chosen state: closed choice fields,
 * buttons, chips, text editors, step and strength signs, avatars and agreement boxes. A control is
 * made, given its data and size and then added to the board, in many cases after activate(). The
 * search bar and the input with a prompt are not added themselves: the board gets their view(),
 * and the object goes to keep(), as the local pointer ends with the loop pass. GalleryPage objects
 * at the end group the functions into pages.
 */
#include "Config.h"
#include "Gallery.h"
#include "data/screenAction/ScreenAction.h"
#include "gui/button/ActionButton.h"
#include "gui/button/BitmapButtonWithText.h"
#include "gui/button/DDCardButton.h"
#include "gui/button/DDFieldButton.h"
#include "gui/button/InfoButtonPanel.h"
#include "gui/button/InviteContactButton.h"
#include "gui/button/OptionSwitcherCustomLayout.h"
#include "gui/button/RectangleButton.h"
#include "gui/components/AgreementBox.h"
#include "gui/components/CircleAvatar.h"
#include "gui/components/SearchBar.h"
#include "gui/components/selector/MultiSelector.h"
#include "gui/components/selector/Selector.h"
#include "gui/components/textEditors/TitleTextEditor.h"
#include "gui/image/ImageFrames.h"
#include "gui/input/InputWithPrompt.h"
#include "gui/progress/ProgressNavigator.h"
#include "gui/progress/StrenghtIndicator.h"
#include "langs/Lang.h"
#include "platform/Stage.h"
#include "sys/assets/makeIcon.h"
#include "sys/imageManager/ImageBitmapData.h"
#include "vo/users/UserVO.h"
#include "vo/users/adds/UserBanRavloVO.h"

#include <QJsonObject>

namespace {
// --- Buttons ---

void choices(GalleryBoard& board)
{
    board.row("Closed fields: nothing chosen, a text, a new card, a prepaid one, an own one, a short number");
    const auto add = [&board](const auto& field) {
        field->setSize(board.column(), Config::fingers(0.8));
        field->activate();
        board.add(field);
    };
    add(make<DDFieldButton>(nullptr));
    add(make<DDFieldButton>(nullptr, say("Settings of the channel and its members")));
    // The cards differ in their keys as well as their values: the number comes as "number" or
    // "masked", the currency as "currency" or "ccy". The two "CHF" cards are alike but for the
    // amount, where 1093250.75 needs two digits more than 93250.75.
    for (const QJsonObject& card : {
             QJsonObject {{"number", 0}},
             QJsonObject {{"number", "5412345678901234"}, {"available", "1250.50"}, {"currency", "EUR"}},
             QJsonObject {{"masked", "541234XXXXXX1234"}, {"available", "93250.75"}, {"ccy", "CHF"}},
             QJsonObject {{"masked", "541234XXXXXX1234"}, {"available", "1093250.75"}, {"ccy", "CHF"}},
             QJsonObject {{"number", "1234"}, {"available", "12"}, {"currency", "EUR"}},
         })
        add(make<DDCardButton>(nullptr, card));
}

// The least that an ActionButton can be given: it carries an icon, and execute() does nothing, so
// pressing the button in the gallery has no effect.
class Action : public ScreenAction {
public:
    explicit Action(IconId icon) { setIconClass(icon); }
    void execute() override {}
};

void textButtons(GalleryBoard& board)
{
    board.row("With a text: at the left, the right, the middle");
    for (const Align align : {Align::Left, Align::Right, Align::Center}) {
        const auto button = make<BitmapButtonWithText>(TextButtonLook {
            .width = board.column() / 2 - Config::MARGIN(),
            .height = Config::fingers(0.7),
            .label = say("Close"),
            .icon = align == Align::Center ? nullptr : BitmapButtonWithText::closeButtonIcon(),
            .align = align,
            .colour = 0xFFA12D31,
        });
        button->activate();
        board.add(button);
    }
    const auto bar = plate(Config::fingers(2), Config::TOP_BAR_HEIGHT(), AppTheme::RED_MEDIUM);
    double x = 0;
    for (const IconId icon : {IconId::SearchButtonIconWhite, IconId::PaymentsRefreshIcon}) {
        const auto button = make<ActionButton>(make<Action>(icon));
        button->build(Config::FINGER_SIZE(), Config::TOP_BAR_HEIGHT());
        // The variable x is the left edge of the next button's slot. The overflow constants shift
        // the button inside its slot and are not added to x, which grows by fullWidth() alone:
        // with a full width of 80 the slots begin at 0 and 80.
        button->setPosition(x + button->LEFT_OVERFLOW, button->TOP_OVERFLOW);
        x += button->fullWidth();
        button->activate();
        bar->addChild(button);
    }
    board.add(bar);
    const auto invite = make<InviteContactButton>(nullptr);
    invite->draw();
    invite->activate();
    board.add(invite);

    board.row("Bars: \"OK\", a text of two lines; the panel with a message");
    for (const QString& text : {QString(), say("Confirm the choice of the people who see it")}) {
        const auto confirm = make<RectangleButton>(QString(), AppTheme::RED_MEDIUM);
        // The empty text is the sample that the caption calls "OK", so that word has to come from
        // the button itself.
        confirm->setValue(text);
        confirm->setWidth(board.column());
        confirm->activate();
        board.add(confirm);
    }
    for (const QString& text : {QString(Lang::forwardMessage), QString(Lang::emergencyMoreInfoButton)}) {
        const auto panel = make<InfoButtonPanel>();
        panel->setViewWidth(board.column());
        panel->setText(text);
        panel->activate();
        panel->show();
        board.add(panel);
    }
}

// --- Chips ---

void chips(GalleryBoard& board)
{
    board.row("One of several: in rows, in a column");
    for (const char* layout : {Selector::LAYOUT_HORIZONTAL, Selector::LAYOUT_VERTICAL}) {
        const auto selector = make<Selector>(layout, 1);
        selector->setGap(Config::fingers(0.15));
        selector->setDataProvider({make<SelectorItemData>(say("Hour"), "h"), make<SelectorItemData>(say("Day"), "d"),
            make<SelectorItemData>(say("Month"), "m"), make<SelectorItemData>(say("For ever"), "e")});
        selector->setMaxWidth(board.column());
        selector->activate();
        board.add(selector);
    }
    board.row("Several of many");
    ChipSelector::Items items;
    // Multiplied by 4 before it is stored, so the items get 12, 48, 192, 768, 3072 and 12288:
    // counts of two to five digits beside names of different lengths. The items' label stays
    // empty; name and total travel in the data object.
    int total = 3;
    for (const char* name : {"Finance", "Travel", "Law", "Sports and games", "Health", "Cooking"})
        items.push_back(make<SelectorItemData>("", QJsonObject {{"name", say(name)}, {"total", total *= 4}}));
    const auto several = make<MultiSelector>();
    several->setGap(Config::fingers(0.15));
    several->setDataProvider(items);
    several->setMaxWidth(board.column());
    // Counted from 0, these are "Travel" and "Sports and games". The items have to be set first,
    // as the indexes refer to them.
    several->setSelectedIndexes({1, 3});
    several->activate();
    board.add(several);
}

// --- Texts to type ---

void editors(GalleryBoard& board)
{
    board.row("Search bar: at rest, searching, with a text");
    for (const int state : {0, 1, 2}) {
        const auto bar = make<SearchBar>();
        bar->view()->graphics().beginFill(AppTheme::RED_MEDIUM);
        bar->view()->graphics().drawRect(0, 0, board.column(), Config::TOP_BAR_HEIGHT());
        bar->setSize(board.column(), Config::TOP_BAR_HEIGHT());
        bar->activate();
        board.keep(bar);
        board.add(bar->view(), board.column(), Config::TOP_BAR_HEIGHT());
        // The states build on each other: 0 leaves the bar as it is, 1 opens the search, and 2
        // opens it and then types as well.
        if (state > 0)
            bar->setMode(SearchBar::MODE_ACTIVATE);
        // The text goes to the stage and not to the bar, so an input of the bar must already be
        // taking keys. This is why the search mode is set first.
        if (state == 2)
            Stage::current()->type(0, 0, say("Maria Magdalena von Habsburg"));
    }

    board.row("With a prompt: empty, filled");
    for (const char* value : {"", "41791234567"}) {
        const auto input = make<InputWithPrompt>();
        input->setParams("", Input::MODE_PHONE);
        input->setLabelText(say("Phone or wallet number"));
        input->setValue(value);
        input->setWidth(board.column());
        input->activate();
        board.keep(input);
        board.add(input->view());
    }

    board.row("Title editor: prompt, text, without buttons");
    for (const int state : {0, 1, 2}) {
        const auto title = make<TitleTextEditor>(state != 2);
        title->setPrompt(say("Title of the channel"));
        // Empty only in state 0, where the prompt has to show. States 1 and 2 share the long text
        // and differ in the constructor's argument.
        title->setValue(state == 0 ? QString() : say("Settings of the channel and its members"));
        title->draw(board.column());
        title->activate();
        board.add(title, board.column(), Input::inputHeight());
    }
}

// --- Signs ---

void progress(GalleryBoard& board)
{
    board.row("Steps: none, the third of five, all; strength 0 to 6");
    // Steps count from 0: 2 is the third of five, -1 lies before the first, and 5 lies past the
    // last, which is 4, so all are done.
    for (const int step : {-1, 2, 5}) {
        const auto navigator = make<ProgressNavigator>();
        navigator->setStepsCount(5);
        navigator->selectStep(step);
        // Keeps a radius free at both ends, so that a selected circle at the first or last step
        // does not stick out of the holder. With a column of 400 and a radius of 10, the navigator
        // is 380 wide and runs from 10 to 390.
        const int room = ProgressNavigator::selectedCircleRadius();
        navigator->setSize(board.column() - 2 * room, Config::fingers(0.8));
        navigator->setX(room);
        const auto holder = plate(board.column(), Config::fingers(0.8), 0x222533);
        holder->addChild(navigator);
        board.add(holder);
    }
    for (int level = 0; level <= 6; ++level) {
        const auto strength = make<StrenghtIndicator>();
        strength->setWidth(Config::fingers(1.4));
        strength->setStrenghtLevel(level);
        const auto holder = plate(Config::fingers(1.4), Config::fingers(0.15), AppTheme::GREY_SEMI_LIGHT);
        holder->addChild(strength);
        board.add(holder);
    }
}

// Has the same name as a function in drawing.cpp; the unnamed namespaces keep the two apart when
// the program is linked.
void pictures(GalleryBoard& board)
{
    board.row("Avatars: empty, secret, banned; frames; a row with its own places");
    const auto banned = make<UserVO>();
    banned->setBanRavloVO(make<UserBanRavloVO>());
    for (const int kind : {0, 1, 2}) {
        const auto avatar = make<CircleAvatar>();
        // Kind 0 has neither a user nor the secret flag, kind 1 has the flag but no user, and kind
        // 2 has the banned user without the flag.
        avatar->setData(kind == 2 ? banned : nullptr, Config::fingers(0.5), {.secret = kind == 1});
        board.add(avatar, Config::fingers(1), Config::fingers(1));
    }
    for (const char* name : {"closed", "open"}) {
        const auto frames = make<ImageFrames>();
        const int side = Config::fingers(0.5);
        frames->addFrame(make<Picture>(makeIcon(IconId::LockIcon, side, side)), "closed");
        frames->addFrame(make<Picture>(makeIcon(IconId::UnlockIcon, side, side)), "open");
        // Both frames are added in each pass and this call picks one, so the names in the loop
        // must match those given to addFrame().
        frames->toFrame(name);
        board.add(frames);
    }
    for (const char* label : {"Notifications", "Settings of the channel and its members"}) {
        const auto row = make<OptionSwitcherCustomLayout>();
        // The two places are plain fields and are set before create(), so that they are there when
        // the row is built.
        row->iconPosition = Config::fingers(0.4);
        row->textPosition = Config::fingers(1);
        row->create({
            .width = board.column(),
            .icon = makeIcon(IconId::LockIcon, Config::fingers(0.4), Config::fingers(0.4)),
            .label = say(label),
        });
        row->activate();
        board.add(row, board.column());
    }
    board.row("Agreement: short, and no higher than its text; long");
    for (const int count : {1, 20}) {
        const auto agreement = make<AgreementBox>();
        QString text;
        for (int i = 0; i < count; ++i)
            text += say("The bank keeps what is said and written here for as long as the law asks for it.") + " ";
        agreement->setText(text);
        agreement->setSize(board.column() / 2 - Config::MARGIN(), Config::fingers(2.5), true);
        agreement->activate();
        // The height is read back after setSize(), since the box with one sentence is lower than
        // the 2.5 fingers asked for; the one with twenty has more text than fits.
        board.add(agreement, board.column() / 2 - Config::MARGIN(), agreement->getHeight());
    }
}

const GalleryPage choicesPage {"choices", [](GalleryBoard& board) {
                                   choices(board);
                                   textButtons(board);
                               }};
const GalleryPage editorsPage {"editors", [](GalleryBoard& board) {
                                   editors(board);
                                   chips(board);
                               }};
const GalleryPage signsPage {"signs", [](GalleryBoard& board) {
                                 progress(board);
                                 pictures(board);
                             }};
}
