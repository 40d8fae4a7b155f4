/*
 * Decides what boxes, the airplane, popped players and gifts yield, by weighted draws from the
 * core's random generator. The constructor filters the drop table for this match, subscribes to
 * destroyed objects and clears the board of items that the mode doesn't use. From then on, boxes
 * are filled from the event callback, while Update has to be called regularly to lay pearls and
 * send airplanes. Spill and DropGift work on demand and return the scattered items to their
 * caller. The draws share one generator, so adding, removing or reordering one changes the results
 * of those after it.
 */
using StItemDrop = Kiv.Simulation.Events.PlayerDeathEventData.StItemDrop;

namespace Kiv.Simulation.Referee;

/// <summary>The items that come from broken boxes, popped players and the airplane.</summary>
internal sealed class Loot : IDisposable
{
    private const int OutOf = 1000;
    private const float SecondsBetweenDrops = 0.4f;
    private const float SecondsBetweenPearls = 1;

    private readonly SingleGameCore _core;
    private readonly ModeRules _rules;
    private readonly RefereeTable.RefereeData _table;
    /// <summary>
    /// The rows that pass IsUseful. The chance of a row left out makes more boxes empty, but in
    /// gifts it is spread over the remaining rows.
    /// </summary>
    private readonly RefereeTable.DropData[] _drops;
    private readonly bool _dropsSuperSkills;
    private readonly bool _hasCoins;
    private readonly IDisposable _destroyed;
    /// <summary>
    /// How many empty boxes each player has broken in a row, by UID.
    /// </summary>
    private readonly Dictionary<uint, int> _emptyBoxes = [];
    private float _nextAirplane;
    private float _nextPearl;

    public Loot(SingleGameCore core, ModeRules rules, RefereeTable.RefereeData table, bool hasCoins)
    {
        _hasCoins = hasCoins;
        _core = core;
        _rules = rules;
        _table = table;
        // IsUseful reads the core and the rules, so both fields must be set before this.
        _drops = Array.FindAll(table.Drops, IsUseful);
        // A custom room can switch super skills off.
        _dropsSuperSkills = rules.CollectsSuperSkills && core.SuperSkillChargeTimeIncreasedSpeedRatio > 0;
        _nextAirplane = core.PlayStart + (_dropsSuperSkills ? table.SuperSkillStartInMs : table.AirplaneStartInMs).MsToSec();
        _destroyed = core.Events.RegisterEventCallback<DestroyedObjectsEventData>(OnDestroyedObjects);
        RemoveForeignItems();
    }

    public void Update()
    {
        if (_rules.HasPearls)
            LayPearls();
        if (_table.AirplaneIntervalInMs <= 0 || _core.CurrentTime < _nextAirplane)
            return;
        // Counts from the planned time, not the current one, so a late tick doesn't shift later
        // flights: planned for 30 with an interval of 20, a flight at 30.05 is followed by one at
        // 50. The time advances even if no tile is free, which skips that flight.
        _nextAirplane += _table.AirplaneIntervalInMs.MsToSec();
        // With 3 basic items, 8 players and 4 players per item, this asks for 3 + 8 / 4 = 5 tiles.
        // The items fall in order of descending X, 0.4 seconds apart.
        var drops = _core.FindRandomEmptyTile(_table.AirplaneItems + _core.PlayerCount / Math.Max(1, _table.PlayersPerAirplaneItem))
            .OrderByDescending(tile => tile.Coordinate.X)
            .Select((tile, i) => new AirPlaneStartEventData.StItemDrop(DrawDrop(i), tile.Coordinate, _core.CurrentTime + i * SecondsBetweenDrops))
            .ToArray();
        if (drops.Length > 0)
            _core.Events.SendEvent(new AirPlaneStartEventData(drops, _core.CurrentTimestamp));
    }

    /// <summary>Makes a popped player lose items, which everybody can then take.</summary>
    public IReadOnlyList<StItemDrop> Spill(Player player, Scoreboard scores)
    {
        var items = player.LoseGains();
        if (_rules.HasPearls)
        {
            // Pearls are held as points, so they are turned back into items here. The division
            // rounds down: 50 percent of 57 points is 28.
            var pearls = scores.GetScore(player) * _table.SpillPercent / 100;
            scores.AddScore(player, -pearls);
            // Goes from the largest pearl to the smallest to drop few items: with values of 10, 5
            // and 1, 28 points become two huge, one big and three plain pearls.
            foreach (var pearl in (ReadOnlySpan<int>)[ItemObject.HugePearlItemID, ItemObject.BigPearlItemID, ItemObject.PearlItemID])
            {
                // A pearl worth nothing is skipped, which also prevents a division by zero.
                if (GetPearlValue(pearl) is not (> 0 and var value))
                    continue;
                AddGains(items, pearl, pearls / value);
                pearls %= value;
            }
        }
        return _core.Scatter(items, player.Position, _table.SpillRange, ItemObject.FlightSeconds);
    }

    /// <summary>Drops a random item near a position.</summary>
    public IReadOnlyList<StItemDrop> DropGift(Vector2 from) => _core.Scatter([DrawGift()], from, _table.SpillRange);

    /// <summary>Returns how many points an item is worth. Only pearls are worth any.</summary>
    public int GetPearlValue(int itemId) => itemId switch
    {
        ItemObject.HugePearlItemID => _core.GameModeConfig.ScoringHugeCloverScore,
        ItemObject.BigPearlItemID => _core.GameModeConfig.ScoringBigCloverScore,
        _ when ItemObject.IsPearlID(itemId) => _core.GameModeConfig.ScoringCloverScore,
        _ => 0,
    };

    public void Dispose() => _destroyed.Dispose();

    private static void AddGains(List<int> items, int item, int count)
    {
        for (var i = 0; i < count; i++)
            items.Add(item);
    }

    /// <summary>
    /// Whether players can use an item in this match. In modes with pearls or flags, they can't use vehicles whose riders can't pick up items.
    /// </summary>
    private bool IsUseful(RefereeTable.DropData drop)
    {
        IngameItemTable.GetTableRow(drop.Item).TryGetItemEffect(out var effect, out var parameter);
        return effect switch
        {
            EIngameItemEffectType.kSuperSkillCooltimeSmallDrink or EIngameItemEffectType.kSuperSkillCooltimeLargeDrink =>
                _core.SuperSkillChargeTimeIncreasedSpeedRatio > 0,
            EIngameItemEffectType.kNormalSkillCooltimeSmallDrink or EIngameItemEffectType.kNormalSkillCooltimeLargeDrink =>
                _core.BasicSkillChargeTimeIncreasedSpeedRatio > 0,
            EIngameItemEffectType.kSomethingRide => !(_rules.HasPearls || _rules.HasFlags) || VehicleTable.GetTableRow(parameter)?.CanTakeItem == true,
            _ => true,
        };
    }

    /// <summary>Adds a pearl if there are fewer on the board than the mode wants.</summary>
    private void LayPearls()
    {
        if (_core.PearlSupply <= 0 || _core.CurrentTime < _nextPearl)
            return;
        // Set even when the board has enough pearls, so they are counted at most once a second.
        // Missed seconds aren't made up for.
        _nextPearl = _core.CurrentTime + SecondsBetweenPearls;
        if (_core.GetTileObjects<ItemObject>().Count(static item => item.IsPearl) < _core.PearlSupply)
            _core.InjectItem(DrawPearl());
    }

    /// <summary>What is in a box is decided only when the box breaks.</summary>
    private void OnDestroyedObjects(DestroyedObjectsEventData data)
    {
        foreach (var destroyed in data.DestroyedObjectList)
        {
            // Only a box with no hit points left, a known breaker and no item yet is filled. The
            // first UID in the list gets the credit.
            if (destroyed is not { Hp: 0, DestroyerUIDList: [var breaker, ..] } || _core.GetTileObject<TileObject>(destroyed.UID) is not { HasItem: false } box)
                continue;
            box.Item = DrawBox(breaker);
            if (box.HasItem)
                box.ItemUID = _core.NewItemUID();
        }
    }

    /// <summary>
    /// Returns 0 for an empty box. The draws come one after another, so each chance applies to what
    /// the earlier ones left: with 300 for pearls and 100 for coins, 30 percent of boxes hold a
    /// pearl and 10 percent of the other 70, thus 7 percent, a coin.
    /// </summary>
    private int DrawBox(uint breaker)
    {
        if (_rules.HasPearls && _core.Environment.Random.Next(OutOf) < _table.PearlBoxes)
            return DrawPearl();
        if (_hasCoins && _core.Environment.Random.Next(OutOf) < _table.CoinBoxes)
            return ItemObject.CoinItemID;
        // After a run of empty boxes, a gift is certain: with a limit of 3, the fourth box has
        // one. A limit of 0 turns this off. Pearls and coins return earlier and leave the count as
        // it is.
        var empty = _emptyBoxes.GetValueOrDefault(breaker);
        var item = _table.EmptyBoxesBeforeGift > 0 && empty >= _table.EmptyBoxesBeforeGift && _table.Gifts.Length > 0
            ? _table.Gifts[_core.Environment.Random.Next(_table.Gifts.Length)]
            : Draw(_drops, OutOf);
        _emptyBoxes[breaker] = item == 0 ? empty + 1 : 0;
        return item;
    }

    /// <summary>Returns the kind of the next pearl. Some pearls also bring luck.</summary>
    private int DrawPearl() => _table.LuckyPearls.Length > 0 && _core.Environment.Random.Next(OutOf) < _table.LuckyPearlChance
        ? _table.LuckyPearls[_core.Environment.Random.Next(_table.LuckyPearls.Length)]
        : ItemObject.PearlItemID;

    /// <summary>
    /// Even numbers are super skills, so a flight of five items brings three of them.
    /// </summary>
    private int DrawDrop(int number) => _dropsSuperSkills && number % 2 == 0 ? DrawOne(_table.SuperSkillDrops) : DrawGift();

    private int DrawGift() => DrawOne(_drops);

    /// <summary>
    /// Weighs the chances against their own sum, so that they needn't add up to 1000: 30 and 10
    /// mean three quarters and one quarter.
    /// </summary>
    private int DrawOne(RefereeTable.DropData[] drops) => Draw(drops, drops.Sum(static drop => drop.Chance));

    /// <summary>
    /// Takes each chance off the roll until it turns negative. With chances of 100 and 250, a roll
    /// of 120 goes to 20, then to -230, and picks the second item. A roll of 350 or more picks
    /// nothing and gives 0.
    /// </summary>
    private int Draw(RefereeTable.DropData[] drops, int outOf)
    {
        var chance = _core.Environment.Random.Next(outOf);
        foreach (var drop in drops)
        {
            chance -= drop.Chance;
            if (chance < 0)
                return drop.Item;
        }
        return 0;
    }

    /// <summary>Removes items that this mode doesn't use, because a map has the items of all its modes.</summary>
    private void RemoveForeignItems()
    {
        // Copied to a list first, because the loop removes objects from the board that it would
        // otherwise still be reading.
        foreach (var item in _core.GetTileObjects<ItemObject>().ToList())
        {
            var belongs = item is FlagItemObject ? _rules.HasFlags : !item.IsPearl || _rules.HasPearls;
            if (!belongs)
                _core.RemoveObjectFromTile(_core.TileAt(item.Coordinate), item, isRemoveInMatch: true);
        }
    }
}
