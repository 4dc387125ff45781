namespace Orrin.Client.Role;

public partial class CRoleObject
{
    /// <summary>What the main task wants to be gathered: ids of NPCs.</summary>
    public List<string> collectItem { get; } = [];

    /// <summary>Goes on with the task that has made the role look like something else.</summary>
    public void GoOnDoTransformResourceTask(string resID) => Unbuilt.Here();
}
