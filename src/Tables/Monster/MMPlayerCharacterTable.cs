namespace Kiv.Tables.Monster;

/// <summary>The characters with whom players can play Monster Mode.</summary>
[Served(AtLogin = true)]
public sealed class MMPlayerCharacterTable()
    : KeyedTable<MMPlayerCharacterTable, int, MMPlayerCharacterTable.MMPlayerCharacterData>("MMPlayerCharacter", "vk_mmplayer_character.json", row => row.ID)
{
    public sealed class MMPlayerCharacterData
    {
        [RowOf<CharacterTable>] public int ID { get; init; }
        [TextKey] public string NameKey { get; init; } = "";
        [RowOf<ModelsTable>] public int ModelID { get; init; }
        [RowOf<MMWeaponsTable>] public int WeaponID { get; init; }
        public int BaseHP { get; init; }
        /// <summary>The damage of an attack.</summary>
        public int BaseAD { get; init; }
        public int BaseSpeed { get; init; }
        public int BaseDodge { get; init; }
        [RowOf<MMPlayerSkillTable>] public int SkillID { get; init; }
        /// <summary>The weapon that is fired when the hero is revived.</summary>
        [RowOf<MMWeaponsTable>] public int RevivalWeaponID { get; init; }
        public int FirstAttackDelay { get; init; }
    }
}
