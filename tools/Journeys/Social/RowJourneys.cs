/*
 * Puts hand-built social rows into the four lists of a page, takes a picture of them and then
 * clicks one button in each of two lists. The handlers of the rows append to one shared string, so
 * the comparison at the end tells which of them ran. ProxyData_SocialRows holds the lists, which
 * must be filled before the picture.
 */
using Kiv.Client.Social;
using Kiv.Client.Ui;
using Kiv.Client.Widgets;
using Kiv.Journeys.Widgets;
using Kiv.Protocol;
using Kiv.Server;
using EButton = Kiv.Client.Social.FriendManagementScrolltemData.EButton;

namespace Kiv.Journeys.Social;

internal static class RowJourneys
{
    [Journey("Social")]
    private static void Shows_the_rows_that_no_social_screen_has(Driver game)
    {
        game.Prepare();
        var (view, heard) = (Showcase.Open<ProxyData_SocialRows>("lab/socialrows"), "");
        var ann = new PbSimpleUserProfile { openid = "ann", nickname = "Ann", level = 9, profile_image_idx = 2, profile_border = Profile.DefaultBorder };
        var asking = new FriendManagementScrolltemData(new(ann, null) { GreetingMsg = "Let's play!" }) { Dayinfo = "Yesterday" };
        (asking.Buttons[EButton.kRefuseFriend], asking.Buttons[EButton.kConfirmFriend]) = (() => heard += "no ", asking.Buttons.Clear);
        var known = new FriendManagementScrolltemData(new(ann, null));
        known.Buttons[EButton.kChat] = known.Buttons[EButton.kSendPresent] = known.Buttons[EButton.kDeleteFriend] = () => heard += "known ";
        (view.Managed.Value, view.Blocked.Value) = ([asking, known], [new IgnoreUserScrollItemData(ann) { ClearIgnoreUser = id => heard += id }]);
        // The rank also picks the picture and divides 400, so the texts are "Ann: 400" and "Ann:
        // 100".
        view.Ranks.Value = [.. new[] { 1, 4 }.Select(rank => new FlowerListScrollItemData($"Ann: {400 / rank}", 0)
        {
            Player = new() { rank = rank, profile_image_idx = rank, profile_border = Profile.DefaultBorder, gender = Gender.GENDER_FEMALE },
        })];
        view.Senders.Value = [new TopFlowerSenderScrollItemData(new() { profile_image_idx = 3, profile_border = Profile.DefaultBorder })];
        game.Run(0.5f);
        game.Shot("rows");
        game.Row(0, "Managed").Click("Accept");
        // Accept runs Buttons.Clear, which adds nothing to the string but empties the row's
        // buttons, so Decline has to vanish.
        game.Until(() => !game.Row(0, "Managed").Has("Decline"));
        game.Row(0, "Blocked").Click("Unblock");
        // The match is exact, so a stray "no " or "known " would fail it too.
        game.Equal("ann", heard);
    }
}

internal sealed class ProxyData_SocialRows : ProxyData
{
    public readonly ItemDataListField Managed = new(), Blocked = new(), Ranks = new(), Senders = new();
}
