#include "screens/base/ScreenFactory.h"

#include "type/Screens.h"

#include <map>

namespace {
std::map<const ScreenClass*, ScreenFactory::Maker>& makers()
{
    static auto* table = new std::map<const ScreenClass*, ScreenFactory::Maker> {
    };
    return *table;
}
}

bool ScreenFactory::knows(const ScreenClass& screen)
{
    return makers().contains(&screen);
}

std::shared_ptr<BaseScreen> ScreenFactory::create(const ScreenClass& screen)
{
    return makers().at(&screen)();
}

void ScreenFactory::add(const ScreenClass& screen, Maker maker)
{
    makers()[&screen] = maker;
}
