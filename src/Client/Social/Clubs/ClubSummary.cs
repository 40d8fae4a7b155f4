/*
 * Holds the fields that a club's summary panel is bound to, and fills them from one club at a
 * time. Passing null hides the panel and leaves the old values in the fields.
 */
using Kiv.Client.Widgets;
using Kiv.Tables.Economy.Clubs;

namespace Kiv.Client.Social;

/// <summary>A club's name, policy, level, leader and introduction: <c>use UI/Clubs/Parts/summary</c>.</summary>
public sealed class ClubSummary
{
    public readonly ProxyData.BoolField IsShown = new(), MasterIsComputer = new();
    public readonly ProxyData.StringField Name = new(), Introduction = new(), MasterNickName = new(), MemberCount = new(), Level = new(), Exp = new(),
        Policy = new();
    public readonly ProxyData.SpriteField PolicySign = new();
    public readonly ProxyData.SliderField ExpBar = new();
    public readonly ProxyData.ButtonField CopyName = new();

    public void Show(PbClubInfo? club)
    {
        IsShown.Value = club != null;
        if (club == null)
            return;
        Name.Value = ClubDataWrapper.GetClubNameString(club.name);
        Introduction.Value = club.detail;
        MasterNickName.Value = club.master?.nickname;
        MemberCount.Value = ClubDataWrapper.GetMemberCountString(club.member_count, club.max_member_count);
        MasterIsComputer.Value = ComputerAccount.Is(club.master?.openid);
        (Policy.Value, PolicySign.Value) = ClubDataWrapper.TagOf(club.open_type);
        // Null if the table has no goal for this level: the text is then empty and the bar full.
        // Otherwise 150 of 600 gives "150/600" and 0.25. The cast comes before the division to
        // keep the fraction.
        var goal = ClubExpTable.Get()!.GetGoal(club.club_level);
        Level.Value = I18N.Format("CLUB:WORD_CLUB_LEVEL_DISPLAY", club.club_level);
        (Exp.Value, ExpBar.Value) = goal == null ? ("", 1) : ($"{club.club_exp}/{goal}", (float)club.club_exp / goal.Value);
        // Copies the bare name, without the brackets shown in Name. The action holds on to this
        // club, so each call has to set it again.
        CopyName.Value = () =>
        {
            Host.Current.Platform.Clipboard = club.name;
            Tell.Line("PROFILE:MSG_POPUP_CLUBNAME_COPIED", 1.5f, isModal: false);
        };
    }
}
