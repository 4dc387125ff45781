namespace Orrin.Client.Presentation;

/// <summary>Lets bright things glow.</summary>
public sealed class AdvanceBloom : PEBase
{
    protected override void OnFirstFrame() => Unbuilt.Here();
}

/// <summary>Blurs what is nearer or further than the focus.</summary>
public sealed class AdvanceDepthOfField : PEBase
{
    protected override void OnFirstFrame() => Unbuilt.Here();
}

/// <summary>Brings light that is brighter than white into the range of the screen.</summary>
public sealed class AdvanceTonemapping : PEBase
{
    protected override void OnFirstFrame() => Unbuilt.Here();
}

/// <summary>Rays that spread from the sun past whatever stands before it.</summary>
public sealed class SunShafts : PEBase
{
    protected override void OnFirstFrame() => Unbuilt.Here();
}

/// <summary>Darkens the corners of the picture.</summary>
public sealed class Vignetting : PEBase
{
    protected override void OnFirstFrame() => Unbuilt.Here();
}
