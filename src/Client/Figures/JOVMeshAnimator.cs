using System.Numerics;
using Kiv.Engine.Meshes;

namespace Kiv.Client.Figures;

/// <summary>
/// Plays the animation states of one mesh. The states are numbers of the enumeration that belongs to this kind of mesh; 0 means none.
/// </summary>
public sealed class JOVMeshAnimator(SkinnedPose pose, IReadOnlyDictionary<int, JOVMeshAnimator.State> states)
{
    public const float DEFAULT_CROSSFADE_LENGTH = 0.1f;

    private readonly Dictionary<string, MeshClip?> _clips = [];
    private MeshClip? _clip;
    private string _clipName = "";
    private bool _hasPlayed;
    private float _time;
    private (string Clip, float Speed)? _heldBack;

    /// <summary>Raised with the previous and the new state.</summary>
    public event Action<int, int>? OnStateChanged;

    /// <summary>The seconds in which one clip blends into the next.</summary>
    public float CrossfadeLength { get; set; } = DEFAULT_CROSSFADE_LENGTH;

    /// <summary>The state that follows after a state that plays only once.</summary>
    public int DefaultState { get; private set; }

    public int CurrentState { get; private set; }

    /// <summary>True as soon as the first clip has started. It never becomes false again.</summary>
    public bool IsPlaying => _hasPlayed;

    public float PlayingSpeed { get; private set; } = 1;

    /// <summary>How far the texture of the face is shifted. The y axis points up.</summary>
    public Vector2 FaceUV { get; private set; }

    public bool IsFreezed { get; private set; }

    /// <summary>Loads the clips of these states now, so that they can start without a delay later.</summary>
    public void LoadClips(IEnumerable<int> wanted)
    {
        foreach (var id in wanted)
            if (states.TryGetValue(id, out var state))
                Load(state, isReported: false);
    }

    /// <returns>The length of the clip in seconds, or 0 if nothing is played.</returns>
    /// <param name="usingPriority">True to ignore the call if the current state has a smaller priority number, because that state is more
    /// important.</param>
    /// <param name="alreadySet">True if <see cref="SetClipGroup"/> or an earlier call has already chosen the clips and the callback of this
    /// state.</param>
    public float PlayAnimation(int stateId, float speed = 1, bool usingPriority = false, bool alreadySet = false, Action<int>? onFinished = null)
    {
        if (!float.IsFinite(speed) || speed < 0)
        {
            Debug.LogError($"playing speed is {speed}");
            return 0;
        }
        var previous = states.GetValueOrDefault(CurrentState);
        if (!states.TryGetValue(stateId, out var state))
        {
            onFinished.SafeInvoke(stateId);
            return 0;
        }
        if (usingPriority && previous != null && previous.Priority < state.Priority)
            return 0;

        Load(state);
        var (previousId, replaced) = (CurrentState, previous?.OnFinished);
        CurrentState = stateId;
        if (!alreadySet)
            state.Set(onFinished);
        if (previousId != stateId)
            OnStateChanged?.Invoke(previousId, stateId);
        PlayingSpeed = speed;
        var length = PlayClip(state.Group.CurAnimation.ClipName, speed);
        // The callback of the previous state is only called if the new state has no callback.
        if (onFinished == null)
            replaced.SafeInvoke(previousId);
        return length;
    }

    /// <summary>Plays a state that doesn't loop, at the speed at which it lasts this many seconds.</summary>
    /// <param name="isReserved">True to choose the clips and the callback of the state first.</param>
    public void PlayAnimationByDuration(int stateId, float duration, float speed = 1, bool isReserved = false, Action<int>? onFinished = null)
    {
        if (!states.TryGetValue(stateId, out var state))
        {
            Debug.LogError($"{stateId} is not contained in state container");
            return;
        }
        if (state.CurPlayType != State.PlayType.kOnce)
        {
            Debug.LogError("PlayAnimationByDuration only supports ClipGroupOnce");
            return;
        }
        if (isReserved)
            state.Set(onFinished);
        var length = GetAnimationLength(stateId);
        PlayAnimation(stateId, length > 0 && duration > 0 ? length / duration : speed, alreadySet: true);
    }

    /// <param name="ignorePrevious">True to end the current state at once if it loops. A state that plays only once always continues to its
    /// end.</param>
    public void SetDefaultAnimation(int stateId, bool ignorePrevious = false)
    {
        DefaultState = stateId;
        if (ignorePrevious && states.TryGetValue(CurrentState, out var current) && current.CurPlayType != State.PlayType.kOnce)
            PlayAnimation(stateId);
    }

    /// <summary>Chooses the clips of a state without playing them.</summary>
    public void SetClipGroup(int stateId) => states.GetValueOrDefault(stateId)?.Set(null);

    public float GetAnimationLength(int stateId) =>
        states.TryGetValue(stateId, out var state) ? Find(state.Group.CurAnimation)?.Length ?? 0 : 0;

    public State.PlayType GetAnimPlayType(int stateId) => states.GetValueOrDefault(stateId)?.CurPlayType ?? State.PlayType.kOnce;

    public bool HasAnimationClip(string clipName) => _clips.GetValueOrDefault(clipName) != null;

    public void RemoveAllClips()
    {
        _clips.Clear();
        CurrentState = 0;
    }

    /// <summary>Starts the current state again from its first clip.</summary>
    public void RewindAnimation()
    {
        if (!states.TryGetValue(CurrentState, out var state))
            return;
        state.Group.Reset();
        PlayClip(state.Group.CurAnimation.ClipName, PlayingSpeed);
    }

    /// <summary>Stops all movement. If clips are requested meanwhile, the last one starts with <see cref="ReleaseAnimating"/>.</summary>
    public void FreezeAnimating() => IsFreezed = true;

    public void ReleaseAnimating()
    {
        IsFreezed = false;
        if (_heldBack is var (clip, speed))
            PlayClip(clip, speed);
        _heldBack = null;
    }

    /// <summary>
    /// Calls the callback for the end of the current state now. It isn't called a second time when the state really ends.
    /// </summary>
    public void NotifyAnimFinishIfHas()
    {
        if (!states.TryGetValue(CurrentState, out var state))
            return;
        var callback = state.OnFinished;
        state.OnFinished = null;
        callback.SafeInvoke(CurrentState);
    }

    public void ClearAnimationCallbacks()
    {
        foreach (var state in states.Values)
            state.OnFinished = null;
    }

    public void Update(float seconds)
    {
        if (IsFreezed || !states.TryGetValue(CurrentState, out var state))
            return;
        _time += seconds;
        pose.Advance(seconds * PlayingSpeed);
        var length = _clip == null ? 0 : _clip.Length / PlayingSpeed;
        if (_time >= length)
            GoOn(state, length);
        // The callback may have removed all clips.
        if (states.TryGetValue(CurrentState, out var current))
            FaceUV = current.Group.GetFaceUV(_time);
    }

    private void GoOn(State state, float length)
    {
        if (state.Group.NextClip())
            PlayNext(state.Group.CurAnimation, length);
        else if (DefaultState != 0)
            PlayAnimation(DefaultState);
        else
            state.OnFinished.SafeInvoke(CurrentState);
    }

    private void PlayNext(AnimationData next, float length)
    {
        // A looping clip simply continues. Starting it again would blend its end with its start and look wrong.
        if (next.ClipName == _clipName && _clip is { Loops: true, Length: > 0 })
            _time %= length;
        else
            PlayClip(next.ClipName, PlayingSpeed);
    }

    private float PlayClip(string name, float speed)
    {
        if (IsFreezed)
        {
            _heldBack = (name, speed);
            return 0;
        }
        (_time, _clipName) = (0, name);
        // If the clip doesn't exist, the state ends at once.
        _clip = _clips.GetValueOrDefault(name);
        if (_clip == null)
        {
            Debug.LogError($"couldn't find clip {name}");
            return 0;
        }
        pose.Play(_clip, _hasPlayed ? CrossfadeLength : 0);
        _hasPlayed = true;
        return _clip.Length;
    }

    private void Load(State state, bool isReported = true)
    {
        foreach (var group in state.ClipGroups)
            foreach (var animation in group.Animations)
                Find(animation, isReported);
    }

    private MeshClip? Find(AnimationData animation, bool isReported = true)
    {
        if (_clips.TryGetValue(animation.ClipName, out var clip))
            return clip;
        clip = JOVResources.Load<MeshClip>(animation.FilePath);
        if (clip == null && isReported)
            Debug.LogError($"[JOVMeshAnimator] : failed load {animation.FilePath}");
        return _clips[animation.ClipName] = clip;
    }

    /// <summary>One animation state of one mesh, with the groups of clips from which it chooses.</summary>
    public sealed class State(int id, string name, int priority, ClipGroup[] groups)
    {
        public enum PlayType { kOnce, kLoop, kSequence }

        public int ID => id;
        public string StateName => name;
        public int Priority => priority;
        public ClipGroup[] ClipGroups => groups;

        /// <summary>The group that was chosen when the state started last.</summary>
        public ClipGroup Group { get; private set; } = groups[0];

        public Action<int>? OnFinished { get; set; }

        public PlayType CurPlayType => groups[0] switch
        {
            ClipGroupLoop => PlayType.kLoop,
            ClipGroupSequence => PlayType.kSequence,
            _ => PlayType.kOnce,
        };

        /// <summary>Creates the same state for another mesh.</summary>
        public State Copy() => new(id, name, priority, [.. groups.Select(group => group.Copy())]);

        /// <summary>Chooses one of the groups and starts it from its beginning.</summary>
        public void Set(Action<int>? onFinished)
        {
            Group = groups[GlobalRandom.Range(0, groups.Length)];
            OnFinished = onFinished;
            Group.Reset();
        }
    }
}
