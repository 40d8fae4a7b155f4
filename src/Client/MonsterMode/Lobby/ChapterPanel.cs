/*
 * Lets the player leaf through the chapters and shows the selected one on the lobby's view. The
 * two arrow buttons only change SelectedChapter; the lobby calls Update regularly, which redraws
 * when the selection or the stored progress differs from _shown. The lobby reads SelectedChapter
 * when the player starts a run.
 */
using Kiv.Client.Widgets;
using Kiv.Tables.Monster;

namespace Kiv.Client.MonsterMode;

/// <summary>
/// Shows the chapter to play, the player's best result in it, and the next reward. At first it shows the highest unlocked chapter.
/// </summary>
internal sealed class ChapterPanel
{
    private readonly ProxyData_MMLobby _view;
    private (int Selected, int MaxChapter, int MaxStage, int Claimed)? _shown;

    public ChapterPanel(ProxyData_MMLobby view)
    {
        (_view, SelectedChapter) = (view, Exists(Me.MaxChapter) ? Me.MaxChapter : 1);
        view.NextChapterButton.Value = () => Select(SelectedChapter + 1);
        view.PrevChapterButton.Value = () => Select(SelectedChapter - 1);
        Update();
    }

    public int SelectedChapter { get; private set; }

    private static MMUserData.ServerDataDef Me => DataManager.MMUser.ServerData;

    public void Update()
    {
        // Everything that triggers a redraw must be in this tuple. The count of claimed rewards is
        // in it because the text about the next reward depends on more than the chapter.
        var now = (SelectedChapter, Me.MaxChapter.Value, Me.MaxStage.Value, Me.StageClearRewardHistory.Value.Count);
        if (_shown == now || MMChaptersTable.GetTableRow(SelectedChapter) is not { } chapter)
            return;
        _shown = now;
        SetCurrentChapterInfo(chapter);
        SetAccomplishText();
    }

    private static bool Exists(int chapter) => MMChaptersTable.GetTableRow(chapter) != null;

    /// <summary>
    /// A chapter without a row leaves the selection as it is, but a locked one can be selected and
    /// looked at.
    /// </summary>
    private void Select(int chapter) => SelectedChapter = Exists(chapter) ? chapter : SelectedChapter;

    private void SetCurrentChapterInfo(MMChaptersTable.MMChaptersData row)
    {
        var isLocked = row.Chapter > Me.MaxChapter;
        var isNew = DataManager.MMUser.CustomData.IsNewChapterOpen;
        // A chapter below the highest one counts as finished, so its best is its last stage. For a
        // locked chapter this value isn't shown.
        var best = row.Chapter < Me.MaxChapter ? row.MaxStage : Me.MaxStage;
        _view.ChapterNumber.Value = I18N.Format("MM_LOBBY:WORD_CHAPTER_NUMBER", row.Chapter);
        _view.Chaptername.Value = I18N.Get(row.ChapterName);
        _view.ChapterImage.Value = UIResourceWrapper.LoadChapterSprite(row.ImagePath);
        // Don't count the first room, which is a small fight to warm up.
        _view.ChapterProgress.Value = isLocked ? I18N.Format("MM_LOBBY:MSG_CONDITION_ENTER", row.Chapter - 1)
            : I18N.Format("MM_LOBBY:WORD_BEST_SCORE", Math.Max(best, 1) - 1, row.MaxStage - 1);
        _view.RequiedKey.Value = $"{row.RequiredKey}";
        _view.ActiveDim.Value = isLocked;
        _view.EnterGameButton.Enable = !isLocked;
        _view.PrevChapterButton.Enable = Exists(row.Chapter - 1);
        _view.NextChapterButton.Enable = Exists(row.Chapter + 1);
        _view.ActiveNewChapterOpenEffect.Value = isNew && row.Chapter == Me.MaxChapter;
        // Clears the flag once the effect is on, so that the next redraw doesn't start it again.
        if (_view.ActiveNewChapterOpenEffect)
            isNew.Value = false;
    }

    private void SetAccomplishText()
    {
        var next = StageImplMMStageReward.NextReward;
        _view.ActiveAccomplishText.Value = next != null;
        _view.ActiveStageRewardNewTag.Value = _view.ButtonStageReward.IsDefault.Value = StageImplMMStageReward.CheckRewardAvailable();
        _view.AccomplishText.Value = next == null ? ""
            : next.IsForClearing() ? I18N.Format("MM_LOBBY:MSG_NEXT_CLEAR", next.Chapter)
            : I18N.Format("MM_LOBBY:MSG_NEXT_ACHIEVEMENT", next.Chapter, next.Stage);
    }
}
