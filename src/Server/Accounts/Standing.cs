namespace Kiv.Server;

/// <summary>
/// An account's rating and tier on each ladder. All ladders are there from the start, since clients only know those that the login brings.
/// </summary>
[Stored("standing")]
public sealed class Standing
{
    public const int FirstRating = 1000;

    public List<PbLadderProfile> Ladders { get; set; } =
    [
        new() { ranking_mode = RankingMode.RM_LADDER_REVIVAL, ladder_rating = FirstRating },
        new() { ranking_mode = RankingMode.RM_LADDER_SURVIVAL, ladder_rating = FirstRating },
        new() { ranking_mode = RankingMode.RM_LADDER_CASUAL, ladder_rating = FirstRating },
    ];

    [Listener]
    private static void Describe(Call call, LoggedIn login) => login.User.ladder_profiles.AddRange(login.Account.Get<Standing>().Ladders);
}
