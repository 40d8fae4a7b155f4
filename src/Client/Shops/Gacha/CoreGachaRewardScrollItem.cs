using System.Numerics;
using Kiv.Client.Widgets;
using Kiv.Engine.Drawing;
using Kiv.Tables.Items;

namespace Kiv.Client.Shops;

public sealed class CoreGachaRewardScrollItemData : JOVScrollItemData
{
    private readonly Action _onOpened;

    public CoreGachaRewardScrollItemData(InventoryData.GachaResultItem item, ShopGachaType type, Action onOpened)
    {
        (Item, _onOpened) = (item, onOpened);
        var isNormal = type == ShopGachaType.SGT_NORMAL_GACHA;
        Look = isNormal ? "normal" : type == ShopGachaType.SGT_SPECIAL_GACHA ? "special" : ItemTable.GetItemType(Drawn.ItemID) switch
        {
            EItemType1.kCore => "core",
            EItemType1.kSkillPiece => "skill",
            EItemType1.kCharacterPiece => "character",
            EItemType1.kPetPiece or EItemType1.kPetFood => "pet",
            _ => "normal",
        };
    }

    public InventoryData.GachaResultItem Item { get; }

    /// <summary>The name of the capsule's picture.</summary>
    public string Look { get; set; }

    public bool IsOpen { get; set; }

    /// <summary>True for the only capsule of a draw, which is shown larger.</summary>
    public bool IsAlone { get; init; }

    /// <summary>True for draws that use all tickets. The prize then has no marks.</summary>
    public bool IsAllUse { get; init; }

    /// <summary>True if the capsule opens by itself when it first becomes visible.</summary>
    public bool PopsOpen { get; set; }

    /// <summary>Returns the pieces of an item that decide whether the prize can be unlocked or improved.</summary>
    public required Func<int, PieceProgress?> ProgressOf { get; init; }

    public bool IsPetFood => Item.OriginalItemID != 0;

    /// <summary>The item that was drawn, before any conversion to pet food or coins.</summary>
    public ItemCount Drawn => IsPetFood ? new(Item.OriginalItemID, Item.OriginalItemCount) : new(Item.ItemID, Item.Count);

    public Sprite? LoadShell(string half = "") => JOVResources.Load<Sprite>($"UI/Shops/capsule_{Look}{half}");

    public void Open()
    {
        if (IsOpen)
            return;
        IsOpen = true;
        _onOpened();
    }
}

/// <summary>A capsule. It opens when the player clicks it, presses a key, or moves the pressed pointer over it.</summary>
public sealed class CoreGachaRewardScrollItem : JOVScrollItem<CoreGachaRewardScrollItemData>, IUpdate
{
    private bool _showsOpen;

    public JOVButtonEx Capsule = null!;
    public JOVImage Top = null!, Bottom = null!, StateTag = null!;
    public JOVText ItemName = null!, CoreCount = null!, StateText = null!, PetFoodCountText = null!;
    public JOVGameControlHolder IconControl = null!;
    public SceneObject Effect = null!;

    private JOVAnimatorControl Animator => Object.Get<JOVAnimatorControl>()!;

    public override void Init()
    {
        Capsule.Clicked += Open;
        Capsule.OnPointerDownHandler = Open;
        Capsule.OnPointerReleaseHandler = SharedTooltip.CloseTooltip;
        Capsule.OnPointerHoldHandler = () =>
        {
            if (Data is { IsOpen: true })
                SharedTooltip.OpenItemTooltip(Data.Drawn.ItemID, Data.Drawn.Count);
        };
        Capsule.OnPointerEnterHandler = () =>
        {
            if (Host.Input.Touches.Count > 0)
                Open();
        };
    }

    public void Update()
    {
        if (Data is not { IsOpen: true } || _showsOpen)
            return;
        _showsOpen = true;
        Animator.Play("Open");
    }

    protected override void Show(CoreGachaRewardScrollItemData capsule)
    {
        var (id, count) = capsule.Drawn;
        Capsule.Object.Transform.Scale = new Vector3(capsule.IsAlone ? 1.4f : 1);
        (Top.Sprite, Bottom.Sprite) = (capsule.LoadShell("_top"), capsule.LoadShell("_bottom"));
        ItemName.Text = I18N.Get(ItemTable.GetTableRow(id)?.Name ?? "");
        CoreCount.Text = I18N.Format("COMMON:WORD_COUNT", Math.Max(1, count));
        IconControl.ClearedIcon().SetItem(id, 0, showIconOnly: true);

        var pieces = capsule.ProgressOf(id);
        Effect.ActiveSelf = !capsule.IsAllUse && pieces is { IsEnough: true };
        StateTag.Object.ActiveSelf = Effect.ActiveSelf && !capsule.IsPetFood;
        StateText.Text = I18N.Get(pieces?.Level == 0 ? "GACHA:WORD_ACQUIRABLE" : "GACHA:WORD_UPGRADABLE");
        var instead = ItemTable.GetItemType(capsule.Item.ItemID) == EItemType1.kMoney ? "PET:MSG_COINS_INSTEAD" : "PET:MSG_PET_FOOD_INSTEAD";
        PetFoodCountText.Text = capsule.IsPetFood ? I18N.Format(instead, capsule.Item.Count) : "";
        _showsOpen = capsule.IsOpen;
        Animator.Play(capsule.PopsOpen ? $"Pop{GlobalRandom.Source.Next(1, 5)}" : _showsOpen ? "Shown" : "Closed");
        capsule.PopsOpen = false;
    }

    private void Open()
    {
        if (Data.IsOpen)
            return;
        SoundClipController.Instance.PlayFXClip("open_core_gacha_result");
        Data.Open();
    }
}
