using Kiv.Engine.Drawing;
using Kiv.Simulation.Players;
using Kiv.Simulation.Referee;
using Kiv.Simulation.World;
using Kiv.Tables.Match;

namespace Kiv.Client.Match;

/// <summary>
/// Explains the goal of a match by a short text and a picture. The texts are <c>GOAL:{Kind}_TASK</c>, <c>_END</c> and <c>_FEVER</c>;
/// texts for a player's role are <c>_{Role}</c> and <c>_{Role}_END</c>. A kind without these texts shows the name and the rule of its mode.
/// </summary>
public sealed class ModeGoal(GameCore core)
{
    public const string Hunter = "HUNTER", Carrier = "CARRIER", Crowned = "CROWNED", Escaping = "ESCAPING", Guarding = "GUARDING", Kingless = "KINGLESS",
        Chasing = "CHASING";

    private const string Splash = "UI/Commons/Modes/image/slice/rule_splash";

    private readonly ModeRules _rules = ModeRules.Get(core.CurrentGameMode, core.PlayerCount);
    private bool _hasHadKing;

    public GameModesTable.GameModesData? Mode { get; } = GameModesTable.GetTableRow((int)core.CurrentGameMode);

    public bool IsBall => Mode?.FlagVisualType == (int)EFlagVisualType.kBall;

    /// <summary>True if popped players don't come back.</summary>
    public bool HasOneLife => !_rules.Revives;

    public bool CountsLives => _rules.CountsLives(core.GameModeConfig.ScoringLifeCount);

    public string Kind => core.ScoringMatchType switch
    {
        _ when core.Type == EGameModeType.kJuggernaut => "KING",
        _ when core.Type == EGameModeType.kWorm => "WORMS",
        _ when core.Type == EGameModeType.kZoreVuro => "MOLES",
        _ when core.Type == EGameModeType.kZoreVuroCoop => "HOLD_OUT",
        _ when core.GameModeConfig.ScoringLifeCount > 0 => "LIVES",
        ScoringMatchType.SMT_INDIV_SURVIVAL or ScoringMatchType.SMT_TEAM_SURVIVAL => "SURVIVAL",
        ScoringMatchType.SMT_INDIV_EAT_DUMPLING or ScoringMatchType.SMT_TEAM_EAT_DUMPLING => "PEARLS",
        ScoringMatchType.SMT_INDIV_BOUNTY or ScoringMatchType.SMT_TEAM_BOUNTY => "BOUNTY",
        ScoringMatchType.SMT_TEAM_MOVE_DUMPLING => IsBall ? "BALL" : "ACORNS",
        ScoringMatchType.SMT_TEAM_DOMINATION => "SANDBARS",
        ScoringMatchType.SMT_ZOMBIE => "TAG",
        ScoringMatchType.SMT_TEAM_STANDARD or ScoringMatchType.SMT_TEAM_CLASSIC => HasOneLife ? "DRY" : "SPLASH",
        _ => $"MODE_{(int)core.CurrentGameMode}",
    };

    /// <summary>The score that ends the match, or 0 if no score does.</summary>
    public int Score => core.TryGetScoreInfo(out var scores) && scores != null ? Math.Max(0, scores.GoalScore)
        : RefereeTable.Get()?.GetGoal((int)core.CurrentGameMode, core.PlayerCount)?.EndScore ?? 0;

    public string Name => Mode == null ? "" : I18N.Get(Mode.ModeName);
    public string Rule => Mode == null ? "" : I18N.Get(Mode.WinningRuleMsg);
    public Sprite? Icon => Mode is { WinningRuleIconPath.Length: > 0 } ? JOVResources.Load<Sprite>(Mode.WinningRuleIconPath) : null;

    /// <summary>The picture of the things that the score counts. It is a star if there are points for more than single pops.</summary>
    public Sprite? Counted => Kind switch
    {
        "ACORNS" => Pictures.Item("acorn"),
        "BALL" => Pictures.Item("ball"),
        "HOLD_OUT" => JOVResources.Load<Sprite>("UI/Icon/clock"),
        "SURVIVAL" or "DRY" or "LIVES" => JOVResources.Load<Sprite>(Splash),
        var kind when kind == "TAG" || Mode?.WinningRuleIconPath == Splash => JOVResources.Load<Sprite>("UI/Mark/star"),
        _ => Icon,
    };

    public string Fever => I18N.Get(Find("FEVER") ?? "GOAL:FEVER");

    /// <summary>Explains what decides the match if both sides have the same score.</summary>
    public static string GetTieBreak(bool countsLives) => I18N.Get(countsLives ? "RESULT:MSG_TIE_OF_LIVES" : "RESULT:MSG_TIE_OF_SCORES");

    /// <summary>The player's special role, such as <see cref="Hunter"/>. Null if the player has the usual task.</summary>
    public string? GetRole(Player? player, bool areExitsOpen = false)
    {
        _hasHadKing |= core.CurrentRezozeroPlayerUID != GameCore.NoPlayerUID;
        return player switch
        {
            { HasZombiePolymorphBuff: true } => areExitsOpen ? Guarding : Hunter,
            { HasFlag: true } => Carrier,
            not null when player.UID == core.CurrentRezozeroPlayerUID => Crowned,
            not null when core.Players.Exists(other => other is { HasFlag: true } && other.Team != player.Team) => Chasing,
            _ when areExitsOpen => Escaping,
            _ => Kind == "KING" && !_hasHadKing ? Kingless : null,
        };
    }

    /// <summary>What a player in this role has to do now.</summary>
    public string GetTask(string? role = null) => (Find($"{role}") ?? Find("TASK")) is { } key ? I18N.Get(key) : Name;

    /// <summary>How a player in this role wins the match.</summary>
    public string GetEnd(string? role = null) => (Find($"{role}_END") ?? Find("END")) is not { } key ? Rule
        : Score == 0 && I18N.Get(key).Contains("{0}", StringComparison.Ordinal) ? I18N.Get("GOAL:MOST_POINTS") : I18N.Format(key, Score);

    private string? Find(string what) => $"GOAL:{Kind}_{what}" is var key && I18N.Contains(key) ? key : null;
}
