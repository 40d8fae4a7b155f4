namespace Kiv.Client.Ui;

public partial class ProxyData
{
    /// <summary>Controls the animator of a template, and receives the events of its clips.</summary>
    public class AnimatorField : ProxyField<string?>
    {
        public Action<string, bool>? OnSendBool = static (_, _) => { };
        public Action<string, int>? OnSendInt = static (_, _) => { };
        public Action<string, float>? OnSendFloat = static (_, _) => { };
        public Action<string>? OnSendTrigger = static _ => { };

        /// <summary>The screen sets this to receive the events.</summary>
        public Action<string>? OnReceive = static _ => { };

        public JOVAnimatorControl? AnimatorComponent;

        public void SendCondition(string name, bool value) => OnSendBool?.Invoke(name, value);
        public void SendCondition(string name, int value) => OnSendInt?.Invoke(name, value);
        public void SendCondition(string name, float value) => OnSendFloat?.Invoke(name, value);
        public void SendTriggerCondition(string name) => OnSendTrigger?.Invoke(name);
        public void ReceiveCondition(string name) => OnReceive?.Invoke(name);

        public void SetAnimatorActive(bool value)
        {
            if (AnimatorComponent is { IsDestroyed: false })
                AnimatorComponent.Enabled = value;
        }

        /// <summary>Returns the clip that is playing. All values are zero if there is no animator.</summary>
        public AnimatorState GetCurrentAnimatorStateInfo() =>
            AnimatorComponent is { IsDestroyed: false } ? AnimatorComponent.State : default;
    }
}
