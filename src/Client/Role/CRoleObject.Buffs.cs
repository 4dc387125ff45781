using Orrin.Client.Combat;

namespace Orrin.Client.Role;

/// <summary>The effects of the player's buffs move to each new model, and leave the old one.</summary>
public partial class CRoleObject
{
    protected override void PlayWaitingEffects()
    {
        base.PlayWaitingEffects();
        Instance.Get<BufferDataView>()!.ShowEffects();
    }

    protected override void DropEffectsOfModel()
    {
        base.DropEffectsOfModel();
        Instance.Get<BufferDataView>()!.DropEffects();
    }
}
