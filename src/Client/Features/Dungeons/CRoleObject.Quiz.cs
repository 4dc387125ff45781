using Orrin.Framework.Values;

namespace Orrin.Client.Role;

/// <summary>The quiz on the way of a van.</summary>
public partial class CRoleObject
{
    /// <summary>Shows a question.</summary>
    /// <param name="index">Where it begins in the message.</param>
    public void OnAnswer(ValueList args, int index) => Unbuilt.Here();

    /// <summary>Drives on after the quiz.</summary>
    public void continue_to_escort() => Unbuilt.Here();
}
