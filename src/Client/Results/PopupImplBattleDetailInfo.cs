/*
 * Lists the players of one past match in a popup, with one scroll row each. Show turns the
 * snapshots into row data, and BattleDetailPlayerScrollItem draws a row from it, using Put for
 * each icon whose tooltip opens while the button is held. The tooltip is shared by all rows, so
 * each row remembers whether it opened it and closes it on release or when the row is disabled.
 */
using Kiv.Client.Profile;
using Kiv.Client.Widgets;
using Kiv.Engine.Drawing;
using static Kiv.Client.Ui.ProxyData;

namespace Kiv.Client.Results;

/// <summary>
/// Decides what the super skill slot shows: kShow the skill itself, kCollectInTheGame a question
/// mark, kLocked a lock, and kUndefined an empty slot without a mark.
/// </summary>
public enum ESuperSkillStyle { kUndefined, kShow, kCollectInTheGame, kLocked }

/// <summary>Shows the players of a past match, with the character, pet and skills that each had.</summary>
public sealed class PopupImplBattleDetailInfo() : PopupImpl<AllowBackBtn>(UISlotType.kProfile_Popup_BattleDetailInfo)
{
    public void Show(PbMatchHistory past, string matchTitle, string resultTitle, ESuperSkillStyle style)
    {
        var view = Open<ProxyData_BattleDetailPopupUI>();
        view.MatchTitleLabel.Value = matchTitle;
        view.MatchResultLabel.Value = resultTitle;
        view.CloseButton.Value = Unload;
        // The user comes first, then team-mates, then enemies; OfType drops null snapshots.
        // Without team-mates, as in a match of one against one, IsMyTeam is null and the names get
        // no ally or enemy colour.
        view.ItemListPlayer.Value =
        [
            .. past.team_snapshots.Prepend(past.my_snapshot).Concat(past.enemy_snapshots).OfType<PbMatchHistory.PbSnapshot>()
                .Select(player => new BattleDetailPlayerScrollItemData
                {
                    Info = player, SuperSkillStyle = style,
                    Score = $"{MatchStatisticScrollItem.GetScore(past.scoring_match_type, player)}",
                    IsMyTeam = past.team_snapshots.Count > 0 ? !past.enemy_snapshots.Contains(player) : null,
                }),
        ];
    }
}

public sealed class ProxyData_BattleDetailPopupUI : ProxyData
{
    public readonly ItemDataListField ItemListPlayer = new();
    public readonly ButtonField CloseButton = new();
    public readonly StringField MatchTitleLabel = new(), MatchResultLabel = new();
}

public sealed class BattleDetailPlayerScrollItemData : JOVScrollItemData
{
    public required PbMatchHistory.PbSnapshot Info { get; init; }

    public string Score { get; init; } = "";
    public ESuperSkillStyle SuperSkillStyle { get; init; }

    /// <summary>Whether the player was in the user's team; null in a match without teams.</summary>
    public bool? IsMyTeam { get; init; }
}

public sealed class BattleDetailPlayerScrollItem : JOVScrollItem<BattleDetailPlayerScrollItemData>
{
    public JOVGameControlHolder Holder = null!;
    /// <summary>
    /// True from the moment this row opens a tooltip until it hides it, so that the row doesn't
    /// close one opened elsewhere.
    /// </summary>
    private bool _isShowingTooltip;

    /// <summary>
    /// A row can be disabled while its button is still held, so the tooltip must not depend on the
    /// release alone.
    /// </summary>
    protected override void OnDisable() => HideTooltip();

    protected override void Show(BattleDetailPlayerScrollItemData data)
    {
        // The view is read from the holder on the next line, so the control has to be loaded
        // first.
        Holder.DefaultLoad();
        var view = (ProxyData_GameControl_BattleDetailEntry)Holder.ControlProxyData!;
        var player = data.Info;
        view.BoolDarkerBg.Value = DataIndex % 2 == 0;
        view.AchievementLabel.Value = data.Score;
        // A nickname can be a text key: if the table has a row for it, the translation is shown,
        // otherwise the name as it is.
        view.PlayerNameLabel.Value = I18NAllTable.GetTableRow(player.nickname) != null ? I18N.Get(player.nickname) : player.nickname;
        if (data.IsMyTeam is { } isAlly)
        {
            var colors = isAlly ? GraphicConstant.Instance.AllyNicknameColor : GraphicConstant.Instance.EnemyNicknameColor;
            (view.PlayerNameLabel.ColorValue, view.PlayerNameLabel.OutlineColorValue) = (colors.FontColor, colors.OutlineColor);
        }
        // Any style but kShow turns the id into 0, which empties the icon, disables its button and
        // blanks the star label, so the skill isn't given away.
        var super = data.SuperSkillStyle == ESuperSkillStyle.kShow ? player.super_skill : 0;
        Put(view.CharacterButton, view.CharacterIcon, player.char_id, UIResourceWrapper.LoadCharacterSprite, SharedTooltip.OpenCharacterTooltip);
        Put(view.PetButton, view.PetIcon, player.pet_id, UIResourceWrapper.LoadPetSprite, id => SharedTooltip.OpenPetTooltip(id, player.pet_grade));
        Put(view.SuperSkillButton, view.SuperSkillIcon, super, UIResourceWrapper.LoadSkillSlotSprite, SharedTooltip.OpenSuperSkillTooltip);
        Put(view.Skill1Button, view.Skill1Icon, player.skill1, UIResourceWrapper.LoadSkillSlotSprite, id => SharedTooltip.OpenItemTooltip(id, 0));
        Put(view.Skill2Button, view.Skill2Icon, player.skill2, UIResourceWrapper.LoadSkillSlotSprite, id => SharedTooltip.OpenItemTooltip(id, 0));
        // Put has to run before this, since a pet counts only if its sprite was found.
        view.HasPet.Value = view.PetIcon.Value != null;
        // Computer players have no levels of their own and play like level 1.
        view.CharacterStarLabel.Value = $"{Math.Max(1, player.char_grade)}";
        view.PetStarLabel.Value = $"{player.pet_grade}";
        view.SuperSkillStarLabel.Value = super == 0 ? "" : $"{Math.Max(1, player.super_skill_grade)}";
        view.SuperSkillQuestionMark.Value = data.SuperSkillStyle == ESuperSkillStyle.kCollectInTheGame;
        view.SuperSkillLockedMark.Value = data.SuperSkillStyle == ESuperSkillStyle.kLocked;
        foreach (var (index, pair) in view.Cores.Index())
        {
            // Empty cores are skipped, so the rest move up: ids 0, 7 and 9 put 7 in the first slot
            // and 9 in the second. Slots left over get a new core with id 0, which Put shows as
            // empty. The variable belongs to one pass of the loop, so each tooltip keeps its own
            // grade.
            var core = player.core_info.Where(one => one.core_id != 0).ElementAtOrDefault(index) ?? new();
            Put(pair.Button, pair.Icon, core.core_id, UIResourceWrapper.LoadCoreSprite, id => SharedTooltip.OpenCoreTooltip(id, core.core_grade));
            pair.Active.Value = pair.Icon.Value != null;
            pair.GradeLabel.Value = $"{core.core_grade}";
        }
    }

    /// <summary>
    /// Id 0 means nothing to show: no sprite and a clear colour, without calling load. If load
    /// finds no sprite, the button is disabled as well, so only a visible icon can open a tooltip.
    /// </summary>
    private void Put(ButtonField button, SpriteField icon, int id, Func<int, Sprite?> load, Action<int> openTooltip)
    {
        (icon.Value, icon.ColorValue) = id == 0 ? (null, Color.Clear) : (load(id), Color.White);
        (button.Enable, button.OnPointerRelease) = (icon.Value != null, HideTooltip);
        button.OnPointerHold = () =>
        {
            _isShowingTooltip = true;
            openTooltip(id);
        };
    }

    /// <summary>
    /// Can be called at any time; it does nothing unless this row has a tooltip open.
    /// </summary>
    private void HideTooltip()
    {
        if (_isShowingTooltip)
            SharedTooltip.CloseTooltip();
        _isShowingTooltip = false;
    }
}
