namespace Kiv.Client.Stages;

public enum StageEnum
{
    kNone,
    kLaunch,
    kLogin,
    kLobby,
    kTutorial,
    kGuideMatchingRoom,
    kGamePlay,
    kGameReplay,
    kGameScoreResult,
    kGameFlashback,
    kMatchingRoom,
    kCustomMatchingRoom,
    kTestYRVO,
    kTrainingGround,
    kPlaza,
    kGuideResult,
    kSurvivalMatchingRoom,
    kMMLobby,
    kMMInGame,
    kMMTestInGame,
    kModeSelect,
    kScoringMatchingRoom,
    kMinigame,
    kStageMax,
}

/// <summary>A stage or a screen, which the history can contain.</summary>
public interface IJOVUILayer;

/// <summary>
/// The arguments for entering a stage or opening a screen. The history keeps them, so that the player can return to the same state.
/// </summary>
public class StageContext
{
    public StageEnum PrevStage { get; set; }
}

/// <summary>Marks the class of a stage. The container creates its object when the program starts.</summary>
[AttributeUsage(AttributeTargets.Class, Inherited = false)]
public sealed class StageAttribute(StageEnum stage) : Attribute
{
    public StageEnum Stage => stage;
}

/// <summary>Adds the <see cref="StageImpl"/> to a stage, before the stage's <see cref="GameStage.InitializeOnceAtStartup"/> runs.</summary>
[AttributeUsage(AttributeTargets.Class, AllowMultiple = true, Inherited = false)]
public class ScreenOfAttribute(StageEnum stage) : Attribute
{
    public StageEnum Stage => stage;
}
