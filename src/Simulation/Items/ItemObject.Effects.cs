/*
 * Turns the effect in an item's table row into a change to the player who takes the item. Apply
 * reads the effect and its parameter, then sets the player's abilities directly, shortens
 * cooldowns, or goes through InvokeSkill and ChangeSuperSkill. Guards on several cases decide
 * whether this side of the match may act. A flag runs the same path first and then hands itself to
 * the player.
 */
namespace Kiv.Simulation.Board;

/// <summary>What items do to the player who takes them.</summary>
public partial class ItemObject
{
    /// <summary>
    /// Apply chooses by the effect in the item's row and not by these IDs, so changing one here
    /// doesn't change what an item does.
    /// </summary>
    public const int BubbleItemID = 3009;
    public const int PowerItemID = 3010;
    public const int SpeedItemID = 3011;
    public const int ShoesItemID = 3021;
    public const int GloveItemID = 3035;
    public const int VaccineItemID = 3071;

    /// <summary>This item does nothing in the match. The player who takes it gets the money afterwards.</summary>
    public const int CoinItemID = 3081;

    /// <summary>
    /// Skills for the effects that imply a fixed skill. With kInvokeSkillEffect, the ID comes from
    /// the row's parameter instead.
    /// </summary>
    private const int SupermanSkill = 4001011;
    private const int UltraBubbleSkill = 4002011;
    private const int RedDevilSkill = 4003011;
    private const int GhostCapeSkill = 4004011;

    /// <summary>Returns -1 for an item that isn't a vehicle.</summary>
    public static int GetVehicleID(int itemId) =>
        IngameItemTable.GetTableRow(itemId).TryGetItemEffect(out var effect, out var id) && effect == EIngameItemEffectType.kSomethingRide ? id : -1;

    /// <summary>
    /// The player's Role must be set before this call, because several cases read it without a null
    /// check.
    /// </summary>
    public virtual void Apply(Player player, uint fieldItemAmount)
    {
        // Set before the early return, so the taker is recorded even if the item has no effect.
        TakenBy = player.UID;
        var row = IngameItemTable.GetTableRow(ItemID);
        if (player.CoreLogic is not { } core || !row.TryGetItemEffect(out var effect, out var parameter))
            return;
        switch (effect)
        {
            case EIngameItemEffectType.kIncreaseSpeed:
                // Starts from the stat level, not from the current SpeedLevel: a SpeedStatLevel of
                // 3 assigns 4. Power and bubble count work the same way.
                player.SpeedLevel = player.SpeedStatLevel + 1;
                break;
            case EIngameItemEffectType.kIncreaseBubblePower:
                player.Power = player.PowerStatLevel + 1;
                break;
            case EIngameItemEffectType.kIncreaseBubbleCount:
                player.BubbleLevel = player.BubbleStatLevel + 1;
                break;
            case EIngameItemEffectType.kEnableBubbleThrow:
                player.CanThrow = true;
                break;
            case EIngameItemEffectType.kEnableBubbleKick:
                player.CanKick = true;
                break;
            case EIngameItemEffectType.kSuperSkillCooltimeSmallDrink:
                // The call is made even when DrinkTime returns 0, so the player still gets the
                // size of the drink.
                player.ApplySuperSkillCooltimeDown(DrinkTime(core, isLarge: false), isLargeEffect: false);
                break;
            case EIngameItemEffectType.kSuperSkillCooltimeLargeDrink:
                player.ApplySuperSkillCooltimeDown(DrinkTime(core, isLarge: true), isLargeEffect: true);
                break;
            case EIngameItemEffectType.kNormalSkillCooltimeSmallDrink:
                player.ApplyNormalSkillCooltimeDown(DrinkTime(core, isLarge: false), isLargeEffect: false);
                break;
            case EIngameItemEffectType.kNormalSkillCooltimeLargeDrink:
                player.ApplyNormalSkillCooltimeDown(DrinkTime(core, isLarge: true), isLargeEffect: true);
                break;
            // If a guard fails, no other case matches and the switch does nothing. IsJudgedHere
            // asks about this player's role, CanProcessSkill about the whole match.
            case EIngameItemEffectType.kUltraBubble when player.Role!.IsJudgedHere:
                InvokeSkill(core, player, UltraBubbleSkill);
                break;
            case EIngameItemEffectType.kRedDevil when player.Role!.IsJudgedHere:
                InvokeSkill(core, player, RedDevilSkill);
                break;
            case EIngameItemEffectType.kSuperman when player.Role!.IsJudgedHere:
                InvokeSkill(core, player, SupermanSkill);
                break;
            case EIngameItemEffectType.kGhostCape when core.CanProcessSkill:
                InvokeSkill(core, player, GhostCapeSkill);
                break;
            case EIngameItemEffectType.kInvokeSkillEffect when core.CanProcessSkill:
                InvokeSkill(core, player, parameter);
                break;
            case EIngameItemEffectType.kSomethingRide:
                // A player who already rides keeps that vehicle, but the stats are recalculated
                // either way. The parameter is the vehicle ID that GetVehicleID returns.
                if (player.Riding is EmptyVehicle && player.Role!.IsJudgedHere)
                    player.SetVehicle(Vehicle.Create(parameter, ItemID, invokedSkillId: 0));
                player.CalcAllStats();
                break;
            case EIngameItemEffectType.kChangeSuperSkill when core.CanProcessSkill:
                ChangeSuperSkill(core, player, parameter);
                break;
            case EIngameItemEffectType.kRandomChangeSuperSkill when core.CanProcessSkill:
                // Only available super skills are drawn. The player's present one isn't excluded,
                // so the draw can return it.
                var skills = SkillDescriptionTable.Get()?.Rows
                    .Where(skill => skill.SkillAvailable && skill.GetSkillClassType() == ESkillClassType.kSuperSkill).ToList();
                // A missing table or an empty selection leaves the skill as it is. With 5 skills,
                // Next gives an index from 0 to 4.
                if (skills is { Count: > 0 })
                    ChangeSuperSkill(core, player, skills[core.Environment.Random.Next(skills.Count)].ID);
                break;
            // Of the effects here, only this one uses fieldItemAmount.
            case EIngameItemEffectType.kAcquiredItem when row!.ShowOverheadEffect:
                core.Events.SendEvent(new AcquiredItemEventdata(player.UID, row.AcquiredItemID, fieldItemAmount));
                break;
        }
    }

    /// <summary>
    /// Returns the seconds that the item takes off the cooldown. In an online match the server does this, so the result is 0.
    /// </summary>
    private static float DrinkTime(GameCore core, bool isLarge)
    {
        if (!core.CanProcessCooltime)
            return 0;
        return isLarge ? core.InGame.LargeTimeDrinkEffectInSec() : core.InGame.TimeDrinkEffectInSec();
    }

    /// <summary>
    /// The taker counts as the caster, at level 0 and on their own target cell. Nothing is changed
    /// here; the effect is left to whoever handles the event.
    /// </summary>
    private static void InvokeSkill(GameCore core, Player player, int skillId) => core.Events.SendEvent(
        new EffectOfSkillEventData(player.UID, skillId, 0, player.TargetCoord, ScopeAreaData.EmptyAreaData));

    private static void ChangeSuperSkill(GameCore core, Player player, int skillId)
    {
        // Comes before the ride-off, so an unknown skill ID costs the player neither the vehicle
        // nor the old skill.
        if (SkillTable.GetTableRow(skillId) == null)
            return;
        // Has to happen while the button still holds the old skill, since a vehicle may have come
        // from it.
        player.RideOffIfVehicleFromSkill(EInputType.kSuperSkillButton);
        core.ReplaceSuperSkill(player, skillId);
    }
}

public sealed partial class FlagItemObject
{
    public override void Apply(Player player, uint fieldItemAmount)
    {
        base.Apply(player, fieldItemAmount);
        // Elsewhere the flag isn't given here; it comes with a PlayerFlagStateReqEventData, which
        // CaptureTheFlagProcessorSystem applies.
        if (!player.Role!.IsJudgedHere)
            return;
        // At once, so that the player can't take a second flag, and drops this one if water hits them in the same moment.
        player.SetFlag(true);
        // The processor announces the change from this report and sets the same value once more.
        player.CoreLogic!.Events.SendEvent(new PlayerFlagStateReqEventData(player, HasFlag: true));
    }
}
