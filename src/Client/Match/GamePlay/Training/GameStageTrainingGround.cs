/*
 * Runs one visit to the practice stage, from the first log message to the last. EnterStage builds
 * the match, then its presentation, then the settings popup, because each of them needs the one
 * before it. While the stage runs, UpdateStage polls the Tab key and the respawn countdown, and
 * the start show reports through OnStartStep when the top bar may appear. The popup calls back
 * into ChangeCharacter, which swaps the players and rebuilds what shows them. ExitStage releases
 * everything and reports the play time.
 */
using Kiv.Client.Widgets;

namespace Kiv.Client.Match;

/// <summary>Free practice on this computer. The server only receives how long it lasted.</summary>
[Stage(StageEnum.kTrainingGround)]
public sealed class GameStageTrainingGround : GameStage
{
    private const UISlotType TopBar = UISlotType.kGlobal_TopUserInfo;

    private MatchPresentation _presentation = null!;
    private TrainingSettingPopup _popup = null!;
    private double _enterTime;
    /// <summary>
    /// The number shown last. UpdateStage compares against it, so that the label and the sound
    /// change once per whole second and not in every frame.
    /// </summary>
    private int _shownSeconds;
    private bool _leavesAfterCountdown;

    /// <summary>The match of the current visit to this stage.</summary>
    public TrainingMatch Match { get; private set; } = null!;

    public MatchView View => _presentation.View;

    public override InviteAnswer? AnswerToInvitations => InviteAnswer.INVITE_REFUSE_IN_TRIAL;

    private static DataField<int> PlayCount => DataManager.User.CustomData.TrainingGroundPlayCount;

    public override void EnterStage(StageContext? context)
    {
        base.EnterStage(context);
        KivGameServerManager.Instance.SendCSLogTrialField(new CSLogTrialField());
        // The count is raised on entry, so the message that ExitStage sends already includes this
        // visit.
        PlayCount.Value = PlayCount + 1;
        _enterTime = Host.Clock.UnscaledTime;
        _shownSeconds = 0;
        _leavesAfterCountdown = false;
        Match = new TrainingMatch(Host.Resources, DataManager.Characters.ServerData.CurrentCharacterID);
        _presentation = new MatchPresentation(Host, Match, new()
        {
            View = new() { Slots = DressMe() }, HudRows = [], Explains = false, ShowsStats = false, Music = "bgm_free_training",
        });
        _popup = new TrainingSettingPopup(Match, _presentation.Pad!, ChangeCharacter);
        KivUIs.Instance.InactivateSlot(TopBar);
        _presentation.StartShow.ShowsRule = false;
        // Attached before Begin, so that no step of the start show can pass unheard.
        _presentation.StartShow.OnStep += OnStartStep;
        _presentation.Begin();
    }

    public override void UpdateStage()
    {
        base.UpdateStage();
        if (_presentation.Pad is { Locked: false } && Host.Input.WasTabPressed())
            _popup.Show();
        // Rounding up keeps a number on screen until its second is over: 2.1 seconds left show as
        // 3, and 0 appears only when the player is back or has not been popped.
        var seconds = (int)MathF.Ceiling(Match.RespawnsIn ?? 0);
        if (seconds == _shownSeconds)
            return;
        _shownSeconds = seconds;
        _presentation.Info.RespawnTimerContainerActive.Value = seconds > 0;
        _presentation.Info.RespawnTimer.Value = $"{seconds}";
        if (seconds > 0)
            SoundClipController.Instance.PlayFXClip($"count_{seconds}");
    }

    public override void ExitStage()
    {
        base.ExitStage();
        _popup.Unload();
        _presentation.Dispose();
        Match.Dispose();
        // Takes back the settings button that SetTopUserInfo switched on. The user can leave
        // before the bar was ever set up, so a missing proxy is accepted here.
        KivUIs.Instance.FindProxyBySlotType<ProxyData_TopUserInfo>(TopBar)?.GameSettingButtonActive.Value = false;
        KivUIs.Instance.InactivateSlot(TopBar);
        // The cast cuts off the fraction, so 59.9 seconds are reported as 59.
        var seconds = (int)(Host.Clock.UnscaledTime - _enterTime);
        KivGameServerManager.Instance.SendCSLogTrialField(new CSLogTrialField { playcount = PlayCount, playtime = seconds, is_finish = true });
    }

    /// <summary>During the countdown there is no back button yet. The key then leads back as soon as the countdown has ended.</summary>
    public override bool TakeBackKey() => _leavesAfterCountdown = true;

    private void OnStartStep(string step)
    {
        if (step != GameViewServant.EM_END)
            return;
        SetTopUserInfo();
        if (_leavesAfterCountdown)
            UISceneManager.MoveBack();
    }

    private void SetTopUserInfo()
    {
        KivUIs.Instance.ActivateSlot(TopBar);
        var bar = KivUIs.Instance.GetProxyBySlotType<ProxyData_TopUserInfo>(TopBar)!;
        bar.InactivateMoneyInfoAll();
        bar.SetAsShopMode(I18N.Get("TRAINING:WORD_FREE_TRAINING"));
        bar.MailButtonActive.Value = bar.InvitationCenterButtonActive.Value = bar.MenuButtonActive.Value = bar.ChatButtonActive.Value = false;
        bar.GameSettingButtonActive.Value = true;
        bar.GameSetting.Value = $"{I18N.Get("CUSTOMMATCH:OPTION_GAME_OPTION")} (Tab)";
        bar.OnGameSettingButtonClicked.Value = _popup.Show;
        // ExitStage does not clear this handler from the bar. The check makes it do nothing once
        // this stage is no longer the enabled one.
        bar.OnBackStage.Value = () =>
        {
            if (IsMyStageEnabled())
                UISceneManager.MoveBack();
        };
    }

    /// <summary>
    /// Gives an empty list if there is no local data for the character; the view then gets no parts
    /// or balloons for the user.
    /// </summary>
    private StSlotInfo[] DressMe() => DataManager.Characters.GetLocalCharacterData(Match.Me.CharacterType) is { } own
        ? [new(Match.Me.UID) { PartIDs = own.PartIDs, BalloonIDs = own.BalloonIDs }] : [];

    private void ChangeCharacter(int characterID)
    {
        if (characterID == Match.Me.CharacterType)
            return;
        // The old views must go first, while the core still lists the old players. After
        // Match.ChangeCharacter their UIDs can no longer be found there.
        foreach (var player in Match.Core.Players)
            View.Players.Remove(player.UID);
        _presentation.Pad!.TargetPlayer = null;
        Match.ChangeCharacter(characterID);
        // Me is a new player with a new UID by now, so the slots are built again before SyncToCore
        // and ShowPlayers bring in the new players.
        View.Slots = DressMe();
        View.Players.SyncToCore();
        View.ShowPlayers(withEffect: false);
        View.Camera.Follow(Match.Me.UID);
        _presentation.Pad.TargetPlayer = Match.Me;
    }
}
