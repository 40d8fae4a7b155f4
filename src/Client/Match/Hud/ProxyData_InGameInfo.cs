namespace Kiv.Client.Match;

/// <summary>
/// Everything that the interface shows over a running match. Larger parts have templates of their own, which holders load.
/// </summary>
public sealed class ProxyData_InGameInfo : ProxyData
{
    public readonly BoolField TimeActive = new();
    public readonly StringField RemainTime = new();
    public readonly BoolField FeverTimeWarningEffectActive = new();

    /// <summary>The last phase of the match. Its glow stays on the screen, while its banner disappears after a few seconds.</summary>
    public readonly BoolField FeverTimeEffectUIActive = new();
    public readonly BoolField FeverBannerActive = new();
    public readonly StringField FeverBanner = new();

    // The texts beside the clock. The left one shows the user's place or the players who are left, the right one shows the user's score.
    public readonly BoolField SurvivalUserTextActive = new();
    public readonly StringField SurvivalUserText = new();
    public readonly AnimatorField SurvivalUserChangedAnimator = new();
    public readonly BoolField RunnersActive = new();
    public readonly SpriteField RunnersIcon = new();
    public readonly BoolField MyRankActive = new();
    public readonly StringField MyRank = new();
    public readonly AnimatorField MyRankAnimator = new();
    public readonly BoolField MyScoreActive = new();
    public readonly StringField MyScore = new();
    public readonly SpriteField MyScoreIcon = new();

    /// <summary>How to win, shown during the countdown.</summary>
    public readonly BoolField WinningRuleActive = new();
    public readonly StringField WinningRule = new();
    public readonly SpriteField GameModeIcon = new();
    public readonly JOVRectTransformField WinningRulePlace = new();

    /// <summary>The goal and the user's progress towards it, shown throughout the match.</summary>
    public readonly BoolField GoalActive = new();
    public readonly StringField GoalTask = new();
    public readonly StringField GoalEnd = new();
    public readonly SpriteField GoalIcon = new();

    /// <summary>The card that appears when the user gets a new role, such as the hunter.</summary>
    public readonly BoolField RoleActive = new();
    public readonly SpriteField RolePicture = new();
    public readonly StringField RoleName = new();
    public readonly StringField RoleText = new();

    public readonly JOVRectTransformField NewsPlace = new(), HintsPlace = new();

    /// <summary>What the trapped user can do. Other hints wait meanwhile.</summary>
    public readonly BoolField HintActive = new();
    public readonly StringField Hint = new();

    /// <summary>The user is out of the match. The hint says whom they watch.</summary>
    public readonly BoolField OutActive = new();

    /// <summary>The warning that nothing arrives from the server.</summary>
    public readonly BoolField LineSilentActive = new();

    public readonly BoolField ReversedActive = new();
    public readonly BoolField InBubbleUIActive = new();
    public readonly BoolField InZombieUIActive = new();

    /// <summary>An explanation of how to aim the skill that the user is charging.</summary>
    public readonly BoolField SkillInfoPopupActive = new();
    public readonly BoolField SkillTooltipActive = new();

    /// <summary>The progress towards the next step of the shrinking zone, from 0 to 1. The maps in the interface show it.</summary>
    public readonly BoolField MagneticZoneProgressActive = new();
    public readonly ProxyField<float> MagneticZoneProgress = new();
    public readonly BoolField MagneticHurtActive = new(), MagneticAdviceActive = new();
    public readonly BoolField BattleRoyalPopupTextActive = new();
    public readonly StringField BattleRoyalPopupText = new();

    public readonly BoolField JuggernautActive = new();
    public readonly StringField JuggernautInfo = new();

    /// <summary>Large digits that count down until the player returns, in modes without a window for the countdown.</summary>
    public readonly BoolField RespawnTimerContainerActive = new();
    public readonly StringField RespawnTimer = new();

    public readonly BoolField TimeOutEffect = new();
    public readonly BoolField ResultWinActive = new();
    public readonly BoolField ResultDrawActive = new();
    public readonly BoolField ResultLoseActive = new();
    public readonly BoolField ResultOkButtonActive = new();
    public readonly ButtonField ResultOkButton = new();

    public readonly GameControlHolderField StartShowHolder = new();
    public readonly GameControlHolderField ResultHolder = new();
    public readonly GameControlHolderField ScoringResultUIHolder = new();
    public readonly GameControlHolderField HowToHolder = new();
    public readonly GameControlHolderField TutorialTipHolder = new();

    /// <summary>True while a hint for beginners is shown.</summary>
    public bool HasTutorialTip { get; set; }
    public readonly GameControlHolderField ScoreboardHolder = new();
    public readonly GameControlHolderField RankingScoreboardHolder = new();
    public readonly GameControlHolderField RevivalWaitingUsersUI = new();
    public readonly GameControlHolderField KillLogUIHolder = new();
    public readonly GameControlHolderField GoalLogUIHolder = new();
    public readonly GameControlHolderField HonorUIHolder = new();
    public readonly GameControlHolderField CalledGameUIHolder = new();
    public readonly BoolField CalledGameActive = new();
    public readonly GameControlHolderField SkillTooltipHolder = new();
    public readonly GameControlHolderField MinimapUIHolder = new();
    public readonly GameControlHolderField CentermapUIHolder = new();
    public readonly GameControlHolderField PlayerStatsViewHolder = new();
    public readonly GameControlHolderField RebirthUIHolder = new();
    public readonly GameControlHolderField ObserverUIHolder = new();
    public readonly GameControlHolderField IngameChatUIHolder = new();
    public readonly GameControlHolderField SurvivalAfterDeathUIHolder = new();
    public readonly GameControlHolderField DeathmatchAfterDeathUIHolder = new();
    public readonly GameControlHolderField EscapeSuccessUIHolder = new();
    public readonly GameControlHolderField ReplayControlHolder = new();
}

/// <summary>The bar with which the user plays, pauses and fast-forwards a replay.</summary>
public sealed class ProxyData_ReplayControl : ProxyData
{
    public readonly BoolField ReplayGroupActive = new();
    public readonly ButtonField ReplayPlayButton = new();
    public readonly BoolField ReplayPlayButtonActive = new();
    public readonly ButtonField ReplayPauseButton = new();
    public readonly BoolField ReplayPauseButtonActive = new();
    public readonly ButtonField ReplayQuitButton = new();
    public readonly ButtonField ReplayDecreaseSpeedButton = new();
    public readonly ButtonField ReplayIncreaseSpeedButton = new();
    public readonly StringField ReplaySpeedRatioLabel = new();
}
