using Orrin.Client.Presentation;
using Orrin.Client.Resources;
using Orrin.Client.Movement;
using Orrin.Client.Scene;
using Orrin.Client.Units;

namespace Orrin.Client.Features.Dungeons;

/// <summary>A door between two stages: what one sees of it, and the ground that it blocks.</summary>
/// <param name="look">The asset that shows it.</param>
internal sealed class SecretDoor(SecretPassJITData stage, string look)
{
    private Node? _effect;
    private DynamicUnit? _unit;
    private bool _isShut;

    public void Shut()
    {
        if (_isShut || GameSceneManager.scene is not { } scene)
            return;
        _isShut = true;
        EffectLoader.GetEffectObj(look, Show);
        if (_unit == null)
        {
            _unit = scene.CreateDynamicUnit(stage.effectPos, ResourceDefine.OtherPath + "RoleRoot");
            _unit.grids = MapCollisionManager.GetMapCollisionInfo(stage.Row.MapCollisionId)?.mapCollision is { } cells ? TemplateUtilTools.ParseInts(cells) : null;
        }
        _unit.SetCustomCollision(true);
    }

    public void Open()
    {
        if (!_isShut)
            return;
        _isShut = false;
        HideEffect();
        _unit?.SetCustomCollision(false);
    }

    /// <summary>The scene ends.</summary>
    public void End()
    {
        Open();
        if (_unit != null)
            GameSceneManager.scene?.RemoveDynamicUnit(_unit, cache: true, immediately: false);
        _unit = null;
    }

    private void Show(Node? effect)
    {
        if (effect == null)
            return;

        // It has opened while its picture was on the way.
        if (!_isShut || _effect != null)
        {
            EffectLoader.CollectObject(look, effect);
            return;
        }
        _effect = effect;
        effect.LocalScale = new(stage.Row.EffectXScale == 0 ? 1 : stage.Row.EffectXScale, 1, 1);
        effect.EulerAngles = new(0, stage.Row.EffectYRot, 0);
        effect.Position = stage.effectPos with { Y = UtilTools.GetGroundHeightAt(stage.effectPos) };
        effect.Active = true;
    }

    private void HideEffect()
    {
        if (_effect != null)
            EffectLoader.CollectObject(look, _effect);
        _effect = null;
    }
}
