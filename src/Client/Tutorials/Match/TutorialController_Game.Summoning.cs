using System.Collections;
using Kiv.Client.Match;
using Kiv.Simulation.Board;
using Kiv.Simulation.Bots;
using Kiv.Simulation.Bubbles;
using Kiv.Simulation.Events;
using Kiv.Simulation.Movement;
using Kiv.Simulation.Players;
using Kiv.Simulation.Projectiles;
using Kiv.Simulation.Skills;
using Kiv.Tables.Characters;

namespace Kiv.Client.Tutorials;

/// <summary>Describes a player to add to the match. Team 0 is the user's team.</summary>
public sealed record StPlayerSpec(int Team, ECharacterIds Character)
{
    public int SuperSkillId { get; init; }
    public int BasicSkillId01 { get; init; }
    public int BasicSkillId02 { get; init; }

    public IReadOnlyList<int> Parts { get; init; } = [];
    public EDirectionType Facing { get; init; }

    /// <summary>
    /// True to hide the player until <see cref="TutorialController_Game.SetPlayerVisible"/> is called. A hidden player still takes part in
    /// the match.
    /// </summary>
    public bool IsHidden { get; init; }

    public bool AsStartWithNeutralState { get; init; }
    public float BalloonOutDurationMultiplier { get; init; } = 1;
    public int? Bounty { get; init; }

    /// <summary>The user's grade of this character. Only minigames with the user's own character set it.</summary>
    public int Grade { get; init; }
}

// Adds players, bubbles, items and other objects to the match.
public sealed partial class TutorialController_Game
{
    public const float DEFAULT_COOL_TIME = 2;

    private const float RespawnSeconds = 1.2f;

    private readonly HashSet<Player> _hidden = [];
    private readonly Dictionary<Player, AIView> _brains = [];
    private uint _lastSummonedUID;

    /// <summary>The cooldown in seconds for all skills of players who are added from now on. It also runs before the first use.</summary>
    public float SkillCoolTime { get; set; } = DEFAULT_COOL_TIME;

    public static SinglePlayerRole RoleOf(Player player) => (SinglePlayerRole)player.Role!;

    /// <summary>
    /// Sets the levels of a player. They can be higher than in a real match, but never lower than the character's first levels.
    /// </summary>
    public static void SetLevels(Player player, int? speed = null, int? power = null, int? bubbles = null)
    {
        var newSpeed = speed ?? player.SpeedStatLevel;
        var newPower = power ?? player.PowerStatLevel;
        var newBubbles = bubbles ?? player.BubbleStatLevel;
        var used = player.UsedBubbleCount;
        player.InitializeStats(new(player.CharacterType, player.MinBubbleLevel, Math.Max(player.MaxBubbleLevel, newBubbles),
            player.MinPowerLevel, Math.Max(player.MaxPowerLevel, newPower), player.MinSpeedLevel, Math.Max(player.MaxSpeedLevel, newSpeed)));
        player.SpeedLevel = newSpeed;
        player.Power = newPower;
        player.BubbleLevel = newBubbles;
        player.UsedBubbleCount = used;
    }

    public static void Turn(Player player, EDirectionType facing)
    {
        if (facing != EDirectionType.kNone)
            player.SetFacingAngleForce(StFacingAngle.FromDirectionType(facing));
    }

    /// <summary>Adds a player. The player becomes visible at the end of the countdown, or at once if the countdown is over.</summary>
    public Player SummonPlayer(StPlayerSpec spec, StCellCoord position)
    {
        var player = GameLogic.CreatePlayerAt<SinglePlayerRole>(new()
        {
            Team = spec.Team, StartingCoordinate = position, CharacterType = (int)spec.Character, UID = _lastSummonedUID++,
            Bounty = spec.Bounty, CharacterGrade = spec.Grade, AsStartWithNeutralState = spec.AsStartWithNeutralState,
        });
        RoleOf(player).BalloonOutDurationMultiplier = spec.BalloonOutDurationMultiplier;
        ReSetPlayerSkills(player, spec.SuperSkillId, spec.BasicSkillId01, spec.BasicSkillId02);
        if (GameLogic.HasStarted)
            player.Start();
        Turn(player, spec.Facing);
        SpriteView.Slots = [.. SpriteView.Slots, new StSlotInfo(player.UID) { PartIDs = spec.Parts }];
        SpriteView.Players.SyncToCore();
        if (spec.IsHidden || Presentation.IsActivated)
            SetPlayerVisible(player, !spec.IsHidden);
        return player;
    }

    /// <summary>Gives the user control of this player. All buttons are locked at first.</summary>
    public void SetPlayerAsPC(Player player)
    {
        GameLogic.SetMyPlayer(player);
        PadView.TargetPlayer = player;
        SpriteView.Camera.Follow(player.UID);
        SpriteView.Camera.Reset();
        foreach (var part in AllParts)
            LockGamepadComponent(part, isForce: true);
        PadView.Unlock();
    }

    public void ReSetPlayerSkills(Player player, int super, int basic1, int basic2, float? coolTime = null) =>
        GameLogic.ResetPlayerSkills(player, super, basic1, basic2, coolTime ?? SkillCoolTime);

    public void SetPlayerVisible(Player player, bool isVisible)
    {
        _ = isVisible ? _hidden.Remove(player) : _hidden.Add(player);
        if (isVisible)
            GetPlayerView(player).Show(withEffect: true);
        HideLatecomers();
    }

    public void CreateAIView(Player player, int type, int time, int level, bool isActive = true) =>
        _brains.Add(player, new AIView(GameLogic, player, type, time, level) { IsActive = isActive });

    public bool TryActivateAIView(Player player, bool isActive)
    {
        if (_brains.TryGetValue(player, out var brain))
            brain.IsActive = isActive;
        return brain != null;
    }

    public void KillPlayer(Player player) => GameLogic.ChangePlayerStateForcibly<Player.PlayerDeadState>(player);

    /// <summary>Brings a player back, and ends when the effect of the arrival is over.</summary>
    public IEnumerator RespawnPlayer(Player player, StCellCoord position)
    {
        SetPosition(player, position);
        GameLogic.RespawnPlayer(player);
        yield return Wait.Seconds(RespawnSeconds);
    }

    public void SetPosition(Player player, StCellCoord cell)
    {
        StopNpcMoving(player);
        GameLogic.SetPlayerPosition(player, cell.Center);
        GetPlayerView(player).Motion.Snap();
    }

    public void SummonBush(StCellCoord cell) => SummonCopyBlock(cell, StTileObject.CreatePalette(GameLogic.Theme, out _)["bush"]);

    public void SummonItem(int itemId, StCellCoord cell) => GameLogic.InjectItem(itemId, cell);

    /// <summary>Lets a flag appear on this cell one second later.</summary>
    public void RegenFlag(StCellCoord cell) => GameLogic.Events.SendEvent(new PublishItemEventData(
        new PublishItemEventData.StReservation(cell, ItemObject.FlagItemID, GameLogic.NewItemUID(), GameLogic.CurrentTime + 1, EItemDropReason.kFlagRegen)));

    public void CreateBubble(Player owner, StCellCoord cell) => GameLogic.Events.SendEvent(new PlaceBubbleEventData(owner, cell));

    /// <summary>
    /// Places an object as if the owner had used the skill, such as a trap. It exists from the next update of the match on.
    /// </summary>
    public void CreateItemMadeBySkill(Player owner, StCellCoord cell, int skillId)
    {
        var area = new ScopeAreaData(GameLogic);
        area.Add(cell);
        GameLogic.Events.SendEvent(new EffectOfSkillEventData(owner.UID, skillId, 1, cell, area));
    }

    public void SummonCopyBlock(StCellCoord cell, StTileObject spec)
    {
        var block = spec.Create(GameLogic, remoteUID: 0, tag: "");
        GameLogic.AddObjectIntoTile(GameLogic.TileAt(cell), block);
        GameLogic.InvokeTileObjectChange(block, ETileObjectChange.kCreated, GameLogic.CurrentTimestamp);
    }

    public Dictionary<StCellCoord, StTileObject> GetCurrentBreakableBlocks() => GameLogic.GetTileObjects<TileObject>().Where(static block => block.CanBreak)
        .ToDictionary(static block => block.Coordinate,
            static block => new StTileObject(block.CanMove, block.CanPass, block.CanPassAir, block.CanStack, block.HP, block.Specialty, block.Visual));

    public void RestoreBreakableBlocks(Dictionary<StCellCoord, StTileObject> saved)
    {
        foreach (var (cell, spec) in saved.Where(one => !(GetTileObject(one.Key)?.HP >= one.Value.HP)))
        {
            GameLogic.RemoveAllTileObjects(cell);
            SummonCopyBlock(cell, spec);
        }
    }

    public void RemoveAllBubbles() => Remove(GameLogic.GetAllBubbles());

    public void RemoveAllItem() => Remove(GameLogic.GetTileObjects<ItemObject>());

    /// <summary>Removes objects from the board. They disappear with the next update of the match.</summary>
    public void Remove(params IEnumerable<TileObjectBase> things)
    {
        foreach (var thing in things)
            GameLogic.Events.SendEvent(new DestroyedObjectsEventData(thing.UID, GameLogic.CurrentTimestamp));
    }

    public Bubble? GetBubble(StCellCoord cell) => GameLogic.GetTileObject<Bubble>(cell);

    public bool CheckAnyBubbleExist() => GameLogic.GetAllBubbles().Count > 0;

    public TileObject? GetTileObject(StCellCoord cell) => GameLogic.GetTileObject<TileObject>(cell);

    public SkillTileObject? GetSkillObject(StCellCoord cell) => GameLogic.GetTileObject<SkillTileObject>(cell);

    /// <summary>
    /// Starts to shrink the safe zone from one rectangle to another. Each rectangle is defined by its lower left and its upper right cell.
    /// </summary>
    public void StartMagneticFieldShrink(StZone current, StZone safe, float seconds) => GameLogic.Events.SendEvent(new RecvMagneticFieldShrinkEventData(
        Protocol.MagneticShrinkType.MST_SHRINK, current.LeftBottom, current.RightTop, safe.LeftBottom, safe.RightTop, GameLogic.CurrentTimestamp, seconds));

    public void ResetManeticFieldShrink(StZone current, StZone safe, float seconds) => GameLogic.Events.SendEvent(new ResetMagneticFieldShrinkEventData(
        Protocol.MagneticShrinkType.MST_SHRINK, current.LeftBottom, current.RightTop, safe.LeftBottom, safe.RightTop, GameLogic.CurrentTimestamp, seconds));

    /// <summary>Lets an aeroplane drop items, and ends when the aeroplane has crossed the board.</summary>
    public IEnumerator AirplaneStart(params AirPlaneStartEventData.StItemDrop[] drops)
    {
        GameLogic.Events.SendEvent(new AirPlaneStartEventData(drops, GameLogic.CurrentTimestamp));
        yield return Wait.Seconds(SpriteView.Drops.FlightSeconds(SpriteView.Drops.DetermineAirplaneRoute(drops)));
    }

    private void HideLatecomers()
    {
        foreach (var player in _hidden)
            GetPlayerView(player).IsHidden = true;
    }
}
