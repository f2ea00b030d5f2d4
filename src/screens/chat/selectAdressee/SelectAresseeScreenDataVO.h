#pragma once

#include "vo/screen/ScreenData.h"

#include <QStringList>

// Whom the user has chosen in the addressee picker.
struct SelectAdresseeResultVO {
    QStringList selectedUserIDs {};
    QStringList selectedChatIDs {};

    bool isAnyAdresseeSelected() const { return !selectedUserIDs.isEmpty() || !selectedChatIDs.isEmpty(); }
};

// What the addressee picker offers, and who gets its answer. Back gives none.
class SelectAresseeScreenDataVO : public ScreenData {
public:
    enum class Type { Both, Contacts, Chats };

    Answer<SelectAdresseeResultVO> callback {}; // shows the next screen
    bool isSelectSingleAdressee = true;
    QString title {};
    Type selectAdresseeType = Type::Both;
    QStringList ignoringUserIDs {};
    QStringList ignoringChatIDs {};
};
