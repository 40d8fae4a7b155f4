namespace Kiv.Simulation.Referee;

/// <summary>
/// The mode "tag". There is one hunter for every twelve players. A player whom a hunter touches becomes a hunter, too. The others are
/// runners. They win if they last to the end, or if they reach one of the exits that open late in the match. The last runners get a
/// vaccine, which protects them for a while. If everybody is caught, the hunters who have caught somebody win, and so do the last runners. There
/// are points for the time as a runner, for every catch, and for winning, with more if everybody is caught early.
/// </summary>
internal sealed class StickyTag : ModeRule
{
    private const int PlayersPerHunter = 12;
    private const float SecondsToRunAway = 3;
    private const uint MsBetweenCatches = 3000;
    private const int CatchPoints = 3;

    /// <summary>When only this many runners are left, arrows show the hunters where they are.</summary>
    private const int MarkedRunners = 3;

    /// <summary>The last runners are a quarter of all players. Nobody is left for them to catch, so they win without a catch.</summary>
    private const int PlayersPerLastRunner = 4;

    private const int FogSkill = 5004011;
    private const int MarkSkill = 5005011;

    private readonly SingleGameCore _core;
    private readonly Scoreboard _scores;
    private readonly int _hunterSkill;
    private readonly List<Player> _hunters = [];

    /// <summary>The hunters who win if everybody is caught: they have caught somebody, or they were among the last runners.</summary>
    private readonly HashSet<Player> _deserving = [];
    private readonly List<Player> _escaped = [];
    private readonly List<StCellCoord> _exits = [];
    private readonly List<(int Skill, Player Player)> _late = [];
    private bool _areExitsOpen;
    private bool _isVaccineDropped;
    private bool _areRunnersMarked;
    private int _terms;
    private float _nextBonus;

    public StickyTag(SingleGameCore core, Scoreboard scores)
    {
        _core = core;
        _scores = scores;
        _hunterSkill = core.GameModeConfig.ZombieSkillIds.FirstOrDefault();
        _nextBonus = SecondsToRunAway + Term;
        scores.JudgeSide = player => IsWinning(player) ? 0 : 1;
        core.Events.RegisterEventCallback<ReqTouchPlayerEventData>(OnTouch);
        // When a popped hunter comes back, they are still a hunter. A runner gets the fog again.
        core.Events.RegisterEventCallback<RespawnEventData>(back =>
        {
            if (_hunters.Contains(back.TargetPlayer))
                Cast(_hunterSkill, back.TargetPlayer);
            else
                Hide(back.TargetPlayer);
        });
    }

    public override bool IsDecided => _hunters.Count > 0 && !_core.Players.Exists(IsRunner);

    private bool IsNobodyLeft => IsDecided && _escaped.Count == 0;

    private float Term => Math.Max(1, _core.GameModeConfig.ZombieMvpSurvivalTerm);

    public override void Update(float timeDelta)
    {
        if (_hunters.Count == 0)
        {
            if (_core.PlayTime >= SecondsToRunAway)
                ChooseHunters();
            return;
        }
        CastLate();
        UpdateExits();
        DropVaccine();
        MarkLastRunners();
        if (_core.PlayTime < _nextBonus)
            return;
        _nextBonus += Term;
        var points = PickLast(_core.GameModeConfig.ZombieHumanSurvivalBonus, _terms++);
        foreach (var player in _core.Players.FindAll(player => !_hunters.Contains(player)))
            _scores.AddScore(player, points, ScoreChangeReason.SCR_SURVIVE);
    }

    public override void Finish()
    {
        int bonus;
        var reason = ScoreChangeReason.SCR_INFECT;
        if (IsNobodyLeft)
        {
            var termsLeft = (int)((_core.GameDuration - _core.CurrentTime) / Term);
            var early = Enumerable.Range(0, Math.Max(0, termsLeft)).Sum(term => PickLast(_core.GameModeConfig.ZombieTimeBonus, term));
            bonus = _core.GameModeConfig.ZombieZombieWinBonus + early;
        }
        else
        {
            var winners = _core.Players.Count(player => !_hunters.Contains(player));
            (bonus, reason) = (PickLast(_core.GameModeConfig.ZombieHumanWinBonus, winners - 1), ScoreChangeReason.SCR_HUMAN_SURVIVAL);
        }
        foreach (var player in _core.Players.FindAll(IsWinning))
            _scores.AddWinBonus(player, bonus, reason);
    }

    /// <summary>If the last hunter leaves the match, new ones are chosen.</summary>
    public override void OnLeave(Player player)
    {
        _hunters.Remove(player);
        _deserving.Remove(player);
    }

    public override IEnumerable<IKivEventData> Recap() =>
    [
        .. _exits.Select(exit => new ZombieWarpStateChangedEventData(exit, IsVisible: true)),
        .. _escaped.Select(player => new ZombieWarpPlayerEscapedEventData(player)),
    ];

    private void UpdateExits()
    {
        if (!_areExitsOpen && _core.GameDuration - _core.CurrentTime <= _core.GameModeConfig.ScoringZombieWarpStartBefore)
            OpenExits();
        foreach (var player in _core.Players)
        {
            if (!_exits.Contains(player.TargetCoord) || _hunters.Contains(player)
                || player is not { State: Player.PlayerNeutralState, Role.HasNextState: false })
                continue;
            _escaped.Add(player);
            _core.ChangePlayerStateForcibly<Player.PlayerDeadState>(player);
            _core.LightRemoteBubbles(player);
            _core.Events.SendEvent(new ZombieWarpPlayerEscapedEventData(player));
        }
    }

    private void DropVaccine()
    {
        if (_isVaccineDropped || _core.Players.Count(IsRunner) > _core.GameModeConfig.VaccineNavigationUserCount
            || _core.FindRandomEmptyTile(1) is not [var tile])
            return;
        _isVaccineDropped = true;
        _core.Events.SendEvent(new AirPlaneStartEventData([new(ItemObject.VaccineItemID, tile.Coordinate, _core.CurrentTime)], _core.CurrentTimestamp));
    }

    private void MarkLastRunners()
    {
        if (_areRunnersMarked || _core.Players.Count(IsRunner) > MarkedRunners)
            return;
        _areRunnersMarked = true;
        foreach (var player in _core.Players.Where(IsRunner))
            Cast(MarkSkill, player);
    }

    /// <summary>Puts a runner into the fog, so that they see only what is near. The fog ends when they are caught.</summary>
    private void Hide(Player runner)
    {
        if (_hunters.Count == 0)
            return;
        Cast(FogSkill, runner);
        if (_areRunnersMarked)
            Cast(MarkSkill, runner);
    }

    private bool IsRunner(Player player) => !_hunters.Contains(player) && !_escaped.Contains(player);

    private void OpenExits()
    {
        _areExitsOpen = true;
        var places = _core.GameModeConfig.ScoringZombieWarpPositions;
        var all = _core.GetTileObjects<TileObject>().Where(thing => thing.Specialty.IsSpecialty(EMapObjectSpecialty.kZombieWarp))
            .Select(thing => thing.Coordinate).Where((_, number) => places.Length == 0 || places.Contains(number)).ToList();
        _core.Environment.Random.Shuffle(all);
        _exits.AddRange(all.Take(_core.GameModeConfig.ScoringZombieWarpCount));
        foreach (var exit in _exits)
            _core.Events.SendEvent(new ZombieWarpStateChangedEventData(exit, IsVisible: true));
    }

    /// <summary>
    /// Whether the player would win now. The runners win if any are left, and otherwise the hunters who deserve it. If there is no
    /// such hunter, because the others have left the match, all hunters win.
    /// </summary>
    private bool IsWinning(Player player) => _escaped.Contains(player)
        || !player.IsDisposed && (IsNobodyLeft ? _deserving.Count == 0 || _deserving.Contains(player) : !_hunters.Contains(player));

    /// <summary>Returns an entry of the list. After its end, the last entry counts.</summary>
    private static int PickLast(int[] points, int index) => points.Length == 0 ? 0 : points[Math.Clamp(index, 0, points.Length - 1)];

    private void ChooseHunters()
    {
        List<Player> players = [.. _core.Players.Except(_escaped)];
        var count = (players.Count + PlayersPerHunter - 1) / PlayersPerHunter;
        // A trapped player can't hunt. If nobody is free, the hunters are chosen as soon as somebody is.
        players.RemoveAll(static player => player is not { State: Player.PlayerNeutralState, Role.HasNextState: false });
        if (players.Count == 0)
            return;
        _core.Environment.Random.Shuffle(players);
        foreach (var player in players.Take(count))
            Catch(player);
        foreach (var player in _core.Players.Where(IsRunner))
            Hide(player);
    }

    private void OnTouch(ReqTouchPlayerEventData touch)
    {
        if (!touch.TouchPlayer.HasZombiePolymorphBuff || touch.TouchPlayer is not { CanTouch: true, HasDisableMove: false }
            || touch.BeTouchedPlayer.State is Player.PlayerDeadState || _hunters.Contains(touch.BeTouchedPlayer)
            || touch.BeTouchedPlayer.IsSpawnBarrierActive || touch.BeTouchedPlayer.HasInvincible)
            return;
        _deserving.Add(touch.TouchPlayer);
        _scores.AddScore(touch.TouchPlayer, CatchPoints, ScoreChangeReason.SCR_BITE);
        touch.TouchPlayer.SetDisablePlayerBehavior(EDisablePlayerBehaviorType.kDisableInteration, _core.CurrentTimestamp + MsBetweenCatches);
        var caught = touch.BeTouchedPlayer;
        if (_core.Players.Count(IsRunner) * PlayersPerLastRunner <= _core.Players.Count)
            _deserving.Add(caught);
        if (caught.IsInBalloonState)
        {
            // Free the player at once. Otherwise the touch would also pop them.
            caught.HP = caught.EscapedHP;
            _core.ChangePlayerStateForcibly<Player.PlayerOutBalloonState>(caught);
            _core.Events.SendEvent(new PlayerEscapedEventData(caught, Saviour: null, _core.CurrentTimestamp));
        }
        Catch(caught);
        // The player who was caught transforms themselves, so the hunter has to be reported separately.
        _core.Events.SendEvent(new PlayerTurnedIntoPolymorphEventData(caught, touch.TouchPlayer, (int)PolymorphBuffTask.EPolymorphType.kZombie));
    }

    private void Catch(Player player)
    {
        _hunters.Add(player);
        // Hunters can't take vehicles, and a flying one would reach everybody.
        player.RideOff();
        Cast(_hunterSkill, player);
    }

    /// <summary>Trapped players are immune to these skills, so they get them when they are free.</summary>
    private void Cast(int skillId, Player player)
    {
        if (IsBusy(player))
            _late.Add((skillId, player));
        else
            _core.Events.SendEvent(new EffectOfSkillEventData(player.UID, skillId, 1, player.TargetCoord, ScopeAreaData.EmptyAreaData));
    }

    private void CastLate()
    {
        // A popped player gets the skills when they come back.
        _late.RemoveAll(static late => late.Player.IsDisposed || late.Player.State is Player.PlayerDeadState);
        foreach (var late in _late.FindAll(static late => !IsBusy(late.Player)))
        {
            _late.Remove(late);
            if (late.Skill == _hunterSkill || IsRunner(late.Player))
                Cast(late.Skill, late.Player);
        }
    }

    private static bool IsBusy(Player player) => player.IsInBalloonState || player.Role!.HasNextState;
}
