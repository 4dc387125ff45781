using Orrin.Client.Features.Character;
using Orrin.Client.Movement;
using Orrin.Client.Scene;
using Orrin.Client.Scene.Weather;
using Orrin.Engine.Sound;

namespace Orrin.Client.Role;

/// <summary>
/// The player's own role, for one stay in one scene: the next scene gets a new one. What must outlive a scene is static.
/// What a feature knows of it is a <see cref="RoleFeature"/> of its own.
/// </summary>
public partial class CRoleObject : CGameObject
{
    public const string HP_SKILL_ID = "10000";
    public const string QingGongID = "10201";
    public const int SHORTCUT_COUNT = 9;
    public const float FINDDISTANCE = 4;

    /// <summary>The job whose settings hold for those who steer a vehicle.</summary>
    public const int CarrierJob = 99;

    public static string CampSkill = "10005";

    /// <summary>The role goes where its team's leader goes.</summary>
    public static bool followState
    {
        get => Session.Get<Companionship>().Follows;
        set => Session.Get<Companionship>().Follows = value;
    }

    /// <summary>Tells of each role that has become ready, for windows that outlast the scenes.</summary>
    public static Listeners<CRoleObject> OnRoleReadyCallBack { get; } = new();

    /// <summary>Shows what the player gains; null until it has loaded.</summary>
    public ItemPickPanel? mItemPickPanel;

    public override void OnActive(bool flag)
    {
        base.OnActive(flag);
        if (flag)
            CheckRoleArrow();
    }

    public override void CreateState(bool flag)
    {
        if (flag)
        {
            if (mVisualTrans != null)
                TakeControl(mVisualTrans);
            LoopWeather.SetTarget(mVisualTrans);
        }
        base.CreateState(flag);
    }

    /// <summary>Runs steps in order. One that fails is reported, and the others still run.</summary>
    private static void Run(ReadOnlySpan<Action> steps)
    {
        foreach (Action step in steps)
        {
            try
            {
                step();
            }
            catch (Exception error)
            {
                Faults.Report(error, $"The role's step {step.Method.DeclaringType?.Name}.{step.Method.Name}");
            }
        }
    }

    private void TakeControl(Node body)
    {
        body.GetComponent<RoleControl>().OrNull()?.Destroy();
        mRoleControl = body.AddComponent<RoleControl>();
        InitRoleArrow();
        _audioSource = body.AddComponent<AudioSource>();
        body.AddComponent<Surroundings>();
    }

    private sealed class Companionship
    {
        public bool Follows { get; set; }
    }
}
