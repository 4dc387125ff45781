using System.Numerics;
using Orrin.Client.Movement;
using Orrin.Client.Presentation;
using Orrin.Client.Role;

namespace Orrin.Client.Quests.Guides;

/// <summary>Asks the player to walk by hand: with the stick or the keys. Whoever fights already has found other things to do.</summary>
internal sealed class StickStep(GuideStep step, CRoleObject role) : GuideStepContainer(step, role)
{
    private const float Steps = 3;

    private float _way;
    private Vector3? _last;

    protected override bool Look(GuidePanel panel)
    {
        if (!FindRoadTool.isAutoMoving && _last is { } last)
            _way += Vector3.Distance(last, Role.Position);
        _last = Role.Position;
        return _way > Steps || Role.fightState != 0;
    }
}

/// <summary>Asks the player to walk somewhere, which a light shows.</summary>
internal sealed class PlaceStep(GuideStep step, CRoleObject role) : GuideStepContainer(step, role)
{
    private const string Light = "EModel_GuideEnd";
    private const float Radius = 3;

    private Node? _light;

    protected override void OnBegin()
    {
        if (Step.CallbackArgs.Split(',') is not [var x, var y, var z, _])
        {
            LogSystem.LogError($"Step {Step.ID} of a guide leads nowhere: \"{Step.CallbackArgs}\"");
            return;
        }

        Vector3 place = new(UtilTools.FloatParse(x), UtilTools.FloatParse(y), UtilTools.FloatParse(z));
        CheckPosManager.OnGuideAddCheck(place, Guide.BuildGuideKey(GuideId, Step.Step), Radius);
        EffectControl.LoadEffectAsset(Light, loaded =>
        {
            _light = loaded[0] as Node;
            if (HasEnded)
                OnEnd();
            else if (_light != null)
                _light.Position = place with { Y = UtilTools.GetGroundHeightAt(place) };
        }, ignore: true);
    }

    protected override void OnEnd()
    {
        EffectControl.DestroyEffect(_light);
        _light = null;
    }

    protected override bool Look(GuidePanel panel) => false;
}

/// <summary>Asks the player to turn the view, or to come closer.</summary>
internal sealed class ViewStep(GuideStep step, CRoleObject role) : GuideStepContainer(step, role)
{
    private readonly float _enough = UtilTools.FloatParse(step.CallbackArgs);
    private float? _start;

    protected override bool Look(GuidePanel panel)
    {
        if (Instance.Get<FirstPersonCameraControl>().OrNull() is not { } view)
            return false;
        float now = Step.Type == (int)GuideType.RotateCamera ? view.Rotation : view.Distance;

        // Before he can read it, talks and walks turn the view, too.
        _start = panel.Words == null ? now : _start ?? now;
        return Math.Abs(now - _start.Value) > _enough;
    }
}

/// <summary>Shows a picture, or only says something.</summary>
internal sealed class ReadStep(GuideStep step, CRoleObject role) : GuideStepContainer(step, role)
{
    protected override bool Look(GuidePanel panel) => false;
}
