namespace Kiv.Simulation.Skills;

/// <summary>Finds out for computer players where and in which direction a skill would have the most effect.</summary>
public static class SkillAim
{
    // A rival is worth more than another player. Both are worth much more than the one point for not having to turn.
    private const int RivalPoints = 11;
    private const int OtherPoints = 10;

    /// <summary>
    /// Finds the best target near a cell. Returns false if the skill would hit nobody. If the skill needs no aim,
    /// returns true and changes nothing.
    /// </summary>
    /// <param name="rivals">The rivals whom the player can see. Others don't count.</param>
    public static bool TryFind(
        Player player, List<Player> rivals, int skillId, StCellCoord around, out StCellCoord target, out EDirectionType direction, int level = 1)
    {
        target = around;
        direction = player.Facing;
        var core = player.CoreLogic!;
        var rows = new List<SkillTable.SkillData>();
        AddAimed(player.GetApplySkillId(skillId), rows, []);
        if (rows.Count == 0)
            return true;

        var others = core.Players.FindAll(other => other.Team == player.Team || rivals.Contains(other));
        // After a leap, the skills that follow it start where the player has landed.
        var isChosen = SkillTable.GetTableRow(player.GetApplySkillId(skillId)).GetTargetType() == ETargetType.kSelectedPos;
        var best = (Points: 0, Distance: 0);
        foreach (var row in rows)
        {
            foreach (var cell in GetCandidates(others, player, row, around, isChosen))
            {
                foreach (var facing in row.IsDirectionalSkill() ? DirectionExtension.FourDirections : [player.Facing])
                {
                    var points = Count(others, player, row, GetReach(core, row, cell, facing, level));
                    if (points <= 0)
                        continue;
                    points += facing == player.Facing ? 1 : 0;
                    var distance = -StCellCoord.CalcDistanceCoord(around, cell);
                    if ((points, distance).CompareTo(best) <= 0 && best.Points > 0)
                        continue;
                    best = (points, distance);
                    (target, direction) = (cell, facing);
                }
            }
        }
        return best.Points > 0;
    }

    /// <summary>Lists the rows that need an aim. If a skill only affects its caster, the skill that follows it is aimed instead.</summary>
    private static void AddAimed(int skillId, List<SkillTable.SkillData> rows, HashSet<int> visited)
    {
        if (!visited.Add(skillId) || SkillTable.GetTableRow(skillId) is not { } row)
            return;
        // Skills that affect nobody, such as jumps, find their own target.
        var meetsAnybody = row.GetSkillEnemyType01() != ESkillEnemyType.kNone || row.GetSkillEnemyType02() != ESkillEnemyType.kNone;
        var onlyLeadsOn = row.GetSkillEnemyType01().IsSelfTarget() && row.NextSkillId01 > 0 && row.GetSkillEnemyType02() == ESkillEnemyType.kNone;
        if (meetsAnybody && !onlyLeadsOn && row.CanCalcAutoTarget())
            rows.Add(row);
        if (row.GetSkillEnemyType01() == ESkillEnemyType.kSelf)
            AddAimed(row.NextSkillId01, rows, visited);
        if (row.GetSkillEnemyType02() == ESkillEnemyType.kSelf)
            AddAimed(row.NextSkillId02, rows, visited);
    }

    private static List<StCellCoord> GetCandidates(List<Player> others, Player player, SkillTable.SkillData row, StCellCoord around, bool isChosen)
    {
        if (!isChosen && row.GetTargetType() is not (ETargetType.kRandomMyTeamPos or ETargetType.kRandomOtherTeamPos or ETargetType.kSelectedPos))
            return [around];
        var window = SkillScopes.Calculate(player.CoreLogic!, around, default, EDirectionType.kNone);
        List<StCellCoord> cells = [];
        foreach (var type in (ReadOnlySpan<ESkillEnemyType>)[row.GetSkillEnemyType01(), row.GetSkillEnemyType02()])
        {
            foreach (var other in others)
            {
                if (IsMeant(player, other, type) && window.IsInArea(other.TargetCoord) && !cells.Contains(other.TargetCoord))
                    cells.Add(other.TargetCoord);
            }
        }
        return cells;
    }

    /// <summary>Returns the cells that a skill reaches. If it throws something, the cells on the way are included.</summary>
    private static ScopeAreaData GetReach(GameCore core, SkillTable.SkillData row, StCellCoord cell, EDirectionType facing, int level)
    {
        if (!row.IsDirectionalSkill() || !row.TryGetObjectData(out _, out var speed, out var seconds))
            return SkillScopes.Calculate(core, row, cell, facing, level);
        var way = row.GetSkillDirectionType(facing, StCellCoord.InvalidCoord, StCellCoord.InvalidCoord);
        var step = way.ToCellCoord();
        var path = new ScopeAreaData(core);
        foreach (var start in SkillScopes.Calculate(core, row, cell, way, level).Cells ?? [])
        {
            path.Add(start);
            for (var i = 1; i < (int)MathF.Ceiling(speed * seconds); i++)
            {
                var passed = start.Offset(step.X * i, step.Y * i);
                if (core.InBounds(passed))
                    path.Add(passed);
            }
        }
        return path;
    }

    /// <summary>Returns how many points the skill would be worth here. If it hits others, a buff for the caster doesn't count.</summary>
    private static int Count(List<Player> others, Player player, SkillTable.SkillData row, ScopeAreaData area)
    {
        var (first, second) = (row.GetSkillEnemyType01(), row.GetSkillEnemyType02());
        var points = IsSideEffect(first, second) ? 0 : Count(others, player, first, row.BuffID01, area);
        if (row.MakesWater())
        {
            // If the skill is centred on the caster, they are safe, because they have a shield or enough time to run.
            var sparesCaster = row.GetTargetType() != ETargetType.kSelectedPos;
            points -= RivalPoints * others.Count(mate =>
                mate.Team == player.Team && !(sparesCaster && mate == player) && area.IsInArea(mate.TargetCoord));
        }
        return points + (IsSideEffect(second, first) ? 0 : Count(others, player, second, row.BuffID02, area));

        static bool IsSideEffect(ESkillEnemyType own, ESkillEnemyType other) =>
            other != ESkillEnemyType.kNone && own.IsSelfTarget() && !other.IsSameTeamTarget();
    }

    private static int Count(List<Player> others, Player player, ESkillEnemyType type, int[] buffs, ScopeAreaData area)
    {
        var points = 0;
        if (type == ESkillEnemyType.kObject)
        {
            foreach (var bubble in player.CoreLogic!.GetAllBubbles())
                points += area.IsInArea(bubble.Coordinate) ? OtherPoints : 0;
            return points;
        }
        foreach (var other in others)
        {
            if (!IsMeant(player, other, type) || !area.IsInArea(other.TargetCoord) || !Accepts(other, buffs))
                continue;
            if (type == ESkillEnemyType.kClosestOtherTeamOne)
                return OtherPoints;
            points += type is ESkillEnemyType.kOtherTeam or ESkillEnemyType.kOtherTeamNoInBubble ? RivalPoints : OtherPoints;
        }
        return points;
    }

    private static bool IsMeant(Player player, Player other, ESkillEnemyType type) => type switch
    {
        ESkillEnemyType.kSelf or ESkillEnemyType.kSelfNoCheckInvincble => other == player,
        ESkillEnemyType.kTeamWithoutSelf => other != player && other.Team == player.Team,
        ESkillEnemyType.kLastSavePlayer => other == player.GetLastSavePlayer(),
        ESkillEnemyType.kNone or ESkillEnemyType.kObject => false,
        ESkillEnemyType.kOtherTeam_NoPolymorph => other.Team != player.Team && !other.HasPolymorphBuff,
        ESkillEnemyType.kClosestOtherTeamOne => other.Team != player.Team && !other.HasInvincible,
        ESkillEnemyType.kOtherTeamNoInBubble => other.Team != player.Team && !other.IsInBalloonState,
        ESkillEnemyType.kAll => other != player,
        // The other skills that hit everybody are aimed at rivals.
        _ => other.Team != player.Team,
    };

    /// <summary>Whether every one of these buffs would have an effect on the player.</summary>
    private static bool Accepts(Player player, int[] buffs)
    {
        if (player.State is null or Player.PlayerDeadState)
            return false;
        var isAny = false;
        foreach (var id in buffs)
        {
            if (SkillBuffTable.GetTableRow(id) is not { } row)
                continue;
            isAny = true;
            var isForTrapped = row.GetBuffType()
                is EBuffType.kTouch or EBuffType.kEscapeBubble or EBuffType.kChangeSpeedInBalloon or EBuffType.kReduceBubbledTime;
            if (isForTrapped != player.IsInBalloonState)
                return false;
        }
        return isAny;
    }
}
