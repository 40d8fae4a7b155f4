/*
 * Keeps a picture and its colour as values that screens set and controls follow, and sends one-off
 * commands to the control through delegates. Picture changes go through the inherited Value, while
 * the colour has its own field, comparison and follower. Commands such as the image type or the
 * native size aren't stored, so they reach only a handler that is already assigned.
 */
using Kiv.Engine.Drawing;
using Kiv.Engine.Ui;

namespace Kiv.Client.Ui;

public partial class ProxyData
{
    /// <summary>A sprite and its colour. When a control is bound, it copies the template's values into the field.</summary>
    public class SpriteField : ProxyField<Sprite?>
    {
        private static readonly Action<Color> Nothing = static _ => { };

        public Color ColorValueField;
        public Action<Color>? OnChangedColorEvent = Nothing;
        public Action<float>? SetFillAmount = static _ => { };
        public Func<float>? GetFillAmount;
        public Action<ImageType>? OnSendImageType;

        public Color ColorValue
        {
            get => ColorValueField;
            set
            {
                if (ColorValueField != value)
                    SetColorValue(value, true);
            }
        }

        /// <summary>
        /// Asks the delegate on each read. A result of 0 can also mean that no delegate is
        /// assigned.
        /// </summary>
        public float FillAmount => GetFillAmount?.Invoke() ?? 0;

        public void SetColorValue(Color value, bool isNotify)
        {
            // Stored before the call, so a follower that reads ColorValue already gets the new
            // colour.
            ColorValueField = value;
            if (isNotify)
                OnChangedColorEvent?.Invoke(value);
        }

        public void SetImageType(ImageType type) => OnSendImageType?.Invoke(type);

        public override void Clear()
        {
            // Runs the ClearChangedEvent override below, so the colour's followers are gone before
            // the colour is reset, and none of them hears of the reset.
            base.Clear();
            ColorValueField = default;
        }

        public override void ClearChangedEvent()
        {
            base.ClearChangedEvent();
            OnChangedColorEvent = null;
        }
    }

    public class AnimatedImageField : SpriteField
    {
        public Action<object?>? OnSetIdentifier;

        /// <summary>Shows the picture or animation that the control's provider has for this identifier.</summary>
        public object? Identifier
        {
            set
            {
                if (OnSetIdentifier == null)
                    return;
                // The inherited setter notifies even if the value is already null, so followers
                // get null before each identifier is passed on. The handler runs last, so a sprite
                // that it sets at once isn't wiped.
                Value = null;
                OnSetIdentifier(value);
            }
        }
    }

    public class TextureField : ProxyField<Texture?>
    {
        public Color ColorValueField;
        public Action<Color>? OnChangedColor;
        public Action? OnSetNativeSize;

        public Color ColorValue
        {
            get => ColorValueField;
            set
            {
                if (ColorValueField != value)
                    SetColorValue(value, true);
            }
        }

        public void SetColorValue(Color value, bool isNotify)
        {
            ColorValueField = value;
            if (isNotify)
                OnChangedColor?.Invoke(value);
        }

        public void SetToNativeSize() => OnSetNativeSize?.Invoke();

        public override void Clear()
        {
            base.Clear();
            ColorValueField = default;
        }

        public override void ClearChangedEvent()
        {
            base.ClearChangedEvent();
            OnChangedColor = null;
        }
    }
}
