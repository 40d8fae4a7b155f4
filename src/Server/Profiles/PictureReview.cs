namespace Kiv.Server;

/// <summary>Whether new pictures of albums wait until the operator has looked at them, and which do.</summary>
[Stored("picture-review")]
internal sealed class PictureReview
{
    public bool IsOn { get; set; }

    /// <summary>Owners by the number of their picture.</summary>
    public Dictionary<int, string> Owners { get; set; } = [];

    /// <summary>Forgets those that their owners have deleted.</summary>
    public static List<(Account Owner, AlbumPicture Picture)> Waiting(Call call)
    {
        var (owners, waiting) = (call.Data.Get<PictureReview>().Owners, new List<(Account, AlbumPicture)>());
        foreach (var (number, openId) in owners.ToList())
        {
            if (call.Find(openId) is { } owner && owner.Get<Album>().Pictures.Find(picture => picture.Id == number) is { } picture)
                waiting.Add((owner, picture));
            else
                owners.Remove(number);
        }
        return waiting;
    }

    /// <summary>While the operator wants to look first, it waits. False when it is shown at once.</summary>
    public static bool TryHold(Account owner, AlbumPicture picture)
    {
        var review = owner.Call.Data.Get<PictureReview>();
        if (!review.IsOn)
            return false;
        review.Owners[picture.Id] = owner.OpenId;
        picture.State = PictureInspectionType.PIT_INSPECTION;
        return true;
    }

    public static void Decide(Account owner, AlbumPicture picture, bool isRejected)
    {
        owner.Call.Data.Get<PictureReview>().Owners.Remove(picture.Id);
        picture.State = isRejected ? PictureInspectionType.PIT_REJECT : PictureInspectionType.PIT_DONE;
        if (isRejected)
            Moderation.Notify(owner, RegularMailing.REPORT_PHOTO_REMOVED);
        else
            News.Post(owner, SocialActionType.SAT_UPLOAD_PICTURE, picture.File);
    }
}
