using Kiv.Client.Figures;
using Kiv.Client.Widgets;
using Kiv.Tables.Characters;
using Kiv.Tables.Chat;
using Kiv.Tables.Items;
using static Kiv.Client.Figures.JOVMeshCharacter;
using static Kiv.Tables.Items.ItemTableEnums.ItemType3.EPartsEquipRegion;

namespace Kiv.Client.Shops;

/// <summary>
/// The character that wears the goods, with the player's profile beside it: a holder of <c>UI/Shops/preview</c>. The character walks around
/// from time to time. If they wear a trail, or try on something for the back, they walk at once.
/// </summary>
public sealed class ProxyData_ShopPreview : ProxyData, IUpdate
{
    /// <summary>The setting for previews of costumes. Other goods have their own one.</summary>
    public const string CostumePictureSide = "Preview:CostumePreview_RenderTextureSize";

    private const float WALKING_AROUND_UPDATE_INTERVAL_IN_SEC = 15;
    private const int WALKING_AROUND_LOOP_COUNT = 3;

    public readonly CommonProxySets.CharacterSlotSet Slot = new();
    public readonly BoolField ActiveCharacterNotAcquired = new(), TakesOwnColour = new(), ActiveCostumePoint = new(), CostumPointTooltipActive = new(),
        ActiveProfile = new();
    public readonly TextureField ProfileImage = new();
    public readonly AnimatedImageField ProfileFrameImage = new();
    public readonly StringField ProfileNickname = new(), CostumPointString = new(), PreviewCostumPointString = new(),
        CostumeCountS = new(), CostumeCountA = new(), CostumeCountB = new(), CostumeCountC = new(), CostumeCountD = new();
    public readonly ButtonField CostumPointTooltipButton = new();
    public readonly EventField OnEventShowEmoticonMe = new(), OnEventShowAutoEmoji = new();

    private float _timeToDecide = WALKING_AROUND_UPDATE_INTERVAL_IN_SEC;
    private bool _isSwiped, _mustWalk;

    public CharacterWalkerComponent Walker { get; set; } = null!;
    public EmojiBalloonController Balloon { get; set; } = null!;

    /// <summary>False where only a frame for the profile picture needs the profile.</summary>
    public bool AlwaysShowsProfile { get; set; } = true;

    /// <summary>False if the character walks only to show a trail.</summary>
    public bool Strolls { get; set; } = true;

    public CharacterDecoration Decoration => field ??= new CharacterDecoration(Slot) { PictureSideKey = "Preview:Shop_RenderTextureSize" };

    /// <summary>The ids of the items that the character is wearing.</summary>
    public IReadOnlyList<int> Items { get; private set; } = [];

    /// <summary>
    /// Shows a character that wears only these items. If an item is made for one character, that character is shown.
    /// </summary>
    /// <param name="characterId">The character to show; 0 for the player's current one.</param>
    /// <param name="keeps">
    /// Which clothes of the player's own outfit the character also wears, where these items leave room. Null for none, but for all of them if
    /// an emoji is shown.
    /// </param>
    public void Show(int characterId, IEnumerable<int> itemIds, Predicate<int>? keeps = null)
    {
        var items = itemIds.Select(ItemTable.GetTableRow).OfType<ItemTable.ItemData>().ToList();
        int[] wearers = [.. items.Select(item => item.GetDedicatedCharacterID() ?? 0), characterId, DataManager.Characters.ServerData.CurrentCharacterID];
        var wearer = Array.Find(wearers, id => id != 0);
        items.RemoveAll(item => item.GetDedicatedCharacterID() is not (null or 0) and var id && id != wearer);
        var isOwned = DataManager.Characters.IsAvailableCharacter(wearer);
        var color = isOwned ? TeamColorHelper.GetOwnerColorIndex(DataManager.Characters.GetCharacterInfo(wearer)) : (int?)null;
        Items = items.ConvertAll(item => item.ID);
        Balloon.Hide();
        var (own, showsEmoji) = (DataManager.Characters.GetLocalCharacterData(wearer), items.Exists(static item => item.Type1 == (int)EItemType1.kEmoticon));
        if (showsEmoji)
            Stand();
        var parts = Items.Concat((own?.PartIDs ?? []).Where(Keeps))
            .DistinctBy(static id => ItemTable.GetTableRow(id) is { } item && item.IsPartsItem() ? item.Type3 : 0).ToList();
        List<int> balloons = [.. items.Where(item => item.CheckBalloonItem()).Select(item => item.ID)];
        // A bubble that the character keeps takes turns with the others that they own.
        Decoration.Show(wearer, parts, balloons.Count > 0 ? balloons : own?.BalloonIDs.Any(Keeps) == true ? own.BalloonIDs : null, teamColor: color);
        ActiveCharacterNotAcquired.Value = !isOwned;
        // The pictures of hoods, suits and some hats show another colour.
        TakesOwnColour.Value = isOwned && items.Exists(static item => item.IsPartsItem()
            && (item.Type3 is (int)kHead or (int)kBody || CharacterPartTable.GetTableRow(item.ID)?.TakesTeam == true));
        _mustWalk = parts.Exists(id => CharacterPartTable.GetTableRow(id)?.IsAfterImageEffect == true)
            || items.Exists(static item => item.IsPartsItem() && item.Type3 == (int)kBodyRear);
        Slot.CharacterAnc.OnUIComponentEvent = info => _isSwiped = info is MeshUIInputter.EventInfo { Trigger: not MeshUIInputter.TriggerType.kEndDrag };
        ShowProfile(items.FindLast(item => item.Type1 == (int)EItemType1.kProfileBorder)?.ID);
        items.ForEach(PlayEmoji);

        bool Keeps(int id) => keeps?.Invoke(id) ?? showsEmoji;
    }

    /// <param name="gain">The points that the goods would add to the player's own points.</param>
    public void ShowCostumePoint(int gain)
    {
        ActiveCostumePoint.Value = true;
        CostumPointString.Value = $"{DataManager.User.ServerData.CostumePointTotal.Value}";
        PreviewCostumPointString.Value = gain > 0 ? $"+ {gain}" : "0";
        CostumPointTooltipButton.OnPointerHold = () => CostumPointTooltipActive.Value = true;
        CostumPointTooltipButton.OnPointerRelease = () => CostumPointTooltipActive.Value = false;
        foreach (var (index, count) in new[] { CostumeCountD, CostumeCountC, CostumeCountB, CostumeCountA, CostumeCountS }.Index())
            count.Value = I18N.Format("COMMON:WORD_COUNT", DataManager.Inventory.CustomData.CostumeCountByGrade.Value.GetValueOrDefault((EItemGrade)index + 1));
    }

    public void Update()
    {
        if (Decoration.GetCharacter() is not { MeshAnimatorState: EState.kStand or EState.kWalk } figure)
            return;
        if ((_timeToDecide -= Host.Clock.Delta) < 0)
        {
            _timeToDecide = WALKING_AROUND_UPDATE_INTERVAL_IN_SEC;
            _mustWalk = _mustWalk || (Strolls && GlobalRandom.Source.Next(2) == 0);
        }

        if (_isSwiped)
            Stand();
        else if (_mustWalk && !Walker.IsWalking)
            Walker.LetCircularWalking(figure, WALKING_AROUND_LOOP_COUNT);
        _mustWalk = false;
    }

    /// <summary>The character stands until the player has dragged them.</summary>
    public void StandStill() => _isSwiped = true;

    protected override void OnDestroy() => Decoration.Destroy();

    private void Stand() => Walker.LetBackToStartingPositionImmediately();

    private void ShowProfile(int? border)
    {
        ActiveProfile.Value = AlwaysShowsProfile || border != null;
        ProfileImage.Value = KivUIs.Instance.FindProxyBySlotType<ProxyData_TopUserInfo>(UISlotType.kGlobal_TopUserInfo)?.ProfileImage.Value ?? ProfileImage;
        ProfileFrameImage.Identifier = border ?? DataManager.User.ServerData.ProfileBorderImageIndex.Value;
        ProfileNickname.Value = DataManager.User.ServerData.Nickname.Value;
    }

    private void PlayEmoji(ItemTable.ItemData item)
    {
        const EmojiBalloonController.BalloonDirection side = EmojiBalloonController.BalloonDirection.kNoDirection;
        var emoticon = InventoryData.EmoticonItemInfo.FindEmoji(item.ID);
        var auto = AutoEmojiTable.GetTableRow(item.ID);
        if (emoticon != null)
            OnEventShowEmoticonMe.Invoke(side, emoticon.CharacterID, emoticon.EmojiID, true);
        else if (auto != null)
            OnEventShowAutoEmoji.Invoke(side, 0, item.ID, true);
        if (!Enum.TryParse<EState>(emoticon?.AnimationState ?? auto?.AnimationState, ignoreCase: true, out var state))
            return;
        Decoration.SetDefaultAnimation(EState.kStand);
        Decoration.PlayAnimation(state);
    }
}
