using System.Numerics;
using Kiv.Engine.Templates;
using Kiv.Engine.Ui;

namespace Kiv.Client.Match;

/// <summary>Moves the children of its element to the opposite side if the user has chosen the settings for left-handed players.</summary>
[TemplateKind("handed")]
public sealed class Handed : Component
{
    protected override void OnEnable()
    {
        if (DevicePreferences.Instance.InterfaceHandedType != DevicePreferences.EHandedType.kLeftHanded)
            return;
        foreach (var child in Object.Children)
            if (child.Get<UiRect>() is { } rect && rect.AnchorMin.X == rect.AnchorMax.X && rect.AnchorMin.X != 0.5f)
                Swap(rect);
        Destroy();
    }

    private static void Swap(UiRect rect)
    {
        var anchor = 1 - rect.AnchorMin.X;
        var pivot = 1 - rect.Pivot.X;
        var place = -rect.AnchoredPosition.X;
        rect.AnchorMin = rect.AnchorMin with { X = anchor };
        rect.AnchorMax = rect.AnchorMax with { X = anchor };
        rect.Pivot = rect.Pivot with { X = pivot };
        rect.AnchoredPosition = new Vector2(place, rect.AnchoredPosition.Y);
    }
}
