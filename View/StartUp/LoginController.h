#pragma once

#include "GameMechanics/Data/RigLevelTestData.h"
#include "Utility/Files/DiskTrouble.h"
#include "View/Popup/AlertPopup.h"
#include "View/Title/TitleScreen.h"

#include <optional>

enum class LoginTrouble : uint8_t;

// The road from the start of the program to the first level: services, login, and then the player's tap.
class LoginController : public Component {
public:
    static inline DiskTrouble ServerTrouble = DiskTrouble::None;  // what keeps the game's own server from starting
    Ref<TitleScreen> title;

    static inline RigLevelTestData FirstLevel;  // if it names one: begin with it at once, as somebody who has reached it
    static inline std::optional<LevelDifficulty> FirstDifficulty;  // none: the journey's
    static inline int FirstWins = 0;  // above 0: begin at home, as somebody who has won so many levels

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
    Ref<AlertPopup> _question;  // about what stands in the way
};
