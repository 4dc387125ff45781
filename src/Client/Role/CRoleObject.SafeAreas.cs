using System.Numerics;
using Orrin.Client.Features.Rivals;
using Orrin.Client.Features.Wanted;
using Orrin.Client.Scene;
using Orrin.Framework.Tools.Maths;

namespace Orrin.Client.Role;

/// <summary>Where nobody is attacked, and nobody stands in the way.</summary>
public partial class CRoleObject
{
    /// <summary>So near the hunted one, a hunter can set about him.</summary>
    private const float InReach = 12;

    /// <summary>Circles on the ground, by the identity of what makes them.</summary>
    public readonly DictionaryEx<string, Cricle2D> mSafeArea = [];

    public void AddSafeArea(string strIdent, Cricle2D c2d)
    {
        mSafeArea[strIdent] = c2d;
        UpdateSceneGrid();
    }

    /// <summary>False when there was none.</summary>
    public bool RemoveSafeArea(string strIdent) => mSafeArea.Remove(strIdent);

    public bool CheckSafeArea(Vector3 pos) =>
        mSafeArea.Values.Any(area => MathUtils.Distance2DLessEqual(pos, new(area.pos.X, 0, area.pos.Y), area.radius));

    /// <summary>Whether nobody fights there. Two who have agreed on a duel do, wherever they meet.</summary>
    public bool IsPeaceful(Vector3 pos) => !Get<Duels>().bPVP && CheckSafeArea(pos);

    /// <summary>Whether the role has nobody to fight where it stands. A hunter who has found his man has, wherever that is.</summary>
    public bool IsAtPeace => IsPeaceful(Position) && !IsHuntedNear;

    private bool IsHuntedNear => Get<Bounties>().chaseName is { Length: > 0 } name
        && ObjectManager.FindObjectByName(name) is { } hunted && MathUtils.Distance2DLessEqual(Position, hunted.Position, InReach);

    /// <summary>Whether the role stands in a safe area.</summary>
    public bool GetSceneEnabledDGrid() => CheckSafeArea(Position);

    /// <summary>Says whether bodies pass through each other, as in a safe area.</summary>
    public void SetSceneEnabledDGrid(bool bValue)
    {
        if (GameSceneManager.scene is { } scene)
            scene.enableDynamicGrid = !bValue;
    }

    private void UpdateSceneGrid() => SetSceneEnabledDGrid(GetSceneEnabledDGrid());
}
