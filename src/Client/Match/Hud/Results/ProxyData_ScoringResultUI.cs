/*
 * Carries the result of a match decided by scores from ScoringResultUISystem to the screen. The
 * system opens the model when it is initialized and fills it once the result arrives: first one
 * headline, then at most one of the boards. Player lists travel as
 * ScoringResultUIPlayerScrollItemData, one object for each row, and
 * ScoringResultUIPlayerScrollItem copies such an object into its widgets.
 */
using Kiv.Engine.Drawing;

namespace Kiv.Client.Match;

public sealed class ProxyData_ScoringResultUI : ProxyData
{
    public readonly BoolField WholeUIActive = new();

    public readonly BoolField ResultWinActive = new();
    public readonly BoolField ResultDrawActive = new();
    public readonly BoolField ResultLoseActive = new();
    /// <summary>
    /// The place picks one of these three: gold for the first, silver for 2 to 4, bronze from 5 on.
    /// Under other headlines they are all off.
    /// </summary>
    public readonly BoolField ResultRankGoldAcitve = new();
    public readonly BoolField ResultRankSilverActive = new();
    public readonly BoolField ResultRankBronzeActive = new();
    public readonly StringField ResultRankText = new();
    public readonly BoolField ResultFinishActive = new();
    public readonly BoolField ResultZombieZombieActive = new();
    public readonly BoolField ResultZombieHumanActive = new();

    /// <summary>The tables at the right edge.</summary>
    public readonly JOVRectTransformField Ranking = new();

    public readonly BoolField IndividualScoreboardActive = new();
    /// <summary>
    /// Sized to its rows. Nine players make two columns of five rows: 2 * 366 + 26 = 758 wide and 5
    /// * 48 + 26 = 266 high.
    /// </summary>
    public readonly JOVRectTransformField IndividualSheet = new();
    public readonly ItemDataListField IndividualPlayerSlots = new();
    public readonly BoolField MoreIndividualsActive = new();
    /// <summary>
    /// The second half of a list with more than eight rows. The first column takes the odd one, so
    /// nine players split into 5 and 4.
    /// </summary>
    public readonly ItemDataListField MoreIndividualPlayerSlots = new();

    /// <summary>The scores of two teams. They appear above the lists of players or above the bubbles that count the points.</summary>
    public readonly BoolField SidesActive = new();
    public readonly BoolField CountsLives = new();

    /// <summary>Whether the user has won or lost a game of tag, and why.</summary>
    public readonly StringField Fate = new();
    /// <summary>
    /// Fate is written only while this is true.
    /// </summary>
    public readonly BoolField HasFate = new();

    /// <summary>What decided the match although the scores are equal.</summary>
    public readonly StringField Reason = new();
    public readonly BoolField HasReason = new();

    public readonly BoolField TeamScoreboardActive = new();
    /// <summary>
    /// As high as the longer of both lists needs, but no higher than eight rows.
    /// </summary>
    public readonly JOVRectTransformField TeamSheet = new();
    public readonly BoolField StarBubbleGroupActive = new();

    /// <summary>
    /// The user's side comes first. The same index selects the score and the colour, of which there
    /// are two each.
    /// </summary>
    [FieldCapacity(2)]
    public readonly Side[] Sides = Populate<Side>(2);

    public readonly BoolField DuoScoreboardActive = new();

    /// <summary>
    /// Filled in the order of the places. Pairs beyond the eighth are dropped.
    /// </summary>
    [FieldCapacity(8)]
    public readonly Duo[] Duos = Populate<Duo>(8);

    public sealed class Side
    {
        /// <summary>
        /// Counts up to the score instead of jumping there. In the team table all digits roll
        /// together: 23 appears as 11, 22, 23.
        /// </summary>
        public readonly StringField ScoreText = new();
        public readonly BoolField WinActive = new();
        public readonly SpriteField BgSprite = new();
        /// <summary>
        /// Both sides need their lists before the sheet is sized, because their lengths are read
        /// back from here.
        /// </summary>
        public readonly ItemDataListField PlayerSlots = new();

        [FieldCapacity(5)]
        public readonly Bubble[] Bubbles = Populate<Bubble>(5);
    }

    public sealed class Bubble
    {
        /// <summary>False for bubbles that aren't needed, because fewer points win the match.</summary>
        public readonly BoolField Shown = new();
        /// <summary>
        /// Lit while its index is below the score. With a goal of 3 and a score of 2, three bubbles
        /// are shown and two are lit.
        /// </summary>
        public readonly BoolField Active = new();
        public readonly SpriteField Sprite = new();
    }

    public sealed class Duo
    {
        public readonly BoolField Active = new();
        public readonly BoolField MeMarkActive = new();
        public readonly StringField RankLabel = new();
        public readonly SpriteField TeamBg = new();
        public readonly ItemDataListField PlayerSlots = new();
    }
}

/// <summary>Which columns the rows of a result have.</summary>
public readonly record struct RowLook(bool RankGroupActive, bool ScoreGroupActive, bool ProfileIconGroupActive, ENicknameColorType NicknameColorType);

public sealed class ScoringResultUIPlayerScrollItemData : JOVScrollItemData
{
    public RowLook Look { get; init; }
    public string Nickname { get; init; } = "";
    public int Rank { get; init; }
    public int Score { get; init; }
    /// <summary>
    /// Stays 0 except in the list of individuals, which hides the label elsewhere.
    /// </summary>
    public int WinBonusScore { get; init; }
    public int CharacterID { get; init; }
    public bool IsMe { get; init; }
    public int ColorIndex { get; init; }

    /// <summary>The picture of the things that the score counts.</summary>
    public Sprite? Counted { get; init; }
}

public sealed class ScoringResultUIPlayerScrollItem : JOVScrollItem<ScoringResultUIPlayerScrollItemData>
{
    public SceneObject MyPlayerGroup = null!;
    public SceneObject ProfileIconGroup = null!;
    public SceneObject ScoreGroup = null!;
    public JOVText RankLabel = null!;
    public JOVImage ProfileFrame = null!;
    public JOVImage ProfileIcon = null!;
    public JOVText NicknameLabel = null!;
    public JOVImage ScoreIcon = null!;
    public JOVText ScoreLabel = null!;
    public JOVText WinBonusScoreLabel = null!;

    protected override void Show(ScoringResultUIPlayerScrollItemData data)
    {
        MyPlayerGroup.ActiveSelf = data.IsMe;
        (RankLabel.Object.ActiveSelf, ScoreGroup.ActiveSelf, ProfileIconGroup.ActiveSelf, var nameColor) = data.Look;
        // Only team lists can get here with an undecided place, because the other lists appear
        // only when everybody has one.
        RankLabel.Text = data.Rank == 0 ? "?" : $"{data.Rank}";
        ProfileFrame.Color = Pictures.TeamColor(data.ColorIndex);
        ProfileIcon.Sprite = Pictures.Head(data.CharacterID, data.ColorIndex);
        NicknameLabel.Text = data.Nickname;
        (NicknameLabel.Color, NicknameLabel.OutlineColor) = Pictures.NameColors(nameColor, data.ColorIndex);
        (ScoreIcon.Sprite, ScoreLabel.Text) = (data.Counted, $"{data.Score}");
        WinBonusScoreLabel.Object.ActiveSelf = data.WinBonusScore > 0;
        WinBonusScoreLabel.Text = $"{I18N.Get("COMMON:WORD_WIN")} +{data.WinBonusScore}";
    }
}
