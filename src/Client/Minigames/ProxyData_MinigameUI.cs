/*
 * Declares the fields through which code drives the minigame screens. The first class is the root:
 * it carries the holders for the separate parts and the controls for stopping, and the other
 * classes carry the values of one part each. There is no logic here. The field objects are
 * readonly and stay the same for the life of their owner, so a change goes through the value
 * inside a field, as PlayedMinigame does with the stop button.
 */
namespace Kiv.Client.Minigames;

/// <summary>Everything that the interface shows over a minigame. Each holder loads one part from its own template.</summary>
public sealed class ProxyData_MinigameUI : ProxyData
{
    public readonly GameControlHolderField TopClockUIHolder = new(), ResultUIHolder = new(), CurrentScoreUIHolder = new(), LoadingUIHolder = new(),
        LifeUIHolder = new(), GameStartUIHolder = new();

    /// <summary>
    /// PlayedMinigame assigns the opening of its leave menu here once the game has loaded, before
    /// the countdown.
    /// </summary>
    public readonly ButtonField StopButton = new();
    /// <summary>
    /// PlayedMinigame sets this to true together with StopButton and back to false as soon as the
    /// result is decided, before End runs.
    /// </summary>
    public readonly BoolField CanStop = new();
}

public sealed class ProxyData_MinigameTopClockUI : ProxyData
{
    public readonly BoolField VisualActive = new();
    public readonly StringField ClockLabbel = new();
}

/// <summary>The result of a minigame. It shows either cleared or failed, or the score and the score that was needed.</summary>
public sealed class ProxyData_MinigameResultUI : ProxyData
{
    public readonly BoolField VisualActive = new();
    public readonly ButtonField TouchButton = new();
    public readonly BoolField PromptActive = new();
    public readonly BoolField ClearFailedGroupActive = new(), ClearGroupActive = new(), FailedGroupActive = new();
    public readonly BoolField WithScoreGroupActive = new(), WithScoreClearActive = new(), WithScoreFailedActive = new();
    public readonly StringField ClearConditionLabel = new(), MyScoreLabel = new();
}

public sealed class ProxyData_MinigameCurrentScoreUI : ProxyData
{
    public readonly BoolField VisualActive = new();
    public readonly StringField ScoreLabel = new();
}

public sealed class ProxyData_MinigameLifeUI : ProxyData
{
    public readonly BoolField VisualActive = new();
    public readonly StringField LifeCountLabel = new();
}

public sealed class ProxyData_MinigameGameStartUI : ProxyData
{
    public readonly BoolField VisualActive = new();
    public readonly AnimatorField Animator = new();
}

public sealed class ProxyData_MinigameLoadingTutorial : ProxyData
{
    public readonly BoolField VisualActive = new();
    public readonly StringField Title = new(), Desc = new();
    public readonly SpriteField Image = new();
    public readonly SliderField ProgressSlider = new();
}
