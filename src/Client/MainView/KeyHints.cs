using System.Numerics;
using Orrin.Client.Combat;
using Orrin.Client.Role;
using Orrin.Engine.Tweens;

namespace Orrin.Client.MainView;

/// <summary>
/// Hides the joystick and most labels of keys from experienced players who haven't used the mouse for a while. A new skill or scene
/// also brings them back.
/// </summary>
public sealed class KeyHints : MainBlock
{
    private const double IdleSeconds = 60;
    private const double FadeSeconds = 0.6;

    /// <summary>Below this level the labels stay, because the player is still learning the keys.</summary>
    private const int ExperiencedLevel = 10;

    private readonly List<KeyLabel> _labels = [];
    private Vector2 _pointer;
    private double _lastUse;
    private bool _isFaded;

    protected internal override void OnReady(CRoleObject role)
    {
        _lastUse = World.Clock.RealTime;
        Instance.Get<SkillDataView>()!.skillUnLockCallBack.Add(this, _ => _lastUse = World.Clock.RealTime);
    }

    protected override void OnFrame()
    {
        if (World.Input.PointerPosition != _pointer || Role?.mLevel < ExperiencedLevel)
            (_pointer, _lastUse) = (World.Input.PointerPosition, World.Clock.RealTime);
        bool isFaded = World.Clock.RealTime > _lastUse + IdleSeconds;
        if (isFaded == _isFaded)
            return;
        _isFaded = isFaded;
        _labels.Clear();
        Node.GetComponentsBelow(_labels, includeInactive: true);

        // Two labels stay: that of the button for something nearby, which is new each time, and that in the line about auto combat.
        foreach (var label in _labels.Where(label => !label.Node.IsBelow(Need("UseItem")) && !label.Node.IsBelow(Need("HungUpObj"))))
            Fade(label.Node.Parent!, isFaded);
        Fade(Need("AnalogJoystick"), isFaded);
    }

    private static void Fade(Node node, bool isFaded)
    {
        var opacity = node.GetOrAddComponent<OpacityGroup>();
        Tween.Stop(opacity);
        opacity.TweenOpacity(isFaded ? 0 : 1, FadeSeconds).InRealTime();
    }
}
