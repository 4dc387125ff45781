using System.Numerics;
using Orrin.Client.Movement;
using Orrin.Client.Objects;

namespace Orrin.Client.Role;

public partial class CRoleObject
{
    /// <summary>The way across scenes that the role is on; its first step is where it is now.</summary>
    public static List<CrossMapControl.CrossPathInfo>? cListPathInfo { get; set; }

    /// <summary>Runs at the end of a way across scenes.</summary>
    public static Action? mAutoCompleteBackFun;

    /// <summary>The objects around whose models are complete, by identity.</summary>
    public readonly Dictionary<string, CGameObject> playerViewObjDic = [];

    /// <summary>Run when another player appears or leaves.</summary>
    public Action? AddCGameObjCallBack;
    public Action? RemoveCGameObjCallBack;

    /// <summary>The role moves by itself, not by the player's hand.</summary>
    public bool autoControl;

    /// <summary>Whether the player may move the role: neither skill nor hit holds it.</summary>
    public bool RoleJoyControl => Unbuilt.Here(true);

    /// <summary>How long the effect of the current skill lasts, in seconds; 0 without one.</summary>
    public float RestOfSkillTime => Unbuilt.Here(0f);

    public void AddCGameObj(CGameObject obj) => Unbuilt.Here();

    public void RemoveCGameObj(CGameObject obj) => Unbuilt.Here();

    /// <summary>Like <see cref="RoleJoyControl"/>, and nothing else holds the role in place.</summary>
    public bool CheckRoleJoyControl() => Unbuilt.Here(true);

    /// <summary>Ends an automatic walk.</summary>
    public void BreakAutoMove() => Unbuilt.Here();

    /// <summary>Stops gathering.</summary>
    /// <param name="value">1 when the role walks off, 0 when it acts, the damage when it is hit.</param>
    public void BreakCaiJi(int value) => Unbuilt.Here();

    /// <summary>Makes the role free for a skill: off its mount, and no longer gathering.</summary>
    public void CaseSkill() => Unbuilt.Here();

    /// <summary>Gets on the mount, if the role may and wants to.</summary>
    public void UpMount() => Unbuilt.Here();

    /// <param name="immediately">Without the leap.</param>
    /// <param name="bForce">Tells the server even if the role isn't known to ride.</param>
    public void DownMount(bool immediately, bool bForce) => Unbuilt.Here();

    public void RecalculateSpeed() => Unbuilt.Here();

    public void CalculateAnimatorSpeed() => Unbuilt.Here();

    /// <summary>Plays or stops the steps, as the role moves or not.</summary>
    public void PlayFootSound() => Unbuilt.Here();

    /// <summary>Walks to a place of the table, also into another scene.</summary>
    public void GoToTargetPos(string targetId) => Unbuilt.Here();

    /// <summary>The next place on a way across scenes.</summary>
    public Vector3 GetPath(List<CrossMapControl.CrossPathInfo>? ListPathInfo) => Unbuilt.Here(Vector3.Zero);
}
