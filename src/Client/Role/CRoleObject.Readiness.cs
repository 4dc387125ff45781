namespace Orrin.Client.Role;

public partial class CRoleObject
{
    /// <summary>The role has entered its scene, and its features have started.</summary>
    public bool mRoleReady { get; private set; }

    public bool IsRoleReady => mRoleReady;

    /// <summary>Its model is complete.</summary>
    public bool bRoleResReady { get; set; }

    /// <summary>Makes the role ready once its model and its scene are there; whoever finishes last calls.</summary>
    public void CheckClientIsReady() => Unbuilt.Here();

    /// <summary>Once a frame while the role stands in a scene.</summary>
    public void MainRoleUpdate() => Unbuilt.Here();
}
