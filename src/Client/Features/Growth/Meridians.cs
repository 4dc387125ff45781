/*
 * Registers the shared MeridianDataView and this object's own useMeridianItem for mirroring when
 * the role feature is entered.
 */
using Orrin.Client.Role;

namespace Orrin.Client.Features.Growth;

/// <summary>The stones in the player's acupoints.</summary>
public sealed class Meridians : RoleFeature
{
    public readonly UseMeridianItemRecordData useMeridianItem = new();

    public override void OnEnter()
    {
        Mirror(Instance.Get<MeridianDataView>()!);
        Mirror(useMeridianItem);
    }
}
