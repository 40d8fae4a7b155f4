/*
 * Holds a text and five colours, each with its own delegate that hears of changes. The colour
 * properties go through Write, which drops tiny differences, and then Store. The Set methods go
 * straight to Store, so they can notify even for an equal colour. The text itself uses the
 * inherited Value.
 */
using System.Numerics;

namespace Kiv.Client.Ui;

public partial class ProxyData
{
    /// <summary>A text and its colours. When a control is bound, it copies the template's colours into the field.</summary>
    public class StringField : ProxyField<string?>
    {
        /// <summary>
        /// A squared distance over all four channels, so it stands for a distance of 0.00001. A
        /// single channel that moves by 0.001 gives 0.000001 and is stored, while one that moves by
        /// 0.000001 gives 1e-12 and is ignored.
        /// </summary>
        private const float SameColor = 1e-10f;

        public Color ColorValueField;
        public Color OutlineColorValueField;
        public Color ShadowColorValueField;
        public Color GradientStartColorValueField;
        public Color GradientEndColorValueField;

        public Action<Color>? OnChangedColorEvent;
        public Action<Color>? OnChangedOutlineColor;
        public Action<Color>? OnChangedShadowColor;
        public Action<Color>? OnChangedGradientStartColor;
        public Action<Color>? OnChangedGradientEndColor;

        public StringField() { }
        public StringField(string? value) : base(value) { }

        public Color ColorValue
        {
            get => ColorValueField;
            set => Write(ref ColorValueField, value, OnChangedColorEvent);
        }

        public Color OutlineColorValue
        {
            get => OutlineColorValueField;
            set => Write(ref OutlineColorValueField, value, OnChangedOutlineColor);
        }

        public Color ShadowColorValue
        {
            get => ShadowColorValueField;
            set => Write(ref ShadowColorValueField, value, OnChangedShadowColor);
        }

        public Color GradientStartColorValue
        {
            get => GradientStartColorValueField;
            set => Write(ref GradientStartColorValueField, value, OnChangedGradientStartColor);
        }

        public Color GradientEndColorValue
        {
            get => GradientEndColorValueField;
            set => Write(ref GradientEndColorValueField, value, OnChangedGradientEndColor);
        }

        /// <summary>
        /// Without isNotify, Store gets a null delegate and changes the colour silently.
        /// </summary>
        public void SetColorValue(Color value, bool isNotify) => Store(ref ColorValueField, value, isNotify ? OnChangedColorEvent : null);
        public void SetOutlineColorValue(Color value, bool isNotify) => Store(ref OutlineColorValueField, value, isNotify ? OnChangedOutlineColor : null);
        public void SetShadowColorValue(Color value, bool isNotify) => Store(ref ShadowColorValueField, value, isNotify ? OnChangedShadowColor : null);

        public void SetGradientStartColorValue(Color value, bool isNotify) =>
            Store(ref GradientStartColorValueField, value, isNotify ? OnChangedGradientStartColor : null);

        public void SetGradientEndColorValue(Color value, bool isNotify) =>
            Store(ref GradientEndColorValueField, value, isNotify ? OnChangedGradientEndColor : null);

        public override void ClearChangedEvent()
        {
            // The inherited Clear comes through here too, so it detaches the followers of the
            // colours along with those of the text.
            base.ClearChangedEvent();
            OnChangedColorEvent = OnChangedOutlineColor = OnChangedShadowColor = null;
            OnChangedGradientStartColor = OnChangedGradientEndColor = null;
        }

        private static void Write(ref Color field, Color value, Action<Color>? changed)
        {
            // A skipped value isn't stored either. The next one is compared with the old colour
            // again, so a slow drift gets through once its sum reaches the limit.
            if (Vector4.DistanceSquared(field, value) >= SameColor)
                Store(ref field, value, changed);
        }

        private static void Store(ref Color field, Color value, Action<Color>? changed)
        {
            // Must come before the call, because a follower may read the property instead of its
            // argument.
            field = value;
            changed?.Invoke(value);
        }
    }

    public class OutlineField : ProxyField<string?>
    {
        public Action<Color>? OnSetColor = static _ => { };

        /// <summary>
        /// The colour is only passed on. A handler that is assigned later doesn't receive it.
        /// </summary>
        public void SetOutlineColor(Color color) => OnSetColor?.Invoke(color);
    }
}
