#pragma once

#include "GameMechanics/Data/RigLevelTestData.h"
#include "Utility/Files/DiskTrouble.h"
#include "View/Popup/AlertPopup.h"
#include "View/Title/TitleScreen.h"

#include <optional>

enum class LevelDifficulty : int32_t;
enum class LoginTrouble : uint8_t;

// Runs when the program starts: starts the services, logs in, waits for the player's tap, and opens the game.
class LoginController : public Component {
public:
    static inline DiskTrouble ServerTrouble = DiskTrouble::None;  // why the local game server can't start
    Ref<TitleScreen> title;

    static inline RigLevelTestData FirstLevel;  // if it names a level, the game starts with it, as if the player had just reached it
    static inline std::optional<LevelDifficulty> FirstDifficulty;  // nullopt: the difficulty of the journey
    static inline int FirstWins = 0;  // if above 0, the game starts on the home screen, as if the player had won this many levels

private:
    void OnStarted() override;
    void Initialize();
    Routine TryToLogin();
    Routine LogIn();
    Routine ExplainTroubles();
    void Explain(LoginTrouble trouble);
    void AskToStartNewGame();
    void StartNewGame();
    void OpenGame();
    void LoadNextScene();

    RunningRoutine _login;
    Ref<AlertPopup> _question;  // asks the player about a problem with the login
};
