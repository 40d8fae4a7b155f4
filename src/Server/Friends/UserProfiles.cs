namespace Kiv.Server;

/// <summary>A profile is about to be shown. Features add what is theirs.</summary>
public sealed record ProfileDescribed(Account Account, PbUserProfile Profile);

/// <summary>A player's profile: who he is, and how he stands with others.</summary>
internal static class UserProfiles
{
    private const int TopSenders = 3;

    [Handler]
    private static SCUserProfile Show(Call call, CSUserProfile request)
    {
        var account = call.Find(request.profile_id) ?? throw new Refusal(EC_USER_NO_EXIST);
        Refusal.Unless(account == call.Me || account.Get<Settings>().CanShowProfile, EC_IGNORE_SHOW_PROFILE);
        var (profile, loadout) = (account.Profile, account.Get<Loadout>());
        var shown = new PbUserProfile
        {
            profile_type = request.profile_type,
            openid = account.OpenId,
            nickname = profile.Nickname,
            level = profile.Level,
            gender = profile.Gender,
            profile_image_idx = profile.Image,
            profile_border = profile.Border,
            greeting = profile.Greeting,
            status = account.Status(),
            club_name = Club.Of(account)?.Name,
            current_character = account.DescribeCharacter(loadout.Character),
            current_pet_id = loadout.Pet,
            social_data = request.profile_type == UserProfileType.UPT_SOCIAL ? DescribeCircle(account) : null,
        };
        call.Raise(new ProfileDescribed(account, shown));
        return new() { user_profile = shown };
    }

    private static PbUserProfile.SocialData DescribeCircle(Account account)
    {
        var (circle, flowers) = (account.Get<Circle>(), account.Get<Flowers>());
        var social = new PbUserProfile.SocialData { friend_count = circle.Followed.Count, fan_count = circle.Fans.Count, charisma = flowers.Charm };
        foreach (var sender in account.Call.FindAll(flowers.Senders.OrderByDescending(given => given.Value).Select(given => given.Key)).Take(TopSenders))
            social.flower_sender_list.Add(new() { open_id = sender.OpenId, profile_image_idx = sender.Profile.Image, profile_border = sender.Profile.Border });
        return social;
    }
}
