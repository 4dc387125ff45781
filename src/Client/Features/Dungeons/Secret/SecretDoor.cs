using System.Numerics;
using Orrin.Client.Movement;
using Orrin.Client.Presentation;
using Orrin.Client.Resources;
using Orrin.Client.Scene;
using Orrin.Client.Units;

namespace Orrin.Client.Features.Dungeons;

/// <summary>A barrier, such as the door between two stages: its effect, and the ground that it blocks.</summary>
/// <param name="effectPath">The asset of its effect.</param>
/// <param name="rotation">In degrees.</param>
/// <param name="cells">The row of <see cref="MapCollisionData"/> with what it blocks.</param>
internal sealed class SecretDoor(string effectPath, Vector3 position, float rotation, float width, int cells)
{
    private Node? _effect;
    private DynamicUnit? _unit;
    private bool _isShut;

    public void Shut()
    {
        if (_isShut || GameSceneManager.scene is not { } scene)
            return;
        _isShut = true;
        EffectLoader.GetEffectObj(effectPath, Show);
        if (_unit == null)
        {
            _unit = scene.CreateDynamicUnit(position, ResourceDefine.OtherPath + "RoleRoot");
            _unit.grids = MapCollisionManager.GetMapCollisionInfo(cells)?.mapCollision is { } blocked
                ? TemplateUtilTools.ParseInts(blocked)
                : null;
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

    /// <summary>Opens and removes the door.</summary>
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

        // The door has opened while the effect was loading, or it already has one.
        if (!_isShut || _effect != null)
        {
            EffectLoader.CollectObject(effectPath, effect);
            return;
        }
        _effect = effect;
        effect.LocalScale = new(width == 0 ? 1 : width, 1, 1);
        effect.EulerAngles = new(0, rotation, 0);
        effect.Position = position with { Y = UtilTools.GetGroundHeightAt(position) };
        effect.Active = true;
    }

    private void HideEffect()
    {
        if (_effect != null)
            EffectLoader.CollectObject(effectPath, _effect);
        _effect = null;
    }
}
