using Kiv.Tables.Characters;

namespace Kiv.Client.Tutorials;

/// <summary>
/// The faces in a training. The user appears as their own character, and nobody else does, so that they find themselves at once. Only the
/// faces change: everybody keeps the abilities for which the lesson was made.
/// </summary>
public sealed record TrainingFaces(int Own)
{
    public static TrainingFaces Current => new(DataManager.Characters.GetCurrentCharacter()?.Characterid ?? (int)ECharacterIds.kPemmo);

    /// <summary>Who takes the part of the user's character. The texts say "she" of Twirla, and "he" of Tiko and Marlo.</summary>
    private int StandIn => (int)((ECharacterIds)Own is ECharacterIds.kVop or ECharacterIds.kZeviz ? ECharacterIds.kMocha : ECharacterIds.kZeviz);

    public int LookOf(ECharacterIds character) => (int)character == Own ? StandIn : (int)character;

    /// <summary>
    /// Names the stand-in in a text that speaks of the user's character as somebody else. The texts name only these three characters, and the
    /// names of others may be parts of usual words.
    /// </summary>
    public string Rename(string text) => (ECharacterIds)Own is ECharacterIds.kPemmo or ECharacterIds.kVop or ECharacterIds.kVaziv
        ? text.Replace(NameOf(Own), NameOf(StandIn)) : text;

    private static string NameOf(int character) => I18N.Get(CharacterTable.GetTableRow(character)!.DispName);
}
