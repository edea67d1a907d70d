#include "View/LevelEditor/LevelDraft.h"

#include "GameMechanics/Mechanics/Goals/LevelGoalKind.h"
#include "Settings/Levels/LevelSettingsLoader.h"
#include "Utility/Files/FileUtils.h"
#include "Utility/Json.h"
#include "Utility/Log.h"
#include "Utility/Resources.h"
#include "Utility/Time/DeviceClock.h"

#include <algorithm>
#include <map>
#include <sstream>

namespace {
constexpr size_t MostUndos = 200;
constexpr int PlaneWaits = 2;

LevelDraftContent ContentOf(const LevelSettingsBoard& board) {
    return {board.allTableObjects, board.LevelEffects, {board.RiggedDeck.rbegin(), board.RiggedDeck.rend()}, board.RandomnessAlgorithm};
}
}  // namespace

// ---- files

void LevelDraft::Load(int number) {
    auto resource = LevelSettingsLoader::GetResourcesPath(number);
    bool isThere = Resources::Exists(resource);
    _file = isThere ? FromJson<LevelSettings>(Resources::Read(resource)) : LevelSettings();  // also a faulty one, to mend it
    _number = number;
    _stored = isThere ? ContentOf(_file.Input.Board) : LevelDraftContent();
    content = _stored;
    _before.clear();
    _after.clear();
}

// Ids tell nothing: they follow from the order.
bool LevelDraft::IsChanged() const { return !SameRecords(Finish(content), Finish(_stored)); }

LevelDraftContent LevelDraft::Finish(LevelDraftContent content) {
    TableLayout::Tidy(content.elements);
    TableLayout::FindCovers(content.elements);
    TableLayout::KeepNearestCovers(content.elements);
    for (auto& element : content.elements)
        if (element->ElementType == TableElementType::Card)
            for (auto& option : static_cast<CardSettingsInfo&>(*element).RandomCardOptions)
                option.Id = element->Id;
    return content;
}

LevelSettings LevelDraft::Build() const {
    auto level = _file;
    auto finished = Finish(content);
    auto& board = level.Input.Board;
    board.allTableObjects = std::move(finished.elements);
    board.LevelEffects = std::move(finished.LevelEffects);
    board.RiggedDeck.assign(finished.RankInfos.rbegin(), finished.RankInfos.rend());
    board.RandomnessAlgorithm = finished.RandomnessAlgorithm;
    return level;
}

std::string LevelDraft::Save() {
    if (!IsChanged() && _file.FindFault().empty())
        return {};
    TryUpdateLevelEffects();
    auto level = Build();
    auto name = Compose("Level", _number);
    for (auto& fault : {level.FindFault(), LevelGoalKind::FindFault(level.Input)})
        if (!fault.empty()) {
            LogError(Compose(name, ": ", fault));
            return fault;
        }
    level.LastReworkedTimestmap = DeviceClock::UtcNow();
    // First the list: whoever makes the level files from it must not lay out the old board again.
    auto lists = Resources::Folder() + "/../Tools/Levels";
    if (auto layouts = FileUtils::ReadFromFile(lists, "levels.txt"))
        if (auto marked = MarkAsEdited(*layouts, _number); marked != *layouts)
            FileUtils::WriteToFile(lists, "levels.txt", marked);
    auto path = Resources::PathOf(LevelSettingsLoader::GetResourcesPath(_number));
    auto slash = path.rfind('/');
    FileUtils::WriteToFile(path.substr(0, slash), path.substr(slash + 1), level.ToText());
    _file = std::move(level);
    content = _stored = ContentOf(_file.Input.Board);
    LogInfo("Generation done.");
    return {};
}

// Its name and what is wished for it stay.
std::string LevelDraft::MarkAsEdited(const std::string& layouts, int number) {
    constexpr std::string_view Wishes[] = {"level", "match", "edited"};
    std::istringstream lines(layouts);
    std::string marked;
    bool isHere = false, isFound = false, isMarked = false;
    for (std::string line; std::getline(lines, line);) {
        std::istringstream words(line);
        std::string word;
        words >> word;
        if (word == "level") {
            int other = 0;
            words >> other;
            isHere = other == number;
            isFound = isFound || isHere;
        }
        bool isWish = word.empty() || word[0] == '#' || std::find(std::begin(Wishes), std::end(Wishes), word) != std::end(Wishes);
        if (isHere && !isWish) {
            if (!std::exchange(isMarked, true))
                marked += "edited\n";
            continue;
        }
        isMarked = isMarked || (isHere && word == "edited");
        marked += line + "\n";
    }
    if (!isFound)
        marked += Compose("\nlevel ", number, "\nedited\n");
    return marked;
}

// ---- undo

void LevelDraft::BeforeChange() {
    _after.clear();
    _before.push_back(content);
    if (_before.size() > MostUndos)
        _before.erase(_before.begin());
}

bool LevelDraft::Restore(std::vector<LevelDraftContent>& from, std::vector<LevelDraftContent>& to) {
    if (from.empty())
        return false;
    to.push_back(std::move(content));
    content = std::move(from.back());
    from.pop_back();
    return true;
}

// ---- elements

int32_t LevelDraft::NewId() const {
    int32_t highest = 0;
    for (auto& element : content.elements)
        highest = std::max(highest, element->Id);
    return highest + 1;
}

LevelDraft::Places LevelDraft::Add(TableLayout::Table added, bool isBelow) {
    std::map<int32_t, int32_t> newIds;
    int32_t id = NewId();
    for (auto& element : added)
        element->Id = newIds[element->Id] = id++;
    for (auto& element : added)
        element->ForEachNamedId([&](int32_t& named) {
            if (auto known = newIds.find(named); known != newIds.end())
                named = known->second;
        });
    auto& elements = content.elements;
    Places places;
    size_t first = isBelow ? 0 : elements.size();
    for (size_t i = 0; i < added.size(); ++i)
        places.push_back(first + i);
    elements.insert(elements.begin() + static_cast<long>(first), added.begin(), added.end());
    return places;
}

void LevelDraft::Remove(const Places& places) {
    for (auto place = places.rbegin(); place != places.rend(); ++place)
        content.elements.erase(content.elements.begin() + static_cast<long>(*place));
}

LevelDraft::Places LevelDraft::Copy(const Places& places) {
    TableLayout::Table copies;
    for (size_t place : places)
        copies.push_back(content.elements[place]);
    return Add(std::move(copies));
}

// From the top, so that they don't change places among themselves.
LevelDraft::Places LevelDraft::Raise(const Places& places) {
    auto& elements = content.elements;
    Places raised;
    size_t end = elements.size();
    for (auto place = places.rbegin(); place != places.rend(); ++place) {
        size_t above = *place + 1;
        while (above < end && !elements[*place]->GetRect().Intersects(elements[above]->GetRect()))
            ++above;
        size_t target = above < end ? above : *place;
        std::rotate(elements.begin() + static_cast<long>(*place), elements.begin() + static_cast<long>(*place) + 1,
                    elements.begin() + static_cast<long>(target) + 1);
        raised.insert(raised.begin(), target);
        end = target;
    }
    return raised;
}

LevelDraft::Places LevelDraft::Lower(const Places& places) {
    auto& elements = content.elements;
    Places lowered;
    size_t start = 0;
    for (size_t place : places) {
        size_t below = place;
        while (below > start && !elements[place]->GetRect().Intersects(elements[below - 1]->GetRect()))
            --below;
        size_t target = below > start ? below - 1 : place;
        std::rotate(elements.begin() + static_cast<long>(target), elements.begin() + static_cast<long>(place),
                    elements.begin() + static_cast<long>(place) + 1);
        lowered.push_back(target);
        start = target + 1;
    }
    return lowered;
}

int LevelDraft::DeleteCardsFromSamePosition() {
    auto& elements = content.elements;
    Places doubles;
    for (size_t i = 0; i < elements.size(); ++i) {
        auto isOnIt = [&](auto& other) {
            return other->ElementType == TableElementType::Card && other->position == elements[i]->position &&
                   std::abs(std::remainder(other->rotation.z - elements[i]->rotation.z, 360.0f)) < 0.001f;
        };
        if (elements[i]->ElementType == TableElementType::Card &&
            std::any_of(elements.begin() + static_cast<long>(i) + 1, elements.end(), isOnIt))
            doubles.push_back(i);
    }
    Remove(doubles);
    return static_cast<int>(doubles.size());
}

void LevelDraft::TryUpdateLevelEffects() {
    std::vector<AirplaneColor> runways, placed;
    for (auto& element : content.elements)
        if (element->ElementType == TableElementType::Card)
            for (auto& effect : static_cast<const CardSettingsInfo&>(*element).EffectsList) {
                if (effect.EffectType == CardEffectType::Runway && effect.AirplaneColorsList)
                    runways.insert(runways.end(), effect.AirplaneColorsList->AirplaneColors.begin(),
                                   effect.AirplaneColorsList->AirplaneColors.end());
                if (effect.EffectType == CardEffectType::Airplane && effect.AirplaneSettings)
                    placed.push_back(effect.AirplaneSettings->Color);
            }
    auto& effects = content.LevelEffects;
    auto isPlanes = [](auto& effect) { return effect.LevelEffectType == LevelEffectType::Airplane; };
    if (runways.empty()) {
        std::erase_if(effects, isPlanes);
        return;
    }
    auto planes = std::find_if(effects.begin(), effects.end(), isPlanes);
    if (planes == effects.end())
        planes = effects.insert(effects.end(), {LevelEffectType::Airplane, {}});
    for (auto& plane : planes->AirplaneSettingsList)
        placed.push_back(plane.Color);
    for (auto colour : runways)
        if (std::find(placed.begin(), placed.end(), colour) == placed.end()) {
            planes->AirplaneSettingsList.push_back({PlaneWaits, colour});
            placed.push_back(colour);
        }
}
