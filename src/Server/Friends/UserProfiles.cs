/*
 * Answers requests for a player's profile and for the characters they own. Visit is the gate for
 * what a player may hide: it finds the account and applies IsOpen, and the gift history uses it
 * too. Show lets the plain card past that gate with some fields blanked, fills the common fields
 * and adds the section that fits the requested type. Last it raises ProfileDescribed, so that
 * listeners can complete the same object before it is sent.
 */
namespace Kiv.Server;

/// <summary>A profile is about to be shown. Features add their own parts to it.</summary>
public sealed record ProfileDescribed(Account Account, PbUserProfile Profile);

/// <summary>Shows a player's profile: name, looks and records, and the player's relation to the viewer.</summary>
internal static class UserProfiles
{
    private const int TopSenders = 8;

    /// <summary>The account whose profile the player wants to see. Refuses a private profile.</summary>
    public static Account Visit(Call call, string? openId)
    {
        // The two refusals carry different codes, so a client can tell a missing account from a
        // private one. Players always pass the second test for their own account.
        var account = call.Find(openId) ?? throw new Refusal(EC_USER_UNREGISTERED);
        Refusal.Unless(IsOpen(account), EC_IGNORE_SHOW_PROFILE);
        return account;
    }

    /// <summary>Whether the player who asks may see more of the account than its card.</summary>
    public static bool IsOpen(Account account) => account == account.Call.Me || account.Get<Settings>().CanShowProfile;

    [Handler]
    private static SCOpenShowroom ShowCharacters(Call call, CSOpenShowroom request)
    {
        var (owner, reply) = (Visit(call, request.target_id), new SCOpenShowroom());
        // A character counts as owned from grade 1 of its piece, the same rule that Dressing
        // applies. Type2 of the piece's row is the id of the character.
        reply.characters.AddRange(
            owner.Inventory.OfType(EItemType1.kCharacterPiece).Where(piece => piece.Holding.Grade > 0).Select(piece =>
                owner.DescribeCharacter(piece.Row.Type2)));
        return reply;
    }

    [Handler]
    private static SCUserProfile Show(Call call, CSUserProfile request)
    {
        // The card of a player is for everybody, because it has the buttons to block and report the player.
        var isCard = request.profile_type == UserProfileType.UPT_NONE;
        // The card skips Visit and with it the privacy test, but an unknown id is refused either
        // way.
        var account = isCard ? call.Find(request.profile_id) ?? throw new Refusal(EC_USER_UNREGISTERED) : Visit(call, request.profile_id);
        // IsOpen can be false here only for a card, since Visit has already refused the other
        // pages of a private profile.
        var (profile, loadout, isOpen) = (account.Profile, account.Get<Loadout>(), IsOpen(account));
        // If a stranger asks for a private profile with UPT_NONE, they get a card with is_private
        // set and an empty greeting and region. With UPT_GAME they get a refusal instead. A
        // section that wasn't asked for stays null, and its data isn't gathered.
        var shown = new PbUserProfile
        {
            profile_type = request.profile_type,
            openid = account.OpenId,
            nickname = profile.Nickname,
            level = profile.Level,
            gender = profile.Gender,
            profile_image_idx = profile.Image,
            profile_border = profile.Border,
            greeting = isOpen ? profile.Greeting : "",
            status = account.StatusFor(call.Me),
            is_private = !isOpen,
            club_name = Club.Of(account)?.Name,
            current_character = account.DescribeCharacter(loadout.Character),
            region = isOpen ? profile.Region : "", uploaded_picture_url = Album.PhotoOf(account),
            game_data = request.profile_type == UserProfileType.UPT_GAME ? DescribePlay(account) : null,
            fame_data = request.profile_type == UserProfileType.UPT_FAME ? DescribeFame(account) : null,
            social_data = request.profile_type == UserProfileType.UPT_SOCIAL ? DescribeCircle(account) : null,
        };
        // 0 stands for no pet; the field is then left unset.
        if (loadout.Pet != 0)
            shown.current_pet_id = loadout.Pet;
        // Has to come after the fields are filled and before the reply is returned, because
        // listeners write into this very object.
        call.Raise(new ProfileDescribed(account, shown));
        return new() { user_profile = shown };
    }

    private static PbUserProfile.GameData DescribePlay(Account account)
    {
        var records = account.Get<MatchRecords>();
        var play = new PbUserProfile.GameData
        {
            // Clients look for the statistics of these modes in fields of their own.
            standard_stat = new()
            {
                normal_stat = In(GameMode.GM_STANDARD), normal_1v1_stat = In(GameMode.GM_STANDARD_1V1), ladder_stat = In(GameMode.GM_STANDARD_LADDER),
            },
            arcade_stat = new()
            {
                clover_stat = In(GameMode.GM_CLOVER), flag_stat = In(GameMode.GM_FLAG), survival_indiv_stat = In(GameMode.GM_SURVIVAL_INDIV),
                survival_team_stat = In(GameMode.GM_SURVIVAL_TEAM), zorevuro_coop_stat = In(GameMode.GM_ZOREVURO_COOP),
            },
            new_match_stat = new(),
        };
        play.ladder_profiles.AddRange(account.Get<Standing>().Ladders);
        // The full list goes out as well, so a mode with a field of its own above is sent in both
        // places.
        play.new_match_stat.stats.AddRange(records.Statistics);
        play.new_match_history.AddRange(records.History);
        return play;

        // Null if the account has no statistics for the mode, which leaves that field empty.
        PbStatMatchMode? In(GameMode mode) => records.Statistics.Find(stat => stat.game_mode_id == (int)mode);
    }

    private static PbUserProfile.FameData DescribeFame(Account account)
    {
        var fame = new PbUserProfile.FameData();
        // Honors are stored as counts by honor id, so each pair becomes one entry.
        fame.honors.AddRange(account.Get<MatchRecords>().Honors.Select(honor => new PbUserProfile.FameData.HonorCount { id = honor.Key, count = honor.Value }));
        return fame;
    }

    private static PbUserProfile.SocialData DescribeCircle(Account account)
    {
        var (circle, flowers) = (account.Get<Circle>(), account.Get<Flowers>());
        var social = new PbUserProfile.SocialData { friend_count = circle.Followed.Count, fan_count = circle.Fans.Count, charisma = flowers.Charm };
        var collection = InventoryLists.Collection(account.Inventory);
        social.total_costume_point = collection.total_costume_point;
        social.costume_count = collection.costume_count;
        // Senders holds an amount for each open id. Sorting comes before the lookup, so the result
        // has the biggest givers first as long as FindAll keeps the order of the ids. Take comes
        // after it and so counts accounts, not ids.
        foreach (var sender in account.Call.FindAll(flowers.Senders.OrderByDescending(given => given.Value).Select(given => given.Key)).Take(TopSenders))
        {
            social.flower_sender_list.Add(new()
            {
                open_id = sender.OpenId, profile_image_idx = sender.Profile.Image, profile_border = sender.Profile.Border, uploaded_picture_url =
                    Album.PhotoOf(sender),
            });
        }
        return social;
    }
}
