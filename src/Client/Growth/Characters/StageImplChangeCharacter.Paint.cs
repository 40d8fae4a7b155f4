/*
 * Lets the player try a colour on the selected character and pay to keep it. The whole state is
 * _chosenColor: null hides the painting group, and a row shows it and makes UpdateCharacterPreview
 * draw the figure in that colour before anything is paid. ChooseColor sets it and calls Refresh,
 * which comes back through ShowPainting to fill the list again.
 */
using Kiv.Client.Rooms;
using Kiv.Client.Widgets;
using Kiv.Tables;
using Kiv.Tables.Config;

namespace Kiv.Client.Growth;

public sealed partial class StageImplChangeCharacter
{
    /// <summary>The chosen colour; null while the colours aren't shown.</summary>
    private ConfigColorsTable.ConfigColorsData? _chosenColor;

    private static EMoneyType PaintMoney => (EMoneyType)ConfigGlobalTable.GetInt("Character:PaintPriceType");
    private static int PaintPrice => ConfigGlobalTable.GetInt("Character:PaintPrice");

    /// <summary>
    /// Rows whose index lies past the end of TeamBgColors are left out. With 8 colours there, index
    /// 7 is kept and 8 is dropped.
    /// </summary>
    private static IEnumerable<ConfigColorsTable.ConfigColorsData> Paints =>
        ConfigColorsTable.Get()!.Rows.Where(paint => paint.OwnerColorIndex < GraphicConstant.Instance.TeamBgColors.Length);

    private void BindPainting()
    {
        _view.PaintingPriceText.Value = $"{PaintPrice}";
        _view.PaintingPriceTypeImage.Value = UIResourceWrapper.LoadItemSprite(PaintMoney.ToItemID());
        _view.OpenPaintingButton.Value = ChooseOwnColor;
        _view.CancelPaintingButton.Value = _view.PaintingPopup.Value = () => ChooseColor(null);
        _view.ConfirmPaintingButton.Value = () => AskToPay("CHARACTER:WORD_CHANGE_COLOR", "CHARACTER:MSG_COLORIZE_CONFIRM", PaintMoney, PaintPrice,
            ConfirmPainting, confirmKey: "CHARACTER:WORD_COLORIZE");
    }

    private void ShowPainting()
    {
        var own = Outfit.GetColorIndex();
        _view.ActiveInfoGroup.Value = _chosenColor == null;
        _view.ActivePaintingGroup.Value = _chosenColor != null;
        _view.OpenPaintingButton.Enable = IsOwned;
        // The colour that the character already has can't be bought again.
        _view.ConfirmPaintingButton.Enable = _chosenColor?.OwnerColorIndex != own;
        _view.ColorList.Refill(Paints.Select(paint => new TeamColorScrollItemData
        {
            TeamColor = DataTableWrapper.GetTeamColor(paint.OwnerColorIndex),
            Selected = paint == _chosenColor,
            Using = paint.OwnerColorIndex == own,
            OnClickEvent = _ => ChooseColor(paint),
        }));
    }

    private void ChooseOwnColor() => ChooseColor(Paints.FirstOrDefault(paint => paint.OwnerColorIndex == Outfit.GetColorIndex()) ?? Paints.First());

    private void ChooseColor(ConfigColorsTable.ConfigColorsData? paint)
    {
        _chosenColor = paint;
        Refresh();
    }

    private void ConfirmPainting()
    {
        // The screen may have been hidden or the choice cancelled by the time the payment is
        // confirmed.
        if (!IsVisible || _chosenColor == null)
            return;
        Server.SendCSSCPaintCharacter(new CSPaintCharacter { char_id = SelectedCharacterID, char_color = _chosenColor.Id }, WhileOpen<SCPaintCharacter>(reply =>
        {
            if (reply.result == ErrorCode.EC_SHOP_NOT_ENOUGH_DIAMOND)
            {
                OfferMoneyShop(titleKey: "");
            }
            else if (Succeeded(reply.result, 1.5f, isModal: true))
            {
                Tell.Line("CHARACTER:MSG_DEFAULT_COLOR_CHANGED", 1.5f);
                Server.UpdateParty();
                SoundClipController.Instance.PlayFXClip("painting_character");
            }
            // Moves the choice to the character's current colour after success and failure alike.
            // If the player cancelled while the request was under way, the null stays, so the
            // painting group doesn't open again.
            if (_chosenColor != null)
                ChooseOwnColor();
        }));
    }
}
