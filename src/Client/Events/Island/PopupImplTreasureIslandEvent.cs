using Kiv.Engine.Drawing;
using Kiv.Tables.Economy.Events;

namespace Kiv.Client.Events;

/// <summary>The popup for an event on the island: a throw of the die, the cards of a gold key, or the box for a finished lap.</summary>
public sealed class PopupImplTreasureIslandEvent() : PopupImpl(UISlotType.kTreasureIsland_EventsPopup)
{
    private const int Throws = 3;

    private bool _isPicking;
    private SCTreasureIslandSelectKey? _picked;

    public void ShowDice(int diceRoll, Action onClose)
    {
        var view = Open<ProxyData_TreasureIsland_EventsPopup>();
        view.RollDiceUIActive.Value = true;
        view.RollDiceResult.Value = $"{diceRoll}";
        view.RollDiceFace.Value = TreasureIslandLand.Art($"die_{diceRoll}");
        view.RollDiceAnimator.SendCondition("Random", GlobalRandom.Source.Next(Throws));
        view.RollDiceConfirmButton.Value = Unload + onClose;
    }

    /// <param name="onPick">Receives the server's answer, even if the popup has closed meanwhile.</param>
    /// <param name="onClose">Receives the server's answer; null if the player has closed the popup without a card.</param>
    public void ShowGoldKey(Action<SCTreasureIslandSelectKey> onPick, Action<SCTreasureIslandSelectKey?> onClose)
    {
        var view = Open<ProxyData_TreasureIsland_EventsPopup>();
        view.GoldKeyUIActive.Value = true;
        view.GoldKeyConfirmButton.Value = Unload + new Action(() => onClose(_picked));
        foreach (var (place, card) in view.GoldKeyCards.Index())
            card.Value = () => OnClickGoldKey(view, place, onPick);
    }

    public void ShowTreasureBox()
    {
        var view = Open<ProxyData_TreasureIsland_EventsPopup>();
        view.TreasureBoxUIActive.Value = true;
        view.TreasureBoxAnimator.OnReceive = _ => CloseIfOpen();
    }

    private void OnClickGoldKey(ProxyData_TreasureIsland_EventsPopup view, int place, Action<SCTreasureIslandSelectKey> onPick)
    {
        if (_isPicking)
            return;
        _isPicking = true;
        KivGameServerManager.Instance.SendCSSCTreasureIslandSelectKey(reply =>
        {
            onPick(reply);
            if (!IsShowing)
                return;
            _picked = reply;
            // Only the OK button is left, so the keyboard's focus moves there.
            Array.ForEach(view.GoldKeyCards, static other => other.Enable = false);
            if (TreasureIslandGoldKeyTable.GetTableRow(reply.selected_key) is not { } card)
                return;
            view.CardName.Value = I18N.Get(card.CardName);
            view.CardDesc.Value = card.GetDescription();
            view.CardImage.Value = JOVResources.Load<Sprite>(card.CardImage);
            view.GoldKeyAnimator.SendTriggerCondition($"PickedCard{place}");
        }, _ => _isPicking = false);
    }
}

public sealed class ProxyData_TreasureIsland_EventsPopup : ProxyData
{
    public readonly BoolField RollDiceUIActive = new(), GoldKeyUIActive = new(), TreasureBoxUIActive = new();
    public readonly ButtonField RollDiceConfirmButton = new(), GoldKeyConfirmButton = new();
    public readonly StringField RollDiceResult = new(), CardName = new(), CardDesc = new();
    public readonly SpriteField RollDiceFace = new(), CardImage = new();
    public readonly AnimatorField RollDiceAnimator = new(), GoldKeyAnimator = new(), TreasureBoxAnimator = new();
    [FieldCapacity(3)] public readonly ButtonField[] GoldKeyCards = Populate<ButtonField>(3);
}
