/*
 * Carries one player of a found match from the server's message to a row in the list. The data
 * object takes its values from the message once, and only IsConfirmed changes later, as answers
 * arrive. The row sets its tag, rim and dimming on every call of Show, but the portrait only if it
 * differs from the one drawn last.
 */
using Kiv.Client.Widgets;

namespace Kiv.Client.Lobby;

/// <summary>A player in a found match.</summary>
public sealed class MatchConfirmProfileScrollItemData : JOVScrollItemData
{
    public MatchConfirmProfileScrollItemData(SCMatchConfirm.MatchConfirmInfo info, bool isLadderMatch = false)
    {
        LoginID = info.open_id;
        IsMe = DataManager.User.IsMe(info.open_id);
        IsConfirmed = info.confirmed;
        IsLadderMatch = isLadderMatch;
        Picture = new PlayerPicture(info.profile_image_index, info.profile_border, info.platform_picture, info.uploaded_picture_url);
    }

    public string LoginID { get; }
    public bool IsMe { get; }
    public bool IsConfirmed { get; set; }

    /// <summary>Before a ladder match, players mustn't recognise each other.</summary>
    public bool IsLadderMatch { get; }

    public PlayerPicture Picture { get; }
}

public sealed class MatchConfirmProfileScrollItem : JOVScrollItem<MatchConfirmProfileScrollItemData>
{
    public const int DEFAULT_PROFILE_BORDER_ID = 7000000;

    /// <summary>
    /// Null until the first drawing, so the first comparison fails and the portrait is drawn.
    /// IsHidden is part of the comparison because the same picture is drawn differently in a ladder
    /// match.
    /// </summary>
    private (PlayerPicture Picture, bool IsHidden)? _shown;

    public Portrait Icon = null!;
    public SceneObject MeTag = null!, RimObject = null!, DimObject = null!;

    protected override void Show(MatchConfirmProfileScrollItemData member)
    {
        MeTag.ActiveSelf = member.IsMe;
        RimObject.ActiveSelf = member.IsConfirmed;
        DimObject.ActiveSelf = !member.IsConfirmed;
        // All rows are drawn again whenever a player accepts. Their pictures mustn't be downloaded again.
        if (_shown == (member.Picture, member.IsLadderMatch))
            return;
        _shown = (member.Picture, member.IsLadderMatch);
        if (!member.IsLadderMatch)
        {
            Icon.Show(member.Picture);
            return;
        }

        // Neither the member's picture nor their border is passed on here, as either could reveal
        // who they are.
        Icon.Show(null, DEFAULT_PROFILE_BORDER_ID);
        Icon.Picture.Texture = UIResourceWrapper.UnknownProfileTexture;
    }
}
