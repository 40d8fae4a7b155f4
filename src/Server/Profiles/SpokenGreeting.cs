namespace Kiv.Server;

/// <summary>A recorded greeting that visitors of a profile can listen to.</summary>
[Stored("spoken-greeting")]
internal sealed class SpokenGreeting
{
    /// <summary>Null until the player has recorded one.</summary>
    public string? File { get; set; }

    public int Seconds { get; set; }
    public int Plays { get; set; }

    /// <param name="file">Null deletes the greeting.</param>
    public static void Replace(Account account, string? file, int seconds = 0)
    {
        var greeting = account.Get<SpokenGreeting>();
        if (greeting.File is { } old)
            FileStore.Delete(account.Call, old);
        (greeting.File, greeting.Seconds, greeting.Plays) = (file, seconds, 0);
    }

    [Handler(MaintenanceContent.MC_PROFILE)]
    private static SCVoicePlay CountPlay(Call call, CSVoicePlay request)
    {
        var owner = UserProfiles.Visit(call, request.user_id);
        var greeting = owner.Get<SpokenGreeting>();
        Refusal.If(greeting.File == null, EC_FILE_NOT_FOUND);
        // Players who listen to their own greeting don't count.
        if (owner != call.Me)
            greeting.Plays++;
        return new() { count = greeting.Plays };
    }

    [Listener]
    private static void Describe(Call call, ProfileDescribed shown)
    {
        if (shown.Profile.social_data is { } social && shown.Account.Get<SpokenGreeting>() is { File: { } file } greeting)
            social.voice_info = new() { voice_url = Album.AddressOf(call, file), play_count = greeting.Plays, voice_length = greeting.Seconds };
    }
}
