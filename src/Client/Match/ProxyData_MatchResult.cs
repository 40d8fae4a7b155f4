using Kiv.Client.Hud;
using Kiv.Client.Ui.Framework.Binding;
using Kiv.Client.Ui.Framework.Controls;
using Kiv.Client.Ui.Framework.Lists;
using Kiv.Client.Ui.Framework.Texts;
using Kiv.Simulation.Referee;

namespace Kiv.Client.Match;

/// <summary>How a match ended and who did what; then another one or the way out.</summary>
public sealed class ProxyData_MatchResult : ProxyData
{
    public readonly StringField Title = new();
    public readonly SpriteField OwnSign = new();
    public readonly SpriteField OtherSign = new();
    public readonly JOVRectTransformField Window = new();
    public readonly ItemDataListField Ranks = new();
    public readonly ButtonField Again = new();
    public readonly ButtonField Quit = new();
}

public sealed class MatchRankData(MatchRank rank, string name) : JOVScrollItemData
{
    public MatchRank Rank => rank;
    public string Name => name;
}

public sealed class MatchRankItem : JOVScrollItem
{
    public JOVImage Head = null!;
    public JOVImage Own = null!;
    public JOVImage Team = null!;
    public JOVText Place = null!;
    public JOVText Name = null!;
    public JOVText Kills = null!;
    public JOVText Saves = null!;
    public JOVText Deaths = null!;

    public override void RefreshItemView(JOVScrollItemData? itemData)
    {
        if (itemData is not MatchRankData { Rank: var rank, Name: var name })
            return;
        var color = HudToken.GetColor(rank.Player.Team);
        Own.Object.ActiveSelf = rank.Player.IsMe;
        Head.Sprite = Pictures.Head(rank.Player.CharacterType, color);
        Team.Sprite = Pictures.Hud($"portrait_{color}_sign");
        (Place.Text, Name.Text) = ($"{rank.Place}", name);
        (Kills.Text, Saves.Text, Deaths.Text) = ($"{rank.Kills}", $"{rank.Saves}", $"{rank.Deaths}");
    }
}
