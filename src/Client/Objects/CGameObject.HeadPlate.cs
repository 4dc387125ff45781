using System.Numerics;
using Orrin.Engine;

namespace Orrin.Client.Objects;

/// <summary>What hangs over its head: name, health, numbers, and the role's arrow.</summary>
public partial class CGameObject
{
    // Where a model has its head and its mark, as it was built and on a mount.
    public Vector3 mvHeadRolePos;
    public Vector3 mvMarkNodePos;
    public Vector3 mvHeadHorsePos;
    public Vector3 mvMarkNodeHorsePos;

    /// <summary>The node above its head.</summary>
    public Node? headpoint => Unbuilt.Here<Node?>(null);

    /// <summary>Notes where a new model has its head and its mark.</summary>
    public void SetRoleNameHeight(Node fbx) => Unbuilt.Here();

    public void InitHeadPointObj() => Unbuilt.Here();

    /// <summary>Sets the plate higher or lower, as for a rider.</summary>
    public void ResetHeadPoint(bool bMount) => Unbuilt.Here();

    /// <summary>Shows its plate when its kind has one.</summary>
    public virtual void AddObjName() => ShowObjName();

    public void ShowObjName() => Unbuilt.Here();

    public void ShowObjHP() => Unbuilt.Here();

    public virtual void RemoveName() => Unbuilt.Here();

    public void SkillHideName() => Unbuilt.Here();

    public void SkillShowName() => Unbuilt.Here();

    /// <summary>Lets a number rise from it.</summary>
    /// <param name="damageType">A value of MessageDefine.EHIT_TYPE.</param>
    public virtual void DisplayInfo(string hurt, int damageType, bool camerShake, bool bPetHit) => Unbuilt.Here();

    public void InitRoleArrow() => Unbuilt.Here();

    public void DisplayRoleArrow() => Unbuilt.Here();

    /// <summary>Shows the arrow again when it was on.</summary>
    public virtual void CheckRoleArrow() => Unbuilt.Here();

    public void HideRoleArrow() => Unbuilt.Here();

    public void SetRoleArrowTarget(Node targetIns, int dirType) => Unbuilt.Here();

    public void SetRoleArrowTarget(Vector3 targetPos, int dirType) => Unbuilt.Here();
}
