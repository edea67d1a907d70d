#pragma once

#include <vector>

class Model;

// All models, in the order in which they hear of everything: a later one may rely on what an earlier one has done.
std::vector<Model*> ListAllModels();
