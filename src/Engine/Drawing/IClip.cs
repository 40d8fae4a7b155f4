namespace Kiv.Engine.Drawing;

/// <summary>Cuts off everything below its object that lies outside an area.</summary>
public interface IClip
{
    Rect GetWorldArea();
}
