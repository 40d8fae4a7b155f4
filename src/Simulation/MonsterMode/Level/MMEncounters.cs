namespace Kiv.Simulation.MonsterMode;

/// <summary>An angel, a devil, the keeper of the wheel or a trader. The stairs open when the hero has met all of them.</summary>
public sealed class MMNPC : MMThing
{
    public const float LeaveTime = 0.5f;

    /// <summary>Half of the size in which the NPC is shown, so that the hero meets it as soon as the two touch.</summary>
    private const float Radius = 1.1f;

    private readonly Action<MMNPC> _meet;
    private bool _isMet;

    internal MMNPC(MMGameLevel level, Vector2 position, MMObjectType type, Action<MMNPC> meet) : base(level, position) => (Type, _meet) = (type, meet);

    public MMObjectType Type { get; }

    /// <summary>Whether the NPC is jumping away. It is gone <see cref="LeaveTime"/> later.</summary>
    public bool IsLeaving { get; private set; }

    /// <summary>Also true for a hero who stands behind the NPC, where its picture hides them.</summary>
    private bool TouchesHero
    {
        get
        {
            var way = GameLevel.Player.Position - Position;
            way.Y -= Math.Clamp(way.Y, 0, Radius);
            return way.Length() <= Radius + MMPlayer.BodyRadius;
        }
    }

    internal void Truncate()
    {
        IsLeaving = true;
        GameLevel.After(LeaveTime, this, Remove);
    }

    internal override void Update()
    {
        var player = GameLevel.Player;
        if (_isMet || GameLevel.Prompt != null || !player.IsAlive || player.IsWaitingLevelup || !TouchesHero)
            return;
        _isMet = true;
        _meet(this);
    }
}

/// <summary>What the four NPCs offer. If an NPC has nothing to offer, the server gets a report at once, and the NPC leaves.</summary>
public sealed class MMEncounters
{
    private const float DECREASE_HP_PERCENTAGE = 20;
    private const int DevilOdds = 9;
    private const int MIN_ROTATION_COUNT = 8;
    private const int RANDOM_ROTATION_FRACTION = 10;

    private readonly MMGameLevel _level;

    internal MMEncounters(MMGameLevel level) => _level = level;

    private PbMMInGameStatus Status => _level.Run.Status;

    /// <summary>Whether the devil comes in place of the wheel. He always comes if nothing has hit the hero in this room.</summary>
    public static bool DetermineDevilAppearance(bool isPlayerDamaged, SimRandom random) => !isPlayerDamaged || random.Next(DevilOdds) == 0;

    public static int GetDevilPrice(int maxHP) => (int)(maxHP * (DECREASE_HP_PERCENTAGE / 100));

    internal void SpawnNPCs()
    {
        if (Status.angel_spawn)
            Place(_level.Map.AngelPosition, MMObjectType.MMO_ANGEL, MeetAngel);
        if (Status.devil_spawn)
            Place(_level.Map.WheelPosition, MMObjectType.MMO_DEVIL, MeetDevil);
        else if (Status.roulette_spawn)
            Place(_level.Map.WheelPosition, MMObjectType.MMO_ROULETTE, MeetRoulette);
        if (Status.black_market_spawn)
            _level.Context.HasBlackMarketAppeared |= Place(_level.Map.BlackMarketPosition, MMObjectType.MMO_BLACK_MARKET, MeetTrader);
    }

    private bool Place(Vector2? position, MMObjectType type, Action<MMNPC> meet)
    {
        if (position != null)
            _level.Add(new MMNPC(_level, position.Value, type, meet));
        return position != null;
    }

    private void MeetAngel(MMNPC angel)
    {
        int[] offer = [.. Status.angel_addons.TakeWhile(MMAddOn.Exists).Take(2)];
        if (offer.Length == 0)
            Report(angel, 0);
        else
            _level.Ask(new MMAngelPrompt(offer), index =>
            {
                Grant(offer[index]);
                Report(angel, index);
            });
    }

    private void MeetDevil(MMNPC devil)
    {
        var deal = new MMDevilPrompt(Status.devil_addon, GetDevilPrice(_level.Player.MaxHP));
        if (!MMAddOn.Exists(deal.AddOnID))
            Report(devil, 0);
        else
            _level.Ask(deal, answer =>
            {
                if (answer == 1)
                {
                    Grant(deal.AddOnID);
                    _level.Player.Health.DecreaseMaxHP(deal.Price);
                }
                Report(devil, answer);
            });
    }

    private void MeetRoulette(MMNPC keeper)
    {
        const int Slots = MMOffers.RouletteSlots;
        StMMRouletteEntry[] entries =
            [.. Status.roulette_infos.Take(Slots).Select(slot => new StMMRouletteEntry((ERouletteRewardType)slot.reward_type, slot.reward_value))];
        if (entries.Length == Slots && Status.roulette_reward_index is >= 0 and < Slots and var index)
        {
            var within = (1f + _level.Random.Next(RANDOM_ROTATION_FRACTION - 2)) / RANDOM_ROTATION_FRACTION - 0.5f;
            _level.Ask(new MMRoulettePrompt(entries, index, MIN_ROTATION_COUNT + (index + within) / Slots), _ => Grant(entries[index]));
        }
        Report(keeper, 0);
    }

    private void MeetTrader(MMNPC trader)
    {
        if (_level.Run.IsStandAlone)
            Report(trader, 0);
        else
            _level.Ask(new MMBlackMarketPrompt(), _ => Report(trader, 0));
    }

    private void Grant(int addOnID)
    {
        if (_level.Player.AddNewAddOn(addOnID))
            _level.Report(new MMAddOnGained(addOnID));
    }

    private void Grant(StMMRouletteEntry reward)
    {
        if (reward.RewardType is ERouletteRewardType.kRedVirir or ERouletteRewardType.kRedVirirAndExp)
            _level.Context.RedVirir += reward.RewardValue;
        if (reward.RewardType == ERouletteRewardType.kRedVirirAndExp)
            _level.Player.AddExp(reward.RewardValue);
        else if (reward.RewardType == ERouletteRewardType.kAddOn)
            Grant(reward.RewardValue);
        else if (reward.RewardType == ERouletteRewardType.kHeal)
            _level.Player.AddNewAddOn(MMOffers.RouletteHealID);
    }

    private void Report(MMNPC npc, int index) => _level.Run.Hooks.EncounterNPCRequest(npc.Type, index, reply =>
    {
        if (reply.result == ErrorCode.EC_OK)
            npc.Truncate();
        else
            _level.OfferRetry(reply.result, () => Report(npc, index));
    });
}
