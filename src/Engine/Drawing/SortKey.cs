namespace Kiv.Engine.Drawing;

/// <summary>
/// Decides which item is drawn in front. A higher layer comes first, then a smaller z, then a higher order, and then the item that was
/// added later.
/// </summary>
public readonly record struct SortKey(int Layer, float Z = 0, int Order = 0)
{
    /// <summary>
    /// In the interface only the order matters. It is stored as z, because the orders of the screens are too large for the field <see
    /// cref="Order"/>.
    /// </summary>
    public static SortKey OfInterface(int order) => new(Scene.Layers.Ui, -order);

    /// <summary>Items with a smaller value are drawn first.</summary>
    internal ulong Value
    {
        get
        {
            // Converts z so that it can be compared as an integer. Items with a larger z are drawn first.
            var bits = BitConverter.SingleToInt32Bits(Z + 0f);
            var rising = (uint)(bits ^ ((bits >> 31) & int.MaxValue)) ^ 0x80000000u;
            return (ulong)(byte)(Math.Clamp(Layer, -128, 127) + 128) << 48
                | (ulong)~rising << 16
                | (ushort)(Math.Clamp(Order, short.MinValue, short.MaxValue) - short.MinValue);
        }
    }
}
