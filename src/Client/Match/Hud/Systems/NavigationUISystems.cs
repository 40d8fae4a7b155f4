using System.Numerics;
using Kiv.Engine.Text;
using Kiv.Simulation.Events;
using Kiv.Simulation.Players;
using Kiv.Tables.Guides;

namespace Kiv.Client.Match;

/// <summary>
/// Shows marks at the edge of the screen that point to things outside it. Each subclass stands for one kind of thing; the table row can
/// give its marks the look of another kind.
/// </summary>
public abstract class NavigationUISystem(ENavigationType kind) : GameUISystem
{
    public override bool IsActivated
    {
        get;
        set
        {
            field = value;
            Token.View.Guides.Show(kind, value);
        }
    }

    protected override void OnInitialize(GamePlayUITable.GamePlayUIData row)
    {
        if (row.Integers is [var look, ..])
            Token.View.Guides.SetLook(kind, (ENavigationType)look);
    }
}

[HudSystem(EGameUISystemType.kGoalNavigation)]
public sealed class GoalNavigationUISystem() : NavigationUISystem(ENavigationType.kRugbyTouchDown);

[HudSystem(EGameUISystemType.kFlagNavigation)]
public sealed class FlagChaseUISystem() : NavigationUISystem(ENavigationType.kRugby);

[HudSystem(EGameUISystemType.kVaccineNavigation)]
public sealed class VaccineNavigationUISystem() : NavigationUISystem(ENavigationType.kVaccine);

[HudSystem(EGameUISystemType.kNonInfecteeNavigation)]
public sealed class TargetNavigationUISystem() : NavigationUISystem(ENavigationType.kTargetUser);

/// <summary>Points to the rival with the most points. If only the watched player leads, it points to nobody.</summary>
[HudSystem(EGameUISystemType.kPlayerNavigation)]
public sealed class TopScoredPlayerChaseUISystem() : NavigationUISystem(ENavigationType.kTopScoredPlayer)
{
    private ScoreInfoEventData? _scores;
    private Player? _watched;

    public Player? Target { get; private set; }

    /// <summary>Chooses a new target when a spectator switches to another player.</summary>
    public override void Update(float delta)
    {
        if (Token.View.Camera.Following?.Player != _watched)
            ChooseTarget();
    }

    protected override void OnInitialize(GamePlayUITable.GamePlayUIData row)
    {
        if (Core.GameModeConfig.ScoringShowTopRatedOpponentNavigation == 1)
            Token.View.Guides.Leader = (GetPlace, Pictures.Hud("crown"),
                new TextLayout { Align = TextAlign.Center, Style = NameTag.Style, Text = I18N.Get("INGAMEUI:WORD_TOP_RIVAL") });
        Listen<ScoreInfoEventData>(scores =>
        {
            _scores = scores;
            ChooseTarget();
        });
    }

    private void ChooseTarget()
    {
        _watched = Token.View.Camera.Following?.Player;
        Target = _watched != null && _scores != null ? FindTarget(_scores, _watched) : null;
    }

    private Player? FindTarget(ScoreInfoEventData scores, Player watched)
    {
        var isAlone = Core.Players.Count(player => player.Team == watched.Team) == 1;
        var best = Core.Players.Where(player => isAlone || player.Team != watched.Team).MinBy(player => (-(long)scores.GetUserScore(player.UID), player.UID));
        return best != null && best != watched && scores.GetUserScore(best.UID) > 0 ? best : null;
    }

    private Vector2? GetPlace() => Target == null ? null : Token.View.Players.Find(Target.UID)?.Motion.Position;
}
