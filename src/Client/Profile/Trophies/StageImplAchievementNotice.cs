using Kiv.Client.Lobby;
using Kiv.Client.Widgets;
using Kiv.Engine.Ui;
using Kiv.Tables.Economy.Growth;

namespace Kiv.Client.Profile;

/// <summary>
/// Shows new trophies, one after another, in the lobby and on its screens. They wait while a window is open, while
/// the player is writing, and during the search for a match.
/// </summary>
[ScreenOf(StageEnum.kLobby)]
public sealed class StageImplAchievementNotice : StageImpl, IEntryPopup
{
    private AchievementNotificationPopupImpl? _popup;
    private Action? _openNext;
    private bool _isStopped;

    public IEnumerable<UISlotType> EntrySlots => [UISlotType.kProfile_Popup_AchievementNoticePopup];

    private static List<SCAchievementNotification> Waiting => DataManager.Profiles.CustomData.AchievedTrophyList.Value;

    public override void EnterStage() => DataManager.Profiles.LoadAchievedTrophyList();

    public override void UpdateImpl()
    {
        if (Waiting is [var first, ..] && !_isStopped && !UISceneManager.HasOpenPopup && InputField.Focused == null && !UISceneManager.IsTutorialRunning()
            && !StageTutorials.AreDue(StageEnum.kLobby)
            && GameStageLobby.Instance is { IsSettled: true, IsLeaving: false, IsPausedUpdatingTopUserInfo: false, Matching.IsUnderWay: false })
            Show(first);
    }

    public void ShowAtEntry(UISlotType slot, Action next)
    {
        if (Waiting is not [var first, ..] || _isStopped || GameStageLobby.Instance.Matching.IsUnderWay)
        {
            next();
            return;
        }
        _openNext = () => ShowAtEntry(slot, next);
        Show(first);
    }

    /// <summary>Stops the notices during a ceremony. A notice that this interrupts is shown again afterwards.</summary>
    public void StopAchievementNotification()
    {
        _isStopped = true;
        _popup?.Unload();
        OpenNext();
    }

    public void StartAchievementNotification() => _isStopped = false;

    public override void ExitStage(StageEnum targetStage)
    {
        (_isStopped, _openNext) = (false, null);
        _popup?.Unload();
    }

    private void OpenNext()
    {
        (var next, _openNext) = (_openNext, null);
        next?.Invoke();
    }

    private void Show(SCAchievementNotification notice)
    {
        if (AchievementTable.GetTableRow(notice.achievement_id) is { } row)
            (_popup = new(Forget)).Open(row, notice.trophy);
        else
            Forget();

        // The trophy stays in the list until the player has closed the popup. By then, the list may have been read again.
        void Forget()
        {
            DataManager.Profiles.SaveAchievedTrophyList(
                Waiting.FindAll(other => (other.achievement_id, other.trophy) != (notice.achievement_id, notice.trophy)));
            OpenNext();
        }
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
