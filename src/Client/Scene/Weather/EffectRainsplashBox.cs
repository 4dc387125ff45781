namespace Orrin.Client.Scene.Weather;

/// <summary>Shows one of the manager's meshes of splashes. The shader moves them.</summary>
public sealed class EffectRainsplashBox : Component
{
    protected override void OnFirstFrame()
    {
        Node.LocalRotation = System.Numerics.Quaternion.Identity;
        Node.Parent!.GetComponent<EffectRainsplashManager>()!.Fill(Node);
    }
}
