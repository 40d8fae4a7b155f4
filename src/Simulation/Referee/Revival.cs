namespace Kiv.Simulation.Referee;

/// <summary>Brings popped players back. They start on a free start cell of their team, as far as possible from any rival.</summary>
/// <param name="isTeamMatch">If this is false, all start cells are for everybody.</param>
internal sealed class Revival(SingleGameCore core, Scoreboard scores, bool isTeamMatch)
{
    private readonly List<Waiting> _waiting = [];

    /// <summary>Moves the player to the place where they will come back, and returns how many seconds that takes.</summary>
    /// <param name="isPaid">Whether the player has paid for it. They then come back at once.</param>
    public float Reserve(Player player, bool isPaid = false)
    {
        var delay = isPaid ? 0 : player.CalcCoreAbilityValue(ECoreAbilityType.kReviveWaitDurationRatio, core.InGame.ReviveDurationInMs);
        var now = core.CurrentTimestamp;
        var coord = FindStart(player);
        core.SetRespawnInfo(player, coord, delay.MsToSec(), now);
        core.PerformSetPlayerPosition(player, coord.Center, StFacingAngle.Down, stopped: true, ignorePass: true);
        player.LastReservedRevivalTs = now + (uint)delay;
        _waiting.Add(new(player, player.LastReservedRevivalTs, player.SuperSkillId));
        return delay.MsToSec();
    }

    public bool Awaits(Player player) => _waiting.Exists(waiting => waiting.Player == player);

    public void Forget(Player player) => _waiting.RemoveAll(waiting => waiting.Player == player);

    public IEnumerable<IKivEventData> Recap() => _waiting.Select(waiting => new RespawnReadyEventData(
        waiting.Player, waiting.Player.TargetCoord, ((long)waiting.DueAt - core.CurrentTimestamp).MsToSec(), core.CurrentTimestamp));

    public void Update()
    {
        for (var i = 0; i < _waiting.Count;)
        {
            var (player, dueAt, superSkill) = _waiting[i];
            if (core.CurrentTimestamp < dueAt)
            {
                i++;
                continue;
            }
            _waiting.RemoveAt(i);
            player.HP = player.MaxHP;
            player.MoveHint = new(Player.MoveHintType.kRespawn, false, default);
            core.RespawnPlayer(player);
            ResetCooltimes(player, superSkill);
            scores.CountRevival(player);
            core.Events.SendEvent(new PlayerReviveEventData(player, core.CurrentTimestamp));
        }
    }

    /// <param name="oldSuperSkill">The super skill that the player had when they were popped.</param>
    private void ResetCooltimes(Player player, int oldSuperSkill)
    {
        var strategy = EnumUtility.CastEnumOrDefault(
            core.GameModeConfig.ScoringCooltimeResetAfterRevive, ESkillCooltimeResetStrategy.kSetZeroCooltimeAtRevive);
        foreach (var skill in player.PlayerSkillStatusInfos.Values)
        {
            if (skill.SkillClassType is not (ESkillClassType.kSuperSkill or ESkillClassType.kNormalSkill))
                continue;
            switch (strategy)
            {
                case ESkillCooltimeResetStrategy.kSetInitialCooltimeAtRevive:
                    skill.StartOver();
                    break;
                case ESkillCooltimeResetStrategy.kSetZeroCooltimeAtRevive:
                case ESkillCooltimeResetStrategy.kSetZeroCooltimeForChangedSkillOrMaintainIfNotChanged
                    when skill.Button == EInputType.kSuperSkillButton && skill.SkillId != oldSuperSkill:
                    skill.SetCooltimeExpiresIn(0);
                    break;
            }
        }
    }

    private StCellCoord FindStart(Player player)
    {
        var best = player.TargetCoord;
        var farthest = -1;
        var hasOwn = isTeamMatch && core.StartingTiles.Any(tile => tile.StartingGroup == player.Team);
        foreach (var tile in core.StartingTiles)
        {
            if (hasOwn && tile.StartingGroup != player.Team)
                continue;
            // If two players came back on the same cell, nobody could tell them apart. So a taken cell is the last choice.
            var distance = IsTaken(player, tile.Coordinate) ? 0 : DistanceToRivals(player, tile.Coordinate);
            if (distance <= farthest)
                continue;
            farthest = distance;
            best = tile.Coordinate;
        }
        return best;
    }

    private bool IsTaken(Player player, StCellCoord coord)
    {
        foreach (var other in core.Players)
            if (other != player && other.TargetCoord == coord)
                return true;
        return false;
    }

    private int DistanceToRivals(Player player, StCellCoord coord)
    {
        var nearest = int.MaxValue;
        foreach (var other in core.Players)
        {
            if (other.Team != player.Team && other.State is not Player.PlayerDeadState)
                nearest = Math.Min(nearest, StCellCoord.CalcBetweenCellCount(coord, other.TargetCoord));
        }
        return nearest;
    }

    private readonly record struct Waiting(Player Player, uint DueAt, int SuperSkillId);
}
