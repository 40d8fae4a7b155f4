using Kiv.Client.Widgets;
using Kiv.Tables.Characters;
using Kiv.Tables.Economy.Growth;
using static Kiv.Client.Widgets.ProxyData_UpgradePopup;

namespace Kiv.Client.Growth;

public sealed class UpgradeCharacterPopup : SharedUpgradePopup
{
    private CharacterData.CharacterInfo _info = null!;
    private Action<CharacterData.CharacterInfo, SCCharacterUpgrade>? _closeCallback;

    /// <param name="closeCallback">Gets the character's data from before the upgrade.</param>
    public void Open(CharacterData.CharacterInfo info, Action<CharacterData.CharacterInfo, SCCharacterUpgrade>? closeCallback)
    {
        (_info, _closeCallback) = (info, closeCallback);
        if (GrowthPlan.OfCharacterPiece(info.PieceId) is not { } plan || info.Grade >= plan.MaxLevel || CharacterTable.GetTableRow(info.Id) is not { } row)
            return;
        var (current, next) = Prepare<ProxyData_CharacterDescription>(EIcon.kCharcter, plan, info.Grade, info.PieceCount);
        CharacterPopupHelper.SetCharacterStat(current, info, row, isNextGrade: false);
        CharacterPopupHelper.SetCharacterStat(next, info, row, isNextGrade: true);
        var gain = GrowthInfoCharacterPopup.Describe(row.GetCharacterStatDiffList().ElementAtOrDefault(info.Grade));
        Proxy.MaxLevelMessage.Value = $"{gain} · {I18N.Get("CHARACTER:MSG_MAX_UPGRADE_LEVEL")}";
        Proxy.BalloonSlotsActivation.Value = true;
        var open = info.BalloonSlots.Length;
        var opened = BalloonSlotTable.Get()!.Rows.FirstOrDefault(slot => slot.CharacterId == info.Id && slot.CharacterLevel == info.Grade + 1)?.SlotNumber;
        CharacterPopupHelper.SetBalloonStatus(Proxy.PreviousBalloonSlots, open, open);
        CharacterPopupHelper.SetBalloonStatus(Proxy.NextBalloonSlots, open, opened ?? open);
        Open();
    }

    protected override void Confirm() => KivGameServerManager.Instance.SendCSCharacterUpgrade(new CSCharacterUpgrade { piece_id = _info.PieceId },
        CloseOn<SCCharacterUpgrade>(Proxy.UpgradeButton, reply => _closeCallback?.Invoke(_info, reply)));
}

public sealed class GrindCharacterPopup : SharedGrindingPopup
{
    private int _pieceId;
    private Action<SCCharacterPieceGrind>? _closeCallback;

    public void Open(CharacterData.CharacterInfo info, Action<SCCharacterPieceGrind>? closeCallback)
    {
        (_pieceId, _closeCallback) = (info.PieceId, closeCallback);
        if (GrowthPlan.OfCharacterPiece(info.PieceId) is not { } plan)
            return;
        var icon = Prepare<ProxyData_CharacterIcon>(EIcon.kCharcter, plan, info.GrownTo, info.PieceCount);
        icon.PieceSprite.Value = UIResourceWrapper.LoadCharacterPieceSprite(info.PieceId);
        Open();
    }

    protected override void Confirm(int count) =>
        KivGameServerManager.Instance.SendCSCharacterPiecsGrind(new() { piece_id = _pieceId, piece_amount = count },
            CloseOn(Proxy.ExtractButton, _closeCallback));
}

public sealed class GrowthInfoCharacterPopup : SharedGrowthInfoPopup
{
    public void Open(CharacterData.CharacterInfo info)
    {
        if (GrowthPlan.OfCharacterPiece(info.PieceId) is not { } plan || CharacterTable.GetTableRow(info.Id)?.GetCharacterStatDiffList() is not { } changes)
            return;
        Open(GrowthInfoScrollItemData.EMode.kCharacter, plan, info.Grade, "PIECE:WORD_CHARACTER_UPGRADE", UIResourceWrapper.LoadItemSprite(info.PieceId),
            grade => (grade == 1 ? I18N.Get("CHARACTER:WORD_NEW_CHARACTER") : Describe(changes.ElementAtOrDefault(grade - 1)), false));
    }

    public static string Describe((int Bubble, int Power, int Speed) change) => string.Join(" · ",
        from stat in new (string Name, int Rise)[] { ("BUBBLE", change.Bubble), ("POWER", change.Power), ("SPEED", change.Speed) }
        where stat.Rise != 0
        select I18N.Get($"CHARACTER:MSG_{(stat.Rise < 0 ? "BASIC" : "MAX")}_{stat.Name}_UPGRADE"));
}
