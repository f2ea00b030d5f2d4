#pragma once

#include "platform/Node.h"

#include <initializer_list>
#include <memory>

// Nodes of several kinds, to do the same with each: for (const auto& part : Nodes {m_title, m_icon}) addChild(part);
using Nodes = std::initializer_list<std::shared_ptr<Node>>;
