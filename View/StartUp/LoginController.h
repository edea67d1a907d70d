#pragma once

#include "GameMechanics/Data/RigLevelTestData.h"
#include "Utility/Files/DiskTrouble.h"
#include "View/Popup/AlertPopup.h"
#include "View/Title/TitleScreen.h"

#include <optional>

enum class LoginTrouble : uint8_t;

// Leads from the start of the program to the game: starts the services, logs in, and waits for the player's tap.
class LoginController : public Component {
public:
    static inline DiskTrouble ServerTrouble = DiskTrouble::None;  // why the local game server can't start
    Ref<TitleScreen> title;

    static inline RigLevelTestData FirstLevel;  // if it names a level, the game begins with it, for a player who has reached it
    static inline std::optional<LevelDifficulty> FirstDifficulty;  // nullopt: the difficulty of the journey
    static inline int FirstWins = 0;  // if above 0, the game begins on the home screen, for a player who has won so many levels

private:
    void OnStarted() override;
    void Initialize();
    Routine TryToLogin();
    Routine LogIn();
    Routine ExplainTroubles();
    void Explain(LoginTrouble trouble);
    void AskToBeginAnew();
    void BeginAnew();
    void GoOn();
    void LoadNextScene();

    RunningRoutine _login;
    Ref<AlertPopup> _question;  // asks the player about a problem with the login
};
