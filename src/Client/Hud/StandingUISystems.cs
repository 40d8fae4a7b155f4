using Kiv.Simulation.Events;
using Kiv.Simulation.Players;
using Kiv.Tables.Guides;
using Kiv.Tables.Texts;

namespace Kiv.Client.Hud;

/// <summary>The own place among all players.</summary>
public sealed class MyRankPanelUISystem : GameUISystem
{
    private int _rank = -1;

    public override bool IsActivated
    {
        get => Info.StandingActive;
        set => Info.StandingActive.Value = value && _rank > 0;
    }

    protected override void OnInitialize(GamePlayUITable.GamePlayUIData row) => Listen<ScoreInfoEventData>(OnScores);

    private void OnScores(ScoreInfoEventData scores)
    {
        if ((Token.View.Focus ?? Core.MyPlayer) is not { } player || !scores.UserScoreMap.TryGetValue(player.UID, out var score))
            return;
        // Equal scores share the worse place.
        var rank = scores.UserScoreMap.Values.Count(other => other >= score);
        if (rank == _rank)
            return;
        _rank = rank;
        Info.StandingActive.Value = true;
        Info.Standing.Value = I18N.Format("INGAMEUI:WORD_MY_RANK", rank);
        Info.StandingAnimator.SendTriggerCondition("Bounce");
    }
}

/// <summary>The own score.</summary>
public sealed class MyScorePanelUISystem : GameUISystem
{
    public override bool IsActivated
    {
        get => Info.MyScoreActive;
        set => Info.MyScoreActive.Value = value;
    }

    protected override void OnInitialize(GamePlayUITable.GamePlayUIData row)
    {
        Info.MyScore.Value = "0";
        Listen<ScoreInfoEventData>(scores =>
            Info.MyScore.Value = $"{(Core.GetMyPlayerOrFirstPlayer() is { } player ? scores.UserScoreMap.GetValueOrDefault(player.UID) : 0)}");
    }
}

/// <summary>How many are still in the match: players, teams, or those who weren't caught.</summary>
public sealed class AliveUserCountUISystem : GameUISystem
{
    private ECountType _type;
    private int _count = -1;

    private enum ECountType { kCountUser, kCountTeam, kCountNonZombie }

    public override bool IsActivated
    {
        get => Info.StandingActive;
        set => Info.StandingActive.Value = value;
    }

    protected override void OnInitialize(GamePlayUITable.GamePlayUIData row)
    {
        if (row.Integers is not [var type, ..])
            throw new ArgumentException("[AliveUserCountUISystem] Param error - Integers[0]");
        _type = Enum.IsDefined((ECountType)type) ? (ECountType)type : ECountType.kCountUser;
    }

    public override void Update(float delta)
    {
        var count = _type switch
        {
            ECountType.kCountTeam => Core.Players.Where(IsAlive).Select(player => player.Team).Distinct().Count(),
            ECountType.kCountNonZombie => Core.Players.Count(player => !player.HasZombiePolymorphBuff),
            _ => Core.Players.Count(IsAlive),
        };
        if (count == _count)
            return;
        _count = count;
        Info.Standing.Value = I18N.Format(_type == ECountType.kCountTeam ? "INGAMEUI:WORD_TEAM_REMAIN" : "GAMEMODE:WORD_SURVIVAL_DESC_2", count);
        Info.StandingAnimator.SendTriggerCondition("Bounce");
    }

    private static bool IsAlive(Player player) => player.State is not Player.PlayerDeadState;
}
