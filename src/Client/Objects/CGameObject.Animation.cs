using Orrin.Client.Combat;

namespace Orrin.Client.Objects;

/// <summary>How it stands, runs, rides and acts.</summary>
public partial class CGameObject
{
    public RunType runT;
    public IdleType idleT;

    /// <summary>Whether it goes, as its animation was told last.</summary>
    public bool mMoveState = true;

    /// <summary>The last action it was told to play.</summary>
    public int mstrCurActionName;

    public RideState rideT { get; set; }

    public bool isOnMount => Unbuilt.Here(false);

    /// <summary>Gets on its mount now.</summary>
    public bool mReadyRide { get; set; }

    /// <summary>Hears the events of its model's animations.</summary>
    public ModelFrameEvent? frameEvt { get => Unbuilt.Here<ModelFrameEvent?>(null); set => Unbuilt.Here(); }

    /// <summary>What its present skill shows.</summary>
    public PlayEffectInfo? PlayEffectInfo { get; set; }

    /// <summary>A skill of it is on.</summary>
    public bool IsPlaySkill { get => Unbuilt.Here(false); set => Unbuilt.Here(); }

    /// <summary>Sets how it stands and runs, as far as riding, carrying and swimming allow; −1 keeps one.</summary>
    public virtual void AnimatorStateChange(int idleT, int runT) => Unbuilt.Here();

    public virtual void MoveState(bool flag) => Unbuilt.Here();

    /// <summary>Plays an action. The dead only die, and who gets on a mount only does that.</summary>
    public void DoAction(int animHash, float speed) => Unbuilt.Here();

    public bool IsPlayingAnimTag(string stateTag) => Unbuilt.Here(false);

    public bool IsPlayingAnimState(string stateName) => Unbuilt.Here(false);

    public void LoadMount(bool immediately) => Unbuilt.Here();

    /// <summary>The model of its mount is there: gets on.</summary>
    public virtual void OnMount(bool immediately) => Unbuilt.Here();

    public void DownMountProcess(bool immediately) => Unbuilt.Here();
}
