using System.Numerics;
using Orrin.Client.Units;
using Orrin.Engine.Drawing.Effects;

namespace Orrin.Client.Presentation;

/// <summary>The trails of light behind moving weapons.</summary>
public static class WeaponTrails
{
    /// <summary>
    /// By career: where the trail starts and ends on the weapon, in metres from the hand, its colour, and the hands that hold a weapon.
    /// </summary>
    private static readonly Dictionary<RoleJob, (float From, float To, Color Color, AttachmentPoint.Slot[] Hands)> s_weapons = new()
    {
        [RoleJob.vanguard] = (0.55f, 1.42f, new(1, 0.72f, 0.4f, 0.55f), [AttachmentPoint.Slot.RightHand]),
        [RoleJob.recluse] = (0.08f, 0.36f, new(0.6f, 1, 0.9f, 0.6f), [AttachmentPoint.Slot.RightHand]),
        [RoleJob.slayer] = (0.15f, 0.84f, new(1, 0.6f, 0.55f, 0.55f), [AttachmentPoint.Slot.RightHand, AttachmentPoint.Slot.LeftHand]),
    };

    /// <summary>Shows the trails of a character's weapons, or lets them fade.</summary>
    public static void Switch(CGameObject? owner, bool isShown)
    {
        if (owner == null || !s_weapons.TryGetValue((RoleJob)owner.job, out var weapon))
            return;
        foreach (var hand in weapon.Hands)
        {
            if (EffectControl.GetAttactPoint((int)hand, owner.mFBX) is not { } point)
                continue;
            var trail = point.Node.GetOrAddComponent<Ribbon>();
            (trail.From, trail.To, trail.Color) = (new Vector3(0, 0, weapon.From), new Vector3(0, 0, weapon.To), weapon.Color);
            trail.IsDrawn = isShown;
        }
    }
}
