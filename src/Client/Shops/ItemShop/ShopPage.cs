using Kiv.Client.Widgets;
using Kiv.Tables;
using Kiv.Tables.Characters;
using Kiv.Tables.Economy.Shops;
using ECategory = Kiv.Tables.Economy.Shops.ShopTableEnums.ECategory;

namespace Kiv.Client.Shops;

/// <summary>The tabs of the shop, in their order.</summary>
public enum EShopCategory { kRecommend, kPackage, kSet, kCostume, kDecoration, kEtc, kPiece, kMoney }

/// <summary>A page in a tab of the shop, with the rows of the shop's table that it lists.</summary>
public sealed record ShopPage(string NameKey, ECategory Category, int SubCategory = 0)
{
    /// <summary>The number of the page with gems. It lists products of the store and no rows of the table.</summary>
    public const int Gems = -1;

    /// <summary>Whether the page lists only goods for one character.</summary>
    public bool IsFiltered =>
        Category is ECategory.kSet or ECategory.kCostume || (Category, SubCategory) is (ECategory.kDecoration, < 4) or (ECategory.kBenefit, 1);

    /// <summary>The kinds of money that the top bar shows above this page.</summary>
    public EMoneyType[] Moneys => Category == ECategory.kPiece
        ? [EMoneyType.kCharacterPowder, EMoneyType.kSuperSkillPowder, EMoneyType.kCorePowder, EMoneyType.kPetPowder]
        : [EMoneyType.kVirir, EMoneyType.kCash, EMoneyType.kDiamond];

    public static ShopPage[] Of(EShopCategory tab) => tab switch
    {
        EShopCategory.kSet => [new("SHOP:CATEGORY_BASIC", ECategory.kSet)],
        EShopCategory.kCostume => Numbered(number => $"SHOP:CATEGORY2_DRESS_{number}", 2, 5, ECategory.kCostume),
        EShopCategory.kDecoration => Numbered(number => $"SHOP:CATEGORY2_DRESS_{number}", 7, 4, ECategory.kDecoration),
        EShopCategory.kEtc =>
        [
            new("SHOP:CATEGORY_6", ECategory.kGameItem), new("EMOTICON:WORD_EMOTICON", ECategory.kBenefit, 1),
            new("PROFILE:WORD_FRAME", ECategory.kDecoration, 4), new("COMMON:WORD_CONVENIENCE", ECategory.kBenefit),
        ],
        EShopCategory.kPiece => Numbered(number => $"SHOP:CATEGORY9_PIECE{number}", 1, 4, ECategory.kPiece),
        EShopCategory.kMoney => [new("COMMON:WORD_CASH", ECategory.kMoney, Gems), new("ITEM:1001", ECategory.kMoney), new("ITEM:1002", ECategory.kMoney, 1)],
        EShopCategory.kPackage => [new("SHOP:CATEGORY_SEASON", ECategory.kPackage)],
        _ => [new("SHOP:TAB_RECOMMEND", ECategory.kRecommend)],
    };

    /// <summary>The tab for a category. Categories without a tab open the packages. No category opens the recommendations.</summary>
    public static EShopCategory ConvertToShopCategory(ECategory category) =>
        Enum.GetValues<EShopCategory>().Skip(1).FirstOrDefault(tab => Of(tab)[0].Category == category, EShopCategory.kPackage);

    public IEnumerable<ShopTable.ShopData> Rows(int characterId) => ShopTable.Get()!.Rows
        .Where(row => row.Category == (int)Category && row.SubCategory == SubCategory)
        .Where(row => !IsFiltered || row.CharacterID == 0 || row.CharacterID == characterId)
        .OrderBy(row => row.Order);

    private static ShopPage[] Numbered(Func<int, string> key, int first, int count, ECategory category) =>
        [.. Enumerable.Range(0, count).Select(index => new ShopPage(key(first + index), category, index))];
}

public sealed class ShopCostumeTabScrollItemData : JOVScrollItemData
{
    public string TabName { get; init; } = "";
    public override object? Subject => TabName;
    public bool IsSelect { get; init; }

    /// <summary>Whether the focus comes here after the player has claimed everything on the page.</summary>
    public bool IsDefault { get; init; }
    public bool HasRedDot { get; init; }
    public Action? TabAction { get; init; }
}

/// <summary>A button for a page of the shop, or for a box in the package shop.</summary>
public sealed class ShopCostumeTabScrollItem : JOVScrollItem<ShopCostumeTabScrollItemData>
{
    public JOVButton TabButton = null!;
    public JOVText TabName = null!;
    public SceneObject EnableObject = null!, RedDot = null!;

    public override void Init() => TabButton.Clicked += () => Data.TabAction?.Invoke();

    protected override void Show(ShopCostumeTabScrollItemData tab)
    {
        TabName.Text = tab.TabName;
        EnableObject.ActiveSelf = TabButton.IsChosen = tab.IsSelect;
        TabButton.IsDefault = tab.IsDefault;
        RedDot.ActiveSelf = tab.HasRedDot;
    }
}

public sealed class ShopCharacterListItemData : JOVScrollItemData
{
    public required CharacterTable.CharacterData CharData { get; init; }
    public required Func<bool> IsSelected { get; init; }
    public Action? SelectedBtn { get; init; }
}

/// <summary>A character in the filter.</summary>
public sealed class ShopCharacterListItem : JOVScrollItem<ShopCharacterListItemData>
{
    public JOVButton ClickButton = null!;
    public JOVImage Portrait = null!;
    public JOVText CharacterName = null!;
    public SceneObject Locked = null!;

    public override void Init() => ClickButton.Clicked += () => Data.SelectedBtn?.Invoke();

    protected override void Show(ShopCharacterListItemData entry)
    {
        Portrait.Sprite = UIResourceWrapper.LoadCharacterSprite(entry.CharData.ID);
        CharacterName.Text = I18N.Get(entry.CharData.DispName);
        ClickButton.IsChosen = entry.IsSelected();
        Locked.ActiveSelf = !DataManager.Characters.IsAvailableCharacter(entry.CharData.ID);
    }
}
