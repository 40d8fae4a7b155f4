/*
 * Opens the growth popups with sample characters and cores, and checks counting, grinding,
 * upgrading and the shows that follow. The nested classes derive from the shared popups and supply
 * what these leave open: the data, the confirm step, and the views before and after. Their opening
 * methods share one order: InitializeUI first, because it precedes any use of Proxy, then the
 * fields, then Open. Confirming in Grinding or Upgrade closes that popup and opens a result. Piece
 * counts are written to the shared DataManager inventory before character data is read from it.
 */
using Kiv.Client.Models;
using Kiv.Client.Ui;
using Kiv.Client.Widgets;
using Kiv.Engine.Input;
using Kiv.Protocol;
using Kiv.Tables;
using Kiv.Tables.Characters;
using Kiv.Tables.Economy.Growth;
using Kiv.Tables.Items;
using Kiv.Tables.Texts;
using static Kiv.Client.Widgets.ProxyData_UpgradePopup;

namespace Kiv.Journeys.Widgets;

/// <summary>Shows the basic layouts of the growth popups, each filled with a character or a core.</summary>
internal static class GrowthJourneys
{
    /// <summary>
    /// The id is used in CoreTable for the abilities, in ItemTable for the name, and for loading
    /// the sprite, so it must exist in each of them.
    /// </summary>
    private const int Core = 6011002;

    [Journey("Widgets")]
    private static void Pieces_are_counted_and_ground(Driver game)
    {
        Showcase.Enter(game);
        var grinding = new Grinding();
        grinding.Open(pieces: 27);
        game.Equal(1, grinding.CountByInput);
        (string Button, int Count)[] steps = [("kIncrease10", 11), ("kDecrease1", 10), ("kDecrease10", 1), ("COMMON:WORD_MAX", 27)];
        // Starting from 1, the steps give 1 + 10 = 11, then 11 - 1 = 10. Ten less would be 0, but
        // the count is held at 1, and the maximum is the 27 pieces that were passed in.
        foreach (var (button, count) in steps)
        {
            game.Click(button);
            game.Equal(count, grinding.CountByInput);
        }
        game.Check(!grinding.Proxy.ExtractButton.Enable, "27 pieces cost more than the player has");
        game.Click("WIDGET:WORD_MIN");
        game.Type("CountInput", "2");
        game.Key(Key.Return);
        game.Click("Extract");
        // Escape comes right after the extraction and must not dismiss the result. Only once the
        // OK text has appeared does the same key close it, as the end of the journey checks.
        game.Key(Key.Escape);
        game.Check(game.IsShown(UISlotType.kGlobal_GrindingResultPopup));
        game.See("COMMON:WORD_OK");
        // The count typed above was 2 and Confirm pays 5 for each piece, so the result has to read
        // 10.
        game.Equal($"{grinding.CountByInput * 5}", game.Find("Count").Text);
        game.ShotAtRest("dust");
        game.Key(Key.Escape);
        game.Check(!game.ShownSlots.Any());
    }

    [Journey("Widgets")]
    private static void A_level_is_bought_and_its_show_skipped(Driver game)
    {
        Showcase.Enter(game);
        // The pieces must be in the inventory before GetCharacterInfo is read, since Open takes
        // the piece count and the price from that info.
        DataManager.Inventory.SetCharacterPieceInfo(new PbPieceInfo { id = 140001, grade = 2, piece_count = 44 });
        new Upgrade().Open(DataManager.Characters.GetCharacterInfo(1)!);
        game.ShootsNewScreens = false;
        game.ShotAtRest("upgrade");
        game.Click("Button_Upgrade_Popup");
        // An early Escape must not end the show: the old level is still expected after it. The
        // Skip button is what leads to "Lv. 2", within 0.2 seconds.
        game.Key(Key.Escape);
        game.See("Lv. 1");
        game.Click("Skip");
        game.See("Lv. 2", atMost: 0.2f);
        game.See("COMMON:WORD_OK", atMost: 1.2f);
        game.ShotAtRest("upgraded");
        game.Click("Button_OK_UpgradeResult");

        SharedPopupProvider.ReleaseProxies();
        // The same show runs again without a skip, to get a picture halfway and to see that it
        // reaches the new level and the OK text by itself.
        new Result().Begin();
        game.Run(1.2f);
        game.ShotAtRest("charging");
        game.See("Lv. 2");
        game.See("COMMON:WORD_OK");
        game.Key(Key.Escape);
        new Table().Begin();
        game.ShotAtRest("growth table");
    }

    [Journey("Widgets")]
    private static void A_new_character_is_unwrapped(Driver game)
    {
        Showcase.Enter(game);
        game.ShootsNewScreens = false;
        var result = new NewCharacter();
        result.Begin();
        game.Run(1.2f);
        // The pattern demands both halves: the effect for getting a character is on and the one
        // for an upgrade is off.
        game.Check(result.Proxy.EffectSets[(int)EIcon.kCharcter] is { EnableGet.Value: true, EnableUpgrade.Value: false });
        game.ShotAtRest("unwrapping");
        game.See("COMMON:WORD_OK", atMost: 2);
        game.ShotAtRest("unwrapped");
        game.Key(Key.Return);
        game.Check(!game.ShownSlots.Any());
    }

    private sealed class NewCharacter : SharedAcuirerementResultPopup
    {
        /// <summary>
        /// Chooses the view set that Begin switches on and that ShowOlo fills, so both have to go
        /// through this property.
        /// </summary>
        protected override EIcon PopupType => EIcon.kCharcter;

        public void Begin()
        {
            InitializeUI();
            Proxy.ResultViewSets[(int)PopupType].EnableRoot.Value = true;
            Open();
        }

        /// <summary>
        /// The two overrides describe the same character before and after: at grade 0 with 12
        /// pieces, then at grade 1 with 2.
        /// </summary>
        protected override void ShowPrevItem() => ShowOlo(grade: 0, pieces: 12);

        protected override void ShowItem() => ShowOlo(grade: 1, pieces: 2);

        /// <summary>
        /// Writes the inventory first and reads the character info afterwards, so that the
        /// description shows the new grade. The change stays in the shared inventory after the
        /// popup has closed.
        /// </summary>
        private void ShowOlo(int grade, int pieces)
        {
            DataManager.Inventory.SetCharacterPieceInfo(new PbPieceInfo { id = 140003, grade = grade, piece_count = pieces });
            CharacterPopupHelper.SetCharacterStat(Proxy.ResultViewSets[(int)PopupType].Desc.GetProxyData<ProxyData_CharacterDescription>()!,
                DataManager.Characters.GetCharacterInfo(3)!, CharacterTable.GetTableRow(3)!, isNextGrade: false);
        }
    }

    private sealed class Grinding : SharedGrindingPopup
    {
        public void Open(int pieces)
        {
            InitializeUI();
            // The 5 here must stay equal to the factor in Confirm and in the journey's check, and
            // pieces sets the highest count that can be chosen.
            SetArguments(50, 5, pieces);
            SetMoneyType(EMoneyType.kVirir);
            var source = Proxy.SourceIconSets[(int)EIcon.kCharcter];
            source.EnableRoot.Value = true;
            source.Icon.GetProxyData<ProxyData_CharacterIcon>()!.PieceSprite.Value = UIResourceWrapper.LoadItemSprite(140002);
            Proxy.DustImage.Value = UIResourceWrapper.LoadItemSprite((int)EMoneyItemIds.kItem_CharacterPowder);
            Open();
        }

        /// <summary>
        /// Gets the count chosen in the popup. Closing comes first, so that the result doesn't open
        /// over the question.
        /// </summary>
        protected override void Confirm(int count)
        {
            Close();
            new SharedGrindingResultPopup().Open(EMoneyItemIds.kItem_CharacterPowder, count * 5);
        }
    }

    private sealed class Upgrade : SharedUpgradePopup
    {
        public void Open(CharacterData.CharacterInfo info)
        {
            InitializeUI();
            SetPrice(info.LevelUpPriceValue);
            SetMoneyType(EMoneyType.kVirir);
            SetMaximumLevel(info.MaxGrade);
            SetPieceInfo(EIcon.kCharcter, UIResourceWrapper.LoadItemSprite(info.PieceId), info.UpgradePieceCount, info.PieceCount);
            var (view, row) = (Proxy.UpgradeViewSets[(int)EIcon.kCharcter], CharacterTable.GetTableRow(info.Id)!);
            // The slot with the effect is the one that the upgrade opens: index 2 is closed in the
            // previous row and open in the next.
            view.EnableRoot.Value = Proxy.BalloonSlotsActivation.Value = Proxy.NextBalloonSlots[2].EffectActivation.Value = true;
            CharacterPopupHelper.SetCharacterStat(view.Current.GetProxyData<ProxyData_CharacterDescription>()!, info, row, isNextGrade: false);
            // Both descriptions use the same info and row; only isNextGrade makes this one show
            // the values after the upgrade.
            CharacterPopupHelper.SetCharacterStat(view.Next.GetProxyData<ProxyData_CharacterDescription>()!, info, row, isNextGrade: true);
            // A slot is available while its index is below the open count. With 2 that is slots 0
            // and 1, with 3 slot 2 joins them, and the rest are marked as locked.
            foreach (var (slots, open) in new[] { (Proxy.PreviousBalloonSlots, 2), (Proxy.NextBalloonSlots, 3) })
                foreach (var (index, slot) in slots.Index())
                    (slot.AvailableActivation.Value, slot.LockedActivation.Value) = (index < open, index >= open);
            Open();
        }

        /// <summary>
        /// Stores no new level. The levels in the result that follow are fixed by Result and don't
        /// depend on the info given to Open.
        /// </summary>
        protected override void Confirm()
        {
            Close();
            new Result().Begin();
        }
    }

    private sealed class Result : SharedUpgradeResultPopup
    {
        protected override EIcon PopupType => EIcon.kCore;

        public void Begin()
        {
            InitializeUI();
            Proxy.ResultViewSets[(int)PopupType].EnableRoot.Value = true;
            Open();
        }

        protected override void ShowPrevItem() => ShowLevel(1);

        protected override void ShowItem() => ShowLevel(2);

        /// <summary>
        /// Levels count from 1 but the ability list from 0, so level 2 reads entry 1. A level of 0
        /// would index before the start of the list.
        /// </summary>
        private void ShowLevel(int level)
        {
            var (view, core) = (Proxy.ResultViewSets[(int)PopupType].Desc.GetProxyData<ProxyData_CoreDescription>()!, CoreTable.GetTableRow(Core)!);
            (view.CoreLevel.Value, view.CoreName.Value) = ($"Lv. {level}", I18N.Get(ItemTable.GetTableRow(Core)!.Name));
            view.CoreDesc.Value = core.GetColoredCoreDescription(core.AbilityValue[level - 1]);
            var icon = view.Icon.GetProxyData<ProxyData_CoreIcon>()!;
            icon.CoreImage.Value = UIResourceWrapper.LoadCoreSprite(Core);
            icon.SetCoreCount(3, 10);
        }
    }

    private sealed class Table : SharedGrowthInfoPopup
    {
        public void Begin()
        {
            InitializeUI();
            // The core's table is shown in the view meant for skills, so the rows below need the
            // matching kSkill mode.
            var (view, core) = (Proxy.GrowthInfoViewSets[(int)ProxyData_GrowthInfoPopup.EView.kSkill], CoreTable.GetTableRow(Core)!);
            view.EnableRoot.Value = Proxy.InfoActive.Value = true;
            (Proxy.InfoIcon.Value, Proxy.InfoString.Value) = (UIResourceWrapper.LoadCoreSprite(Core), I18N.Get(ItemTable.GetTableRow(Core)!.Name));
            // Makes one row for each ability value. Index 0 becomes level 1 with 2 << 0 = 2
            // pieces, and index 4 becomes level 5 with 2 << 4 = 32 pieces. Every fifth level is
            // emphasized, because index % 5 is 4 there.
            view.ItemDatas.Value = [.. core.AbilityValue.Select((value, index) => new GrowthInfoScrollItemData
            {
                DataIndex = index,
                Mode = GrowthInfoScrollItemData.EMode.kSkill,
                Level = index + 1,
                PieceCount = 2 << index,
                StatText = core.GetColoredCoreDescription(value),
                IsEmphasized = index % 5 == 4,
            })];
            Open();
        }
    }
}
