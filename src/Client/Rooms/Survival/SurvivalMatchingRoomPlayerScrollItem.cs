/*
 * Carries one player's entry in the survival list from the room's data to the screen. The data
 * class works out name, picture, team name and colour once, when it is created, so a changed
 * player needs a new row; the item's Show only copies them into its widgets.
 */
using Kiv.Client.Widgets;

namespace Kiv.Client.Rooms;

public sealed class SurvivalMatchingRoomPlayerScrollItemData(PlayerSlotData player, int colorIndex, bool isTeamSurvival) : JOVScrollItemData
{
    public string Nickname { get; } = player.Name;
    public PlayerPicture Picture { get; } = PlayerPicture.Of(player);
    public bool IsTeamSurvival => isTeamSurvival;
    /// <summary>
    /// Team 0 becomes the letter A and team 2 becomes C.
    /// </summary>
    public string TeamName { get; } = I18N.Format("COMMON:WORD_SURVIVAL_TEAM_NAME", (char)('A' + player.Team));
    public Color TeamColor { get; } = GraphicConstant.Instance.InGameUITeamColors.GetOrDefault(colorIndex, Color.Black);
}

public sealed class SurvivalMatchingRoomPlayerScrollItem : JOVScrollItem<SurvivalMatchingRoomPlayerScrollItemData>
{
    public Portrait Portrait = null!;
    public JOVText NicknameText = null!, TeamFrameText = null!;
    public JOVImage TeamFrameImage = null!;

    protected override void Show(SurvivalMatchingRoomPlayerScrollItemData data)
    {
        Portrait.Show(data.Picture);
        (NicknameText.Text, TeamFrameText.Text) = (data.Nickname, data.TeamName);
        TeamFrameImage.Object.ActiveSelf = data.IsTeamSurvival;
        TeamFrameImage.Color = data.TeamColor;
    }
}
