using Kiv.Client.Ui.Framework.Binding;

namespace Kiv.Client.Hud;

/// <summary>Everything that lies over a running match; larger parts are templates of their own behind holders.</summary>
public sealed class ProxyData_InGameInfo : ProxyData
{
    // The clock, and beside it what a mode counts: on the left the own place or who is left, on the right the own score.
    public readonly BoolField TimeActive = new();
    public readonly StringField RemainTime = new();
    public readonly BoolField FeverTimeWarningEffectActive = new();
    public readonly BoolField StandingActive = new();
    public readonly StringField Standing = new();
    public readonly AnimatorField StandingAnimator = new();
    public readonly BoolField MyScoreActive = new();
    public readonly StringField MyScore = new();

    /// <summary>News of the whole match, such as its last phase.</summary>
    public readonly BoolField BannerActive = new();
    public readonly StringField Banner = new();

    /// <summary>What the user just did, or what was done to the user.</summary>
    public readonly BoolField DeedActive = new();
    public readonly StringField Deed = new();
    public readonly AnimatorField DeedAnimator = new();

    /// <summary>What is the matter with the user's player, and how much of it is still to come.</summary>
    public readonly BoolField HintActive = new();
    public readonly StringField Hint = new();
    public readonly BoolField HintGaugeActive = new();
    public readonly SpriteField HintGauge = new();

    public readonly BoolField InBubbleUIActive = new();
    public readonly BoolField InZombieUIActive = new();

    public readonly GameControlHolderField StartShowHolder = new();
    public readonly GameControlHolderField ResultHolder = new();
    public readonly GameControlHolderField HowToHolder = new();
    public readonly GameControlHolderField ScoreboardHolder = new();
    public readonly GameControlHolderField RevivalWaitingUsersUI = new();
    public readonly GameControlHolderField KillLogUIHolder = new();
    public readonly GameControlHolderField PlayerStatsViewHolder = new();
    public readonly GameControlHolderField RebirthUIHolder = new();
}
