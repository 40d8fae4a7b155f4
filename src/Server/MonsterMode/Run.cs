using System.Text.Json.Serialization;
using Kiv.Simulation.MonsterMode;
using Kiv.Tables.Monster;

namespace Kiv.Server;

/// <summary>
/// The server's side of a run. The fights happen on the client, and the server decides what is offered, paid and dropped.
/// </summary>
public sealed partial class Run
{
    private const int DropChance = 60;
    private const int BetterPieceChance = 15;

    public int Chapter { get; set; }
    public int Character { get; set; }

    /// <summary>The number of the last stage cleared.</summary>
    public int Cleared { get; set; }

    /// <summary>When the player could go into the next room, by the server's <see cref="KivServer.WallclockInMs"/>.</summary>
    public long ReadyAt { get; set; }

    public int Level { get; set; } = 1;

    /// <summary>The client rounds down, so it never has more experience than this.</summary>
    public int Exp { get; set; }
    public int Attack { get; set; }
    public int HP { get; set; }
    public int MaxHP { get; set; }
    public int RevivalsLeft { get; set; }
    public List<int> AddOns { get; set; } = [];

    public int RedVirir { get; set; }
    public int AccountExp { get; set; }
    public List<ItemCount> Loot { get; set; } = [];

    // The map of the next stage.
    public string Map { get; set; } = "";
    public List<ItemCount> Drops { get; set; } = [];
    public bool HasGoldMonster { get; set; }
    public bool HadGoldMonster { get; set; }

    /// <summary>The stage that the player has to clear next. Null after the chapter is won.</summary>
    [JsonIgnore]
    public MMStagesTable.MMStagesData? Waiting => MMStagesTable.Get()!.GetStages(Chapter).FirstOrDefault(stage => stage.StageNo == Cleared + 1);

    /// <summary>A run continues in the room that was cleared last, so nobody can skip a fight by restarting the game.</summary>
    public int ResumeStage => Math.Max(1, Cleared);

    private static ItemCount GoldMonsterReward => new(EMoneyType.kDiamond.ToItemID(), 3);

    public static Run Begin(Account account, int chapter)
    {
        var (character, gear) = (Hunter.Of(account).Character, account.Get<Gear>());
        var stat = MMStat.GetStatFromPartsItem(gear.WornBy(character).Select(index => gear.Pieces[index]));
        stat.AddOnIDs.AddRange(account.Get<Training>().GetAddOns());
        // The client applies these add-ons in every room, except for their one-time effects. Those are included in attack and health.
        var (attack, health) = stat.CalulateBaseStat(character);
        var run = new Run
        {
            Chapter = chapter, Character = character, Attack = attack, HP = health, MaxHP = health, AddOns = stat.AddOnIDs,
            RevivalsLeft = MMConfigGeneralTable.GetInt("MMUser:RevivalCount"),
        };
        run.PrepareStage(account.Call.Random, isDeserved: false);
        run.LevelUpOffer = run.Offers(account.Call.Random).DrawLevelUp();
        return run;
    }

    public void Clear(Call call, CSMMClearStage report, MMStagesTable.MMStagesData stage)
    {
        HP = Math.Clamp(report.current_hp, 1, MaxHP);
        foreach (var breather in Held().Where(addOn => addOn.AddOnType == EAddOnType.kHealAtAchievedGameFinished))
            ChangeHealth(health => health.Heal(breather.Params[0]));
        GainExp(Math.Clamp(report.earned_exp, stage.IngameMinEXP, stage.IngameMaxEXP));
        Cleared = stage.StageNo;
        RedVirir += stage.Gold;
        AccountExp += stage.AccountEXP;
        Loot.AddRange(Drops);
        if (HasGoldMonster)
            PayGoldMonster(stage, report.hit_crumb);
        PlaceEncounters(call, stage, isUnhurt: report.hit_count == 0);
        PrepareStage(call.Random, isDeserved: report.hit_count == 0);
    }

    /// <summary>
    /// In this record, the offers belong to the room that was just cleared, but the map, the gold monster and the drops to the next one.
    /// </summary>
    public PbMMInGameStatus Describe()
    {
        var status = new PbMMInGameStatus
        {
            chapter = Chapter, stage = Cleared + 1, level = Level, exp = Exp, max_hp = MaxHP, attack = Attack, revive_left = RevivalsLeft,
            earned_red_virir = RedVirir, earned_account_exp = AccountExp, current_character = Character, map_id = Map, has_crumb = HasGoldMonster,
            crumb_reward = HasGoldMonster ? Entry(GoldMonsterReward) : null,
        };
        status.apply_addons.AddRange(AddOns.CountBy(id => id).Select(held => new PbMMAddOn { add_on_id = held.Key, apply_count = held.Value }));
        status.pickup_item_list.AddRange(Loot.Select(Entry));
        status.next_drop_item_list.AddRange(Drops.Select(Entry));
        DescribeOffers(status);
        return status;
    }

    private static PbMMInGameStatus.RewardEntry Entry(ItemCount item) => new() { reward_item_id = item.ItemID, reward_item_amount = item.Count };

    private List<MMAddOn> Held() => [.. AddOns.Select(MMAddOn.Create).OfType<MMAddOn>()];

    private void ChangeHealth(Action<MMHealth> change)
    {
        var health = new MMHealth(HP, MaxHP, Held());
        change(health);
        (HP, MaxHP) = (health.HP, health.MaxHP);
    }

    private void Gain(int addOnId)
    {
        if (MMAddOn.Create(addOnId) is not { } addOn)
            return;
        AddOns.Add(addOnId);
        ChangeHealth(health => health.ApplyOnlyOnceEffect(addOn));
        if (addOn.AddOnType == EAddOnType.kAdditionalBaseAttackDamage)
            Attack += addOn.Params[0];
    }

    private void GainExp(int exp) =>
        Exp += (int)Math.Ceiling(exp * (1000 + Held().Where(addOn => addOn.AddOnType == EAddOnType.kExpBoost).Sum(addOn => addOn.Params[0])) / 1000.0);

    private void PayGoldMonster(MMStagesTable.MMStagesData stage, uint hits)
    {
        var toTrap = MMConfigGeneralTable.GetInt("MMGoldGgomul:HitCount");
        // Nothing can hit a monster that takes no hits.
        if (toTrap < 1)
            return;
        RedVirir += (int)Math.Min(hits, toTrap) * (stage.Gold / toTrap);
        if (hits < toTrap)
            return;
        RedVirir += stage.Gold;
        Loot.Add(GoldMonsterReward);
    }

    /// <param name="isDeserved">The player wasn't hit in the last fight, so a gold monster may appear.</param>
    private void PrepareStage(Random random, bool isDeserved)
    {
        (Drops, HasGoldMonster) = ([], false);
        if (Waiting is not { } stage)
            return;
        // If the row names no map, the client says that the room can't be opened.
        Map = random.GetItems([.. stage.GetMaps().DefaultIfEmpty("")], 1)[0];
        HasGoldMonster = isDeserved && !HadGoldMonster && stage is { IsBoss: false, HasAngel: false }
            && random.Next(1000) < MMConfigGeneralTable.GetInt("MMGoldGgomul:AppearRate");
        HadGoldMonster |= HasGoldMonster;
        if (stage.IsBoss)
            Drops.Add(new(Gear.Draw(random, Chapter + (random.Next(100) < BetterPieceChance ? 1 : 0)).ID, 1));
        else if (stage.StageNo > 1 && random.Next(100) < DropChance)
            Drops.Add(new(Gear.Draw(random, tier: 1).NeedMaterialItem, Chapter + random.Next(2)));
    }
}
