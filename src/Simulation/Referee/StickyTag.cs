namespace Kiv.Simulation.Referee;

/// <summary>
/// One hunter for every six players. Whoever a hunter touches hunts, too; those who are left at the end have won.
/// Points come for every while that a player stays free, and for every catch.
/// </summary>
internal sealed class StickyTag
{
    private const int PlayersPerHunter = 6;
    private const float SecondsToRunAway = 3;
    private const uint MsBetweenCatches = 3000;

    private readonly SingleGameCore _core;
    private readonly Scoreboard _scores;
    private readonly int _hunterSkill;
    // In the order in which they were caught, those of the start first.
    private readonly List<Player> _hunters = [];
    private int _firstHunters;
    private float _nextBonus;

    public StickyTag(SingleGameCore core, Scoreboard scores)
    {
        _core = core;
        _scores = scores;
        _hunterSkill = core.GameModeConfig.ZombieSkillIds.FirstOrDefault();
        _nextBonus = SecondsToRunAway + Term;
        scores.JudgeSide = player => IsWinning(player) ? 0 : 1;
        core.Events.RegisterEventCallback<ReqTouchPlayerEventData>(OnTouch);
        // A hunter who was popped comes back as one.
        core.Events.RegisterEventCallback<RespawnEventData>(back =>
        {
            if (_hunters.Contains(back.TargetPlayer))
                Transform(back.TargetPlayer);
        });
    }

    public bool IsNobodyLeft => _hunters.Count > 0 && _hunters.Count == _core.PlayerCount;

    private float Term => Math.Max(1, _core.GameModeConfig.ZombieMvpSurvivalTerm);

    public void Update()
    {
        if (_hunters.Count == 0)
        {
            if (_core.CurrentTime >= SecondsToRunAway)
                ChooseHunters();
            return;
        }
        if (_core.CurrentTime < _nextBonus)
            return;
        _nextBonus += Term;
        Reward(_core.GameModeConfig.ZombieTimeBonus.FirstOrDefault(), areHunters: false);
    }

    public void Finish() => Reward(
        IsNobodyLeft ? _core.GameModeConfig.ZombieZombieWinBonus : _core.GameModeConfig.ZombieHumanWinBonus.FirstOrDefault(), areHunters: IsNobodyLeft);

    /// <summary>Whoever is free, or else those who have caught everybody.</summary>
    private bool IsWinning(Player player)
    {
        var place = _hunters.IndexOf(player);
        return IsNobodyLeft ? place < _firstHunters : place < 0;
    }

    private void Reward(int points, bool areHunters)
    {
        foreach (var player in _core.Players)
        {
            if (_hunters.Contains(player) == areHunters)
                _scores.AddScore(player, points);
        }
    }

    private void ChooseHunters()
    {
        List<Player> players = [.. _core.Players];
        _core.Environment.Random.Shuffle(players);
        foreach (var player in players.Take((players.Count + PlayersPerHunter - 1) / PlayersPerHunter))
            Catch(player);
        _firstHunters = _hunters.Count;
    }

    private void OnTouch(ReqTouchPlayerEventData touch)
    {
        if (!touch.TouchPlayer.HasZombiePolymorphBuff || touch.TouchPlayer is not { CanTouch: true, HasDisableMove: false }
            || _hunters.Contains(touch.BeTouchedPlayer)
            || touch.BeTouchedPlayer.IsSpawnBarrierActive)
            return;
        _scores.AddScore(touch.TouchPlayer, 1);
        touch.TouchPlayer.SetDisablePlayerBehavior(EDisablePlayerBehaviorType.kDisableInteration, _core.CurrentTimestamp + MsBetweenCatches);
        var caught = touch.BeTouchedPlayer;
        if (caught.IsInBalloonState)
        {
            // At once, or the touch would pop it.
            caught.HP = caught.EscapedHP;
            _core.ChangePlayerStateForcibly<Player.PlayerOutBalloonState>(caught);
            _core.Events.SendEvent(new PlayerEscapedEventData(caught, touch.TouchPlayer, _core.CurrentTimestamp));
        }
        Catch(caught);
    }

    private void Catch(Player player)
    {
        _hunters.Add(player);
        Transform(player);
    }

    private void Transform(Player player) => _core.Events.SendEvent(
        new EffectOfSkillEventData(player.UID, _hunterSkill, 1, player.TargetCoord, ScopeAreaData.EmptyAreaData));
}
