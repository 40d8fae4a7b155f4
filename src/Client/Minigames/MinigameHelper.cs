using Kiv.Client.Tutorials;
using Kiv.Simulation.Events;
using Kiv.Simulation.Players;
using Kiv.Simulation.World;
using Kiv.Tables.Characters;
using Kiv.Tables.Economy.Growth;
using Kiv.Tables.Skills;

namespace Kiv.Client.Minigames;

/// <summary>Helpers that the minigames share. They set up players and read the user's account.</summary>
public static class MinigameHelper
{
    private const float ForGood = 999999, SmallestRatio = 0.0001f;
    private const int TopSpeed = 15;

    /// <summary>Returns the cores on the page that the user has selected.</summary>
    public static GameCore.StEquipedCoreData[] GetAccountCoreSetting()
    {
        var held = DataManager.Inventory.ServerData;
        return
        [
            .. from id in held.CorePages.Value.ElementAtOrDefault(held.SelectedCorePage.Value)?.core_slot ?? []
               let row = CoreTable.GetTableRow((int)id)
               where row != null
               let level = (int)(held.CoreInventory.Value.Find(core => core.core_id == id)?.core_level ?? 0)
               select new GameCore.StEquipedCoreData((int)id, level, (ECoreAbilityType)row.AbilityType, row.GetRatio(level)),
        ];
    }

    public static bool IsOut(Player player) => player.State is Player.PlayerDeadState;

    public static int OwnSkillOf(Player player) => CharacterTable.GetTableRow(player.CharacterType)?.CharacterSkillId ?? 0;

    public static void KeepTrapped(Player player) => TutorialController_Game.RoleOf(player).IsAutoEscapeEnabled = false;

    /// <summary>Sets the stats of a player. Only the speed can change later.</summary>
    public static void SetStats(Player player, int bubbles, int power, int speed = 1)
    {
        player.InitializeStats(new(player.CharacterType, bubbles, bubbles, power, power, 1, TopSpeed));
        player.SpeedLevel = speed;
    }

    /// <summary>Uses a skill, even if the player doesn't have it.</summary>
    public static void CastSkill(Player player, int skill)
    {
        if (!player.PlayerSkillStatusInfos.ContainsKey(skill))
            player.SetSkill(new(player, skill, EInputType.kNone, ESkillClassType.kNone, isCanUse: true, canUseAfter: 0, static _ => 0, useCount: 0));
        player.TryCastSkill(skill);
    }

    /// <summary>Returns 0 if the user has no character yet.</summary>
    public static int GetCharacterIDFromDataManager() => DataManager.Characters.GetCurrentCharacter()?.Characterid ?? 0;

    /// <summary>Returns the clothes of one of the user's characters.</summary>
    public static IReadOnlyList<int> GetCharacterParts(int characterId) => DataManager.Characters.GetLocalCharacterData(characterId)?.PartIDs ?? [];

    /// <summary>Returns the user's current character with its clothes. If the user has none, it returns the first character.</summary>
    public static StPlayerSpec UserCharacter() => GetCharacterIDFromDataManager() is > 0 and var id
        ? new(0, (ECharacterIds)id) { Parts = GetCharacterParts(id) }
        : new(0, ECharacterIds.kPemmo);

    /// <summary>Gives a player their skills. The seconds are the cooldown of each skill, which also runs before the first use.</summary>
    public static void SetupCustomizedPlayerSkills(
        Player player, (int ID, float Seconds) basic1 = default, (int ID, float Seconds) basic2 = default, (int ID, float Seconds) super = default,
        bool hasOwnSkill = true)
    {
        var core = player.CoreLogic!;
        var own = hasOwnSkill ? OwnSkillOf(player) : 0;
        core.SetupPlayerSkills(player, new(super.ID, basic1.ID, basic2.ID, own)
        {
            CooltimeSpecified = true, SuperSkillLeadtimeInSec = super.Seconds, BasicSkill1LeadtimeInSec = basic1.Seconds,
            BasicSkill2LeadtimeInSec = basic2.Seconds,
        });
        foreach (var (id, seconds) in new[] { super, basic1, basic2, (own, 0) })
        {
            var pace = id == super.ID ? core.SuperSkillChargeTimeIncreasedSpeedRatio : core.BasicSkillChargeTimeIncreasedSpeedRatio;
            if (player.PlayerSkillStatusInfos.TryGetValue(id, out var skill))
                skill.SetCooltimeDuration(seconds / Math.Max(SmallestRatio, pace));
        }
    }

    /// <summary>Gives a player these buffs and removes the earlier ones. They last until the player is trapped.</summary>
    public static void AppendBuffs(Player player, params ReadOnlySpan<EBuffType> buffs) =>
        player.CoreLogic!.AppendBuffs(player, 0, EBuffGoodness.kNeutral, ForGood, player.CoreLogic.CurrentTimestamp, buffs);
}
