using Orrin.Client.Combat;

namespace Orrin.Client.Role;

/// <summary>Shows the effects of the role's buffs. When the role gets another model, they move to it.</summary>
public partial class CRoleObject
{
    protected override void PlayPendingEffects()
    {
        base.PlayPendingEffects();
        Instance.Get<BufferDataView>()!.ShowEffects();
    }

    protected override void RemoveModelEffects()
    {
        base.RemoveModelEffects();
        Instance.Get<BufferDataView>()!.RemoveEffects();
    }
}
