#include "Features/Offers/OffersData.h"

#include "Model/UserData.h"

PART_OF_USER_DATA(OffersData, OffersData, 24)
