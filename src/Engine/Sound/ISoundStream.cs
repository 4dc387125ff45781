namespace Orrin.Engine.Sound;

/// <summary>Sound that is made while it plays, in stereo at the mixer's rate.</summary>
internal interface ISoundStream
{
    /// <summary>Everything was made and taken.</summary>
    bool IsOver { get; }

    /// <summary>Takes samples as far as they are there. They stay until the next call.</summary>
    ReadOnlySpan<float> Take(int count);
}
