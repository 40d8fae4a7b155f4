namespace Kiv.Simulation.Skills;

/// <summary>Whether a player can use a skill in the present situation.</summary>
/// <param name="IsCheckOtherCondition">Whether cooldown, buffs and other rules have to be checked as well.</param>
/// <param name="TargetCoord">The cell at which the player has to aim; null if they can choose it.</param>
public readonly record struct SkillConditionResult(bool IsAllowed, bool IsCheckOtherCondition = true, StCellCoord? TargetCoord = null);

public static class SkillConditions
{
    /// <summary>Returns null if the skill has a condition that nobody can ever meet.</summary>
    public static SkillConditionResult? Check(Player player, GameCore core, SkillTable.SkillData row) => row.GetSkillConditionType() switch
    {
        _ when row.IsPassiveSkill() => new(true),
        ESkillConditionType.kNoneCondition => new(IsFree(player)),
        ESkillConditionType.kSelfInBubble => new(player.IsInBalloonState),
        ESkillConditionType.kSelfDead => new(player.State is Player.PlayerDeadState),
        ESkillConditionType.kMyTeamInBubble => new(HasTeamMate<Player.PlayerInBalloonState>(player, core, row)),
        ESkillConditionType.kMyTeamDead => new(HasTeamMate<Player.PlayerDeadState>(player, core, row)),
        ESkillConditionType.kNoCheck => new(IsFree(player), IsCheckOtherCondition: false),
        ESkillConditionType.kCheckCanJump => IsFree(player) && FindLanding(player, row, player.Facing) is { } landing
            ? new(true, TargetCoord: landing)
            : new(false),
        ESkillConditionType.kCheckInstallable => new(IsFree(player) && CanInstall(player, core, row)),
        ESkillConditionType.kCheckInstalledSpecificObject => CheckInstalledObject(player, core, row.ConditionParam),
        _ => null,
    };

    /// <summary>Whether trapped players can use the skill.</summary>
    public static bool WorksInBubble(SkillTable.SkillData? row) => row.GetSkillConditionType()
        is ESkillConditionType.kSelfInBubble or ESkillConditionType.kMyTeamInBubble or ESkillConditionType.kMyTeamDead;

    /// <summary>Whether a skill can place an object on the tile.</summary>
    public static bool IsInstallable(Tile tile)
    {
        foreach (var tileObject in tile.ObjectCaches)
        {
            if (tileObject is Bubble or SkillTileObject or TileObject { CanPass: false })
                return false;
        }
        return true;
    }

    /// <summary>
    /// If the skill would have no effect on the target, chooses the nearest cell where it has one. Returns false if there is none.
    /// </summary>
    public static bool TryCorrectTarget(Player player, SkillTable.SkillData row, ref StCellCoord target)
    {
        if (row.TargetCorrectionRange <= 0 || row.TargetCorrectionCondition is < 0 or > (int)ETargetCorrectionCondition.kInstallable)
            return true;
        foreach (var tile in player.CoreLogic!.TilesAround(target, row.TargetCorrectionRange))
        {
            var isGood = (ETargetCorrectionCondition)row.TargetCorrectionCondition switch
            {
                ETargetCorrectionCondition.kDestroyable => tile.TestBurst(EDirectionType.kNone, null).Result != Tile.TileBurstTestType.kBlocked,
                ETargetCorrectionCondition.kMovable => player.InTheAir ? tile.CanPassAir : tile.CanPass,
                _ => IsInstallable(tile),
            };
            if (!isGood)
                continue;
            target = tile.Coordinate;
            return true;
        }
        return false;
    }

    /// <summary>
    /// Finds the cell where a player lands when they jump over the blocks on this side. Returns null if they can't jump there.
    /// </summary>
    public static StCellCoord? FindLanding(Player player, SkillTable.SkillData row, EDirectionType direction)
    {
        var core = player.CoreLogic!;
        if (direction == EDirectionType.kNone || (row.GetSkillClassType() != ESkillClassType.kVehicleSkill && player.Riding is not EmptyVehicle)
            || !CanJumpBlock(core, player.TargetCoord.Offset(direction), direction))
            return null;
        for (var range = 1; range < row.ConditionParam; range++)
        {
            var cell = player.TargetCoord.Offset(direction, range);
            var landing = cell.Offset(direction);
            if (CanJumpBlock(core, cell, direction) && core.TileAt(landing)?.CanAdvanceInto(direction, 0, inTheAir: false, out _) == true)
                return landing;
        }
        return null;
    }

    private static bool IsFree(Player player) => player.State is not (null or Player.PlayerDeadState or Player.PlayerInBalloonState);

    /// <summary>The player counts as one of the team-mates here.</summary>
    private static bool HasTeamMate<TState>(Player player, GameCore core, SkillTable.SkillData row)
    {
        ScopeAreaData? area = null;
        foreach (var mate in core.Players)
        {
            if (mate.Team != player.Team || mate.State is not TState)
                continue;
            area ??= SkillScopes.Calculate(core, row, player.TargetCoord, player.Facing, level: 1);
            if (area.IsInArea(mate.TargetCoord))
                return true;
        }
        return false;
    }

    private static bool CanJumpBlock(GameCore core, StCellCoord cell, EDirectionType direction) =>
        core.TileAt(cell) is { CanBlockSkillScope: false } tile && !tile.CanAdvanceInto(direction, 0, inTheAir: false, out _);

    private static bool CanInstall(Player player, GameCore core, SkillTable.SkillData row)
    {
        return player.SetsOffBubble(row) || core.TileAt(player.TargetCoord) is { } tile && IsInstallable(tile);
    }

    private static SkillConditionResult CheckInstalledObject(Player player, GameCore core, int objectId)
    {
        if (!IsFree(player))
            return new(false);
        foreach (var skillObject in core.GetTileObjects<SkillTileObject>())
        {
            if (skillObject.ObjectId == objectId && skillObject.Owner?.UID == player.UID)
                return new(true, TargetCoord: skillObject.Coordinate);
        }
        return new(false);
    }
}
