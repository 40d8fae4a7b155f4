/*
 * Checks that dragging over the shop's preview area turns a figure that stands in another view,
 * the one in the background slot. A small UI is built from text, the stage and then the shop are
 * opened, and three quick moves are played. The rotation is read at the end of the drag and again
 * after the release.
 */
using System.Numerics;
using Kiv.Client.Figures;
using Kiv.Client.Tests.Ui;
using Kiv.Client.Ui;
using Kiv.Engine.Scene;
using Xunit;

namespace Kiv.Client.Tests.View;

public sealed class PreviewDragTests
{
    public sealed class StageModel : ProxyData
    {
        public readonly ObjectAnchorField Figure = new();
    }

    public sealed class OverlayModel : ProxyData;

    [Theory]
    [InlineData("\n  +meshinput", true, true)]
    [InlineData("", true, true)]
    [InlineData("", false, false)]
    public void A_drag_over_a_shop_turns_the_figure_behind_it(string input, bool isInSlot, bool turns)
    {
        using var test = new UiTest(
            ("ui/styles", "sheet"), ("ui/slots/all", "kBackground_Shop_CharacterSlot test/stage layer=background\nkShop_Main test/shop"),
            ("test/stage", $"template StageModel\nanchor #Place at=center 200x200 =Figure{input}"),
            ("test/shop", "template OverlayModel\nbox #Area fill\n  +previewinput type=ShopCostumePreview"));
        // In the third case the stage is never opened, so the drag has no figure to reach and both
        // checks expect an unchanged rotation.
        if (isInSlot)
            test.Root.Open<StageModel>(UISlotType.kBackground_Shop_CharacterSlot);
        test.Root.Open<OverlayModel>(UISlotType.kShop_Main);
        var figure = new SceneObject("figure", test.Canvas.FindName("Place")).Add(new JOVMeshCharacter { Enabled = false }) as JOVMeshCharacter;
        test.Run();

        test.PressAt("Area");
        for (var step = 0; step < 3; step++)
            test.Drag(new Vector2(30, 0));
        // Read before the release, so the last check sees only the turning that happens
        // afterwards.
        var dragged = figure!.GetCharacterRotation();
        test.Release();
        test.Run(0.2f);
        Assert.Equal(turns, dragged != JOVPartedMesh.DEFAULT_CHARACTER_ROT);
        // The last move was fast, so the figure goes on turning.
        Assert.Equal(turns, dragged != figure.GetCharacterRotation());
    }
}
