using Orrin.Client.MainView;
using Orrin.Client.Role;

namespace Orrin.Client.Features.Social;

/// <summary>Shows the button of the calls again after a change of scene.</summary>
public sealed class HelperButton : MainBlock
{
    protected internal override void OnReady(CRoleObject role) => role.Get<HelpCalls>().ShowTip();
}
