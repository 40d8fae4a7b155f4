/*
 * Sets up waiting rooms whose layout depends on the mode's table row. EnterStage picks the slot,
 * and the base then opens it and calls Initialize, which adds the components and fills the labels.
 * The survival room reuses all this and replaces only the slot and the help page.
 */
using Kiv.Tables.Match;

namespace Kiv.Client.Rooms;

/// <summary>The room for ordinary modes. It isn't used at present, because every search leads to the scoring room.</summary>
[Stage(StageEnum.kMatchingRoom)]
public class GameStageNormalMatchingRoom : GameStageBaseMatching
{
    private UISlotType _slot;

    protected override UISlotType MainProxySlot => _slot;
    protected virtual int HelpPage => GameModesTable.GetTableRow((int)Room.Mode)?.EncyclopediaID ?? 0;

    public override void EnterStage(StageContext? context)
    {
        // The slot must be chosen before base.EnterStage, which opens the screen through
        // MainProxySlot. A mode without a row gets the standard layout.
        var isDuel = GameModesTable.GetTableRow((int)Room.Mode)?.Use1vs1UI == true;
        _slot = isDuel ? UISlotType.kMatchingRoom_1vs1Normal_Main : UISlotType.kMatchingRoom_Standard_Main;
        base.EnterStage(context);
    }

    protected override void Initialize()
    {
        var menu = MainProxy.GetQuickSlotsProxy();
        ComponentList.AddRange([new QuickSlotsComponent(menu), new MatchButtonsComponent(menu)]);
        // Only ModeType 1 counts as standard. Other types, and a missing row, are labelled arcade.
        var kind = GameModesTable.GetTableRow((int)Room.Mode)?.ModeType == 1 ? "COMMON:WORD_STANDARD" : "COMMON:WORD_ARCADE";
        RoomTopBar.Show(StringUtility.ToDisplayName((int)Room.Mode), helpPage: HelpPage);
        MainProxy.ShowMode(Room.Mode);
        MainProxy.MajorMatchTypeLabel.Value = I18N.Get(kind);
        MainProxy.ShowMap(Room.MapId);
    }
}

/// <summary>The room for survival modes, which isn't used at present either.</summary>
[Stage(StageEnum.kSurvivalMatchingRoom)]
public sealed class GameStageSurvivalMatchingRoom : GameStageNormalMatchingRoom
{
    /// <summary>
    /// Takes precedence over the slot that the inherited EnterStage has chosen.
    /// </summary>
    protected override UISlotType MainProxySlot => UISlotType.kMatchingRoom_Survival_Main;
    protected override int HelpPage => 10020;
}
