/*
 * Splits a board post into quote and answer, and draws it as a row. The constructor of
 * MessageBoardScrollItemData parses the article's content once, and the row's Show then decides
 * from the article, the viewer and the board which texts and buttons appear. Clicks don't change
 * the post here: they go to the PanelImplMessageBoard that each data object carries, and that
 * panel builds new rows after a change.
 */
using System.Text.RegularExpressions;
using Kiv.Client.Social;
using Kiv.Client.Widgets;

namespace Kiv.Client.Profile;

/// <summary>A post on the board, separated into the quoted words and the author's own words.</summary>
public sealed partial class MessageBoardScrollItemData : JOVScrollItemData
{
    public MessageBoardScrollItemData(PbArticle article, PanelImplMessageBoard board)
    {
        Article = article;
        Board = board;
        // The text "Ann: hi" followed by "hello" between the Reply markers gives OriginContent
        // "Ann: hi" and WriterReply "hello". Null content gives two empty strings.
        OriginContent = ReplyPart().Replace(article.content ?? "", "");
        WriterReply = ReplyPart().Matches(article.content ?? "").Select(part => part.Groups[1].Value).FirstOrDefault(text => text != "") ?? "";
    }

    public PbArticle Article { get; }
    public override object? Subject => Article.article_index;
    public PanelImplMessageBoard Board { get; }
    public string OriginContent { get; }
    public string WriterReply { get; }

    /// <summary>
    /// A post without an answer part is wholly its author's words, so OriginContent serves as the
    /// message.
    /// </summary>
    public string GetWriterContent() => WriterReply != "" ? WriterReply : OriginContent;

    /// <summary>
    /// The lazy group ends at the nearest closing marker, so two marked parts give two matches
    /// instead of one long one.
    /// </summary>
    [GeneratedRegex("<Reply>(.*?)</Reply>")]
    private static partial Regex ReplyPart();
}

public sealed class MessageBoardScrollItem : JOVScrollItem<MessageBoardScrollItemData>
{
    public PlayerCard Card = null!;
    public JOVText QuoteText = null!, MessageText = null!, HeartCountText = null!;
    public JOVButton PinButton = null!, SendHeartButton = null!, ReplyButton = null!, DeleteButton = null!, ReportButton = null!;
    public SceneObject PinBackground = null!, NewTagObject = null!;

    public void OnProfile() => Data.Board.OnOpenProfile(Data.Article);

    public override void Init()
    {
        // The handlers are added here and not in Show, which would add another set each time it
        // ran. They read Data when clicked, so they act on the post that the row holds then.
        PinButton.Clicked += () => Data.Board.OnChangePinToggle(Data.Article, !Data.Board.IsPinMessage(Data.Article));
        SendHeartButton.Clicked += () => Data.Board.OnClickHeartButton(Data.Article);
        ReplyButton.Clicked += () => Data.Board.OnClickReplyButton(Data);
        DeleteButton.Clicked += () => Data.Board.OnClickDeleteButton(Data.Article);
        ReportButton.Clicked += () => Data.Board.OnClickReportButton(Data.Article);
    }

    protected override void Show(MessageBoardScrollItemData data)
    {
        var (post, board) = (data.Article, data.Board);
        var isMine = DataManager.User.IsMe(post.open_id);
        // A negative index marks the pinned copy. It can't be liked, answered, deleted or reported
        // from its own row.
        var isNotice = post.article_index < 0;
        var isOpen = !post.is_banned;
        Card.Show(new(post.nickname, post.level, new(post.profile_image_idx, post.profile_border, post.platform_picture ?? "", post.uploaded_picture_url ?? ""))
        {
            Gender = post.gender, IsComputer = ComputerAccount.Is(post.open_id), Note = PlayerCards.Age(post.create_ts),
        });
        PinBackground.ActiveSelf = board.IsPinMessage(post);
        // Without the first test, a NewSince of 0 would mark every post as new.
        NewTagObject.ActiveSelf = board.NewSince > 0 && post.create_ts >= board.NewSince;
        QuoteText.Object.ActiveSelf = isOpen && data.WriterReply != "";
        QuoteText.Text = data.OriginContent;
        MessageText.Text = isOpen ? data.GetWriterContent() : I18N.Get("PROFILE:MSG_POST_HIDDEN");
        HeartCountText.Text = $"{post.like_count}";
        PinButton.Object.ActiveSelf = board.IsCurrentUserBoard && isOpen;
        SendHeartButton.Object.ActiveSelf = isOpen;
        SendHeartButton.SetEnable(!isNotice && !board.IsAlreadySendHeart(post));
        ReplyButton.Object.ActiveSelf = !isNotice && isOpen;
        // Unlike the reply and report buttons, this one stays on a banned post, so its author or
        // the board's owner can still remove it.
        DeleteButton.Object.ActiveSelf = !isNotice && (isMine || board.IsCurrentUserBoard);
        ReportButton.Object.ActiveSelf = !isNotice && isOpen && !isMine;
    }
}
