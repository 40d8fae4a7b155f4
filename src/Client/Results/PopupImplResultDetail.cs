using Kiv.Client.Hud;
using Kiv.Client.Models;
using Kiv.Client.Stages;
using Kiv.Client.Ui.Framework.Binding;
using Kiv.Client.Ui.Framework.Controls;
using Kiv.Client.Ui.Framework.Lists;
using Kiv.Client.Ui.Framework.Root;
using Kiv.Client.Ui.Framework.Texts;
using Kiv.Client.Widgets.Parts;
using Kiv.Engine.Drawing;
using Kiv.Engine.Scene;
using Kiv.Protocol;
using R3;

namespace Kiv.Client.Results;

/// <summary>All players of the match, with what each has done.</summary>
public sealed class PopupImplResultDetail() : PopupImpl<AllowBackBtn>(UISlotType.kScoreResult_DetailPopup)
{
    public void Show(FinishedMatch match, bool isTeam)
    {
        CloseIfOpen();
        var view = Open<ProxyData_ScoringModeResultDetailPopup>();
        var showsScore = match.Room.MatchType.Value is ScoringMatchType.SMT_INDIV_EAT_DUMPLING or ScoringMatchType.SMT_TEAM_EAT_DUMPLING
            or ScoringMatchType.SMT_TEAM_MOVE_DUMPLING or ScoringMatchType.SMT_ZOMBIE;
        (view.BoolColumnScore.Value, view.BoolColumnKillCaptureSave.Value, view.CloseButton.Value) = (showsScore, !showsScore, Unload);
        var slots = match.ByPlace.OrderBy(slot => isTeam ? slot.Team == match.Primary.Team ? 0 : 1 : match.ResultOf(slot).survival_ranking);
        view.GameResults.Value = [.. slots.Select(slot => new GameResultDetailScrollItemData { Match = match, Slot = slot, ShowsScore = showsScore })];
    }

    public void CloseIfOpen()
    {
        if (IsShowing)
            Unload();
    }
}

public sealed class ProxyData_ScoringModeResultDetailPopup : ProxyData
{
    public readonly ButtonField CloseButton = new();
    public readonly ItemDataListField GameResults = new();
    public readonly BoolField BoolColumnKillCaptureSave = new(), BoolColumnScore = new();
}

public sealed class GameResultDetailScrollItemData : JOVScrollItemData
{
    public required FinishedMatch Match { get; init; }
    public required PlayerSlotData Slot { get; init; }
    public bool ShowsScore { get; init; }
}

public sealed class GameResultDetailScrollItem : JOVScrollItem<GameResultDetailScrollItemData>
{
    public Portrait Portrait = null!;
    public JOVText PlayerNameLabel = null!, AchievementsLabel = null!;
    public JOVImage TeamMark = null!;
    public JOVImage[] Honors = new JOVImage[3];
    public SceneObject MVPObject = null!, MeObject = null!;

    protected override void Show(GameResultDetailScrollItemData data)
    {
        var (match, slot, result) = (data.Match, data.Slot, data.Match.ResultOf(data.Slot));
        Portrait.Show(new PlayerPicture(slot.ProfileImageIndex, slot.ProfileBorderIndex, slot.PlatformPicture, slot.UploadedPicture));
        (PlayerNameLabel.Text, TeamMark.Sprite) = (slot.Name, Pictures.TeamSign(match.ColorOf(slot)));
        AchievementsLabel.Text = data.ShowsScore ? $"{result.mode_score}" : $"{result.kills} / {result.captures} / {result.saves}";
        (MVPObject.ActiveSelf, MeObject.ActiveSelf) = (result.is_mvp, slot == match.Me);
        List<Sprite> honors = [.. match.HonorsOf(slot)];
        foreach (var (index, icon) in Honors.Index())
            icon.Sprite = honors.ElementAtOrDefault(index);
    }
}
