/*
 * Fills the shared acquirement popup with a character's stats and piece count, then sends the
 * exchange request when the player confirms. Open stores the character and callback that Confirm
 * uses later, so it has to run first.
 */
using Kiv.Tables.Characters;
using Kiv.Tables.Economy.Growth;
using static Kiv.Client.Widgets.ProxyData_UpgradePopup;

namespace Kiv.Client.Widgets;

/// <summary>Asks the player whether to exchange pieces and money for a new character.</summary>
public sealed class AcquireCharacterPopup : SharedAcquirementPopup
{
    private CharacterData.CharacterInfo _info = null!;
    private Action<ErrorCode>? _closeCallback;

    /// <param name="closeCallback">Receives the server's reply. It doesn't run if the player cancels.</param>
    public void Open(CharacterData.CharacterInfo info, Action<ErrorCode>? closeCallback)
    {
        (_info, _closeCallback) = (info, closeCallback);
        // Without a plan or a table row the popup doesn't open, and the callback isn't called.
        if (GrowthPlan.OfCharacterPiece(info.PieceId) is not { } plan || CharacterTable.GetTableRow(info.Id) is not { } row)
            return;
        var description = Prepare<ProxyData_CharacterDescription>(EIcon.kCharcter, plan, info.PieceCount);
        CharacterPopupHelper.SetCharacterStat(description, info, row, isNextGrade: false);
        // Hides the grade that SetCharacterStat has just filled in.
        description.CharacterGradeActive.Value = false;
        // The message field carries the character's description here.
        Proxy.MaxLevelMessage.Value = I18N.Get(row.Desc);
        Open(description.CharacterNameString);
    }

    protected override void Confirm() => KivGameServerManager.Instance.SendCSCharacterUpgrade(new CSCharacterUpgrade { piece_id = _info.PieceId },
        CloseOn<SCCharacterUpgrade>(Proxy.AcquireButton, reply => _closeCallback?.Invoke(reply.result)));
}
