using Kiv.Common;

namespace Kiv.Tables.Characters;

public static class CharacterAnimStateExtension
{
    /// <summary>The way a state of the character's mesh turns the player; none when it leaves the player's own.</summary>
    public static EDirectionType GetDirectionType(this CharacterAnimationStatesTable.CharacterAnimationStatesData? row) =>
        row is { Direction: >= 1 and <= 4 } ? (EDirectionType)row.Direction : EDirectionType.kNone;
}
