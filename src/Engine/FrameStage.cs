namespace Orrin.Engine;

/// <summary>The stages of a frame in which parts of the engine do their work, in this order.</summary>
public enum FrameStage
{
    /// <summary>Input is read; windows get their pointer and focus events.</summary>
    Input,

    /// <summary>The results of asset loads and other background work arrive.</summary>
    Answers,

    /// <summary>After the frame hooks and routines, so that tweens override the values that these have set.</summary>
    Tweens,

    /// <summary>State machines and clips move nodes; clip events fire.</summary>
    Animation,

    /// <summary>After the late hooks. Windows are laid out and painted.</summary>
    Layout,

    Drawing,

    /// <summary>The picture is finished and may be read.</summary>
    End,
}
