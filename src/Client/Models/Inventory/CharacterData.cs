using Kiv.Tables;
using Kiv.Tables.Characters;
using Kiv.Tables.Economy;
using Kiv.Tables.Skills;

namespace Kiv.Client.Models;

/// <summary>The player's characters, the characters of other players that the client draws, and characters that try on items.</summary>
public static class CharacterData
{
    public sealed class ServerDataDef : ServerDataBase
    {
        public readonly DataField<int> CurrentCharacterID = new();

        /// <summary>The player's id in the room, or -1 outside a room.</summary>
        public readonly DataField<int> MyUID = new(-1, false);
        public readonly DataField<PbCharacter> AddCharacter = new(Manager.Callbacks.AddMyCharacter, true);
    }

    public sealed class CustomDataDef : CustomDataBase
    {
        public readonly DataField<List<CharacterDataContainer>> Characters = new();
        public readonly DataField<List<CharacterDataContainer>> PreviewCharacters = new();
        public readonly DataField<HashSet<int>> AvailableCharacterIDs = new();

        /// <summary>The characters of other players. The keys are login ids.</summary>
        public readonly DataField<Dictionary<string, CharacterDataContainer>> OtherCharacters = new();

        /// <summary>The characters that the player has acquired in this session.</summary>
        public readonly DataField<List<int>> NewMarkCharacters = new();
    }

    /// <summary>The current growth of a character, and what the next grade costs.</summary>
    public sealed record CharacterInfo
    {
        public int Id { get; init; }
        public int Grade { get; init; }
        public int MaxGrade { get; init; }
        public int PieceId { get; init; }
        public int PieceCount { get; init; }
        public int UpgradePieceCount { get; init; }
        public int[] BalloonSlots { get; init; } = [];
        public int ColorID { get; init; }

        /// <summary>An EMoneyType value.</summary>
        public int LevelUpPriceType { get; init; }
        public int LevelUpPriceValue { get; init; }

        /// <summary>The grade that decides how many pieces the player still needs. Guests don't grow, so they need none.</summary>
        public int GrownTo => CharacterTable.GetTableRow(Id) is { IsGuestStar: true } ? MaxGrade : Grade;

        public bool IsAcquirable => Grade == 0 && CanPay;
        public bool IsUpgradable => Grade >= 1 && Grade < MaxGrade && CanPay;

        private bool CanPay => PieceCount >= UpgradePieceCount && DataManager.User.GetMoneyQuantity((EMoneyType)LevelUpPriceType) >= LevelUpPriceValue;
    }

    public sealed class Manager : DataManagerImplBase<ServerDataDef, CustomDataDef>
    {
        public bool IsNewCharacter => DataManager.Inventory.IsNewTag(InventoryData.ENewTagType.kCharacter);

        public bool IsAvailableCharacter(int characterID) => CustomData.AvailableCharacterIDs.Value.Contains(characterID);

        /// <summary>Returns a copy, which the caller may change.</summary>
        public CharacterDataContainer? GetCurrentCharacter() =>
            ServerData.CurrentCharacterID == 0 ? null : GetLocalCharacterData(ServerData.CurrentCharacterID)?.Copy();

        public CharacterDataContainer? GetLocalCharacterData(int characterID) => CustomData.Characters.Value.Find(own => own.Characterid == characterID);

        public CharacterDataContainer GetPreviewCharacter(int characterID)
        {
            var previews = CustomData.PreviewCharacters.Value;
            var preview = previews.Find(other => other.Characterid == characterID);
            if (preview == null)
                previews.Add(preview = new CharacterDataContainer { Characterid = characterID });
            return preview;
        }

        public void UnsetPreviewCharacters() => CustomData.PreviewCharacters.Value.Clear();

        public void ReplaceCharacterData(CharacterDataContainer characterData) =>
            CustomData.Characters.Value.ReplaceFirst(own => own.Characterid == characterData.Characterid, characterData);

        public void UpdateBalloonSlots(int characterID, IEnumerable<int> balloonIdentifiers) =>
            GetLocalCharacterData(characterID)?.BalloonIDs = [.. balloonIdentifiers];

        /// <summary>If the character belongs to the partner in the party, it stays marked as the partner's.</summary>
        public void AddOtherCharacter(string key, CharacterDataContainer characterData)
        {
            characterData.IsTeammate |= GetOtherCharacter(key)?.IsTeammate == true;
            CustomData.OtherCharacters.Value[key] = characterData;
            CustomData.OtherCharacters.Renotify();
        }

        /// <summary>Does nothing for the partner in the party.</summary>
        public void RemoveOtherCharacter(string key)
        {
            if (GetOtherCharacter(key) is { IsTeammate: false } && CustomData.OtherCharacters.Value.Remove(key))
                CustomData.OtherCharacters.Renotify();
        }

        public string GetLocalCharacterKey() => DataManager.User.ServerData.LoginID;

        public CharacterDataContainer? GetOtherCharacter(string? key) =>
            string.IsNullOrEmpty(key) ? null : CustomData.OtherCharacters.Value.GetValueOrDefault(key);

        /// <summary>Returns the ids of the characters that wear the item.</summary>
        public List<int> GetEquippedCharacterId(int itemId) =>
            [.. CustomData.Characters.Value.Where(own => own.IsEquiped(itemId)).Select(own => own.Characterid)];

        /// <summary>Usable characters come first, then owned ones from the highest grade down, then the order of the table.</summary>
        public void SortCharacterIdList(List<int> idList)
        {
            idList.Sort((a, b) => Rank(a).CompareTo(Rank(b)));

            (bool, bool, int, int) Rank(int id) =>
                (!IsAvailableCharacter(id), GetLocalCharacterData(id) == null, -GetCharacterGrade(id), GetCharacterOrder(id));
        }

        public int GetCharacterGrade(int characterId) => GetLocalCharacterData(characterId)?.CharacterGrade ?? 0;

        public int GetCharacterOrder(int characterId) => CharacterTable.GetTableRow(characterId)?.Order ?? int.MaxValue;

        public bool IsInVersionCharacter(int characterId) =>
            CharacterTable.GetTableRow(characterId) is { } row && DataManager.Version.IsReleased(row.ContentsVersion);

        /// <summary>Returns null for a character that isn't in the tables.</summary>
        public CharacterInfo? GetCharacterInfo(int characterId)
        {
            if (CharacterTable.GetTableRow(characterId) is not { } row || ConfigCharacterGradeTable.GetTableRow(characterId) is not { } growth)
                return null;
            var pieces = DataManager.Inventory.GetCharacterPieceInfo(row.CharacterPieceId);
            var grade = pieces?.CharacterGrade ?? 0;
            var info = Describe(characterId, row.CharacterPieceId) with { Grade = grade, MaxGrade = growth.MaxLevel, PieceCount = pieces?.Count ?? 0 };
            return grade >= growth.MaxLevel ? info : info with
            {
                UpgradePieceCount = growth.GetNextLevelNeedPieceCount(grade),
                LevelUpPriceType = growth.LevelupPriceType,
                LevelUpPriceValue = growth.GetPrice(grade),
            };
        }

        public CharacterInfo? GetNPCInfo(int npcId) => NPCsTable.GetTableRow(npcId) is { } row ? Describe(npcId, row.CharacterPieceId) : null;

        private CharacterInfo Describe(int id, int pieceId)
        {
            var own = GetLocalCharacterData(id);
            return new CharacterInfo { Id = id, PieceId = pieceId, ColorID = own?.ColorID ?? 0, BalloonSlots = [.. own?.BalloonIDs ?? []] };
        }

        internal static class Callbacks
        {
            public static void AddMyCharacter(PbCharacter character)
            {
                var held = DataManager.Characters.CustomData;
                held.Characters.Value.Add(new CharacterDataContainer(character));
                held.AvailableCharacterIDs.Value.Add(character.char_id);
                held.NewMarkCharacters.Value.Add(character.char_id);
            }
        }
    }
}
