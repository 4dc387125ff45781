using System.Numerics;
using Orrin.Client.Units;
using Orrin.Engine.Drawing.Effects;

namespace Orrin.Client.Presentation;

/// <summary>The light that weapons draw behind them.</summary>
public static class WeaponTrails
{
    /// <summary>By career: from where to where on the weapon, before the fist, and the light of its blade.</summary>
    private static readonly Dictionary<RoleJob, (float From, float To, Color Light, AttachmentPoint.Slot[] Hands)> s_weapons = new()
    {
        [RoleJob.vanguard] = (0.55f, 1.42f, new(1, 0.72f, 0.4f, 0.55f), [AttachmentPoint.Slot.RightHand]),
        [RoleJob.recluse] = (0.08f, 0.36f, new(0.6f, 1, 0.9f, 0.6f), [AttachmentPoint.Slot.RightHand]),
        [RoleJob.slayer] = (0.15f, 0.84f, new(1, 0.6f, 0.55f, 0.55f), [AttachmentPoint.Slot.RightHand, AttachmentPoint.Slot.LeftHand]),
    };

    /// <summary>Lets them show, or fade.</summary>
    public static void Switch(CGameObject? owner, bool isShown)
    {
        if (owner == null || !s_weapons.TryGetValue((RoleJob)owner.job, out var weapon))
            return;
        foreach (var hand in weapon.Hands)
        {
            if (EffectControl.GetAttactPoint((int)hand, owner.mFBX) is not { } point)
                continue;
            var light = point.Node.GetOrAddComponent<Ribbon>();
            (light.From, light.To, light.Color) = (new Vector3(0, 0, weapon.From), new Vector3(0, 0, weapon.To), weapon.Light);
            light.IsDrawn = isShown;
        }
    }
}
