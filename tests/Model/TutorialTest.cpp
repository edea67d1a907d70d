#include "SteppedWorld.h"
#include "Records/Login/LoginMessages.h"
#include "Model/Save/SaveGameManager.h"
#include "Model/Tutorial/TutorialModel.h"
#include "Model/Tutorial/TutorialDefinition.h"
#include "Model/UserData.h"
#include "Model/UserStateModel.h"

#include <gtest/gtest.h>

namespace {
using enum TutorialStep;
using Steps = std::vector<TutorialStep>;

class Tutorials : public testing::Test {
protected:
    ~Tutorials() { UserStateModel::Instance().Unload(); }

    UserData& Start(Steps pending, Steps uncompleted) {
        auto& data = UserStateModel::Instance().Data;
        data = std::make_unique<UserData>();
        data->Get<Steps>() = std::move(pending);
        data->Get<TutorialDefinition>().UncompletedTutorials = std::move(uncompleted);
        model.Initialize({}, *data);
        return *data;
    }

    SteppedWorld world;
    TutorialModel& model = TutorialModel::Instance();
};
}  // namespace

TEST_F(Tutorials, SavedStepsChangeOnlyAfterFirstFinishedTutorial) {
    auto& data = Start({}, {LuckyMail, BombIntroduction, UndoIntroduction});
    model.MarkAsInProgress(LuckyGuess);
    EXPECT_TRUE(data.Get<Steps>().empty());
    model.FinishTutorial(LuckyMail, false);
    EXPECT_EQ(data.Get<Steps>(), (Steps{BombIntroduction, UndoIntroduction, LuckyGuess}));
    model.MarkAsInProgress(LuckyMail);  // a finished tutorial that starts again must be finished again
    EXPECT_FALSE(model.IsTutorialFinished(LuckyMail, false));
    EXPECT_EQ(data.Get<Steps>(), (Steps{BombIntroduction, UndoIntroduction, LuckyGuess, LuckyMail}));
    EXPECT_EQ(data.Get<TutorialDefinition>().UncompletedTutorials, data.Get<Steps>());
}

TEST_F(Tutorials, StoresCompletedTutorialOnceWhenRequested) {
    auto& data = Start({}, {BombIntroduction});
    model.FinishTutorial(BombIntroduction, false);
    EXPECT_TRUE(model.IsTutorialFinished(BombIntroduction, false));
    EXPECT_FALSE(model.IsTutorialFinished(BombIntroduction, true));
    for (int i = 0; i < 2; ++i)
        model.FinishTutorial(BombIntroduction, true);
    EXPECT_TRUE(model.IsTutorialFinished(BombIntroduction, true));
    EXPECT_EQ(data.Get<TutorialDefinition>().CompletedTutorials, Steps{BombIntroduction});
}

// The list of steps decides which tutorials are pending. Those that `UncompletedTutorials` lacks are added there.
TEST_F(Tutorials, LoadingMergesBothListsOfPendingSteps) {
    auto& data = Start({LuckyMail, BombIntroduction}, {UndoIntroduction, BombIntroduction});
    EXPECT_EQ(data.Get<TutorialDefinition>().UncompletedTutorials, (Steps{UndoIntroduction, BombIntroduction, LuckyMail}));
    EXPECT_TRUE(model.IsTutorialFinished(UndoIntroduction, false));
    EXPECT_FALSE(model.IsTutorialFinished(LuckyMail, false));
}
