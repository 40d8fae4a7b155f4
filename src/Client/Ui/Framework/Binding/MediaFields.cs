using Kiv.Engine.Drawing;

namespace Kiv.Client.Ui;

public partial class ProxyData
{
    /// <summary>The value is the clip; writing it doesn't start it. Without a control nothing plays.</summary>
    public class VideoField : ProxyField<VideoClip?>
    {
        public float Volume { get; set; } = 1;

        /// <summary>Tints the picture.</summary>
        public Color ColorValue
        {
            get => Control?.Color ?? default;
            set => Control?.Color = value;
        }

        public bool IsPlaying => Control?.IsPlaying == true;
        public bool IsPrepared => Control?.IsPrepared == true;

        internal JOVVideo? Control { get; set; }

        public void Play(VideoClip? clip = null) => Control?.Play(clip);

        public void Stop() => Control?.Stop();
    }

    /// <summary>Writing an address opens it.</summary>
    public class WebViewField : ProxyField<string?>
    {
        /// <summary>Hears the address.</summary>
        public Action<string>? OnLoadReceived;

        /// <summary>Hears what was wrong.</summary>
        public Action<string>? OnErrorReceived;
    }
}
