#include "Features/Offers/OffersData.h"

#include "Model/UserData.h"
#include "Model/UserDataOrder.h"

PART_OF_USER_DATA(OffersData, OffersData)
