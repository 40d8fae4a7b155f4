namespace Kiv.Tables.Match;

/// <summary>What happens to the cooldowns of a player who comes back after a pop.</summary>
public enum ESkillCooltimeResetStrategy
{
    kSetInitialCooltimeAtRevive,
    kSetZeroCooltimeAtRevive,
    kSetZeroCooltimeForChangedSkillOrMaintainIfNotChanged,
    kMaintainCooltimeEvenRevive,
}
