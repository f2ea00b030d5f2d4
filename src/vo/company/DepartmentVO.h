#pragma once

#include "platform/Object.h"

#include <QJsonObject>
#include <QString>

#include <vector>

class DepartmentVO : public Object {
public:
    explicit DepartmentVO(const QJsonObject& data);

    QString title;
    QString shortName;
    qint32 id;
    bool me; // the signed-in user's own
    qint32 membersCount = -1; // not counted

    // Null when no department has the id.
    static std::shared_ptr<DepartmentVO> byId(const std::vector<std::shared_ptr<DepartmentVO>>& departments, qint32 id);
};
