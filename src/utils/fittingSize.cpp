/*
 * Lays the text out at ever smaller sizes in the shared field, whose previous content is lost.
 */
#include "utils/fittingSize.h"

#include "utils/TextUtils.h"

namespace {
constexpr double smallestPart = 0.8;
constexpr int gutters = 4;
}

double fittingSize(const QString& text, double size, double room)
{
    const auto fits = [&] {
        const TextField& field = TextUtils::layOut({.text = text, .multiline = false, .fontSize = size});
        return field.charactersWithin(room - gutters) >= text.size();
    };
    const double least = smallestPart * size;
    // Size 20 may go down to 16, which is returned without being tried.
    while (size - 1 >= least && !fits())
        --size;
    return size;
}
