using Kiv.Engine.Drawing;

namespace Kiv.Client.Ui;

public partial class ProxyData
{
    /// <summary>A video. Setting the clip doesn't start it. Without a bound control nothing plays.</summary>
    public class VideoField : ProxyField<VideoClip?>
    {
        public float Volume { get; set; } = 1;

        /// <summary>The colour that the picture is multiplied with.</summary>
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

    /// <summary>A web view. Setting an address opens it.</summary>
    public class WebViewField : ProxyField<string?>
    {
        /// <summary>Receives the address.</summary>
        public Action<string>? OnLoadReceived;

        /// <summary>Receives the error message.</summary>
        public Action<string>? OnErrorReceived;
    }
}
