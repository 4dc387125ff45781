using System.Numerics;
using Orrin.Client.Features.Rivals;
using Orrin.Client.Features.Wanted;
using Orrin.Client.Scene;
using Orrin.Framework.Tools.Maths;

namespace Orrin.Client.Role;

/// <summary>Areas in which most fights are forbidden, and players can walk through each other.</summary>
public partial class CRoleObject
{
    /// <summary>Within this distance of the target, a bounty hunter can fight even in a safe area.</summary>
    private const float HuntDistance = 12;

    /// <summary>The safe areas as circles on the ground, by the id of the object in the middle.</summary>
    public readonly DictionaryEx<string, Cricle2D> mSafeArea = [];

    public void AddSafeArea(string strIdent, Cricle2D c2d)
    {
        mSafeArea[strIdent] = c2d;
        UpdateSceneGrid();
    }

    /// <summary>False if there was none.</summary>
    public bool RemoveSafeArea(string strIdent) => mSafeArea.Remove(strIdent);

    public bool CheckSafeArea(Vector3 pos) =>
        mSafeArea.Values.Any(area => MathUtils.Distance2DLessEqual(pos, new(area.pos.X, 0, area.pos.Y), area.radius));

    /// <summary>Whether a position lies in a safe area. Always false during a duel, which can be fought anywhere.</summary>
    public bool IsFightForbiddenAt(Vector3 pos) => !Get<Duels>().bPVP && CheckSafeArea(pos);

    /// <summary>Whether the role can't fight at its position. A bounty hunter near the target can, even in a safe area.</summary>
    public bool IsFightForbidden => IsFightForbiddenAt(Position) && !IsBountyTargetNear;

    private bool IsBountyTargetNear => Get<Bounties>().chaseName is { Length: > 0 } name
        && ObjectManager.FindObjectByName(name) is { } target && MathUtils.Distance2DLessEqual(Position, target.Position, HuntDistance);

    /// <summary>Whether the role stands in a safe area.</summary>
    public bool GetSceneEnabledDGrid() => CheckSafeArea(Position);

    /// <summary>Sets whether the role can walk through its enemies.</summary>
    public void SetSceneEnabledDGrid(bool bValue)
    {
        if (GameSceneManager.scene is { } scene)
            scene.enableDynamicGrid = !bValue;
    }

    private void UpdateSceneGrid() => SetSceneEnabledDGrid(GetSceneEnabledDGrid());
}
