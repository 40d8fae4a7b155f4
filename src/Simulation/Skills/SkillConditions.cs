namespace Kiv.Simulation.Skills;

/// <summary>What the state of a player and of the board says about the use of a skill.</summary>
/// <param name="IsCheckOtherCondition">Cooldown, buffs and the other rules count as well.</param>
/// <param name="TargetCoord">The cell at which the skill must aim.</param>
public readonly record struct SkillConditionResult(bool IsAllowed, bool IsCheckOtherCondition = true, StCellCoord? TargetCoord = null);

public static class SkillConditions
{
    /// <summary>Null when the skill has no condition that could ever be met.</summary>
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

    /// <summary>An object of a skill may stand on the cell.</summary>
    public static bool IsInstallable(Tile tile)
    {
        foreach (var tileObject in tile.ObjectCaches)
        {
            if (tileObject is Bubble or SkillTileObject or TileObject { CanPass: false })
                return false;
        }
        return true;
    }

    /// <summary>Moves a target on which the skill could do nothing to the nearest good one; false when there is none.</summary>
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

    /// <summary>Over the blocks on that side onto the first free cell behind one of them; null when the player can't jump there.</summary>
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

    /// <summary>The player itself counts as well.</summary>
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
        // Another use sets off what is installed.
        if (row.RemoteActive && SkillObjectTable.GetTableRow(row.ObjectID).GetObjectType() == ESkillObjectType.kBubble)
        {
            foreach (var bubble in core.GetAllBubbles())
            {
                if (bubble.IsRemote && bubble.OwnerUID == player.UID)
                    return true;
            }
        }
        return core.TileAt(player.TargetCoord) is { } tile && IsInstallable(tile);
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
