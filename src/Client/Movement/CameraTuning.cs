namespace Orrin.Client.Movement;

/// <summary>The camera's settings from the table CameraConfig. Distances in units, angles in degrees, speeds per second.</summary>
internal sealed class CameraTuning
{
    private readonly CameraConfigData? _table = TemplateManager.GetTemplateData<CameraConfigData>();

    public CameraTuning()
    {
        Free = new(Get("FreeDefaultDis", 10), Get("FreeTilt", 60));
        Fixed = new(Get("FixedDefaultDis", 10), Get("FixedTilt", 20));
        FreeFlight = new(Get("QingFreeDis", 10), Get("QingFreeTilt", 60));
        FixedFlight = new(Get("QingFixedDis", 10), Get("QingFixedTilt", 20));
        Fight = new(Get("FightDistance", 6), Get("FightTilt", 14));
        FollowRate = Get("FollowDampening", 10);
        ScaleRate = Get("ScaleDampening", 10);
        RotateRate = Get("RotateDampening", 10);
        TiltRate = Get("TiltDampening", 10);
        MinDistance = Get("MinDistance", 5);
        MaxDistance = Get("MaxDistance", 26);
        ScaleSpeed = Get("ScaleSpeed", 50);
        MinTilt = Get("MinTilt", 0);
        MaxTilt = Get("MaxTilt", 80);
        TiltSpeed = Get("TiltSpeed", 50);
        TiltScaleSpeed = Get("TiltScaleSpeed", 10);
        TiltJudgeAngle = Get("TiltJudgeAngle", 15);
        RotateJudgeAngle = Get("RotateJudgeAngle", 15);
    }

    /// <summary>The distance and tilt of a view.</summary>
    public readonly record struct Stand(float Distance, float Tilt);

    public Stand Free { get; }

    public Stand Fixed { get; }

    public Stand FreeFlight { get; }

    public Stand FixedFlight { get; }

    public Stand Fight { get; }

    /// <summary>How quickly the camera follows: a rate of 10 covers a fifth of the distance in each fixed step.</summary>
    public float FollowRate { get; }

    public float ScaleRate { get; set; }

    public float RotateRate { get; set; }

    public float TiltRate { get; set; }

    public float MinDistance { get; }

    public float MaxDistance { get; }

    public float ScaleSpeed { get; set; }

    public float MinTilt { get; }

    public float MaxTilt { get; }

    public float TiltSpeed { get; set; }

    /// <summary>The zoom speed when the player keeps dragging at the lowest tilt.</summary>
    public float TiltScaleSpeed { get; set; }

    /// <summary>A finger's drag within this angle of vertical doesn't turn the camera.</summary>
    public float TiltJudgeAngle { get; }

    /// <summary>A finger's drag within this angle of horizontal doesn't tilt the camera.</summary>
    public float RotateJudgeAngle { get; }

    private float Get(string id, float fallback) => UtilTools.FloatParse(_table?.GetTemplate(id)?.Value, fallback);
}
