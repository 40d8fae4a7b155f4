/*
 * A goal fills the texts and starts a timer, which Update counts down and turns into visibility.
 * Goals are listened for only in modes where ModeGoal reports a ball; in others the timer never
 * starts and the log stays hidden.
 */
using Kiv.Simulation.Events;
using Kiv.Tables.Guides;

namespace Kiv.Client.Match;

/// <summary>Shows the name of the player who has brought the ball home.</summary>
[HudSystem(EGameUISystemType.kGoalLog)]
public sealed class GoalLogUISystem : GameUISystem
{
    private const float CONST_DURATION_TIME_SEC = 2;

    private ProxyData_GoalLogUI _model = null!;
    /// <summary>
    /// Seconds that the log stays visible. A goal sets it to 2 instead of adding to it, so a second
    /// goal replaces the first.
    /// </summary>
    private float _left;

    public override void Update(float delta)
    {
        _left -= delta;
        _model.Active.Value = _left > 0;
    }

    protected override void OnInitialize(GamePlayUITable.GamePlayUIData row)
    {
        _model = Info.GoalLogUIHolder.Open<ProxyData_GoalLogUI>();
        if (new ModeGoal(Core).IsBall)
            Listen<FlagBaseStateChangedEventData>(OnGoal);
    }

    private void OnGoal(FlagBaseStateChangedEventData goal)
    {
        // A change of the base without a player leaves the current text and its remaining time as
        // they are.
        if (goal.Player is not { } player)
            return;
        _model.Name.Value = Token.GetName(player);
        var color = Token.TeamColorData.ColorOfTeam(player.Team);
        _model.Name.ColorValue = Pictures.TeamColor(color);
        _model.Name.OutlineColorValue = Pictures.NameColors(ENicknameColorType.kTeamColor, color).Outline;
        _model.Description.Value = I18N.Get("GAMEMODE:WORD_RUGBY_GOAL");
        _left = CONST_DURATION_TIME_SEC;
    }
}

public sealed class ProxyData_GoalLogUI : ProxyData
{
    public readonly BoolField Active = new();
    public readonly StringField Name = new();
    public readonly StringField Description = new();
}
