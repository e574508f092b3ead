#pragma once
#include "ui/widgets/bound_form.h"
using AdjustForm = BoundForm;
