#pragma once

// Home of somebody who has come far, while all events run: comes home from a level, reads all news, opens whatever has a button
// there, and then only looks. Names each popup that takes more textures than a small phone has.
void MeasureHomeVisit();
