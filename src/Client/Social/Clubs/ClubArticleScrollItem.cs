/*
 * Shows one row of a club's board, either a player's post or a line about joining and leaving. The
 * data object carries the post, its pinned state and, for the leader, an action to change that
 * state. Init attaches the handlers once, and they read Data when clicked, so they act on the post
 * that the row shows at that moment. Show fills the widgets whenever the row gets new data.
 */
using Kiv.Client.Lobby;
using Kiv.Client.Widgets;

namespace Kiv.Client.Social;

public sealed class ClubArticleScrollItemData(PbClubArticle article, bool isNotice) : JOVScrollItemData
{
    public PbClubArticle Article => article;
    public bool IsNotice => isNotice;

    /// <summary>Pins or unpins the post; null unless the player leads the club.</summary>
    public Action<bool>? OnPinTheArticle { get; init; }
}

/// <summary>A post on the club's board, or a line about a player who has joined or left.</summary>
public sealed class ClubArticleScrollItem : JOVScrollItem<ClubArticleScrollItemData>
{
    private static readonly Color OthersGround = Color.Parse("#DDF1FF"), MyGround = Color.Parse("#D5F5CE"), PinnedGround = Color.Parse("#FFF0A8");

    /// <summary>
    /// The toggle follows this field, so Show sets the pinned state here and not on the toggle.
    /// </summary>
    private readonly ProxyData.ToggleField _isPinned = new();

    public SceneObject UserInfoGroup = null!, ComputerMark = null!;
    public Portrait Writer = null!;
    public JOVButton ProfileButton = null!;
    public JOVToggle PinToggle = null!;
    public JOVText NicknameText = null!, LvText = null!, WritedTimeText = null!, SystemMessage = null!;
    public JOVEmojiText ArticleText = null!;
    public JOVImage Ground = null!;

    /// <summary>The post's text, formatted for a label that can show emoji.</summary>
    public static string TextOf(PbClubArticle article) => article.article_type switch
    {
        ClubArticleType.CAT_JOINED => I18N.Format("CLUB:MSG_JOIN_CLUB_CONFIRM", TypedText.Plain(article.content)),
        ClubArticleType.CAT_LEFT => I18N.Format("CLUB:MSG_LEAVE_CLUB_CONFIRM", TypedText.Plain(article.content)),
        _ => TypedText.WithEmoji(article.content),
    };

    public override void Init()
    {
        PinToggle.Follow(_isPinned);
        PinToggle.OnValueChanged += isOn => Data.OnPinTheArticle?.Invoke(isOn);
        ProfileButton.Clicked += () =>
        {
            // Without a writer there is no profile to open, and the click does nothing.
            if (Data.Article.writer is { } writer)
                GameStageLobby.Instance.OpenProfile(writer.openid, writer.nickname);
        };
    }

    protected override void Show(ClubArticleScrollItemData data)
    {
        // A missing writer is replaced by an empty profile, so that the lines below needn't check
        // for null.
        var (article, writer) = (data.Article, data.Article.writer ?? new());
        // Only CAT_NORMAL counts as a post. For other types the method returns early and the
        // post's widgets keep their old values, hidden with their group.
        var isPost = UserInfoGroup.ActiveSelf = article.article_type == ClubArticleType.CAT_NORMAL;
        SystemMessage.Object.ActiveSelf = !isPost;
        if (!isPost)
        {
            SystemMessage.Text = TextOf(article);
            return;
        }
        Writer.Show(new FollowFriendInfo(writer, null).Picture());
        NicknameText.Text = writer.nickname ?? "";
        LvText.Text = I18N.Format("COMMON:WORD_LV", writer.level);
        ArticleText.Text = TextOf(article);
        WritedTimeText.Text = DateTimeUtility.TimeSpanToSimpleString(PlayerCards.Since(article.timestamp));
        ComputerMark.ActiveSelf = ComputerAccount.Is(writer.openid);
        // Being pinned comes before being one's own: a player's own pinned post gets PinnedGround,
        // not MyGround.
        Ground.Color = data.IsNotice ? PinnedGround : DataManager.User.IsMe(writer.openid) ? MyGround : OthersGround;
        _isPinned.Value = data.IsNotice;
        // Hides the toggle's parent, so that whatever else lies under it disappears too.
        PinToggle.Object.Parent!.ActiveSelf = data.OnPinTheArticle != null;
    }
}
