/*
 * Shows one person's question statistics: a coloured band, an avatar with names, and the figures
 * in a scrolling panel. The user id taken in initScreen decides whether the data comes from the
 * user's own sources or from those for other people, and an empty id means his own. drawView
 * rebuilds everything from the record at hand, and the person's lines set the height at which the
 * figures begin. While the screen is active, news of the statistics leads to onMyStat, which
 * redraws only if the record's hash has changed. Person and avatar may arrive later, each through
 * its own callback.
 */
#include "screens/questions/UserQuestionsStatScreen.h"

#include "Config.h"
#include "gui/components/PersonAvatar.h"
#include "gui/components/Preloader.h"
#include "gui/components/ScrollPanel.h"
#include "gui/topBar/TopBarScreen.h"
#include "langs/Lang.h"
#include "platform/Picture.h"
#include "platform/TextField.h"
#include "screens/questions/TextCell.h"
#include "sys/assets/makeIcon.h"
#include "sys/auth/Auth.h"
#include "sys/imageManager/ImageManager.h"
#include "sys/questionsManager/QuestionsStatisticsManager.h"
#include "sys/theme/AppTheme.h"
#include "sys/usersManager/UsersManager.h"
#include "utils/Convert.h"
#include "utils/TextUtils.h"
#include "vo/QuestionsStatVO.h"
#include "vo/screen/UserStatScreenData.h"

#include <cmath>

namespace {
using Manager = QuestionsStatisticsManager;

constexpr Rgb figureColour = 0x2D384E;
constexpr Rgb green = 0x78C046;
constexpr Rgb lineColour = 0xC5C5C5;
constexpr double waitingAlpha = 0.1;
constexpr double ribbonAngle = -22;
const QString refreshButton = QStringLiteral("refreshBtn");

int avatarSide() { return Config::fingers(2.2); }
int avatarY() { return Config::fingers(0.44); }
int bandHeight() { return Config::fingers(1.54); }
int rowStep() { return Config::fingers(0.74); }
int lineGap() { return Config::fingers(0.6); }
double largeSize() { return Config::fingers(0.47); }
double mediumSize() { return Config::fingers(0.33); }
double smallSize() { return Config::fingers(0.27); }
double ribbonSize() { return Config::fingers(0.3); }

// The widest label and the widest value may belong to different cells. Their sum is the width a
// table needs when the values of its cells share one right edge.
struct WidestParts {
    double label = 0;
    double value = 0;
    double both() const { return label + value; }
};

WidestParts measure(const std::vector<std::shared_ptr<TextCell>>& cells)
{
    WidestParts widest;
    for (const auto& cell : cells) {
        widest.label = std::max(widest.label, cell->labelWidth());
        widest.value = std::max(widest.value, cell->valueWidth());
    }
    return widest;
}

// First with labels on two lines, then with smaller figures.
bool fitIntoColumns(const std::vector<std::shared_ptr<TextCell>>& cells, double width)
{
    if (measure(cells).both() <= width)
        return true;
    // These changes stay on the cells even if the columns do not fit in the end, so the single
    // column then shows broken labels and the smaller figures too.
    for (const auto& cell : cells)
        cell->setMultilineForLabel();
    if (measure(cells).both() <= width)
        return true;
    for (const auto& cell : cells)
        cell->setSmallSizeForValue(mediumSize());
    return measure(cells).both() <= width;
}

// The part of a round avatar between two heights, seen from its centre.
void fillSlice(Graphics& graphics, double radius, double top, double bottom, Rgb colour)
{
    // Half the chord of the circle at height y: radius 50 and y = 30 give 40. Beyond the radius
    // the max keeps the root from a negative number and the width is 0.
    const auto halfWidth = [radius](double y) { return std::sqrt(std::max(0.0, radius * radius - y * y)); };
    graphics.beginFill(colour);
    graphics.moveTo(-halfWidth(top), top);
    // Down the right edge in steps of one unit, then up the left edge, so that the outline closes
    // without crossing itself.
    for (double y = top; y < bottom; ++y)
        graphics.lineTo(halfWidth(y), y);
    for (double y = bottom; y > top; --y)
        graphics.lineTo(-halfWidth(y), y);
    graphics.endFill();
}
}

void UserQuestionsStatScreen::createView()
{
    BaseScreen::createView();
    m_band = make<Sprite>();
    m_panel = make<ScrollPanel>();
    m_panel->setBackground(false);
    m_content = make<Sprite>();
    m_figures = make<Sprite>();
    m_person = make<Sprite>();
    m_ribbon = make<Sprite>();
    // Later children lie on top: the ribbon has to cover the avatar. In the view below, the band
    // likewise comes before the panel, so that the content scrolls over it.
    for (const auto& part : {m_figures, m_person, m_ribbon})
        m_content->addChild(part);
    m_panel->addObject(std::shared_ptr<Node>(m_content));
    m_topBar = make<TopBarScreen>();
    m_spinner = make<Preloader>();
    _view->addChild(m_band);
    _view->addChild(m_panel->view());
    _view->addChild(m_topBar);
    _view->addChild(m_spinner);
}

void UserQuestionsStatScreen::initScreen(const std::shared_ptr<ScreenData>& data)
{
    BaseScreen::initScreen(data);
    _params.title = QStringLiteral("Questions statistics screen");
    // Without this data the id stays empty, which isOwn() takes as the user himself. It must be
    // settled before takePerson, which chooses its source by it.
    if (const auto own = dataAs<UserStatScreenData>())
        m_userUID = own->userUID;
    m_topBar->setData(Lang::textRavlostatistic, true,
        {{.id = refreshButton,
            .img = IconId::RefreshIcon,
            .callback = bind<&UserQuestionsStatScreen::onRefresh>(this)}});
    takePerson();
}

// Drawing and comparing pass dontLoad = true; the first activation and a refresh pass false. The
// callers use the record without a null test, so there must be one even before any figures have
// come.
std::shared_ptr<QuestionsStatVO> UserQuestionsStatScreen::statistics(bool dontLoad, bool needUpdate) const
{
    return isOwn() ? Manager::getMyStat(dontLoad, needUpdate) : Manager::getUserStat(m_userUID, dontLoad, needUpdate);
}

// --- The person ---

void UserQuestionsStatScreen::takePerson()
{
    if (isOwn()) {
        m_avatarUrl = Auth::getLargeAvatar(avatarSide());
        return;
    }
    // The use is kept in a member because drawPerson reads the names from it on each redraw. If
    // the person is not known yet, the screen waits for the signal, and onUsers comes back here.
    m_user = UserUse(UsersManager::getFullUserData(m_userUID, true));
    if (m_user)
        m_avatarUrl = m_user->getAvatarURLProfile(2 * avatarSide());
    else
        UsersManager::S_USERS_FULL_DATA.add(bind<&UserQuestionsStatScreen::onUsers>(this));
}

void UserQuestionsStatScreen::onUsers()
{
    // The signal may come without this person being there yet, and then the screen goes on
    // listening. Once he is there, the subscription ends before takePerson, which would add it
    // again if it still got no user.
    if (!UsersManager::getFullUserData(m_userUID))
        return;
    UsersManager::S_USERS_FULL_DATA.remove(bind<&UserQuestionsStatScreen::onUsers>(this));
    takePerson();
    drawView();
    // An inactive screen leaves the picture to activateScreen, which calls loadAvatar itself.
    if (_isActivated)
        loadAvatar();
}

void UserQuestionsStatScreen::loadAvatar()
{
    // A picture already held is not loaded again. After a failed load none is held, so the next
    // activation tries once more.
    if (!m_avatarImage && !m_avatarUrl.isEmpty())
        ImageManager::loadImage(m_avatarUrl, bind<&UserQuestionsStatScreen::onAvatar>(this));
}

void UserQuestionsStatScreen::onAvatar(const QString& url, ImageUse& image, bool success)
{
    // The address may have changed since the load began, and a picture for another one must not be
    // shown.
    if (_isDisposed || !success || url != m_avatarUrl)
        return;
    // Moves the use out of the caller's variable, so from here on the screen holds the picture
    // until dispose releases it.
    m_avatarImage = std::move(image);
    drawPerson();
}

void UserQuestionsStatScreen::drawPerson()
{
    m_person->removeChildren();
    const auto avatar = PersonAvatar::draw({.radius = avatarSide() / 2.0, .picture = m_avatarImage.bitmap()});
    avatar->setPosition((_width - avatarSide()) / 2, avatarY());
    m_person->addChild(avatar);
    double y = avatarY() + avatarSide() + Config::fingers(0.18);
    const auto add = [&](const QString& text, double size, Rgb colour) {
        // An empty text adds no line and takes no height, so what follows moves up.
        if (text.isEmpty())
            return;
        const auto line = make<Picture>(TextUtils::createTextFieldData({.text = text,
            .width = double(_width - 2 * Config::DOUBLE_MARGIN()),
            .multiline = false,
            .fontSize = size,
            .textColor = colour,
            .isTransparent = true,
            .truncate = true}));
        line->setPosition(int((_width - line->width()) / 2), int(y));
        m_person->addChild(line);
        y += line->height() + Config::MARGIN() / 2;
    };
    if (isOwn()) {
        add(Auth::hasOrbifynName() ? Auth::getOrbifynName() : QString(), Config::fingers(0.36), AppTheme::GREY_DARK);
        add(Auth::username().isEmpty() ? QString() : Auth::login(), Config::fingers(0.24), AppTheme::RED_MEDIUM);
    } else if (m_user) {
        add(m_user->getDisplayName(), Config::fingers(0.36), AppTheme::GREY_DARK);
        add(m_user->login(), Config::fingers(0.24), AppTheme::RED_MEDIUM);
    }
    // The figures start below the last line written. The picture has no influence on this y, which
    // is why onAvatar can redraw the person without laying out the figures again.
    m_figures->setY(int(y) + Config::MARGIN());
}

// --- The figures ---

void UserQuestionsStatScreen::onRefresh()
{
    // Further taps do nothing until endWaiting clears the flag. The flag and the faded figures are
    // set before the request, so that an answer given within the call would still find a wait to
    // end.
    if (std::exchange(m_isWaiting, true))
        return;
    m_topBar->showAnimationOverButton(refreshButton);
    m_spinner->show();
    m_figures->setAlpha(waitingAlpha);
    statistics(false, true);
}

void UserQuestionsStatScreen::endWaiting()
{
    if (!std::exchange(m_isWaiting, false))
        return;
    m_spinner->hide();
    m_figures->setAlpha(1);
    m_topBar->hideAnimation();
}

void UserQuestionsStatScreen::onMyStat()
{
    // The wait ends even if the figures are the same as before. Only the redraw depends on the
    // hash.
    endWaiting();
    if (statistics(true)->hash() != m_hash)
        drawView();
}

void UserQuestionsStatScreen::addLine(double x, double y, double width)
{
    Graphics& graphics = m_figures->graphics();
    graphics.beginLinearFill(
        {x, y}, {x + width, y}, {{lineColour, 0, 0}, {lineColour, 1, 0.2}, {lineColour, 1, 0.8}, {lineColour, 0, 1}});
    graphics.drawRect(x, y, width, 1);
    graphics.endFill();
}

int UserQuestionsStatScreen::drawFigures()
{
    const auto record = statistics(true);
    // Kept for onMyStat, which compares it with the hash of the next record.
    m_hash = record->hash();
    m_figures->removeChildren();
    // The separating lines are drawn in the sprite's own graphics, which removeChildren does not
    // touch. The ribbon has slices of the same kind and needs clearing as well, or it would stay
    // after a ban has ended.
    m_figures->graphics().clear();
    m_ribbon->removeChildren();
    m_ribbon->graphics().clear();
    // Only the user's own screen shows amounts. From here each part takes the y where the one
    // before ended, counted from the top of m_figures.
    int y = isOwn() ? addMoney(*record, Config::FINGER_SIZE_DOT_5()) : lineGap();
    y = addCounts(*record, y);
    if (record->banned() > 0) {
        y = addBan(*record, y);
        addRibbon();
    }
    return y;
}

int UserQuestionsStatScreen::addMoney(const QuestionsStatVO& record, int y)
{
    struct Amount {
        const LangText& label;
        double value;
        double size;
        Rgb colour;
    };
    const int margin = Config::FINGER_SIZE();
    const Amount amounts[] = {{Lang::rewardRightAnswer, record.rating(), largeSize(), figureColour},
        {Lang::totalEarnings, record.received(), largeSize(), figureColour},
        {Lang::inPendingStatus, record.expected(), smallSize(), green}};
    for (const Amount& amount : amounts) {
        const auto cell = make<TextCell>(TextCell::Look {.label = amount.label + ":",
            .value = Convert::numberText(amount.value),
            .valueSize = amount.size,
            .valueColour = amount.colour,
            .isAmount = true});
        // Has to come before the cell is centred, because the cell's width depends on whether the
        // value stands beside the label or below it.
        cell->placeInLine(Config::MARGIN(), _width - margin);
        cell->setPosition(int((_width - cell->width()) / 2), y);
        m_figures->addChild(cell);
        // One gap down to the line and one more to the next cell. With a gap of 60 and a start at
        // 50 the cells stand at 50, 170 and 290, the lines at 110, 230 and 350, and 410 is
        // returned.
        y += lineGap();
        // Works by address, so the loop variable must remain a reference into the array. The last
        // line runs across the whole width and closes the block.
        const bool isLast = &amount == std::end(amounts) - 1;
        addLine(isLast ? 0 : margin, y, isLast ? _width : _width - 2 * margin);
        y += lineGap();
    }
    return y;
}

int UserQuestionsStatScreen::addCounts(const QuestionsStatVO& record, int y)
{
    const auto count = [](const QString& label, int value, Rgb colour) {
        return make<TextCell>(TextCell::Look {
            .label = label, .value = QString::number(value), .valueSize = largeSize(), .valueColour = colour});
    };
    // The order matters: with two columns the first half of the list goes to the left and the
    // second half to the right. The number of cells must stay even, or the last one would land in
    // a third column.
    const Cells cells {count(Lang::textAnswers, record.answers(), figureColour),
        count(Lang::textQuestions, record.questions(), figureColour),
        count(Lang::rightAnswers, record.accepted(), green),
        count(Lang::questionAuthorAbuseNum, record.abuse(), AppTheme::RED_MEDIUM),
        count(Lang::textSpam, record.spam(), AppTheme::RED_MEDIUM),
        count(Lang::textBlock, record.block(), AppTheme::RED_MEDIUM)};
    const double half = _width / 2.0;
    const bool hasColumns = fitIntoColumns(cells, half - Config::FINGER_SIZE());
    // Measured again, because the fitting may have broken labels or made the figures smaller.
    const WidestParts widest = measure(cells);
    const double gap = widest.value + Config::fingers(hasColumns ? 0.2 : 0.1);
    const std::size_t rows = hasColumns ? cells.size() / 2 : cells.size();
    for (std::size_t i = 0; i < cells.size(); ++i) {
        // The x at which the values of a column end. With 3 rows, cell 4 is in column 1, row 1;
        // for a half of 300 and an inset of 40 its value ends at 560. A single column is centred
        // instead: widest parts of 200 and 100 make it end at 450.
        const double right = hasColumns ? half * double(1 + i / rows) - Config::fingers(0.4) : half + widest.both() / 2;
        cells[i]->placeInTable(gap);
        // placeInTable has put the value's end at label width + gap within the cell, so
        // subtracting both brings that end to the common x, however long the label is.
        cells[i]->setPosition(int(right - cells[i]->labelWidth() - gap), y + int(i % rows) * rowStep());
        m_figures->addChild(cells[i]);
    }
    const int bottom = y + int(rows - 1) * rowStep() + lineGap();
    // The upright line starts half a gap above the first row's centre and stops half a gap short
    // of the bottom line. For y = 60, a gap of 60 and a bottom of 268 it runs from 30 to 238.
    if (hasColumns)
        m_figures->graphics().fillRect(int(half), y - lineGap() / 2, 1, bottom - y, lineColour);
    addLine(0, bottom, _width);
    return bottom;
}

int UserQuestionsStatScreen::addBan(const QuestionsStatVO& record, int y)
{
    const int side = Config::fingers(0.4);
    const int iconX = _width - Config::FINGER_SIZE();
    const int left = Config::FINGER_SIZE_DOT_5();
    // The room ends a margin before the icon, so a long reason wraps instead of running under it.
    const auto reason = make<TextCell>(TextCell::Look {.label = Lang::reasonForBan + ":",
        .value = record.banReason(),
        .valueSize = smallSize(),
        .valueRoom = double(iconX - left - Config::MARGIN())});
    // The label now lies above the cell's y and the value below it. The distance added to y in the
    // next step leaves room for the label, and the icon is centred on the border between the two.
    reason->placeInColumn();
    reason->setPosition(left, y + Config::FINGER_SIZE_DOT_5());
    m_figures->addChild(reason);
    const auto icon = make<Picture>(makeIcon(IconId::AttentionIcon, side, side));
    icon->setPosition(iconX, int(reason->y()) - side / 2);
    m_figures->addChild(icon);
    // A short or empty reason still gets a full line gap, while a longer one pushes the line down
    // by its own height and a margin.
    const int bottom = int(reason->y()) + std::max(lineGap(), int(reason->valueHeight()) + Config::MARGIN());
    addLine(0, bottom, _width);
    return bottom;
}

void UserQuestionsStatScreen::addRibbon()
{
    const double radius = avatarSide() / 2.0;
    const double half = 0.75 * ribbonSize();
    // The dark slice goes first and reaches a little further down, so only a narrow edge of it
    // shows below the ribbon. With a text size of 30 the ribbon spans -22.5 to 22.5, and for
    // fingers(0.1) = 10 the dark part ends at 32.5.
    fillSlice(m_ribbon->graphics(), radius, 0, half + Config::fingers(0.1), AppTheme::RED_DARK);
    fillSlice(m_ribbon->graphics(), radius, -half, half, AppTheme::RED_MEDIUM);
    const auto text = make<TextField>();
    text->setAutoSize(AutoSize::Left);
    text->setFormat({.font = Config::defaultFontName, .size = ribbonSize(), .colour = AppTheme::WHITE});
    text->setText(QStringLiteral("Banned"));
    text->setPosition(-text->width() / 2, -text->height() / 2);
    m_ribbon->addChild(text);
    // The slices are drawn around the sprite's origin, which is set on the avatar's centre. The
    // turn therefore leaves their curved ends on the avatar's edge.
    m_ribbon->setRotation(ribbonAngle);
    m_ribbon->setPosition(_width / 2, avatarY() + radius);
}

// --- Layout ---

void UserQuestionsStatScreen::drawView()
{
    if (_isDisposed)
        return;
    m_topBar->drawView(_width);
    const int top = TopBarScreen::trueHeight();
    m_spinner->setPosition(_width / 2, _height / 2);

    m_band->removeChildren();
    m_band->graphics().clear();
    m_band->graphics().fillRect(0, 0, _width, bandHeight(), AppTheme::RED_MEDIUM);
    const auto pattern = make<Picture>(makeIcon(IconId::QuestionStatisticsHeader, _width, _width));
    // The pattern is made as a square as wide as the screen, and only its upper part, as high as
    // the band, is shown.
    pattern->setClip(QRectF(0, 0, _width, bandHeight()));
    m_band->addChild(pattern);
    m_band->setY(top);

    // Both have to run before the ground is drawn, since its height needs the figures' y from
    // drawPerson and the bottom from drawFigures.
    drawPerson();
    const int bottom = drawFigures();
    // Covers the band when it scrolls over it, and the avatar's own room above stays free.
    Graphics& ground = m_content->graphics();
    ground.clear();
    // An invisible unit in the corner makes the content's bounds begin at 0, although the avatar
    // starts lower.
    ground.fillRect(0, 0, 1, 1, AppTheme::WHITE, 0);
    // The extra 1 takes in the closing line, which is drawn from bottom downwards. With a band of
    // 154, figures at 350 and a bottom of 268 the ground is 465 high and ends at 619.
    ground.fillRect(0, bandHeight(), _width, m_figures->y() + bottom + 1 - bandHeight(), AppTheme::WHITE);
    m_panel->view()->setY(top);
    m_panel->setWidthAndHeight(_width, _height - top, false);
    m_panel->updateObjects();
    m_panel->update();
}

// --- Life ---

void UserQuestionsStatScreen::activateScreen()
{
    if (_isDisposed)
        return;
    BaseScreen::activateScreen();
    m_topBar->activate();
    m_panel->enable();
    // Listening starts before the figures are asked for, so an answer that comes at once is not
    // missed.
    if (isOwn())
        Manager::S_MY_STAT.add(bind<&UserQuestionsStatScreen::onMyStat>(this));
    else
        Manager::S_USER_STAT.add(bind<&UserQuestionsStatScreen::onMyStat>(this));
    loadAvatar();
    // The exchange gives true on the first activation only, so dontLoad is false just then. Later
    // activations use the figures at hand, and new ones are asked for by the refresh button.
    statistics(!std::exchange(m_isFirstTime, false));
    onMyStat(); // what has come meanwhile
}

void UserQuestionsStatScreen::deactivateScreen()
{
    BaseScreen::deactivateScreen();
    m_topBar->deactivate();
    m_panel->disable();
    // Both are removed without asking whose screen it is. The subscription for the person's data
    // stays, so he can still be filled in while the screen is inactive.
    Manager::S_MY_STAT.remove(bind<&UserQuestionsStatScreen::onMyStat>(this));
    Manager::S_USER_STAT.remove(bind<&UserQuestionsStatScreen::onMyStat>(this));
}

void UserQuestionsStatScreen::dispose()
{
    if (_isDisposed)
        return;
    // Disposal may come without a deactivation before it, so the signals are removed here too. The
    // person's signal and the picture's load are ended as well, because their callbacks are bound
    // to this screen.
    Manager::S_MY_STAT.remove(bind<&UserQuestionsStatScreen::onMyStat>(this));
    Manager::S_USER_STAT.remove(bind<&UserQuestionsStatScreen::onMyStat>(this));
    UsersManager::S_USERS_FULL_DATA.remove(bind<&UserQuestionsStatScreen::onUsers>(this));
    ImageManager::cancelLoad(m_avatarUrl, bind<&UserQuestionsStatScreen::onAvatar>(this));
    BaseScreen::dispose();
    m_topBar->dispose();
    m_panel->dispose();
    m_spinner->dispose();
    m_avatarImage.release();
    m_user.release();
}
