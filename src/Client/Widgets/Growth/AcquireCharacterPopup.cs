using Kiv.Client.Models;
using Kiv.Client.Net;
using Kiv.Client.Widgets.Parts;
using Kiv.Protocol;
using Kiv.Tables;
using Kiv.Tables.Characters;
using Kiv.Tables.Items;
using Kiv.Tables.Texts;

namespace Kiv.Client.Widgets.Growth;

/// <summary>Asks whether to turn pieces and money into a new character.</summary>
public sealed class AcquireCharacterPopup : SharedAcquirementPopup
{
    private CharacterData.CharacterInfo _info = null!;
    private Action<ErrorCode>? _closeCallback;

    /// <param name="closeCallback">Hears the server's answer; it isn't called when the player cancels.</param>
    public void Open(CharacterData.CharacterInfo info, Action<ErrorCode>? closeCallback)
    {
        (_info, _closeCallback) = (info, closeCallback);
        InitializeUI();
        if (ItemTable.GetTableRow(info.PieceId) is not { Type1: (int)EItemType1.kCharacterPiece } piece
            || CharacterTable.GetTableRow(piece.Type2) is not { } row || ConfigCharacterGradeTable.GetTableRow(piece.Type2) is not { } grades)
        {
            Close();
            return;
        }
        Proxy.AcquireButton.Enable = info.IsAcquirable || info.IsUpgradable;
        SetPrice(info.LevelUpPriceValue);
        SetMoneyType((EMoneyType)grades.LevelupPriceType);
        (Proxy.PriceLayoutForDisabledWithEnoughFunds.Value, Proxy.PriceLayoutForDisabledWithInsuffcientFunds.Value) = (true, false);
        CharacterPopupHelper.SetCharacterPieceInfo(Proxy.PieceHolder.GetProxyData<ProxyData_PieceInfo>()!, info);
        Proxy.MaxLevelMessage.Value = I18N.Get(row.Desc);
        var view = Proxy.AcquirementViewSets[(int)ProxyData_UpgradePopup.EIcon.kCharcter];
        view.EnableRoot.Value = true;
        var description = view.Desc.GetProxyData<ProxyData_CharacterDescription>()!;
        CharacterPopupHelper.SetCharacterStat(description, info, row, isNextGrade: false);
        description.CharacterGradeActive.Value = false;
        Open();
    }

    protected override void Confirm() => KivGameServerManager.Instance.SendCSCharacterUpgrade(new CSCharacterUpgrade { piece_id = _info.PieceId },
        Proxy.AcquireButton.BusyUntil<SCCharacterUpgrade>(reply =>
        {
            Close();
            _closeCallback?.Invoke(reply.result);
        }));
}
