using System.Numerics;

namespace Orrin.Client.Movement;

/// <summary>Knows the ways from scene to scene.</summary>
public partial class CrossMapControl : Component
{
    public void SetRolePos(Vector3 pos) => Unbuilt.Here();

    public void OnEnterScene(string sceneID) => Unbuilt.Here();

    /// <summary>The steps to a place in another scene, or null.</summary>
    public List<CrossPathInfo>? FindCrossPath(string toSceneID, Vector3 toPos) => Unbuilt.Here<List<CrossPathInfo>?>(null);

    protected override void OnCreated() => Instance.Set(this);
}
