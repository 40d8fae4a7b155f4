/*
 * Fills one row of a pet list. The data carries only the id, three flags and the click callback,
 * while levels, piece counts and ownership are read from DataManager.Pet inside Show. A change in
 * the player's pets therefore reaches a row only when Show runs again. Init ties the button to the
 * callback, which gets the pet's id.
 */
using Kiv.Client.Widgets;
using Kiv.Tables.Characters;

namespace Kiv.Client.Growth;

/// <summary>A row for a pet. The row's id is the pet's id; everything else comes from the data.</summary>
public sealed class PetScrollItemData : JOVScrollItemData
{
    public bool IsSelected { get; init; }
    public bool IsEquipped { get; init; }
    public bool CanShowTooltip { get; init; }
    public Action<int>? ButtonClicked { get; init; }
}

public sealed class PetScrollItem : JOVScrollItem<PetScrollItemData>
{
    private const int BestGrade = 5;

    public JOVButtonEx Button = null!;
    public JOVImage PetIcon = null!, PieceImage = null!, CommonHeaderBG = null!;
    public JOVText LevelText = null!, NameText = null!, PieceCountText = null!;
    public JOVSlider PieceSlider = null!;
    public SceneObject LockObject = null!, CheckObject = null!, EquippedObject = null!, StarObject = null!, AcquirableMarker = null!, UpgradableMarker = null!,
        SHeaderBG = null!;

    /// <summary>
    /// Data is read at the click, not here, so a row that has since been given another pet reports
    /// that pet's id.
    /// </summary>
    public override void Init() => Button.Clicked += () => Data.ButtonClicked?.Invoke(Data.ContentsItemId);

    protected override void Show(PetScrollItemData data)
    {
        var (pets, row) = (DataManager.Pet, PetTable.GetTableRow(data.ContentsItemId)!);
        var isOwned = pets.HasPet(row.ID);
        var count = pets.GetPetPieceCount(row.ID);
        var needed = pets.GetPetPieceCountForLevelUp(row.ID);
        // The level is looked up when the hold starts. Without a tooltip both handlers become
        // null, which also clears those left from earlier data.
        Button.OnPointerHoldHandler = data.CanShowTooltip ? () => SharedTooltip.OpenPetTooltip(row.ID, pets.GetPetLevel(row.ID)) : null;
        Button.OnPointerReleaseHandler = data.CanShowTooltip ? SharedTooltip.CloseTooltip : null;
        PetIcon.Sprite = UIResourceWrapper.LoadPetSprite(row.ID);
        PetIcon.Color = isOwned ? Color.White : PieceGauge.NotOwned;
        NameText.Text = I18N.Get(row.Name);
        LevelText.Text = $"{pets.GetPetLevel(row.ID)}";
        PieceImage.Sprite = UIResourceWrapper.LoadPetPieceSprite(row.PieceId);
        LockObject.ActiveSelf = !isOwned;
        StarObject.ActiveSelf = isOwned;
        CheckObject.ActiveSelf = Button.IsDefault = Button.IsChosen = data.IsSelected;
        EquippedObject.ActiveSelf = data.IsEquipped;
        // Enough pieces light exactly one marker: with 10 of 10, this one for a pet not owned, the
        // next one for an owned pet.
        AcquirableMarker.ActiveSelf = count >= needed && !isOwned;
        UpgradableMarker.ActiveSelf = count >= needed && isOwned;
        (PieceSlider.Value, PieceCountText.Text) = PieceGauge.Of(count, needed, pets.IsPetLevelMaxed(row.ID));
        SHeaderBG.ActiveSelf = row.Grade == BestGrade;
        CommonHeaderBG.Object.ActiveSelf = row.Grade != BestGrade;
        // A grade outside the colour list gives the default colour instead of an exception.
        CommonHeaderBG.Color = GraphicConstant.Instance.GradeItemBGColors.ElementAtOrDefault(row.Grade);
    }
}
