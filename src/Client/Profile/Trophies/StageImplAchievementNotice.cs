using Kiv.Client.Lobby;
using Kiv.Client.Widgets;
using Kiv.Tables.Economy.Growth;

namespace Kiv.Client.Profile;

/// <summary>
/// Shows new trophies one at a time. The first come with the other popups when the player enters the lobby; later ones come whenever the
/// lobby is idle.
/// </summary>
[ScreenOf(StageEnum.kLobby)]
public sealed class StageImplAchievementNotice : StageImpl, IEntryPopup
{
    private AchievementNotificationPopupImpl? _popup;
    private bool _isStopped;

    public IEnumerable<UISlotType> EntrySlots => [UISlotType.kProfile_Popup_AchievementNoticePopup];

    private static List<SCAchievementNotification> Waiting => DataManager.Profiles.CustomData.AchievedTrophyList.Value;
    private static bool IsTutorialDue => UISceneManager.IsTutorialRunning() || StageTutorials.AreDue(StageEnum.kLobby);

    public void ShowAtEntry(UISlotType slot, Action next) => ShowNext(next);

    public override void UpdateImpl()
    {
        if (Waiting.Count > 0 && !_isStopped && !UISceneManager.HasOpenPopup && GameStageLobby.Instance is { IsIdle: true, Matching.IsUnderWay: false })
            ShowNext(null);
    }

    /// <summary>Stops the notices during a ceremony. A notice that this interrupts is shown again afterwards.</summary>
    public void StopAchievementNotification()
    {
        _isStopped = true;
        _popup?.Unload();
    }

    public void StartAchievementNotification() => _isStopped = false;

    public override void ExitStage(StageEnum targetStage)
    {
        _isStopped = false;
        _popup?.Unload();
    }

    private void ShowNext(Action? onDone)
    {
        Waiting.RemoveAll(static notice => AchievementTable.GetTableRow(notice.achievement_id) == null);
        if (Waiting is not [var first, ..] || IsTutorialDue || !LobbyPace.MayAnnounce)
        {
            onDone?.Invoke();
            return;
        }
        LobbyPace.OnInterrupted();
        // The trophy stays in the list until the player has closed the popup.
        (_popup = new(() =>
        {
            Waiting.Remove(first);
            ShowNext(onDone);
        })).Open(AchievementTable.GetTableRow(first.achievement_id)!, first.trophy);
    }

    private sealed class AchievementNotificationPopupImpl(Action onClose) : OwningPopup(UISlotType.kProfile_Popup_AchievementNoticePopup)
    {
        public void Open(AchievementTable.AchievementData row, AchievementTrophy grade)
        {
            var view = Open<ProxyData_Profile_AchievementNotification>();
            view.AchievementName.Value = I18N.Get(row.Name);
            view.ExplainText.Value = I18N.Format(row.Description, TrophyCup.GoalOf(row, grade));
            view.Trophy.Show(row, grade, isWon: true);
            view.CloseButton.Value = () => ClosePopup();
            SoundClipController.Instance.PlayFXClip("achievement_notice");
        }

        public override bool ClosePopup()
        {
            Unload();
            onClose();
            return true;
        }
    }
}

public sealed class ProxyData_Profile_AchievementNotification : ProxyData
{
    public readonly ButtonField CloseButton = new();
    public readonly StringField AchievementName = new(), ExplainText = new();
    public TrophyCup Trophy = null!;
}
