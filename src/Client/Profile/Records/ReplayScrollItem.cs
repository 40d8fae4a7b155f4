/*
 * Draws one saved replay as a list row: result, mode, score, map, age and players. Show picks the
 * texts and images, ScoreOf decides whether a place or a score belongs to the mode, and
 * FillUserInfos chooses the players and hands each to a ReplayUserInfo block. OnPlay and OnDelete
 * just call the callbacks in the row's data, so the panel that built the data decides what
 * happens.
 */
using Kiv.Client.Match;
using Kiv.Client.Widgets;
using Kiv.Engine.Drawing;
using Kiv.Engine.Ui;
using Kiv.Tables.Match;
using static Kiv.Protocol.MatchResult.MatchResultType;
using static Kiv.Protocol.ScoringMatchType;

namespace Kiv.Client.Profile;

/// <param name="delete">Deletes the replay; null unless the player is editing the list.</param>
public sealed class ReplayScrollItemData(StReplayInfo replay, Action play, Action? delete) : JOVScrollItemData
{
    public StReplayInfo Replay => replay;
    public Action OnClickReplayItem => play;
    public Action? OnClickDeleteAction => delete;
}

public sealed class ReplayScrollItem : JOVScrollItem<ReplayScrollItemData>
{
    public JOVText MatchNameText = null!, MatchResultText = null!, TeamScoreText = null!, SavedTimeText = null!;
    public JOVImage MapImage = null!, ResultImage = null!;
    public SceneObject MatchNameResultSeparator = null!, DeleteButton = null!;
    public GridLayout Grid = null!;
    /// <summary>
    /// The blocks are filled in this order, and their number limits how many players can appear.
    /// </summary>
    public ReplayUserInfo[] Players = [];

    public void OnPlay() => Data.OnClickReplayItem();

    /// <summary>
    /// Does nothing while the list isn't being edited, as the callback is null then.
    /// </summary>
    public void OnDelete() => Data.OnClickDeleteAction?.Invoke();

    protected override void Show(ReplayScrollItemData data)
    {
        var (replay, colors) = (data.Replay, GraphicConstant.Instance.MatchResultTextColor);
        // Not null, because PanelImplReplay lists no replay whose mode is absent from the table.
        var mode = GameModesTable.GetTableRow((int)replay.GameMode)!;
        // Results other than a win or a loss share the draw's colour and medal, but of these the
        // draw alone has a word; the rest get null and thus no text.
        var (word, color, medal) = replay.ResultType switch
        {
            MRT_WIN => ("COMMON:WORD_WIN", colors.WinColor, "win"),
            MRT_LOSE => ("COMMON:WORD_LOSE", colors.LoseColor, "lose"),
            _ => (replay.ResultType == MRT_DRAW ? "COMMON:WORD_DRAW" : null, colors.DrawColor, "draw"),
        };
        MatchResultText.Text = word == null || replay.GameMode.IsZorevuroCoop() ? "" : I18N.Get(word);
        MatchResultText.Color = color;
        // Goes by the finished text, so the separator disappears both for results without a word
        // and for the coop mode.
        MatchNameResultSeparator.ActiveSelf = MatchResultText.Text != "";
        MatchNameText.Text = I18N.Get(mode.DisplayMatchName);
        TeamScoreText.Text = ScoreOf(replay, mode);
        DeleteButton.ActiveSelf = data.OnClickDeleteAction != null;
        MapImage.Sprite = UIResourceWrapper.LoadMapSprite(replay.MapId);
        ResultImage.Sprite = JOVResources.Load<Sprite>($"UI/Results/medal_{medal}");
        SavedTimeText.Text = DateTimeUtility.ElapsedTimeToString(ServerTime.LocalNow - replay.PlayDateTime);
        FillUserInfos(replay, mode);
    }

    private static string ScoreOf(StReplayInfo replay, GameModesTable.GameModesData mode)
    {
        // The table row decides whether ScoringMatchType or GameType is looked at. Either way a
        // replay can have a place or a score, not both.
        var (hasPlace, hasScore) = mode.ReplayScoreGoesByMatchType
            ? (replay.ScoringMatchType is SMT_INDIV_SURVIVAL or SMT_INDIV_EAT_DUMPLING,
                replay.ScoringMatchType is SMT_TEAM_BOUNTY or SMT_TEAM_EAT_DUMPLING or SMT_TEAM_MOVE_DUMPLING)
            : (replay.GameType == EGameModeType.kSurvival, replay.GameType is EGameModeType.kClover or EGameModeType.kCaptureTheFlag);
        // Scores of 3 and 2 give "(3 vs 2)", and a place gives the translated rank in brackets. If
        // a mode goes by place but the ranking is null, the text is empty.
        return hasPlace && replay.SurvivalRanking is { } place ? $"({I18N.Format("PROFILE:WORD_RANK", place)})"
            : hasScore ? $"({replay.PlayerTeamScore} vs {replay.OpponentTeamScore})" : "";
    }

    /// <summary>
    /// Shows the players in the order of the match's own screens. Replays of survival matches show only the owner, or the owner's team.
    /// </summary>
    private void FillUserInfos(StReplayInfo replay, GameModesTable.GameModesData mode)
    {
        // SortSlots returns the slots by place and reports the owner's place. If there is no slot
        // at that place, owner is null.
        var places = PlaceIndexHelper.SortSlots(replay.GameMode, replay.SlotDatas, replay.OwnerPlayerSlotIndex, out var ownPlace)!;
        var owner = places.GetValueOrDefault(ownPlace);
        var players = places.Values.OfType<PlayerSlotData>().Where(slot => !slot.IsEmptySlot()).ToList();
        // The first other player of the owner's team. Further mates can appear in the kTeams and
        // kFreeForAll layouts, which don't use this variable.
        var mate = players.Find(slot => slot != owner && slot.Team == owner?.Team);
        var layout = (EReplayType)mode.ReplayType;
        // kTeams leaves out players with an empty OpenId, while kFreeForAll keeps them. The last
        // case puts the mate before the owner and adds the first two players of other teams, so it
        // shows four at the most.
        List<PlayerSlotData?> chosen = layout switch
        {
            EReplayType.kTeams => [.. players.Where(static slot => slot.OpenId != "")],
            EReplayType.kFreeForAll => [.. players],
            EReplayType.kSolo => [owner],
            EReplayType.kDuo => [owner, mate],
            _ => [mate, owner, .. players.Where(slot => slot.Team != owner?.Team).Take(2)],
        };
        // Removes an absent owner or mate, so that the blocks are filled without gaps.
        var shown = chosen.OfType<PlayerSlotData>().ToList();
        // False just for a free-for-all whose mode has kAvatarCharacteristic; its players then get
        // -1, which means no team colour.
        var hasTeamColors = layout != EReplayType.kFreeForAll || (ETeamColorType)mode.TeamColorType != ETeamColorType.kAvatarCharacteristic;
        // The columns are chosen so that there are never more than two rows.
        Grid.Columns = shown.Count > 4 ? 4 : 2;
        // Both layouts take up nearly the same width: 4 * 153 = 612 and 2 * 310 = 620.
        Grid.Cell = new(shown.Count > 4 ? 153 : 310, 58);
        foreach (var (index, block) in Players.Index())
        {
            // Switches the block on or off first and fills it if there is a player for it. The
            // colour depends on whether the player shares the owner's team, so players of all
            // other teams get the same one.
            if (block.Object.ActiveSelf = index < shown.Count)
                block.Show(shown[index], !hasTeamColors ? -1 : shown[index].Team == owner?.Team ? replay.PlayerTeamColorIndex
                    : replay.OpponentTeamColorIndex);
        }
    }
}

/// <summary>A player in a replay: <c>use UI/Profile/Records/player</c>.</summary>
public sealed class ReplayUserInfo : Component
{
    public JOVImage CharacterImage = null!, CharacterBgImage = null!, LadderMarkImage = null!;
    public JOVText UserLevelText = null!, UserNameText = null!;
    /// <summary>
    /// The images must be in the order super skill, slot 1, slot 2, since Show pairs them by
    /// position.
    /// </summary>
    public JOVImage[] Skills = [];

    /// <param name="color">The index of the team's colour; any other number for no colour.</param>
    public void Show(PlayerSlotData player, int color)
    {
        var grounds = GraphicConstant.Instance.TeamBgColors;
        UserNameText.Text = player.Name;
        (UserNameText.Color, UserNameText.OutlineColor) = color < 0 ? (Color.White, Color.Parse("#576980"))
            : Pictures.NameColors(ENicknameColorType.kTeamColor, color);
        UserLevelText.Text = I18N.Format("COMMON:WORD_LV", player.UserLevel);
        CharacterImage.Sprite = UIResourceWrapper.LoadCharacterSprite(player.Character.Id);
        LadderMarkImage.Sprite = UIResourceWrapper.LoadLadderSprite(player.LadderTier);
        // An index outside the array, such as -1, gives white instead of an exception.
        CharacterBgImage.Color = color >= 0 && color < grounds.Length ? grounds[color] : Color.White;
        // Id 0 shows the lock icon instead of a skill.
        foreach (var (image, id) in Skills.Zip([player.Skill.SuperSkill, player.Skill.Slot1, player.Skill.Slot2]))
            image.Sprite = id == 0 ? JOVResources.Load<Sprite>("UI/Icon/lock") : UIResourceWrapper.LoadSkillSlotSprite(id);
    }
}
