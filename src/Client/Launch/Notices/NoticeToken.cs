namespace Kiv.Client.Launch;

public enum ENoticeSceneType { kUndefined, kLoginSceneWindow, kLoggedInSceneWindow, kRollingBoard }

public enum ENoticeScreenOrientationType { kSensor, kPortrait, kLandscape }

/// <param name="Path">The path of a file. If there is no hash, the path of a picture in the game's own content.</param>
/// <param name="Hash">The file's MD5 in hexadecimal digits.</param>
public sealed record NoticePictureToken(string Path, ENoticeScreenOrientationType ScreenOrientation, string Hash);

/// <summary>A notice from the server's operator. Times are in UTC.</summary>
public sealed record NoticeToken(string MessageId)
{
    public string RelatedOpenId { get; init; } = "";

    /// <summary>The link that opens when the player clicks the notice.</summary>
    public string MessageUrl { get; init; } = "";

    public int MessageType { get; init; }
    public string MessageScene { get; init; } = "";
    public DateTime StartTime { get; init; }

    /// <summary>The last moment at which the notice is shown.</summary>
    public DateTime EndTime { get; init; }

    /// <summary>If this changes, the notice is shown again to players who have read it.</summary>
    public DateTime UpdateTime { get; init; }

    public int ContentType { get; init; }

    /// <summary>Notices with smaller numbers come first.</summary>
    public int MessageOrder { get; init; }

    public int TweenSpeed { get; init; }
    public string MessageTitle { get; init; } = "";
    public string MessageContent { get; init; } = "";
    public string ContentUrl { get; init; } = "";
    public NoticePictureToken[] Pictures { get; init; } = [];
    public TimeSpan RepeatInterval { get; init; }
}
