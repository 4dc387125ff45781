namespace Orrin.Engine;

/// <summary>The places in a frame at which parts of the engine do their work, in this order.</summary>
public enum FrameStage
{
    /// <summary>Input is read; windows get their pointer and focus events.</summary>
    Input,

    /// <summary>Loads, downloads and worker items answer.</summary>
    Answers,

    /// <summary>After the frame hooks and routines, so that a tween has the last word on what it moves.</summary>
    Tweens,

    /// <summary>State machines and clips move the bones; clip events fire.</summary>
    Animation,

    /// <summary>After the late hooks: sizes, positions and texts that changed.</summary>
    Layout,

    Drawing,

    /// <summary>The picture is finished and may be read.</summary>
    End,
}
