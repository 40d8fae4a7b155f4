/*
 * Turns ids and names from the game's tables into pictures, by building a resource path and
 * passing it to Load. Some methods append the id or name to a folder constant, while others look
 * up a table row that holds the path or the file name. LoadItemSprite is the general entry for
 * items: it picks one of the other loaders by the item's Type1, and for a skill piece it passes
 * Type2 as the skill's id. Sprites go through the private LoadSprite, and methods that promise a
 * picture add IconMask as the fallback. CreateBalloonUI and CreateFootholdUI differ, as they build
 * scene objects.
 */
using Kiv.Engine.Drawing;
using Kiv.Tables;
using Kiv.Tables.Characters;
using Kiv.Tables.Chat;
using Kiv.Tables.Economy.Rankings;
using Kiv.Tables.Items;
using Kiv.Tables.Match;
using Kiv.Tables.Monster;
using Kiv.Tables.Paths;
using Kiv.Tables.Skills;

namespace Kiv.Client.Widgets;

/// <summary>
/// Loads the pictures of items, skills, characters, pets, maps and modes by their ids. If a picture is missing, the result is null, or the
/// question mark where the method says so.
/// </summary>
public static class UIResourceWrapper
{
    public const int DEFAULT_BALLOON_ID = 0, DEFAULT_FOOTHOLD_ID = 0;

    /// <summary>
    /// The folder constants end with a slash, because file names are appended to them directly.
    /// </summary>
    public const string CommonImagsPath = "UI/Commons/Unclassified/image/slice/";
    public const string ProfileImagesPath = "UI/Commons/ProfileImages/image/slice/";
    public const string CharacterImagePath = "UI/Commons/Characters/image/slice/";
    public const string PetImagePath = "UI/Commons/Pets/image/slice/";
    public const string ClassMedalSpritePath = "UI/Commons/ClassMedal/image/slice/";
    public const string SkillSpritePath = "UI/Icons/Skills/image/slice/";
    public const string ShopItemSpritePath = "UI/Icons/ShopItems/image/slice/";
    public const string EquipmentSpritePath = "UI/Icons/Equipments/image/slice/";
    public const string CoreSpritePath = "UI/Icons/Core/image/slice/";
    public const string CharacterPieceSpritePath = "UI/Icons/CharacterPieces/image/slice/";
    public const string PetPieceSpritePath = "UI/Icons/PetPieces/image/slice/";
    public const string MailImagePath = "UI/JOVScenes/Mail/image/slice/";
    public const string SkillDescriptionImagePath = "UI/JOVScenes/DetailedSkill/image/background/";
    public const string QuestImagePath = "UI/JOVScenes/Quest/";
    public const string BoxImagePath = "UI/JOVScenes/BoxManagement/image/slice/";
    public const string GameModeIconPath = "UI/JOVScenes/Ingame/image/slice/";
    /// <summary>
    /// An alias, so moving the game mode icons moves these character icons as well.
    /// </summary>
    public const string InGameSimpleCharacterIconPath = GameModeIconPath;
    public const string ChapterImagePath = "MonsterMode/UI/Lobby/image/slice/";

    /// <summary>
    /// LoadSkillSlotSprite loads the picture of this id straight from the skill folder, without a
    /// table row and without the question mark as a fallback. Other ids get their path from
    /// SkillDescriptionTable.
    /// </summary>
    private const int RandomSkill = 100;
    /// <summary>
    /// Values of Type2 that LoadMonsterItemSprite treats specially. They have this meaning only for
    /// items whose Type1 is kMMItem.
    /// </summary>
    private const int MonsterEquipment = 1, MonsterKey = 3;

    /// <summary>The question mark, which stands for unknown things.</summary>
    public static Sprite? IconMask => LoadSprite(SkillSpritePath + "icon_mask");

    public static Texture? UnknownProfileTexture => Load<Texture>(ProfileImagesPath + "default_user_unknown");

    public static Texture? NoSelfUploadedProfileTexture => Load<Texture>(ProfileImagesPath + "profile_image_userregist");

    public static T? Load<T>(string? path) where T : class => JOVResources.Load<T>(path);

    // ---- Items

    public static Sprite? LoadItemSprite(int id) => ItemTable.Get()?.GetIconItem(id) is not { } item ? null : (EItemType1)item.Type1 switch
    {
        EItemType1.kEquip or EItemType1.kEmoticon => LoadEquipmentSprite(item.ID),
        EItemType1.kSkillTicket => LoadSkillSlotSprite(item.ID),
        EItemType1.kBoost or EItemType1.kMoney or EItemType1.kMegaphone or EItemType1.kSocialItem or EItemType1.kTreasureIslandDice
            or EItemType1.kBubblePass or EItemType1.kGachaTicket or EItemType1.kBingoTicket => LoadCommonSprite(item.ID),
        EItemType1.kCore => LoadCoreSprite(item.ID),
        EItemType1.kSkillPiece => LoadSkillSlotSprite(item.Type2),
        EItemType1.kCharacterPiece => LoadCharacterPieceSprite(item.ID),
        EItemType1.kPetPiece => LoadPetPieceSprite(item.ID),
        EItemType1.kPetFood => LoadCommonSprite("icon_pet_food"),
        EItemType1.kMMItem => LoadMonsterItemSprite(item),
        _ => IconMask,
    };

    /// <summary>
    /// LoadItemSprite uses this for emoticon items as well as equipment, so pictures of both are in
    /// this folder.
    /// </summary>
    public static Sprite? LoadEquipmentSprite(int itemId) => LoadSprite(EquipmentSpritePath + itemId);

    /// <summary>
    /// The id is appended without padding: 7 loads the file "7", not "007".
    /// </summary>
    public static Sprite? LoadCommonSprite(int id) => LoadSprite(CommonImagsPath + id);

    public static Sprite? LoadCommonSprite(string name) => LoadSprite(CommonImagsPath + name);

    public static Sprite? LoadCoreSprite(int id) => LoadSprite(CoreSpritePath + id);

    public static Sprite? LoadCharacterPieceSprite(int id) => LoadSprite(CharacterPieceSpritePath + id);

    public static Sprite? LoadPetPieceSprite(int id) => LoadSprite(PetPieceSpritePath + id);

    /// <summary>
    /// The id is that of a row in the emoji table, which is searched from the start. The picture is
    /// frame 1 of the emoji. The result is null if the table or the row is missing.
    /// </summary>
    public static Sprite? LoadEmoticonSprite(int id) =>
        ChatBubbleEmojisTable.Get()?.Rows.FirstOrDefault(row => row.ID == id) is { } row ? LoadSprite(Emoji.Of(row).GetFramePath(1)) : null;

    /// <summary>
    /// The file name ends with the grade's letter in lower case, so "S" gives "inven_item_bg_s". A
    /// grade without a letter uses "n". The invariant culture keeps the name the same in every
    /// language of the device.
    /// </summary>
    public static Sprite? LoadItemGradeBg(EItemGrade grade) =>
        LoadCommonSprite("inven_item_bg_" + (grade.Letter() is { Length: > 0 } letter ? letter.ToLowerInvariant() : "n"));

    /// <summary>
    /// The inventory maps the gacha type to a ticket's item id, and the picture is then found by
    /// that id.
    /// </summary>
    public static Sprite? LoadGachaTicketIcon(ShopGachaType gachaType) => LoadCommonSprite(DataManager.Inventory.GetGachaTicketId(gachaType));

    /// <summary>
    /// The id is padded to at least three digits: 7 becomes "007", while 1234 stays "1234".
    /// </summary>
    public static Sprite? LoadShopIcon(int id) => LoadSprite($"{ShopItemSpritePath}{id:000}") ?? IconMask;

    /// <summary>
    /// The folder is the same as for LoadShopIcon, but the file name has a prefix: 12 gives
    /// "shop_item_superskill_012".
    /// </summary>
    public static Sprite? LoadBepTicket(int id) => LoadSprite($"{ShopItemSpritePath}shop_item_superskill_{id:000}") ?? IconMask;

    /// <summary>
    /// A name that isn't a full path is looked up in the folder of character pictures.
    /// </summary>
    public static Sprite? LoadBoxManagmentSprite(string name, bool isFullPath) => LoadSprite(isFullPath ? name : CharacterImagePath + name);

    // ---- Skills

    public static Sprite? LoadSkillSlotSprite(int skillId) => skillId == RandomSkill ? LoadSprite(SkillSpritePath + skillId)
        : LoadSprite(SkillDescriptionTable.GetTableRow(skillId)?.IconResource) ?? IconMask;

    /// <summary>
    /// An unknown id passes a null path to Load. The question mark appears whenever no sprite comes
    /// back, whether the row, the path or the file is missing.
    /// </summary>
    public static Sprite? LoadCancelSkillSlotSprite(int skillId) =>
        LoadSprite(SkillDescriptionTable.GetTableRow(skillId)?.CancelButtonIconResourcePath) ?? IconMask;

    /// <summary>
    /// Pet skills have their own table, so an id from SkillDescriptionTable must not be passed
    /// here.
    /// </summary>
    public static Sprite? LoadPetSkillSlotSprite(int skillId) => LoadSprite(PetSkillDescriptionTable.GetTableRow(skillId)?.IconResource) ?? IconMask;

    public static Texture? LoadSkillDescriptionImage(string name) => Load<Texture>(SkillDescriptionImagePath + name);

    /// <summary>
    /// Both kinds of pass share one icon. Null means that there is no icon for the status, so
    /// callers must handle it.
    /// </summary>
    public static Sprite? LoadFreePassIcon(InventoryData.EGameItemFreePassStatus status) => status switch
    {
        InventoryData.EGameItemFreePassStatus.kByHotTime => LoadCommonSprite("icon_skill_hottime"),
        InventoryData.EGameItemFreePassStatus.kByPremiumPlusPass or InventoryData.EGameItemFreePassStatus.kByFreePassTicket =>
            LoadCommonSprite("icon_skill_bubblepass"),
        _ => null,
    };

    public static void GetSkillLevelDispAndLoadBgSprite(int skillId, int skillLevel, bool isInRotation, out string skillLevelDisp, out Sprite? bgSprite)
    {
        // One call supplies both the level's text and the background's path, so the two belong to
        // the same level. Only the path still has to be loaded.
        ConfigSkillLevelExtension.TryGetSkillLevelDispAndLevelBgSprite(skillId, skillLevel, isInRotation, out skillLevelDisp, out var path);
        bgSprite = LoadSprite(path);
    }

    // ---- Characters and pets

    public static Sprite? LoadCharacterSlotSprite(string? name) => name == null ? null : LoadSprite(CharacterImagePath + name);

    /// <summary>
    /// NPCs are the second choice: their table is read if the id has no character row or that row
    /// has no SlotImage. If neither gives a name, LoadCharacterSlotSprite returns null without
    /// loading.
    /// </summary>
    public static Sprite? LoadCharacterSprite(int characterId) =>
        LoadCharacterSlotSprite(CharacterTable.GetTableRow(characterId)?.SlotImage ?? NPCsTable.GetTableRow(characterId)?.SlotImage);

    /// <summary>
    /// The file is named after the row's Name, not its SlotImage: a Name of "abc" gives
    /// "ingame_top_abc".
    /// </summary>
    public static Sprite? LoadIngameSimpleCharacterIcon(int characterID) =>
        CharacterTable.GetTableRow(characterID) is { } row ? LoadSprite($"{InGameSimpleCharacterIconPath}ingame_top_{row.Name}") : null;

    public static Sprite? LoadItemSlotCharacterTag(string characterName) => LoadSprite($"{CharacterImagePath}common_item_tag_{characterName}");

    public static Sprite? LoadPetSlotSprite(string fileName) => LoadSprite(PetImagePath + fileName);

    /// <summary>
    /// LoadPetSlotSprite expects a file name, and this finds it by the pet's id.
    /// </summary>
    public static Sprite? LoadPetSprite(int petID) => PetTable.GetTableRow(petID) is { } row ? LoadPetSlotSprite(row.SlotImage) : null;

    /// <param name="pieceNo">The number of the eggshell's piece, from 1 to 3.</param>
    public static Sprite? LoadPetEggSprite(int petId, int pieceNo) =>
        pieceNo is >= 1 and <= 3 && PetTable.GetTableRow(petId) is { } row ? LoadSprite($"UI/JOVScenes/Pet/image/slice/{row.EggImage}{pieceNo}") : null;

    public static SceneObject CreateBalloonUI(IEnumerable<int>? balloonIdentifiers) => MultiBalloonUIComponent.CreateInstance(balloonIdentifiers).Object;

    /// <summary>The caller owns the object and must position it.</summary>
    public static SceneObject? CreateFootholdUI(int itemID)
    {
        // Create is called only for a template that exists, which is what the null-forgiving
        // operator below relies on.
        if (ResourcePathDecorationUIsTable.GetTableRow(itemID) is not { } row || !UiTemplates.Current.Exists(row.ResPath))
            return null;
        var foothold = UiTemplates.Current.Create(row.ResPath)!;
        foothold.SetLayerBelow(Layers.Ui);
        // Each renderer has its own sorting layer, so setting the parent's layer isn't enough.
        // Inactive renderers are included because they may be switched on later.
        foreach (var renderer in foothold.FindAll<Renderer>(includeInactive: true))
            renderer.SortingLayer = Layers.Ui;
        return foothold;
    }

    // ---- Players, mail, maps and modes

    public static Texture? LoadDefaultProfileImage() => Load<Texture>(ProfileImagesPath + "default_user_texture");

    /// <summary>
    /// Padded like the shop icons: medal 5 loads "005".
    /// </summary>
    public static Sprite? LoadClassSprite(int id) => LoadSprite($"{ClassMedalSpritePath}{id:000}") ?? IconMask;

    /// <summary>
    /// Unlike the class medals, a missing mark gives null and not the question mark.
    /// </summary>
    public static Sprite? LoadLadderSprite(int id) => LoadSprite(LadderTable.GetTableRow(id)?.MarkImage);

    public static Sprite? LoadPackageItemBox() => LoadSprite(MailImagePath + "mail_icon_reward");

    public static Sprite? LoadSystemIconSprite() => LoadSprite(MailImagePath + "mail_icon_system");

    public static Sprite? LoadSystemRewardIconSprite() => LoadSprite(MailImagePath + "mail_icon_systemreward");

    /// <summary>
    /// The check for null matters: joining null to the folder would give the path of the folder
    /// itself.
    /// </summary>
    public static Sprite? LoadChapterSprite(string? name) => name == null ? null : LoadSprite(ChapterImagePath + name);

    public static Sprite? LoadMapSprite(int mapId) => LoadSprite(MapsTable.GetTableRow(mapId)?.ThumbnailPath);

    /// <summary>Returns null if custom matches of this mode don't offer the map.</summary>
    public static Sprite? LoadCustomMapSprite(GameMode mode, int mapId) => LoadSprite(CustomConfigTableExtension.GetData((int)mode, mapId)?.ThumbnailPath);

    /// <summary>
    /// The switch supplies the end of the name, so GM_CLOVER loads "lock_mandu" and an unlisted
    /// mode loads "lock_normal". The first case is a range of numbers: a mode added between
    /// GM_AI_EASY and GM_AI_HARD_1V1 would get the icon of the AI matches.
    /// </summary>
    public static Sprite? LoadGameModeLockIcon(GameMode gameType) => LoadCommonSprite("lock_" + gameType switch
    {
        >= GameMode.GM_AI_EASY and <= GameMode.GM_AI_HARD_1V1 => "aimatch",
        GameMode.GM_STANDARD_1V1 => "onetoone",
        GameMode.GM_STANDARD_CUSTOM or GameMode.GM_CLOVER_CUSTOM or GameMode.GM_FLAG_CUSTOM or GameMode.GM_ZOREVURO_CUSTOM
            or GameMode.GM_SURVIVAL_INDIV_CUSTOM or GameMode.GM_SURVIVAL_TEAM_CUSTOM => "custommatch",
        GameMode.GM_STANDARD_LADDER => "laddermatch",
        GameMode.GM_CLOVER => "mandu",
        GameMode.GM_ZOREVURO or GameMode.GM_ZOREVURO_COOP => "spout",
        GameMode.GM_WORM => "arcade",
        GameMode.GM_FLAG => "delivery",
        GameMode.GM_SURVIVAL_INDIV => "survival_individual",
        GameMode.GM_SURVIVAL_TEAM => "survival",
        _ => "normal",
    });

    /// <summary>
    /// Fixes the type to Sprite, so that a path is never loaded as a Texture by the methods that
    /// return sprites.
    /// </summary>
    private static Sprite? LoadSprite(string? path) => Load<Sprite>(path);

    /// <summary>
    /// Equipment takes its path from MMPartsTable, trimmed of spaces around it; without a row the
    /// path is null. Keys all show the icon of the Monster Mode ticket, whatever their own id.
    /// Other items are found by id among the common pictures.
    /// </summary>
    private static Sprite? LoadMonsterItemSprite(ItemTable.ItemData item) => item.Type2 switch
    {
        MonsterEquipment => LoadSprite(MMPartsTable.GetTableRow(item.ID)?.IconResourcePath.Trim()),
        MonsterKey => LoadCommonSprite(EMoneyType.kMMTicket.ToItemID()),
        _ => LoadCommonSprite(item.ID),
    };
}
