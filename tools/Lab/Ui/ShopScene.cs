/*
 * Shows a sample shop over the lobby, where the chosen offer appears in a detail panel and on the
 * hero. Build makes the offers, gives each one the local function Choose as its callback, and
 * hands them to the list. An OfferItem draws one offer and calls that callback when it is clicked.
 * Choose then marks the offer, redraws the visible cards and updates panel and hero, so all
 * choices take the same path.
 */
using Kiv.Client.Ui.Framework.Binding;
using Kiv.Client.Ui.Framework.Controls;
using Kiv.Client.Ui.Framework.Lists;
using Kiv.Client.Ui.Framework.Texts;
using Kiv.Client.View.Mesh;
using Kiv.Engine.Drawing;
using Kiv.Engine.Scene;
using Kiv.Engine.Ui;
using Kiv.Tables.Texts;
using static Kiv.Tables.Items.ItemTableEnums.ItemType3;

namespace Kiv.Lab.Ui;

public sealed class ProxyData_LabShop : ProxyData
{
    public readonly ToggleGroupField Tabs = new();
    public readonly StringField Coins = new();
    public readonly StringField Gems = new();
    public readonly ItemDataListField Goods = new();
    public readonly ObjectAnchorField Hero = new();
    public readonly SpriteField Picture = new();
    public readonly BoolField IsApart = new();
    public readonly StringField GoodName = new();
    public readonly StringField GoodText = new();
    public readonly SpriteField Currency = new();
    public readonly StringField Price = new();
    public readonly ButtonField Try = new();
    public readonly ButtonField Buy = new();
    public readonly ButtonField Close = new();
}

/// <summary>
/// Holds the data of one card. Name is a text key, and Picture, Ground and Currency are parts of
/// resource paths.
/// </summary>
public sealed class Offer(string picture, string ground, string name, int price, string currency = "coin") : JOVScrollItemData
{
    public string Picture => picture;
    public string Ground => ground;
    public string Name => name;
    public int Price => price;
    public string Currency => currency;
    /// <summary>
    /// Zero means that there is no earlier price, and the card then hides it.
    /// </summary>
    public int OldPrice { get; init; }
    public bool IsOwned { get; init; }

    /// <summary>What a character puts on to show it.</summary>
    public int Part { get; init; }

    public string Tag { get; init; } = "";
    public string TagTone { get; init; } = "sun";
    /// <summary>
    /// Kept here and not in the card, since a card can be given another offer. Choose sets it for
    /// all offers.
    /// </summary>
    public bool IsChosen { get; set; }
    /// <summary>
    /// Must be set before a click can have an effect. While it is null, clicks do nothing.
    /// </summary>
    public Action<Offer>? Chosen { get; set; }
}

public sealed class OfferItem : JOVScrollItem
{
    private Offer? _offer;

    public JOVButton Card = null!;
    public Image Ground = null!;
    public Image Picture = null!;
    public JOVText Name = null!;
    public JOVButton Buy = null!;
    public Image Currency = null!;
    public JOVText OldPrice = null!;
    public JOVText Price = null!;
    public SceneObject Owned = null!;
    public SceneObject Tag = null!;
    public Image TagBody = null!;
    public JOVText TagText = null!;

    /// <summary>
    /// Reads _offer at the time of the click, so the callback gets the offer that the card shows
    /// then, even after the card was given another one.
    /// </summary>
    public override void Init() => Card.Clicked += () => _offer?.Chosen?.Invoke(_offer);

    /// <summary>
    /// Sets every part of the card anew, also those that are hidden. Otherwise a card that is used
    /// again could keep the tag or price of its last offer.
    /// </summary>
    public override void RefreshItemView(JOVScrollItemData? itemData)
    {
        _offer = (Offer)itemData!;
        Picture.Sprite = Host.Resources.Load<Sprite>($"ui/goods/{_offer.Picture}");
        Ground.Sprite = Host.Resources.Load<Sprite>($"ui/kit/picture_{_offer.Ground}");
        Name.Text = I18N.Get(_offer.Name);
        Currency.Sprite = Host.Resources.Load<Sprite>($"ui/icon/{_offer.Currency}");
        Price.Text = $"{_offer.Price}";
        OldPrice.Text = $"{_offer.OldPrice}";
        OldPrice.Object.ActiveSelf = _offer.OldPrice > 0;
        // Buy and Owned exclude each other, so an owned offer such as the melon shows no price
        // button.
        Buy.Object.ActiveSelf = !_offer.IsOwned;
        Owned.ActiveSelf = _offer.IsOwned;
        Tag.ActiveSelf = _offer.Tag.Length > 0;
        // A discount such as "-30 %" is shown as it stands, while other tags are keys such as
        // "LAB:NEW" and are translated.
        TagText.Text = _offer.Tag.StartsWith('-') ? _offer.Tag : I18N.Get(_offer.Tag);
        TagBody.Sprite = Host.Resources.Load<Sprite>($"ui/kit/tag_{_offer.TagTone}");
        Card.IsChosen = _offer.IsChosen;
    }

    /// <summary>
    /// Does the same as a click on the card: it chooses the offer and takes no payment.
    /// </summary>
    private void OnBuy() => _offer?.Chosen?.Invoke(_offer);
}

internal static class ShopScene
{
    [LabScene("Ui/Shop")]
    private static void Build(Host host)
    {
        var model = UiScenes.Open<ProxyData_LabShop>(LobbyScene.Open(UiScenes.OpenCanvas(host)), "lab/shop");
        var time = LocalizeModelHandler.CreateHandler("LabShop")!;
        // The handler is registered by name outside the scene, so it has to go when the host does.
        host.Disposed += () => LocalizeModelHandler.DeleteHandler(ref time);
        time.CreateModel<string>("LabTime")!.Value = "5 h 12 min";
        (model.Coins.Value, model.Gems.Value) = ("12 480", "365");
        model.Tabs.Value[0].ExecuteToggle!();
        var hero = JOVMeshCreator.Instance.CreateCharacter(1)!;
        model.Hero.SetObject(hero);

        List<JOVScrollItemData> offers =
        [
            new Offer("ball", "blue", "LAB:G_BALL", 240) { Tag = "LAB:NEW" },
            new Offer("duckling", "sun", "LAB:G_DUCKLING", 320) { Part = 120015 },
            new Offer("hat", "pink", "LAB:G_HAT", 180) { Part = 120014, OldPrice = 260, Tag = "-30 %", TagTone = "salmon" },
            new Offer("glasses", "grape", "LAB:G_GLASSES", 45, "gem") { Part = 120007 },
            new Offer("melon", "leaf", "LAB:G_MELON", 0) { IsOwned = true },
            new Offer("crab", "salmon", "LAB:G_CRAB", 120, "gem") { Tag = "LAB:POPULAR", TagTone = "tangerine" },
            new Offer("goggles", "teal", "LAB:G_GOGGLES", 300) { Part = 120008 },
            new Offer("board", "blue", "LAB:G_BOARD", 28, "shell"),
        ];
        // Twelve more balls at prices from 100 to 210 bring the list to 20 offers, so that there
        // is more to scroll.
        offers.AddRange(Enumerable.Range(0, 12).Select(static i => new Offer("ball", "blue", "LAB:G_BALL", 100 + i * 10)));
        // Comes before the list gets the offers, so each card can already be clicked when it
        // appears.
        foreach (Offer offer in offers)
            offer.Chosen = Choose;
        model.Goods.Value = offers;
        // Starts with the glasses, which have a part, so the hero wears something from the
        // beginning.
        Choose((Offer)offers[3]);

        void Choose(Offer chosen)
        {
            // Compares references, so exactly one offer is chosen, even among the balls that share
            // a name and picture.
            foreach (Offer offer in offers)
                offer.IsChosen = offer == chosen;
            // The offers do not report changes, so the visible cards have to be drawn again to
            // show the new mark.
            model.Goods.RefreshVisibleItemViews();
            model.Picture.Value = host.Resources.Load<Sprite>($"ui/goods/{chosen.Picture}");
            model.GoodName.Value = I18N.Get(chosen.Name);
            // The description has the key of the name with an ending, such as "LAB:G_HAT_TEXT".
            model.GoodText.Value = I18N.Get($"{chosen.Name}_TEXT");
            // True for goods without a part, such as the ball, which the hero cannot put on.
            model.IsApart.Value = chosen.Part == 0;
            // Takes off what the last offer put on before the next part is added. Without this, a
            // hat would stay on when the glasses are chosen. A part for another region would need
            // that region here too.
            foreach (var region in new[] { EPartsEquipRegion.kHeadFront, EPartsEquipRegion.kHeadTop, EPartsEquipRegion.kBodyRear })
                hero.RemoveItem(region);
            // If no part comes back, the hero stays without one.
            if (JOVMeshCreator.Instance.CreateItemResource(chosen.Part) is { } part)
                hero.AddItem(part);
            model.Currency.Value = host.Resources.Load<Sprite>($"ui/icon/{chosen.Currency}");
            model.Price.Value = $"{chosen.Price}";
        }
    }
}
