#pragma once

#include "platform/Node.h"

// "No": a dialog whose input won't do moves to and fro. The view must stand at x 0.
void shake(const std::shared_ptr<Node>& view);
