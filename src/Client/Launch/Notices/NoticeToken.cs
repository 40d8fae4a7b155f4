namespace Kiv.Client.Launch;

public enum ENoticeSceneType { kUndefined, kLoginSceneWindow, kLoggedInSceneWindow, kRollingBoard }

public enum ENoticeScreenOrientationType { kSensor, kPortrait, kLandscape }

/// <param name="Path">Of a file, or without a hash of a picture in the game's own content.</param>
/// <param name="Hash">The file's MD5 in hexadecimal digits.</param>
public sealed record NoticePictureToken(string Path, ENoticeScreenOrientationType ScreenOrientation, string Hash);

/// <summary>Something the server's operator has to say. Times are UTC.</summary>
public sealed record NoticeToken(string MessageId)
{
    public string RelatedOpenId { get; init; } = "";

    /// <summary>Opens when the notice is clicked.</summary>
    public string MessageUrl { get; init; } = "";

    public int MessageType { get; init; }
    public string MessageScene { get; init; } = "";
    public DateTime StartTime { get; init; }

    /// <summary>It still shows at this moment.</summary>
    public DateTime EndTime { get; init; }

    /// <summary>When this changes, a notice that was read is shown again.</summary>
    public DateTime UpdateTime { get; init; }

    public int ContentType { get; init; }

    /// <summary>Smaller ones come first. At 0 it can't wait, such as word of a restart, and shows even to those who are in a match.</summary>
    public int MessageOrder { get; init; }

    public bool IsUrgent => MessageOrder <= 0;

    public int TweenSpeed { get; init; }
    public string MessageTitle { get; init; } = "";
    public string MessageContent { get; init; } = "";
    public string ContentUrl { get; init; } = "";
    public NoticePictureToken[] Pictures { get; init; } = [];
    public TimeSpan RepeatInterval { get; init; }
}
