namespace Orrin.Engine.Sound;

/// <summary>Sound that is generated or decoded while it plays, in stereo at the mixer's sample rate.</summary>
internal interface ISoundStream
{
    /// <summary>Whether everything has been read.</summary>
    bool IsOver { get; }

    /// <summary>Reads up to <paramref name="count"/> samples, as many as are ready. They are valid until the next call.</summary>
    ReadOnlySpan<float> Read(int count);
}
