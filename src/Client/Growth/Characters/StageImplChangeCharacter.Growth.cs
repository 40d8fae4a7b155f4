/*
 * Connects the growth buttons to their popups and shows the results. BindGrowth sets the actions,
 * and SetCharacterInformation fills the tab for the selected character. Grinding, upgrading and
 * acquiring each end in a Response method, which calls TakeResult to refresh the screen before it
 * shows anything of its own. Upgrades also note new bubble slots in _firstNewBalloonSlot for the
 * bubble tab.
 */
using Kiv.Client.Widgets;
using Kiv.Engine.Ui;
using Kiv.Tables;
using Kiv.Tables.Characters;
using Kiv.Tables.Economy.Shops;

namespace Kiv.Client.Growth;

// The status tab. It shows the character's grade, gauges and pieces, and the buttons for using the pieces.
public sealed partial class StageImplChangeCharacter
{
    /// <summary>
    /// The actions read Info when clicked, so they apply to the character selected at that time and
    /// needn't be bound again after a change.
    /// </summary>
    private void BindGrowth()
    {
        _view.InformationButton.Value = () => Own(new GrowthInfoCharacterPopup()).Open(Info);
        _view.GoGachaRoomButton.Value = () => GoToGacha(EGachaIds.kGachaOneCharacter);
        _view.UpgradeButton.Value = OnUpgradeButton;
        _view.GrindButton.Value = () =>
        {
            Own(new GrindCharacterPopup()).Open(Info, ResponseCharacterGrind);
            GuideGrinding();
        };
    }

    private void SetCharacterInformation()
    {
        var (info, row) = (Info, CharacterTable.GetTableRow(SelectedCharacterID)!);
        _view.CharacterName.Value = I18N.Get(row.DispName);
        _view.CharacterDesc.Value = I18N.Get(row.Desc);
        _view.ActiveCharacterGradeIcons.Value = IsOwned;
        _view.ActiveCharacterLockIcon.Value = !IsOwned;
        foreach (var (index, star) in _view.CharacterGradeIcon.Index())
            star.Value = index < info.Grade;
        // The stat index is one below the grade: grade 3 reads index 2. Grade 0 would give -1, so
        // it is raised to 0 and shows the first set.
        CharacterPopupHelper.SetGauges(row.GetCharacterStatActiveList(Math.Max(info.Grade - 1, 0), false), _view.BubbleStat, _view.PowerStat, _view.SpeedStat);
        _view.CharacterPieceSprite.Value = UIResourceWrapper.LoadItemSprite(info.PieceId);
        (_view.CharacterPieceSlider.Value, _view.CharacterPieceAmount.Value) =
            PieceGauge.Of(info.PieceCount, info.UpgradePieceCount, info.Grade >= info.MaxGrade);
        // Focus and effect mark a step that is possible now. The button itself, set next, stays
        // enabled for any non-guest character below the top grade, even with too few pieces.
        _view.UpgradeButton.IsDefault.Value = _view.ActiveUpgradeFx.Value = !row.IsGuestStar && (info.IsUpgradable || info.IsAcquirable);
        _view.UpgradeButton.Enable = !row.IsGuestStar && info.Grade < info.MaxGrade;
        ShowGrinding(_view.GrindButton, info.PieceCount);
        _view.GoGachaRoomButton.Enable = !row.IsGuestStar;
        _view.UpgradeButtonText.Value = I18N.Get(IsOwned ? "COMMON:WORD_PIECE_UPGRADE" : "COMMON:WORD_PIECE_GET");
    }

    private void OnUpgradeButton()
    {
        // Kept from before the popup opens, so that the reply can be compared with the selection
        // at that later time.
        var id = SelectedCharacterID;
        // Only acquiring is blocked by a party or matching; an owned character can still be
        // upgraded. If both apply, the message about matching is shown.
        if (IsOwned)
            Own(new UpgradeCharacterPopup()).Open(Info, ResponseCharacterUpgrade);
        else if (Lobby.Party.IsEngaged || Lobby.Matching.IsUnderWay)
            Tell.Line(Lobby.Matching.IsUnderWay ? "CHARACTER:MSG_CANNOT_OBTAIN_WHILE_MATCHING" : "CHARACTER:MSG_CANNOT_OBTAIN_WHILE_PARTY");
        else
            Own(new AcquireCharacterPopup()).Open(Info, result => ResponseCharacterAcquire(id, result));
    }

    private void ResponseCharacterGrind(SCCharacterPieceGrind reply)
    {
        // TakeResult has refreshed the list by the time the rows are checked below. An empty list
        // doesn't match the pattern there and leaves the selection alone.
        if (!TakeResult(reply.result))
            return;
        ShowDust(EMoneyType.kCharacterPowder, reply.money_result);
        // A guest character disappears from the list with its last piece. Select the first character instead.
        if (IsVisible && _view.QuickCharList.Value is [var first, ..] rows && !rows.Exists(row => row.ContentsItemId == SelectedCharacterID))
            Select(first.ContentsItemId);
    }

    private void ResponseCharacterUpgrade(CharacterData.CharacterInfo before, SCCharacterUpgrade reply)
    {
        var after = Characters.GetCharacterInfo(before.Id)!;
        // Noted before the result and visibility checks, so the effect still waits if the popup
        // has closed. Going from two slots to three stores 2, the index of the first new slot.
        if (after.BalloonSlots.Length > before.BalloonSlots.Length)
            _firstNewBalloonSlot.TryAdd(before.Id, before.BalloonSlots.Length);
        if (TakeResult(reply.result) && IsVisible)
            Own(new UpgradeResultCharacterPopup()).Open(after.Id, after.Grade, before.BalloonSlots.Length, Slot, TeamColorHelper.GetOwnerColorIndex(after));
    }

    private void ResponseCharacterAcquire(int characterId, ErrorCode result)
    {
        // Before the reply arrived, the player may have closed the popup and selected another character.
        if (!TakeResult(result) || !IsVisible || characterId != SelectedCharacterID)
            return;
        var info = Info;
        // The character is changed and the result popup opened only once the animation ends or is
        // skipped. If GlobalClose ends it, neither happens.
        StageImplAcquiredCharacterDirecting.GlobalOpen(info.Id, () =>
        {
            DoCharChangeSubmit(playsSound: false);
            // After the popup, the focus begins at the next character with enough pieces.
            EventSystem.Current?.ForgetFocusIn(_view.Object);
            Own(new AcquireResultCharacterPopup()).Open(info.Id, info.Grade, info.BalloonSlots.Length, Slot, TeamColorHelper.GetOwnerColorIndex(info));
        });
    }

    /// <summary>
    /// Refreshes after failures too, so the screen matches the current data either way. The new
    /// tags are updated first so that the refresh can show them, and the list scrolls only while
    /// the screen is visible.
    /// </summary>
    private bool TakeResult(ErrorCode result)
    {
        Inventory.UpdateCharacterNewTags();
        Refresh();
        if (IsVisible)
            _view.QuickCharList.JumpTo(SelectedCharacterID);
        return Succeeded(result);
    }
}
