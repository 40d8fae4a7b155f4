namespace Kiv.Server;

/// <summary>The review of new album pictures: whether it is on, and the pictures that wait for the operator.</summary>
[Stored("picture-review")]
internal sealed class PictureReview
{
    public bool IsOn { get; set; }

    /// <summary>The owners' open ids, by the number of the picture.</summary>
    public Dictionary<int, string> Owners { get; set; } = [];

    /// <summary>
    /// Returns the pictures that wait for the operator. Pictures that their owners have deleted are removed from the list.
    /// </summary>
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

    /// <summary>
    /// If the review is on, holds the picture back until the operator has seen it. Returns false if players can see it at once.
    /// </summary>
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
