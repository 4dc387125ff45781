using System.Numerics;
using Orrin.Client.Movement;
using Orrin.Client.Presentation;
using Orrin.Client.Role;

namespace Orrin.Client.Quests.Guides;

/// <summary>Asks the player to move the role with the joystick or the keys. A fight ends the step, too.</summary>
internal sealed class StickStep(GuideStep step, CRoleObject role) : GuideStepContainer(step, role)
{
    private const float MinDistance = 3;

    private float _distance;
    private Vector3? _lastPosition;

    protected override bool CheckDone(GuidePanel panel)
    {
        if (!FindRoadTool.isAutoMoving && _lastPosition is { } last)
            _distance += Vector3.Distance(last, Role.Position);
        _lastPosition = Role.Position;
        return _distance > MinDistance || Role.fightState != 0;
    }
}

/// <summary>Asks the player to walk to a position, which is marked with a light.</summary>
internal sealed class PlaceStep(GuideStep step, CRoleObject role) : GuideStepContainer(step, role)
{
    private const string LightEffect = "EModel_GuideEnd";
    private const float Radius = 3;

    private Node? _light;

    protected override void OnBegin()
    {
        if (Step.CallbackArgs.Split(',') is not [var x, var y, var z, _])
        {
            LogSystem.LogError($"Step {Step.ID} of a guide leads nowhere: \"{Step.CallbackArgs}\"");
            return;
        }

        Vector3 position = new(UtilTools.FloatParse(x), UtilTools.FloatParse(y), UtilTools.FloatParse(z));
        CheckPosManager.OnGuideAddCheck(position, Guide.BuildGuideKey(GuideId, Step.Step), Radius);
        EffectControl.LoadEffectAsset(LightEffect, loaded =>
        {
            _light = loaded[0] as Node;
            if (HasEnded)
                OnEnd();
            else if (_light != null)
                _light.Position = position with { Y = UtilTools.GetGroundHeightAt(position) };
        }, ignore: true);
    }

    protected override void OnEnd()
    {
        EffectControl.DestroyEffect(_light);
        _light = null;
    }

    protected override bool CheckDone(GuidePanel panel) => false;
}

/// <summary>Asks the player to rotate the camera or to zoom.</summary>
internal sealed class ViewStep(GuideStep step, CRoleObject role) : GuideStepContainer(step, role)
{
    private readonly float _minChange = UtilTools.FloatParse(step.CallbackArgs);
    private float? _start;

    protected override bool CheckDone(GuidePanel panel)
    {
        if (Instance.Get<FirstPersonCameraControl>().OrNull() is not { } view)
            return false;
        float now = Step.Type == (int)GuideType.RotateCamera ? view.Rotation : view.Distance;

        // Counts from when the text is visible. Until then, dialogues and walks may turn the camera.
        _start = panel.Words == null ? now : _start ?? now;
        return Math.Abs(now - _start.Value) > _minChange;
    }
}

/// <summary>Shows a picture or a text.</summary>
internal sealed class ReadStep(GuideStep step, CRoleObject role) : GuideStepContainer(step, role)
{
    protected override bool CheckDone(GuidePanel panel) => false;
}
