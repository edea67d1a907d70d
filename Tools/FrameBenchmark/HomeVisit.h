#pragma once

// Measures the home screen of an advanced player while all events run: comes home from a level, follows everything that home opens by
// itself, opens everything that has a button there, and then does nothing. Names each popup that takes more texture memory than a small
// phone has.
void MeasureHomeVisit();
