#pragma once

#include <memory>

class IListRenderer;

// How the rows of a list look: the function that makes their renderer, compared by its address. See rendererOf().
using RendererClass = std::shared_ptr<IListRenderer> (*)();
