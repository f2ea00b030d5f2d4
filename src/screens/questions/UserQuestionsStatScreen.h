#pragma once

#include "screens/base/BaseScreen.h"
#include "sys/imageManager/ImageUse.h"
#include "vo/users/UserUse.h"

class Picture;
class Preloader;
class QuestionsStatVO;
class ScrollPanel;
class TextCell;
class TopBarScreen;

// What somebody has asked, answered and earned in the question service. Shown with a UserStatScreenData; without it,
// about the user himself.
class UserQuestionsStatScreen : public BaseScreen {
public:
    void initScreen(const std::shared_ptr<ScreenData>& data) override;
    void activateScreen() override;
    void deactivateScreen() override;
    void dispose() override;

protected:
    void createView() override;
    void drawView() override;

private:
    using Cells = std::vector<std::shared_ptr<TextCell>>;

    bool isOwn() const { return m_userUID.isEmpty(); }
    std::shared_ptr<QuestionsStatVO> statistics(bool dontLoad, bool needUpdate = false) const;

    // The person
    void takePerson();
    void onUsers();
    void loadAvatar();
    void onAvatar(const QString& url, ImageUse& image, bool success);
    void drawPerson();

    // The figures; each function gives the y below
    void onMyStat();
    void onRefresh();
    void endWaiting();
    int drawFigures();
    int addMoney(const QuestionsStatVO& record, int y);
    int addCounts(const QuestionsStatVO& record, int y);
    int addBan(const QuestionsStatVO& record, int y);
    void addRibbon();
    void addLine(double x, double y, double width);

    QString m_userUID {};
    UserUse m_user {}; // null until he is known
    QString m_avatarUrl {};
    ImageUse m_avatarImage {};
    QString m_hash = QStringLiteral(""); // of the figures on show
    bool m_isFirstTime = true;
    bool m_isWaiting = false;

    std::shared_ptr<TopBarScreen> m_topBar {};
    std::shared_ptr<Sprite> m_band {};
    std::shared_ptr<ScrollPanel> m_panel {};
    std::shared_ptr<Sprite> m_content {};
    std::shared_ptr<Sprite> m_figures {};
    std::shared_ptr<Sprite> m_person {};
    std::shared_ptr<Sprite> m_ribbon {};
    std::shared_ptr<Preloader> m_spinner {};
};
