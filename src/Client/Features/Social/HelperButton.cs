using Orrin.Client.MainView;
using Orrin.Client.Role;

namespace Orrin.Client.Features.Social;

/// <summary>Whoever was called before a door finds the call behind it.</summary>
public sealed class HelperButton : MainBlock
{
    protected internal override void OnReady(CRoleObject role) => role.Get<HelpCalls>().ShowTip();
}
