/*
 * Presents the best player of a match with figure, title, score and honours, then closes by
 * itself. Present fills the view and waits until the time runs out or the user skips. Meanwhile
 * ShowChatBubble can add speech to the figure, using the _view and _loginID that Present stored.
 * Close drops the bubbles' disposables and the view, after which further chat is ignored.
 */
using System.Collections;
using Kiv.Client.Figures;
using Kiv.Client.Rooms;
using Kiv.Tables.Characters;
using Kiv.Tables.Config;
using R3;

namespace Kiv.Client.Results;

/// <summary>Shows the best player for a few seconds.</summary>
[ScreenOf(StageEnum.kGameScoreResult)]
public sealed class StageImplMVP : StageImpl
{
    private const int DefaultSeconds = 4;

    private readonly CompositeDisposable _sounds = [];
    private ProxyData_Result_MVP? _view;
    private string _loginID = "";

    public IEnumerator Present(FinishedMatch match, PlayerSlotData best)
    {
        var view = _view = KivUIs.Instance.Open<ProxyData_Result_MVP>(UISlotType.kScoreResult_MVP);
        var isZombie = match.IsZombie(best);
        (IsVisible, _loginID, view.Background.Value) = (true, best.OpenId, match.Backdrop);
        view.Place.ShowFigure(best.Character, JOVMeshCharacter.EState.kPraise, JOVMeshPet.EState.kHappy, isZombie, match.ColorOf(best));
        // A hunter wears no costume, but keeps the foothold.
        if (isZombie)
            view.Place.Decoration.SetFoothold(best.Character.Parts.ElementAtOrDefault((int)SlotType.ST_FOOTHOLD - 1));
        view.Place.OpenId = best.OpenId;
        view.Place.ShowAutoEmoji(best.Character.GetAutoEmoji(SlotType.ST_MVP_EMOJI));
        // A title ID without a row in the table leaves the title empty.
        view.MvpTitle.Value = MVPTable.GetTableRow(match.ResultOf(best).mvp_title_id) is { } row ? I18N.Get(row.Title) : "";
        (view.Nickname.Value, view.ClubText.Value) = (best.Name, best.ClubName);
        view.Report.ShowForMvp(match, best);
        // Honours go here in their table order because ShowForMvp leaves them out of the report.
        // Only as many as there are slots are shown.
        foreach (var (shown, honor) in view.HonorSets.Zip(match.HonorsOf(best).OrderBy(static honor => honor.Order)))
            shown.Show(honor);
        SoundClipController.Instance.PlayFXClip(isZombie ? "zombie_MVP" : $"emo_praise_{CharacterTable.GetTableRow(best.Character.Id)?.Name}");
        // Unscaled time keeps the length of the show independent of the game's time scale.
        var end = Host.Current.Clock.UnscaledTime + ConfigGlobalTable.GetInt("Mvp:ShowTimeInSec", DefaultSeconds);
        var isSkipped = false;
        view.SkipButton.Value = () => isSkipped = true;
        yield return Wait.Until(() => isSkipped || Host.Current.Clock.UnscaledTime >= end);
        Close();
    }

    public void ShowChatBubble(string loginID, string text, ChatActing? acting)
    {
        // Messages from other players are dropped, as are those that arrive when _view is null.
        // Say may return nothing to keep.
        if (loginID == _loginID && _view?.Place.Say(text, isTeamChat: false, acting) is { } sound)
            _sounds.Add(sound);
    }

    public override bool Close()
    {
        if (!IsVisible)
            return true;
        // Clear disposes the entries but leaves the collection usable for the next Present, which
        // Dispose would not.
        _sounds.Clear();
        _view.Unload();
        (_view, IsVisible) = (null, false);
        return base.Close();
    }

    public override void ExitStage(StageEnum targetStage) => Close();
}

public sealed class ProxyData_Result_MVP : ProxyData
{
    public readonly SpriteField Background = new();
    public readonly StringField MvpTitle = new(), Nickname = new(), ClubText = new();
    public readonly ButtonField SkipButton = new();
    public readonly ResultPlace Place = new();
    public readonly ScoreReport Report = new();
    /// <summary>
    /// The capacity and the number of created entries must stay equal.
    /// </summary>
    [FieldCapacity(10)] public readonly ScoreReport.Honor[] HonorSets = Populate<ScoreReport.Honor>(10);
}
