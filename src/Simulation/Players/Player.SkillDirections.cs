namespace Kiv.Simulation.Players;

/// <summary>Shows the user which cells a skill will reach while its button is held, and which skill would help now.</summary>
public sealed partial class Player
{
    private const int TeamNeedleSkill = 1007011;
    private const int TeamShieldSkill = 1008011;
    private const int NeedleSkill = 2002011;
    private const int ShieldSkill = 2003011;
    private const int ArrowSkill = 2006011;

    private float _drawAfter = float.MaxValue;

    /// <summary>The held skill whose reach is shown on the board, or will be in a moment; 0 for none.</summary>
    public int PressedSkillId { get; private set; }

    /// <summary>Decides whether the press of a skill's button counts. If it does, also shows the skill's marks after this time.</summary>
    /// <returns>False if the player can't aim the skill now. Releasing the button then doesn't use it.</returns>
    public bool DrawSkillDirectionsImpl(int skillId, float drawAfterTime)
    {
        if (SkillTable.GetTableRow(skillId) is not { } row)
            return false;
        if (row.GetObjectDirections() == EObjectDirections.kNone)
            return true;
        if (CanUseSkill(skillId) != PlayerResultType.kSuccess && !HasToWaitForAnswer(skillId))
            return false;
        // Scripted matches can switch these marks off.
        if (CoreLogic!.ShowsSkillDirections && !float.IsInfinity(drawAfterTime))
            (PressedSkillId, _drawAfter) = (skillId, drawAfterTime);
        return true;
    }

    /// <summary>Forgets all held skills, so that releasing their buttons doesn't use them. Also hides their marks.</summary>
    public void FinishDrawSkillDirections()
    {
        _heldSkills.Clear();
        HideSkillDirections();
    }

    private void HideSkillDirections()
    {
        // Only the user's marks are ever shown, but friends at the same keyboard hold skills as well.
        if (PressedSkillId > 0 && IsMe)
        {
            CoreLogic!.PushViewTask(new HideSkillDirectionsViewTask());
            CoreLogic.Events.SendEvent(new ClearAllCameraTypeEventData(GetApplySkillId(PressedSkillId)));
        }
        _drawAfter = float.MaxValue;
        PressedSkillId = 0;
    }

    /// <summary>Whether to highlight the skill, because it can save the player or a team-mate who is in danger now.</summary>
    /// <param name="burstReservedCells">The cells that water will reach.</param>
    public bool CheckEmphasizeSkill(int skillId, IReadOnlySet<StCellCoord>? burstReservedCells)
    {
        if (skillId is not (TeamNeedleSkill or TeamShieldSkill or NeedleSkill or ShieldSkill or ArrowSkill)
            || CanUseSkill(skillId) != PlayerResultType.kSuccess)
            return false;
        return skillId switch
        {
            NeedleSkill => IsInBalloonState,
            ShieldSkill => IsThreatened(this),
            _ => CoreLogic!.Players.Exists(other => skillId switch
            {
                TeamNeedleSkill => other.Team == Team && other.IsInBalloonState,
                TeamShieldSkill => other.Team == Team && IsThreatened(other),
                _ => other.IsInBalloonState && IsAhead(other.TargetCoord),
            }),
        };

        bool IsThreatened(Player player) => burstReservedCells?.Contains(player.TargetCoord) == true;
    }

    internal void HandleDrawSkillDirections()
    {
        var isMoved = IsChangedFacingOrTargetCoord;
        IsChangedFacingOrTargetCoord = false;
        if (PressedSkillId <= 0 || !IsMe || IsAI || SkillTable.GetTableRow(GetApplySkillId(PressedSkillId)) is not { } row)
            return;
        var wasShown = _drawAfter < 0;
        _drawAfter -= CoreLogic!.Environment.FrameDelta;
        if (_drawAfter > 0)
            return;
        if (!wasShown && row.TryGetCameraZoomDirectData(forCast: false, out var zoom))
            CoreLogic.Events.SendEvent(new ChangeCameraTypeEventData(row.ID, zoom));
        if (!wasShown || isMoved)
            ShowSkillDirections(row);
    }

    private bool IsAhead(StCellCoord cell) => Facing switch
    {
        EDirectionType.kLeft => cell.Y == TargetCoord.Y && cell.X < TargetCoord.X,
        EDirectionType.kRight => cell.Y == TargetCoord.Y && cell.X > TargetCoord.X,
        EDirectionType.kUp => cell.X == TargetCoord.X && cell.Y > TargetCoord.Y,
        EDirectionType.kDown => cell.X == TargetCoord.X && cell.Y < TargetCoord.Y,
        _ => false,
    };

    /// <summary>Shows the rectangle round all cells that the skill reaches, together with the skills that follow it.</summary>
    private void ShowSkillDirections(SkillTable.SkillData pressed)
    {
        List<StCellCoord> cells = [];
        var direction = EDirectionType.kNone;
        foreach (var row in ListWithFollowing(pressed.ID))
        {
            if (SkillScopes.Calculate(CoreLogic!, row, TargetCoord, Facing, level: 1).Cells is { } area)
                AddReach(row, area, cells, ref direction);
        }
        if (cells.Count == 0)
        {
            // At the edge of the board the skill may reach nothing. The marks return when the player turns.
            CoreLogic!.PushViewTask(new HideSkillDirectionsViewTask());
            return;
        }
        CoreLogic!.PushViewTask(new ShowSkillDirectionsViewTask(UID, new(
            cells.Min(cell => cell.X), cells.Min(cell => cell.Y), cells.Max(cell => cell.X), cells.Max(cell => cell.Y),
            direction == EDirectionType.kNone ? Facing : direction)));
    }

    private static List<SkillTable.SkillData> ListWithFollowing(int firstSkillId)
    {
        List<SkillTable.SkillData> skills = [];
        var waiting = new Queue<int>([firstSkillId]);
        HashSet<int> visited = [];
        while (waiting.TryDequeue(out var skillId))
        {
            if (!visited.Add(skillId) || SkillTable.GetTableRow(skillId) is not { } row)
                continue;
            skills.Add(row);
            waiting.Enqueue(row.NextSkillId01);
            waiting.Enqueue(row.NextSkillId02);
        }
        return skills;
    }

    /// <summary>Adds the cells that a skill reaches. If the skill throws something, the cells on its way are added as well.</summary>
    /// <param name="direction">The direction of the first thing that was thrown; none before that.</param>
    private void AddReach(SkillTable.SkillData row, IReadOnlyList<StCellCoord> area, List<StCellCoord> cells, ref EDirectionType direction)
    {
        if (!row.TryGetObjectData(out _, out var speed, out var seconds))
        {
            cells.AddRange(area);
            return;
        }
        // Rounds up. The factor makes sure that a tiny error in the product doesn't add a step.
        var steps = (int)MathF.Ceiling(speed * seconds * (1 - 1e-6f));
        foreach (var start in area)
        {
            var way = row.GetSkillDirectionType(Facing, TargetCoord, start);
            if (way == EDirectionType.kNone && direction == EDirectionType.kNone)
                continue;
            direction = direction == EDirectionType.kNone ? way : direction;
            cells.Add(start);
            var cell = start;
            for (var step = 1; step < steps; step++)
            {
                cell += way.ToCellCoord();
                if (CoreLogic!.InBounds(cell))
                    cells.Add(cell);
            }
        }
    }
}
