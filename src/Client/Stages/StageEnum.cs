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

/// <summary>What the history holds: a stage or a screen.</summary>
public interface IJOVUILayer;

/// <summary>The arguments with which a stage is entered or a screen opened. The history keeps them for the way back.</summary>
public class StageContext
{
    public StageEnum PrevStage { get; set; }
}

/// <summary>Marks the <see cref="GameStage"/> of a stage. The container makes it when the program starts.</summary>
[AttributeUsage(AttributeTargets.Class, Inherited = false)]
public sealed class StageAttribute(StageEnum stage) : Attribute
{
    public StageEnum Stage => stage;
}

/// <summary>Has that stage host the <see cref="StageImpl"/>, from before its <see cref="GameStage.InitializeOnceAtStartup"/>.</summary>
[AttributeUsage(AttributeTargets.Class, AllowMultiple = true, Inherited = false)]
public class ScreenOfAttribute(StageEnum stage) : Attribute
{
    public StageEnum Stage => stage;
}
