/*
 * Fills two independent parts of a card from data. GoodsPicture.Show sets each image and text
 * anew, so one component can show different goods in turn. GoodsTag.Show picks a label's colour
 * and words, or hides it.
 */
using Kiv.Client.Widgets;
using Kiv.Engine.Drawing;
using Kiv.Tables.Economy.Shops;
using Kiv.Tables.Items;

namespace Kiv.Client.Shops;

/// <summary>The picture of goods on the ground of their category or else of their grade, with small marks: <c>use UI/Shops/Parts/picture</c>.</summary>
public sealed class GoodsPicture : Component
{
    /// <summary>
    /// The index is the grade, and 0 serves goods without a valid one. Grades 1 to 5 also index the
    /// letters "DCBAS", so grade 5 gives "shine" and S. A new grade needs an entry in both.
    /// </summary>
    private static readonly string[] Grounds = ["blue", "leaf", "blue", "pink", "grape", "shine"];

    public JOVImage Ground = null!, Symbol = null!, Wearer = null!;
    public JOVAnimatedImage Icon = null!;
    public JOVText Grade = null!, Count = null!;
    public SceneObject Rays = null!;

    /// <summary>The pictures of a set's other pieces.</summary>
    public JOVImage[] Pieces = [];

    public void Show(ShopTable.ShopData row)
    {
        var look = ShopIconTable.Get()!.GetIcon(row);
        var item = ItemTable.GetTableRow(row.ItemID);
        var pieces = ShopUtil.GetItemIds(row);
        var isGraded = row.Grade > 0 && row.Grade < Grounds.Length;
        var ground = "UI/Kit/picture_" + Grounds[isGraded ? row.Grade : 0];
        // A frame from the icon table takes precedence over the ground of the grade.
        Ground.Sprite = JOVResources.Load<Sprite>(look is { FrameImage: { Length: > 0 } frame } ? frame : ground);
        Grade.Text = isGraded ? $"{"DCBAS"[row.Grade - 1]}" : "";
        Rays.ActiveSelf = row.Grade == (int)EItemGrade.kSGrade;
        Symbol.Sprite = JOVResources.Load<Sprite>(look?.SymbolImage);
        Wearer.Sprite = UIResourceWrapper.LoadCharacterSprite(row.CharacterID);
        // An item that isn't in the table gets no count, because null is not equal to false.
        Count.Text = item?.IsExpirable() == false && row.SaleCount1 > 1 ? I18N.Format("COMMON:WORD_COUNT", row.SaleCount1) : "";
        // Starts at the second piece. Places beyond the end of the set get a null path.
        foreach (var (index, image) in Pieces.Index())
            image.Sprite = JOVResources.Load<Sprite>(pieces.ElementAtOrDefault(index + 1)?.DPImage);

        // Ends the animation of the goods shown before, ahead of the new picture.
        Icon.ResetAnimatiedImage();
        Icon.Sprite = row.DPImage == "" ? UIResourceWrapper.LoadItemSprite(row.ItemID) : JOVResources.Load<Sprite>(row.DPImage);
        if (item?.Type1 == (int)EItemType1.kProfileBorder)
            Icon.LoadThenPlay(item.ID);
    }
}

/// <summary>A small label at the corner of a card: <c>use UI/Shops/Parts/tag</c>.</summary>
public sealed class GoodsTag : Component
{
    public JOVImage Body = null!;
    public JOVText Words = null!;

    /// <param name="text">Replaces the usual text of the label's type.</param>
    public void Show(ETagType type, string text = "")
    {
        // A custom text always gets the look of kSale, whatever the type, so it shows even for a
        // type without a label.
        var (tone, key) = (text == "" ? type : ETagType.kSale) switch
        {
            ETagType.kNew => ("sun", "WIDGET:WORD_NEW"),
            ETagType.kPopular => ("blue", "SHOP:WORD_POPULAR"),
            ETagType.kSale => ("salmon", "SHOP:WORD_DEAL"),
            _ => ("", ""),
        };
        Object.ActiveSelf = key != "";
        if (key != "")
        {
            Body.Sprite = JOVResources.Load<Sprite>("UI/Kit/tag_" + tone);
            Words.Text = text == "" ? I18N.Get(key) : text;
        }
    }
}
