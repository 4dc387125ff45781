namespace Orrin.Client.Presentation;

/// <summary>Leaves pictures of a body behind it where it moves fast.</summary>
public partial class ModelBlurEffect : Component
{
    /// <summary>Takes the pictures that are due, after everything has moved.</summary>
    public static void MineUpdate() => Unbuilt.Here();

    public static void Init() => Unbuilt.Here();

    public static void Release() => Unbuilt.Here();

    protected override void OnCreated() => Unbuilt.Here();
}
