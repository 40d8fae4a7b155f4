/*
 * Shows a player's characters, followed by those the player lacks, as a scrolling list in the
 * lobby. Open requests the owned characters, and the reply runs Show, which enters the history,
 * hides the lobby's main view and builds one ShowRoomStandData for each character. ShowRoomStand
 * turns such an entry into a figure with its label. Close undoes Show's changes to the lobby, and
 * _life ends the request and restores the trail effect.
 */
using Kiv.Client.Figures;
using Kiv.Client.Lobby;
using Kiv.Client.Widgets;
using Kiv.Tables.Characters;

namespace Kiv.Client.Profile;

/// <summary>Shows all characters in a row. Those that the player owns are dressed and dance; the others are shadows.</summary>
[ScreenOf(StageEnum.kLobby)]
public sealed class StageImplShowRoom : StageImpl
{
    private Lifetime _life = new();
    private ProxyData_ShowRoom_Main? _view;

    private GameStageLobby Lobby => (GameStageLobby)Stage;

    public override void Open(StageContext? context)
    {
        if (context is not ShowRoomVisit visit)
            return;
        Close();
        // Close has just disposed the old lifetime, so the new request needs one of its own.
        _life = new();
        Action<SCOpenShowroom> show = reply =>
        {
            if (reply.result == ErrorCode.EC_OK)
                Show(visit, reply.characters);
            else
                SharedOkMessageBox.Instance.Add(reply.result.ConvertToI18N(), Leave);
        };
        _life.Add(KivGameServerManager.Instance.SendRequestOpenShowRoom(visit.LoginId, visit.IsInHistory ? show : UISceneManager.IfStillHere(show)));
    }

    public override bool Close()
    {
        // This also cancels a pending request.
        _life.Dispose();
        // Up to here Close also serves a room that was never shown. The lobby may be restored only
        // if Show has changed it.
        if (!IsVisible)
            return true;
        IsVisible = false;
        _view.Unload();
        // Reverses what Show did to the lobby's main view and the bar at the top, so both methods
        // must change together.
        UISlotType.kLobby_Main.Activate();
        Lobby.TopUserInfo.SetAsLobbyMode();
        return base.Close();
    }

    public override void ExitStage(StageEnum targetStage) => Close();

    /// <summary>
    /// Runs after the error message. On a new visit the room isn't in the history yet, and the
    /// player may have moved on; in both cases the history is left alone.
    /// </summary>
    private void Leave()
    {
        if (UISceneManager.GetLastScene() == this)
            UISceneManager.MoveBack();
    }

    private void Show(ShowRoomVisit visit, List<PbCharacter> owned)
    {
        // A visit that returns through the history already has its entry, and adding it again
        // would make the back button lead to the same room.
        if (!visit.IsInHistory)
            UISceneManager.MoveNext(this, visit, ignoreGlobalBackBtnVisibility: true);
        visit.IsInHistory = true;
        base.Open(visit);
        IsVisible = true;
        var view = _view = KivUIs.Instance.Open<ProxyData_ShowRoom_Main>(UISlotType.kShowRoom_MainUI);
        UISlotType.kLobby_Main.inactivate();
        Lobby.TopUserInfo.SetAsShopMode(I18N.Get("PROFILE:WORD_SHOWROOM"));
        var isMine = DataManager.User.IsMe(visit.LoginId);
        // Switch off the trail effect, because scrolling would leave trails behind the characters.
        JOVAfterImageMeshStaticBatchedEffect.EnableGlobally = false;
        // The switch is global, so it hangs on the lifetime, which Close disposes. Otherwise the
        // effect would stay off in the rest of the game.
        _life.Add(static () => JOVAfterImageMeshStaticBatchedEffect.EnableGlobally = true);
        // Characters newer than the current content version are left out here, so the shadows
        // don't reveal them. Owned characters are listed without that check.
        var missing = CharacterTable.Get()!.Rows
            .Where(row => row.ContentsVersion <= DataManager.Version.ServerData.ContentVersion)
            .Where(row => !owned.Exists(one => one.char_id == row.ID));
        // Owned characters come first, by falling grade and then by rising id: grade 3 with id 7,
        // grade 5 with id 9 and grade 3 with id 2 appear as 9, 2, 7. The missing ones follow in
        // the table's order.
        view.Stands.Value =
        [
            .. owned.OrderByDescending(one => one.char_grade).ThenBy(one => one.char_id)
                .Select(one => new ShowRoomStandData(one, true, isMine ? null : () => OutfitPurchase.Open(one, _life))),
            .. missing.Select(row => new ShowRoomStandData(new() { char_id = row.ID }, false, null)),
        ];
    }
}

/// <summary>The player whose characters are shown. The history keeps it, so the back button returns to them.</summary>
public sealed class ShowRoomVisit(string loginId) : StageContext
{
    public string LoginId => loginId;
    internal bool IsInHistory { get; set; }
}

public sealed class ProxyData_ShowRoom_Main : ProxyData
{
    public readonly ItemDataListField Stands = new();
}

/// <summary>
/// One entry of the list. Buy is null for shadows and in the player's own show room, and
/// ShowRoomStand then hides the button for buying.
/// </summary>
public sealed class ShowRoomStandData(PbCharacter character, bool isOwned, Action? buy) : JOVScrollItemData
{
    public PbCharacter Character => character;
    public bool IsOwned => isOwned;
    public Action? Buy => buy;
}

public sealed class ShowRoomStand : JOVScrollItem<ShowRoomStandData>
{
    public JOVGameControlHolder Stand = null!, Label = null!;

    protected override void Show(ShowRoomStandData data)
    {
        Stand.DefaultLoad();
        Label.DefaultLoad();
        var stand = (ProxyData_GameControl_PlayerSlot_DecorationSet)Stand.ControlProxyData!;
        var label = (ProxyData_GameControl_ShowRoom_UI)Label.ControlProxyData!;
        // Rows are reused. Destroy the old character, or the new one would inherit the colour of a shadow.
        stand.GetDecoration().Destroy();
        var figure = PanelImplCharacterView.Dress(Stand, data.Character);
        var pose = data.IsOwned ? JOVMeshCharacter.EState.kDancing : JOVMeshCharacter.EState.kStand;
        figure.SetDefaultAnimation(pose);
        figure.PlayAnimation(pose);
        if (!data.IsOwned)
        {
            figure.RemoveBalloons();
            // Black at half opacity makes the shadow. The tint stays on the figure, which is why a
            // reused row must start with a new one.
            figure.GetCharacter()?.SetColor(JOVMeshShaderProvider.ShaderProperty.kTintColor, new Color(0, 0, 0, 0.5f));
        }
        // Both footholds are set each time, because a reused row may have shown the other kind of
        // character before.
        stand.ActiveBasicFootholdEnabled.Value = data.IsOwned;
        stand.ActiveBasicFootholdDisabled.Value = !data.IsOwned;
        label.EnableRoot.Value = true;
        label.EnableGradeRoot.Value = data.IsOwned;
        label.EnableBuyCostumeButton.Value = data.Buy != null;
        // An id without a row in the table gives an empty name instead of an exception.
        label.CharacterText.Value = I18N.Get(CharacterTable.GetTableRow(data.Character.char_id)?.DispName ?? "");
        label.BuyCotumeButton.Value = data.Buy;
        // The button can be visible but disabled, if the shop sells nothing that this character
        // wears.
        label.BuyCotumeButton.Enable = OutfitPurchase.ProductsOf(data.Character).Count > 0;
        // Lights as many stars as the grade: grade 3 lights the indexes 0 to 2 and switches the
        // rest off, which also clears the stars of a reused row.
        foreach (var (index, star) in label.EnableGrade.Index())
            star.Value = index < data.Character.char_grade;
    }
}
