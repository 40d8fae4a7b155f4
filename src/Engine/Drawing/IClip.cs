namespace Kiv.Engine.Drawing;

/// <summary>Cuts off what is drawn below its object.</summary>
public interface IClip
{
    Rect GetWorldArea();
}
