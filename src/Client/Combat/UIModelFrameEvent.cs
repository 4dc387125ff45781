/*
 * Responds to events in a model's animation clips, whose text and number say which effect, layer
 * or projectile is meant. Effects arrive through a load callback, which checks the model again
 * before Attach puts them on it. Projectiles are handed to the FarSkillAttack on the same node,
 * and without one nothing is shot.
 */
using Orrin.Client.Presentation;
using Orrin.Client.Scene;
using Orrin.Engine.Animation;
using Orrin.Engine.Drawing;

namespace Orrin.Client.Combat;

/// <summary>Handles the animation events of a model in a window. Some effects of skills are shown, but they hit nothing.</summary>
public sealed class UIModelFrameEvent : Component
{
    private const int EffectDrawingOrder = 3;

    public void OnPlayEffect(ClipEvent clipEvent)
    {
        // The text finds the effect entry and the number is the index of a step in it. Only steps
        // of type PointEffect go on to be loaded.
        if (PlayEffectContorl.GetEffectInfo(clipEvent.Text)?.Effects.ElementAtOrDefault(clipEvent.Int)
            is not { type: EffectT.PointEffect } step)
            return;
        EffectControl.LoadEffectAsset(step.id, args =>
        {
            if (args[0] is not Node effect)
                return;
            // The model may be destroyed or hidden by the time the effect is loaded. The effect
            // exists by then, so it has to be destroyed, not just ignored.
            if (IsDestroyed || !Node.ActiveInTree)
                EffectControl.DestroyEffect(effect);
            else
                Attach(effect, step.value2);
        }, ignore: true);
    }

    public void OnFBXInvisible(ClipEvent clipEvent) =>
        Node.SetLayerRecursively(clipEvent.Int == 1 ? GameLayer.Layer_Invisible : GameLayer.Layer_UI);

    public void OnShootBullet(ClipEvent clipEvent)
    {
        if (TemplateManager.GetTemplateData<SkillProjectileDict>()?.Find(clipEvent.Text) is { } projectile)
            Node.GetComponent<FarSkillAttack>()?.ExecuteProjectile(projectile, Node);
        else
            LogSystem.LogError("Shoot Bullet Not Found Data Obj");
    }

    public void OnShootBulletByOrder(ClipEvent clipEvent) => Node.GetComponent<FarSkillAttack>()?.ShootOrder();

    private void Attach(Node effect, float seconds)
    {
        effect.AttachTo(Node);
        effect.SetLayerRecursively(GameLayer.Layer_UIEffect);
        var parts = new List<Renderer>();
        effect.GetComponentsBelow(parts, includeInactive: true);
        parts.ForEach(static part => part.Order = EffectDrawingOrder);
        // A time of zero or less sets no timer here.
        if (seconds <= 0)
            return;
        var timed = effect.GetOrAddComponent<DestroyForTime>();
        (timed.time, timed.Enabled) = (seconds, true);
    }
}
