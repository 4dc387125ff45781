/*
 * Shows one effect at a time, attached to the panel's node and stretched to its size. PlayerEff
 * removes the former effect, notes the requested id and starts loading; OnEffectedLoaded compares
 * that id when the node arrives and destroys a node that is no longer wanted.
 */
using System.Numerics;
using Orrin.Client.Presentation;

namespace Orrin.Client.Combat;

/// <summary>Plays an effect of a skill over the whole screen.</summary>
public sealed class SkillUIEffectPanel : PanelLogic
{
    private static readonly Vector2 s_referenceSize = new(1136, 640);

    private Node? _effect;
    private string _requestedEffect = "";

    [OpenWith]
    public void PlayerEff(string effectID)
    {
        HideEffect();
        // This must follow HideEffect, which clears the requested id.
        _requestedEffect = effectID;
        EffectControl.LoadEffectAsset(effectID, args => OnEffectedLoaded(effectID, args[0] as Node), ignore: true);
    }

    public void HideEffect()
    {
        EffectControl.DestroyEffect(_effect);
        (_effect, _requestedEffect) = (null, "");
    }

    protected override void OnHide() => HideEffect();

    protected override void OnDestroyed()
    {
        HideEffect();
        base.OnDestroyed();
    }

    private void OnEffectedLoaded(string name, Node? node)
    {
        // While the effect was loading, it may have been hidden or replaced.
        if (node == null || IsDestroyed || name != _requestedEffect || _effect != null)
        {
            EffectControl.DestroyEffect(node);
            return;
        }

        _effect = node;
        node.AttachTo(Node);
        node.SetLayerRecursively(Node.Layer);
        var size = Node.Area?.Size ?? s_referenceSize;
        // An area of 1704 x 640 gives a scale of 1.5 x 1. Without an area, the scale stays 1.
        node.LocalScale = new(size.X / s_referenceSize.X, size.Y / s_referenceSize.Y, 1);
        UtilTools.AdjustParticlesToUI(node);
    }
}
