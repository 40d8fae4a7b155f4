/*
 * Runs the lobby from which the player picks a chapter, opens the mode's screens and enters a run.
 * EnterStage opens the view and requests the progress; ShowContents creates the chapter panel, at
 * once if progress is already known, otherwise when the reply arrives. Until then _chapters is
 * null, and the per-frame update and the hero wait for it. Replies can arrive late, so callbacks
 * compare the view or the visit they started with. The mode's screens hide the lobby with Cover
 * and bring it back with Uncover, without leaving the stage.
 */
using System.Collections;
using Kiv.Client.Chat;
using Kiv.Client.Lobby;
using Kiv.Client.Social;
using Kiv.Client.Widgets;
using Kiv.Tables.Monster;

namespace Kiv.Client.MonsterMode;

/// <summary>
/// The lobby of the Monster Mode. It requests the player's progress at each visit. At the first visit, it shows its controls when the reply
/// has arrived.
/// </summary>
[Stage(StageEnum.kMMLobby)]
public sealed class GameStageMMLobby : GameStage
{
    private ProxyData_MMLobby? _view;
    private MMTopBar? _bar;
    private ChapterPanel? _chapters;
    /// <summary>
    /// Replaced at each entry and ended at each exit, so a routine that holds the old object can
    /// tell that its visit is over.
    /// </summary>
    private Lifetime _visit = new();
    /// <summary>
    /// True from the request to enter a run until the server refuses it, or until the next visit if
    /// it is accepted. Meanwhile GoBack and another EnterGame do nothing.
    /// </summary>
    private bool _isLeaving;

    private static KivGameServerManager Server => KivGameServerManager.Instance;

    private static MMUserData.ServerDataDef Me => DataManager.MMUser.ServerData;

    private StageImplChatWindow Chat => GetStageImpl<StageImplChatWindow>()!;

    /// <summary>The model of the character's weapon in this mode; 0 if there is none.</summary>
    public static int GetCharacterWeaponModelID(int characterID) =>
        MMWeaponsTable.GetTableRow(MMPlayerCharacterTable.GetTableRow(characterID)?.WeaponID ?? 0)?.ModelID ?? 0;

    public override void InitializeOnceAtStartup() => NetworkUIView!.KeepAlive = true;

    public override void EnterStage(StageContext? context)
    {
        base.EnterStage(context);
        SoundClipController.Instance.PlayBGM("bgm_free_training");
        // The local variable keeps this visit's view for the reply below, because _view may have
        // changed by then.
        var view = _view = KivUIs.Instance.Open<ProxyData_MMLobby>(UISlotType.kMMLobby_Main);
        (_bar, _visit, _isLeaving) = (new MMTopBar(this), new(), false);
        view.EnterGameButton.Value = OnClickEnterGameConfirmButton;
        view.OpenShop.Value = () => OpenShop(EMMShopCategory.kPackage);
        view.ButtonGrowth.Value = Open<StageImplMMGrowth>;
        view.ButtonStageReward.Value = Open<StageImplMMStageReward>;
        view.OpenEquipmentManagement.Value = Open<StageImplMMEquipmentManagement>;
        GetStageImpl<StageImplInvitationCenter>()!.MoveToLobby = () => Leave(() => UISceneManager.Rewind(StageEnum.kLobby));
        // Progress from an earlier reply is good enough to show the lobby without waiting.
        // ChapterPanel.Update picks up what the new reply changes.
        if (Me.MaxChapter > 0)
            ShowContents();
        Server.SendCSSCShowMonsterModeInfo(reply =>
        {
            // Ignores a reply that arrives after the player has left or has entered the lobby
            // again.
            if (_view == view)
                OnInfo(reply.result);
        });
    }

    public override void EnterStageImpls()
    {
        base.EnterStageImpls();
        Chat.LoadUI(null, showMessage: static () => Tell.Line("MM:MSG_NOT_ENOUGH_MEGAPHONE"));
        Chat.SwitchToMMChatMode();
        Chat.OpenLog();
    }

    public override void UpdateStage()
    {
        base.UpdateStage();
        if (_chapters == null)
            return;
        _bar!.Update();
        _chapters.Update();
    }

    public override void ExitStage()
    {
        base.ExitStage();
        // Must come before the bar and the view are released: closing an open MMScreen calls
        // Uncover, which activates the lobby's slot and uses _bar.
        CloseAllStageImpl();
        SharedTooltip.CloseTooltip();
        GameStageLobby.Instance.CloseRewards();
        _visit.Dispose();
        _bar?.Dispose();
        KivUIs.Instance.UnloadUI(UISlotType.kMMLobby_Main);
        (_view, _bar, _chapters) = (null, null, null);
    }

    public void OpenShop(EMMShopCategory category)
    {
        // The shop can be requested while another screen is open, so that one is closed first and
        // the lobby is uncovered before the shop covers it again.
        CloseAllStageImpl();
        GetStageImpl<StageImplMMShop>()!.Open(new MMShopContext { ShowCategory = category });
    }

    public void OpenTicketShop() => StartRoutine(new PopupImplMMTicketShop().Present(OpenShop));

    /// <summary>Hides the lobby's controls while a screen replaces them.</summary>
    internal void Cover(string titleKey)
    {
        // Switch the effect off, or it would play again when the lobby reappears.
        _view?.ActiveNewChapterOpenEffect.Value = false;
        KivUIs.Instance.InactivateSlot(UISlotType.kMMLobby_Main);
        Chat.CloseChatLog();
        _bar?.ShowTitle(titleKey);
    }

    internal void Uncover()
    {
        // The view is null outside a visit, and then there is nothing to bring back.
        if (_view == null)
            return;
        KivUIs.Instance.ActivateSlot(UISlotType.kMMLobby_Main);
        Chat.OpenLog();
        _bar!.ShowTitle(null);
    }

    /// <summary>Shows the hero, who makes an entrance.</summary>
    internal void LoadCharacter()
    {
        // Before the contents are shown, the character isn't loaded; ShowContents calls this
        // method itself.
        if (_chapters != null)
            _view!.Hero.ShowHero(Me.CurrentCharacterId);
    }

    /// <summary>
    /// Returns to the main lobby. Does nothing while the player is entering a run, because the run would then begin in the main lobby.
    /// </summary>
    internal void GoBack()
    {
        if (!_isLeaving)
            Leave(() => UISceneManager.MoveBack());
    }

    /// <param name="move">Changes the stage. If this leaves the Monster Mode, the server is informed.</param>
    internal static void Leave(Action move)
    {
        // The move has to come first, because the check below looks at the history that it leaves
        // behind. If the lobby is still in it, the player remains in the mode and no message is
        // sent.
        move();
        if (!UISceneManager.IsInHistory(StageEnum.kMMLobby))
            Server.SendCSSwitchPlayMode(PlayMode.PlayMode_PVP);
    }

    /// <summary>
    /// Matches the parameterless callback of the message box; rewards are shown only when the saved
    /// run can't be continued.
    /// </summary>
    private void GiveUpRun() => GiveUpRun(showsRewards: false);

    private void GiveUpRun(bool showsRewards)
    {
        // Taken before the request, so that the routine checks the visit in which the player gave
        // up, not a later one.
        var visit = _visit;
        Server.SendCSSCMMExitGame(new() { is_force_quit = true }, reply =>
        {
            // Copies the number while it is still the old one. If the run raises level 4 to 5,
            // ShowLevelUp gets 4 and finds 5 in the data a frame later.
            int level = Me.MMLevel;
            if (showsRewards && reply.rewards.Count > 0)
                new PopupImplCommonReward(reply.rewards, () => Host.StartRoutine(ShowLevelUp(level))).Show();
            else
                Host.StartRoutine(ShowLevelUp(level));
        }, static result => Tell.Line(result));

        IEnumerator ShowLevelUp(int before)
        {
            // The new level is stored only after the callback for the reply.
            yield return null;
            if (visit.HasEnded)
                yield break;
            yield return MMGameLauncher.ShowLevelUp(before, Me.CurrentCharacterId, popup =>
            {
                // Ties the popup to the visit, so that it doesn't outlive the lobby.
                visit.Own(popup);
                KivUIs.Instance.InactivateSlot(UISlotType.kGlobal_TopUserInfo);
            });
            // After the visit, the top bar is no longer this lobby's concern, so it is switched on
            // again only if the player is still here.
            if (!visit.HasEnded)
                KivUIs.Instance.ActivateSlot(UISlotType.kGlobal_TopUserInfo);
        }
    }

    private void Open<T>() where T : StageImpl => GetStageImpl<T>()!.Open(null);

    private void CloseAllStageImpl()
    {
        foreach (var screen in StageImpls)
            screen.Close();
    }

    private void OnInfo(ErrorCode result)
    {
        if (result != ErrorCode.EC_OK)
        {
            // Without valid progress the player can't stay: OK leads back to the main lobby, even
            // if older progress is already on the screen.
            SharedOkMessageBox.Instance.Add(result.ConvertToI18N(), () => Leave(() => UISceneManager.Rewind(StageEnum.kLobby)));
            return;
        }
        if (_chapters == null)
            ShowContents();
    }

    private void ShowContents()
    {
        (_chapters, _view!.IsReady.Value) = (new ChapterPanel(_view), true);
        LoadCharacter();
        _bar!.Update();
        TryRestartPreviousGame();
    }

    /// <summary>If a run is still open, offers to continue it, or ends it if that isn't possible.</summary>
    private void TryRestartPreviousGame()
    {
        int chapter = Me.CurrentChapter, stage = Me.CurrentStage;
        // A chapter or stage below 1 means that no run is open.
        if (chapter < 1 || stage < 1)
            return;
        if (SavedRuns.ValidateSaveData(DataManager.User.ServerData.LoginID, chapter))
            SharedOkCancelMessagebox.Instance.Add(I18N.Get("SETTINGS:WORD_SETTING_ALARM"), I18N.Get("MM:MSG_CONTINUE_PREVIOUS_GAME"),
                () => EnterGame(chapter, stage), GiveUpRun, new() { OnBack = static () => Leave(static () => UISceneManager.Rewind(StageEnum.kLobby)) });
        else
            SharedOkMessageBox.Instance.Add(I18N.Get("MM:MSG_PREVIOUS_GAME_NOT_HERE"), () => GiveUpRun(showsRewards: true));
    }

    private void OnClickEnterGameConfirmButton()
    {
        // Read before the question about the full inventory, so the answer applies to the chapter
        // that was selected at the press.
        var chapter = _chapters!.SelectedChapter;
        if (MMInventoryHelper.IsFullItemSlot())
            SharedOkCancelMessagebox.Instance.Add("", I18N.Get("MM:WORD_NO_INVENTORY_ROOM"), () => EnterGame(chapter, null),
                optionalParam: new() { PrefersCancel = true });
        else
            EnterGame(chapter, null);
    }

    // Ignores a second press, which would give up the run that the player has just paid for.
    private void EnterGame(int chapter, int? stage)
    {
        if (_isLeaving)
            return;
        _isLeaving = true;
        Server.SendCSSCMMEnterGame(chapter, stage, reply =>
        {
            // Released before the error cases are handled, so that the player can try again or go
            // back after a refusal.
            _isLeaving = reply.result == ErrorCode.EC_OK;
            if (_isLeaving)
                GameStageMMInGame.Enter();
            else if (reply.result == ErrorCode.EC_MM_ALREADY_IN_STAGE)
                GiveUpRun();
            else if (reply.result == ErrorCode.EC_MM_INSUFFICIENT_TICKET)
                OpenTicketShop();
            else
                Tell.Line(reply.result);
        });
    }
}

/// <summary>
/// Holds the fields of the lobby's main view. ChapterPanel writes the chapter, the reward hint and
/// the arrow buttons; the stage sets the other buttons, the hero and IsReady, which turns true when
/// the contents are there.
/// </summary>
public sealed class ProxyData_MMLobby : ProxyData
{
    public readonly ButtonField ButtonStageReward = new(), ButtonGrowth = new(), OpenEquipmentManagement = new(), OpenShop = new(),
        NextChapterButton = new(), PrevChapterButton = new(), EnterGameButton = new();
    public readonly StringField ChapterNumber = new(), Chaptername = new(), ChapterProgress = new(), RequiedKey = new(), AccomplishText = new();
    public readonly BoolField IsReady = new(), ActiveStageRewardNewTag = new(), ActiveDim = new(), ActiveNewChapterOpenEffect = new(),
        ActiveAccomplishText = new();
    public readonly SpriteField ChapterImage = new();
    public readonly GameControlHolderField Hero = new();
}
