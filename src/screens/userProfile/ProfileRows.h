#pragma once

#include "platform/Object.h"
#include "type/UserBlockStatusType.h"

#include <QPoint>
#include <vector>

class BitmapButton;
class ScrollPanel;
class SettingsColumn;
class SettingsRow;
class UserVO;

// The rows below somebody's profile: what is known of him, blocking, the jail, and what administrators may do.
class ProfileRows : public Object {
public:
    ProfileRows(std::shared_ptr<ScrollPanel> panel, std::shared_ptr<UserVO> user);

    void build(); // anew, when he or the language has changed
    void layOut(QPoint corner, int width);
    std::vector<std::shared_ptr<BitmapButton>> buttons() const; // what is pressed, once it is laid out

    void activate();
    void deactivate();
    void dispose();

protected:
    void construct() override;

private:
    void addBanRow();
    void addAdminRows();

    void onCommunity();
    void onStatistics();
    QString blockTitle() const;
    void onBlock();
    void onBlockChanged(const QString& uid, UserBlockStatusType status);
    void onPaidBan();
    void onPaidUnban();
    void onProtection();
    void onBan();
    void onBanForever();
    void onZeroRating();

    const std::shared_ptr<ScrollPanel> m_panel;
    const std::shared_ptr<UserVO> m_user;
    std::shared_ptr<SettingsColumn> m_column {};
    std::vector<std::shared_ptr<SettingsRow>> m_rows {};
    std::shared_ptr<SettingsRow> m_block {};
    bool m_isBlocked = false; // as the row says
    bool m_isChangingBlock = false;
};
