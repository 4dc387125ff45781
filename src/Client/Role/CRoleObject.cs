using Orrin.Client.Features.Character;
using Orrin.Client.Movement;
using Orrin.Client.Scene;
using Orrin.Client.Scene.Weather;
using Orrin.Engine.Sound;

namespace Orrin.Client.Role;

/// <summary>
/// The player's own role. It lasts for one stay in a scene, and the next scene makes a new one. Data that must last longer belongs in
/// <see cref="Session"/>. Features keep their data about the role in a <see cref="RoleFeature"/>.
/// </summary>
public partial class CRoleObject : CGameObject
{
    public const string HP_SKILL_ID = "10000";
    public const string QingGongID = "10201";
    public const int SHORTCUT_COUNT = 9;
    public const float FINDDISTANCE = 4;

    /// <summary>The row for rams in <see cref="HangUpSkillSettingData"/>. The other rows are for careers.</summary>
    public const int CarrierJob = 99;

    public static string CampSkill = "10005";

    /// <summary>Whether the role follows the leader of its team.</summary>
    public static bool followState
    {
        get => Session.Get<Companionship>().FollowsLeader;
        set => Session.Get<Companionship>().FollowsLeader = value;
    }

    /// <summary>Called with each role that has become ready.</summary>
    public static Listeners<CRoleObject> OnRoleReadyCallBack { get; } = new();

    /// <summary>Shows items that the player gets; null until it has loaded.</summary>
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
                AddControl(mVisualTrans);
            LoopWeather.SetTarget(mVisualTrans);
        }
        base.CreateState(flag);
    }

    /// <summary>Runs all steps in order. If one throws, this is logged and the others still run.</summary>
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

    private void AddControl(Node model)
    {
        model.GetComponent<RoleControl>().OrNull()?.Destroy();
        mRoleControl = model.AddComponent<RoleControl>();
        InitRoleArrow();
        _audioSource = model.AddComponent<AudioSource>();
        model.AddComponent<AmbientSounds>();
    }

    private sealed class Companionship
    {
        public bool FollowsLeader { get; set; }
    }
}
