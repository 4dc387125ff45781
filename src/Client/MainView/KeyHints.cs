using System.Numerics;
using Orrin.Client.Combat;
using Orrin.Client.Role;
using Orrin.Engine.Tweens;

namespace Orrin.Client.MainView;

/// <summary>
/// The stick and the names of the keys fade for an experienced player who has left the mouse alone for a minute, and come back with it.
/// </summary>
public sealed class KeyHints : MainBlock
{
    private const double Patience = 60;
    private const double Fading = 0.6;

    /// <summary>Below this level they stay: whoever plays by keys is just learning them.</summary>
    private const int Experienced = 10;

    private readonly List<KeyLabel> _labels = [];
    private Vector2 _pointer;
    private double _since;
    private bool _isFaded;

    protected internal override void OnReady(CRoleObject role)
    {
        _since = World.Clock.RealTime;
        Instance.Get<SkillDataView>()!.skillUnLockCallBack.Add(this, _ => _since = World.Clock.RealTime);
    }

    protected override void OnFrame()
    {
        if (World.Input.PointerPosition != _pointer || Role?.mLevel < Experienced)
            (_pointer, _since) = (World.Input.PointerPosition, World.Clock.RealTime);
        bool isFaded = World.Clock.RealTime > _since + Patience;
        if (isFaded == _isFaded)
            return;
        _isFaded = isFaded;
        _labels.Clear();
        Node.GetComponentsBelow(_labels, includeInactive: true);

        // What is to be done here keeps its key: it is new to whoever comes.
        foreach (var label in _labels.Where(label => !label.Node.IsBelow(Need("UseItem"))))
            Fade(label.Node.Parent!, isFaded);
        Fade(Need("AnalogJoystick"), isFaded);
    }

    private static void Fade(Node node, bool isFaded)
    {
        var veil = node.GetOrAddComponent<OpacityGroup>();
        Tween.Stop(veil);
        veil.TweenOpacity(isFaded ? 0 : 1, Fading).InRealTime();
    }
}
