using Kiv.Simulation.Events;
using Kiv.Simulation.Players;
using Kiv.Tables.Guides;

namespace Kiv.Client.Match;

/// <summary>Shows the rank or score of the user's player. For spectators and in replays it shows that of the watched player.</summary>
public abstract class StandingUISystem : GameUISystem
{
    private ScoreInfoEventData? _scores;
    private (Player Player, ScoreInfoEventData Scores)? _told;

    public override void Update(float delta)
    {
        if (_scores == null || (Token.PadView == null ? Token.Watched : Core.MyPlayer ?? Token.Watched) is not { } player || _told == (player, _scores))
            return;
        _told = (player, _scores);
        Show(player, _scores);
    }

    protected override void OnInitialize(GamePlayUITable.GamePlayUIData row) => Listen<ScoreInfoEventData>(scores => _scores = scores);

    protected abstract void Show(Player player, ScoreInfoEventData scores);
}

/// <summary>The player's rank among all players, by score.</summary>
[HudSystem(EGameUISystemType.kMyRankPanel)]
public sealed class MyRankPanelUISystem : StandingUISystem
{
    private int _rank;
    private bool _isMine;

    public override void Update(float delta)
    {
        base.Update(delta);
        Info.MyRankActive.Value = IsActivated && _rank > 0;
    }

    protected override void Show(Player player, ScoreInfoEventData scores)
    {
        var rank = Core.GetScorePlace(player);
        if (rank == _rank && player.IsMe == _isMine)
            return;
        (_rank, _isMine) = (rank, player.IsMe);
        Info.MyRank.Value = I18N.Format(player.IsMe ? "INGAMEUI:WORD_MY_RANK" : "INGAMEUI:WORD_RANK", rank);
        Info.MyRankAnimator.SendTriggerCondition("Bounce");
    }
}

[HudSystem(EGameUISystemType.kMyScorePanel)]
public sealed class MyScorePanelUISystem : StandingUISystem
{
    public override bool IsActivated
    {
        get => Info.MyScoreActive;
        set => Info.MyScoreActive.Value = value;
    }

    protected override void OnInitialize(GamePlayUITable.GamePlayUIData row)
    {
        base.OnInitialize(row);
        (Info.MyScore.Value, Info.MyScoreIcon.Value) = ("0", new ModeGoal(Core).Counted);
    }

    protected override void Show(Player player, ScoreInfoEventData scores) => Info.MyScore.Value = $"{scores.GetUserScore(player.UID)}";
}

/// <summary>
/// Shows how many are still in the match. Depending on the mode it counts players, teams, or players who haven't been caught.
/// </summary>
[HudSystem(EGameUISystemType.kAliveUserCount)]
public sealed class AliveUserCountUISystem : GameUISystem
{
    private const int RunnersTeam = 0;

    private readonly HashSet<int> _teams = [];
    private ECountType _type;
    private int _count = -1;

    private enum ECountType { kCountUser, kCountTeam, kCountNonZombie }

    public override bool IsActivated
    {
        get => Info.SurvivalUserTextActive;
        set => Info.SurvivalUserTextActive.Value = value;
    }

    public override void Update(float delta)
    {
        Info.RunnersActive.Value = IsActivated && _type == ECountType.kCountNonZombie;
        _teams.Clear();
        var count = 0;
        foreach (var player in Core.Players)
            if (_type == ECountType.kCountNonZombie ? !player.HasZombiePolymorphBuff : player.State is not Player.PlayerDeadState)
            {
                count++;
                _teams.Add(player.Team);
            }
        if (count == _count)
            return;
        _count = count;
        Info.SurvivalUserText.Value = _type == ECountType.kCountTeam
            ? I18N.Format("INGAMEUI:WORD_TEAM_REMAIN", _teams.Count) : I18N.Format("GAMEMODE:WORD_SURVIVAL_DESC_2", count);
        Info.SurvivalUserChangedAnimator.SendTriggerCondition("Bounce");
    }

    protected override void OnInitialize(GamePlayUITable.GamePlayUIData row)
    {
        if (row.Integers is not [var type, ..])
            throw new ArgumentException("[AliveUserCountUISystem] Param error - Integers[0]");
        _type = Enum.IsDefined((ECountType)type) ? (ECountType)type : ECountType.kCountUser;
        Info.RunnersIcon.Value = Pictures.TeamSign(Token.TeamColorData.ColorOfTeam(RunnersTeam));
    }
}
