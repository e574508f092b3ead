#pragma once

#include <QIcon>

// Null for a command that is better told by its text alone.
QIcon CommandIcon(int commandId);
