namespace Orrin.Client.Records;

/// <summary>Brings the news of the server's containers to those who show them.</summary>
public partial class ViewSystem
{
    public void Initialize() => Unbuilt.Here();

    public void Release() => Unbuilt.Here();
}
