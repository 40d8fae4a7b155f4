using System.Numerics;
using Kiv.Simulation.Referee;

namespace Kiv.Client.Match;

/// <summary>The final table after a match on this computer, with buttons to play again or to leave.</summary>
public sealed class ProxyData_MatchResult : ProxyData
{
    // Heights within the table.
    private const float Frame = 220, Row = 54;
    private const int MostRows = 8;

    public readonly StringField Title = new();

    /// <summary>True if players had friends whom they could free.</summary>
    public readonly BoolField ShowsSaves = new();
    public readonly JOVRectTransformField Window = new();
    public readonly ItemDataListField Ranks = new();
    public readonly ButtonField Again = new();
    public readonly ButtonField Quit = new();

    /// <param name="end">Called when the user closes the table. The value is true if the user wants another match.</param>
    public void Show(IReadOnlyList<MatchRank> ranks, HudToken token, Action<bool> end)
    {
        Title.Value = I18N.Get(LocalMatchSource.FindOutcome(ranks, token.View.Options.People) switch
        {
            null => "RESULT:WORD_OVER",
            MatchOutcome.Win => "RESULT:WORD_WIN",
            MatchOutcome.Draw => "RESULT:WORD_DRAW",
            _ => "RESULT:WORD_LOSE",
        });
        ShowsSaves.Value = ranks.DistinctBy(static rank => rank.Player.Team).Count() < ranks.Count;
        Window.SetValue(JOVRectTransformField.ERectTransformCommand.kSizeDelta, new Vector2(720, Frame + Row * Math.Min(ranks.Count, MostRows)));
        Ranks.Value = [.. ranks.Select(rank => new MatchRankData(
            rank, token.GetName(rank.Player), token.GetColor(rank.Player), ShowsSaves, token.View.IsPlayedHere(rank.Player)))];
        Again.Value = () => end(true);
        Quit.Value = () => end(false);
    }
}

public sealed class MatchRankData(MatchRank rank, string name, int color, bool showsSaves, bool isPlayedHere) : JOVScrollItemData
{
    public MatchRank Rank => rank;
    public string Name => name;
    public int Color => color;
    public bool ShowsSaves => showsSaves;
    public bool IsPlayedHere => isPlayedHere;
}

public sealed class MatchRankItem : JOVScrollItem<MatchRankData>
{
    public JOVImage Head = null!;
    public JOVImage Own = null!;
    public JOVImage Team = null!;
    public JOVText Place = null!;
    public JOVText Name = null!;
    public JOVText Kills = null!;
    public JOVText Saves = null!;
    public JOVText Deaths = null!;

    protected override void Show(MatchRankData data)
    {
        var rank = data.Rank;
        Own.Object.ActiveSelf = data.IsPlayedHere;
        Head.Sprite = Pictures.Head(rank.Player.CharacterType, data.Color);
        Team.Sprite = Pictures.TeamSign(data.Color);
        (Place.Text, Name.Text) = ($"{rank.Place}", data.Name);
        Kills.Text = $"{rank.Kills}";
        Saves.Text = data.ShowsSaves ? $"{rank.Saves}" : "";
        Deaths.Text = $"{rank.Deaths}";
    }
}
