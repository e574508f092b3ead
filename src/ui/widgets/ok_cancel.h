#pragma once

#include <QDialogButtonBox>

class QDialog;

// 确定 and 取消, with which every dialog ends: they accept and reject it.
QDialogButtonBox* OkCancel(QDialog* dialog);
